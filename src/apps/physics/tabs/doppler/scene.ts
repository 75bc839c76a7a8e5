/*
 * Paints one instant of the pass onto a canvas, taking positions in metres from the scene and the
 * moment and turning them into pixels through the sheet's viewport. Later shapes cover earlier
 * ones: fronts, cone, spacings, observers, the source's arrow, the source. Painters that need text
 * return captions instead of writing them, and drawScene paints these last, so that no shape hides
 * a label.
 */
import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatFixed, formatMeasure } from '../../kit/format.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawBob, fillDisc, fillGlow, withStops } from '../../kit/painters/bodies.ts'
import { type Caption, drawCaptions } from '../../kit/painters/captions.ts'
import { drawDimension } from '../../kit/painters/dimension.ts'
import { drawSegment, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { type DopplerScene, type Moment, SCENE_RADIUS } from './pass.ts'
import type { DopplerState } from './settings.ts'
import { degrees, formatHeard } from './texts.ts'

export function drawScene(
  sheet: Sheet,
  scene: DopplerScene,
  moment: Moment,
  { lam, tinte, cono }: DopplerState,
  isStill: boolean,
): void {
  const { vp, colors } = sheet
  const { paso } = moment.fronts
  drawFronts(sheet, scene, moment, tinte)
  // Here `lam` and `cono` are the on/off switches of the settings; `scene.lam` is a wavelength and
  // `analysis.cono` an angle.
  const coneCaptions = cono ? drawCone(sheet, scene, moment) : []
  const spacingCaptions = lam ? drawSpacings(sheet, scene, moment) : []
  // Building this list also draws the observers and the source's arrow, so it has to come before
  // drawSource for the source to cover the arrow's tail.
  const captions = [
    ...moment.observers.flatMap((observer) => drawObserver(sheet, scene, observer, moment.x)),
    ...drawVelocity(sheet, scene, [moment.x, 0], scene.base.us, 'vₛ', colors.series[4]!, 3),
    ...coneCaptions,
    ...spacingCaptions,
  ]
  if (paso > 1)
    captions.push({
      text: `se dibuja 1 de cada ${paso} frentes`,
      at: [8, vp.height - 8],
      color: colors.muted,
    })
  drawSource(sheet, moment.x, moment.t / scene.T, isStill)
  drawCaptions(sheet, captions)
}

function drawFronts(
  { ctx, vp, colors }: Sheet,
  { lam, s, M }: DopplerScene,
  { fronts }: Moment,
  tinted: boolean,
) {
  // The pitch changes as the cosine of the direction: evenly from one side of a front to the other.
  const neutral = mixColors(colors.accent, colors.muted, 0.35)
  // The tint grows with speed: M = 0.1 gives 0.45 + 0.3 = 0.75, and from about M = 0.18 it stays
  // at 1.
  const strength = Math.min(1, 0.45 + 3 * M)
  const byPitch = [
    [0, mixColors(neutral, colors.series[1]!, strength)],
    [0.5, neutral],
    [1, mixColors(neutral, colors.series[0]!, strength)],
  ] as const
  for (const { x, r } of fronts.lista) {
    // A front's radius stands for its age. The cap at 1 matters because fronts are listed beyond
    // this radius, and a negative base raised to 1.4 would give NaN.
    const age = Math.min(1, r / (1.15 * SCENE_RADIUS * lam))
    const opacity = 0.07 + 0.88 * (1 - age) ** 1.4
    ctx.save()
    ctx.translate(...toScreen(vp, [x, 0]))
    fillDisc(ctx, [0, 0], 1.8, withAlpha(colors.muted, 0.5 * (1 - age)))
    ctx.beginPath()
    ctx.ellipse(0, 0, r * vp.sx, r * vp.sy, 0, 0, 2 * Math.PI)
    // The gradient runs from the rear of the front to its leading side, with `s` turning it round
    // for a source that moves left.
    ctx.strokeStyle =
      tinted && M > 0
        ? withStops(ctx.createLinearGradient(-s * r * vp.sx, 0, s * r * vp.sx, 0), byPitch)
        : colors.accent
    // A wide faint stroke under a narrow one gives each front a soft halo.
    Object.assign(ctx, { globalAlpha: 0.22 * opacity, lineWidth: 7 - 3 * age }).stroke()
    Object.assign(ctx, { globalAlpha: opacity, lineWidth: 2.4 - 1.2 * age }).stroke()
    ctx.restore()
  }
}

function drawCone(
  { ctx, vp, colors }: Sheet,
  { analysis: { cono }, s }: DopplerScene,
  moment: Moment,
): Caption[] {
  if (cono === null) return []
  const [x, y] = toScreen(vp, [moment.x, 0])
  const color = colors.bad
  // At M = 1 the half-angle is 90° and its cosine is zero but for rounding, so the cone flattens
  // into a vertical wall.
  const isWall = Math.cos(cono) < 1e-6
  // The distance from the canvas corner to the tip plus the canvas diagonal makes the edges run
  // out of view wherever the source is.
  const length = Math.hypot(x, y) + Math.hypot(vp.width, vp.height)
  // Each component takes the scale of its own axis, so the edges stay tangent to fronts drawn as
  // ellipses.
  const [back, out] = [-s * Math.cos(cono) * vp.sx, Math.sin(cono) * vp.sy]
  const scale = length / Math.hypot(back, out)
  const edge = (side: number): Point => [x + back * scale, y + side * out * scale]

  ctx.fillStyle = withStops(ctx.createLinearGradient(x, 0, x - s * (isWall ? 40 : vp.width), 0), [
    [0, withAlpha(color, 0.2)],
    [1, withAlpha(color, 0)],
  ])
  ctx.beginPath()
  for (const corner of [edge(-1), [x, y] as Point, edge(1)]) ctx.lineTo(...corner)
  // Two more corners, shifted backwards, close the shaded area behind the source. Without them the
  // wall would enclose no area; taking side 1 first keeps the outline from crossing itself.
  for (const side of [1, -1]) ctx.lineTo(edge(side)[0] - s * length, edge(side)[1])
  ctx.fill()
  for (const side of [-1, 1]) {
    drawSegment(ctx, [x, y], edge(side), withAlpha(color, 0.18), 8)
    drawSegment(ctx, [x, y], edge(side), color, 3)
  }
  if (isWall) return [{ text: 'barrera del sonido', at: [x + 8, 18], color }]

  ctx.beginPath()
  // Sweeps from the axis behind the source to the upper edge. The direction flips with `s`, or the
  // arc would go the long way round.
  ctx.arc(x, y, 36, s > 0 ? Math.PI : 0, Math.atan2(-out, back), s < 0)
  strokePath(ctx, color, 1.6)
  const text = `θ = ${formatFixed(degrees(cono), 1)}°`
  return [{ text, at: [x - 42 * s, y - 8], color, align: s > 0 ? 'right' : 'left' }]
}

function drawSpacings(
  { ctx, vp, colors }: Sheet,
  { s }: DopplerScene,
  { fronts, spacing }: Moment,
): Caption[] {
  const { lista } = fronts
  if (lista.length < 2) return []
  // Picks two neighbouring fronts, up to three places before the last pair: ten fronts give 6,
  // hence entries 5 and 6; two fronts give 1, hence 0 and 1.
  const newer = lista.length - 1 - Math.min(3, lista.length - 2)
  const y = vp.toScreenY(0) + 22
  // The index doubles as the side: 0 is ahead and 1 behind, which chooses both the colour and the
  // end of the diameter to measure from. A null length, or a dimension that was not drawn, leaves
  // no caption.
  return [spacing.delante, spacing.detras].flatMap((length, behind): Caption[] => {
    const color = colors.series[behind]!
    const [from, to] = lista
      .slice(newer - 1, newer + 1)
      .map(({ x, r }) => vp.toScreenX(x + (behind ? -s : s) * r)) as [number, number]
    if (length === null || !drawDimension(ctx, [from, y], [to, y], color)) return []
    for (const x of [from, to]) drawSegment(ctx, [x, y - 22], [x, y + 4], color, 1, [3, 3])
    return [
      { text: `λ = ${formatMeasure(length, 'm', 3)}`, at: [(from + to) / 2, y + 16], color, align: 'center' },
    ]
  })
}

function drawObserver(
  sheet: Sheet,
  scene: DopplerScene,
  { name, series, at, speed, heard }: Moment['observers'][number],
  sourceX: number,
): Caption[] {
  const { ctx, vp, colors } = sheet
  const color = colors.series[series]!
  const arrow = drawVelocity(sheet, scene, at, speed, 'vₒ', color, 2.2)
  const [x, y] = toScreen(vp, at)
  labelRoom(ctx)?.mark([x, y - 15], 5)
  labelRoom(ctx)?.mark([x, y - 2], 7)
  ctx.save()
  ctx.translate(x, y)
  // Mirrors the figure when the source is to its left, so that the hearing arcs face the source.
  ctx.scale(sourceX < at[0] ? -1 : 1, 1)
  ctx.lineCap = 'round'
  // The wider stroke in the background colour goes first and separates the figure from the fronts
  // behind it.
  for (const [stroke, width] of [[colors.bg, 6] as const, [color, 2.6] as const]) {
    Object.assign(ctx, { strokeStyle: stroke, lineWidth: width }).stroke(new Path2D(FIGURE))
  }
  fillDisc(ctx, [0, -15], 5, color)
  strokePath(ctx, colors.bg, 1.2)
  for (const r of heard.length ? [9, 13] : []) {
    ctx.beginPath()
    ctx.arc(0, -15, r, -0.55, 0.55)
    strokePath(ctx, color, 1.5)
  }
  ctx.restore()
  const text = `${name === 'L' ? 'lateral' : name}: ${formatHeard(heard) || '—'}`
  return [{ text, at: [x, y - 30], color, align: 'center' }, ...arrow]
}

const FIGURE = 'M0-10V2L-5 11M0 2L5 11M-6-1L0-7L7-3'

/** The speed of the wave would be 2.4 wavelengths long. */
function drawVelocity(
  { ctx, vp, colors }: Sheet,
  { lam, base }: DopplerScene,
  from: Point,
  speed: number,
  text: string,
  color: string,
  width: number,
): Caption[] {
  if (speed === 0) return []
  // Signed, so a negative speed points left: 30 m/s in a wave of 343 m/s gives 0.21 wavelengths.
  const length = (2.4 * lam * speed) / base.v
  drawVectorArrow(ctx, vp, from, [length, 0], color, colors, { width })
  const [x, y] = toScreen(vp, from)
  // The label stays at least 22 px from the start, however short the arrow is.
  const tip = x + Math.sign(speed) * (Math.max(12, Math.abs(length) * vp.sx) + 10)
  return [{ text, at: [tip, y - 6], color, align: 'center' }]
}

function drawSource({ ctx, vp, colors }: Sheet, at: number, periods: number, isStill: boolean) {
  const [x, y] = toScreen(vp, [at, 0])
  // Flares up at the start of each period and fades with the square: halfway through, 0.25 is
  // left. When still, it holds a middle value.
  const flare = isStill ? 0.5 : (1 - (periods % 1)) ** 2
  fillGlow(ctx, x, y, 11 * (2.3 + 0.9 * flare), withAlpha(colors.series[4]!, 0.25 + 0.4 * flare))
  drawBob(ctx, vp, [at, 0], 11, colors.series[4]!)
  // The small light changes colour every period, so its full cycle lasts two.
  fillDisc(ctx, [x, y - 12], 3.2, colors.series[isStill || periods % 2 < 1 ? 1 : 0]!)
}
