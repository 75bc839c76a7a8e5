import { compareLabels, type GraphModel } from '../graph/model.ts'
import { connectedComponents } from '../graph/properties.ts'
import { clearVertices } from './clearance.ts'
import type { Box, Point } from './geometry.ts'

/** The coordinates in which the edited graph is kept. */
export const EDITOR_BOX: Box = { width: 600, height: 380 }

/** Writes the positions into the graph, and gives it back. */
export type Layout = (graph: GraphModel, box?: Box) => GraphModel

const MARGIN = 36

/** Clockwise from the top. */
export const circleLayout: Layout = (graph, box = EDITOR_BOX) => {
  const n = graph.nodes.length
  return place(graph, (v) => onRing(box, n > 1 ? 1 : 0, v / n))
}

/** Puts vertices by name on rings, each with its size as a part of the usual circle. */
export function ringLayout(...rings: [size: number, names: string][]): Layout {
  const spots = new Map(
    rings.flatMap(([size, names]) =>
      names.split(' ').map((name, at, all) => [name, [size, at / all.length]] as const),
    ),
  )
  return (graph, box = EDITOR_BOX) => place(graph, (v) => onRing(box, ...spots.get(graph.nodes[v]!.label)!))
}

/** Vertices repel each other and edges pull. A graph always gets the same drawing, however its edges were listed. */
export const forceLayout: Layout = (typed, box = EDITOR_BOX) => {
  const graph = circleLayout(inOrder(typed), box)
  const { nodes, edges } = graph
  if (nodes.length < 2) return typed
  const { width, height } = box
  const ideal = 0.85 * Math.sqrt(((width - 2 * MARGIN) * (height - 2 * MARGIN)) / nodes.length)
  // A perfect circle would stay one.
  place(graph, (v, { x, y }) => ({ x: x + 3 * Math.sin(12.9898 * v), y: y + 3 * Math.cos(78.233 * v) }))
  // Nothing but the pull to the centre keeps separate components from driving each other away.
  const pull = connectedComponents(graph).length > 1 ? 1.5 : 0.002 * ideal
  let temperature = width / 8
  for (let round = 0; round < 300; round++) {
    const moves = nodes.map(({ x, y }) => ({ x: (width / 2 - x) * pull, y: (height / 2 - y) * pull }))
    const pushApart = (u: number, v: number, force: (distance: number) => number) => {
      const dx = nodes[u]!.x - nodes[v]!.x
      const dy = nodes[u]!.y - nodes[v]!.y
      const distance = Math.max(0.01, Math.sqrt(dx * dx + dy * dy))
      const share = force(distance) / distance
      moves[u]!.x += dx * share
      moves[u]!.y += dy * share
      moves[v]!.x -= dx * share
      moves[v]!.y -= dy * share
    }
    const repulsion = (distance: number) => (ideal * ideal) / distance
    for (let u = 0; u < nodes.length; u++) for (let v = 0; v < u; v++) pushApart(u, v, repulsion)
    for (const { u, v } of edges) pushApart(u, v, (distance) => (-distance * distance) / ideal)
    place(graph, (v, { x, y }) => {
      const move = moves[v]!
      const share = Math.min(1, temperature / Math.hypot(move.x, move.y))
      return { x: x + move.x * share, y: y + move.y * share }
    })
    temperature = Math.max(0.5, 0.97 * temperature)
  }
  clearVertices(fitted(graph, box), box, MARGIN, Math.min(box.height / 16, 0.35 * ideal))
  return typed
}

/** The same vertices and edges by their names. */
function inOrder(graph: GraphModel): GraphModel {
  const nodes = graph.nodes.toSorted((one, other) => compareLabels(one.label, other.label))
  const ranks = new Map(nodes.map((node, rank) => [node, rank]))
  const rank = (vertex: number) => ranks.get(graph.nodes[vertex]!)!
  const edges = graph.edges.map(({ u, v, w }) => ({
    u: Math.min(rank(u), rank(v)),
    v: Math.max(rank(u), rank(v)),
    w,
  }))
  return { ...graph, nodes, edges: edges.sort((one, other) => one.u - other.u || one.v - other.v) }
}

/** The vertices of side 0 on the left, the others on the right. */
export function twoColumnLayout(graph: GraphModel, side: number[], box = EDITOR_BOX): GraphModel {
  const heights = spreadInColumns(side, box.height)
  place(graph, (v) => ({ x: box.width * (side[v] ? 0.75 : 0.25), y: heights[v]! }))
  // An edge within a column would run under the vertices between its ends.
  if (graph.edges.some(({ u, v }) => u !== v && side[u] === side[v]))
    clearVertices(graph, box, MARGIN, box.height / 16)
  return graph
}

/** The nodes of each layer in a column, from `margin` to as far from the right edge. */
export function layeredLayout(layers: number[], { width, height }: Box, margin: number): Point[] {
  const last = Math.max(...layers)
  return spreadInColumns(layers, height).map((y, node) => ({
    x: margin + (layers[node]! * (width - 2 * margin)) / last,
    y,
  }))
}

function spreadInColumns(columns: number[], height: number): number[] {
  return columns.map((column, node) => {
    const mates = [...columns.keys()].filter((other) => columns[other] === column)
    return (height * (mates.indexOf(node) + 1)) / (mates.length + 1)
  })
}

function place(graph: GraphModel, at: (vertex: number, now: Point) => Point): GraphModel {
  for (const [v, node] of graph.nodes.entries()) Object.assign(node, at(v, node))
  return graph
}

function onRing({ width, height }: Box, size: number, turns: number): Point {
  const radius = size * (Math.min(width, height) / 2 - MARGIN)
  return {
    x: width / 2 + radius * Math.sin(2 * Math.PI * turns),
    y: height / 2 - radius * Math.cos(2 * Math.PI * turns),
  }
}

/** Turns the drawing so that it is longest from left to right, and stretches it over the box. */
function fitted(graph: GraphModel, { width, height }: Box): GraphModel {
  const mean = (of: (point: Point) => number) =>
    graph.nodes.reduce((sum, node) => sum + of(node), 0) / graph.nodes.length
  const centre = { x: mean(({ x }) => x), y: mean(({ y }) => y) }
  place(graph, (_, { x, y }) => ({ x: x - centre.x, y: y - centre.y }))
  const angle =
    Math.atan2(
      mean(({ x, y }) => 2 * x * y),
      mean(({ x, y }) => x * x - y * y),
    ) / 2
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  place(graph, (_, { x, y }) => ({ x: x * cos + y * sin, y: y * cos - x * sin }))

  const extent = (axis: 'x' | 'y', room: number) => {
    const values = graph.nodes.map((node) => node[axis])
    const [lo, hi] = [Math.min(...values), Math.max(...values)]
    return { middle: (lo + hi) / 2, scale: (room - 2 * MARGIN) / Math.max(hi - lo, 1) }
  }
  const [across, down] = [extent('x', width), extent('y', height)]
  const most = 1.6 * Math.min(across.scale, down.scale)
  // The first vertex is where reading, and most algorithms, begin.
  const mirror = graph.nodes[0]!.x > across.middle ? -1 : 1
  return place(graph, (_, { x, y }) => ({
    x: width / 2 + mirror * (x - across.middle) * Math.min(across.scale, most),
    y: height / 2 + (y - down.middle) * Math.min(down.scale, most),
  }))
}
