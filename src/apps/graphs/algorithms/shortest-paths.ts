/*
 * Finds shortest paths from one source by Dijkstra or Bellman-Ford, and between all pairs by
 * Floyd-Warshall, recording each stage. The first two share `createRelaxation`, whose `relax` is
 * the one place where their distances and predecessors change. Next to each length a bulk is kept,
 * the sum of the absolute weights, which scales the tolerance for rounding errors. Negative cycles
 * are looked for by relaxing further once the distances should have settled.
 */
import { counted } from '../../../engines/text/wording.ts'
import { adjacencyLists, type Edge, type GraphModel, verticesOf } from '../graph/model.ts'
import { namesOf, formatGraphNumber as num } from '../graph/naming.ts'
import {
  createStepTrace,
  noPredecessors,
  type Path,
  type Predecessors,
  type Recording,
  tracePath,
} from './trace.ts'

/**
 * Fixes the nearest open vertex in each turn and relaxes its edges. That is final only because no
 * weight is negative, hence the check at the top. The tree is built for all reachable vertices
 * even when a target is given.
 */
export function dijkstraTrace(graph: GraphModel, source: number, target?: number) {
  if (graph.edges.some(({ w }) => w < 0))
    throw new Error('Dijkstra no admite pesos negativos: usa Bellman-Ford.')
  const { name, route } = namesOf(graph)
  const lists = adjacencyLists(graph)
  const vertices = verticesOf(graph)
  const trace = createStepTrace(['Iter.', 'Fija', ...vertices.map(name)])
  const { paths, relax } = createRelaxation(graph, [source])
  const { dist, prev, prevEdge } = paths
  const open = new Set(vertices)
  // An open vertex shows its distance and, if it has one, its predecessor; a fixed one shows a
  // tick.
  const cell = (v: number) => (open.has(v) ? num(dist[v]!) + (prev[v]! < 0 ? '' : `,${name(prev[v]!)}`) : '✓')

  trace.nodes[source] = 'src'
  trace.labels[source] = '0'
  trace.step(`Inicio: d(${name(source)}) = 0, el resto ∞.`, [0, '—', ...vertices.map(cell)])
  while (open.size) {
    // The strict comparison lets the earlier vertex win a tie.
    const u = [...open].reduce((best, v) => (dist[v]! < dist[best]! ? v : best))
    // If even the nearest vertex is at infinity, the remaining ones cannot be reached.
    if (dist[u] === Infinity) break
    const notes: string[] = []
    trace.nodes[u] = 'cur'
    for (const { to: v, w, e } of lists[u]!) {
      if (v === u || !open.has(v)) continue
      // Must be read before `relax` overwrites it, or the edge that drops out of the tree would
      // keep its mark.
      const replaced = prevEdge[v]!
      trace.edges[e] = 'try'
      if (!relax({ u, v, w, e })) continue
      if (replaced >= 0) trace.edges[replaced] = undefined
      trace.edges[e] = 'tree'
      trace.nodes[v] = 'front'
      trace.labels[v] = num(dist[v]!)
      notes.push(`${name(v)} = ${num(dist[v]!)}`)
    }
    const relaxed = notes.length ? ` Se relaja: ${notes.join(', ')}.` : ''
    // Recorded while `u` is still open, so its row shows the final distance; the tick appears from
    // the next row on.
    trace.step(`Se fija ${name(u)} con d = ${num(dist[u]!)}.${relaxed}`, [
      trace.steps.length,
      name(u),
      ...vertices.map(cell),
    ])
    trace.unmark('try')
    trace.nodes[u] = u === source ? 'src' : 'vis'
    open.delete(u)
  }

  const end = (msg: string) => ({ ...paths, ...trace.end(msg) })
  if (target === undefined) return end('Árbol de caminos mínimos terminado.')
  if (dist[target] === Infinity) return end(`${name(target)} no es alcanzable desde ${name(source)}.`)
  const path = tracePath(paths, target)
  trace.mark(path, 'path')
  return end(
    `Camino mínimo ${route([source, target])}: ${route(path.nodes)} (longitud ${num(dist[target]!)}).`,
  )
}

/**
 * Relaxes all arcs in rounds, which copes with negative weights. A shortest path has at most n − 1
 * arcs, so n − 1 rounds are enough unless a negative cycle can be reached.
 */
