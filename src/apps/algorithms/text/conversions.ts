import {
  COMPARISON_SIGN,
  type Comparison,
  comparisonOf,
  PLAIN_COMPARISONS,
  parseCasePatterns,
} from '../language/case-patterns.ts'
import { fail, translateRunError } from '../language/errors.ts'
import { isName, NAME } from '../language/names.ts'
import {
  isQuoted,
  splitAssignment,
  splitOutside,
  topLevel,
  withoutOuterParentheses,
  wordPattern,
} from '../language/scanning.ts'
import {
  type AlgorithmBlock,
  type Arm,
  allBlocks,
  type BlockKind,
  expressionField,
  newId,
  placeOfBlock,
} from '../program/blocks.ts'
import { kindLabel } from '../program/kinds.ts'
import type { AlgorithmProgram } from '../program/program.ts'
import { assignedNames, isStatement, jumpsOf } from '../run/analysis.ts'
import { printPseudocode, typesetFields } from './pseudocode.ts'

export interface ConversionOption {
  t: BlockKind
  label: string
  ok: boolean
  /** Why it cannot be done, what must be accepted first, and what to say afterwards. */
  why?: string
  confirm?: string
  note?: string
}

/** The kinds that a block might become, refused ones included. */
export function conversionOptions(program: AlgorithmProgram, id: string): ConversionOption[] {
  const from = placeOfBlock(program, id)?.node.t
  return (Object.keys((from && PLANS[from]) ?? {}) as BlockKind[]).map((t) => {
    const plan = planFor(program, id, t)
    const answer =
      typeof plan === 'string'
        ? { ok: false, why: plan }
        : { ok: true, confirm: plan.confirm, note: plan.note }
    return { t, label: kindLabel(t), ...answer }
  })
}

export type ConversionAnswer =
  { ok: true; id: string; note: string | null } | { ok: false; msg: string; confirm?: true }

/** Turns a block into one of another kind, under the same id. When it refuses or asks, nothing has changed. */
export function convertBlock(
  program: AlgorithmProgram,
  id: string,
  kind: BlockKind,
  { confirmed = false } = {},
): ConversionAnswer {
  const plan = planFor(program, id, kind)
  if (typeof plan === 'string') return { ok: false, msg: plan }
  if (plan.confirm && !confirmed) return { ok: false, confirm: true, msg: plan.confirm }
  const { list, index } = placeOfBlock(program, id)!
  const { node, before = [], removeBefore = 0 } = plan
  list.splice(index - removeBefore, removeBefore + 1, ...before, node)
  typesetFields(program)
  return { ok: true, id, note: plan.note ?? null }
}

interface Plan {
  node: AlgorithmBlock
  before?: AlgorithmBlock[]
  removeBefore?: number
  confirm?: string
  note?: string
}

/** Makes a plan, or fails with the reason. `above` is the block just in front. */
type Planner<Kind extends BlockKind> = (block: AlgorithmBlock<Kind>, above?: AlgorithmBlock) => Plan

type OneLine = 'linea' | 'mostrar' | 'devolver' | 'nota'

const oneLinePlans = (from: OneLine) =>
  Object.fromEntries(
    (['linea', 'mostrar', 'devolver', 'nota'] as const)
      .filter((to) => to !== from)
      .map((to) => [to, (block: AlgorithmBlock<OneLine>) => oneLineTo(to, block)]),
  )

const PLANS: { [Kind in BlockKind]?: Partial<Record<BlockKind, Planner<Kind>>> } = {
  linea: oneLinePlans('linea'),
  mostrar: oneLinePlans('mostrar'),
  devolver: oneLinePlans('devolver'),
  nota: oneLinePlans('nota'),
  si: { mientras: siToMientras, segun: siToSegun },
  segun: { si: segunToSi },
  para: { mientras: paraToMientras, veces: paraToVeces },
  mientras: {
    para: mientrasToPara,
    repetir: ({ id, txt, cuerpo }) => ({
      node: { t: 'repetir', id, cuerpo, ...expressionField(negated(txt)) },
      note: '«repetir… hasta» da al menos una vuelta; la condición se dio la vuelta (hasta que deje de cumplirse).',
    }),
  },
  repetir: {
    mientras: ({ id, txt, cuerpo }) => ({
      node: { t: 'mientras', id, cuerpo, ...expressionField(negated(txt)) },
      note: '«mientras» mira la condición ANTES de cada vuelta (puede no dar ninguna); se dio la vuelta a la condición.',
    }),
  },
}

