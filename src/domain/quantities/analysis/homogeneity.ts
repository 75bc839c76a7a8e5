import { writeNumber } from '../../../engines/text/write-number.ts'
import {
  type DimensionVector,
  dimensionFormula,
  dimensionName,
  NAMED_DIMENSIONS,
  sameDimension,
  siBaseUnitText,
  withoutAngle,
} from '../dimensions.ts'
import { evaluateUnitsNode, isConstantName } from '../language/evaluate.ts'
import { parseUnitsExpression, type UnitsNode } from '../language/parser.ts'
import { makeQuantity, numberQuantity, type Quantity } from '../quantity.ts'
import { type Chapter, chapters, type Meaning } from './default-symbols.ts'
import { type Choice, findChoice, isZero, mapParts, namesIn, simplified, wordOf } from './dimension-search.ts'
import { factorsOf, isForeign, kindOf, readingsOf, spellOut } from './name-readings.ts'
import { asPrinted, membersOf, spellingsOf } from './spellings.ts'

/** The unit of each letter, as text or as a quantity of it. */
export type Declarations = Readonly<Record<string, string | Quantity>>

/** One member of a formula, with its dimension in words, as a formula and in SI units. */
interface HomogeneitySide {
  text: string
  dim: DimensionVector
  name: string
  formula: string
  si: string
}

export interface HomogeneityResult {
  /** There is a verdict, whatever it is. */
  ok: boolean
  homogeneous: boolean
  sides: HomogeneitySide[]
  /** The letters that got their usual meaning: "F: fuerza [N]". */
  assumed: string[]
  message: string
  error?: string
}

/**
 * Says whether all members of a formula such as "v = d/t" have the same dimension, and what its letters were taken for. It is false
 * where no chapter gives them meanings that agree. Never throws.
 */
export function checkHomogeneity(
  formula: string,
  declarations: Declarations = {},
  { useDefaults = true }: { useDefaults?: boolean } = {},
): HomogeneityResult {
  const vars: Record<string, Quantity> = {}
  let invalid = ''
  for (const [name, unit] of Object.entries(declarations)) {
    try {
      vars[name] = typeof unit === 'string' ? oneOf(unit) : unit
    } catch (error) {
      invalid = `La unidad declarada para «${name}» no es válida: ${(error as Error).message}`
    }
  }
  if (invalid) return refusal(invalid)
  const members = membersOf(formula)
  if (members.includes('')) return { ...refusal('Escribe una fórmula, p. ej. v = d/t.'), error: 'vacía' }

  const declared = (name: string): Meaning[] =>
    Object.hasOwn(vars, name)
      ? [{ unit: siBaseUnitText(vars[name]!.dim) || '1', description: `como ${name}`, rank: 0 }]
      : []
  const known = (useDefaults ? chapters : [() => []]).map(
    (chapter): Chapter =>
      (name) => {
        const own = declared(name)
        return own.length ? own : chapter(name)
      },
  )
  const isQuantity = (name: string) =>
    Object.hasOwn(vars, name) || known.some((chapter) => readingsOf(name, chapter).length > 0)
  let unread: Error | undefined
  /** All ways to read the formula, the likeliest first, by the chapters that know most of its letters. */
  const read = (members: readonly string[]): Read[] =>
    spellingsOf(members).flatMap((texts) => {
      try {
        const nodes = texts.map((text) => readMember(text, isQuantity))
        const names = [...new Set(nodes.flatMap(namesIn))].filter((name) => !Object.hasOwn(vars, name))
        const foreign = known.map((chapter) => names.filter((name) => isForeign(name, chapter)).length)
        return known
          .filter((_, at) => foreign[at] === Math.min(...foreign))
          .map((chapter) => ({ nodes, chapter, found: findChoice(nodes, chapter, vars) }))
      } catch (error) {
        unread ??= error as Error
        return []
      }
    })
  const likeliest = (all: Read[]) =>
    all.filter(({ found }) => found).sort((a, b) => a.found!.cost - b.found!.cost)[0]

  const all = read(members)
  const best = likeliest(all)
  if (best) return judge(members, best, vars)
  const [told] = all
  if (!told) return refusal(unread!.message)
  const refused = judge(members, told, vars)
  const meant = members.map(asPrinted)
  if (!useDefaults || meant.join() === members.join() || !likeliest(read(meant))) return refused
  return { ...refused, message: `${refused.message} Con un paréntesis sí lo es: ${meant.join(' = ')}.` }
}

/** Reads "E: J; m: kg" into the unit of each name. Throws for a name given twice, and for a piece without its colon. */
export function parseDeclarations(text: string): Record<string, string> {
  const found = new Map<string, string>()
  for (const piece of text.split(/[;\n\r]|,(?![^(]*\))/)) {
    if (!piece.trim()) continue
    const [, name, unit] = /^\s*([^\s:=]+)\s*[:=](.*)$/.exec(piece) ?? []
    if (!name)
      throw new Error(`«${piece.trim()}» no es una declaración: escribe nombre: unidad, como g: m/s^2.`)
    if (found.has(name)) throw new Error(`La variable «${name}» está declarada dos veces.`)
    found.set(name, unit?.trim() || '1')
  }
  return Object.fromEntries(found)
}