export function bellmanFordTrace(graph: GraphModel, source: number, target?: number) {
  const { name, route } = namesOf(graph)
  const vertices = verticesOf(graph)
  const arcs = arcsOf(graph)
  const trace = createStepTrace(['Ronda', 'Cambios', ...vertices.map(name)])
  const { paths, relax } = createRelaxation(graph, [source])
  const { dist } = paths
  const distances = () => dist.map((d) => num(d))

  trace.nodes[source] = 'src'
  trace.labels[source] = '0'
  trace.step(`Inicio: d(${name(source)}) = 0.`, [0, '—', ...distances()])
  for (let round = 1; round < vertices.length; round++) {
    const notes: string[] = []
    // Arcs are relaxed in place, so an improvement can be used later in the same round and the
    // distances may settle early.
    for (const arc of arcs) {
      if (!relax(arc)) continue
      trace.labels[arc.v] = num(dist[arc.v]!)
      notes.push(`${name(arc.v)}=${trace.labels[arc.v]}`)
    }
    trace.edges.length = 0
    // The tree marks are rebuilt from the predecessors, since an improvement may have replaced an
    // edge marked in an earlier round.
    for (const e of paths.prevEdge) if (e >= 0) trace.edges[e] = 'tree'
    const news = notes.length ? `se relaja ${notes.join(', ')}` : 'sin cambios (se puede parar)'
    trace.step(`Ronda ${round}: ${news}.`, [round, notes.join(' ') || '∅', ...distances()])
    if (!notes.length) break
  }

  // This goes on relaxing the same paths, so if a cycle is found the returned distances have moved
  // beyond those of the last recorded round.
  const negativeCycle = findNegativeCycle(arcs, paths, relax)
  const end = (msg: string) => ({ ...paths, negativeCycle, ...trace.end(msg) })
  if (negativeCycle) {
    const weight = negativeCycle.edges.reduce((sum, e) => sum + graph.edges[e]!.w, 0)
    trace.edges.length = 0
    trace.mark(negativeCycle, 'neg')
    return end(
      `Ciclo negativo alcanzable: ${route(negativeCycle.nodes)} (peso ${num(weight)}). No existen caminos mínimos.`,
    )
  }
  // The source may not reach every cycle. A second check over the whole graph decides whether the
  // message must be limited to reachable ones.
  const verdict = hasNegativeCycle(graph) ? 'Sin ciclos negativos alcanzables' : 'Sin ciclos negativos'
  if (target === undefined || dist[target] === Infinity)
    return end(`${verdict}: las distancias son definitivas.`)
  const path = tracePath(paths, target)
  trace.mark(path, 'path')
  return end(
    `${verdict}. Camino ${route([source, target])}: ${route(path.nodes)} (longitud ${num(dist[target]!)}).`,
  )
}

/** Each step carries its matrix of distances. */
export interface AllPairs extends Recording {
  dist: number[][]
  /** There is a negative cycle. */
  negative: boolean
}

/**
 * After the round for k, the matrix holds the shortest lengths whose intermediate vertices are
 * among those up to k, so k has to be the outermost loop. Yields once per round.
 */
export function* floydWarshallTrace(graph: GraphModel): Generator<void, AllPairs> {
  const { name } = namesOf(graph)
  const vertices = verticesOf(graph)
  const trace = createStepTrace()
  const dist = vertices.map((i) => vertices.map((j): number => (i === j ? 0 : Infinity)))
  // Of parallel edges the lightest counts. On the diagonal a loop only matters if negative, as 0
  // is already there.
  for (const { u, v, w } of arcsOf(graph)) dist[u]![v] = Math.min(dist[u]![v]!, w)
  const bulk = dist.map((row) => row.map(Math.abs))
  // Rows are copied because later rounds change the matrix in place.
  const snapshot = () => dist.map((row) => row.slice())

  trace.step('D⁽⁰⁾: pesos directos (∞ si no hay arista).', undefined, snapshot())
  for (const k of vertices) {
    let improved = 0
    for (const i of vertices) {
      for (const j of vertices) {
        const through = dist[i]![k]! + dist[k]![j]!
        // The plain comparison discards most candidates, including infinite ones, before the bulk
        // is worked out.
        if (!(through < dist[i]![j]!)) continue
        const size = bulk[i]![k]! + bulk[k]![j]!
        if (!isShorter(through, size, dist[i]![j]!, bulk[i]![j]!)) continue
        dist[i]![j] = withoutNoise(through, size)
        bulk[i]![j] = size
        improved++
      }
    }
    trace.nodes.length = 0
    trace.nodes[k] = 'cur'
    trace.step(
      `k = ${name(k)}: se permite pasar por ${name(k)} (${counted(improved, 'mejora')}).`,
      undefined,
      snapshot(),
    )
    yield
  }
  const negative = vertices.some((i) => dist[i]![i]! < 0)
  const msg = negative
    ? 'Hay un ciclo negativo (algún D[i][i] < 0): las distancias no están definidas.'
    : 'Matriz final de distancias mínimas.'
  return { dist, negative, ...trace.end(msg, dist) }
}

