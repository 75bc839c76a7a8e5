// The solid that the region under √x, from 0 to 4, sweeps as it turns about the x axis.
import type { Ctx, Point } from '../canvas.ts'
import { vtDrawTex } from '../math/draw.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V, vtMixColor, withAlpha } from '../palette.ts'
import { vtArrow, vtLine, vtPolygon } from '../shapes.ts'
import { vtClamp } from '../timing.ts'
import { sampled } from './curves.ts'
import { drawFaces, type Point3, type ViewOptions, vtProjection } from './space.ts'

const SLICES = sampled((s) => 4 * s * s, 0, 1, 10)

/** `turn` is in radians; `discs` counts the cross-sections shown, of 8, and may be a fraction. */
export function drawRevolutionSolid(ctx: Ctx, view: ViewOptions, turn: number, discs = 0, discOpacity = 1) {
  const project = vtProjection(view)
  /** It begins upwards and turns away from the viewer. */
  const at = (x: number, angle: number, r = Math.sqrt(x)) =>
    project(x - 2, r * Math.sin(angle), r * Math.cos(angle))
  const flat = ([x, y]: Point3): Point => [x, y]
  const angles = sampled((angle) => angle, 0, turn, Math.ceil(turn / 0.26) || 1)
  const shade = (angle: number) => vtMixColor('#1f55c4', '#a9cbfa', 0.5 + 0.5 * Math.cos(angle + 0.9))

  const skin = neighbours(angles).flatMap(([from, to]) => {
    const fill = shade(from)
    return neighbours(SLICES).map(([x0, x1]) => ({
      corners: [at(x0, from), at(x1, from), at(x1, to), at(x0, to)],
      fill,
    }))
  })
  // In strips, so that each is sorted among its neighbours.
  const region = (turn < 2 * Math.PI ? [0, turn] : []).flatMap((angle) =>
    neighbours(SLICES).map(([x0, x1]) => ({
      corners: [at(x0, 0, 0), at(x0, angle), at(x1, angle), at(x1, 0, 0)],
      fill: '#d9603b',
    })),
  )
  vtLine(ctx, ...flat(at(-0.6, 0, 0)), ...flat(at(4, 0, 0)), { color: D.ejes, w: 2 })
  drawFaces(ctx, [...skin, ...region], { borde: 'rgba(255,255,255,.3)' })
  // The wide end always faces the viewer.
  vtPolygon(ctx, [at(4, 0, 0), ...angles.map((angle) => at(4, angle))].map(flat), { fill: '#6c9be8' })
  const tip = flat(at(5.7, 0, 0))
  vtArrow(ctx, ...flat(at(4, 0, 0)), ...tip, { color: D.ejes, w: 2, punta: 11 })
  vtDrawTex(ctx, 'x', tip[0] - 6, tip[1] - 12, { size: 20, color: D.ejes })

  for (let k = 0; k < discs; k++) {
    const rim = sampled((angle) => flat(at(0.25 + 0.5 * k, angle)), 0, 2 * Math.PI, 32)
    vtPolygon(ctx, rim, { fill: withAlpha(V.oro, 0.06), stroke: V.oro, a: discOpacity * vtClamp(discs - k) })
  }
}

const neighbours = (list: readonly number[]) => list.slice(1).map((next, i) => [list[i]!, next] as const)
