import { expect, test } from 'vitest'
import { paintWithLabels } from '../../../kit/plot/labels/painting.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import type { Arrow } from '../scene/primitives.ts'
import { paintPlane } from './paint-plane.ts'

test('names do not leap about while a vector is dragged', () => {
  const places: number[][] = []
  // Unknown names read as functions that do nothing, while whatever the painter assigns is stored
  // and can be read back.
  const canvas = new Proxy({ globalAlpha: 1 } as Record<string, unknown>, {
    get: (known, name: string) => known[name] ?? (() => {}),
  })
  canvas.getTransform = () => ({ a: 1, d: 1, e: 0, f: 0 })
  canvas.measureText = (text: string) => ({ width: 7 * text.length })
  canvas.fillText = (text: string, ...place: number[]) => text === 'w' && places.push(place)
  const ctx = canvas as unknown as CanvasRenderingContext2D
  const size = { width: 340, height: 220 }
  const vp = new Viewport({ ...size, sx: 20, sy: 20 })
  const colors = { textScale: 1, series: ['#000'] } as unknown as ThemeColors
  const arrow = (label: string, length: number, angle: number): Arrow => {
    const tip = [length * Math.cos(angle), length * Math.sin(angle), 0] as const
    return { k: 'arrow', a: [0, 0, 0], b: [...tip], col: 0, label }
  }
  for (let angle = 0; angle < 1.3; angle += 0.03) {
    // u and w share tail and direction, so their names compete for the same side at each angle.
    const prims = [arrow('u', 2, angle), arrow('v', 4.12, -1.326), arrow('w', 1, angle)]
    const style = { width: 2, labels: true, grid: true }
    paintWithLabels(ctx, colors, size, () => paintPlane(ctx, vp, colors, style, { prims, pts: [] }))
  }
  // The first place has no predecessor, hence the test of k. The 44 places below are the angles 0
  // to 1.29 in steps of 0.03: w is written once a frame.
  const leaps = places.filter(
    ([x, y], k) => k && Math.hypot(x! - places[k - 1]![0]!, y! - places[k - 1]![1]!) > 12,
  )
  expect([places.length, leaps.length]).toEqual([44, 0])
})
