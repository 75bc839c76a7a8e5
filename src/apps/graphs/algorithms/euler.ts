/*
 * Tells from the degrees whether a graph has an Euler trail and, if so, walks one while recording
 * a table and marks for display. The two generators classify the graph first and finish at once
 * with a null trail when the verdict has no type. After that they trust the verdict: the start
 * vertex and the non-null assertions hold only because the degree conditions were met. Each yields
 * once per move, and the finished trail comes as the generator's return value.
 */
import { adjacencyLists, degreeTable, type GraphModel, verticesOf } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { connectedComponents } from '../graph/properties.ts'
import { createStepTrace, type Recording } from './trace.ts'

interface EulerVerdict {
  type: 'circuito' | 'camino' | null
  start: number
  reason: string
}

export interface EulerTrail extends EulerVerdict, Recording {
  trail: number[] | null
}

/** Whether one walk can take every edge once, as the degrees tell. */
function eulerClassify(graph: GraphModel): EulerVerdict {
  const { name, list } = namesOf(graph)
  const degrees = degreeTable(graph)
  const hasEdges = (v: number) => degrees[v]!.deg > 0
  // Isolated vertices are dropped, so they neither split the graph into components below nor get
  // chosen as the start.
  const vertices = verticesOf(graph).filter(hasEdges)
  const none = (reason: string) => ({ type: null, start: 0, reason })
  const circuit = (why: string) => ({
    type: 'circuito' as const,
    start: vertices[0]!,
    reason: `${why} ⇒ circuito euleriano.`,
  })

  if (!graph.edges.length) return none('No hay aristas.')
  if (connectedComponents(graph).filter((component) => component.some(hasEdges)).length > 1) {
    return none('Las aristas no están en una sola componente conexa.')
  }
  if (!graph.directed) {
    const odd = vertices.filter((v) => degrees[v]!.deg % 2)
    if (!odd.length) return circuit('Todos los vértices tienen grado par')
    // The number of odd vertices in a graph is even, so once zero and more than two are ruled out
    // exactly two remain.
    if (odd.length > 2)
      return none(`Hay ${odd.length} vértices de grado impar (${list(odd)}): no hay recorrido euleriano.`)
    const reason = `Exactamente dos vértices de grado impar (${list(odd)}) ⇒ camino euleriano entre ellos.`
    return { type: 'camino', start: odd[0]!, reason }
  }
  const surplus = (v: number) => degrees[v]!.out - degrees[v]!.in
  // The filter keeps vertices whose surplus is not zero, and the sort puts the largest first.
  // Surpluses 1 and −1 give start and end with no others; 1, 1 and −2 leave one in `others`, and 2
  // and −2 fail the test that the first is 1.
  const [start, end, ...others] = vertices.filter(surplus).sort((a, b) => surplus(b) - surplus(a))
  if (start === undefined) return circuit('Grado de entrada = grado de salida en todos los vértices')
  if (others.length || surplus(start) !== 1)
    return none('Los grados de entrada y salida no cumplen las condiciones de Euler.')
  // Surpluses add up to zero over the graph, so an unbalanced vertex is never alone and `end`
  // exists here.
  const reason = `${name(start)} tiene una salida de más y ${name(end!)} una entrada de más ⇒ camino euleriano.`
  return { type: 'camino', start, reason }
}

/**
 * Walks until stuck, then backs up; a vertex joins the trail only when it has no free edge left.
 * If the walk 0, 1, 2, 0 gets stuck, 0 and 2 come off the stack, and a free loop 1, 3, 4, 1 is
 * then walked from 1, giving 0 1 3 4 1 2 0.
 */
