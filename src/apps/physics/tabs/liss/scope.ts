/*
 * Paints the oscilloscope: a square screen of 8 × 8 divisions and, if asked for, a strip for each
 * signal along its left and bottom sides. For each picture drawScope joins the canvas, the colours
 * and a fresh layout into one scope object that the other painters share. Places in divisions go
 * through its place function to become pixels, so the spot, the trail, the curve and the strips
 * line up. The run and the settings are only read here; time and fading advance elsewhere.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  approximateRatio,
  findTangencies,
  type LissajousModel,
  lissajousCurve,
} from '../../../../domain/physics/waves/lissajous.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { drawHaloText, plotFont } from '../../../../kit/plot/painters/texts.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatFixed } from '../../kit/format.ts'
import type { Face } from '../../kit/instrument.ts'
import { fillDisc, fillGlow, withStops } from '../../kit/painters/bodies.ts'
import { drawSegment, type Point } from '../../kit/painters/lines.ts'
import { drawPill } from '../../kit/painters/pill.ts'
import type { Run } from './run.ts'
import { FIELDS, type LissajousState } from './settings.ts'
import { formatHalves, formatPhase } from './texts.ts'

export const PALETTE = {
  prefix: 'ls',
  names: [
    'cuerpo',
    'pantalla',
    'pantalla-centro',
    'fosforo',
    'nucleo',
    'ch1',
    'ch2',
    'reticula',
    'tangencia',
  ],
} as const

type Scope = Face<(typeof PALETTE.names)[number]> & ReturnType<typeof layOut>

/** What the oscilloscope shows at the run's present moment. */
export function drawScope(
  face: Face<(typeof PALETTE.names)[number]>,
  settings: LissajousState,
  run: Run,
  isPaused: boolean,
): void {
  const { t } = run
  const scope = { ...face, ...layOut(face.vp.width, settings.comps) }
  const { ctx, palette, left, side, place } = scope
  const model = run.modelAt(t)
  const spot = place(run.spotAt(t))

  // From back to front: grid, whole curve, trail, touching points and spot, so the spot stays
  // visible over its own trail.
  inScreen(scope, [left, EDGE, side, side], () => {
    drawGraticule(scope)
    if (settings.completa) {
      // The curve is that of the present phase, so while the phase drifts it turns along with the
      // spot.
      trace(ctx, lissajousCurve(model).map(place))
      strokePath(ctx, withAlpha(palette.fosforo, 0.3), 1)
    }
    drawTrail(scope, run, settings.tau)
    // The touching points belong to one fixed phase, so they are marked only while it stands
    // still.
    if (settings.tang && !settings.deriva) drawTouches(scope, model)
    fillGlow(ctx, ...spot, 14, palette.fosforo)
    fillGlow(ctx, ...spot, 6, palette.nucleo)
    if (side > MOST_BARE) writeCorners(scope, model, `t=${formatFixed(t, 2)} s${isPaused ? '  ❚❚' : ''}`)
  })
  if (settings.comps) drawChannels(scope, settings, run, spot)
}

const EDGE = 6
/** So small a screen, beside the controls on a phone, has no room for texts. */
const MOST_BARE = 170

function layOut(width: number, hasChannels: boolean) {
  // With a width of 500 and the channels shown, the strip is 100, left is 114 and side is 380. The
  // screen, the gap of 8, the strip and both edges then add up to 500 in height as well, so the
  // layout fits a square canvas.
  const strip = Math.round(clamp(0.2 * width, 30, 120))
  const left = EDGE + (hasChannels ? strip + 8 : 0)
  const side = width - EDGE - left
  // Maps −4…4 divisions onto the side, with y upwards although the canvas counts it downwards: the
  // origin falls in the middle of the screen.
  const place = ([x, y]: Point): Point => [left + (side * (4 + x)) / 8, EDGE + (side * (4 - y)) / 8]
  return { strip, left, side, place }
}

function inScreen(
  { ctx, palette }: Scope,
  [x, y, width, height]: [number, number, number, number],
  draw: () => void,
) {
  const [cx, cy] = [x + width / 2, y + height / 2]
  ctx.save()
  ctx.beginPath()
  ctx.roundRect(x, y, width, height, 10)
  ctx.fillStyle = withStops(ctx.createRadialGradient(cx, cy, 0, cx, cy, 0.7 * Math.max(width, height)), [
    [0, palette['pantalla-centro']],
    [1, palette.pantalla],
  ])
  ctx.fill()
  // The border is stroked before clipping, which would cut off its outer half. Fill, border and
  // clip all use the one rounded path, so nothing may begin another between them.
  strokePath(ctx, withAlpha(palette.reticula, 0.4), 1)
  ctx.clip()
  draw()
  ctx.restore()
}

