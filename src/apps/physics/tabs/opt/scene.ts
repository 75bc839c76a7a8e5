/*
 * Turns a traced bench into a picture. sceneBounds gives the world rectangle that has to fit, and
 * drawScene paints the axis, the element, the rays, the arrows and lastly the marked points, so
 * that later shapes cover earlier ones. Both ask landmarks where the focal points lie, and drawRay
 * uses the same list to aim its dotted guides. In world coordinates the element stands at x = 0
 * and the optical axis is y = 0.
 */
import type { TracedRay } from '../../../../domain/physics/waves/optics.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { fillDisc } from '../../kit/painters/bodies.ts'
import { drawName } from '../../kit/painters/captions.ts'
import { drawSegment, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { type Tone, toneColor } from '../../kit/tones.ts'
import { drawPlaneMirror, drawRayArrow, drawSphericalMirror, drawThinLens } from './elements.ts'
import type { Bench } from './settings.ts'

export const RAY_TONES: Record<number, Tone> = { 1: 'plot-2', 2: 'plot-3', 3: 'plot-4', 4: 'plot-5' }

/** An image that runs off towards infinity is let go. */
export function sceneBounds(bench: Bench) {
  // With f = 10 and p = 11 the image falls at 110, past 6·11 = 66, and is left out; with p = 14 it
  // falls at 35 and stays in.
  const { tip, image, aperture, f, p } = bench
  const isNear = image && Math.abs(image[0]) <= 6 * Math.max(p, Math.abs(f))
  const points: Point[] = [tip, [0, aperture / 2], [0, -aperture / 2], ...(isNear ? [image] : [])]
  const xs = [...points.map(([x]) => x), ...landmarks(bench).map(([, x]) => x)]
  const ys = points.map(([, y]) => y)
  return [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)] as const
}

export function drawScene(sheet: Sheet, bench: Bench, extensions: boolean, width: number): void {
  const { ctx, vp, colors } = sheet
  const { isLens, f, aperture, tip, image, gauss } = bench
  const axis = vp.toScreenY(0)
  drawSegment(ctx, [0, axis], [vp.width, axis], colors.axis, 1.2)
  if (isLens) drawThinLens(sheet, aperture / 2, f > 0)
  else if (Number.isFinite(f)) drawSphericalMirror(sheet, f, aperture / 2)
  else drawPlaneMirror(sheet, aperture / 2)
  for (const ray of bench.rays) drawRay(sheet, bench, ray, extensions, width)

  // The arrow starts on the axis at the figure's own x, and the name takes the side that depends
  // on the sign of y, so an inverted image is captioned at its own tip.
  function drawFigure(text: string, [x, y]: Point, color: string) {
    drawVectorArrow(ctx, vp, [x, 0], [0, y], color, colors)
    drawName(sheet, { text, at: toScreen(vp, [x, y]), side: [0, -Math.sign(y)], gap: 10, color })
  }
  drawFigure('objeto', tip, colors.ink)
  // strokePath is given no shape: it outlines the disc that fillDisc has just left on the context,
  // so nothing may be drawn between the two.
  fillDisc(ctx, toScreen(vp, tip), 9, withAlpha(colors.accent, 0.15))
  strokePath(ctx, colors.accent, 1.4)
  if (image) {
    const [name, color] = gauss.q > 0 ? ['imagen real', colors.accent] : ['imagen virtual', colors.muted]
    drawFigure(name, image, color)
    // On a phone, the table is out of sight.
    const distance = `dᵢ = ${formatMeasure(gauss.q, 'cm')}`
    drawName(sheet, {
      text: distance,
      at: toScreen(vp, image),
      side: [0, Math.sign(image[1])],
      gap: 22,
      color,
    })
  } else
    drawName(sheet, {
      text: 'imagen en el infinito',
      at: [vp.width / 2, 14],
      side: [0, 0],
      color: colors.warn,
    })
  for (const [text, x] of landmarks(bench)) {
    const at = [vp.toScreenX(x), axis] as const
    fillDisc(ctx, at, 3.5, colors.ink)
    drawName(sheet, { text, at, side: [0, 1], gap: 6 })
  }
}

/**
 * The order matters: drawRay looks up entry n − 3, so F must come first for ray 3 and C second for
 * ray 4. A plane mirror has no entries, which is fine because it offers just rays 1 and 2.
 */
function landmarks({ isLens, f }: Bench): [name: string, x: number][] {
  if (!Number.isFinite(f)) return []
  return isLens
    ? [
        ['F', -f],
        ['F′', f],
      ]
    : [
        ['F', f],
        ['C', 2 * f],
      ]
}

function drawRay(
  { ctx, vp, colors }: Sheet,
  bench: Bench,
  { n, from, hit, dir }: TracedRay,
  extensions: boolean,
  width: number,
) {
  if (!hit || !dir) return
  const color = toneColor(colors, RAY_TONES[n]!)
  // Steps along the outgoing ray from the point where it meets the element; a negative length goes
  // backwards, as the virtual extension needs.
  const beyond = (length: number) => toScreen(vp, [hit[0] + length * dir[0], hit[1] + length * dir[1]])
  // The distance from the view's centre to the hit plus the whole width and height in world units
  // is enough to leave the view in whatever direction the ray goes.
  const outOfView = Math.hypot(vp.cx - hit[0], vp.cy - hit[1]) + vp.width / vp.sx + vp.height / vp.sy
  const [start, bend] = [toScreen(vp, from), toScreen(vp, hit)]
  for (const [a, b] of [[start, bend] as const, [bend, beyond(outOfView)] as const]) {
    drawSegment(ctx, a, b, color, width)
    drawRayArrow(ctx, a, b, color)
  }
  if (!extensions) return

  const { image, gauss } = bench
  if (image && gauss.q < 0) {
    // Runs 15 % past the virtual image, so the dashed lines visibly cross there: an image 20 cm
    // from the hit gets a line of 23 cm.
    const back = 1.15 * Math.hypot(image[0] - hit[0], image[1] - hit[1])
    drawSegment(ctx, bend, beyond(-back), withAlpha(color, 0.85), 0.75 * width, [6, 5])
  }
  // Rays 3 and 4 lie on a line through F or C, whether or not the light gets there.
  const aim = n >= 3 ? landmarks(bench)[n - 3]![1] : null
  if (aim !== null) drawSegment(ctx, bend, toScreen(vp, [aim, 0]), withAlpha(color, 0.6), 1, [2, 4])
}
