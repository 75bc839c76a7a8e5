/*
 * Reads a finite relation and reports its pairs, matrix, graph, properties, closures, equivalence
 * classes and order. The set is settled first, then the relation is read on it, and the cards are
 * derived from that one matrix. Elements travel as places in A and turn into text when written.
 * Classes and the Hasse card are worked out after the properties they depend on have been
 * confirmed, because the algebra behind them assumes those properties.
 */
import { formatSetValue, setValueKey } from '../../../domain/sets/finite-set.ts'
import {
  badge,
  card,
  code,
  drawing,
  fold,
  note,
  paragraph,
  paragraphOf,
  strong,
  table,
  pairs as terms,
} from '../../../kit/frames/kit/blocks.ts'
import { elementsOfArrows, readElementSet } from '../algebra/elements.ts'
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
import { numeralsOf, type SetsAnswer, setText } from './parts.ts'

export const relationAnswer: SetsAnswer = ({ relA, relRule, relSub }, read) => {
  // With A blank, the elements come from both sides of the pairs. The result is empty if the rule
  // lists none.
  const listed = relA.trim() ? [] : read('relRule', (text) => elementsOfArrows(text, 'both'))
  // Elements inferred from the pairs pass the same two checks as typed ones. At the limit of 40
  // the matrix has 1600 cells, and the transitivity check looks at up to 64000 triples.
  const A = read('relA', (text) => {
    const elements = listed.length ? listed : readElementSet(text)
    if (!elements.length) throw new Error('Escribe el conjunto A.')
    if (elements.length > 40) throw new Error('Máximo 40 elementos para analizar la relación.')
    return elements
  })
  // Must follow A, whose order fixes the rows and columns.
  const R = read('relRule', (text) => relationFromRule(A, text))
  return [
    numeralsOf(relA, relRule),
    listed.length > 0 && note('Sin A, se toman los elementos de los pares.'),
    analysis(R, relSub),
  ]
}

/** How the elements and pairs of a relation are written. */
const writerOf = ({ A }: FiniteRelation) => ({
  labels: A.map(formatSetValue),
  // Takes the undefined that a search for a least, greatest or bound gives when there is none.
  one: (at: number | undefined) => (at === undefined ? 'no existe' : formatSetValue(A[at]!)),
  // Places may repeat: the pairs (1, 2) and (1, 3) give 1 twice as domain. The comparison is
  // numeric because the default sort goes by text and would put place 10 before place 2.
  many: (places: number[]) => setText([...new Set(places)].sort((a, b) => a - b).map((at) => A[at]!)),
  pairs: (list: Pair[], most = 600) =>
    setText(
      list.map(([a, b]) => [A[a]!, A[b]!]),
      most,
    ),
})

const claim = (text: string, tone: 'ok' | 'warn', why: string) =>
  paragraph(badge(`${text}:`, tone), ` ${why}`)

