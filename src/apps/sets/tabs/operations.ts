import { FiniteSet } from '../../../domain/sets/finite-set.ts'
import {
  createKitForm,
  createKitOutput,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import {
  kitBadge,
  kitCard,
  kitFold,
  kitLazyFold,
  kitNote,
  kitTable,
} from '../../../kit/frames/kit/kit-frame.ts'
import { tgExamples } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { evalSetExpr, parseSetDefinitions, type SetEnv, universeOf } from '../algebra/evaluate.ts'
import { parseSetExpr, printSetExpr, type SetExprNode } from '../algebra/expression.ts'
import { inclusionExclusion, parseCardinalList } from '../algebra/inclusion-exclusion.ts'
import { checkSetLaw, isInside, regionLabel } from '../algebra/regions.ts'
import { LAWS } from '../examples.ts'
import type { SetsState, SetsTab, SetsTabContext } from '../state.ts'
import { large, SET_KEYS, setText, verdict } from './parts.ts'

const QUICK = ['A ∪ B', 'A ∩ B', 'A − B', 'A Δ B', 'Aᶜ', 'A × B', '𝒫(A)', '|A ∪ B|', 'A ⊆ B']

export function createOperationsTab(context: SetsTabContext): SetsTab {
  const { state, persist } = context
  const form = createKitForm(context, 'sets')
  const readSets = () =>
    form.read('defs', (text) => {
      const { sets, errors } = parseSetDefinitions(text)
      if (errors.length) throw new Error(errors.join(' · '))
      return sets
    })

  const result = createKitOutput(() => {
    const sets = readSets()
    const node = form.read('expr', parseSetExpr)
    const value = form.read('expr', () => evalSetExpr(node, sets))
    const shown =
      value instanceof FiniteSet
        ? [large(setText(value.values(), 2000)), h('p', {}, kitBadge(`cardinal ${value.size}`))]
        : typeof value === 'number'
          ? large(String(value))
          : verdict(value, ['Verdadero', 'Falso'])
    return [
      kitCard('Resultado', kitCode(printSetExpr(node)), shown),
      kitLazyFold('Conjuntos definidos', () => [tableOf(sets)]),
    ]
  })

  const law = createKitOutput(() => {
    const sides = [form.read('lawL', parseSetExpr), form.read('lawR', parseSetExpr)] as const
    const { names, lhsRegions, counter } = checkSetLaw(...sides)
    const [has, lacks] = (lhsRegions.includes(counter!) ? sides : sides.toReversed()).map(printSetExpr)
    const where =
      names.map((name, i) => `x ${isInside(counter!, i) ? '∈' : '∉'} ${name}`).join(', ') || 'x ∈ U'
    const why =
      counter === undefined
        ? `Ambos lados ocupan las mismas regiones (${lhsRegions.length} de ${2 ** names.length}) para todo ${names.join(', ') || 'U'}.`
        : `Un elemento x con ${where} está en ${has} pero no en ${lacks}.`
    const region =
      counter !== undefined && kitNote(`Región que lo refuta: ${regionLabel(counter, names) || 'U'}.`)
    return [
      kitCard(
        null,
        verdict(counter === undefined, ['Es una ley', 'No es una ley'], why),
        region,
        withOwnSets(sides),
      ),
    ]
  })

  function withOwnSets(sides: readonly SetExprNode[]) {
    const { sets, errors } = parseSetDefinitions(state.defs)
    try {
      const [left, right] = sides.map((side) => setText((evalSetExpr(side, sets) as FiniteSet).values(), 300))
      return !errors.length && kitNote(`Con tus conjuntos: izquierda = ${left}, derecha = ${right}.`)
    } catch {
      // A law may speak of sets that are not defined.
      return null
    }
  }

  let countsSets = false
  const union = createKitOutput(() => {
    const { names, card, note } = countsSets
      ? cardinalsOf(readSets())
      : { ...form.read('cards', parseCardinalList), note: '' }
    const { steps, total } = inclusionExclusion(names, card)
    return [
      kitCard(null, steps.map(kitCode), h('p', {}, kitBadge(`Total: ${total}`, 'ok')), note && kitNote(note)),
    ]
  })

  /** The output that was last asked for. */
  let asked = result
  function ask(output: typeof result, fields: Partial<SetsState> = {}) {
    Object.assign(state, fields)
    persist()
    form.sync()
    asked = output
    output.show()
    output.el.scrollIntoView({ block: 'nearest' })
  }
  function count(ofSets: boolean) {
    countsSets = ofSets
    ask(union)
  }

  const main = kitSplit(
    [
      form.field(
        'defs',
        'Conjuntos (uno por línea; U = universo)',
        'U = {1..10}\nA = {1, 2, 3, 4}\nB = {x | x par}',
        { rows: 4 },
      ),
      form.field('expr', 'Expresión', '(A ∪ B)ᶜ ∩ C'),
      form.symbols(SET_KEYS),
      kitButton('Calcular', () => ask(result), 'primary'),
      tgExamples(
        QUICK.map((expr) => ({ label: expr, title: `Calcular ${expr}`, run: () => ask(result, { expr }) })),
      ),
      kitNote(
        "Precedencia: ᶜ > × > ∩ > ∪ = − = Δ. Alias: u n - delta ' x P() |A| n(A). Comprensión: {x ∈ U | x > 3 ∧ par(x)}.",
      ),
    ],
    result.el,
  )
  const known = LAWS.map(([name, lawL, lawR]) =>
    h(
      'li',
      {},
      kitButton(`${name}: ${lawL} = ${lawR}`, () => ask(law, { lawL, lawR }), 'ghost', 'Comprobar esta ley'),
    ),
  )
  const laws = kitFold(
    'Leyes del álgebra de conjuntos',
    false,
    kitSplit(
      [
        form.field('lawL', 'Identidad: izquierda', 'A − (B ∪ C)'),
        form.field('lawR', 'derecha', '(A − B) ∩ (A − C)'),
        form.symbols(SET_KEYS.slice(0, 6)),
        kitButton('¿Es una ley?', () => ask(law)),
        law.el,
      ],
      h('ol.st-laws', {}, known),
    ),
  )
  const principle = kitFold(
    'Principio de inclusión-exclusión',
    false,
    kitSplit(
      [
        form.field('cards', 'Cardinales (si no usas los conjuntos)', '|A|=20, |B|=15, |A∩B|=5'),
        h(
          '.row',
          {},
          kitButton('Con los cardinales', () => count(false)),
          kitButton('Con los conjuntos definidos', () => count(true)),
        ),
      ],
      union.el,
    ),
  )
  function load() {
    form.sync()
    asked = result
    result.show()
  }

  return {
    el: h('div', {}, main, laws, principle),
    get answer() {
      return asked.el
    },
    fields: form.fields,
    run() {
      if (principle.contains(document.activeElement)) count(false)
      else ask(laws.contains(document.activeElement) ? law : result)
    },
    // An example of the Venn tab may have brought other sets.
    onShow: load,
    load,
  }
}

function tableOf(sets: SetEnv) {
  const rows = [...sets].map(([name, set]) => [name, set.size, setText(set.values(), 80)])
  if (!sets.has('U'))
    rows.push(['U', universeOf(sets).size, '(unión de todos; define U para el complemento)'])
  return kitTable(['', '|·|', 'elementos'], rows)
}

function cardinalsOf(sets: SetEnv) {
  const all = [...sets.keys()].filter((name) => name !== 'U')
  if (all.length < 2) throw new Error('Define al menos dos conjuntos (además de U).')
  const names = all.slice(0, 6)
  const chosen = (bits: number) => names.filter((_, i) => isInside(bits, i)).map((name) => sets.get(name)!)
  const sizes = Array.from(
    { length: 2 ** names.length },
    (_, bits) => bits && chosen(bits).reduce((a, b) => a.inter(b)).size,
  )
  const direct = chosen(sizes.length - 1).reduce((a, b) => a.union(b)).size
  const note = `Comprobación directa: |${names.join(' ∪ ')}| = ${direct}.${all.length > 6 ? ' Solo se usan los seis primeros conjuntos.' : ''}`
  return { names, card: (bits: number) => sizes[bits], note }
}
