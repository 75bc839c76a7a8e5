import {
  closestLinePair,
  gratingOrder,
  namedOrder,
} from '../../../../../domain/physics/diffraction/orders.ts'
import { sourceLines } from '../../../../../domain/physics/diffraction/setup.ts'
import { strokePath } from '../../../../../kit/plot/painters/stroke.ts'
import { formatMeasure } from '../../../kit/format.ts'
import { fillGlow } from '../../../kit/painters/bodies.ts'
import { drawSegment, type Point } from '../../../kit/painters/lines.ts'
import { lineColour, signed } from '../look.ts'
import { type Bench, drawMetal, drawRay } from './parts.ts'

/** From above, with true angles. */
export function drawSpectroscope(bench: Bench): void {
  const { ctx, vp, palette, state, light, say } = bench
  const { ms, lpmm, Nsp } = state
  const centre: Point = [Math.round(0.42 * vp.width), Math.round(0.5 * vp.height)]
  const [cx, cy] = centre
  // On a low stage the dial has no room for names around it.
  const R = Math.min(Math.max(0.5 * vp.height - 36, 0.3 * vp.height), 0.32 * vp.width)
  const hasNames = R >= 60
  const toRadians = Math.PI / 180
  const at = (degrees: number, r: number): Point => [
    cx + r * Math.cos(degrees * toRadians),
    cy - r * Math.sin(degrees * toRadians),
  ]

  const aimed = gratingOrder(state, closestLinePair(state)[0]!.nm, ms)
  if (aimed)
    say(
      `anteojo: orden ${ms}, θ = ${formatMeasure(aimed.x, '°')}`,
      [vp.width - 6, 14],
      palette.tinta,
      'right',
    )
  else say(`el orden ${ms} no existe con esta red (m·λ/d ≥ 1)`, [vp.width - 6, 14], palette.ausente, 'right')
  say(`${lpmm} líneas/mm · d = ${formatMeasure(1000 / lpmm, 'µm')} · N = ${Nsp} rendijas iluminadas`, [
    vp.width / 2,
    vp.height - 6,
  ])

  ctx.beginPath()
  ctx.arc(cx, cy, R, -Math.PI / 2, Math.PI / 2)
  strokePath(ctx, palette.laton, 1.5)
  for (let degrees = -90; degrees <= 90; degrees += 5) {
    drawSegment(ctx, at(degrees, R), at(degrees, R - (degrees % 10 ? 4 : 8)), palette.laton, 1)
    const [x, y] = at(degrees, R + 12)
    if (hasNames && degrees % 30 === 0) say(`${signed(degrees)}°`, [x + 4, y + 4], palette.laton)
  }
  fillGlow(ctx, 22, cy, 22, light)
  drawRay(bench, [22, cy], at(0, 0.97 * R), light, 0.6, 1.6)
  drawMetal(bench, 34, 0.65 * cx, cy, 18)
  drawSegment(ctx, [cx, cy - 0.22 * R], [cx, cy + 0.22 * R], palette.reticula, 4)

  const lines = sourceLines(state).filter(({ band }, k) => !band || k % 3 === 1)
  for (const m of [1, -1, 2, -2, 3, -3]) {
    for (const { nm, w } of lines) {
      const order = gratingOrder(state, nm, m)
      if (order)
        drawRay(
          bench,
          centre,
          at(order.x, 0.97 * R),
          lineColour(nm),
          0.85 * w * (lines.length > 6 ? 0.45 : 1),
        )
    }
    const middle = namedOrder(state, m)
    if (!middle || !hasNames) continue
    // Beyond the dial: between the rays a name would stand at those of another order.
    const [x, y] = at(middle.x, R + 32)
    say(`m = ${signed(m)}`, [x, y + 4], palette.tinta, 'left')
  }
  if (!aimed) return
  drawSegment(ctx, at(aimed.x, 0.78 * R), at(aimed.x, 1.14 * R), palette.metal, 9)
  drawSegment(ctx, at(aimed.x, 1.14 * R), at(aimed.x, 1.2 * R), palette.laton, 6)
}
