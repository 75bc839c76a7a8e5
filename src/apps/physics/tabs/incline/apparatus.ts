/** The things of the scene, in pixels. */
import { seededRandom } from '../../../../domain/statistics/sampling/seeded-random.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { fillDisc, fillLitDisc, withStops } from '../../kit/painters/bodies.ts'
import { drawSegment, drawTexture, type Point, type Sheet, visiblePart } from '../../kit/painters/lines.ts'
import { drawWall } from '../../kit/painters/supports.ts'
import { isDarkTheme, shadeColor } from '../../kit/tones.ts'
import { move } from './layout.ts'
import { unit } from './marks.ts'

export function drawGroundAndTable(
  { ctx, vp, colors }: Sheet,
  floor: number,
  table: readonly [left: number, right: number, top: number] | false,
): void {
  ctx.fillStyle = mixColors(colors.bg, colors.muted, 0.12)
  ctx.fillRect(0, floor, vp.width, Math.max(0, vp.height - floor))
  drawWall(ctx, -10, floor, vp.width + 10, floor, {
    tinta: colors.ink,
    lado: -1,
    oscuro: isDarkTheme(colors),
  })
  if (!table) return
  const [left, right, top] = table
  const height = floor - top
  const slab = Math.min(height, 14, Math.max(7, 0.08 * height))
  const leg = Math.min(12, Math.max(6, 0.05 * (right - left)))
  ctx.fillStyle = 'rgba(0,0,0,0.14)'
  ctx.fillRect(left, floor, right - left, 5)
  ctx.fillStyle = mixColors(colors.bg, colors.muted, 0.45)
  ctx.fillRect(left + 8, top + 0.62 * height, right - left - 16, Math.min(leg / 2, 0.3 * height))
  for (const x of [left + 8, right - 8 - leg]) ctx.fillRect(x, top, leg, height)
  ctx.fillStyle = mixColors(colors.bg, colors.muted, 0.7)
  ctx.fillRect(left, top, right - left, slab)
}

/** From its foot A to its top C, over the right angle B. The face is as rough as μₛ is large. */
export function drawInclineWedge(
  { ctx, colors }: Sheet,
  [A, B, C]: readonly [Point, Point, Point],
  { metal, mus }: { metal: boolean; mus: number },
): void {
  const material = metal ? MATERIALS.metal : MATERIALS.wood
  // Near the paper's own lightness, so that arrows and captions are read over it as over the paper.
  const color = mixColors(material.color, colors.bg, isDarkTheme(colors) ? 0.62 : 0.3)
  const edge = mixColors(material.color, colors.ink, 0.55)
  const face = visiblePart(ctx, A, C)
  if (face.length < 3 || B[1] - C[1] < 2) {
    drawSegment(ctx, A, C, edge, 3)
    return
  }

  const outline = () => {
    ctx.beginPath()
    for (const corner of [A, B, C]) ctx.lineTo(...corner)
    ctx.closePath()
  }
  ctx.save()
  outline()
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, C[1], 0, B[1]), [
    [0, shadeColor(color, 0.12)],
    [1, shadeColor(color, -0.12)],
  ])
  ctx.fill()
  ctx.clip()
  const along: Point = [(C[0] - A[0]) / face.length, (C[1] - A[1]) / face.length]
  const inward: Point = [-along[1], along[0]]
  const depth = (B[0] - A[0]) * inward[0]
  const inside = (u: number, deep: number) => move(move(A, along, u * face.length), inward, deep)
  // The same seed at each paint keeps the texture still. A close view has no more lines than a far one.
  const random = seededRandom(7)
  const gap = Math.max(material.gap, depth / 90)
  for (let deep = gap; deep < depth; deep += gap) {
    const [start, end] = [inside(0.3 * random() - 0.1, deep), inside(1, deep + material.wander * random())]
    drawTexture(ctx, start, end, withAlpha(edge, 0.05 + 0.14 * random()), 1)
  }
  if (metal)
    drawTexture(ctx, inside(0.45, 0), inside(0.7, depth), 'rgba(255,255,255,0.14)', 0.1 * face.length)
  for (const [right, up] of material.spots) {
    const [x, y] = [A[0] + right * (B[0] - A[0]), B[1] + up * (C[1] - B[1])]
    ctx.beginPath()
    ctx.ellipse(x, y, metal ? 2.5 : 7, 2.5, Math.atan2(along[1], along[0]), 0, 2 * Math.PI)
    strokePath(ctx, withAlpha(edge, 0.45), 1.3)
  }
  drawTexture(ctx, inside(0, 1.6), inside(1, 1.6), 'rgba(255,255,255,0.45)', 1.6)
  ctx.restore()
  outline()
  strokePath(ctx, edge, 1.5)

  const tooth = mus > 0.075 ? Math.min(2.6, 2 * mus) : 0
  ctx.beginPath()
  for (let step = Math.ceil(face.from / 3); 3 * step <= face.to; step++) {
    ctx.lineTo(...move(face.at(3 * step), inward, -tooth * (step % 2)))
  }
  strokePath(ctx, edge, 2)
}

export function drawPulley({ ctx, colors }: Sheet, centre: Point, r: number, bracketEnd: Point): void {
  const { color } = MATERIALS.metal
  const dark = shadeColor(color, -0.5)
  drawSegment(ctx, centre, bracketEnd, colors.muted, Math.max(3, 0.45 * r))
  fillLitDisc(ctx, centre, r, [
    [0, shadeColor(color, 0.7)],
    [1, shadeColor(color, -0.2)],
  ])
  strokePath(ctx, dark, 1.2)
  ctx.beginPath()
  ctx.arc(...centre, 0.78 * r, 0, 2 * Math.PI)
  strokePath(ctx, dark, 0.8)
  for (let spoke = 0; spoke < 4; spoke++) {
    const direction = unit(0.4 + (spoke * Math.PI) / 2)
    drawSegment(ctx, move(centre, direction, 0.2 * r), move(centre, direction, 0.7 * r), dark, 1.2)
  }
  fillDisc(ctx, centre, Math.max(2, 0.2 * r), dark)
}

/** From the block, along a slope of angle `th`, over the wheel, and straight down. */
export function drawRope(
  { ctx, colors }: Sheet,
  from: Point,
  wheel: Point,
  r: number,
  th: number,
  to: Point,
): void {
  ctx.beginPath()
  ctx.moveTo(...from)
  ctx.arc(...wheel, r, -Math.PI / 2 - th, 0)
  ctx.lineTo(...to)
  strokePath(ctx, 'rgba(0,0,0,0.18)', 4)
  strokePath(ctx, mixColors(colors.warn, colors.ink, 0.5), 2.6)
  const length = Math.hypot(wheel[0] - from[0], wheel[1] - from[1]) + to[1] - wheel[1] + r
  // Seen from very near, its twist would be millions of dashes.
  if (length < 5000) strokePath(ctx, withAlpha(colors.bg, 0.5), 1.2, [2, 3])
}

/** The lines of grain or brushing, and the knots or rivets as parts of the wedge's base and height. */
const MATERIALS = {
  wood: {
    color: '#d2a066',
    gap: 5.5,
    wander: 4,
    spots: [
      [0.55, 0.16],
      [0.86, 0.5],
    ],
  },
  metal: {
    color: '#a9b4c2',
    gap: 2,
    wander: 0,
    spots: [
      [0.35, 0.1],
      [0.92, 0.1],
      [0.92, 0.72],
    ],
  },
} as const
