/** Vertices and edges are known everywhere by their place in these lists. Loops and parallel edges are allowed. */
export interface GraphModel {
  /** Another one for each graph that is given as a whole, by a list, a matrix or an example. */
  id?: string
  directed: boolean
  nodes: { label: string; x: number; y: number }[]
  edges: Edge[]
}

export interface Edge {
  u: number
  v: number
  w: number
}

/** The edge `e`, of weight `w`, as seen from one of its ends. */
export interface Neighbour {
  to: number
  w: number
  e: number
}

const MAX_VERTICES = 100
const MAX_EDGES = 1000

export const emptyGraph = (directed = false): GraphModel => ({ directed, nodes: [], edges: [] })

/** Why a graph of this size is refused; nothing when it is not. */
export function sizeFault(vertices: number, edges: number): string | undefined {
  if (vertices > MAX_VERTICES) return `Un grafo admite como máximo ${MAX_VERTICES} vértices.`
  return edges > MAX_EDGES ? `Un grafo admite como máximo ${MAX_EDGES} aristas.` : undefined
}

/** A copy of a saved graph, or nothing if any of it is wrong: with a vertex missing, its edges would join others. */
export function restoreGraph(saved: unknown): GraphModel | undefined {
  const { id, directed, nodes, edges } = (saved ?? {}) as Partial<GraphModel>
  if (!Array.isArray(nodes) || !Array.isArray(edges) || sizeFault(nodes.length, edges.length))
    return undefined
  const isVertex = (end: number) => Number.isInteger(end) && end >= 0 && end < nodes.length
  const isSound =
    nodes.every((node) => typeof node?.label === 'string' && [node.x, node.y].every(Number.isFinite)) &&
    edges.every((edge) => isVertex(edge?.u) && isVertex(edge.v) && Number.isFinite(edge.w))
  if (!isSound) return undefined
  const graph = {
    id: typeof id === 'string' ? id : undefined,
    directed: Boolean(directed),
    nodes: nodes.map(({ label, x, y }) => ({ label, x, y })),
    edges: edges.map(({ u, v, w }) => ({ u, v, w })),
  }
  // Two windows may have given the same name at the same time.
  for (const [at, node] of graph.nodes.entries())
    if (graph.nodes.findIndex(({ label }) => label === node.label) < at) node.label = nextFreeLabel(graph)
  return graph
}

/** A … Z, A1 … Z1, A2 … */
export const autoLabel = (index: number) =>
  String.fromCharCode(65 + (index % 26)) + (Math.floor(index / 26) || '')

export function nextFreeLabel({ nodes }: GraphModel): string {
  const taken = new Set(nodes.map(({ label }) => label))
  let index = 0
  while (taken.has(autoLabel(index))) index++
  return autoLabel(index)
}

/** The vertex of that name, or else one whose name differs only in case. */
export function resolveVertex(graph: GraphModel, text: string): number {
  const found = findVertex(graph, text)
  if (found < 0) throw new Error(`No existe el vértice «${text.trim()}».`)
  return found
}

export const hasVertex = (graph: GraphModel, text: string) => findVertex(graph, text) >= 0

function findVertex({ nodes }: GraphModel, text: string): number {
  const name = text.trim()
  const exact = nodes.findIndex(({ label }) => label === name)
  return exact >= 0 ? exact : nodes.findIndex(({ label }) => label.toLowerCase() === name.toLowerCase())
}

/** Its edges go with it; the vertices after it move down one place. */
export function withoutVertex({ nodes, edges, ...graph }: GraphModel, vertex: number): GraphModel {
  const shifted = (end: number) => (end > vertex ? end - 1 : end)
  const left = edges.filter(({ u, v }) => u !== vertex && v !== vertex)
  return {
    ...graph,
    nodes: nodes.toSpliced(vertex, 1),
    edges: left.map(({ u, v, w }) => ({ u: shifted(u), v: shifted(v), w })),
  }
}

export const verticesOf = ({ nodes }: GraphModel) => [...nodes.keys()]

export const isWeighted = ({ edges }: GraphModel) => edges.some(({ w }) => w !== 1)

export const undirected = (graph: GraphModel): GraphModel => ({ ...graph, directed: false })

export const vertexPairKey = (a: number, b: number) => (a < b ? `${a},${b}` : `${b},${a}`)

/** The order of a Spanish dictionary, with A2 before A10. */
export const compareLabels = new Intl.Collator('es', { numeric: true }).compare

/** Where one can go from each vertex, by name and then by edge: the order in which every algorithm tries them. */
export function adjacencyLists({ directed, nodes, edges }: GraphModel): Neighbour[][] {
  const lists = nodes.map((): Neighbour[] => [])
  for (const [e, { u, v, w }] of edges.entries()) {
    lists[u]!.push({ to: v, w, e })
    if (!directed && u !== v) lists[v]!.push({ to: u, w, e })
  }
  for (const list of lists) list.sort((a, b) => compareLabels(nodes[a.to]!.label, nodes[b.to]!.label))
  return lists
}

/** The distinct neighbours of each vertex, whatever the directions. */
export const neighbourSets = (graph: GraphModel): Set<number>[] =>
  adjacencyLists(undirected(graph)).map((list) => new Set(list.map(({ to }) => to)))

/** Parallel edges add up. */
export function adjacencyMatrix(
  { directed, nodes, edges }: GraphModel,
  { weights = false } = {},
): number[][] {
  const matrix = nodes.map(() => nodes.map(() => 0))
  for (const { u, v, w } of edges) {
    matrix[u]![v]! += weights ? w : 1
    if (!directed && u !== v) matrix[v]![u]! += weights ? w : 1
  }
  return matrix
}

export function incidenceMatrix({ directed, nodes, edges }: GraphModel): number[][] {
  const atHead = directed ? -1 : 1
  return nodes.map((_, vertex) =>
    edges.map(({ u, v }) => {
      if (u === vertex) return u === v ? 2 : 1
      return v === vertex ? atHead : 0
    }),
  )
}

/** A loop adds 2 to `deg`. */
export function degreeTable({ nodes, edges }: GraphModel): { deg: number; in: number; out: number }[] {
  const table = nodes.map(() => ({ deg: 0, in: 0, out: 0 }))
  for (const { u, v } of edges) {
    table[u]!.out++
    table[u]!.deg++
    table[v]!.in++
    table[v]!.deg++
  }
  return table
}
