import {
  adjacencyLists,
  degreeTable,
  type GraphModel,
  undirected,
  vertexPairKey,
  verticesOf,
} from './model.ts'

export function graphProperties(graph: GraphModel) {
  const { directed, nodes, edges } = graph
  const [n, m] = [nodes.length, edges.length]
  const pairs = directed ? n * (n - 1) : (n * (n - 1)) / 2
  const loops = edges.filter(({ u, v }) => u === v).length
  const multi = new Set(edges.map(({ u, v }) => (directed ? `${u},${v}` : vertexPairKey(u, v)))).size < m
  const simple = !loops && !multi
  const components = connectedComponents(graph).length
  const degreeSequence = degreeTable(graph)
    .map(({ deg }) => deg)
    .sort((a, b) => b - a)
  return {
    n,
    m,
    loops,
    simple,
    components,
    connected: components <= 1,
    /** The degree that all vertices have. */
    regular: n && degreeSequence[0] === degreeSequence.at(-1) ? degreeSequence[0]! : null,
    density: pairs && (m - loops) / pairs,
    tree: !directed && components === 1 && m === n - 1,
    complete: simple && n > 0 && m === pairs,
    degreeSequence,
  }
}

/** Directions are ignored. In the order of their first vertices. */
export function connectedComponents(graph: GraphModel): number[][] {
  const sets = createDisjointSets(graph.nodes.length)
  for (const { u, v } of graph.edges) sets.join(u, v)
  const byRoot = new Map<number, number[]>()
  for (const vertex of verticesOf(graph)) {
    const root = sets.find(vertex)
    byRoot.set(root, [...(byRoot.get(root) ?? []), vertex])
  }
  return [...byRoot.values()]
}

/** The numbers below `count`, each at first in a set of its own. */
export function createDisjointSets(count: number) {
  const parent = Array.from({ length: count }, (_, item) => item)
  function find(item: number): number {
    if (parent[item] !== item) parent[item] = find(parent[item]!)
    return parent[item]!
  }
  /** False when they were together already. */
  function join(a: number, b: number): boolean {
    if (find(a) === find(b)) return false
    parent[find(a)] = find(b)
    return true
  }
  return { find, join }
}

/** The side, 0 or 1, of each vertex. `conflict` is the first edge found with both ends on one side. */
export function bipartition(graph: GraphModel): { bipartite: boolean; side: number[]; conflict?: number } {
  const lists = adjacencyLists(undirected(graph))
  const side = graph.nodes.map(() => -1)
  let conflict: number | undefined
  for (const start of verticesOf(graph)) {
    if (side[start] !== -1) continue
    side[start] = 0
    const queue = [start]
    for (const v of queue) {
      for (const { to, e } of lists[v]!) {
        if (side[to] === side[v]) conflict ??= e
        if (side[to] !== -1) continue
        side[to] = 1 - side[v]!
        queue.push(to)
      }
    }
  }
  return { bipartite: conflict === undefined, side, conflict }
}
