/*
 * Computes a maximum flow by repeatedly finding a shortest augmenting path and pushing its
 * bottleneck along it. The array `flows` is the state shared by the inner functions: `room`
 * derives the residual capacity from it, `search` explores where room is left, and the main loop
 * updates it. When no path reaches the sink, the vertices still reached form one side of a minimum
 * cut, from which the cut edges and their capacity are read.
 */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { type GraphModel, verticesOf } from '../graph/model.ts'
import { namesOf, formatGraphNumber as num } from '../graph/naming.ts'
import { createStepTrace, noPredecessors, tracePath } from './trace.ts'

const MAX_ITERATIONS = 10_000

/**
 * By the method of Edmonds and Karp; the weights are the capacities. A negative entry of `flows` goes from `v` to `u`
 * along an undirected edge. `S` is the source's side of a minimum cut.
 */
export function maxFlowTrace(graph: GraphModel, source: number, sink: number) {
  const { directed, nodes, edges } = graph
  if (source === sink) throw new Error('La fuente y el sumidero deben ser distintos.')
  if (edges.some(({ w }) => w < 0)) throw new Error('Las capacidades no pueden ser negativas.')
  const { name, list, route } = namesOf(graph)
  const trace = createStepTrace(['Iter.', 'Camino de aumento', 'Cuello', 'Flujo total'])
  const indices = [...edges.keys()]
  // Arcs are listed at both ends even in a directed graph, because a search may go against an arc
  // to take flow back.
  const incident = nodes.map((_, v) => indices.filter((e) => edges[e]!.u === v || edges[e]!.v === v))
  const flows = edges.map(() => 0)
  let maxFlow = 0

  /** How much more the edge can carry away from one of its ends. */
  function room(e: number, from: number): number {
    const { u, w } = edges[e]!
    // With w = 5 and a flow of 3, 2 more can leave `u`. From `v`, 3 can be sent back along a
    // directed edge, and 8 along an undirected one, which also has its own 5 that way.
    return from === u ? netSum(w, -flows[e]!) : netSum(directed ? 0 : w, flows[e]!)
  }

  function search() {
    // Iterating the set while adding to it visits vertices breadth first, so the path found has
    // the fewest edges possible.
    const reached = new Set([source])
    const { prev, prevEdge } = noPredecessors(nodes.length)
    for (const from of reached) {
      for (const e of incident[from]!) {
        // Subtracting one end from the sum leaves the other. A loop gives `from` itself, which is
        // already reached and is skipped.
        const to = edges[e]!.u + edges[e]!.v - from
        if (reached.has(to) || room(e, from) <= 0) continue
        reached.add(to)
        prev[to] = from
        prevEdge[to] = e
      }
    }
    return { reached, path: reached.has(sink) ? tracePath({ prev, prevEdge }, sink) : null }
  }

  function markFlows(special: number[], mark: 'path' | 'cut') {
    for (const e of indices) trace.edges[e] = flows[e] ? 'flow' : undefined
    for (const e of special) trace.edges[e] = mark
  }

  trace.nodes[source] = 'src'
  trace.nodes[sink] = 'sink'
  trace.step(`Fuente ${name(source)}, sumidero ${name(sink)}. Flujo inicial 0.`, [0, '—', '—', 0])
  for (let { path } = search(); path; { path } = search()) {
    if (trace.steps.length > MAX_ITERATIONS) throw new Error('Demasiadas iteraciones.')
    const tails = path.nodes
    // The vertex at position `at` is the one from which edge `at` is left, which settles the
    // direction in which its room is measured.
    const bottleneck = Math.min(...path.edges.map((e, at) => room(e, tails[at]!)))
    for (const [at, e] of path.edges.entries()) {
      // Going against the entered direction lowers the flow: 3 with a bottleneck of 2 becomes 1,
      // and on an undirected edge it may drop below zero.
      flows[e] = netSum(flows[e]!, tails[at] === edges[e]!.u ? bottleneck : -bottleneck)
    }
    maxFlow += bottleneck
    markFlows(path.edges, 'path')
    const row = [route(tails), num(bottleneck), num(maxFlow)]
    trace.step(`Camino ${row[0]} con cuello de botella ${row[1]}. Flujo = ${row[2]}.`, [
      trace.steps.length,
      ...row,
    ])
  }

  // The flows have not changed since the last failed search, so this gives the same reached set,
  // without the sink.
  const { reached } = search()
  const S = verticesOf(graph).filter((v) => reached.has(v))
  const cut = indices.filter((e) => {
    const { u, v } = edges[e]!
    // In a directed graph only arcs leaving the source's side count towards the capacity;
    // undirected edges count whichever end is inside.
    return reached.has(u) !== reached.has(v) && (!directed || reached.has(u))
  })
  const cutCapacity = cut.reduce((sum, e) => sum + edges[e]!.w, 0)
  markFlows(cut, 'cut')
  for (const v of nodes.keys()) if (v !== source && v !== sink) trace.nodes[v] = reached.has(v) ? 'cS' : 'cT'
  for (const e of indices) trace.labels[`e${e}`] = `${num(Math.abs(flows[e]!))}/${num(edges[e]!.w)}`
  const msg = `Flujo máximo = ${num(maxFlow)} = capacidad del corte mínimo S = {${list(S)}} (${num(cutCapacity)}).`
  return { source, sink, maxFlow, flows, cut, S, cutCapacity, ...trace.end(msg) }
}
