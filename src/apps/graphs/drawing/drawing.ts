import { LabelRoom, type Wish } from '../../../kit/plot/labels/room.ts'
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
  /** Without it, where they are not all 1. */
  showWeights?: boolean
  /** The part of the plane that is shown; the whole box without it. */
  view?: View
  /** Of vertices, lines and texts, for a small screen. */
  scale?: number
  label?: string
}

export interface View extends Point, Box {}

interface DrawnEdge extends EdgeShape {
  weight: string
}

/** Of so many edges the weights look for a free place; more would hold a drag up. */
const MAX_PLACED = 150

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
  const el = svgElement('svg', { class: 'gr-svg', role: 'img' }, edges.el, weights.el, nodes.el)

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
  /** Where each text stood last. */
  const choices = new Map<string, number>()

  function drawGraph(graph: GraphModel, { step, scale = 1, ...options }: DrawOptions = {}) {
    cancelAnimationFrame(frame)
    const view = options.view ?? { x: 0, y: 0, width, height }
    const kind = graph.directed ? 'dirigido' : 'no dirigido'
    const label =
      options.label ?? `Grafo ${kind} con ${graph.nodes.length} vértices y ${graph.edges.length} aristas`
    update(el, { 'aria-label': label, viewBox: [view.x, view.y, view.width, view.height].join(' ') })
    if (drawn.scale !== scale) el.style.setProperty('--gr-k', String(scale))
    el.classList.toggle('is-fading', graph.edges.length <= MAX_FADING_EDGES)
    const shapes = shapesOf(graph, scale)
    const hasWeights = options.showWeights ?? isWeighted(graph)
    const radius = RADIUS * scale
    const weightOf = (e: number) => step?.labels[`e${e}`] ?? (hasWeights ? shapes[e]!.weight : '')
    const texts = placeTexts(graph, shapes, view, scale, weightOf, (v) => step?.labels[v] ?? '', choices)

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
    weights.show(shapes, (parts, _, e) => {
      update(parts.el, { class: classes('gr-w', step?.edges[e]), ...texts.edges[e] }, weightOf(e))
      return e + 1 === end
    })
    if (end < shapes.length)
      frame = requestAnimationFrame(() => drawGraph(graph, { step, scale, ...options }))
    nodes.show(graph.nodes, (parts, node, v) => {
      const marks = [step?.nodes[v], v === options.selected && 'sel', v === options.pending && 'pending']
      update(parts.el, { class: classes('gr-node', ...marks), transform: `translate(${coordinates(node)})` })
      update(parts.circle, { r: radius })
      update(parts.name, {}, shortName(node.label))
      const { x, y } = texts.nodes[v]!
      update(parts.extra, { x: x - node.x, y: y - node.y }, step?.labels[v] ?? '')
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

/** The middles of the texts: beside their vertices and edges, off each other and off what is drawn. */
function placeTexts(
  { nodes }: GraphModel,
  shapes: DrawnEdge[],
  view: View,
  scale: number,
  weightOf: (edge: number) => string,
  extraOf: (vertex: number) => string,
  choices: Map<string, number>,
) {
  const [radius, size] = [RADIUS * scale, 14 * scale]
  const room = new LabelRoom(view.width, view.height)
  const inView = ({ x, y }: Point) => [x - view.x, y - view.y] as const
  const isCrowded = shapes.length > MAX_PLACED
  for (const node of nodes) room.mark(inView(node), radius)
  if (!isCrowded) for (const { trail } of shapes) room.path(trail.map(inView))

  function place(
    key: string,
    text: string,
    wish: Pick<Wish, 'at' | 'side' | 'gap'>,
    otherwise: Point,
  ): Point {
    if (!text || isCrowded) return otherwise
    const needs = { width: 0.6 * size * text.length, height: 0.9 * size, reach: 18 * scale, patience: 59 }
    const found = room.take({ ...needs, ...wish }, choices.get(key))
    if (!found) return otherwise
    choices.set(key, found.choice)
    return { x: view.x + (found.left + found.right) / 2, y: view.y + (found.top + found.bottom) / 2 }
  }
  const besideNodes = nodes.map((node, v) => {
    const above = { x: node.x + 1.6 * radius, y: node.y - radius }
    return place(`v${v}`, extraOf(v), { at: [inView(node)], side: [1, -1], gap: radius + 2 }, above)
  })
  // A loop has one place for its weight, and chooses before those that have several.
  const onLoops = shapes.map(({ trail: [middle, ...more] }, e) =>
    more.length
      ? undefined
      : place(`e${e}`, weightOf(e), { at: [inView(middle!)], side: [0, 0], gap: 0 }, middle!),
  )
  return {
    nodes: besideNodes,
    edges: shapes.map(({ trail }, e) => {
      if (onLoops[e]) return onLoops[e]
      const [from, to] = [trail[0]!, trail.at(-1)!]
      const side = [Math.abs(to.y - from.y), -Math.abs(to.x - from.x)] as const
      const at = [5, 4, 6, 3, 7, 2, 8].map((i) => inView(trail[i]!))
      return place(`e${e}`, weightOf(e), { at, side, gap: 4 * scale }, trail[5]!)
    }),
  }
}

/** What fits into a vertex: Nod1 for Nodo_1. */
function shortName(label: string): string {
  const signs = [...label]
  const end = /(?:_\p{L}|(?<=[\p{L}_])\d{1,3})$/u.exec(label)?.[0].replace('_', '') ?? ''
  return signs.length > 4 ? signs.slice(0, 4 - end.length).join('') + end : label
}
