/*
 * Decides whether a graph can be drawn without crossings, from cheap edge counts where they
 * suffice and otherwise by embedding its blocks one by one. `decide` works on the simple graph
 * beneath the given one and records each check in the trace it is handed. `planarityTrace` then
 * adds the number of faces and closes the trace with the reason.
 */
import { counted } from '../../../engines/text/wording.ts'
import { type GraphModel, vertexPairKey } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { connectedComponents } from '../graph/properties.ts'
import { biconnectedBlocks, embedBlock, neighboursIn, type Pair, pairsAlong } from './embedding.ts'
import { createStepTrace, type StepTrace } from './trace.ts'

/** The counts that settle it quickly, then an embedding. `faces` is by Euler's formula, with every edge as entered. */
export function planarityTrace(graph: GraphModel) {
  const trace = createStepTrace(['Comprobación', 'Resultado'])
  const { planar, reason } = decide(graph, trace)
  const [V, E, C] = [graph.nodes.length, graph.edges.length, connectedComponents(graph).length]
  // Loops and parallel edges count here, since each adds a face. A triangle gives 3 − 3 + 1 + 1 =
  // 2, its inside and its outside.
  const faces = planar ? E - V + 1 + C : null
  const euler = planar ? ` Euler: V − E + F = 1 + C ⇒ ${V} − ${E} + F = ${1 + C} ⇒ F = ${faces} caras.` : ''
  return { planar, reason, faces, V, E, C, ...trace.end(reason + euler) }
}

/**
 * The order of the checks matters: the bound 3V − 6 needs at least three vertices, which the early
 * return for V ≤ 4 ensures. The first check that settles the question returns.
 */
function decide(graph: GraphModel, trace: StepTrace): { planar: boolean; reason: string } {
  const { list } = namesOf(graph)
  const yes = (reason: string) => ({ planar: true, reason })
  const no = (why: string) => ({ planar: false, reason: `No es plano: ${why}.` })
  const firstEdge = new Map<string, number>()
  const pairs: Pair[] = []
  for (const [e, { u, v }] of graph.edges.entries()) {
    if (u === v || firstEdge.has(vertexPairKey(u, v))) continue
    // Remembers the first edge entered for each pair, so that an embedded pair can be marked on a
    // real edge of the graph later.
    firstEdge.set(vertexPairKey(u, v), e)
    pairs.push([u, v])
  }
  const [V, E] = [graph.nodes.length, pairs.length]
  const neighbours = neighboursIn(pairs)

  trace.step(
    `Grafo simple subyacente: V = ${V}, E = ${E} (se ignoran lazos, aristas múltiples y direcciones).`,
    ['V, E', `${V}, ${E}`],
  )
  if (V <= 4) return yes('Todo grafo con ≤ 4 vértices es plano.')
  if (E <= 8) return yes('Todo grafo con ≤ 8 aristas es plano (K₃,₃ tiene 9).')
  if (E > 3 * V - 6) {
    const excess = `E = ${E} > 3V − 6 = ${3 * V - 6}`
    trace.step(`${excess}.`, ['E ≤ 3V − 6', 'no se cumple'])
    return no(excess)
  }
  trace.step(`E = ${E} ≤ 3V − 6 = ${3 * V - 6} (necesaria, no suficiente).`, ['E ≤ 3V − 6', 'sí'])
  // Looks for a triangle: a pair u, v with a neighbour w of u that is also joined to v. When w is
  // v itself the key is absent, because loops were skipped above.
  if (!pairs.some(([u, v]) => neighbours.get(u)!.some((w) => firstEdge.has(vertexPairKey(v, w))))) {
    // Without triangles each face has at least four sides, which tightens the bound. K₃,₃ has V =
    // 6 and E = 9: it passes 9 ≤ 12 but fails 9 ≤ 8.
    if (E > 2 * V - 4) {
      const excess = `E = ${E} > 2V − 4 = ${2 * V - 4}`
      trace.step(`Sin triángulos y ${excess}.`, ['E ≤ 2V − 4', 'no se cumple'])
      return no(`no tiene triángulos y ${excess}`)
    }
    trace.step(`Sin triángulos: E ≤ 2V − 4 = ${2 * V - 4} ✓.`, ['E ≤ 2V − 4', 'sí'])
  }

  // In a simple graph a block of fewer than three edges has no cycle and cannot spoil planarity.
  // Blocks meet only at cut vertices, so the graph is planar exactly when each block is.
  const blocks = biconnectedBlocks(V, neighbours).filter((block) => block.length >= 3)
  trace.step(
    `${counted(blocks.length, 'componente biconexa', 'componentes biconexas')} con ciclos: se aplica Demoucron-Malgrange-Pertuiset a cada una.`,
    ['Bloques', blocks.length],
  )
  for (const block of blocks) {
    const { planar, order } = embedBlock(block)
    // The paths are recorded before the verdict is looked at, so a failing block still shows how
    // far its embedding got.
    for (const path of order) {
      for (const v of path) trace.nodes[v] = 'vis'
      for (const pair of pairsAlong(path)) trace.edges[firstEdge.get(vertexPairKey(...pair))!] = 'tree'
      trace.step(`Se incrusta ${path.length === 2 ? 'la arista' : 'el camino'} ${list(path, '–')}.`)
    }
    if (planar) continue
    return no(
      `en el bloque {${list(new Set(block.flat()))}} un fragmento no cabe en ninguna cara (contiene una subdivisión de K₅ o K₃,₃)`,
    )
  }
  return yes('Es plano: todas las componentes biconexas se incrustaron sin cruces.')
}
