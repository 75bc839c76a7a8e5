/*
 * Draws what stands on the water without words: the interference lines, the two sources and the
 * probe with its paths. The marks are given in tank centimetres and pass through toCanvas, which
 * the other painters of the tank share, so that marks, labels and pointer agree on one scale.
 */
import type { InterferenceLine } from '../../../../domain/physics/waves/interference.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { fillDisc, fillGlow } from '../../kit/painters/bodies.ts'
import { drawSegment, type Point } from '../../kit/painters/lines.ts'
import { type RippleTankState, SOURCES, type SourceKey } from './settings.ts'
import type { TankFace } from './water.ts'

/** The canvas is 40 cm wide: the tank, and the screen's panel. */
export function toCanvas({ width, height }: { width: number; height: number }, [x, y]: Point): Point {
  // The vertical axis is turned over, with y = 0 at half height. On 320 by 192 pixels the point
  // (5, −3.5) lands on (40, 124).
  return [(x * width) / 40, height / 2 - (y * height) / 24]
}

export function drawLines({ ctx, vp, palette }: TankFace, lines: readonly InterferenceLine[]): void {
  for (const { tipo, tramos } of lines) {
    const isNodal = tipo === 'nodal'
    for (const piece of tramos) {
      ctx.beginPath()
      // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
      for (const point of piece) ctx.lineTo(...toCanvas(vp, point))
      // The same path is stroked twice, a wide faint halo first and the thin line over it.
      strokePath(ctx, withAlpha(palette[tipo], isNodal ? 0.12 : 0.2), 4)
      strokePath(
        ctx,
        withAlpha(palette[tipo], isNodal ? 0.7 : 0.85),
        isNodal ? 1.1 : 1.3,
        isNodal ? [5, 5] : [],
      )
    }
  }
}

/** `pulse` goes from 0 at a trough to 1 at a crest. */
export function drawSource(
  face: TankFace,
  state: RippleTankState,
  key: SourceKey,
  pulse: number,
  isHeld: boolean,
): void {
  const { ctx, vp, palette } = face
  const [x, y] = toCanvas(vp, state[key])
  fillGlow(ctx, x, y, 13 + 6 * pulse, withAlpha(palette.texto, 0.55 + 0.4 * pulse))
  fillDisc(ctx, [x, y], 6.5, withAlpha(palette[key], 0.45))
  strokePath(ctx, palette[key], isHeld ? 3 : 2.2)
  fillDisc(ctx, [x, y], 3.8, palette.texto)
}

export function drawProbe({ ctx, vp, palette }: TankFace, state: RippleTankState, probe: Point): void {
  const at = toCanvas(vp, probe)
  for (const key of SOURCES)
    drawSegment(ctx, toCanvas(vp, state[key]), at, withAlpha(palette[key], 0.75), 1.4, [3, 4])
  // The transparent disc leaves nothing to see but supplies the circle that the next stroke
  // outlines.
  fillDisc(ctx, at, 6, 'transparent')
  strokePath(ctx, palette.texto, 1.6)
}
