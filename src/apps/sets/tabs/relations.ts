import { formatSetValue, setValueKey } from '../../../domain/sets/finite-set.ts'
import {
  createKitForm,
  createKitOutput,
  formBehaviour,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitCard, kitLazyFold, kitNote, kitTable } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { readElementSet } from '../algebra/elements.ts'
import {
  equivalenceClasses,
  type FiniteRelation,
  inverseRelation,
  orderBounds,
  type Pair,
  pairsOf,
  partialOrderInfo,
  relationClosures,
  relationFromRule,
  relationProperties,
  squareRelation,
} from '../algebra/relations.ts'
import { drawHasseDiagram, drawRelationGraph } from '../drawings/diagrams.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'
import { setText, terms } from './parts.ts'

export function createRelationsTab(context: SetsTabContext): SetsTab {
  const form = createKitForm(context, 'fol')
  const output = createKitOutput(() => {
    const A = form.read('relA', (text) => {
      const elements = readElementSet(text)
      if (!elements.length) throw new Error('Escribe el conjunto A.')
      if (elements.length > 40) throw new Error('Máximo 40 elementos para analizar la relación.')
      return elements
    })
    return analysis(
      form.read('relRule', (text) => relationFromRule(A, text)),
      context.state.relSub,
    )
  })
  return {
    el: kitSplit(
      [
        form.field('relA', 'Conjunto A', '{1, 2, 3, 4, 6, 12}'),
        form.field('relRule', 'Relación: pares o regla en x, y', 'x ∣ y   o   (1,2), (2,3)'),
        form.symbols([...'∣≤≥>≠∧∨¬{}', ' mod ']),
        h(
          '.row',
          {},
          form.field('relSub', 'Subconjunto para cotas (orden)', '{2, 3}'),
          kitButton('Analizar', output.show, 'primary'),
        ),
        kitNote(
          'Reglas: x ∣ y (divide), x ≤ y, (x − y) mod 3 = 0, x + y = 5… o pares (1,2), (2,3). A admite rangos: {1..10}.',
        ),
      ],
      output.el,
    ),
    ...formBehaviour(form, output),
  }
}

/** How the elements and pairs of a relation are written. */
const writerOf = ({ A }: FiniteRelation) => ({
  labels: A.map(formatSetValue),
  one: (at: number | undefined) => (at === undefined ? 'no existe' : formatSetValue(A[at]!)),
  many: (places: number[]) => setText([...new Set(places)].sort((a, b) => a - b).map((at) => A[at]!)),
  pairs: (list: Pair[], most = 600) =>
    setText(
      list.map(([a, b]) => [A[a]!, A[b]!]),
      most,
    ),
})

const claim = (text: string, tone: 'ok' | 'warn', why: string) =>
  h('p', {}, kitBadge(`${text}:`, tone), ` ${why}`)

