/** Where a line has to run so that it fills whole device pixels, whatever the pixel ratio. */
export interface Crisp {
  /** The nearest such place for a vertical line. */
  x(px: number): number
  /** The nearest such place for a horizontal line. */
  y(py: number): number
  /** The width that this holds for. */
  lineWidth: number
}

export function crispLines(ctx: CanvasRenderingContext2D, lineWidth = 1): Crisp {
  const { a, d, e, f } = ctx.getTransform()
  const wide = Math.max(1, Math.round(lineWidth * a))
  const snap = (scale: number, offset: number) => (place: number) =>
    (Math.round(place * scale + offset - wide / 2) + wide / 2 - offset) / scale
  return { x: snap(a, e), y: snap(d, f), lineWidth: wide / a }
}
