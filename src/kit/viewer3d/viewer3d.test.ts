import { expect, test } from 'vitest'
import { dot, type Point3 } from '../../domain/geometry/space.ts'
import { arrangeFaces, createFace, paintBackToFront } from './paint-order.ts'
import { revolveMesh } from './revolve-mesh.ts'

type Mesh = { v: readonly Point3[]; f: readonly (readonly number[])[] }

const outline = Array.from({ length: 12 }, (_, i): [number, number] => {
  const x = i < 6 ? i : 11 - i
  return i < 6 ? [x, 3 + Math.sin(x)] : [x, 1]
})
const flatPyramid: Mesh = {
  v: [
    [0, 0, 0],
    [6, 0, 0],
    [6, 0, 1],
    [0, 0, 1],
    [1, 3, 0.5],
  ],
  f: [
    [0, 1, 2, 3],
    [0, 1, 4],
    [1, 2, 4],
    [2, 3, 4],
    [3, 0, 4],
  ],
}

test('a solid of revolution is closed, whatever part of the turn it makes', () => {
  const square: [number, number][] = [
    [0, 1],
    [1, 1],
    [1, 2],
    [0, 2],
  ]
  for (const [angle, vertices, faces] of [
    [Math.PI / 2, 44, 42],
    [2 * Math.PI, 160, 160],
  ] as const) {
    const { v, f } = revolveMesh(square, { h: false, k: -1 }, angle)
    expect([v.length, f.length]).toEqual([vertices, faces])
    const edges = new Map<string, number>()
    for (const face of f) {
      for (const [i, from] of face.entries()) {
        const edge = [from, face[(i + 1) % face.length]!].sort((a, b) => a - b).join()
        edges.set(edge, (edges.get(edge) ?? 0) + 1)
      }
    }
    expect(new Set(edges.values())).toEqual(new Set([2]))
    expect(v.every(([x, y, z]) => y >= 1 && y <= 2 && Math.hypot(x + 1, z) < 2 + 1e-12)).toBe(true)
  }
})

test.each([
  ['a flat pyramid', flatPyramid],
  ['a part of a solid of revolution', revolveMesh(outline, { h: true, k: 0 }, 1.8)],
])('%s is painted with the nearest faces last', (_, { v, f }) => {
  const order = arrangeFaces(
    f.map((face) =>
      createFace(
        face.map((i) => v[i]!),
        null,
      ),
    ),
  )
  let [seen, wrong] = [0, 0]
  for (let view = 0; view < 24; view++) {
    const [yaw, pitch] = [view, Math.sin(5 * view)]
    const right: Point3 = [Math.cos(yaw), 0, Math.sin(yaw)]
    const up: Point3 = [Math.sin(pitch) * right[2], Math.cos(pitch), -Math.sin(pitch) * right[0]]
    const toViewer: Point3 = [-Math.cos(pitch) * right[2], Math.sin(pitch), Math.cos(pitch) * right[0]]
    // Rays on a grid: for each, how near the nearest face is, and how near the one that was painted last.
    const rays = new Map<string, { nearest: number; last: number }>()
    paintBackToFront(order, toViewer, ({ corners, normal, center }) => {
      const places = corners.map((corner) => [dot(corner, right), dot(corner, up)] as const)
      const slope = dot(normal, toViewer)
      if (Math.abs(slope) < 1e-3) return
      for (const x of raysThrough(places.map(([x]) => x))) {
        for (const y of raysThrough(places.map(([, y]) => y))) {
          if (!isInside(places, x, y)) continue
          const onSheet = right.map((r, i) => x * r + y * up[i]! - center[i]!) as [number, number, number]
          const depth = -dot(normal, onSheet) / slope
          const ray = rays.get(`${x},${y}`)
          rays.set(`${x},${y}`, { nearest: Math.max(depth, ray?.nearest ?? depth), last: depth })
        }
      }
    })
    for (const { nearest, last } of rays.values()) {
      seen++
      if (nearest - last > 0.1) wrong++
    }
  }
  expect(seen).toBeGreaterThan(1000)
  expect(wrong).toBe(0)
})

/** The places of the grid between the least and the greatest value. */
function raysThrough(values: number[]): number[] {
  const [from, to] = [Math.ceil(Math.min(...values) / 0.37), Math.max(...values) / 0.37]
  return Array.from({ length: Math.max(0, Math.floor(to) - from + 1) }, (_, i) => (from + i) * 0.37)
}

function isInside(polygon: (readonly [number, number])[], x: number, y: number) {
  let inside = false
  for (const [i, [ax, ay]] of polygon.entries()) {
    const [bx, by] = polygon[(i + 1) % polygon.length]!
    if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) inside = !inside
  }
  return inside
}
