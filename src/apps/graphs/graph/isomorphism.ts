/*
 * Decides whether two small graphs have the same structure, cheap checks first. Counts and degrees
 * are compared as text, and the first that differs ends the work with a reason. Only when all
 * agree does a backtracking search assign vertices one by one, which relies on both graphs having
 * equally many.
 */
import { adjacencyMatrix, compareLabels, degreeTable, type GraphModel, verticesOf } from './model.ts'
import { graphProperties } from './properties.ts'

export interface IsomorphismResult {
  isomorphic: boolean
  /** The image in the second graph of each vertex of the first. */
  mapping: number[] | null
  /**
   * The values for the first graph (`g`) and the second (`h`), filled in whatever the outcome.
   */
  invariants: { name: string; g: string; h: string; ok: boolean }[]
  /** How many assignments were tried. */
  explored: number
  reason: string
}

/**
 * The search can grow with the factorial of this number.
 */
const MAX_VERTICES = 12

/** Compares the invariants, and when they agree looks for a bijection. Parallel edges count; weights do not. */
export function isomorphismTest(first: GraphModel, second: GraphModel): IsomorphismResult {
  if (Math.max(first.nodes.length, second.nodes.length) > MAX_VERTICES) {
    throw new Error(`El isomorfismo admite como máximo ${MAX_VERTICES} vértices por grafo.`)
  }
  const row = (name: string, of: (graph: GraphModel) => string | number) => {
    const [g, h] = [String(of(first)), String(of(second))]
    return { name, g, h, ok: g === h }
  }
  const invariants = [
    row('Dirigido', ({ directed }) => (directed ? 'sí' : 'no')),
    row('Vértices', ({ nodes }) => nodes.length),
    row('Aristas', ({ edges }) => edges.length),
    row('Lazos', (graph) => graphProperties(graph).loops),
    row(first.directed ? 'Grados sal./ent.' : 'Sucesión de grados', (graph) =>
      signatures(graph).sort(compareLabels).reverse().join(' '),
    ),
  ]
  const differing = invariants.find(({ ok }) => !ok)
  if (differing) {
    // One label already ends in a dot, which would otherwise be doubled.
    const reason = `Difieren en: ${differing.name.toLowerCase().replace(/\.$/, '')}.`
    return { isomorphic: false, mapping: null, invariants, explored: 0, reason }
  }
  const { mapping, explored } = findBijection(first, second)
  const reason = mapping
    ? 'Se encontró una biyección que conserva las adyacencias.'
    : 'Los invariantes coinciden, pero ninguna biyección conserva las adyacencias (búsqueda exhaustiva).'
  return { isomorphic: mapping !== null, mapping, invariants, explored, reason }
}

/**
 * In a directed graph 2/1 and 1/2 must differ, though both have degree 3.
 */
const signatures = (graph: GraphModel) =>
  degreeTable(graph).map((degree) => (graph.directed ? `${degree.out}/${degree.in}` : String(degree.deg)))

function findBijection(first: GraphModel, second: GraphModel) {
  const [A, B] = [adjacencyMatrix(first), adjacencyMatrix(second)]
  const [kindA, kindB] = [signatures(first), signatures(second)]
  const degrees = degreeTable(first)
  // Vertices with many edges come first, as they tend to rule out wrong assignments sooner.
  const order = verticesOf(first).sort((a, b) => degrees[b]!.deg - degrees[a]!.deg)
  // Indexed by position in `order`, whereas `mapping` and `used` go by vertex. The diagonal
  // compares loops, which the search below does not look at.
  const candidates = order.map((t) =>
    verticesOf(second).filter((a) => kindA[t] === kindB[a] && A[t]![t] === B[a]![a]),
  )
  const mapping = order.map(() => -1)
  const used = order.map(() => false)
  let explored = 0

  function place(position: number): boolean {
    if (position === order.length) return true
    const t = order[position]!
    const placed = order.slice(0, position)
    for (const a of candidates[position]!) {
      if (used[a]) continue
      explored++
      // Both directions are compared, and as counts, so a doubled edge matches only another
      // doubled one.
      if (placed.some((s) => A[t]![s] !== B[a]![mapping[s]!] || A[s]![t] !== B[mapping[s]!]![a])) continue
      mapping[t] = a
      used[a] = true
      if (place(position + 1)) return true
      // `mapping[t]` may keep its old value: only vertices at earlier positions are read, and a
      // new try overwrites it.
      used[a] = false
    }
    return false
  }
  return { mapping: place(0) ? mapping : null, explored }
}