type Arc = Edge & { e: number }

/**
 * An undirected edge becomes two arcs with the same index, a loop only one. A negative undirected
 * edge is therefore a negative cycle: with weight −1, going there and back costs −2.
 */
const arcsOf = ({ directed, edges }: GraphModel): Arc[] =>
  edges.flatMap(({ u, v, w }, e) => [{ u, v, w, e }, ...(directed || u === v ? [] : [{ u: v, v: u, w, e }])])

/**
 * What rounding can leave in a length, as a part of its bulk: the sum of its weights without their signs.
 * Without it, 0.1 + 0.7 − 0.8 would be a negative cycle.
 */
const NOISE = 2e-14

/**
 * An infinite known length needs its own case: its bulk is infinite too, and the difference would
 * be NaN, so nothing would ever be reached. Otherwise the gain must exceed the noise: with lengths
 * and bulks near 10 the margin is about 4e-13.
 */
const isShorter = (length: number, bulk: number, known: number, knownBulk: number) =>
  known === Infinity ? length < known : length < known - NOISE * (bulk + knownBulk)

/**
 * For 0.1 + 0.7 − 0.8 the sum is about −1e-16 and the bulk 1.6, so the length is below 3.2e-14 and
 * becomes 0.
 */
const withoutNoise = (length: number, bulk: number) => (Math.abs(length) < NOISE * bulk ? 0 : length)

/** The best paths known from the sources. `relax` takes an arc into them, and says whether it was an improvement. */
function createRelaxation({ nodes }: GraphModel, sources: number[]) {
  const dist = nodes.map((_, v): number => (sources.includes(v) ? 0 : Infinity))
  const bulk = [...dist]
  const paths = { dist, ...noPredecessors(nodes.length) }
  function relax({ u, v, w, e }: Arc): boolean {
    const [length, size] = [dist[u]! + w, bulk[u]! + Math.abs(w)]
    // An arc from an unreached vertex has infinite length and is refused here, so callers need not
    // test for it.
    if (!isShorter(length, size, dist[v]!, bulk[v]!)) return false
    dist[v] = withoutNoise(length, size)
    bulk[v] = size
    paths.prev[v] = u
    paths.prevEdge[v] = e
    return true
  }
  return { paths, relax }
}

/** After n − 1 rounds, an arc that still improves a path lies on a negative cycle or comes from one. */
function findNegativeCycle(arcs: Arc[], paths: Predecessors, relax: (arc: Arc) => boolean): Path | null {
  for (let arc = arcs.find(relax); arc; arc = arcs.find(relax)) {
    // Takes as many steps back as there are vertices; the array's values are ignored, only its
    // length counts. That many steps end either on a cycle or past a source, where −1 stays −1.
    const onCycle = paths.prev.reduce((v) => paths.prev[v] ?? -1, arc.v)
    // The predecessors do not form a cycle yet, so relaxing continues until they do.
    if (onCycle < 0) continue
    const { nodes, edges } = tracePath(paths, onCycle)
    return { nodes: [...nodes, nodes[0]!], edges }
  }
  return null
}

/** Anywhere in the graph. */
function hasNegativeCycle(graph: GraphModel): boolean {
  const arcs = arcsOf(graph)
  // With each vertex a source at distance 0, a cycle is noticed wherever it lies.
  const { relax } = createRelaxation(graph, verticesOf(graph))
  // One round per vertex, stopping at the first without improvement. If all n rounds improve
  // something, there is a negative cycle. `filter` is used because it relaxes every arc, where
  // `some` would stop at the first success.
  return graph.nodes.every(() => arcs.filter(relax).length > 0)
}
