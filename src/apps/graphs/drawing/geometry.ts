import { type GraphModel, vertexPairKey } from '../graph/model.ts'

export interface Point {
  x: number
  y: number
}

export interface Box {
  width: number
  height: number
}

/** Of a vertex, at scale 1. */
export const RADIUS = 15

export interface EdgeShape {
  /** The path of its curve. */
  d: string
  /** The path of its arrow head; empty when it has none. */
  head: string
  /** Points along it, beside one of which its weight goes. */
  trail: Point[]
}

/** Gives the shape of each edge. Edges between the same vertices bend apart, and the loops of a vertex nest. */
export function edgeGeometry({ directed, nodes, edges }: GraphModel, scale = 1): (edge: number) => EdgeShape {
  const counts = new Map<string, number>()
  const places = edges.map(({ u, v }) => {
    const key = vertexPairKey(u, v)
    const position = counts.get(key) ?? 0
    counts.set(key, position + 1)
    return { key, position }
  })
  return (e) => {
    const { u, v } = edges[e]!
    const { key, position } = places[e]!
    const last = counts.get(key)! - 1
    if (u === v) return loopShape(nodes[u]!, position, last, scale)
    const offset = (position - last / 2) * 34 * scale * (u < v ? 1 : -1)
    return curveShape(nodes[u]!, nodes[v]!, offset, directed, scale)
  }
}

export const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

export const coordinates = (...points: Point[]) =>
  points.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join(' ')

/** Above its vertex, or below where the outermost loop and its weight would leave the box. */
function loopShape({ x, y }: Point, position: number, last: number, scale: number): EdgeShape {
  const sizeAt = (at: number) => (22 + 10 * at) * scale
  const [radius, size] = [RADIUS * scale, sizeAt(position)]
  const way = y < radius + 1.35 * sizeAt(last) + 8 * scale ? 1 : -1
  const at = (aside: number, away: number) => ({ x: x + aside, y: y + way * (radius + away) })
  const [foot, inset] = [7 * scale, -2 * scale]
  return {
    d: `M${coordinates(at(-foot, inset))}C${coordinates(at(-1.3 * size, 1.8 * size), at(1.3 * size, 1.8 * size), at(foot, inset))}`,
    head: '',
    trail: [at(0, 1.35 * size)],
  }
}

function curveShape(from: Point, to: Point, offset: number, directed: boolean, scale: number): EdgeShape {
  const along = direction(from, to)
  const middle = { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 }
  const control = moved(middle, normal(along), offset)
  const back = direction(to, control)
  const start = moved(from, direction(from, control), RADIUS * scale)
  const tip = moved(to, back, RADIUS * scale)
  const end = directed ? moved(tip, back, 11 * scale) : tip
  const wings = [5, -5].map((aside) => moved(end, normal(back), aside * scale))
  return {
    d: `M${coordinates(start)}Q${coordinates(control, end)}`,
    head: directed ? `M${coordinates(tip, ...wings)}Z` : '',
    trail: Array.from({ length: 11 }, (_, i) => between(start, control, end, i / 10)),
  }
}

/** On the quadratic curve, so far along it. */
function between(start: Point, control: Point, end: Point, part: number): Point {
  const on = (axis: 'x' | 'y') =>
    (1 - part) ** 2 * start[axis] + 2 * part * (1 - part) * control[axis] + part ** 2 * end[axis]
  return { x: on('x'), y: on('y') }
}

function direction(from: Point, to: Point): Point {
  const length = distance(from, to) || 1
  return { x: (to.x - from.x) / length, y: (to.y - from.y) / length }
}

const normal = ({ x, y }: Point): Point => ({ x: -y, y: x })

const moved = ({ x, y }: Point, way: Point, by: number): Point => ({ x: x + way.x * by, y: y + way.y * by })
