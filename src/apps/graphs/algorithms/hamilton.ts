/*
 * Searches depth first for a Hamiltonian cycle or path, keeping the current path in `nodes`,
 * `edges` and `onPath`. `extend` adds a vertex, tries each exit in turn and undoes its changes
 * when all fail; `close` checks the way back to the start for a cycle. On success the arrays are
 * left as they are and become the answer. Two separate limits apply: one stops the search, the
 * other only stops the recording.
 */
import { adjacencyLists, type GraphModel, verticesOf } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { createStepTrace } from './trace.ts'

const MAX_VERTICES = 40
const MAX_RECORDED = 300

/**
 * Looks by backtracking for a cycle or a path through every vertex; a cycle's `path` ends where it began. Without a
 * `path`, only `exhausted` says that there is none: the search may have run into its limit.
 */
export function hamiltonTrace(graph: GraphModel, { cycle = true, start = 0, limit = 200_000 } = {}) {
  if (graph.nodes.length > MAX_VERTICES) throw new Error(`Hamiltoniano: máximo ${MAX_VERTICES} vértices.`)
  const { name, list, route } = namesOf(graph)
  const trace = createStepTrace(['Paso', 'Acción', 'Camino'])
  const lists = adjacencyLists(graph)
  // Of parallel edges one is enough to go on by.
  const exits = lists.map((all) => all.filter(({ to }, at) => all.findIndex((exit) => exit.to === to) === at))
  const onPath = graph.nodes.map(() => false)
  const nodes: number[] = []
  const edges: number[] = []
  let explored = 0

  function showPath(mark: 'vis' | 'path') {
    // Setting the lengths to zero drops the marks of vertices and edges that have since left the
    // path.
    trace.nodes.length = trace.edges.length = 0
    for (const v of nodes) trace.nodes[v] = mark
    for (const e of edges) trace.edges[e] = 'path'
  }

  function record(msg: string, action: string) {
    if (trace.steps.length >= MAX_RECORDED) return
    showPath('vis')
    if (nodes.length) trace.nodes[nodes.at(-1)!] = 'cur'
    trace.step(msg, [trace.steps.length, action, list(nodes, ' ')])
  }

  function close(last: number): boolean {
    // This looks in the full lists, not in `exits`: with two vertices the cycle needs the second
    // of two parallel edges, and the first is already in use.
    const closing = lists[last]!.find(({ to, e }) => to === start && !edges.includes(e))
    if (closing) {
      nodes.push(start)
      edges.push(closing.e)
    } else record(`${name(last)} no conecta con ${name(start)}: no cierra el ciclo.`, '✗ cierre')
    return Boolean(closing)
  }

  function extend(v: number, arrival?: number): boolean {
    // Counted before anything is pushed, so the call that passes the limit leaves the path
    // untouched.
    if (++explored > limit) return false
    nodes.push(v)
    if (arrival !== undefined) edges.push(arrival)
    onPath[v] = true
    record(`Añade ${name(v)}.`, `+${name(v)}`)
    // If the cycle does not close, control falls through to the loop, where every vertex is on the
    // path, and then backtracks.
    if (nodes.length === graph.nodes.length && (!cycle || close(v))) return true
    for (const { to, e } of exits[v]!) {
      if (!onPath[to] && extend(to, e)) return true
      // Past the limit the calls unwind without undoing their changes; the leftover path is not
      // returned, and no other start is tried.
      if (explored > limit) return false
    }
    nodes.pop()
    // For the first vertex there is no arrival edge, and popping the empty array does nothing.
    edges.pop()
    onPath[v] = false
    record(`Retrocede desde ${name(v)}.`, `−${name(v)}`)
    return false
  }

  // A cycle passes through all vertices, so one start decides it. A path may exist from some
  // starts only, so the others follow the preferred one.
  const starts = new Set(cycle ? [start] : [start, ...verticesOf(graph)])
  const found = [...starts].some((first) => explored <= limit && extend(first))
  const exhausted = !found && explored <= limit
  const end = (msg: string) => ({
    path: found ? nodes : null,
    exhausted,
    explored: Math.min(explored, limit),
    ...trace.end(msg),
  })
  const kind = cycle ? 'Ciclo' : 'Camino'
  if (exhausted) {
    showPath('vis')
    return end(`No existe ${kind.toLowerCase()} hamiltoniano (búsqueda exhaustiva, ${explored} nodos).`)
  }
  if (!found) return end(`Se alcanzó el límite de ${limit} nodos sin respuesta: no se puede afirmar nada.`)
  showPath('path')
  return end(`${kind} hamiltoniano: ${route(nodes)} (${explored} nodos explorados).`)
}