function analysis(R: FiniteRelation, subset: string) {
  const write = writerOf(R)
  const [pairs, properties] = [pairsOf(R), relationProperties(R)]
  // Names the required properties that fail. An empty string means that none does, so the result
  // is both the test and the reason shown.
  const lacking = (...needed: (keyof typeof properties)[]) =>
    needed.filter((name) => !properties[name].holds).join(', ')
  const [notEquivalence, notOrder] = [
    lacking('reflexiva', 'simétrica', 'transitiva'),
    lacking('reflexiva', 'antisimétrica', 'transitiva'),
  ]
  // Classes are found by the first true cell of each row, which is meaningful just for an
  // equivalence. The empty list keeps the card below free of classes otherwise.
  const classes = notEquivalence ? [] : equivalenceClasses(R)
  const bit = (holds: boolean) => ({ text: String(Number(holds)), cls: holds ? 'is-true' : 'st-zero' })
  // Kept as a function so that a large matrix can be handed to `fold` uncalled; up to 20 elements
  // it is called at once and shown open.
  const matrix = () => [
    table(
      ['R', ...write.labels],
      R.matrix.map((row, a) => [strong(write.labels[a]!), ...row.map(bit)]),
      { cls: 'st-matrix' },
    ),
  ]
  // Each closure is measured against R itself, so the three lists do not build on one another.
  const closures = () => {
    const { reflexive, symmetric, transitive } = relationClosures(R)
    return Object.entries({
      Reflexiva: reflexive,
      Simétrica: symmetric,
      'Transitiva (Warshall)': transitive,
    }).map(([name, added]) =>
      paragraph(strong(name), ` — añade ${added.length} par(es): ${write.pairs(added, 400)}`),
    )
  }
  return [
    card(
      'Relación',
      code(`A = ${write.many([...R.A.keys()])}`),
      code(`R = ${write.pairs(pairs, 1500)}`),
      terms([
        ['|R|', pairs.length],
        ['Dominio', write.many(pairs.map(([a]) => a))],
        ['Recorrido', write.many(pairs.map(([, b]) => b))],
        ['R⁻¹', write.pairs(pairsOf(inverseRelation(R)))],
        ['R ∘ R', write.pairs(pairsOf(squareRelation(R)))],
      ]),
    ),
    R.A.length > 20 ? fold('Matriz', matrix) : card('Matriz', matrix()),
    card(
      'Grafo dirigido',
      drawing(() => drawRelationGraph(write.labels, pairs)),
    ),
    card(
      'Propiedades',
      table(
        ['Propiedad', '', 'Motivo'],
        Object.entries(properties).map(([name, { holds, why }]) => [
          name,
          badge(holds ? 'Sí' : 'No', holds ? 'ok' : 'bad'),
          why,
        ]),
        { cls: 'st-props' },
      ),
    ),
    fold('Clausuras', closures),
    card(
      'Equivalencia',
      notEquivalence
        ? claim('No es de equivalencia', 'warn', `no es ${notEquivalence}.`)
        : claim('Es de equivalencia', 'ok', `${classes.length} clase(s).`),
      classes.map((members) => code(`[${write.one(members[0])}] = ${write.many(members)}`)),
      !notEquivalence && code(`A/R = {${classes.map(write.many).join(', ')}}`),
    ),
    notOrder
      ? card('Orden', claim('No es un orden parcial', 'warn', `no es ${notOrder}.`))
      : orderCard(R, properties.total.holds, subset),
  ]
}

/**
 * Called once reflexivity, antisymmetry and transitivity hold, which the cover and the bounds take
 * for granted.
 */
function orderCard(R: FiniteRelation, isTotal: boolean, subsetText: string) {
  const write = writerOf(R)
  const { cover, minimal, maximal, least, greatest, lattice } = partialOrderInfo(R)
  const { subset, problem } = readSubset(R, subsetText)
  // A subset that is blank or could not be read is empty here, and all elements would then be its
  // bounds. The rows on bounds are therefore shown just for a non-empty subset.
  const { upper, lower, sup, inf } = orderBounds(R, subset)
  // The first match wins: the chosen subset hides the other marks, and an element that is both
  // maximal and minimal, such as an isolated one, is marked maximal.
  const mark = (element: number) =>
    subset.includes(element)
      ? 'is-sel'
      : maximal.includes(element)
        ? 'is-max'
        : minimal.includes(element)
          ? 'is-min'
          : ''
  return card(
    'Diagrama de Hasse',
    paragraph(
      badge(isTotal ? 'Es un orden total' : 'Es un orden parcial (no total)', 'ok'),
      ' ',
      badge(lattice ? 'Es retículo' : 'No es retículo', lattice ? 'ok' : 'warn'),
    ),
    drawing(() => drawHasseDiagram(write.labels, cover, mark)),
    paragraphOf('st-legend')(
      { text: 'minimal', cls: 'is-min' },
      { text: 'maximal', cls: 'is-max' },
      subset.length > 0 && { text: 'del subconjunto', cls: 'is-sel' },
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
    problem && note(`Sin cotas: ${problem}`),
  )
}

/**
 * Failures are returned as `problem` instead of thrown, so a bad subset costs the bounds but not
 * the rest of the card.
 */
function readSubset({ A }: FiniteRelation, text: string): { subset: number[]; problem?: string } {
  try {
    const [values, keys] = [readElementSet(text), A.map(setValueKey)]
    // A value that is not in A becomes −1. With A = {1, 2, 3} and the subset {2, 7} this gives [1,
    // −1], and the message names 7, the first one missing.
    const subset = values.map((value) => keys.indexOf(setValueKey(value)))
    return subset.includes(-1)
      ? { subset: [], problem: `${formatSetValue(values[subset.indexOf(-1)]!)} no está en A.` }
      : { subset }
  } catch (error) {
    return { subset: [], problem: (error as Error).message }
  }
}
