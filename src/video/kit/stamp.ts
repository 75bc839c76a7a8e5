import type { Ctx, Painter, Rect } from './canvas.ts'

/** More than any one frame uses. */
const MOST_STAMPS = 16

/** The one used longest ago comes first. */
const stamps = new Map<string, HTMLCanvasElement>()

/**
 * Paints something dear once, and copies it on later frames, to the nearest pixel. `looks` lists all that its picture
 * depends on besides its size; it may reach `margin` beyond its rectangle.
 */
export function stamped(
  ctx: Ctx,
  looks: unknown[],
  [x, y, w, h]: Rect,
  margin: number,
  paint: Painter,
): void {
  const { a, b, c, d, e, f } = ctx.getTransform()
  const scale = Math.hypot(a, b)
  const edge = Math.ceil(margin * scale)
  if (!(ctx.globalAlpha * scale > 0 && w > 0 && h > 0)) return

  const key = JSON.stringify([looks, w, h, scale])
  let stamp = stamps.get(key)
  if (!stamp) {
    stamp = freeCanvas()
    stamp.width = Math.ceil(w * scale) + 2 * edge
    stamp.height = Math.ceil(h * scale) + 2 * edge
    const own = stamp.getContext('2d')!
    own.setTransform(scale, 0, 0, scale, edge, edge)
    paint(own, [0, 0, w, h])
  }
  stamps.delete(key)
  stamps.set(key, stamp)

  const [left, top] = [Math.round(a * x + c * y + e), Math.round(b * x + d * y + f)]
  ctx.save()
  ctx.setTransform(a / scale, b / scale, c / scale, d / scale, left, top)
  ctx.drawImage(stamp, -edge, -edge)
  ctx.restore()
}

function freeCanvas(): HTMLCanvasElement {
  if (stamps.size < MOST_STAMPS) return document.createElement('canvas')
  const [key, canvas] = stamps.entries().next().value!
  stamps.delete(key)
  return canvas
}