function planFor(program: AlgorithmProgram, id: string, kind: BlockKind): Plan | string {
  const place = placeOfBlock(program, id)
  if (!place) return 'Ese bloque ya no está en el programa.'
  const planner = PLANS[place.node.t]?.[kind] as Planner<BlockKind> | undefined
  try {
    return (
      planner?.(place.node, place.list[place.index - 1]) ??
      `Un «${kindLabel(place.node.t)}» no se puede convertir en «${kindLabel(kind)}».`
    )
  } catch (error) {
    return translateRunError(error)
  }
}

function oneLineTo(t: OneLine, block: AlgorithmBlock<OneLine>): Plan {
  const { id } = block
  const { txt, tex } = block.t === 'nota' ? expressionField(block.texto) : block
  if (t === 'nota')
    return { node: { t, id, texto: txt }, note: 'Una nota no se ejecuta: es solo un comentario.' }
  const assignment = block.t === 'linea' && splitAssignment(txt)
  if (!assignment) return { node: { t, id, txt, tex } }
  const { name = assignment.target, index, params, expr } = assignment
  if (params) fail(`Es la definición de la función «${name}»: no tiene un valor que ${t}.`)
  return {
    node: { t, id, ...expressionField(expr) },
    confirm: `Se quita «${name}${index ? '[…]' : ''} :=»: «${t}» solo lleva el valor (${expr || 'vacío'}).`,
  }
}

function siToMientras({ id, ramas, sino }: AlgorithmBlock<'si'>): Plan {
  const [{ txt, tex, cuerpo }, ...later] = ramas as [Arm, ...Arm[]]
  if (later.some((arm) => arm.txt.trim() || arm.cuerpo.length) || sino?.length) {
    fail('Tiene «si no, si» o «si no» con algo dentro: un «mientras» solo tiene una condición y un cuerpo.')
  }
  if (jumpsOf(cuerpo).length) {
    fail('Dentro hay «romper» o «continuar»: dentro de un «mientras» saldrían de ÉL y no del ciclo de fuera.')
  }
  return {
    node: { t: 'mientras', id, txt, tex, cuerpo },
    note: 'Ahora se repite mientras se cumpla: el cuerpo debe cambiar la condición para que termine.',
  }
}

function siToSegun({ id, ramas, sino }: AlgorithmBlock<'si'>): Plan {
  let subject: string | undefined
  const about = (comparison: SimpleComparison | null) => {
    subject ??= comparison?.l
    return comparison && squeezed(comparison.l) === squeezed(subject!) ? comparison : null
  }
  const patternOf = (part: string) => {
    const sides = splitOutside(withoutOuterParentheses(part), AND).map((side) =>
      about(parseSimpleComparison(side)),
    )
    const [low, high] = sides
    if (sides.length === 1) return low && (low.op === '=' ? low.r : `${low.op} ${low.r}`)
    return sides.length === 2 && low?.op === '≥' && high?.op === '≤' && `${low.r}..${high.r}`
  }
  const casos = ramas.map((arm) => {
    const patterns = splitOutside(withoutOuterParentheses(arm.txt), OR).map(patternOf)
    if (patterns.every(Boolean)) return { ...arm, ...expressionField(patterns.join(', ')) }
    return fail(
      `Para pasar a «según», cada condición debe comparar LO MISMO con un valor (x = 1, x = 2 o x ≥ 90): «${arm.txt.trim() || 'vacía'}» no encaja.`,
    )
  })
  return { node: { t: 'segun', id, ...expressionField(subject), casos, otro: sino } }
}

function segunToSi({ id, txt, casos, otro }: AlgorithmBlock<'segun'>): Plan {
  if (!txt.trim()) fail('Falta lo que se mira (el valor del «según»).')
  const side = (text: string) =>
    LOGIC.test(topLevel(text)) || COMPARISON_SIGN.test(topLevel(text)) ? `(${text.trim()})` : text.trim()
  const test = (op: Comparison, value: string) => `${side(txt)} ${PLAIN_COMPARISONS[op]} ${side(value)}`
  const ramas: Arm[] = []
  let sino = otro
  for (const [k, arm] of casos.entries()) {
    let patterns: ReturnType<typeof parseCasePatterns>
    try {
      patterns = parseCasePatterns(arm.txt)
    } catch (error) {
      fail(`Caso ${k + 1}: ${translateRunError(error)}`)
    }
    if (patterns.some(({ tipo }) => tipo === 'otro')) {
      if (patterns.length > 1 || k < casos.length - 1 || otro) {
        fail('El caso «_» (cualquier valor) solo pasa a «si» si es el último y va solo: será el «si no».')
      }
      if (!k) fail('Solo hay un caso «_»: no queda ninguna condición para el «si».')
      sino = arm.cuerpo
      continue
    }
    const tests = patterns.map((pattern) => {
      if (pattern.tipo !== 'rango') return test(pattern.tipo === 'cmp' ? pattern.op : '=', pattern.txt)
      const between = `${test('≥', pattern.a)} and ${test('≤', pattern.b)}`
      return patterns.length > 1 ? `(${between})` : between
    })
    ramas.push({ ...arm, ...expressionField(tests.join(' or ')) })
  }
  return { node: { t: 'si', id, ramas, sino } }
}

