import type { Marks } from '../algorithms/trace.ts'
import { type GraphModel, nextFreeLabel, removeVertex, sizeFault } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { createGraphDrawing, type Selection } from './drawing.ts'
import { type Point, RADIUS } from './geometry.ts'
import { EDITOR_BOX } from './layouts.ts'

export type EditorMode = 'move' | 'node' | 'edge' | 'del' | 'weight'

/** The owner of the graph that is edited. */
export interface EditorHost {
  graph(): GraphModel
  step(): Marks | undefined
  showWeights(): boolean
  /** The graph is about to change: the moment to keep a copy. */
  before(): void
  /** Vertices or edges have come or gone; the host draws again. */
  changed(): void
  /** A vertex has been dragged. */
  moved(): void
  status(text: string): void
  editWeight(edge: number): void
}

const DOUBLE_TAP = { ms: 380, distance: 12 }
const DRAG_THRESHOLD = 3
/** How far beside a vertex a finger may come down, in pixels from its centre: on phones it is smaller than a fingertip. */
const FINGER_REACH = 22
/** Below this width, in pixels, vertices and texts keep their size while the drawing shrinks. */
const NARROW_PX = 460

/** The drawing in which vertices and edges are added, moved and deleted with a pointer or a finger. */
export function createGraphEditor(host: EditorHost) {
  const { el, drawGraph } = createGraphDrawing(EDITOR_BOX)
  let mode: EditorMode = 'move'
  let scale = 1
  let selection: Selection = {}
  let drag: { pointer: number; vertex: number; start: Point; from: Point; hasMoved: boolean } | undefined
  let lastPress: { time: number; point: Point } | undefined

  const draw = (moved?: number) =>
    drawGraph(host.graph(), {
      ...selection,
      scale,
      moved,
      step: host.step(),
      showWeights: host.showWeights(),
    })
  const render = () => draw()

  function select(next: Selection) {
    selection = next
    render()
  }

  /** For whenever the indices may have changed. It does not draw. */
  function clearSelection() {
    selection = {}
    drag = undefined
  }

  function setMode(next: EditorMode) {
    mode = next
    el.dataset.mode = mode
    select({ ...selection, pending: undefined })
  }

  function edit(message: string, change: (graph: GraphModel) => void) {
    host.before()
    change(host.graph())
    clearSelection()
    host.changed()
    host.status(message)
  }

  function addVertex(point: Point) {
    const fault = sizeFault(host.graph().nodes.length + 1, 0)
    if (fault) return host.status(fault)
    const label = nextFreeLabel(host.graph())
    edit(`Vértice ${label} añadido.`, ({ nodes }) => nodes.push({ label, ...point }))
  }

  function connect(vertex?: number) {
    const graph = host.graph()
    const { name, list } = namesOf(graph)
    const { pending } = selection
    if (vertex === undefined || pending === undefined) {
      select({ pending: vertex })
      if (vertex === undefined) return host.status('Toca el vértice de origen.')
      return host.status(`Origen ${name(vertex)}: toca el destino (el mismo vértice crea un lazo).`)
    }
    const fault = sizeFault(0, graph.edges.length + 1)
    if (fault) return host.status(fault)
    const edge = list([pending, vertex], graph.directed ? '→' : '–')
    edit(`Arista ${edge} añadida (peso 1; modo «peso» para cambiarlo).`, ({ edges }) =>
      edges.push({ u: pending, v: vertex, w: 1 }),
    )
  }

  /** False when there is nothing to delete. */
  function remove(vertex?: number, edge?: number): boolean {
    const names = namesOf(host.graph())
    if (vertex !== undefined)
      edit(`Vértice ${names.name(vertex)} borrado.`, (graph) => removeVertex(graph, vertex))
    else if (edge !== undefined)
      edit(`Arista ${names.edge(edge)} borrada.`, ({ edges }) => edges.splice(edge, 1))
    else return false
    return true
  }

  function editWeight(edge?: number) {
    if (edge === undefined) return
    select({ selectedEdge: edge })
    host.editWeight(edge)
  }

  function insideBox({ x, y }: Point): Point {
    const clamp = (value: number, size: number) =>
      Math.max(RADIUS * scale, Math.min(size - RADIUS * scale, value))
    return { x: clamp(x, EDITOR_BOX.width), y: clamp(y, EDITOR_BOX.height) }
  }

  const pointOf = ({ clientX, clientY }: PointerEvent): Point =>
    new DOMPoint(clientX, clientY).matrixTransform(el.getScreenCTM()?.inverse())

  function besideFinger(event: PointerEvent): number | undefined {
    if (event.pointerType !== 'touch') return undefined
    const [point, { nodes }] = [pointOf(event), host.graph()]
    const reach = FINGER_REACH / (el.getScreenCTM()?.a ?? 1)
    const gaps = nodes.map((node) => distance(node, point))
    const nearest = gaps.indexOf(gaps.reduce((least, gap) => Math.min(least, gap), reach))
    return nearest < 0 ? undefined : nearest
  }

  function isDoubleTap(point: Point, time: number): boolean {
    const isSecond =
      !!lastPress &&
      time - lastPress.time < DOUBLE_TAP.ms &&
      distance(point, lastPress.point) < DOUBLE_TAP.distance
    lastPress = isSecond ? undefined : { time, point }
    return isSecond
  }

  function press(event: PointerEvent) {
    if (event.button !== 0 || drag) return
    el.focus({ preventScroll: true })
    const point = pointOf(event)
    const edge = indexUnder(event, 'edge')
    const mayMiss = mode === 'edge' || (mode !== 'node' && edge === undefined)
    const vertex = indexUnder(event, 'node') ?? (mayMiss ? besideFinger(event) : undefined)
    const isDouble = isDoubleTap(point, event.timeStamp) && mode === 'move' && vertex === undefined
    if (mode === 'del') remove(vertex, edge)
    else if (mode === 'edge') connect(vertex)
    else if (mode === 'weight' || (isDouble && edge !== undefined)) editWeight(edge)
    else if (vertex !== undefined) {
      const from = { ...host.graph().nodes[vertex]! }
      drag = { pointer: event.pointerId, vertex, start: point, from, hasMoved: false }
      el.setPointerCapture(event.pointerId)
      select({ selected: vertex })
    } else if (isDouble || (mode === 'node' && edge === undefined)) addVertex(insideBox(point))
    else select({ selectedEdge: edge })
  }

  function follow(event: PointerEvent) {
    if (drag?.pointer !== event.pointerId) return
    const { vertex, start, from } = drag
    const point = pointOf(event)
    if (!drag.hasMoved) {
      if (distance(point, start) < DRAG_THRESHOLD) return
      host.before()
      drag.hasMoved = true
    }
    Object.assign(
      host.graph().nodes[vertex]!,
      insideBox({ x: from.x + point.x - start.x, y: from.y + point.y - start.y }),
    )
    draw(vertex)
  }

  function release(event: PointerEvent) {
    if (drag?.pointer !== event.pointerId) return
    if (drag.hasMoved) host.moved()
    drag = undefined
  }

  el.classList.add('gr-editor')
  el.tabIndex = 0
  el.addEventListener('pointerdown', press)
  el.addEventListener('pointermove', follow)
  el.addEventListener('pointerup', release)
  el.addEventListener('pointercancel', release)
  // A press gives the focus itself, maybe to the field of a weight, which then stands where the click would fall.
  for (const type of ['mousedown', 'touchend'])
    el.addEventListener(type, (event) => event.cancelable && event.preventDefault())
  // A finger that has not taken a vertex scrolls the page.
  el.addEventListener('touchstart', (event) => drag && event.preventDefault(), { passive: false })
  new ResizeObserver(() => {
    const shownWidth = Math.min(el.clientWidth, (el.clientHeight * EDITOR_BOX.width) / EDITOR_BOX.height)
    const wanted = Math.max(1, Math.min(1.9, NARROW_PX / shownWidth))
    if (!shownWidth || Math.abs(wanted - scale) <= 0.05) return
    scale = wanted
    render()
  }).observe(el)

  return {
    el,
    render,
    setMode,
    clearSelection,
    removeSelected: () => remove(selection.selected, selection.selectedEdge),
  }
}

const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

function indexUnder({ target }: Event, kind: 'node' | 'edge'): number | undefined {
  const part = (target as Element).closest<SVGElement>(`[data-${kind}]`)
  return part ? Number(part.dataset[kind]) : undefined
}
