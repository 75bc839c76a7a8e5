/*
 * Keeps two views of a solid of revolution in step: the plane with the region, its slice and the
 * axis, and the 3D viewer with the swept meshes. `show` sets or clears the shared model and
 * refits, while `update` cuts the slice anew from the current settings. The helpers that need a
 * model are reached only after a check for one, or through an outline that is empty without it.
 */
import type { Point } from '../../../domain/geometry/points.ts'
import type { Point3 } from '../../../domain/geometry/space.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { boundsAround } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { createToolPlane, drawPath } from '../../../kit/plot/tool-plane.ts'
import { createMiniViewer3D, revolveMesh } from '../../../kit/viewer3d/viewer3d.ts'
import { outlineOf, type Revolution, sliceOf, surfaceLines, toWorld } from '../regions/revolution.ts'
import { showIn3d } from '../screen/hand-over.ts'
import type { GeometryApi } from '../state.ts'

/** The region with its slice, and the solid that they sweep. */
export function createRevolutionFigure({ ctx, state: { rev }, persist }: GeometryApi) {
  let model: Revolution | undefined
  let slice: Point[][] = []
  const outline = (steps: number) =>
    model ? outlineOf(model.region, steps).map((point) => toWorld(model!.u, point)) : []
  // The foot of a point on the axis: about y = 2, (5, 3) goes to (5, 2).
  const onAxis = ([x, y]: Point): Point => (model!.isHorizontal ? [x, model!.axis.k] : [model!.axis.k, y])
  const swept = (profile: Point[], degrees: number, steps: number) =>
    revolveMesh(profile, { h: model!.isHorizontal, k: model!.axis.k }, degrees * DEG_TO_RAD, steps)

  const plane = createToolPlane({
    label: 'Región que gira',
    style: rev.style,
    onStyle: persist,
    // Points come with their feet on the axis, so the axis stays in view even where the region
    // keeps away from it, as for a torus.
    bounds: () => boundsAround(outline(120).flatMap((point) => [point, onAxis(point)])),
    draw(canvas, vp, colors, { width }) {
      if (!model) return
      const [first, second] = colors.series as [string, string]
      drawPath(canvas, vp, outline(300), {
        close: true,
        fill: withAlpha(colors.accent, 0.25),
        stroke: first,
        width,
      })
      for (const corners of slice)
        drawPath(canvas, vp, corners, {
          close: true,
          fill: withAlpha(second, 0.55),
          stroke: second,
          width: 1.5,
        })
      const { isHorizontal, axis } = model
      drawLineABC(canvas, vp, { A: isHorizontal ? 0 : 1, B: isHorizontal ? 1 : 0, C: -axis.k }, colors.bad, {
        width: 1.6,
        dash: [8, 4],
      })
    },
  })
  const viewer = createMiniViewer3D({ label: 'Sólido de revolución' })

  /** After a change of the slice, the angle or the colours. */
  function update(refit = false) {
    plane.redraw()
    if (!model) return viewer.setLayers([])
    // The comparison is true when the method integrates along the curves' own letter. For y = x²
    // about the y axis `par` is false, so shells give true and discs false.
    slice = sliceOf(model, model.axis.par === (rev.method === 'disc'), rev.s)
    const profile = outline(32)
    const { accent, series } = viewer.colors()
    const [x0, x1, y0, y1] = boundsAround(profile)
    // The axis sticks out of the solid by 15% of the longer side: 0.6 for bounds of 4 by 2.
    const beyond = 0.15 * Math.max(x1 - x0, y1 - y0)
    const end = (x: number, y: number): Point3 => [...onAxis([x, y]), 0]
    // Fitted to the whole turn, the solid stays in view at every angle.
    if (refit) viewer.setLayers([swept(profile, 360, 12)])
    // The angle opens the solid alone; the slice is swept through the whole turn, so it shows
    // complete in the opening.
    const layers = [
      { ...swept(profile, rev.theta, 44), color: accent, alpha: 0.55, edges: false },
      ...slice.map((corners) => ({
        ...swept(corners, 360, 40),
        color: series[1],
        alpha: 0.95,
        edges: false,
      })),
    ]
    viewer.setLayers(layers, [[end(x0 - beyond, y0 - beyond), end(x1 + beyond, y1 + beyond)]], false)
  }

  return {
    plane,
    viewer,
    update,
    show(next: Revolution | undefined) {
      model = next
      update(true)
    },
    handOver() {
      if (!model) return ctx.toast('Primero define una región válida.', 'error')
      // Only the vertices of this mesh are used, so four steps will do. y and z are exchanged to
      // stand the solid upright: (1, 2, 0) becomes (1, 0, 2).
      const upright = swept(outline(120), 360, 4).v.map(([x, y, z]): Point3 => [x, z, y])
      showIn3d(ctx, surfaceLines(model), upright)
    },
  }
}