const oneOf = (unit: string) => (/^1?$/.test(unit.trim()) ? numberQuantity(1) : makeQuantity(1, unit))

const refusal = (message: string): HomogeneityResult => ({
  ok: false,
  homogeneous: false,
  sides: [],
  assumed: [],
  message,
  error: message,
})

/** The quantities that are declared. */
type Names = Readonly<Record<string, Quantity>>

interface Read {
  nodes: UnitsNode[]
  chapter: Chapter
  /** What makes all members agree, if anything does. */
  found?: { choice: Choice; cost: number } | undefined
}

/** In m·a = 2 m the first m is a mass; the other stands behind its number. */
const readMember = (text: string, isQuantity: (name: string) => boolean): UnitsNode =>
  parseUnitsExpression(text, {
    isVar: isQuantity,
    isUnitInPlace: (_name, place) => place === 'number',
    isConstant: isConstantName,
  })

/** The verdict on the members as they were typed, with the usual meaning of what has none in the choice. */
function judge(members: readonly string[], { nodes, chapter, found }: Read, vars: Names): HomogeneityResult {
  const used = new Map<string, Meaning>()
  const products: string[] = []
  const asRead = (typed: UnitsNode): UnitsNode => {
    const node = simplified(typed)
    const [name, exponent] = wordOf(node)
    if (name === undefined || Object.hasOwn(vars, name)) return mapParts(node, asRead)
    const reading =
      found?.choice.get(name) ?? found?.choice.get(kindOf(name, chapter)) ?? readingsOf(name, chapter)[0]
    if (!reading) return mapParts(node, asRead)
    // Whoever means one force by Fe is told that it was read as F·e.
    if (reading === 'product' && readingsOf(name, chapter)[0] !== reading)
      products.push(`${name} = ${factorsOf(name, reading).join('·')}`)
    const isNumber = node.t === 'num' || isConstantName(name)
    if (typeof reading !== 'string' && !(isNumber && reading.unit === '1')) used.set(name, reading)
    return asRead(spellOut(name, reading, exponent))
  }
  const read = nodes.map(asRead)
  const told = [...used].map(([name, meaning]) => {
    const written = Number.isNaN(Number(name))
      ? name
      : writeNumber(Number(name), { notation: Number(name) < 1e6 ? 'auto' : 'sci' }).text
    return { ...meaning, text: `${written}: ${meaning.description}` }
  })
  const assumed = told.map(({ text, unit }) => `${text} [${unit}]`)
  const taken = [...products, ...told.map(({ text }) => text)].join(', ')
  /** "Es homogénea: todos…", or "Es homogénea, con F: fuerza. Todos…" */
  const verdict = (start: string, reason: string) =>
    taken
      ? `${start} con ${taken}. ${reason[0]!.toUpperCase()}${reason.slice(1)}`
      : `${start.replace(',', '')}: ${reason}`
  const isFalse = (reason: string) =>
    verdict('NO es homogénea', reason) + (taken && ' Si una letra es otra cosa, declara su unidad.')
  try {
    const dims = read.map((node) =>
      isZero(node) ? null : evaluateUnitsNode(node, { vars, dimensionsOnly: true }).dim,
    )
    // F − m·a = 0: the zero is one of force.
    const ofZero = dims.find((dim) => dim !== null) ?? NAMED_DIMENSIONS.one
    const sides = members.map((text, i) => sideOf(text, dims[i] ?? ofZero))
    const [first] = sides as [HomogeneitySide]
    const written = ({ formula, name }: HomogeneitySide) => `${formula} (${name})`
    const other = sides.findIndex(({ dim }) => !sameDimension(dim, first.dim, true))
    const message =
      sides.length === 1
        ? `La expresión es coherente y tiene dimensión ${written(first)}.`
        : other === -1
          ? verdict('Es homogénea,', `todos los miembros tienen dimensión ${written(first)} → ${first.si}.`)
          : isFalse(
              `el miembro izquierdo es ${written(first)} y el ${other === 1 ? 'derecho' : `${other + 1}.º`} es ${written(sides[other]!)}.`,
            )
    return { ok: true, homogeneous: other === -1, sides, assumed, message }
  } catch (error) {
    const { name, message } = error as Error
    if (name !== 'DimensionError') return { ...refusal(message), assumed }
    return { ok: true, homogeneous: false, sides: [], assumed, message: isFalse(message), error: message }
  }
}

/** An angle is a number here: beside mass and length its A would be read as amperes. */
function sideOf(text: string, measured: DimensionVector): HomogeneitySide {
  const dim = withoutAngle(measured)
  return {
    ...{ text, dim, name: dimensionName(dim) },
    ...{ formula: dimensionFormula(dim), si: siBaseUnitText(dim) || '1' },
  }
}