export function* hierholzerTrace(graph: GraphModel): Generator<void, EulerTrail> {
  const { name, list, route, pile } = namesOf(graph)
  const verdict = eulerClassify(graph)
  const { type, start, reason } = verdict
  const trace = createStepTrace(['Paso', 'Acción', 'Pila', 'Recorrido'])
  if (!type) return { ...verdict, trail: null, ...trace.end(reason) }
  const lists = adjacencyLists(graph)
  const used = new Set<number>()
  const stack = [start]
  // The edge by which each stacked vertex was entered, so it is one shorter than the stack: the
  // start has none.
  const arrivals: number[] = []
  const trail: number[] = []
  const record = (msg: string, action: string) =>
    trace.step(msg, [trace.steps.length, action, pile(stack), list(trail, ' ')])

  trace.nodes[start] = 'src'
  record(`${reason} Se empieza en ${name(start)}.`, `inicio ${name(start)}`)
  while (stack.length) {
    const v = stack.at(-1)!
    // Use is tracked by edge index, which tells parallel edges apart and spends an undirected edge
    // for both of its ends.
    const free = lists[v]!.find(({ e }) => !used.has(e))
    if (free) {
      used.add(free.e)
      stack.push(free.to)
      arrivals.push(free.e)
      trace.edges[free.e] = 'try'
      trace.nodes[free.to] = 'cur'
      record(`Avanza por ${name(v)}–${name(free.to)}.`, `avanza a ${name(free.to)}`)
    } else {
      // Vertices leave the stack from the end of the trail to its beginning, so they go in at the
      // front; appending would reverse the arcs of a directed graph.
      trail.unshift(stack.pop()!)
      if (arrivals.length) trace.edges[arrivals.pop()!] = 'path'
      trace.nodes[v] = 'vis'
      record(`${name(v)} sin aristas libres: pasa al recorrido.`, `retrocede ${name(v)}`)
    }
    yield
  }
  return { ...verdict, trail, ...trace.end(`${TITLES[type]}: ${route(trail)}`) }
}

/** Never crosses a bridge while there is another way. A directed graph is left to Hierholzer's method. */
export function* fleuryTrace(graph: GraphModel): Generator<void, EulerTrail> {
  const verdict = eulerClassify(graph)
  const { type, start, reason } = verdict
  // An undirected graph without a trail goes the same way, since the other generator returns the
  // null verdict itself.
  if (graph.directed || !type) return yield* hierholzerTrace(graph)
  const { name, list, route } = namesOf(graph)
  const trace = createStepTrace(['Paso', 'Arista', '¿Puente?', 'Recorrido'])
  const lists = adjacencyLists(graph)
  const used = graph.edges.map(() => false)
  const trail = [start]

  // Searches from `to` over unused edges other than this one; the edge is a bridge if `from` stays
  // out of reach. The set grows while it is iterated and so serves as the queue. A loop gives
  // false at once, because `from` is already in the set.
  function isBridge(from: number, to: number, edge: number): boolean {
    const reached = new Set([to])
    for (const v of reached) {
      for (const { to: next, e } of lists[v]!) if (e !== edge && !used[e]) reached.add(next)
      if (reached.has(from)) return false
    }
    return true
  }

  trace.nodes[start] = 'src'
  trace.step(`${reason} Se empieza en ${name(start)}.`, [0, '—', '—', name(start)])
  for (let count = 1; count <= graph.edges.length; count++) {
    const v = trail.at(-1)!
    const free = lists[v]!.filter(({ e }) => !used[e])
    const isOnly = free.length === 1
    // Some edge is always found: while a trail remains, at most one of several free edges at the
    // current vertex is a bridge. A single free edge is taken untested, as there is no other way
    // on.
    const { to, e } = free.find(({ to, e }) => isOnly || !isBridge(v, to, e))!
    used[e] = true
    trail.push(to)
    trace.edges[e] = 'path'
    trace.nodes[v] = 'vis'
    trace.nodes[to] = 'cur'
    const edge = list([v, to], '–')
    // A sole remaining edge is a bridge, unless it is a loop, for which the question is shown as a
    // dash.
    const [note, bridge] = isOnly ? ['única opción', to === v ? '—' : 'sí, única'] : ['no es puente', 'no']
    trace.step(`${edge} (${note}).`, [count, edge, bridge, list(trail, ' ')])
    yield
  }
  return { ...verdict, trail, ...trace.end(`${TITLES[type]} (Fleury): ${route(trail)}`) }
}

const TITLES = { circuito: 'Circuito euleriano', camino: 'Camino euleriano' }