function paraToMientras({ id, var: v, desde, hasta, paso, cuerpo }: AlgorithmBlock<'para'>): Plan {
  const step = paso?.txt.trim() ? writtenNumber(paso.txt) : 1
  if (!step)
    fail(
      `El paso «${paso?.txt.trim()}» no es un número distinto de 0: no sé si el «mientras» debe mirar ≤ o ≥.`,
    )
  const changed = [...changedIn(cuerpo), v].find(
    (name, k, all) => mentions(hasta.txt, name) || (name === v && k < all.length - 1),
  )
  return {
    before: [line(`${v} := ${desde.txt}`)],
    node: {
      t: 'mientras',
      id,
      ...expressionField(`${v} ${step > 0 ? '<=' : '>='} ${hasta.txt}`),
      cuerpo: [...cuerpo, line(`${v} := ${v} ${step > 0 ? '+' : '-'} ${Math.abs(step)}`)],
    },
    note: `«${v} := ${desde.txt}» queda justo encima y «${v}» avanza al final del cuerpo.`,
    confirm: questions(
      jumpsOf(cuerpo).includes('continuar') &&
        `Dentro hay «continuar»: en el «mientras» saltaría el renglón «${v} := …» que avanza y el ciclo podría no terminar.`,
      changed &&
        `«${changed}» cambia dentro del ciclo: el «para» fija sus vueltas al empezar y el «mientras» no, así que pueden ser otras.`,
    ),
  }
}

function mientrasToPara({ id, txt, cuerpo }: AlgorithmBlock<'mientras'>, above?: AlgorithmBlock): Plan {
  const { l: k = '', op = '=', r: end = '' } = parseSimpleComparison(txt) ?? {}
  const valueGiven = (block?: AlgorithmBlock) => {
    const assignment = block?.t === 'linea' ? splitAssignment(block.txt) : null
    return assignment?.target === k ? assignment.expr : ''
  }
  const last = cuerpo.findLast(isStatement)
  const start = valueGiven(above)
  const [, name, sign, step = ''] = new RegExp(`^(${NAME})\\s*([-+−])\\s*(.+)$`).exec(valueGiven(last)) ?? []
  if (!isName(k) || !'<>≤≥'.includes(op) || !start || name !== k || (sign !== '+' && isSum(step))) {
    fail(
      'Para pasar a «para» hace falta la forma: «k := inicio» justo encima, «mientras k ≤ fin» (o <, ≥, >) y «k := k + paso» al final del cuerpo.',
    )
  }
  const isUp = '<≤'.includes(op)
  if (isUp !== ((sign === '+') === (writtenNumber(step) ?? 1) > 0)) {
    fail(`La condición «${txt.trim()}» y el paso «${k} ${sign} ${step}» van en sentidos contrarios.`)
  }
  const body = cuerpo.filter((block) => block !== last)
  if (changedIn(body).includes(k))
    fail(`«${k}» también cambia dentro del cuerpo: en un «para» solo avanza el paso.`)
  let hasta = end
  const isStrict = op === '<' || op === '>'
  if (isStrict) {
    if (Math.abs(writtenNumber(step) ?? 0) !== 1)
      fail(`Con «${op}» solo sé pasarlo a «para» si el paso es 1 (hasta fin ${isUp ? '−' : '+'} 1).`)
    if (!isWhole(start) && !new RegExp(NAME).test(start)) {
      fail(`Con «${op}» solo sé pasarlo a «para» si «${k}» empieza en un número entero.`)
    }
    hasta = isWhole(end)
      ? String(writtenNumber(end)! + (isUp ? -1 : 1))
      : isUp
        ? `ceil(${end}) - 1`
        : `floor(${end}) + 1`
  }
  const changed = [...changedIn(body), k].find((name) => mentions(end, name) || mentions(step, name))
  const paso = sign === '+' ? step : `-${held(step)}`
  return {
    removeBefore: 1,
    node: {
      t: 'para',
      id,
      var: k,
      desde: expressionField(start),
      hasta: expressionField(hasta),
      paso: paso === '1' ? null : expressionField(paso),
      cuerpo: body,
    },
    confirm: questions(
      jumpsOf(body).includes('continuar') &&
        `Dentro hay «continuar»: en el «para», «${k}» avanzará también en esas vueltas (en el «mientras» no lo hacía).`,
      changed &&
        `«${changed}» cambia dentro del ciclo: el «para» mira el fin y el paso solo al empezar, así que las vueltas pueden ser otras.`,
      isStrict && !isWhole(start) && `Las vueltas solo serán las mismas si «${start}» es un número entero.`,
    ),
  }
}