function drawGraticule({ ctx, palette, place, side }: Scope) {
  for (const isFine of [false, true]) {
    ctx.beginPath()
    for (let fifth = -20; fifth <= 20; fifth += isFine ? 1 : 5) {
      // The coarse pass draws a full line at each division. The fine one makes ticks each fifth of
      // a division along the axes, and the axes themselves at 0. A reach of 24 / side divisions is
      // 3 pixels each way at whatever size, as a division is side / 8.
      const [at, reach] = [fifth / 5, isFine && fifth ? 24 / side : 4]
      ctx.moveTo(...place([at, -reach]))
      ctx.lineTo(...place([at, reach]))
      ctx.moveTo(...place([-reach, at]))
      ctx.lineTo(...place([reach, at]))
    }
    strokePath(ctx, withAlpha(palette.reticula, isFine ? 0.32 : 0.16), 1)
  }
}

function drawTouches(scope: Scope, model: LissajousModel) {
  const { ctx, palette, place, side } = scope
  const { A, B } = model
  ctx.beginPath()
  // The rectangle 2A × 2B that encloses the figure. A division is side / 8 pixels, so 2A of them
  // make A · side / 4: 300 pixels for A = 3 on a side of 400.
  ctx.rect(...place([-A, B]), (A * side) / 4, (B * side) / 4)
  strokePath(ctx, withAlpha(palette.tangencia, 0.6), 1, [5, 4])
  const touches = findTangencies(model)
  // Without a count of touches, only the rectangle remains.
  if (!touches) return
  for (const { x, y, esquina } of touches.points) {
    // A corner, where an open curve turns back, is drawn hollow: the transparent fill leaves the
    // outline of the disc for the next stroke.
    fillDisc(ctx, place([x, y]), esquina ? 4 : 4.5, esquina ? 'transparent' : palette.tangencia)
    if (esquina) strokePath(ctx, palette.tangencia, 1.6)
  }
  if (side <= MOST_BARE) return
  const counts = `vert ${formatHalves(touches.nVertical)} : horiz ${formatHalves(touches.nHorizontal)}`
  const [x, y] = place([0, -4])
  // On a small screen the corners leave it no room in their line.
  write(scope, counts, [x, y - (side < 340 ? 18 : 6)], 'center', palette.tangencia)
}

function drawTrail(scope: Scope, { trail, realTime }: Run, tau: number) {
  const lasts = tau === FIELDS.tau.max
  // Opacity goes by pieces, about 28 of them, instead of by points: 700 points make pieces of 25.
  // A trail that lasts for ever has a single opacity and needs one piece. An empty trail gives 0,
  // which is harmless because the loop is then not entered.
  const chunk = lasts ? trail.length : Math.ceil(trail.length / 28)
  for (let first = 0; first < trail.length - 1; first += chunk) {
    // One point more than the chunk, so each piece ends where the next begins and no gaps show.
    const piece = trail.slice(first, first + chunk + 1)
    // The age of the newest point sets the glow of the piece. It falls below 0.01 after about 4.6
    // tau, the age at which the run also drops its points.
    const alpha = lasts ? 0.9 : Math.exp((piece.at(-1)!.lit - realTime) / tau)
    const points = piece.map(({ at }) => scope.place(at))
    if (alpha >= 0.01) strokeGlowing(scope, points, scope.palette.fosforo, 1.7, alpha)
  }
}

function writeCorners(scope: Scope, { A, B, a, b, delta }: LissajousModel, time: string) {
  const { left, side } = scope
  const [x0, x1, y0, y1] = [left + 8, left + side - 8, EDGE + 14, EDGE + side - 6]
  write(scope, `X A=${formatFixed(A, 1)} a=${formatDecimal(a, 3)}`, [x0, y0], 'left')
  write(scope, `Y B=${formatFixed(B, 1)} b=${formatDecimal(b, 3)}`, [x1, y0], 'right')
  write(scope, time, [x0, y1], 'left')
  write(scope, `δ=${formatPhase((delta * 180) / Math.PI)}°`, [x1, y1], 'right')
}

