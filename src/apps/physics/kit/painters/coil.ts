/*
 * Draws a spring as a flat projection of a helix, cut into short pieces of wire that are sorted by
 * depth and stroked from back to front. The shadow comes first, then the far half, the straight
 * leads, the near half, a gloss and the two end balls; this order alone makes the turns seem to
 * pass behind and before each other.
 */
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { shadeColor } from '../tones.ts'
import { fillLitDisc } from './bodies.ts'
import type { Point } from './lines.ts'

/** A coil spring between two places of the canvas: `espiras` turns of radius `radio`, of a wire `grosor` thick. */
export function drawCoilSpring(
  ctx: CanvasRenderingContext2D,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  { espiras = 10, radio = 9, grosor = 2.4, oscuro = false } = {},
): void {
  const length = Math.hypot(x1 - x0, y1 - y0)
  // Written as a negation so that a NaN length leaves too.
  if (!(length >= 1)) return
  const [dx, dy] = [(x1 - x0) / length, (y1 - y0) / length]
  const lead = Math.min(12, 0.18 * length)
  const count = Math.max(24, Math.round(28 * espiras))
  const phaseAt = (k: number) => (2 * Math.PI * espiras * k) / count
  const helix = Array.from({ length: count + 1 }, (_, k): Point => {
    // The cosine term is 0 at the first point, and at the last one too when `espiras` is whole, so
    // the coil meets its leads on the axis. For a length of 200 it runs from 12 to 188.
    const along = lead + (k / count) * (length - 2 * lead) + TILT * radio * (Math.cos(phaseAt(k)) - 1)
    const across = radio * Math.sin(phaseAt(k))
    return [x0 + along * dx - across * dy, y0 + along * dy + across * dx]
  })

  // The pieces of wire in twelve layers, from the farthest to the nearest.
  const layers = Array.from({ length: 12 }, (): Point[][] => [])
  for (let k = 0; k < count; k++) {
    const depth = Math.cos(phaseAt(k + 0.5))
    // Depth 0 falls in layer 6, the first of the near half; a depth of exactly 1 would give 12,
    // hence the limit of 11.
    layers[Math.min(11, Math.floor(6 * (depth + 1)))]!.push([helix[k]!, helix[k + 1]!])
  }
  const leads: Point[][] = [
    [[x0, y0], helix[0]!],
    [helix[count]!, [x1, y1]],
  ]

  function stroke(pieces: Point[][], color: string, width: number, [right, down]: Point = [0, 0]) {
    ctx.beginPath()
    for (const piece of pieces) {
      for (const [at, [x, y]] of piece.entries()) ctx[at ? 'lineTo' : 'moveTo'](x + right, y + down)
    }
    strokePath(ctx, color, width)
  }
  const steel = oscuro ? '#a9b6c6' : '#7d8a9c'
  ctx.save()
  ctx.lineCap = 'round'
  stroke([helix, ...leads], oscuro ? 'rgba(0,0,0,0.42)' : 'rgba(15,23,42,0.16)', grosor + 1.4, [1.2, 2.4])
  for (const [at, layer] of layers.slice(0, 6).entries()) {
    stroke(layer, shadeColor(steel, -0.55 + 0.06 * at), 0.88 * grosor)
  }
  stroke(leads, shadeColor(steel, -0.12), grosor)
  for (const [at, layer] of layers.slice(6).entries()) {
    stroke(layer, shadeColor(steel, -0.12 + 0.084 * at), grosor)
  }
  const gloss = `rgba(255,255,255,${oscuro ? 0.32 : 0.62})`
  // Layers 9 to 11 hold the pieces with a depth of at least 0.5.
  stroke(layers.slice(9).flat(), gloss, Math.max(0.8, 0.32 * grosor), [-0.225 * grosor, -0.225 * grosor])
  for (const end of [leads[0]![0]!, leads[1]![1]!]) {
    fillLitDisc(ctx, end, Math.max(2.2, 1.15 * grosor), [
      [0, shadeColor(steel, 0.6)],
      [1, shadeColor(steel, -0.3)],
    ])
  }
  ctx.restore()
}

/** How far the coil is turned towards the eye. */
const TILT = 0.6
