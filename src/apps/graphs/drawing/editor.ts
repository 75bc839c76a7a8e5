import { svgElement } from '../../../shell/ui/dom.ts'
import type { Marks } from '../algorithms/trace.ts'
import type { GraphSession } from '../session.ts'
import type { TabContext } from '../state.ts'
import { createGraphDrawing, type View } from './drawing.ts'
import { coordinates, distance, type Point, RADIUS } from './geometry.ts'
import { EDITOR_BOX } from './layouts.ts'

const DRAG_THRESHOLD = 3
/** How far beside a vertex a finger or a new edge may come down, in pixels from its centre: on phones it is smaller than a fingertip. */
const REACH = 22
/** Below this width, in pixels, vertices and texts keep their size while the drawing shrinks. */
const NARROW_PX = 460

/** The drawing in which vertices and edges are pressed and dragged, with the marks of the step that is watched. */
export function createGraphEditor(
  { state, persist }: TabContext,
  session: GraphSession,
  step: () => Marks | undefined,
) {
  const { el, drawGraph } = createGraphDrawing(EDITOR_BOX)
  /** While it is drawn from its first vertex. */
  const newEdge = svgElement('path', { class: 'gr-new' })
  let scale = 1
  let drag: { pointer: number; vertex: number; start: Point; from: Point; hasMoved: boolean } | undefined

  const render = () =>
    drawGraph(state.graph, {
      ...session.selection(),
      ...{ scale, view: view(), step: step(), showWeights: state.showW },
    })

  /** The usual box and every vertex about its middle, and as much more as the frame has room for. */
  function view(): View {
    const [middleX, middleY] = [EDITOR_BOX.width / 2, EDITOR_BOX.height / 2]
    const reach = (middle: number, places: number[]) =>
      Math.max(middle, ...places.map((place) => Math.abs(place - middle) + RADIUS * scale))
    const across = reach(
      middleX,
      state.graph.nodes.map(({ x }) => x),
    )
    const down = reach(
      middleY,
      state.graph.nodes.map(({ y }) => y),
    )
    const shape = el.clientWidth / el.clientHeight || middleX / middleY
    const [width, height] = [2 * Math.max(across, down * shape), 2 * Math.max(down, across / shape)]
    return { x: middleX - width / 2, y: middleY - height / 2, width, height }
  }

  function insideView({ x, y }: Point): Point {
    const seen = view()
    const clamp = (value: number, from: number, size: number) =>
      Math.max(from + RADIUS * scale, Math.min(from + size - RADIUS * scale, value))
    return { x: clamp(x, seen.x, seen.width), y: clamp(y, seen.y, seen.height) }
  }

  const pointOf = ({ clientX, clientY }: PointerEvent): Point =>
    new DOMPoint(clientX, clientY).matrixTransform(el.getScreenCTM()?.inverse())

  function vertexNear(point: Point): number | undefined {
    const reach = Math.max(RADIUS * scale, REACH / (el.getScreenCTM()?.a ?? 1))
    const gaps = state.graph.nodes.map((node) => distance(node, point))
    const nearest = gaps.indexOf(gaps.reduce((least, gap) => Math.min(least, gap), reach))
    return nearest < 0 ? undefined : nearest
  }

  function press(event: PointerEvent) {
    if (event.button !== 0 || drag) return
    el.focus({ preventScroll: true })
    const start = pointOf(event)
    const vertex = session.press({
      point: insideView(start),
      vertex: indexUnder(event, 'node'),
      edge: indexUnder(event, 'edge'),
      near: event.pointerType === 'touch' ? vertexNear(start) : undefined,
      time: event.timeStamp,
    })
    if (vertex === undefined) return
    drag = { pointer: event.pointerId, vertex, start, from: state.graph.nodes[vertex]!, hasMoved: false }
    el.setPointerCapture(event.pointerId)
  }

  function follow(event: PointerEvent) {
    if (drag?.pointer !== event.pointerId) return
    const { vertex, start, from } = drag
    const point = pointOf(event)
    drag.hasMoved ||= distance(point, start) >= DRAG_THRESHOLD
    if (!drag.hasMoved) return
    if (state.cur === 'edge') {
      const end = state.graph.nodes[vertexNear(point) ?? -1] ?? point
      newEdge.setAttribute('d', `M${coordinates(from, end)}`)
    } else if (session.selection().selected === vertex) {
      const place = insideView({ x: from.x + point.x - start.x, y: from.y + point.y - start.y })
      state.graph.nodes[vertex] = { ...state.graph.nodes[vertex]!, ...place }
      render()
    }
  }

  function release(event: PointerEvent) {
    if (drag?.pointer !== event.pointerId) return
    const { vertex, from, hasMoved } = drag
    drag = undefined
    newEdge.removeAttribute('d')
    if (state.cur !== 'edge') return hasMoved && persist()
    // An undone step may have taken the vertex away.
    if (event.type === 'pointerup' && state.graph.nodes[vertex] === from)
      session.link(vertex, hasMoved ? vertexNear(pointOf(event)) : vertex)
  }

  el.classList.add('gr-editor')
  el.prepend(newEdge)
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
    if (!shownWidth) return
    if (Math.abs(wanted - scale) > 0.05) scale = wanted
    render()
  }).observe(el)

  return { el, render }
}

function indexUnder({ target }: Event, kind: 'node' | 'edge'): number | undefined {
  const part = (target as Element).closest<SVGElement>(`[data-${kind}]`)
  return part ? Number(part.dataset[kind]) : undefined
}
