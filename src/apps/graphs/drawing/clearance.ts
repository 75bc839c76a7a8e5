import type { GraphModel } from '../graph/model.ts'
import type { Box, Point } from './geometry.ts'

/** So many comparisons of a point with an edge take some twenty milliseconds. */
const MOST_COMPARISONS = 250_000
const DIRECTIONS = Array.from({ length: 12 }, (_, k) => {
  const angle = (Math.PI * k) / 6
  return { x: Math.cos(angle), y: Math.sin(angle) }
})

/**
 * Moves vertices, as little as it can, until no edge runs nearer than `room` to a vertex that it does not touch. False when
 * some still does, as in a large graph with many edges.
 */
export function clearVertices(
  { nodes, edges }: GraphModel,
  { width, height }: Box,
  margin: number,
  room: number,
) {
  const pairs = new Map(
    edges.map(({ u, v }) => [Math.min(u, v) * nodes.length + Math.max(u, v), [u, v] as const]),
  )
  const links = [...pairs.values()].filter(([u, v]) => u !== v)
  const home = nodes.map(({ x, y }) => ({ x, y }))
  const excess = (distance: number, wanted: number) =>
    distance < wanted ? 1 + (wanted - distance) / wanted : 0
  let left = MOST_COMPARISONS

  /** How much a vertex is in the way at a point, or its edges are. */
  function trouble(v: number, at: Point): number {
    let sum = 0
    for (const [a, b] of links) {
      if (a !== v && b !== v) sum += excess(distanceToSegment(at, nodes[a]!, nodes[b]!), room)
      else {
        const end = nodes[a === v ? b : a]!
        for (const [x, node] of nodes.entries())
          if (x !== a && x !== b) sum += excess(distanceToSegment(node, at, end), room)
        left -= nodes.length
      }
    }
    for (const [x, node] of nodes.entries())
      if (x !== v) sum += excess(Math.hypot(at.x - node.x, at.y - node.y), 2.2 * room)
    left -= links.length + nodes.length
    return sum
  }

  for (let round = 1; round <= 30 && left > 0; round++) {
    let isClear = true
    for (const [v, node] of nodes.entries()) {
      const now = trouble(v, node)
      if (!now) continue
      isClear = false
      let best = { ...node, cost: now + away(node, v) }
      for (const reach of [0.5, 1, 2, 4, 7]) {
        for (const way of DIRECTIONS) {
          const x = node.x + reach * room * way.x
          const y = node.y + reach * room * way.y
          if (x < margin || y < margin || x > width - margin || y > height - margin) continue
          const cost = trouble(v, { x, y }) + away({ x, y }, v)
          if (cost < best.cost) best = { ...node, x, y, cost }
        }
      }
      Object.assign(node, { x: best.x, y: best.y })
      if (left < 0) break
    }
    if (isClear) return true
  }
  return false

  function away({ x, y }: Point, v: number): number {
    return (0.05 * Math.hypot(x - home[v]!.x, y - home[v]!.y)) / room
  }
}

function distanceToSegment({ x, y }: Point, a: Point, b: Point): number {
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  const along = Math.max(0, Math.min(1, ((x - a.x) * dx + (y - a.y) * dy) / (dx * dx + dy * dy || 1)))
  return Math.hypot(x - a.x - along * dx, y - a.y - along * dy)
}
