import { expect, test } from 'vitest'
import { regionOutline, sweptMesh } from './solid.ts'

test('an outline goes along one curve and back along the other, also in y', () => {
  const outline = regionOutline({ top: 'sqrt(y)', bot: '0', yv: true, a: 0, b: 4 })
  expect(outline).toHaveLength(122)
  expect([...outline[60]!, ...outline[61]!].map(Math.round)).toEqual([2, 4, 0, 4])
})

test('about an oblique axis every point keeps its distance and its place along it', () => {
  const { v } = sweptMesh([[1, 0]], { kind: 'o', m: 2, k: 3 }, 2 * Math.PI)
  // The foot of (1, 0) on y = 2x + 3 is (−1, 1).
  for (const [x, y, z] of v) {
    expect(Math.hypot(x + 1, y - 1, z)).toBeCloseTo(Math.sqrt(5), 12)
    expect(x + 1 + 2 * (y - 1)).toBeCloseTo(0, 12)
  }
  expect(Math.max(...v.map(([, , z]) => z))).toBeCloseTo(Math.sqrt(5), 12)
})