function paraToVeces({ id, var: v, desde, hasta, paso, cuerpo }: AlgorithmBlock<'para'>): Plan {
  if (paso?.txt.trim() && writtenNumber(paso.txt) !== 1)
    fail(`Tiene paso «${paso.txt.trim()}»: «repetir n veces» siempre cuenta de 1 en 1.`)
  if (printPseudocode(cuerpo).some((text) => !text.trim().startsWith('#') && mentions(text, v))) {
    fail(`La variable «${v}» se usa dentro: un «repetir n veces» no tiene variable que cuente.`)
  }
  const [a, b] = [desde.txt.trim(), hasta.txt.trim()]
  const count =
    isWhole(a) && isWhole(b)
      ? String(Math.max(0, writtenNumber(b)! - writtenNumber(a)! + 1))
      : `max(0, floor(${a === '1' ? b : `${held(b)} - ${held(a)} + 1`}))`
  return { node: { t: 'veces', id, ...expressionField(count), cuerpo } }
}

const OR = new RegExp(`${wordPattern('or')}|∨`, 'u')
const AND = new RegExp(`${wordPattern('and')}|∧`, 'u')
const LOGIC = new RegExp(`${wordPattern('and|or|xor|not')}|[∧∨¬⊻?∈∉⊂⊆⊃⊇⊈]`, 'u')

interface SimpleComparison {
  l: string
  op: Comparison
  r: string
}

/** A condition that is one comparison and nothing else. */
function parseSimpleComparison(condition: string): SimpleComparison | null {
  const text = withoutOuterParentheses(condition)
  const [l, r, ...more] = splitOutside(text, COMPARISON_SIGN).map((side) => side.trim())
  if (!l || !r || more.length || LOGIC.test(topLevel(text))) return null
  return { l, op: comparisonOf(COMPARISON_SIGN.exec(topLevel(text))![0]), r }
}

function negated(condition: string): string {
  const simple = parseSimpleComparison(condition)
  if (simple)
    return `${simple.l} ${{ '<': '>=', '>': '<=', '≤': '>', '≥': '<', '=': '!=', '≠': '==' }[simple.op]} ${simple.r}`
  const text = withoutOuterParentheses(condition)
  if (/^(?:not|¬)\s*\(░*\)$/.test(topLevel(text)))
    return withoutOuterParentheses(text.slice(text.indexOf('(')))
  return text && `not (${text})`
}

const line = (txt: string): AlgorithmBlock => ({ t: 'linea', id: newId(), ...expressionField(txt) })
const squeezed = (text: string) => (isQuoted(text) ? text : text.replace(/\s/g, ''))
const held = (text: string) => (isName(text) || /^[\d.]+$/.test(text) ? text : `(${text})`)
const isSum = (text: string) => /.[-+−]/.test(topLevel(text))
const isWhole = (text: string) => Number.isInteger(writtenNumber(text))
const questions = (...all: (string | false | undefined)[]) => all.filter(Boolean).join(' ') || undefined

function writtenNumber(text: string): number | null {
  const plain = withoutOuterParentheses(text).replace('−', '-')
  return /^[-+]?[\d.]+$/.test(plain) ? Number(plain) : null
}

/** Whether a text may use a name. A single letter may also be a factor of letters written together: 2k, kx. */
function mentions(text: string, name: string): boolean {
  const used =
    text
      .replace(/"[^"]*"/g, (quoted) => quoted.match(/\{.*?\}/g)?.join(' ') ?? '')
      .match(new RegExp(NAME, 'g')) ?? []
  return used.some(
    (word) =>
      word === name || (word.length === 2 && !/^(?:si|no|en|or|ln|pi|tg)$/.test(word) && word.includes(name)),
  )
}

const changedIn = (body: AlgorithmBlock[]) => [
  ...assignedNames(body),
  ...allBlocks(body).flatMap((block) => ('var' in block ? block.var : [])),
]
