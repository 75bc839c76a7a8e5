/*
 * Turns the findings of each graph algorithm into blocks for the result card: facts, tables,
 * verdicts and paths. Each exported function takes the graph and one algorithm's result and
 * computes nothing new about the graph, beyond tracing paths from recorded distances. Findings
 * refer to vertices and edges by index, so the graph passed must be the one the algorithm ran on;
 * the helpers at the end turn those indices into names.
 */
import { badge, drawing, fold, note, paragraph, type Tone, table } from '../../../kit/frames/kit/blocks.ts'
import type { Chromatic, greedyColouringTrace } from '../algorithms/colouring.ts'
import type { EulerTrail } from '../algorithms/euler.ts'
import type { maxFlowTrace } from '../algorithms/flow.ts'
import type { hamiltonTrace } from '../algorithms/hamilton.ts'
import type { bipartiteMatchingTrace } from '../algorithms/matching.ts'
import type { planarityTrace } from '../algorithms/planarity.ts'
import type { AllPairs, bellmanFordTrace, dijkstraTrace } from '../algorithms/shortest-paths.ts'
import type { SpanningTree } from '../algorithms/spanning-trees.ts'
import { tracePath } from '../algorithms/trace.ts'
import type { breadthFirstSearch, componentsTrace, depthFirstSearch } from '../algorithms/traversals.ts'
import { type GraphModel, verticesOf } from '../graph/model.ts'
import { namesOf, formatGraphNumber as num } from '../graph/naming.ts'
import { facts, MAX_OPEN_MATRIX, mono, vertexTable } from './parts.ts'

// What the result card says of each algorithm's findings.

export const breadthFirst = (
  graph: GraphModel,
  { order, level, tree }: ReturnType<typeof breadthFirstSearch>,
) => [
  facts(
    ['Orden', namesOf(graph).route(order)],
    ['Niveles', byVertex(graph, (v) => level[v], order)],
    ['Árbol BFS', edgeList(graph, tree) || '—'],
  ),
]

/**
 * Passing `order` to `byVertex` lists the vertices as they were visited, and leaves out those that
 * the search did not reach.
 */
export const depthFirst = (graph: GraphModel, { order, d, f, back }: ReturnType<typeof depthFirstSearch>) => [
  facts(
    ['Orden', namesOf(graph).route(order)],
    ['d/f', byVertex(graph, (v) => `${d[v]}/${f[v]}`, order)],
    ['Retroceso', edgeList(graph, back) || 'ninguna (sin ciclos alcanzables)'],
  ),
]

export const components = (graph: GraphModel, result: ReturnType<typeof componentsTrace>) => [
  facts(
    ...result.components.map((members, at): [string, string] => [
      `C${at + 1}`,
      `{${namesOf(graph).list(members)}}`,
    ]),
  ),
]

export function distances(graph: GraphModel, paths: ReturnType<typeof dijkstraTrace>) {
  const { name, route } = namesOf(graph)
  // An infinite distance means that the vertex was not reached, so no path is traced for it and a
  // dash stands in its place.
  const rows = paths.dist.map((d, v) => [
    name(v),
    num(d),
    d < Infinity ? route(tracePath(paths, v).nodes) : '—',
  ])
  return [table(['Vértice', 'Distancia', 'Camino'], rows)]
}

/**
 * A negative cycle replaces the table of distances: going round it again would lower the distances
 * of the vertices it reaches without end.
 */
export const bellmanFord = (graph: GraphModel, result: ReturnType<typeof bellmanFordTrace>) =>
  result.negativeCycle
    ? [verdict('Ciclo negativo', 'bad', namesOf(graph).route(result.negativeCycle.nodes))]
    : distances(graph, result)

/**
 * The final matrix does not change, so just the element is taken and `refresh` is left aside. A
 * matrix of 30 rows is shown at once; one of 31 goes into the fold.
 */
export function allPairs(graph: GraphModel, { dist, negative }: AllPairs) {
  const matrix = drawing(() => vertexTable(graph, (v) => dist[v]!.map((d) => num(d))).el)
  return [
    negative
      ? verdict('Hay un ciclo negativo', 'bad')
      : note('Matriz final de distancias (∞ = no alcanzable).'),
    dist.length > MAX_OPEN_MATRIX ? fold('Ver la matriz', () => [matrix]) : matrix,
  ]
}

export const spanningTree = (graph: GraphModel, { tree, total, forest }: SpanningTree) => [
  facts(
    ['Peso total', num(total)],
    ['Aristas', weightedEdgeList(graph, tree)],
    ['Tipo', forest ? 'bosque (grafo no conexo)' : 'árbol'],
  ),
]

export const euler = (graph: GraphModel, { type, reason, trail }: EulerTrail) =>
  trail
    ? [verdict(`Tiene ${type} euleriano`, 'ok', reason), mono(namesOf(graph).route(trail))]
    : [verdict('No es euleriano', 'bad', reason)]

