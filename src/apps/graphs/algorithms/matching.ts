/*
 * Builds a maximum matching of a two-sided graph and derives a minimum vertex cover from it. The
 * sides come first; an edge within one side ends the run with empty results. Then `augment` is
 * tried once from each vertex of X, changing the shared `partner` table, and the cover is read off
 * by walking alternating paths from the X vertices left single.
 */
import { adjacencyLists, type GraphModel, type Neighbour, undirected, verticesOf } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { bipartition } from '../graph/properties.ts'
import { createStepTrace } from './trace.ts'

/** A largest matching by augmenting paths, and König's smallest cover. Directions are ignored. */
export function bipartiteMatchingTrace(graph: GraphModel) {
  const { name, list, edge } = namesOf(graph)
  const trace = createStepTrace(['Iter.', 'Vértice libre', 'Camino alternante', 'Tamaño'])
  const { side, conflict } = bipartition(graph)
  if (conflict !== undefined) {
    trace.edges[conflict] = 'neg'
    const msg = `El grafo no es bipartito (la arista ${edge(conflict)} une dos vértices del mismo lado).`
    return { bipartite: false, matching: [], cover: [], ...trace.end(msg) }
  }
  const lists = adjacencyLists(undirected(graph))
  const vertices = verticesOf(graph)
  const [X, Y] = [vertices.filter((v) => !side[v]), vertices.filter((v) => side[v])]
  // Kept symmetric: both ends of a matched edge name each other and the same edge index, and
  // single vertices have no entry.
  const partner: (Omit<Neighbour, 'w'> | undefined)[] = []
  let matching: number[] = []

  /** Finds `x` a partner, if need be by finding that one's partner another. Gives the path of the changes. */
  function augment(x: number, visited: Set<number>): number[] | null {
    for (const { to, e } of lists[x]!) {
      if (visited.has(to)) continue
      // Each Y vertex is tried once per search, which ends the recursion and loses nothing, as a
      // second try would fail again.
      visited.add(to)
      const rival = partner[to]
      const rest = rival ? augment(rival.to, visited) : []
      if (!rest) continue
      // Partners are written only after the rest of the path has succeeded, so a failed search
      // changes nothing. If x1 wants y, held by x0, and x0 can move to z, the path is x1, y, x0,
      // z.
      partner[x] = { to, e }
      partner[to] = { to: x, e }
      return [x, to, ...rest]
    }
    return null
  }

  for (const v of vertices) trace.nodes[v] = side[v] ? 'cT' : 'cS'
  trace.step(`Bipartición: X = {${list(X)}}, Y = {${list(Y)}}.`)
  for (const x of X) {
    const path = augment(x, new Set())
    // Each matched edge appears twice in `partner`, once from each end, and the set keeps one.
    matching = [...new Set(partner.flatMap((each) => each?.e ?? []))]
    trace.edges.length = 0
    for (const e of matching) trace.edges[e] = 'match'
    const msg = path
      ? `Desde ${name(x)}: camino de aumento ${list(path, ' – ')}. |M| = ${matching.length}.`
      : `Desde ${name(x)} no hay camino de aumento.`
    trace.step(msg, [trace.steps.length, name(x), path ? list(path, '–') : '—', matching.length])
  }

  const alternating = new Set(X.filter((x) => !partner[x]))
  for (const v of alternating) {
    // From X the walk leaves by edges outside the matching, from Y only by the matched edge. The
    // set grows while it is iterated, so new vertices are followed too.
    for (const { to, e } of lists[v]!) if ((e === partner[v]?.e) === Boolean(side[v])) alternating.add(to)
  }
  // Takes the X vertices that were not reached and the Y vertices that were, which gives one end
  // of each matched edge.
  const cover = vertices.filter((v) => alternating.has(v) === Boolean(side[v]))
  const pairs = matching.map((e) => edge(e)).join(', ') || '∅'
  const msg = `Emparejamiento máximo de tamaño ${matching.length}: ${pairs}. Cobertura mínima (König): {${list(cover)}}.`
  return { bipartite: true, matching, cover, ...trace.end(msg) }
}
