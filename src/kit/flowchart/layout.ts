import { type Box, flowNodeSize, type Point } from './boxes.ts'
import type { FlowEdge, FlowGraph, FlowNode } from './graph.ts'
import { type Route, routeBack, routeForward } from './routes.ts'
import { arrangeRows, type Cell } from './rows.ts'

export interface FlowLayout<Node extends FlowNode = FlowNode> {
  nodes: (Node & Box)[]
  /** Those that go down, then those that go back. */
  edges: RoutedEdge[]
  width: number
  height: number
}

export type RoutedEdge = Required<FlowEdge> & Omit<Route, 'labelPos'> & { labelPos: Point | null }

const MARGIN = 20
const LAYER_GAP = 40
const PASSAGE_WIDTH = 8
const LANE_GAP = 14

/** A drawing in layers from top to bottom; the arrows that close a loop run upwards on lanes to its right. */
export function layoutFlowchart<Node extends FlowNode>(
  graph: Pick<FlowGraph<Node>, 'nodes' | 'edges'>,
): FlowLayout<Node> {
  if (!graph.nodes.length) return { nodes: [], edges: [], width: 0, height: 0 }
  const stations = graph.nodes.map(
    (node): Station => ({ ...emptyCell(0), ...flowNodeSize(node), type: node.type, out: [] }),
  )
  const byId = new Map(graph.nodes.map(({ id }, at) => [id, stations[at]!]))
  const links = graph.edges.flatMap((edge) => {
    const [source, target] = [byId.get(edge.from), byId.get(edge.to)]
    return source && target ? [{ edge, source, target, back: edge.back ?? false }] : []
  })
  for (const link of links) link.source.out.push(link)

  assignLayers(stations)
  const forward = links.filter(({ back }) => !back).map((link) => ({ ...link, passages: connect(link) }))
  const cells = [...stations, ...forward.flatMap(({ passages }) => passages)]
  const rows = arrangeRows(cells)
  const bottom = stackRows(rows)
  const left = rows.reduce((least, [first]) => Math.min(least, first!.x - first!.w / 2), Infinity)
  for (const cell of cells) cell.x += MARGIN - left

  const rightEdges = rows.map((row) => row.at(-1)!.x + row.at(-1)!.w / 2)
  const lanes = placeLanes(
    links.filter(({ back }) => back),
    rightEdges,
  )
  const loopHeads = new Set(lanes.map(({ link }) => link.target))
  const edges = [
    ...forward.map((link) => {
      const { source, target, passages } = link
      const waypoints: Point[] = [
        ...passages.map(({ x, y }): Point => [x, y]),
        [target.x, target.y - target.h / 2],
      ]
      return routed(link, routeForward(source, waypoints, loopHeads.has(source)))
    }),
    ...lanes.map(({ link, x }, at) => {
      const [source, target] = [link.source, link.target].map((end) => ({
        ...end,
        detour: detourOf(end, rows[end.layer]!, at),
      }))
      return routed(link, routeBack(source!, target!, x))
    }),
  ]
  const nodes = graph.nodes.map((node, at) => {
    const { x, y, w, h, layer } = stations[at]!
    return { ...node, x, y, w, h, layer }
  })
  const right = Math.max(...rightEdges, ...lanes.map(({ x }) => x))
  return { nodes, edges, width: Math.ceil(right + MARGIN), height: Math.ceil(bottom + MARGIN) }
}

interface Station extends Cell, Pick<FlowNode, 'type'> {
  out: Link[]
}

interface Link {
  edge: FlowEdge
  source: Station
  target: Station
  back: boolean
}

const emptyCell = (layer: number): Cell => ({
  x: 0,
  y: 0,
  w: PASSAGE_WIDTH,
  h: 0,
  layer,
  above: [],
  below: [],
})

function routed({ edge: { from, to, label = null }, back }: Link, route: Route): RoutedEdge {
  return { from, to, label, back, ...route, labelPos: label ? route.labelPos : null }
}

/** Each node goes as deep as its longest way from the top, and the ends to the bottom. Breaks the cycles that are left. */
function assignLayers(stations: Station[]) {
  const finished = new Set<Station>()
  const onPath = new Set<Station>()
  function search(station: Station) {
    if (finished.has(station)) return
    onPath.add(station)
    for (const link of station.out) {
      link.back ||= onPath.has(link.target)
      if (!link.back) search(link.target)
    }
    onPath.delete(station)
    finished.add(station)
  }
  stations.forEach(search)
  for (const station of [...finished].reverse()) {
    for (const { target, back } of station.out)
      if (!back) target.layer = Math.max(target.layer, station.layer + 1)
  }
  const deepest = Math.max(...stations.map(({ layer }) => layer))
  for (const station of stations) if (station.type === 'end' && !station.out.length) station.layer = deepest
}

/** Makes neighbours of the two ends, by way of a passage in each row between them. */
function connect({ source, target }: Link): Cell[] {
  const passages = Array.from({ length: target.layer - source.layer - 1 }, (_, n) =>
    emptyCell(source.layer + n + 1),
  )
  let upper: Cell = source
  for (const lower of [...passages, target]) {
    upper.below.push(lower)
    lower.above.push(upper)
    upper = lower
  }
  return passages
}

/** Gives each cell its y, and tells where the last row ends. */
function stackRows(rows: Cell[][]): number {
  let top = MARGIN
  for (const row of rows) {
    const height = Math.max(...row.map(({ h }) => h))
    for (const cell of row) cell.y = top + height / 2
    top += height + LAYER_GAP
  }
  return top - LAYER_GAP
}

/** For a box with others to its right, how far from their centre line an arrow clears them. Neighbouring lanes differ. */
function detourOf(cell: Cell, row: Cell[], lane: number): number {
  const tallest = Math.max(0, ...row.slice(row.indexOf(cell) + 1).map(({ h }) => h))
  return tallest && tallest / 2 + 6 + 4 * (lane % 3)
}

/** Short loops run nearest to the boxes, so that nested ones do not cross. */
function placeLanes(links: Link[], rightEdges: number[]) {
  const lanes = links
    .map((link) => {
      const layers = [link.source.layer, link.target.layer]
      const [top, bottom] = [Math.min(...layers), Math.max(...layers)]
      return { link, top, bottom, x: Math.max(...rightEdges.slice(top, bottom + 1)) + LANE_GAP + 4 }
    })
    .sort((a, b) => a.bottom - a.top - (b.bottom - b.top))
  for (const [at, lane] of lanes.entries()) {
    for (const other of lanes.slice(0, at)) {
      if (other.top <= lane.bottom && lane.top <= other.bottom) lane.x = Math.max(lane.x, other.x + LANE_GAP)
    }
  }
  return lanes
}
