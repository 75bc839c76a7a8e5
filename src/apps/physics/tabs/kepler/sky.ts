/*
 * Paints the night sky behind an orbit scene and the Sun in front of it, in fixed colours that
 * ignore the theme. A caller hands its own painter to drawSky, which lays down the space, the
 * stars, the optional distance rings and the Sun's glow, then runs the scene, and covers the
 * middle with the Sun's disc. The star field is worked out once when the module loads and is
 * shared by each frame, so only the opacity of the stars depends on time.
 */
import { seededRandom } from '../../../../domain/statistics/sampling/seeded-random.ts'
import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { niceStep } from '../../../../kit/plot/ticks.ts'
import { fillGlow, fillLitDisc, withStops } from '../../kit/painters/bodies.ts'
import { drawName } from '../../kit/painters/captions.ts'
import { drawTexture, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { formatOrbitNumber } from './settings.ts'

/** It is night in every theme. */
export const NIGHT = {
  space: ['#050814', '#131c3d', '#7c8ce0'],
  star: '#e8eeff',
  sunCore: '#fffbe6',
  sunMid: '#ffd257',
  sunHalo: '#ff8f2e',
  tail: '#9fdcff',
  orbit: '#8fb8ff',
  axis: '#c9b8ff',
  muted: '#97a3c7',
  ink: '#eef2ff',
  r1: '#ffb454',
  r2: '#5fe0b7',
  sectors: ['#5b8cff', '#b57bff'],
}

/** For the painters that take their ink and their halo from the theme. */
export const nightColors = (colors: ThemeColors): ThemeColors => ({
  ...colors,
  bg: NIGHT.space[0]!,
  ink: NIGHT.ink,
})

/** The stars and the Sun, with a scene between its glow and its disc. `twinkle` is a time, or null for still stars. */
export function drawSky(
  sheet: Sheet,
  { rings, sunRadius, twinkle }: { rings: boolean; sunRadius: number; twinkle: number | null },
  drawScene: () => void,
): void {
  const { ctx, vp } = sheet
  const sun = toScreen(vp, [0, 0])
  drawSpace(sheet, sun)
  drawStars(sheet, twinkle)
  if (rings) drawRings(sheet, sun)
  drawSunGlow(ctx, sun, sunRadius)
  drawName(sheet, {
    text: 'Sol',
    at: sun,
    side: [0, 1],
    gap: sunRadius + 4,
    isFixed: true,
    color: NIGHT.sunMid,
  })
  drawScene()
  // The disc comes after the scene, so whatever passes within sunRadius of the centre is hidden
  // behind the Sun.
  fillGlow(ctx, ...sun, 1.6 * sunRadius, NIGHT.sunMid)
  fillLitDisc(ctx, sun, sunRadius, [
    [0, NIGHT.sunCore],
    [0.55, NIGHT.sunMid],
    [1, NIGHT.sunHalo],
  ])
  labelRoom(ctx)?.mark(sun, sunRadius)
}

/**
 * The fixed seed gives the same stars on each load. The numbers are drawn in sequence, so one more
 * call, or another order of calls, moves the whole field.
 */
const random = seededRandom(1609)

/** Each star's place as parts of the canvas, its radius, its opacity and the phase of its twinkling. */
const KeplerStarField = Array.from(
  { length: 130 },
  () => [random(), random(), 0.4 + random() ** 5, 0.25 + 0.6 * random(), 2 * Math.PI * random()] as const,
)

function drawSpace({ ctx, vp: { width, height } }: Sheet, sun: Point) {
  // The order within NIGHT.space matters here: the far colour, the one around the Sun, and that of
  // the faint diagonal band. nightColors also takes the first as its background.
  const [far, near, band] = NIGHT.space as [string, string, string]
  ctx.fillStyle = withStops(ctx.createRadialGradient(...sun, 0, ...sun, 0.75 * Math.hypot(width, height)), [
    [0, near],
    [1, far],
  ])
  ctx.fillRect(0, 0, width, height)
  ctx.fillStyle = withStops(ctx.createLinearGradient(0.15 * width, height, 0.85 * width, 0), [
    [0.3, withAlpha(band, 0)],
    [0.5, withAlpha(band, 0.14)],
    [0.7, withAlpha(band, 0)],
  ])
  ctx.fillRect(0, 0, width, height)
}

function drawStars({ ctx, vp }: Sheet, twinkle: number | null) {
  ctx.save()
  ctx.fillStyle = NIGHT.star
  for (const [across, down, r, opacity, phase] of KeplerStarField) {
    const [x, y] = [across * vp.width, down * vp.height]
    // The factor swings between 0.4 and 1, so a star dims but never goes out. Still stars keep
    // their full opacity.
    ctx.globalAlpha = opacity * (twinkle === null ? 1 : 0.7 + 0.3 * Math.sin(1.9 * twinkle + 3 * phase))
    ctx.fillRect(x - 0.8 * r, y - 0.8 * r, 1.6 * r, 1.6 * r)
    // The radius is 0.4 plus a fifth power, which keeps most stars small. Reaching 1 takes a
    // random number above about 0.9, so roughly one star in ten gets the cross of rays.
    if (r < 1) continue
    ctx.fillRect(x - 2.6 * r, y - 0.25, 5.2 * r, 0.5)
    ctx.fillRect(x - 0.25, y - 2.6 * r, 0.5, 5.2 * r)
  }
  ctx.restore()
}

/** The grid: circles at round distances from the Sun, those that cross the canvas. */
function drawRings(sheet: Sheet, [x, y]: Point) {
  const { ctx, vp } = sheet
  // Asks for a round step near 70 pixels, turned into units of the plane by the scale.
  const { step } = niceStep(70 / vp.sx)
  // The distance from the Sun to the closest point of the canvas, 0 while the Sun is inside it.
  // With the Sun 200 pixels beyond the left edge and a gap of 70, the first circle is k = 3, of
  // radius 210, as the two smaller ones would not reach the canvas.
  const nearest = Math.hypot(Math.max(0, -x, x - vp.width), Math.max(0, -y, y - vp.height))
  const farthest = Math.hypot(Math.max(x, vp.width - x), Math.max(y, vp.height - y))
  const gap = step * vp.sx
  // Starting at 1 avoids a circle of no radius, and the limit of 80 bounds the work when the Sun
  // is far outside the view.
  for (let k = Math.max(1, Math.ceil(nearest / gap)); k * gap < farthest && k < 80; k++) {
    ctx.beginPath()
    ctx.arc(x, y, k * gap, 0, 2 * Math.PI)
    strokePath(ctx, withAlpha(NIGHT.muted, 0.2), 1, [3, 6])
    // On any of the four diagonals.
    const at = [-1, 3, 5, 7].map((eighths): Point => {
      const angle = (eighths * Math.PI) / 4
      return [x + k * gap * Math.cos(angle), y + k * gap * Math.sin(angle)]
    })
    const look = { color: withAlpha(NIGHT.muted, 0.8), size: 10, weight: 500, reach: 0, minor: true }
    drawName(sheet, { text: `${formatOrbitNumber(k * step)} UA`, at, side: [1, 0], gap: 3, ...look })
  }
}

function drawSunGlow(ctx: CanvasRenderingContext2D, [x, y]: Point, r: number) {
  ctx.save()
  // Adds the light of the glow and the rays to the sky below. The restore at the end matters,
  // since the scene is drawn next and would otherwise be added too.
  ctx.globalCompositeOperation = 'lighter'
  fillGlow(ctx, x, y, 8 * r, withAlpha(NIGHT.sunHalo, 0.22))
  for (let ray = 0; ray < 12; ray++) {
    const angle = (ray * Math.PI) / 6 + 0.13
    const at = (radii: number): Point => [x + radii * r * Math.cos(angle), y + radii * r * Math.sin(angle)]
    // Rays start just outside the disc, at 1.2 radii, and alternate between long ones to 3.6 and
    // short ones to 2.4.
    drawTexture(ctx, at(1.2), at(ray % 2 ? 2.4 : 3.6), withAlpha(NIGHT.sunMid, 0.2), 1.2)
  }
  ctx.restore()
}
