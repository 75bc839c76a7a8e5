/*
 * Draws the two-slit bench, with the paths from both slits to a point P that the user can drag
 * along the screen. Distances on the sketch are in pixels and greatly exaggerated, so the numbers
 * shown come from `youngPathDifference` and the settings, not from the drawn lengths.
 * `youngGeometry` ties both worlds together by choosing how many millimetres the drawn screen
 * spans, and the wavelets use the same `WAVE_PX` so that their crossings agree with it.
 */
import { youngPathDifference } from '../../../../../domain/physics/diffraction/setup.ts'
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import { clamp } from '../../../../../engines/numeric/clamp.ts'
import { strokePath } from '../../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../../kit/format.ts'
import { fillDisc, fillGlow } from '../../../kit/painters/bodies.ts'
import { drawDimension } from '../../../kit/painters/dimension.ts'
import { drawSegment, type Point } from '../../../kit/painters/lines.ts'
import { drawPill } from '../../../kit/painters/pill.ts'
import type { DiffractionState } from '../settings.ts'
import { youngVerdict } from '../verdicts.ts'
import { type Bench, drawBarrier, drawRay, drawSource, drawWedge, layOut } from './parts.ts'

/** The screen's scale is the one at which the fringes of the drawn waves fall on the true ones. */
export function youngGeometry({ nm, L, d }: DiffractionState, size: { width: number; height: number }) {
  const { xP, xS, Hs } = layOut(size)
  const gap = clamp(0.24 * size.height, 40, 76)
  const fringe = (nm * L) / d
  // The drawn waves have fringes of WAVE_PX·(xS − xP)/gap pixels, which must stand for `fringe`
  // millimetres. With 260 px to the screen and a gap of 52 that is 13·260/52 = 65 px; if a fringe
  // is 10 mm and Hs/2 is 100 px, the reach is 100·10/65 ≈ 15.4 mm.
  return { gap, fringe, reach: ((Hs / 2) * fringe * gap) / (WAVE_PX * (xS - xP)) }
}

export function drawYoung(bench: Bench, time: number): void {
  const { ctx, vp, palette, state, xP, xS, cy, Hs, say } = bench
  const { gap, fringe } = youngGeometry(state, vp)
  const slits = [cy - gap / 2, cy + gap / 2]
  drawSource(bench)
  // The light goes down before the barrier, which then covers its edge at the slits.
  if (state.waves) drawWavelets(bench, slits, time)
  else drawWedge(bench, gap / 2, Hs / 2)
  drawBarrier(bench, slits, 8)

  const P: Point = [xS - 6, bench.Y(state.yP)]
  const m = youngPathDifference(state, state.yP)
  const { text, tone } = youngVerdict(state)
  say(`L = ${formatMeasure(state.L, 'm')} · franjas cada Δy = λL/d = ${formatMeasure(fringe, 'mm', 3)}`, [
    vp.width / 2,
    vp.height - 6,
  ])
  const lengths = slits.map((y) => Math.hypot(P[0] - xP, P[1] - y))
  for (const [at, y] of slits.entries()) {
    const [color, index] = at ? [palette['rayo-2'], '₂'] : [palette['rayo-1'], '₁']
    const along = (part: number): Point => [xP + part * (P[0] - xP), y + part * (P[1] - y)]
    drawRay(bench, [xP, y], P, color, 0.9, 1.5)
    say(`F${index}`, [xP - 14, y + (at ? 14 : -7)], color)
    say(`r${index}`, [along(0.6)[0], along(0.6)[1] + (at ? 14 : -7)], color)
    // Positive for the longer path alone, so the other slit skips the rest. The stretch marked
    // from the slit has the length of the excess; what remains of the ray equals the shorter path.
    // The label gives the true `m`, and needs 12 px of room.
    const extra = lengths[at]! - lengths[1 - at]!
    if (extra < 1.5) continue
    const end = along(extra / lengths[at]!)
    drawSegment(ctx, [xP, y], end, palette.camino, 2.6)
    if (extra > 12)
      say(`Δr = ${formatDecimal(m, 3)} λ`, [end[0] + 2, y + (at ? 14 : -7)], palette.camino, 'left')
  }
  // The two waves add up to an amplitude of |cos πm|: 1 for a whole m, 0 for m = 0.5, where the
  // glow stops pulsing and keeps its smallest radius, 14.4 px.
  const swing = Math.abs(Math.cos(Math.PI * m) * Math.cos(2 * Math.PI * WAVE_HZ * time))
  fillGlow(ctx, ...P, 2.4 * (6 + 4 * swing), withAlpha(palette[tone], 0.8))
  fillDisc(ctx, P, 5, palette.tinta)
  strokePath(ctx, palette[tone], 2.5)

  drawDimension(ctx, [xP - 12, slits[0]!], [xP - 12, slits[1]!], palette.suave)
  say(`d = ${state.d} µm`, [xP - 18, cy - 17], undefined, 'right')
  if (drawDimension(ctx, [xS + 14, cy], [xS + 14, P[1]], palette.suave))
    say(
      `y = ${formatMeasure(state.yP, 'mm', 3)}`,
      [xS + 11, P[1] + (state.yP > 0 ? -6 : 14)],
      palette.tinta,
      'left',
    )
  say('arrastra P sobre la pantalla', [vp.width - 6, cy - Hs / 2 - 4], undefined, 'right')
  drawPill(bench, `P: ${text} · Δr/λ = ${formatDecimal(m, 3)}`, [4, 2], {
    color: palette.tinta,
    dot: palette[tone],
    size: 10,
  })
}

function drawWavelets({ ctx, light, xP, xS, cy, Hs }: Bench, slits: readonly number[], time: number) {
  // At 0.8 Hz, t = 0.5 s gives 0.4 of a wave, 5.2 px. The jump back to 0 goes unseen, because each
  // crest then stands where the next one was.
  const travelled = ((WAVE_HZ * time) % 1) * WAVE_PX
  for (let x = xP - WAVE_PX + travelled; x > 0.6 * xP; x -= WAVE_PX) {
    drawSegment(ctx, [x, cy - 10], [x, cy + 10], withAlpha(light, 0.5), 2)
  }
  ctx.save()
  ctx.beginPath()
  ctx.rect(xP, cy - Hs / 2, xS - 7 - xP, Hs)
  ctx.clip()
  // Light adds up where crests of both slits cross, which makes the fringes visible. The mode, the
  // clip and the alpha set below all end with `restore`.
  ctx.globalCompositeOperation = 'lighter'
  const farthest = Math.hypot(xS - xP, Hs)
  for (let r = travelled; r < farthest; r += WAVE_PX) {
    // Once r exceeds Hs, the arc stops where it has risen by Hs: r = 2·Hs leaves ±30°. The cap at
    // 1 also covers r = 0, where the quotient is infinite.
    const reach = Math.asin(Math.min(1, Hs / r))
    for (const y of slits) {
      ctx.beginPath()
      ctx.arc(xP, y, r, -reach, reach)
      Object.assign(ctx, {
        strokeStyle: light,
        globalAlpha: 0.42 - (0.25 * r) / farthest,
        lineWidth: 3,
      }).stroke()
    }
  }
  ctx.restore()
}

/**
 * The drawn wavelength; the screen's scale in `youngGeometry` depends on it as well as the
 * wavelets.
 */
const WAVE_PX = 13
const WAVE_HZ = 0.8
