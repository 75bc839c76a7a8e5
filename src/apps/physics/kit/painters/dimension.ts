import { drawSegment, type Point } from './lines.ts'

/** A line with an arrowhead at each end, between two places of the canvas. False when it is too short to be drawn. */
export function drawDimension(ctx: CanvasRenderingContext2D, from: Point, to: Point, color: string): boolean {
  const length = Math.hypot(to[0] - from[0], to[1] - from[1])
  if (!(length >= 8)) return false
  const head = Math.min(7, length / 3)
  drawSegment(ctx, from, to, color, 1.3)
  ctx.fillStyle = color
  for (const [[x, y], other] of [
    [from, to],
    [to, from],
  ] as const) {
    const [dx, dy] = [(head * (other[0] - x)) / length, (head * (other[1] - y)) / length]
    ctx.beginPath()
    ctx.moveTo(x, y)
    ctx.lineTo(x + dx - 0.42 * dy, y + dy + 0.42 * dx)
    ctx.lineTo(x + dx + 0.42 * dy, y + dy - 0.42 * dx)
    ctx.fill()
  }
  return true
}
