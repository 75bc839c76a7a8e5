import { type Group, Plane, Vector3 } from 'three'
import { clamp } from '../../../engines/numeric/clamp.ts'
import { makeBoxTransform } from '../geometry/box.ts'
import type { Graph3dItem, Graph3dSettings } from '../state.ts'
import { buildAxesGroup } from './axes.ts'
import { buildSceneObject, type Drawable, type DrawContext } from './drawings.ts'
import { colorOf, readPalette } from './palette.ts'
import type { OrbitViewer } from './viewer.ts'

export type Stage = ReturnType<typeof createStage>

/** What stands in the viewer: the axes, and a drawing for each item. `settings` is the live record. */
export function createStage(viewer: OrbitViewer, settings: Graph3dSettings) {
  const drawn = new Map<Graph3dItem, { geometry: Drawable; group: Group }>()
  let context: Omit<DrawContext, 'color'>
  let axes: Group | undefined

  /** Writing keeps a size that can be read on a small canvas. */
  const labelScale = () => clamp(Math.round(3400 / viewer.size()) / 4, 1, 4)

  /** Draws an item anew; without geometry, takes it away. */
  function draw(item: Graph3dItem, geometry?: Drawable) {
    const { series } = context.palette
    const color = series[item.color % series.length]!
    const group = geometry && buildSceneObject(geometry, item, { ...context, color })
    viewer.replace(drawn.get(item)?.group, group)
    if (group) drawn.set(item, { geometry, group })
    else drawn.delete(item)
  }

  function rebuildAxes() {
    const next = buildAxesGroup(context.T, { ...settings, ...context, box: settings.showBox })
    viewer.replace(axes, next)
    axes = next
  }

  /** Draws everything anew for the box, the theme and the canvas as they are now. */
  function layOut() {
    const T = makeBoxTransform(settings.box, settings.aspect)
    const walls = T.half.flatMap((half, k) =>
      [1, -1].map((side) => new Plane(new Vector3().setComponent(k, side), 1.002 * half)),
    )
    context = { T, clip: settings.clip ? walls : null, palette: readPalette(), labelScale: labelScale() }
    viewer.setBackground(colorOf(context.palette.bg))
    rebuildAxes()
    for (const [item, { geometry }] of drawn) draw(item, geometry)
  }

  viewer.resize()
  layOut()
  return {
    ...{ draw, rebuildAxes, layOut },
    addTicker: viewer.addTicker,
    resize() {
      viewer.resize()
      if (labelScale() !== context.labelScale) layOut()
    },
  }
}