function analysis(R: FiniteRelation, subset: string) {
  const write = writerOf(R)
  const [pairs, properties] = [pairsOf(R), relationProperties(R)]
  const lacking = (...needed: (keyof typeof properties)[]) =>
    needed.filter((name) => !properties[name].holds).join(', ')
  const [notEquivalence, notOrder] = [
    lacking('reflexiva', 'simétrica', 'transitiva'),
    lacking('reflexiva', 'antisimétrica', 'transitiva'),
  ]
  const classes = notEquivalence ? [] : equivalenceClasses(R)
  const bit = (holds: boolean) => h(holds ? 'span.is-true' : 'span.st-zero', {}, Number(holds))
  const matrix = () => [
    kitTable(
      ['R', ...write.labels],
      R.matrix.map((row, a) => [h('b', {}, write.labels[a]), ...row.map(bit)]),
      { cls: 'st-matrix' },
    ),
  ]
  const closures = () => {
    const { reflexive, symmetric, transitive } = relationClosures(R)
    return Object.entries({
      Reflexiva: reflexive,
      Simétrica: symmetric,
      'Transitiva (Warshall)': transitive,
    }).map(([name, added]) =>
      h('p', {}, h('b', {}, name), ` — añade ${added.length} par(es): ${write.pairs(added, 400)}`),
    )
  }
  return [
    kitCard(
      'Relación',
      kitCode(`R = ${write.pairs(pairs, 1500)}`),
      terms([
        ['|R|', pairs.length],
        ['Dominio', write.many(pairs.map(([a]) => a))],
        ['Recorrido', write.many(pairs.map(([, b]) => b))],
        ['R⁻¹', write.pairs(pairsOf(inverseRelation(R)))],
        ['R ∘ R', write.pairs(pairsOf(squareRelation(R)))],
      ]),
    ),
    R.A.length > 20 ? kitLazyFold('Matriz', matrix) : kitCard('Matriz', matrix()),
    kitCard('Grafo dirigido', drawRelationGraph(write.labels, pairs)),
    kitCard(
      'Propiedades',
      kitTable(
        ['Propiedad', '', 'Motivo'],
        Object.entries(properties).map(([name, { holds, why }]) => [
          name,
          kitBadge(holds ? 'Sí' : 'No', holds ? 'ok' : 'bad'),
          why,
        ]),
        { cls: 'st-props' },
      ),
    ),
    kitLazyFold('Clausuras', closures),
    kitCard(
      'Equivalencia',
      notEquivalence
        ? claim('No es de equivalencia', 'warn', `no es ${notEquivalence}.`)
        : claim('Es de equivalencia', 'ok', `${classes.length} clase(s).`),
      classes.map((members) => kitCode(`[${write.one(members[0])}] = ${write.many(members)}`)),
      !notEquivalence && kitCode(`A/R = {${classes.map(write.many).join(', ')}}`),
    ),
    notOrder
      ? kitCard('Orden', claim('No es un orden parcial', 'warn', `no es ${notOrder}.`))
      : orderCard(R, properties.total.holds, subset),
  ]
}

function orderCard(R: FiniteRelation, isTotal: boolean, subsetText: string) {
  const write = writerOf(R)
  const { cover, minimal, maximal, least, greatest, lattice } = partialOrderInfo(R)
  const { subset, problem } = readSubset(R, subsetText)
  const { upper, lower, sup, inf } = orderBounds(R, subset)
  const mark = (element: number) =>
    subset.includes(element)
      ? 'is-sel'
      : maximal.includes(element)
        ? 'is-max'
        : minimal.includes(element)
          ? 'is-min'
          : ''
  return kitCard(
    'Diagrama de Hasse',
    h(
      'p',
      {},
      kitBadge(isTotal ? 'Es un orden total' : 'Es un orden parcial (no total)', 'ok'),
      ' ',
      kitBadge(lattice ? 'Es retículo' : 'No es retículo', lattice ? 'ok' : 'warn'),
    ),
    drawHasseDiagram(write.labels, cover, mark),
    h(
      'p.st-legend',
      {},
      h('span.is-min', {}, 'minimal'),
      h('span.is-max', {}, 'maximal'),
      subset.length > 0 && h('span.is-sel', {}, 'del subconjunto'),
    ),
    terms([
      ['Minimales', write.many(minimal)],
      ['Maximales', write.many(maximal)],
      ['Mínimo', write.one(least)],
      ['Máximo', write.one(greatest)],
      ['Cobertura', write.pairs(cover)],
    ]),
    subset.length > 0 &&
      terms([
        [`Cotas sup. de ${write.many(subset)}`, write.many(upper)],
        ['Cotas inf.', write.many(lower)],
        ['Supremo', write.one(sup)],
        ['Ínfimo', write.one(inf)],
      ]),
    problem && kitNote(`Sin cotas: ${problem}`),
  )
}

function readSubset({ A }: FiniteRelation, text: string): { subset: number[]; problem?: string } {
  try {
    const [values, keys] = [readElementSet(text), A.map(setValueKey)]
    const subset = values.map((value) => keys.indexOf(setValueKey(value)))
    return subset.includes(-1)
      ? { subset: [], problem: `${formatSetValue(values[subset.indexOf(-1)]!)} no está en A.` }
      : { subset }
  } catch (error) {
    return { subset: [], problem: (error as Error).message }
  }
}
