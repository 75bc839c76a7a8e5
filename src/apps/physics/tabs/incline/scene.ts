import type { InclineSolution, InclineState } from '../../../../domain/physics/mechanics/incline.ts'
import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { drawOutlinedText } from '../../../../kit/plot/painters/plane.ts'
import { plotFont } from '../../../../kit/plot/painters/texts.ts'
import { digitsApart, formatMeasure } from '../../kit/format.ts'
import { drawBlock } from '../../kit/painters/bodies.ts'
import { drawName } from '../../kit/painters/captions.ts'
import { drawSegment, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { isDarkTheme, toneColor } from '../../kit/tones.ts'
import { drawGroundAndTable, drawInclineWedge, drawPulley, drawRope } from './apparatus.ts'
import { drawFreeBodyDiagram } from './forces.ts'
import { type InclineLayout, layoutIncline, move } from './layout.ts'
import { drawAngleSector, drawStatusPill, drawTiltHandle, unit } from './marks.ts'
import { DEGREE, type Settings } from './settings.ts'
import { describeInclineStatus, STATUSES } from './status.ts'

export function drawInclineScene(
  sheet: Sheet,
  settings: Settings,
  solution: InclineSolution,
  { t, ghosts, handle }: { t: number; ghosts: boolean; handle: boolean },
): void {
  const { vp, colors, labels } = sheet
  const layout = layoutIncline(settings)
  const { th, mesa, Lw } = layout
  const state = solution.estado(t)
  const [A, B, C] = [toScreen(vp, layout.A), toScreen(vp, [0, mesa]), toScreen(vp, layout.C)]

  // In a small drawing the handle takes its place; the text below says it too.
  const isRoomy = Math.min(vp.width, vp.height) > 200
  if (isRoomy || !handle) drawStatus(sheet, solution, state, isRoomy)
  drawGroundAndTable(sheet, vp.toScreenY(0), mesa > 0 && [A[0] - 0.06 * Lw * vp.sx, B[0], B[1]])
  drawInclineWedge(sheet, [A, B, C], settings)
  if (labels && settings.th > 12 && !settings.dcl) drawTrackLength(sheet, layout, state.s)
  const radius = Math.min(52, Math.max(34, 0.18 * Lw * vp.sx))
  drawAngleSector(sheet, A, radius, -th, 0, colors.accent)
  drawHangingBlock(sheet, layout, state.s, settings.m2)
  if (ghosts && Math.abs(state.v) > 0.05) {
    for (const [ago, opacity] of GHOSTS) drawSlidingBlock(sheet, layout, solution.estado(t - ago).s, opacity)
  }
  drawSlidingBlock(sheet, layout, state.s, 1, labels ? formatMeasure(settings.m, 'kg', 3) : undefined)
  if (settings.ejes) drawTiltedAxes(sheet, layout, state.s)
  if (handle) drawTiltHandle(sheet, A, C)
  if (settings.dcl) drawFreeBodyDiagram(sheet, layout, solution, state, settings.comps)
  const angle = formatMeasure(settings.th, '°')
  drawName(sheet, {
    text: `θ = ${angle}`,
    short: angle,
    // In a small wedge the arrows leave it no room.
    at: [move(A, unit(-0.22), radius + 6), move(A, [0, 1], 13)],
    side: [1, 0],
    gap: 0,
    color: colors.accent,
    minor: true,
  })
}

/** Seconds ago, and opacity. */
const GHOSTS = [
  [0.24, 0.17],
  [0.16, 0.24],
  [0.08, 0.31],
] as const

function drawSlidingBlock(
  { ctx, vp, colors }: Sheet,
  layout: InclineLayout,
  s: number,
  opacity: number,
  texto?: string,
) {
  const [width, height] = [layout.bw * vp.sx, layout.hb * vp.sx]
  const centre = toScreen(vp, layout.centro(s))
  if (opacity === 1) labelRoom(ctx)?.mark(centre, 0.6 * height)
  ctx.save()
  ctx.globalAlpha = opacity
  ctx.translate(...centre)
  ctx.rotate(-layout.th)
  drawBlock(ctx, 0, 0, width, height, {
    color: colors.accent,
    oscuro: isDarkTheme(colors),
    texto,
    fuente: plotFont(colors, Math.min(13, Math.max(9, 0.34 * height)), 700),
    sombraSuelo: opacity === 1 ? height / 2 : undefined,
  })
  ctx.restore()
}

/** With its pulley and rope. Its mass is written beside it when it has no room. */
function drawHangingBlock(
  sheet: Sheet,
  { polea, C, d, bw, th, centro }: InclineLayout,
  s: number,
  m2: number,
): void {
  if (!polea) return
  const { ctx, vp, colors, labels } = sheet
  const [wheel, r] = [toScreen(vp, polea.O), polea.rp * vp.sx]
  const [x, top] = toScreen(vp, [polea.xr, polea.arriba(s)])
  const [width, height] = [polea.w2 * vp.sx, polea.h2 * vp.sy]
  drawPulley(sheet, wheel, r, toScreen(vp, C))
  drawRope(sheet, toScreen(vp, move(centro(s), d, bw / 2)), wheel, r, th, [x, top])
  const text = `m₂ = ${formatMeasure(m2, 'kg', 3)}`
  const hasRoom = width > 76 * colors.textScale
  drawBlock(ctx, x, top + height / 2, width, height, {
    color: colors.series[1]!,
    oscuro: isDarkTheme(colors),
    texto: labels && hasRoom ? text : undefined,
    fuente: plotFont(colors, 12, 700),
  })
  const middle = [x, top + height / 2] as const
  if (!hasRoom)
    drawName(sheet, { text, at: middle, side: [1, 0], gap: width / 2 + 4, color: colors.series[1] })
}

/** A dimension line inside the wedge, with its text away from the block. */
function drawTrackLength({ ctx, vp, colors }: Sheet, { th, L, sup }: InclineLayout, s: number) {
  const inward = unit(Math.PI / 2 - th)
  const under = (place: number, depth: number) => move(toScreen(vp, sup(place)), inward, depth)
  drawSegment(ctx, under(0, 16), under(L, 16), colors.ink, 1)
  for (const end of [0, L]) drawSegment(ctx, under(end, 11), under(end, 21), colors.ink, 1)
  ctx.save()
  ctx.translate(...under((s > L / 2 ? 0.44 : 0.74) * L, 29))
  ctx.rotate(-th)
  ctx.textAlign = 'center'
  const font = plotFont(colors, 11, 700)
  drawOutlinedText(ctx, `recorrido L = ${formatMeasure(L, 'm', 3)}`, 0, 0, colors, colors.ink, font)
  ctx.restore()
}

function drawTiltedAxes(sheet: Sheet, { th, bw, hb, centro }: InclineLayout, s: number) {
  const { ctx, vp, colors } = sheet
  const centre = toScreen(vp, centro(s))
  const axes = [
    { text: 'x′', direction: unit(-th), reach: (bw * vp.sx) / 2 + 70 },
    { text: 'y′', direction: unit(-th - Math.PI / 2), reach: (hb * vp.sx) / 2 + 60 },
  ]
  for (const { text, direction, reach } of axes) {
    drawSegment(
      ctx,
      move(centre, direction, -reach),
      move(centre, direction, reach),
      colors.muted,
      1.2,
      [5, 4],
    )
    drawName(sheet, {
      text,
      at: move(centre, direction, reach),
      side: direction,
      gap: 4,
      color: colors.muted,
    })
  }
}

function drawStatus(sheet: Sheet, solution: InclineSolution, state: InclineState, isRoomy: boolean) {
  const { q, thc } = solution.datos
  const { clave } = describeInclineStatus(state, solution)
  const { name, tone } = STATUSES[clave]
  const angleDecides = q.F === 0 && q.m2 === 0 && (clave === 'reposo' || (clave === 'baja' && q.v0 >= 0))
  const digits = clave === 'reposo' ? 4 : digitsApart(q.th / DEGREE, thc / DEGREE)
  const [angle, critical] = [q.th, thc].map((radians) => formatMeasure(radians / DEGREE, '°', digits))
  const reason = ` · θ = ${angle} ${clave === 'reposo' ? '≤' : '>'} θc = ${critical}`
  // The arrows of a small drawing would run through the reason, which the text below gives too.
  drawStatusPill(sheet, angleDecides && isRoomy ? name + reason : name, toneColor(sheet.colors, tone))
}
