import { describe, expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { exampleGraph, GRAPH_EXAMPLES } from '../examples.ts'
import { adjacencyMatrix, autoLabel, type GraphModel, verticesOf } from '../graph/model.ts'
import { parseEdgeList } from '../graph/text.ts'
import { type AlgorithmId, runAlgorithm } from '../tabs/algorithms.ts'
import { chromaticTrace } from './colouring.ts'
import { type Pair, pairsAlong } from './embedding.ts'
import { fleuryTrace, hierholzerTrace } from './euler.ts'
import { maxFlowTrace } from './flow.ts'
import { hamiltonTrace } from './hamilton.ts'
import { bipartiteMatchingTrace } from './matching.ts'
import { planarityTrace } from './planarity.ts'
import { bellmanFordTrace, dijkstraTrace, floydWarshallTrace } from './shortest-paths.ts'
import { kruskalTrace, primTrace } from './spanning-trees.ts'
import { strongComponentsTrace } from './traversals.ts'

const { signal } = new AbortController()
const example = (label: string) => GRAPH_EXAMPLES.find((each) => each.label === label)!

test.each([
  ['Dijkstra', 's → y → t → x (longitud 9)'],
  ['Dijkstra no dirigido', 'Camino mínimo A → E: A → C → F → E (longitud 20).'],
  ['Bellman-Ford', 'Sin ciclos negativos. Camino s → z: s → y → x → t → z (longitud −2).'],
  ['Ciclo negativo', 'A → B → C → A (peso −2)'],
  ['Árbol mínimo', 'peso total 37.'],
  ['Flujo máximo', 'Flujo máximo = 23 = capacidad del corte mínimo S = {s, v1, v2, v4} (23).'],
  ['Puentes de Königsberg', 'Hay 4 vértices de grado impar (A, B, C, D)'],
  ['Casita (camino euleriano)', /^Camino euleriano \(Fleury\): A( → .){7} → B$/],
  ['Grafo de Petersen', 'χ(G) = 3. (Cota inferior por clique: 2.)'],
  ['Cubo (hamiltoniano)', /^Ciclo hamiltoniano: A( → .){7} → A /],
  ['K₅ (no plano)', 'E = 10 > 3V − 6 = 9'],
  ['K₃,₃ (no plano)', 'E = 9 > 2V − 4 = 8'],
  ['Bipartito: tareas', 'tamaño 4: Ana–T2, Beto–T1, Cris–T3, Dani–T4'],
  ['Componentes fuertes', '4 componentes fuertemente conexas'],
  ['BFS en un árbol', 'A → B → C → D → E → F → G → H'],
])('the example %s', async (label, verdict) => {
  const { steps } = await runAlgorithm(exampleGraph(example(label)), { dst: '', ...example(label) }, signal)
  expect(steps.at(-1)!.msg).toMatch(verdict)
})

test.each<[AlgorithmId, string, string]>([
  ['bfs', 'A A10; A A2', 'A → A2 → A10'],
  ['dfs', 'A B; B C; C A', '1 arista de retroceso'],
  ['dfs', 'A B; A B', 'hay ciclo'],
  ['hamc', 'A B', 'No existe ciclo'],
  ['hamc', 'A B; B A', 'A → B → A'],
  ['bellman', 'A->B 0.1; B->C 0.7; C->A -0.8', 'Sin ciclos negativos:'],
  ['floyd', 'A->B 0.1; B->C 0.7; C->A -0.8', 'Matriz final'],
  ['bellman', 'A->B 1e-9; B->A -2e-9; A->C 1e15', '(peso −1×10⁻⁹)'],
  ['floyd', 'A->B 1e-9; B->A -2e-9; A->C 1e15', 'Hay un ciclo negativo'],
  ['bellman', 'A B -1', '(peso −2)'],
  ['bellman', 'A->B; C->C -1', 'Sin ciclos negativos alcanzables'],
  ['prim', 'A B 2; C D 3', 'bosque de expansión mínima de peso 5'],
  ['fleury', 'A A', 'Circuito euleriano (Fleury): A → A'],
  ['planar', 'A B; B C; C D; D A; A A', 'F = 3 caras'],
  ['chroma', 'A; B', 'χ(G) = 1.'],
])('%s on %j', async (algo, edges, verdict) => {
  const { steps } = await runAlgorithm(parseEdgeList(edges), { algo, src: 'a', dst: '' }, signal)
  expect(steps.at(-1)!.msg).toContain(verdict)
})

test("Dijkstra's table shows each distance with its predecessor until it is fixed", () => {
  const { steps } = dijkstraTrace(exampleGraph(example('Dijkstra no dirigido')), 0)
  expect(steps[3]!.row).toEqual(['3', 'C', '✓', '✓', '9,A', '11,C', '20,C', '∞'])
})

test('flow against the order in which an edge was typed is marked', () => {
  const { flows, steps } = maxFlowTrace(parseEdgeList('s a 1; t a 5'), 0, 2)
  expect(flows).toEqual([1, -1])
  expect(steps.at(-1)).toMatchObject({ edges: ['cut', 'flow'], labels: { e1: '1/5' } })
})

test('a search that runs into its limit claims nothing', () => {
  const petersen = exampleGraph(example('Grafo de Petersen'))
  expect(hamiltonTrace(petersen, { limit: 50 })).toMatchObject({ path: null, exhausted: false })
  expect(hamiltonTrace(petersen)).toMatchObject({ path: null, exhausted: true, steps: { length: 301 } })
  expect(runAtOnce(chromaticTrace(petersen, { limit: 2 }))).toMatchObject({
    chromatic: null,
    lower: 2,
    upper: 3,
  })
})

describe('random graphs against brute force', () => {
  let seed = 29
  function below(count: number) {
    seed = (seed * 48271) % 2147483647
    return seed % count
  }
  const upTo = (count: number) => [...Array(count).keys()]
  const shuffled = <Item>(items: Item[]) =>
    items
      .map((item) => [below(1e6), item] as const)
      .sort(([a], [b]) => a - b)
      .map(([, item]) => item)
  const graphOf = (n: number, pairs: Pair[], directed = false, weight = () => 1): GraphModel => ({
    directed,
    nodes: upTo(n).map((v) => ({ label: autoLabel(v), x: 0, y: 0 })),
    edges: pairs.map(([u, v]) => ({ u, v, w: weight() })),
  })
  const randomPairs = (n: number, m: number) => upTo(m).map((): Pair => [below(n), below(n)])
  const sample = (weight?: () => number, directed?: boolean) =>
    upTo(200).map(() => {
      const n = 2 + below(5)
      return graphOf(n, randomPairs(n, below(11)), directed ?? below(2) === 0, weight)
    })
  const subsets = (count: number) =>
    upTo(2 ** count).map((bits) => upTo(count).filter((at) => (bits >> at) & 1))
  const sum = (values: number[]) => values.reduce((a, b) => a + b, 0)

  /** Every way from a vertex that repeats no vertex. */
  function simplePaths(
    graph: GraphModel,
    nodes: number[],
    length = 0,
  ): { nodes: number[]; length: number }[] {
    const onward = graph.edges
      .flatMap(({ u, v, w }) =>
        graph.directed
          ? [{ u, v, w }]
          : [
              { u, v, w },
              { u: v, v: u, w },
            ],
      )
      .filter(({ u, v }) => u === nodes.at(-1) && !nodes.includes(v))
    return [{ nodes, length }, ...onward.flatMap(({ v, w }) => simplePaths(graph, [...nodes, v], length + w))]
  }
  const distances = (graph: GraphModel, from: number) =>
    verticesOf(graph).map((to) =>
      Math.min(
        ...simplePaths(graph, [from])
          .filter(({ nodes }) => nodes.at(-1) === to)
          .map(({ length }) => length),
      ),
    )

  test('shortest paths, and negative cycles', () => {
    for (const graph of sample(() => below(9)))
      expect(dijkstraTrace(graph, 0).dist).toEqual(distances(graph, 0))
    for (const graph of sample(() => below(9) - 3, true)) {
      const table = verticesOf(graph).map((v) => distances(graph, v))
      const closing = graph.edges.filter(({ u, v, w }) => table[v]![u]! + w < 0)
      const [floyd, { dist, negativeCycle }] = [
        runAtOnce(floydWarshallTrace(graph)),
        bellmanFordTrace(graph, 0),
      ]
      expect(floyd.negative).toBe(closing.length > 0)
      if (!floyd.negative) expect(floyd.dist).toEqual(table)
      expect(negativeCycle !== null).toBe(closing.some(({ u }) => table[0]![u]! < Infinity))
      if (negativeCycle) expect(sum(negativeCycle.edges.map((e) => graph.edges[e]!.w))).toBeLessThan(0)
      else expect(dist).toEqual(table[0])
    }
  })

  test('strong components are the vertices that reach each other', () => {
    for (const graph of sample(undefined, true)) {
      const table = verticesOf(graph).map((v) => distances(graph, v))
      for (const members of strongComponentsTrace(graph).components) {
        const u = members[0]!
        expect([...members].sort()).toEqual(
          verticesOf(graph).filter((v) => table[u]![v]! + table[v]![u]! < Infinity),
        )
      }
    }
  })

  test('Prim and Kruskal find the same weight', () => {
    for (const graph of sample(() => below(9) - 3, false)) {
      const { total, forest } = kruskalTrace(graph)
      expect(primTrace(graph, 1)).toMatchObject({ total, forest })
    }
  })

  test.each([1, 1e-14, 1e9 / 7])('the flow equals the smallest cut, with capacities times %d', (unit) => {
    for (const graph of sample(() => below(9) * unit)) {
      const cuts = subsets(graph.nodes.length)
        .filter((S) => S.includes(0) && !S.includes(1))
        .map((S) =>
          graph.edges.filter(
            ({ u, v }) => S.includes(u) !== S.includes(v) && (!graph.directed || S.includes(u)),
          ),
        )
      const least = Math.min(...cuts.map((cut) => sum(cut.map(({ w }) => w))))
      const { maxFlow, cutCapacity } = maxFlowTrace(graph, 0, 1)
      for (const found of [maxFlow, cutCapacity]) expect(found / unit).toBeCloseTo(least / unit, 9)
    }
  })

  test('a matching and a cover of the same size prove each other best', () => {
    for (const _ of upTo(200)) {
      const graph = graphOf(
        12,
        randomPairs(6, below(16)).map(([u, v]) => [2 * u, 2 * v + 1]),
      )
      const { matching, cover } = bipartiteMatchingTrace(graph)
      expect(new Set(matching.flatMap((e) => [graph.edges[e]!.u, graph.edges[e]!.v])).size).toBe(
        2 * cover.length,
      )
      expect(matching).toHaveLength(cover.length)
      expect(graph.edges.every(({ u, v }) => cover.includes(u) || cover.includes(v))).toBe(true)
    }
  })

  test('an Euler trail is found in what was made as one, and takes each edge once', () => {
    for (const _ of upTo(200)) {
      const directed = below(2) === 0
      const graph = graphOf(6, shuffled(pairsAlong(upTo(2 + below(14)).map(() => below(6)))), directed)
      for (const { trail } of [hierholzerTrace(graph), fleuryTrace(graph)].map(runAtOnce)) {
        expect(adjacencyMatrix(graphOf(6, pairsAlong(trail!), directed))).toEqual(adjacencyMatrix(graph))
      }
    }
  })

  test('Hamiltonian paths and cycles', () => {
    for (const graph of sample().filter(({ nodes }) => nodes.length > 2)) {
      const full = verticesOf(graph)
        .flatMap((v) => simplePaths(graph, [v]))
        .filter(({ nodes }) => nodes.length === graph.nodes.length)
      const closes = full.some(({ nodes }) => adjacencyMatrix(graph)[nodes.at(-1)!]![nodes[0]!])
      expect(hamiltonTrace(graph, { cycle: false }).path !== null).toBe(full.length > 0)
      expect(hamiltonTrace(graph).path !== null).toBe(closes)
    }
  })

  test('the chromatic number', () => {
    for (const _ of upTo(150)) {
      const pairs = randomPairs(9, 8 + below(25)).filter(([u, v]) => u !== v)
      const isProper = (colors: number[]) =>
        pairs.every(([u, v]) => u >= colors.length || colors[u] !== colors[v])
      const extendsTo = (k: number, colors: number[]): boolean =>
        isProper(colors) && (colors.length === 9 || upTo(k).some((c) => extendsTo(k, [...colors, c])))
      const { chromatic, color } = runAtOnce(chromaticTrace(graphOf(9, pairs)))
      expect([isProper(color!), extendsTo(chromatic! - 1, [0])]).toEqual([true, false])
    }
  })

  const isPlanar = (n: number, pairs: Pair[]) => {
    const names = shuffled(upTo(n))
    return planarityTrace(
      graphOf(
        n,
        shuffled(pairs).map(([u, v]) => [names[u]!, names[v]!]),
      ),
    ).planar
  }

  test('triangulations less some edges are planar', () => {
    for (const _ of upTo(200)) {
      const n = 6 + below(40)
      const pairs = pairsAlong([0, 1, 2, 0])
      const faces = [upTo(3), upTo(3)]
      for (let v = 3; v < n; v++) {
        const [face] = faces.splice(below(faces.length), 1) as [number[]]
        pairs.push(...face.map((corner): Pair => [v, corner]))
        faces.push(...face.map((corner) => [v, ...face.filter((other) => other !== corner)]))
      }
      expect(isPlanar(n, shuffled(pairs).slice(below(2 * n)))).toBe(true)
    }
  })

  test.each(['K₅ (no plano)', 'K₃,₃ (no plano)'])('subdivisions of %s with more edges are not', (label) => {
    const { nodes, edges } = parseEdgeList(example(label).edges)
    for (const _ of upTo(100)) {
      let n = nodes.length
      const pairs = edges.flatMap(({ u, v }) => pairsAlong([u, ...upTo(below(3)).map(() => n++), v]))
      expect(isPlanar(n + 3, [...pairs, ...randomPairs(n + 3, below(8))])).toBe(false)
    }
  })
})
