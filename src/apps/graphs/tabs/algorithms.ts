/*
 * Offers the graph algorithms under one calling form, whatever each one needs or returns. A table
 * joins a label and the required ends to a function that computes and another that sums up, and
 * entry wraps them as an Algorithm. The user's vertex names become indices first; then the chosen
 * algorithm computes, in slices if it is a generator, and resolves to headers, steps and a summary
 * built on request. The ends that an algorithm declares also decide which fields the graph tab
 * enables.
 */
import { runInSlices } from '../../../engines/slices.ts'
import type { Block, Parts } from '../../../kit/frames/kit/blocks.ts'
import { chromaticTrace, greedyColouringTrace } from '../algorithms/colouring.ts'
import { fleuryTrace, hierholzerTrace } from '../algorithms/euler.ts'
import { maxFlowTrace } from '../algorithms/flow.ts'
import { hamiltonTrace } from '../algorithms/hamilton.ts'
import { bipartiteMatchingTrace } from '../algorithms/matching.ts'
import { planarityTrace } from '../algorithms/planarity.ts'
import { bellmanFordTrace, dijkstraTrace, floydWarshallTrace } from '../algorithms/shortest-paths.ts'
import { kruskalTrace, primTrace } from '../algorithms/spanning-trees.ts'
import type { Recording } from '../algorithms/trace.ts'
import {
  breadthFirstSearch,
  componentsTrace,
  depthFirstSearch,
  strongComponentsTrace,
} from '../algorithms/traversals.ts'
import { type GraphModel, resolveVertex } from '../graph/model.ts'
import * as summaries from './summaries.ts'

export interface Algorithm {
  label: string
  /** It begins at a vertex of the user's choosing. */
  src?: true
  /** It can, or must, be given a destination. */
  dst?: 'opt' | 'req'
  run(graph: GraphModel, ends: Ends, signal: AbortSignal): Promise<Recording & { summary(): Parts<Block> }>
}

/**
 * Indices into the graph's nodes, not labels; target is absent when no destination was given.
 */
interface Ends {
  source: number
  target?: number
}

/**
 * The keys are the values of state.algo, and their order is that of the chooser. entry calls
 * compute with the graph and the ends, so a trace passed bare gets the ends as its second
 * argument; one that expects something else there needs a wrapper, as hamiltonTrace does.
 */
export const ALGORITHMS = {
  bfs: entry(
    'Recorrido en anchura (BFS)',
    { src: true },
    (graph, { source }) => breadthFirstSearch(graph, source),
    summaries.breadthFirst,
  ),
  dfs: entry(
    'Recorrido en profundidad (DFS)',
    { src: true },
    (graph, { source }) => depthFirstSearch(graph, source),
    summaries.depthFirst,
  ),
  cc: entry('Componentes conexas', {}, componentsTrace, summaries.components),
  scc: entry('Componentes fuertemente conexas', {}, strongComponentsTrace, summaries.components),
  dijkstra: entry(
    'Caminos mínimos: Dijkstra',
    { src: true, dst: 'opt' },
    (graph, { source, target }) => dijkstraTrace(graph, source, target),
    summaries.distances,
  ),
  bellman: entry(
    'Caminos mínimos: Bellman-Ford',
    { src: true, dst: 'opt' },
    (graph, { source, target }) => bellmanFordTrace(graph, source, target),
    summaries.bellmanFord,
  ),
  floyd: entry('Todas las parejas: Floyd-Warshall', {}, floydWarshallTrace, summaries.allPairs),
  prim: entry(
    'Árbol de expansión mínima: Prim',
    { src: true },
    (graph, { source }) => primTrace(graph, source),
    summaries.spanningTree,
  ),
  kruskal: entry('Árbol de expansión mínima: Kruskal', {}, kruskalTrace, summaries.spanningTree),
  euler: entry('Euleriano: Hierholzer', {}, hierholzerTrace, summaries.euler),
  fleury: entry('Euleriano: Fleury', {}, fleuryTrace, summaries.euler),
  hamc: entry(
    'Ciclo hamiltoniano (vuelta atrás)',
    { src: true },
    (graph, { source }) => hamiltonTrace(graph, { start: source }),
    summaries.hamilton,
  ),
  hamp: entry(
    'Camino hamiltoniano (vuelta atrás)',
    { src: true },
    (graph, { source }) => hamiltonTrace(graph, { start: source, cycle: false }),
    summaries.hamilton,
  ),
  flow: entry(
    'Flujo máximo: Edmonds-Karp',
    { src: true, dst: 'req' },
    (graph, { source, target }) => maxFlowTrace(graph, source, target!),
    summaries.flow,
  ),
  match: entry('Emparejamiento bipartito máximo', {}, bipartiteMatchingTrace, summaries.matching),
  greedy: entry('Coloreo voraz (Welsh-Powell)', {}, greedyColouringTrace, summaries.greedyColouring),
  chroma: entry('Número cromático (exacto)', {}, (graph) => chromaticTrace(graph), summaries.chromatic),
  planar: entry('Planaridad y fórmula de Euler', {}, planarityTrace, summaries.planarity),
}
export type AlgorithmId = keyof typeof ALGORITHMS
export const ALGORITHM_IDS = Object.keys(ALGORITHMS) as AlgorithmId[]

/** Runs an algorithm between the vertices that the user has named. Its errors are sentences for the user. */
export function runAlgorithm(
  graph: GraphModel,
  { algo, src, dst }: { algo: AlgorithmId; src: string; dst: string },
  signal: AbortSignal,
) {
  const algorithm = ALGORITHMS[algo]
  if (!graph.nodes.length) throw new Error('El grafo está vacío.')
  // A blank name, or an algorithm without src, gives vertex 0, which exists because an empty graph
  // was refused above. For kruskal, a name left in the field is not even looked up.
  const source = algorithm.src && src.trim() ? resolveVertex(graph, src) : 0
  const target = algorithm.dst && dst.trim() ? resolveVertex(graph, dst) : undefined
  // Only flow demands a destination; its entry asserts that target is present on the strength of
  // this check.
  if (algorithm.dst === 'req' && target === undefined)
    throw new Error('Elige el vértice de destino (sumidero).')
  // The checks above throw at once, whereas a failing computation rejects the promise: a caller
  // that awaits this call inside a try catches both.
  return algorithm.run(graph, { source, target }, signal)
}

/**
 * Result ties compute to its summary, and the Algorithm that comes out hides it, so one table can
 * hold recordings of different types.
 */
function entry<Result extends Recording>(
  label: string,
  needs: Pick<Algorithm, 'src' | 'dst'>,
  compute: (graph: GraphModel, ends: Ends) => Result | Generator<void, Result>,
  summary: (graph: GraphModel, result: Result) => Parts<Block>,
): Algorithm {
  return {
    label,
    ...needs,
    async run(graph, ends, signal) {
      const work = compute(graph, ends)
      // A generator has done no work yet when compute returns it; runInSlices takes it to its
      // result under the signal. A plain recording is already finished and the signal has no say
      // in it. The two are told apart by next, so no recording may have a property of that name.
      const result = 'next' in work ? await runInSlices(work, signal) : work
      return { headers: result.headers, steps: result.steps, summary: () => summary(graph, result) }
    },
  }
}
