/** Strokes the path that the context holds, with round joins; no dashes stay behind. */
export function strokePath(
  ctx: CanvasRenderingContext2D,
  color: string,
  width: number,
  dash: number[] = [],
): void {
  ctx.strokeStyle = color
  ctx.lineWidth = width
  ctx.lineJoin = 'round'
  ctx.setLineDash(dash)
  ctx.stroke()
  ctx.setLineDash([])
}