/** Each signal against time, the present next to the screen; two periods of the slower one. */
function drawChannels(scope: Scope, { a, b }: LissajousState, { t, spotAt }: Run, spot: Point) {
  const { ctx, palette, left, side, strip, place } = scope
  const [top, right] = [EDGE + side + 8, EDGE + strip]
  // Two periods of the slower signal hold 2 · max / min periods of the faster one, so this gives
  // the faster 60 samples a period: 1080 for 9:1. The bounds keep simple ratios smooth and extreme
  // ones affordable.
  const count = clamp(Math.ceil((120 * Math.max(a, b)) / Math.min(a, b)), 220, 3000)
  const past = Array.from({ length: count + 1 }, (_, i) => {
    // With omega equal to π the slower period lasts 2 / min(a, b) seconds, so the strip reaches
    // back 4 / min(a, b): 2 s for 3:2. The past is computed and not taken from the trail, so the
    // strips are full from the start and after a wipe.
    const instant = t - (4 * i) / (count * Math.min(a, b))
    return { at: place(spotAt(instant)), back: (strip * i) / count }
  })
  const [cx, cy] = place([0, 0])
  const faint = withAlpha(palette.reticula, 0.25)
  // CH1 keeps the horizontal pixel of the screen and lets time run downwards, so its newest point
  // lies straight below the spot.
  inScreen(scope, [left, top, side, strip], () => {
    drawSegment(ctx, [cx, top], [cx, top + strip], faint, 1)
    strokeGlowing(
      scope,
      past.map(({ at, back }) => [at[0], top + back]),
      palette.ch1,
      1.5,
    )
  })
  // CH2 keeps the height instead, and its past runs to the left.
  inScreen(scope, [EDGE, EDGE, strip, side], () => {
    drawSegment(ctx, [EDGE, cy], [right, cy], faint, 1)
    strokeGlowing(
      scope,
      past.map(({ at, back }) => [right - back, at[1]]),
      palette.ch2,
      1.5,
    )
  })
  // The guides join the spot to the present end of each signal, on the side of the strip nearest
  // the screen.
  for (const [end, color] of [
    [[spot[0], top], palette.ch1],
    [[right, spot[1]], palette.ch2],
  ] as const) {
    drawSegment(ctx, spot, end, withAlpha(color, 0.7), 1, [4, 4])
    fillDisc(ctx, end, 3.5, color)
  }
  const ratio = approximateRatio(a, b)
  const middle = EDGE + strip / 2
  inScreen(scope, [EDGE, top, strip, strip], () => {
    if (side > MOST_BARE) write(scope, 'ωx : ωy', [middle, top + 0.78 * strip], 'center')
    ctx.font = plotFont(scope.colors, Math.max(11, 0.24 * strip), 700, scope.colors.mono)
    Object.assign(ctx, { textAlign: 'center', fillStyle: palette.fosforo })
    // The width limit squeezes a long ratio into the box instead of letting it spill over.
    ctx.fillText(ratio ? `${ratio.p}:${ratio.q}` : '∞', middle, top + 0.5 * strip, strip - 8)
  })
  if (side <= MOST_BARE) return
  drawPill(scope, 'CH1 x(t) ↓t', [left + 4, top + strip - 21], { color: palette.ch1, size: 10 })
  ctx.save()
  // A quarter turn anticlockwise about the lower left corner of the screen area: the pill's (4, 3)
  // lands 3 pixels in from the left and 4 above the bottom, and its text reads upwards.
  ctx.transform(0, -1, 1, 0, EDGE, EDGE + side)
  drawPill(scope, 'CH2 y(t) ←t', [4, 3], { color: palette.ch2, size: 10 })
  ctx.restore()
}

function strokeGlowing(
  { ctx, palette }: Scope,
  points: readonly Point[],
  color: string,
  width: number,
  alpha = 1,
) {
  ctx.save()
  // Overlapping strokes add their light, from a wide faint one to a narrow bright one; a width of
  // 1.7 gives 7.65, 3.74 and 1.7. All three reuse the path traced just before.
  ctx.globalCompositeOperation = 'lighter'
  trace(ctx, points)
  strokePath(ctx, withAlpha(color, 0.07 * alpha), 4.5 * width)
  strokePath(ctx, withAlpha(color, 0.22 * alpha), 2.2 * width)
  strokePath(ctx, mixColors(color, palette.nucleo, 0.45, 0.9 * alpha), width)
  ctx.restore()
}

function trace(ctx: CanvasRenderingContext2D, points: readonly Point[]) {
  ctx.beginPath()
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (const [x, y] of points) ctx.lineTo(x, y)
}

function write(
  { ctx, colors, palette, side }: Scope,
  text: string,
  at: Point,
  align: CanvasTextAlign,
  color = palette.fosforo,
) {
  ctx.font = plotFont(colors, side < 280 ? 10 : 11, 500, colors.mono)
  ctx.textAlign = align
  ctx.fillStyle = color
  ctx.lineWidth = 3
  drawHaloText(ctx, text, ...at, palette.pantalla, align === 'center' ? side : side / 2 - 10)
}
