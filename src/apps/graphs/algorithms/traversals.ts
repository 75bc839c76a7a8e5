/*
 * Runs searches over a graph and records them as steps that can be replayed, each with a sentence
 * and a table row. Every call builds its own trace, changes the marks as the search moves, and
 * calls `step` when the picture should be kept, so a mark set after a `step` shows only from the
 * next one. The breadth-first and depth-first searches cover what the source reaches; the
 * component functions cover the whole graph. Results end with `trace.end`, which records the
 * closing step.
 */
import { counted } from '../../../engines/text/wording.ts'
import { adjacencyLists, type GraphModel, verticesOf } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { connectedComponents } from '../graph/properties.ts'
import { classMark, createStepTrace } from './trace.ts'

/** `level` is −1 where the search does not come. */
export function breadthFirstSearch(graph: GraphModel, source: number) {
  const { name, list, route, pile } = namesOf(graph)
  const lists = adjacencyLists(graph)
  const trace = createStepTrace(['Paso', 'Visita', 'Cola', 'Nivel'])
  const level = graph.nodes.map(() => -1)
  const order: number[] = []
  const tree: number[] = []

  function discover(v: number, depth: number) {
    level[v] = depth
    order.push(v)
    trace.nodes[v] = 'front'
    trace.labels[v] = String(depth)
  }
  discover(source, 0)
  trace.step(`Se encola el origen ${name(source)} (nivel 0).`, [0, '—', name(source), 0])
  // `order` is also the queue: the loop goes on to vertices that are appended while it runs, and
  // those after `position` are still waiting.
  for (const [position, v] of order.entries()) {
    const known = order.length
    trace.nodes[v] = 'cur'
    for (const { to, e } of lists[v]!) {
      // The level is set on discovery, not on the visit, so no vertex enters the queue twice.
      if (level[to] !== -1) continue
      discover(to, level[v]! + 1)
      trace.edges[e] = 'tree'
      tree.push(e)
    }
    const news = order.length > known ? `se descubren ${list(order.slice(known))}` : 'sin vecinos nuevos'
    trace.step(`Se visita ${name(v)}; ${news}.`, [
      position + 1,
      name(v),
      pile(order.slice(position + 1)),
      level[v]!,
    ])
    trace.nodes[v] = 'vis'
  }
  return { order, level, tree, ...trace.end(`Recorrido BFS: ${route(order)}`) }
}

/** `d` and `f` are the times of discovery and finish, 0 where the search does not come. */
export function depthFirstSearch(graph: GraphModel, source: number) {
  const { name, route, pile } = namesOf(graph)
  const lists = adjacencyLists(graph)
  const trace = createStepTrace(['Paso', 'Evento', 'Pila', 'd / f'])
  const [d, f] = [graph.nodes.map(() => 0), graph.nodes.map(() => 0)]
  const order: number[] = []
  const stack: number[] = []
  const back: number[] = []
  let time = 0

  function visit(v: number, arrival: number) {
    d[v] = ++time
    order.push(v)
    stack.push(v)
    trace.nodes[v] = 'cur'
    trace.labels[v] = `${time}/`
    trace.step(`Se descubre ${name(v)} (d = ${time}).`, [
      time,
      `descubre ${name(v)}`,
      pile(stack),
      `${time}/`,
    ])
    for (const { to, e } of lists[v]!) {
      // Times start at 1, so 0 can mean undiscovered. For a single edge A–B from A, d is 1 and 2,
      // f is 3 for B and 4 for A.
      if (!d[to]) {
        trace.nodes[v] = 'front'
        trace.edges[e] = 'tree'
        visit(to, e)
      } else if (!f[to] && e !== arrival) {
        back.push(e)
        trace.edges[e] = 'back'
      }
    }
    f[v] = ++time
    stack.pop()
    const times = `${d[v]}/${time}`
    trace.nodes[v] = 'vis'
    trace.labels[v] = times
    // The caller is on top again and becomes the current vertex before the step is kept.
    if (stack.length) trace.nodes[stack.at(-1)!] = 'cur'
    trace.step(`Se termina ${name(v)} (f = ${time}).`, [time, `termina ${name(v)}`, pile(stack), times])
  }
  visit(source, -1)
  const cycles = back.length ? ` · ${counted(back.length, 'arista')} de retroceso ⇒ hay ciclo` : ''
  return { order, d, f, back, ...trace.end(`Recorrido DFS: ${route(order)}${cycles}`) }
}

export function componentsTrace(graph: GraphModel) {
  const { list } = namesOf(graph)
  const trace = createStepTrace(['Componente', 'Vértices', 'Tamaño'])
  const components = connectedComponents(graph)
  for (const [index, nodes] of components.entries()) {
    // Both ends of an edge lie in one component, so testing `u` is enough.
    const edges = [...graph.edges.keys()].filter((e) => nodes.includes(graph.edges[e]!.u))
    trace.mark({ nodes, edges }, classMark(index))
    trace.step(`Componente ${index + 1}: {${list(nodes)}}`, [index + 1, list(nodes), nodes.length])
  }
  const count = components.length
  return {
    components,
    ...trace.end(count === 1 ? 'El grafo es conexo.' : `El grafo tiene ${count} componentes.`),
  }
}

/** By Tarjan's method. */
export function strongComponentsTrace(graph: GraphModel) {
  if (!graph.directed) return componentsTrace(graph)
  const { name, list, pile } = namesOf(graph)
  const lists = adjacencyLists(graph)
  const trace = createStepTrace(['Paso', 'Vértice', 'índice', 'low', 'Pila'])
  const indices = graph.nodes.map(() => -1)
  const stack: number[] = []
  const components: number[][] = []
  let counter = 0

  /** Gives the vertex's low number. */
  function visit(v: number): number {
    const index = counter++
    let low = index
    // Reads `low` and the stack when it is called, so the closing row shows their final state.
    const record = (msg: string) =>
      trace.step(msg, [trace.steps.length + 1, name(v), index, low, pile(stack)])
    indices[v] = index
    stack.push(v)
    trace.nodes[v] = 'cur'
    trace.labels[v] = `${index}/${low}`
    record(`Visita ${name(v)}: índice = low = ${index}.`)
    for (const { to, e } of lists[v]!) {
      if (indices[to] === -1) {
        trace.edges[e] = 'tree'
        low = Math.min(low, visit(to))
      } else if (stack.includes(to)) {
        trace.edges[e] = 'back'
        low = Math.min(low, indices[to]!)
      }
      trace.labels[v] = `${index}/${low}`
    }
    trace.nodes[v] = 'front'
    // Nothing below `v` reaches an earlier vertex on the stack, so `v` and all above it form a
    // component. With A→B→A, B gets low 0 from A, and A closes {B, A}.
    if (low === index) {
      const nodes = stack.splice(stack.indexOf(v)).reverse()
      trace.mark({ nodes, edges: [] }, classMark(components.length))
      components.push(nodes)
      record(`low(${name(v)}) = índice(${name(v)}) ⇒ CFC ${components.length}: {${list(nodes)}}`)
    }
    return low
  }
  // One start may not reach everything, so each vertex still without an index starts a search.
  for (const v of verticesOf(graph)) if (indices[v] === -1) visit(v)
  const whole = components.length === 1 ? ' El grafo es fuertemente conexo.' : ''
  return {
    components,
    ...trace.end(
      `${counted(components.length, 'componente fuertemente conexa', 'componentes fuertemente conexas')}.${whole}`,
    ),
  }
}
