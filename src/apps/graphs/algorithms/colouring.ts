import { counted } from '../../../engines/text/wording.ts'
import { type GraphModel, neighbourSets, verticesOf } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { classMark, createStepTrace, type Recording, type StepTrace } from './trace.ts'

/** In the order of Welsh and Powell. Colours count from 0, and are shown from 1. */
export function greedyColouringTrace(graph: GraphModel) {
  if (graph.edges.some(({ u, v }) => u === v)) throw new Error('Un vértice con lazo no se puede colorear.')
  const { name, list } = namesOf(graph)
  const trace = createStepTrace(['Paso', 'Vértice', 'Grado', 'Colores vecinos', 'Color'])
  const neighbours = neighbourSets(graph)
  const order = byDegree(graph, neighbours)
  const color = graph.nodes.map(() => -1)

  trace.step(`Orden por grado decreciente: ${list(order)}.`)
  for (const [position, v] of order.entries()) {
    const taken = new Set(Array.from(neighbours[v]!, (w) => color[w]! + 1).filter(Boolean))
    let shown = 1
    while (taken.has(shown)) shown++
    color[v] = shown - 1
    paint(trace, v, shown - 1)
    const around = [...taken].sort((a, b) => a - b).join(' ') || '—'
    trace.step(`${name(v)} recibe el color ${shown}.`, [
      position + 1,
      name(v),
      neighbours[v]!.size,
      around,
      shown,
    ])
  }
  const colors = Math.max(-1, ...color) + 1
  return {
    color,
    colors,
    ...trace.end(`Coloreo voraz con ${counted(colors, 'color', 'colores')} (cota superior de χ(G)).`),
  }
}

export interface Chromatic extends Recording {
  /** Null, as is the colouring, when the search ran into its limit. */
  chromatic: number | null
  color: number[] | null
  lower: number
  upper: number
}

const MAX_VERTICES = 30

/** Tries each number of colours from a clique's size to the greedy count. */
export function* chromaticTrace(graph: GraphModel, { limit = 2_000_000 } = {}): Generator<void, Chromatic> {
  if (graph.nodes.length > MAX_VERTICES) {
    throw new Error(`El coloreo exacto admite como máximo ${MAX_VERTICES} vértices.`)
  }
  const greedy = greedyColouringTrace(graph)
  const trace = createStepTrace(['k', '¿Se puede con k colores?', 'Nodos explorados'])
  const neighbours = neighbourSets(graph)
  const order = byDegree(graph, neighbours)
  const [lower, upper] = [greedyCliqueSize(order, neighbours), greedy.colors]
  const budget = { spent: 0, limit }
  let color: number[] | null = null

  for (let k = lower; !color && budget.spent <= limit; k++) {
    color = k === upper ? greedy.color : yield* colourWith(k, order, neighbours, budget)
    const record = (msg: string, answer: string) => trace.step(msg, [k, answer, budget.spent])
    if (color)
      record(`Con ${counted(k, 'color', 'colores')} sí${k === upper ? ' (coloreo voraz)' : ''}.`, 'sí')
    else if (budget.spent > limit) record(`Límite de búsqueda alcanzado en k = ${k}.`, '¿?')
    else record(`Con ${counted(k, 'color', 'colores')} es imposible.`, 'no')
  }
  for (const [v, c] of (color ?? greedy.color).entries()) paint(trace, v, c)
  const chromatic = color && new Set(color).size
  const bound = lower > 1 ? ` (Cota inferior por clique: ${lower}.)` : ''
  const msg = color
    ? `Número cromático χ(G) = ${chromatic}.${bound}`
    : `No concluyente: ${lower} ≤ χ(G) ≤ ${upper}.`
  return { chromatic, color, lower, upper, ...trace.end(msg) }
}

const byDegree = (graph: GraphModel, neighbours: Set<number>[]) =>
  verticesOf(graph).sort((a, b) => neighbours[b]!.size - neighbours[a]!.size)

function paint(trace: StepTrace, v: number, color: number) {
  trace.nodes[v] = classMark(color)
  trace.labels[v] = String(color + 1)
}

function greedyCliqueSize(order: number[], neighbours: Set<number>[]): number {
  const sizes = order.map((first) => {
    const clique = [first]
    for (const v of order) if (clique.every((member) => neighbours[v]!.has(member))) clique.push(v)
    return clique.length
  })
  return Math.max(0, ...sizes)
}

/** Backtracking that takes first the vertex with the most colours around it. Null: impossible, or the budget is spent. */
function* colourWith(
  k: number,
  order: number[],
  neighbours: Set<number>[],
  budget: { spent: number; limit: number },
): Generator<void, number[] | null> {
  const color = order.map(() => -1)
  /** For each vertex, how many of its neighbours have each colour, and how many colours that makes. */
  const around = order.map(() => new Int8Array(k))
  const saturation = new Int8Array(order.length)

  function count(v: number, c: number, by: 1 | -1) {
    for (const w of neighbours[v]!) {
      const counts = around[w]!
      if (!counts[c]) saturation[w]!++
      counts[c]! += by
      if (!counts[c]) saturation[w]!--
    }
  }

  function* search(inUse: number): Generator<void, boolean> {
    let v = -1
    for (const w of order) if (color[w] === -1 && (v < 0 || saturation[w]! > saturation[v]!)) v = w
    if (v < 0) return true
    if (++budget.spent % 1000 === 0) yield
    for (let c = 0; c < k && c <= inUse && budget.spent <= budget.limit; c++) {
      if (around[v]![c]) continue
      color[v] = c
      count(v, c, 1)
      if (yield* search(Math.max(inUse, c + 1))) return true
      count(v, c, -1)
      color[v] = -1
    }
    return false
  }
  return (yield* search(0)) ? color : null
}
