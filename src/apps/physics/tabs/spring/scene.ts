import { clamp } from '../../../../engines/numeric/clamp.ts'
import { plotFont } from '../../../../kit/plot/painters/texts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawBlock, withStops } from '../../kit/painters/bodies.ts'
import { drawCoilSpring } from '../../kit/painters/coil.ts'
import { drawLabel, drawSegment, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { drawWall } from '../../kit/painters/supports.ts'
import { isDarkTheme, type Tone, toneColor } from '../../kit/tones.ts'
import { drawRuler } from './ruler.ts'
import type { Run } from './run.ts'

export function sceneBounds(run: Run): [number, number, number, number] {
  const { L, wb, hb, wall, centre } = sizes(run)
  return run.hanging
    ? [-wb / 2 - 1.8 * L, wb / 2 + 3.9 * L, centre - hb / 2 - 2.4 * L, 0.35 * L]
    : [wall - 0.45 * L, wb / 2 + 1.9 * L, -0.95 * L, hb + 2 * L]
}

export function drawScene(sheet: Sheet, run: Run, withVectors: boolean): void {
  const arrows = run.hanging ? drawHanging(sheet, run) : drawOnTable(sheet, run)
  if (!withVectors) return
  const { ctx, vp, colors, labels } = sheet
  for (const [label, tone, origin, vector] of arrows) {
    const options = { width: 2.6, label: labels && label }
    drawVectorArrow(ctx, vp, origin, vector, toneColor(colors, tone), colors, options)
  }
}

type Arrow = [label: string, tone: Tone, origin: Point, vector: Point]

function sizes({ L, stretch }: Run) {
  const [wb, hb] = [0.8 * L, 0.62 * L]
  // A soft spring stretches by metres, beside which the block would be a speck: it is drawn shorter, with a break.
  const drawnStretch = Math.min(stretch, 4 * L)
  return { L, wb, hb, drawnStretch, wall: -(2.6 * L + wb / 2), centre: -(drawnStretch + 2.6 * L + hb / 2) }
}

/** The length of an arrow whose quantity is at most `peak`. */
const lengthOf = (value: number, peak: number, L: number) => (peak > 0 ? (1.1 * L * value) / peak : 0)

function drawOnTable(sheet: Sheet, run: Run): Arrow[] {
  const { ctx, vp, colors } = sheet
  const { L, wb, hb, wall } = sizes(run)
  const { k, F0, b, A0, forzado } = run.model.datos
  const { x, v, a, Fext } = run.state
  const oscuro = isDarkTheme(colors)

  const [left, floor] = toScreen(vp, [wall, 0])
  const right = vp.toScreenX(wb / 2 + 1.7 * L)
  ctx.fillStyle = colors.bg
  ctx.fillRect(left, floor, right - left, TABLE_PX)
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, floor, 0, floor + TABLE_PX), [
    [0, withAlpha(colors.ink, oscuro ? 0.2 : 0.1)],
    [1, withAlpha(colors.ink, oscuro ? 0.08 : 0.03)],
  ])
  ctx.fillRect(left, floor, right - left, TABLE_PX)
  drawSegment(ctx, [left, floor], [right, floor], colors.ink, 2.5)
  drawWall(ctx, left, vp.toScreenY(hb + 0.9 * L), left, floor + TABLE_PX, {
    tinta: colors.ink,
    lado: -1,
    oscuro,
  })

  drawGuide(sheet, [0, 0], [0, hb + 2.3 * L], colors.muted, 'equilibrio')
  if (b === 0 && !forzado && A0 > 0) {
    drawGuide(sheet, [A0, 0], [A0, 1.15 * hb], colors.accent, '+A')
    drawGuide(sheet, [-A0, 0], [-A0, 1.15 * hb], colors.accent, '−A')
  }
  drawSpringAndBlock(sheet, run, [wall, hb / 2], [x - wb / 2, hb / 2], [x, hb / 2])
  drawRuler(sheet, run, [vp.toScreenX(0), floor + 7])

  const peakForce = Math.max(k * run.peak.x, F0)
  const arrows: [string, Tone, number, number][] = [
    ['Fₑ = −kx', 'bad', -k * x, peakForce],
    ['v', 'plot-3', v, run.peak.v],
    ['a', 'plot-4', a, run.peak.a],
    ['F(t)', 'plot-6', Fext, peakForce],
  ]
  return arrows.map(([label, tone, value, peak], row) => [
    label,
    tone,
    [x, hb + (0.5 + 0.33 * row) * L],
    [lengthOf(value, peak, L), 0],
  ])
}

