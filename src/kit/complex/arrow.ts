import { labelRoom } from '../plot/labels/labels.ts'

/** An arrow between two points of the canvas. One shorter than half a pixel is not drawn. */
export function drawArrow(
  ctx: CanvasRenderingContext2D,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  {
    color,
    width = 2.2,
    head = 10,
    dash = [],
  }: { color: string; width?: number; head?: number; dash?: number[] },
): void {
  const length = Math.hypot(x1 - x0, y1 - y0)
  if (!(length > 0.5)) return
  const [alongX, alongY] = [(x1 - x0) / length, (y1 - y0) / length]
  const size = Math.min(head, 0.6 * length)
  const place = (back: number, aside: number) =>
    [x1 - back * alongX - aside * alongY, y1 - back * alongY + aside * alongX] as const

  ctx.save()
  ctx.strokeStyle = ctx.fillStyle = color
  ctx.lineWidth = width
  ctx.lineCap = 'round'
  ctx.setLineDash(dash)
  ctx.beginPath()
  ctx.moveTo(x0, y0)
  ctx.lineTo(...place(0.7 * size, 0))
  ctx.stroke()
  ctx.beginPath()
  ctx.moveTo(x1, y1)
  ctx.lineTo(...place(size, 0.45 * size))
  ctx.lineTo(...place(size, -0.45 * size))
  ctx.fill()
  ctx.restore()
  labelRoom(ctx)?.line([x0, y0], [x1, y1])
}
