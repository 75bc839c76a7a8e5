export interface Size {
  width: number
  height: number
}

/** Where a drawing stands on its stage: stage point = drawing point × scale + (tx, ty). */
export interface Camera {
  scale: number
  tx: number
  ty: number
}

/** A tall drawing stays large enough to be read, and is shown from its top. */
export function fitted(drawing: Size, stage: Size): Camera {
  const [across, down] = [stage.width / drawing.width, stage.height / drawing.height]
  const scale = Math.max(Math.min(across, down, 1.3), Math.min(0.55, across))
  const spare = stage.height - drawing.height * scale
  return { scale, tx: (stage.width - drawing.width * scale) / 2, ty: spare > -0.5 ? spare / 2 : 8 }
}

/** What stands at the stage point (x, y) stays there. A drawing so wide that it fits only at `fittedScale` may go that far. */
export function zoomed(
  { scale, tx, ty }: Camera,
  factor: number,
  x: number,
  y: number,
  fittedScale: number,
): Camera {
  const next = Math.min(4, Math.max(Math.min(0.15, fittedScale, scale), scale * factor))
  return { scale: next, tx: x - ((x - tx) * next) / scale, ty: y - ((y - ty) * next) / scale }
}

/** Centred on a point of the drawing, unless that is well in view already. */
export function revealing(
  camera: Camera,
  { x, y }: { x: number; y: number },
  { width, height }: Size,
): Camera {
  const { scale, tx, ty } = camera
  const isInside = (at: number, length: number) => at >= 20 && at <= length - 20
  if (isInside(x * scale + tx, width) && isInside(y * scale + ty, height)) return camera
  return { scale, tx: width / 2 - x * scale, ty: height / 2 - y * scale }
}
