/*
 * Paints the strip right of the tank from one reading of the run's screen. The chosen profile,
 * measured or theoretical, feeds both the glowing plate and the curve beside it. While measuring,
 * the theory is laid over it as a dashed guide, and the fringes and captions come last.
 */
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { withStops } from '../../kit/painters/bodies.ts'
import { type Caption, drawCaptions } from '../../kit/painters/captions.ts'
import { drawSegment } from '../../kit/painters/lines.ts'
import { toCanvas } from './marks.ts'
import type { TankRun } from './run.ts'
import { formatOrder } from './texts.ts'
import type { TankFace } from './water.ts'

/** The panel right of the tank: a plate that glows with the intensity, its curve, and the orders of the fringes. */
export function drawScreenPanel(
  face: TankFace,
  screen: ReturnType<TankRun['readScreen']>,
  isMeasuring: boolean,
): void {
  const { ctx, vp, palette } = face
  const { measured, theory, filled, fringes, seconds } = screen
  const profile = isMeasuring ? measured : theory
  const left = 0.8 * vp.width
  // At a width of 320 the panel starts at 256, the plate is 7.68 wide and the curve runs from
  // 275.68 to 312.
  const plate = clamp(0.024 * vp.width, 6, 12)
  const [baseline, right] = [left + plate + 12, vp.width - 8]
  ctx.fillStyle = palette.fondo
  ctx.fillRect(left, 0, vp.width - left, vp.height)
  // One stop for each row, at its centre. The power 0.6 lifts the dim rows: an intensity of 0.1 is
  // mixed in at about 0.25.
  ctx.fillStyle = withStops(
    ctx.createLinearGradient(0, 0, 0, vp.height),
    profile.map((value, row) => [
      (row + 0.5) / profile.length,
      mixColors(palette.fondo, palette.placa, clamp(value, 0, 1) ** 0.6),
    ]),
  )
  ctx.fillRect(left + 6, 0, plate, vp.height)

  // Leaves an open path and does not stroke it. Values above 1 may pass the right end by 5 % of
  // the span at most, so that a noisy measure stays in the panel.
  function trace(values: readonly number[], scale = 1) {
    ctx.beginPath()
    for (const [row, value] of values.entries()) {
      ctx.lineTo(
        baseline + (right - baseline) * Math.min(1.05, value * scale),
        (vp.height * (row + 0.5)) / values.length,
      )
    }
  }
  trace(profile)
  strokePath(ctx, withAlpha(palette.placa, 0.25), 5)
  strokePath(ctx, palette.placa, 1.5)
  // The path is closed along the baseline only after both strokes, so the fill gets its edge but
  // no line is drawn there.
  ctx.lineTo(baseline, vp.height)
  ctx.lineTo(baseline, 0)
  ctx.fillStyle = withStops(ctx.createLinearGradient(baseline, 0, right, 0), [
    [0, withAlpha(palette.placa, 0.04)],
    [1, withAlpha(palette.placa, 0.55)],
  ])
  ctx.fill()
  if (isMeasuring && filled > 0.05) {
    // Until the screen has filled the measure is too small by the factor filled, so the theory is
    // shrunk alike. After 1 s of 2.5 both are near 0.4 of their final size.
    trace(theory, filled)
    strokePath(ctx, withAlpha(palette.texto, 0.65), 1.1, [4, 3])
  }
  drawSegment(ctx, [left, 0], [left, vp.height], palette.borde, 1)

  const foot = isMeasuring ? `⟨ψ²⟩ · ${Math.floor(Math.min(99, seconds))} s` : '⟨ψ²⟩ exacta'
  const note = { color: palette.suave, align: 'center', size: vp.width < 400 ? 9 : 10 } as const
  const captions: Caption[] = []
  for (const { m, y } of fringes) {
    const [, at] = toCanvas(vp, [0, y])
    // Fringes close to the top or bottom would run into the two captions. At a height of 192 this
    // leaves out those with |y| above 10.25 cm.
    if (at < 14 || at > vp.height - 14) continue
    drawSegment(ctx, [left, at], [left + 5, at], palette.ventral, 1.5)
    captions.push({
      text: formatOrder(m),
      at: [vp.width - 3, at + 4],
      color: palette.ventral,
      align: 'right',
      size: 10,
    })
  }
  captions.push(
    { text: 'pantalla', at: [0.9 * vp.width, 12], ...note },
    { text: foot, at: [0.9 * vp.width, vp.height - 5], ...note },
  )
  drawCaptions(face, captions, 0)
}
