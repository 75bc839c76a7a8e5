import { svgElement } from '../../../shell/ui/dom.ts'
import type { Marks } from '../algorithms/trace.ts'
import { type Edge, type GraphModel, isWeighted } from '../graph/model.ts'
import { formatGraphNumber } from '../graph/naming.ts'
import { type Box, coordinates, type EdgeShape, edgeGeometry, type Point, RADIUS } from './geometry.ts'

export interface Selection {
  selected?: number
  /** The vertex at which a new edge begins. */
  pending?: number
  selectedEdge?: number
}

export interface DrawOptions extends Selection {
  step?: Marks
  /** Even when they are all 1. */
  showWeights?: boolean
  /** Of vertices, lines and texts, for a small screen. */
  scale?: number
  label?: string
}

interface DrawnEdge extends EdgeShape {
  weight: string
}

/** So many edges get a new place in one frame. The others follow in the next ones: a thousand would hold the page. */
const EDGES_A_FRAME = 250
/** Beyond them, the fading of colours holds the steps up. */
const MAX_FADING_EDGES = 100

/**
 * A picture of a graph. Drawing again changes its elements in place, so that a drag keeps its target and colours
 * fade. The parts of a vertex carry `data-node`, those of an edge `data-edge`.
 */
export function createGraphDrawing({ width, height }: Box) {
  const edges = createLayer((e) => {
    const [hit, line, head] = ['gr-edge-hit', 'gr-line', 'gr-head'].map((name) =>
      svgElement('path', { class: name }),
    )
    const el = svgElement('g', { 'data-edge': e }, hit, line, head)
    return { el, hit: hit!, line: line!, head: head!, shape: undefined as EdgeShape | undefined }
  })
  const weights = createLayer((e) => ({ el: svgElement('text', { 'data-edge': e }) }))
  const nodes = createLayer((v) => {
    const [circle, name, extra] = [
      svgElement('circle'),
      svgElement('text'),
      svgElement('text', { class: 'gr-extra' }),
    ]
    return { el: svgElement('g', { 'data-node': v }, circle, name, extra), circle, name, extra }
  })
  const el = svgElement(
    'svg',
    { class: 'gr-svg', role: 'img', viewBox: `0 0 ${width} ${height}` },
    edges.el,
    weights.el,
    nodes.el,
  )

  let drawn = {
    scale: 0,
    directed: false,
    places: [] as Point[],
    edges: [] as Edge[],
    shapes: [] as DrawnEdge[],
  }

  /** Edges whose ends have stayed where they were keep their shapes: there are up to a thousand. */
  function shapesOf(graph: GraphModel, scale: number): DrawnEdge[] {
    const { directed, edges } = graph
    const places = graph.nodes.map(({ x, y }) => ({ x, y }))
    const isSame = drawn.scale === scale && drawn.directed === directed && drawn.edges === edges
    const stays = places.map(({ x, y }, v) => isSame && x === drawn.places[v]?.x && y === drawn.places[v].y)
    const shapeOf = edgeGeometry(graph, scale)
    const shapes = edges.map(({ u, v, w }, e) =>
      stays[u] && stays[v] ? drawn.shapes[e]! : { ...shapeOf(e), weight: formatGraphNumber(w, 3) },
    )
    drawn = { scale, directed, places, edges, shapes }
    return shapes
  }

  let frame = 0

  function drawGraph(graph: GraphModel, { step, scale = 1, ...options }: DrawOptions = {}) {
    cancelAnimationFrame(frame)
    const kind = graph.directed ? 'dirigido' : 'no dirigido'
    const label =
      options.label ?? `Grafo ${kind} con ${graph.nodes.length} vértices y ${graph.edges.length} aristas`
    update(el, { 'aria-label': label })
    if (drawn.scale !== scale) el.style.setProperty('--gr-k', String(scale))
    el.classList.toggle('is-fading', graph.edges.length <= MAX_FADING_EDGES)
    const shapes = shapesOf(graph, scale)
    const hasWeights = options.showWeights || isWeighted(graph)
    const radius = RADIUS * scale

    let [placed, end] = [0, shapes.length]
    edges.show(shapes, (parts, shape, e) => {
      update(parts.el, { class: classes('gr-edge', step?.edges[e], e === options.selectedEdge && 'sel') })
      if (parts.shape === shape) return
      parts.shape = shape
      update(parts.hit, { d: shape.d })
      update(parts.line, { d: shape.d })
      update(parts.head, { d: shape.head })
      if (++placed === EDGES_A_FRAME) end = e + 1
      return e + 1 === end
    })
    weights.show(shapes, (parts, { label: { x, y }, weight }, e) => {
      const text = step?.labels[`e${e}`] ?? (hasWeights ? weight : '')
      update(parts.el, { class: classes('gr-w', step?.edges[e]), x, y }, text)
      return e + 1 === end
    })
    if (end < shapes.length)
      frame = requestAnimationFrame(() => drawGraph(graph, { step, scale, ...options }))
    nodes.show(graph.nodes, (parts, node, v) => {
      const marks = [step?.nodes[v], v === options.selected && 'sel', v === options.pending && 'pending']
      update(parts.el, { class: classes('gr-node', ...marks), transform: `translate(${coordinates(node)})` })
      update(parts.circle, { r: radius })
      update(parts.name, {}, [...node.label].slice(0, 4).join(''))
      const extra = step?.labels[v] ?? ''
      const fits = node.x + radius + 8 * scale * extra.length < width
      const [x, y] = [fits ? radius + 2 : 2 - radius, node.y < radius + 6 * scale ? radius : -radius]
      update(parts.extra, { x, y, 'text-anchor': fits ? 'start' : 'end' }, extra)
    })
  }
  return { el, drawGraph }
}

/** A group with one child for each item of a list. Where `paint` answers true, the children after it stay as they are. */
function createLayer<Parts extends { el: Element }>(make: (index: number) => Parts) {
  const el = svgElement('g')
  const children: Parts[] = []
  function show<Item>(items: Item[], paint: (parts: Parts, item: Item, index: number) => unknown) {
    for (const surplus of children.splice(items.length)) surplus.el.remove()
    for (const [index, item] of items.entries()) {
      children[index] ??= make(index)
      if (!children[index].el.parentNode) el.append(children[index].el)
      if (paint(children[index], item, index) === true) return
    }
  }
  return { el, show }
}

/** Touches only what differs: the browser lays out again whatever is written to. */
function update(element: Element, attributes: Record<string, string | number>, text?: string) {
  for (const [name, value] of Object.entries(attributes)) {
    if (element.getAttribute(name) !== String(value)) element.setAttribute(name, String(value))
  }
  if (text !== undefined && element.textContent !== text) element.textContent = text
}

const classes = (base: string, ...marks: (string | false | undefined)[]) =>
  [base, ...marks.filter(Boolean).map((mark) => `is-${mark}`)].join(' ')
