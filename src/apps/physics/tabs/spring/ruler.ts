import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatCommaTick, niceStep } from '../../../../kit/plot/ticks.ts'
import { formatFixed } from '../../kit/format.ts'
import { drawLabel, drawSegment, type Point, type Sheet, visiblePart } from '../../kit/painters/lines.ts'
import type { Run } from './run.ts'

/** The scale of x, with its zero at a place of the canvas: under the table, or downwards beside the hanging block. */
export function drawRuler({ ctx, vp, colors, labels }: Sheet, { L, hanging, state }: Run, zero: Point): void {
  const scale = hanging ? vp.sy : vp.sx
  const reach = 1.25 * L
  /** The place of a value, so many pixels to the side of the numbers. */
  const at = (x: number, aside = 0): Point =>
    hanging ? [zero[0] - aside, zero[1] + x * scale] : [zero[0] + x * scale, zero[1] + aside]
  const ink = withAlpha(colors.ink, 0.65)
  drawSegment(ctx, at(-reach), at(reach), ink, 1)

  const { step } = niceStep((hanging ? 26 : 40) / scale)
  const minor = step / 5
  const seen = visiblePart(ctx, at(-reach), at(reach))
  const tickAt = (distance: number) => (distance / scale - reach) / minor
  for (let tick = Math.ceil(tickAt(seen.from)); tick <= tickAt(seen.to); tick++) {
    const isMajor = tick % 5 === 0
    drawSegment(ctx, at(tick * minor), at(tick * minor, isMajor ? 6 : 3), ink, 1)
    if (!isMajor || !labels) continue
    const [x, y] = at(tick * minor, 10)
    drawLabel(ctx, formatCommaTick(tick * minor, step), [x, y + (hanging ? 3 : 8)], colors, {
      color: colors.muted,
      size: 10,
      weight: 500,
      align: hanging ? 'right' : 'center',
    })
  }

  const pointed = Math.min(reach, Math.max(-reach, state.x))
  ctx.beginPath()
  for (const corner of [at(pointed, 1), at(pointed - 5 / scale, -7), at(pointed + 5 / scale, -7)]) {
    ctx.lineTo(...corner)
  }
  ctx.fillStyle = colors.accent
  ctx.fill()

  if (!labels) return
  // Beside the ruler, or under its numbers where there is no room.
  const [[x, y], room] = [at(-reach), 88 * colors.textScale]
  const place: Point = hanging
    ? [Math.max(x, room), y - 10]
    : x - 14 < room
      ? [room, y + 34]
      : [x - 14, y + 12]
  const reading = `x = ${formatFixed(state.x, 3)} m${hanging ? ' ↓' : ''}`
  drawLabel(ctx, reading, place, colors, { color: colors.accent, size: 11, weight: 700, align: 'right' })
}