function drawHanging(sheet: Sheet, run: Run): Arrow[] {
  const { ctx, vp, colors, labels } = sheet
  const { L, wb, hb, centre, drawnStretch } = sizes(run)
  const { k, F0 } = run.model.datos
  const { x, v, a, Fext } = run.state
  const [left, right] = [-wb / 2 - 1.2 * L, wb / 2 + 3.3 * L]
  const [y, top] = [centre - x, centre + hb / 2]

  const ceiling = { tinta: colors.ink, oscuro: isDarkTheme(colors) }
  drawWall(ctx, ...toScreen(vp, [left, 0]), ...toScreen(vp, [right, 0]), ceiling)
  const levels = [
    [vp.width < 200 ? 'x = 0' : 'equilibrio (x = 0)', centre, colors.muted, [6, 5]],
    ['sin estirar', top + drawnStretch, colors.warn, [2, 4]],
  ] as const
  for (const [name, level, color, dash] of levels) {
    const [px, py] = toScreen(vp, [wb / 2 + 1.5 * L, level])
    drawSegment(ctx, [vp.toScreenX(-wb / 2 - 0.3 * L), py], [vp.toScreenX(right), py], color, 1.2, [...dash])
    const end = Math.min(px + 120, vp.width - 3)
    if (labels) drawLabel(ctx, name, [end, py - 5], colors, { color, size: 11, align: 'right' })
  }
  // Far enough from the arrow of Fₑ for its name. On a phone that stands to the arrow's right.
  const aside = vp.width < 200 ? 0.15 : 0.35
  drawStretch(
    sheet,
    toScreen(vp, [-wb / 2 - aside * L, top]),
    drawnStretch * vp.sy,
    drawnStretch < run.stretch,
  )
  drawSpringAndBlock(sheet, run, [0, 0], [0, y + hb / 2], [0, y])
  const [besideBlock, zero] = toScreen(vp, [-wb / 2 - 0.15 * L, centre])
  drawRuler(sheet, run, [besideBlock - 24, zero])

  const peakForce = Math.max(k * (run.stretch + run.peak.x), F0)
  const down = (value: number, peak: number): Point => [0, -lengthOf(value, peak, L)]
  return [
    ['Fₑ', 'bad', [-0.45 * wb, y + hb / 2], down(-k * (run.stretch + x), peakForce)],
    ['mg', 'ink', [0, y - hb / 2], down(run.weight, peakForce)],
    ['v', 'plot-3', [wb / 2 + 0.4 * L, y], down(v, run.peak.v)],
    ['a', 'plot-4', [wb / 2 + 0.8 * L, y], down(a, run.peak.a)],
    ['F(t)', 'plot-6', [wb / 2 + 1.2 * L, y], down(Fext, peakForce)],
  ]
}

/** The bracket of Δ, upwards from a place of the canvas; two slashes say that it is not to scale. */
function drawStretch({ ctx, colors, labels }: Sheet, [x, bottom]: Point, height: number, isBroken: boolean) {
  const middle = bottom - height / 2
  const line = (from: Point, to: Point) => drawSegment(ctx, from, to, colors.warn, 1.5)
  for (const [end, side] of [
    [bottom, 1],
    [bottom - height, -1],
  ] as const) {
    const inner = middle + (isBroken ? 3 * side : 0)
    line([x + 4, end], [x, end])
    line([x, end], [x, inner])
    if (isBroken) line([x - 5, inner + 2], [x + 5, inner - 2])
  }
  if (labels && height > 14) {
    drawLabel(ctx, 'Δ', [x - 7, middle + 4], colors, { color: colors.warn, weight: 700, align: 'right' })
  }
}

function drawSpringAndBlock({ ctx, vp, colors }: Sheet, run: Run, anchor: Point, hook: Point, centre: Point) {
  const { wb, hb } = sizes(run)
  const oscuro = isDarkTheme(colors)
  const radio = clamp(0.3 * hb * vp.sy, 4, 20)
  const coil = { espiras: 14, radio, grosor: clamp(0.22 * radio, 1.4, 3.4), oscuro }
  drawCoilSpring(ctx, ...toScreen(vp, anchor), ...toScreen(vp, hook), coil)
  drawBlock(ctx, ...toScreen(vp, centre), wb * vp.sx, hb * vp.sy, {
    color: colors.accent,
    oscuro,
    texto: formatMeasure(run.model.datos.m, 'kg', 3),
    fuente: plotFont(colors, clamp(0.22 * hb * vp.sy, 9, 13), 700),
    sombraSuelo: run.hanging ? undefined : vp.toScreenY(0),
  })
}

/** An upright dashed line with its name on top. */
function drawGuide({ ctx, vp, colors, labels }: Sheet, foot: Point, top: Point, color: string, name: string) {
  const [x, y] = toScreen(vp, top)
  drawSegment(ctx, toScreen(vp, foot), [x, y], color, 1.2, [6, 5])
  if (labels) drawLabel(ctx, name, [x, y - 4], colors, { color, size: 11, align: 'center' })
}

const TABLE_PX = 34
