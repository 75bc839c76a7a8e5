import { type Box, flowNodeSize, type Point } from './boxes.ts'
import { assignTracks, type Crossing } from './channels.ts'
import type { FlowEdge, FlowGraph, FlowNode } from './graph.ts'
import { type Exit, type Route, type Run, routeBack, routeForward } from './routes.ts'
import { arrangeRows, type Cell, GAP } from './rows.ts'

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
const TRACK_GAP = 13
const LABEL_CHARACTER = 6.5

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
  const left = rows.reduce((least, [first]) => Math.min(least, first!.x - first!.w / 2), Infinity)
  for (const cell of cells) cell.x += MARGIN - left
  partExchanged(rows)

  const rightEdges = rows.map((row) => row.at(-1)!.x + row.at(-1)!.w / 2)
  const lanes = placeLanes(
    links.filter(({ back }) => back),
    rows,
    rightEdges,
  )
  const looping = new Set(lanes.flatMap(({ link }) => [link.source, link.target]))
  const exits = new Map(stations.flatMap((station) => [...cornerExits(station, forward, rows, looping)]))
  const downward = forward.map((link) => ({
    link,
    exit: exits.get(link.edge) ?? 'below',
    ...planDown(link, exits),
  }))
  const upward = lanes.map(({ link, x }) => ({ link, lane: x, ...planBack(link, x, rows) }))
  const crossings = [
    ...downward.flatMap(({ crossings }) => crossings),
    ...upward.flatMap(({ out, into }) => [out, into].filter((crossing) => crossing !== null)),
  ]
  const gaps = stackRows(rows, assignTracks(crossings))
  const runOf = ({ gap, from, to, track }: Crossing): Run => ({ from, to, y: gaps.yOf(gap, track) })

  const edges = [
    ...downward.map(({ link, exit, crossings }) => {
      const isForked = downward.some(
        (other) =>
          other.link.source === link.source &&
          other.exit === 'below' &&
          other.crossings[0]!.to > link.source.x + 1,
      )
      return routed(link, routeForward(link.source, link.target, crossings.map(runOf), { exit, isForked }))
    }),
    ...upward.map(({ link, lane, out, into }) =>
      routed(
        link,
        routeBack(
          { box: link.source, run: out && runOf(out) },
          { box: link.target, run: into && runOf(into) },
          lane,
        ),
      ),
    ),
  ]
  const nodes = graph.nodes.map((node, at) => {
    const { x, y, w, h, layer } = stations[at]!
    return { ...node, x, y, w, h, layer }
  })
  const right = Math.max(...rightEdges, ...lanes.map(({ x }) => x))
  return { nodes, edges, width: Math.ceil(right + MARGIN), height: Math.ceil(gaps.bottom) }
}

/** Where two arrows change places from one row to the next, one gives way: no order of their tracks would keep them apart. */
function partExchanged(rows: Cell[][]) {
  const isNear = (a: Cell, b: Cell) => Math.abs(a.x - b.x) < 8
  for (const row of rows) {
    for (const passage of row.filter(({ h }) => h === 0)) {
      const isExchanged = row.some(
        (other) =>
          other !== passage &&
          isNear(other, passage.above[0]!) &&
          other.above.some((upper) => isNear(upper, passage)),
      )
      if (isExchanged) passage.x += 9
    }
  }
}

interface Station extends Cell, Pick<FlowNode, 'type'> {
  out: Link[]
}

interface DownLink extends Link {
  /** Where it passes through the rows between its ends. */
  passages: Cell[]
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

/**
 * The arrows that leave a box at its left or right corner instead of below: at most one on each side, the one that goes
 * farthest, and only where no box stands in its way. The right corner is left to the arrow that closes a loop there.
 */
function cornerExits(
  station: Station,
  forward: DownLink[],
  rows: Cell[][],
  looping: ReadonlySet<Station>,
): Map<FlowEdge, Exit> {
  const exits = new Map<FlowEdge, Exit>()
  if (station.type !== 'decision' && station.type !== 'loop') return exits
  const row = rows[station.layer]!
  const at = row.indexOf(station)
  const half = station.w / 2
  const out = forward.filter(({ source }) => source === station)
  for (const side of looping.has(station) ? ([-1] as const) : ([-1, 1] as const)) {
    const reach = (link: DownLink) => side * (nextCell(link).x - station.x)
    const farthest = out.reduce<DownLink | null>(
      (best, link) => (best && reach(best) >= reach(link) ? best : link),
      null,
    )
    if (!farthest || reach(farthest) <= half) continue
    const beside = row[at + side]
    const free = beside ? side * (beside.x - station.x) - beside.w / 2 - half : Infinity
    const label = LABEL_CHARACTER * (farthest.edge.label?.length ?? 0) + 12
    if (free >= Math.max(label, reach(farthest) - half + GAP)) exits.set(farthest.edge, side)
  }
  return exits
}

const nextCell = ({ passages, target }: DownLink): Cell => passages[0] ?? target

/** One crossing for each gap between the source and the target. */
function planDown({ edge, source, target, passages }: DownLink, exits: ReadonlyMap<FlowEdge, Exit>) {
  let from = exits.has(edge) ? (passages[0] ?? target).x : source.x
  const crossings = [...passages, target].map(({ x, layer }): Crossing => {
    const crossing = { gap: layer - 1, from, to: x, target, track: 0 }
    from = x
    return crossing
  })
  return { crossings }
}

/** An arrow that passed behind a box would seem to come from it: with boxes beside an end, it goes round them. */
function planBack({ edge, source, target }: Link, lane: number, rows: Cell[][]) {
  const turn = ({ x, w }: Station) => x + w / 2 + GAP / 2
  const out: Crossing | null = isLast(source, rows)
    ? null
    : { gap: source.layer, from: turn(source), to: lane, target: edge, track: 0 }
  const into: Crossing | null = isLast(target, rows)
    ? null
    : { gap: target.layer - 1, from: lane, to: turn(target), target: edge, track: 0 }
  return { out, into }
}

/** Gives each cell its y. Between the rows there is room for all tracks and the labels on them. */
function stackRows(rows: Cell[][], tracks: ReadonlyMap<number, number>) {
  const heightOf = (gap: number) =>
    (gap < 0 || gap === rows.length - 1 ? MARGIN : LAYER_GAP) +
    TRACK_GAP * Math.max(0, (tracks.get(gap) ?? 0) - 1)
  const tops = new Map([[-1, 0]])
  let top = heightOf(-1)
  for (const [layer, row] of rows.entries()) {
    const height = Math.max(...row.map(({ h }) => h))
    for (const cell of row) cell.y = top + height / 2
    tops.set(layer, top + height)
    top += height + heightOf(layer)
  }
  const yOf = (gap: number, track: number) =>
    tops.get(gap)! + (heightOf(gap) * (track + 1)) / ((tracks.get(gap) ?? 1) + 1)
  return { yOf, bottom: top }
}

/**
 * Short loops run nearest to the boxes, so that nested ones do not cross. A lane clears its rows, and those beyond the
 * gap in which its arrow goes round a neighbour.
 */
function placeLanes(links: Link[], rows: Cell[][], rightEdges: number[]) {
  const lanes = links
    .map((link) => {
      const [source, target] = [link.source.layer, link.target.layer]
      const top = Math.max(0, Math.min(source, target - Number(!isLast(link.target, rows))))
      const bottom = Math.max(target, source + Number(!isLast(link.source, rows)))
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

const isLast = (station: Station, rows: Cell[][]) => rows[station.layer]!.at(-1) === station
