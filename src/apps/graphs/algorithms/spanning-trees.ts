/*
 * Builds minimum spanning trees of undirected graphs in two ways: by growing a tree from a vertex,
 * and by taking edges in order of weight. Both refuse directed graphs before doing anything else,
 * collect edge indices in `tree` and keep a running total. A graph that is not connected is no
 * error: it yields a tree per component, which shows in the edge count falling short of n − 1.
 */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { counted } from '../../../engines/text/wording.ts'
import { type GraphModel, verticesOf } from '../graph/model.ts'
import { namesOf, formatGraphNumber as num } from '../graph/naming.ts'
import { createDisjointSets } from '../graph/properties.ts'
import { createStepTrace, type Recording } from './trace.ts'

export interface SpanningTree extends Recording {
  /** The edges, in the order in which they were chosen. */
  tree: number[]
  total: number
  /** The graph is not connected: there is a tree for each component. */
  forest: boolean
}

/**
 * Grows the tree by the lightest edge with one end inside and one outside. The candidates are
 * gathered afresh from all edges after each addition, which is simple but costs a full pass each
 * time.
 */
export function primTrace(graph: GraphModel, start = 0): SpanningTree {
  demandUndirected(graph)
  const { name, list } = namesOf(graph)
  const trace = createStepTrace(['Paso', 'Arista', 'Peso', 'Total', 'En el árbol'])
  const vertices = verticesOf(graph)
  const inside = new Set<number>()
  const tree: number[] = []
  let total = 0
  const record = (msg: string, edge: string, weight: string) =>
    trace.step(msg, [
      tree.length,
      edge,
      weight,
      num(total),
      list(
        vertices.filter((v) => inside.has(v)),
        ' ',
      ),
    ])
  // Exactly one end must be inside, which leaves out loops and edges that would close a cycle.
  const leaving = () => [...graph.edges.entries()].filter(([, { u, v }]) => inside.has(u) !== inside.has(v))

  // The start comes first; any other vertex still outside when its turn comes belongs to another
  // component and becomes the root of a new tree.
  for (const root of [start, ...vertices]) {
    if (inside.has(root)) continue
    inside.add(root)
    trace.nodes[root] = 'src'
    record(`Se empieza el árbol en ${name(root)}.`, '—', '—')
    for (let candidates = leaving(); candidates.length; candidates = leaving()) {
      // The strict comparison gives a tie to the edge entered first.
      const [e, { u, v, w }] = candidates.reduce((best, next) => (next[1].w < best[1].w ? next : best))
      const [near, far] = inside.has(u) ? [u, v] : [v, u]
      for (const [other] of candidates) trace.edges[other] = 'try'
      // Has to follow the marking of the candidates, since the chosen edge is one of them.
      trace.edges[e] = 'tree'
      trace.nodes[far] = 'vis'
      inside.add(far)
      tree.push(e)
      total = netSum(total, w)
      const edge = list([near, far], '–')
      record(`Arista mínima que sale del árbol: ${edge} (${num(w)}).`, edge, num(w))
      // Cleared after the step is recorded, so the step shows the edges that were in competition.
      trace.unmark('try')
    }
  }
  // Five vertices in two components give 3 edges, less than 4, and so a forest.
  const forest = tree.length < vertices.length - 1
  const msg = `Árbol de expansión mínima: ${counted(tree.length, 'arista')}, peso total ${num(total)}.`
  return { tree, total, forest, ...trace.end(forest ? forestMessage(total) : msg) }
}

/**
 * Goes through the edges from lightest to heaviest and takes those that join two separate
 * components, which the disjoint sets keep track of.
 */
export function kruskalTrace(graph: GraphModel): SpanningTree {
  demandUndirected(graph)
  const { edge } = namesOf(graph)
  const trace = createStepTrace(['Paso', 'Arista', 'Peso', 'Decisión', 'Total'])
  // Entries are sorted with their indices, so marks and results still refer to the graph's own
  // edges. Equal weights keep the order of entry, as the sort is stable.
  const sorted = [...graph.edges.entries()].sort(([, a], [, b]) => a.w - b.w)
  const sets = createDisjointSets(graph.nodes.length)
  const needed = graph.nodes.length - 1
  const tree: number[] = []
  let total = 0

  trace.step(
    `Aristas ordenadas: ${sorted.map(([e, { w }]) => `${edge(e, '')}(${num(w)})`).join(', ') || '∅'}`,
  )
  for (const [e, { u, v, w }] of sorted) {
    // The tree is complete, and any further edge would close a cycle. In a triangle with weights
    // 1, 2 and 3 the last edge is not even examined.
    if (tree.length === needed) break
    const record = (why: string, decision: string) =>
      trace.step(`${edge(e)} (${num(w)}) ${why}.`, [
        trace.steps.length,
        edge(e),
        num(w),
        decision,
        num(total),
      ])
    // `join` does two things at once: it merges the components of the ends and tells whether they
    // were separate.
    if (sets.join(u, v)) {
      tree.push(e)
      total = netSum(total, w)
      trace.edges[e] = 'tree'
      trace.nodes[u] = trace.nodes[v] = 'vis'
      // Recorded after the total is raised, because the row reads it at the moment of the call.
      record('une dos componentes: se acepta', 'aceptada')
    } else {
      trace.edges[e] = 'rej'
      record('cerraría un ciclo: se descarta', 'descartada')
    }
  }
  // Rejected edges stay marked through the steps and are cleared for the final picture, leaving
  // the tree alone.
  trace.unmark('rej')
  const forest = tree.length < needed
  const msg = `Árbol de expansión mínima: peso total ${num(total)}.`
  return { tree, total, forest, ...trace.end(forest ? forestMessage(total) : msg) }
}

const forestMessage = (total: number) =>
  `El grafo no es conexo: bosque de expansión mínima de peso ${num(total)}.`

function demandUndirected({ directed }: GraphModel) {
  if (!directed) return
  throw new Error('El árbol de expansión mínima se define para grafos no dirigidos (desactiva «dirigido»).')
}