/**
 * There are three outcomes. Finding no path proves that none exists only if the search was
 * exhausted; if it stopped early, the answer is inconclusive.
 */
export function hamilton(graph: GraphModel, { path, exhausted, explored }: ReturnType<typeof hamiltonTrace>) {
  const effort = `${explored} nodos explorados`
  if (path) return [verdict('Encontrado', 'ok', effort), mono(namesOf(graph).route(path))]
  return [exhausted ? verdict('No existe', 'bad', effort) : verdict('No concluyente', 'warn', effort)]
}

export function flow(
  graph: GraphModel,
  { source, sink, maxFlow, flows, cut, S, cutCapacity }: ReturnType<typeof maxFlowTrace>,
) {
  const { name, list } = namesOf(graph)
  // The sign of a flow gives its direction relative to the stored edge: −3 on an edge from A to B
  // with capacity 5 is written from B to A as 3 / 5. An edge without flow has no direction to
  // show, so it is written in the graph's own style.
  const rows = graph.edges.map(({ u, v, w }, e) => [
    flows[e] ? list(flows[e] > 0 ? [u, v] : [v, u], '→') : edgeList(graph, [e]),
    `${num(Math.abs(flows[e]!))} / ${num(w)}`,
  ])
  return [
    facts(
      [`Flujo máximo de ${name(source)} a ${name(sink)}`, num(maxFlow)],
      ['Corte mínimo', `S = {${list(S)}}`],
      ['Aristas del corte', weightedEdgeList(graph, cut)],
      ['Capacidad del corte', num(cutCapacity)],
    ),
    table(['Arista', 'Flujo / capacidad'], rows),
  ]
}

export const matching = (graph: GraphModel, result: ReturnType<typeof bipartiteMatchingTrace>) => [
  result.bipartite
    ? facts(
        ['Tamaño', result.matching.length],
        ['Emparejamiento', edgeList(graph, result.matching) || '∅'],
        ['Cobertura mínima (König)', `{${namesOf(graph).list(result.cover)}}`],
      )
    : verdict('No es bipartito', 'bad'),
]

/**
 * Colours are numbered from 0 in the result and from 1 on the card, here and for the chromatic
 * number.
 */
export const greedyColouring = (
  graph: GraphModel,
  { color, colors }: ReturnType<typeof greedyColouringTrace>,
) => [facts(['Colores usados', colors], ['Asignación', byVertex(graph, (v) => color[v]! + 1)])]

/**
 * Without an exact value the card gives the range between the bounds, such as 3 … 5. The test is
 * `??`, so a chromatic number of 0 would still be shown as a number.
 */
export const chromatic = (graph: GraphModel, { chromatic, color, lower, upper }: Chromatic) => [
  facts(
    ['χ(G)', chromatic ?? `${lower} … ${upper}`],
    ['Cota por clique', lower],
    ['Coloreo voraz', upper],
    ['Asignación', color ? byVertex(graph, (v) => color[v]! + 1) : '—'],
  ),
]

/**
 * `faces` is null for a graph that is not planar. Otherwise Euler's formula is written out: a
 * square has 4 vertices, 4 edges, 2 faces and 1 component, giving 4 − 4 + 2 = 2. The right side is
 * computed as 1 + C, not by adding up the left.
 */
export const planarity = (_: GraphModel, { reason, faces, V, E, C }: ReturnType<typeof planarityTrace>) =>
  faces === null
    ? [verdict('No plano', 'bad', reason)]
    : [
        verdict('Plano', 'ok', reason),
        facts(['V − E + F', `${V} − ${E} + ${faces} = ${1 + C}`], ['Componentes C', C], ['Caras F', faces]),
      ]

const verdict = (claim: string, tone: Tone, why = '') => paragraph(badge(claim, tone), ` ${why}`)

/**
 * The order of `vertices` is the order of the text, and vertices missing from it are not
 * mentioned. Levels 0 and 1 for A and B read A:0  B:1.
 */
const byVertex = (graph: GraphModel, value: (v: number) => unknown, vertices = verticesOf(graph)) =>
  vertices.map((v) => `${graph.nodes[v]!.label}:${value(v)}`).join('  ')

/**
 * Gives an empty string for no edges, which lets callers choose their own wording with `||`.
 */
const edgeList = (graph: GraphModel, edges: number[]) =>
  edges.map((e) => namesOf(graph).edge(e, graph.directed ? '→' : '–')).join(', ')

/**
 * Each edge goes through `edgeList` alone, so that its weight can follow its name. Unlike that
 * function, this one supplies the dash for an empty list itself.
 */
const weightedEdgeList = (graph: GraphModel, edges: number[]) =>
  edges.map((e) => `${edgeList(graph, [e])} (${num(graph.edges[e]!.w)})`).join(', ') || '—'
