import {
  type ChargeGrid,
  coulombK,
  equipotentialLevels,
  type PointCharge,
  sampleChargeGrid,
} from '../../../../domain/physics/electricity/electrostatics.ts'
import { joinSegments, marchingSquares } from '../../../../kit/plot/field/contours.ts'
import { parseColor, type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { signColor } from '../../kit/painters/charges.ts'
import type { Sheet } from '../../kit/painters/lines.ts'
import type { Settings } from './settings.ts'

/** The colour map of the potential or of the field's strength, and the equipotentials. */
export function drawPotential({ ctx, vp, colors }: Sheet, { list, show }: Settings, roughness: number): void {
  if (show.map === 'none' && !show.equi) return
  const nodes = (pixels: number) => Math.max(24, Math.round(pixels / (roughness ? 8 + 3 * roughness : 5)))
  const grid = sampleChargeGrid(list, [vp.xmin, vp.xmax, vp.ymin, vp.ymax], nodes(vp.width), nodes(vp.height))
  if (show.map !== 'none') {
    // The outer samples lie on the edges of the view, so half of each of their pixels is outside.
    ctx.drawImage(
      paintMap(grid, show.map, list, colors),
      0.5,
      0.5,
      grid.nx - 1,
      grid.ny - 1,
      0,
      0,
      vp.width,
      vp.height,
    )
  }
  if (!show.equi) return
  // Dashes, and strokes wider than a pixel, are what takes a canvas longest.
  if (!roughness) ctx.setLineDash([5, 4])
  for (const [at, level] of equipotentialLevels(list, vp.xmax - vp.xmin).entries()) {
    if (roughness > 1 && at % 2) continue
    ctx.strokeStyle = level ? withAlpha(signColor(colors, level), 0.62) : withAlpha(colors.muted, 0.9)
    ctx.lineWidth = roughness ? 1 : level ? 1.25 : 1.6
    ctx.stroke(contour(vp, grid, level, roughness > 0))
  }
  ctx.setLineDash([])
}

/** A solid line needs no joining: its segments touch. */
function contour(vp: Viewport, { xs, ys, V }: ChargeGrid, level: number, isSolid: boolean) {
  const path = new Path2D()
  const segments = marchingSquares(xs, ys, V, level)
  if (isSolid) {
    for (let at = 0; at < segments.length; at += 4) {
      path.moveTo(vp.toScreenX(segments[at]!), vp.toScreenY(segments[at + 1]!))
      path.lineTo(vp.toScreenX(segments[at + 2]!), vp.toScreenY(segments[at + 3]!))
    }
    return path
  }
  for (const line of joinSegments(segments)) {
    for (let at = 0; at < line.length; at += 2) {
      path[at ? 'lineTo' : 'moveTo'](vp.toScreenX(line[at]!), vp.toScreenY(line[at + 1]!))
    }
  }
  return path
}

/** One pixel for each sample. */
function paintMap(
  { V, E, nx, ny, box }: ChargeGrid,
  map: 'V' | 'E',
  charges: readonly PointCharge[],
  colors: ThemeColors,
) {
  const width = box[1] - box[0]
  const kq = coulombK * Math.max(...charges.map(({ q }) => Math.abs(q)))
  const [positive, negative, accent] = [signColor(colors, 1), signColor(colors, -1), colors.accent].map(
    parseColor,
  )
  const image = new ImageData(nx, ny)
  for (let node = 0; node < nx * ny; node++) {
    const strength =
      map === 'V'
        ? Math.tanh((Math.abs(V[node]!) * width) / (5 * kq))
        : (Math.log10((E[node]! * width ** 2) / (16 * kq)) + 1.5) / 3
    const color = (map === 'E' ? accent : V[node]! < 0 ? negative : positive)!
    const pixel = 4 * ((ny - 1 - Math.floor(node / nx)) * nx + (node % nx))
    for (let channel = 0; channel < 3; channel++) image.data[pixel + channel] = color[channel]!
    // On a charge the strength is no number, and counts as full.
    image.data[pixel + 3] = 128 * (Number.isNaN(strength) ? 1 : Math.min(1, strength))
  }
  const canvas = Object.assign(document.createElement('canvas'), { width: nx, height: ny })
  canvas.getContext('2d')!.putImageData(image, 0, 0)
  return canvas
}
