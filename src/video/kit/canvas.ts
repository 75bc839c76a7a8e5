export type Ctx = CanvasRenderingContext2D
export type Point = readonly [x: number, y: number]
export type Rect = readonly [x: number, y: number, w: number, h: number]
/** Fills a rectangle with its own picture: a screen, a window's inside, a card's face. */
export type Painter = (ctx: Ctx, rect: Rect) => void

/** Every painter takes an opacity. It multiplies the one in force, and at 0 nothing is painted. */
export interface Faded {
  a?: number
}

/** Paints a group at opacity `a`, or skips it at 0. Whatever it sets on the context is undone after it. */
export function layer(ctx: Ctx, a: number, paint: () => void): void {
  if (a <= 0) return
  ctx.save()
  ctx.globalAlpha *= Math.min(1, a)
  paint()
  ctx.restore()
}

/** Paints only inside the rectangle, whose corners have radius `r`. */
export function clipped(ctx: Ctx, rect: Rect, paint: () => void, r = 0): void {
  ctx.save()
  vtRoundRect(ctx, ...rect, r)
  ctx.clip()
  paint()
  ctx.restore()
}

/** Paints enlarged about a point; by two factors to squash. */
export function scaled(ctx: Ctx, [x, y]: Point, by: number | Point, paint: () => void): void {
  const [sx, sy] = typeof by === 'number' ? [by, by] : by
  ctx.save()
  ctx.transform(sx, 0, 0, sy, x * (1 - sx), y * (1 - sy))
  paint()
  ctx.restore()
}

/** A miniature: the painter lays itself out from (0, 0) for `designWidth`, and is shrunk into the rectangle. */
export function vtScaledView(ctx: Ctx, rect: Rect, designWidth: number, paint: Painter): void {
  const [x, y, w, h] = rect
  const scale = w / designWidth
  if (scale <= 0) return
  clipped(ctx, rect, () => {
    ctx.transform(scale, 0, 0, scale, x, y)
    paint(ctx, [0, 0, designWidth, h / scale])
  })
}

/** Makes a rounded rectangle the context's path. */
export function vtRoundRect(ctx: Ctx, x: number, y: number, w: number, h: number, r: number): void {
  ctx.beginPath()
  if (r > 0) ctx.roundRect(x, y, w, h, Math.min(r, Math.abs(w) / 2, Math.abs(h) / 2))
  else ctx.rect(x, y, w, h)
}

/** A halo or a shadow in the frame's units: the canvas counts them in pixels, whatever its scale. */
export function setShadow(ctx: Ctx, color: string, blur: number): void {
  const { a, b } = ctx.getTransform()
  ctx.shadowColor = color
  ctx.shadowBlur = blur * Math.hypot(a, b)
}

export const vtRectCenter = ([x, y, w, h]: Rect): Point => [x + w / 2, y + h / 2]

/** The rectangle with a margin all round; a negative one shrinks it. */
export const grown = ([x, y, w, h]: Rect, by: number): Rect => [x - by, y - by, w + 2 * by, h + 2 * by]

export function vtLerpRect(a: Rect, b: Rect, t: number): Rect {
  const at = (i: 0 | 1 | 2 | 3) => a[i] + (b[i] - a[i]) * t
  return [at(0), at(1), at(2), at(3)]
}

/** The corner and width of each of `count` cells, row by row; a cell is `aspect` times as tall as it is wide. */
export function vtGridCells(
  [x, y, w]: readonly [number, number, number, ...number[]],
  count: number,
  columns: number,
  gap: number,
  padding = 0,
  aspect = 0.82,
): [x: number, y: number, size: number][] {
  const size = (w - 2 * padding - gap * (columns - 1)) / columns
  return Array.from({ length: count }, (_, i) => [
    x + padding + (i % columns) * (size + gap),
    y + padding + Math.floor(i / columns) * (size * aspect + gap),
    size,
  ])
}
