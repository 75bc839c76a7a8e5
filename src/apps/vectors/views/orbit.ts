import { clamp } from '../../../engines/numeric/clamp.ts'
import type { Drag } from '../../../kit/plot/gestures.ts'
import type { VectorItem } from '../objects/evaluation.ts'
import { grabbableArrows } from '../scene/primitives.ts'
import { add, type Point, padTo3, sub } from '../scene/space.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { createCamera, fitAround, gridAround, PITCH, type View, ZOOM } from './camera.ts'
import { moved } from './grips.ts'

interface OrbitOptions extends Pick<VectorsPanelContext, 'model' | 'scene'> {
  /** The canvas, as large as it is now. */
  size: { width: number; height: number }
  redraw(): void
  /** Told of the object whose definition keeps its tip where it is. */
  explain(item: VectorItem): void
}

/** How space is looked at, and the tips that can be taken hold of there. */
export function createOrbit({ model, scene, size, redraw, explain }: OrbitOptions) {
  const { state } = model
  const view = state.view3
  let grid = gridAround([])
  let fitted = { to: '', cx: 0, cy: 0, s: 1 }
  let lastPoints = ''
  let isDragging = false
  const camera = () => createCamera(view, fitted, size)

  function followScene() {
    const { pts } = scene()
    grid = gridAround(pts)
    const to = JSON.stringify([grid, size.width, size.height])
    const { project } = createCamera({ ...view, zoom: 1 }, fitted, size)
    const isOutside = ([x, y]: Point) => x < 0 || y < 0 || x > size.width || y > size.height
    // The user's own turning and zooming are not made up for; a scene that has changed and no longer fits is.
    const hasOutgrown = String(pts) !== lastPoints && pts.map(project).some(isOutside)
    lastPoints = String(pts)
    if (to !== fitted.to || hasOutgrown) fitted = { to, ...fitAround(pts, grid, view, size) }
  }

  function look({ yaw = view.yaw, pitch = view.pitch, zoom = view.zoom }: Partial<View>) {
    Object.assign(view, { yaw, pitch: clamp(pitch, ...PITCH), zoom: clamp(zoom, ...ZOOM) })
    model.persist()
    redraw()
  }

  return {
    /** What the next painting is made with. */
    sight() {
      // A view that followed a dragged tip would carry it further out, for ever.
      if (!isDragging) followScene()
      return { camera: camera(), grid }
    },
    zoom: (factor: number) => look({ zoom: view.zoom * factor }),
    rotate: (yaw: number, pitch: number) => look({ yaw: view.yaw + yaw, pitch: view.pitch + pitch }),
    refit(change: Partial<View>) {
      fitted.to = ''
      look(change)
    },
    /** The object whose tip is there; of several, the nearest to the viewer. */
    tipAt(px: number, py: number): string | undefined {
      const { project } = camera()
      return grabbableArrows(scene())
        .map(({ id, b }) => ({ id, seen: project(b) }))
        .filter(({ seen }) => Math.hypot(seen[0] - px, seen[1] - py) < 14)
        .sort((p, q) => p.seen[2] - q.seen[2])[0]?.id
    },
    /** Along the floor of its tip, or upright where `isUpright` says so. */
    dragTip(id: string, startX: number, startY: number, isUpright: () => boolean): Drag {
      let hasMoved = false
      isDragging = true
      return {
        move(px, py) {
          hasMoved ||= Math.hypot(px - startX, py - startY) > 2
          const [item, { val, tail: point }] = [model.item(id), model.ev(id)]
          if (!hasMoved || !item || val?.t !== 'v') return
          if (item.def !== undefined) return explain(item)
          const tail = padTo3(point!)
          const tip = add(tail, padTo3(val.c))
          const { isEdgeOn, upright, level } = camera()
          const values =
            isUpright() || isEdgeOn
              ? [undefined, undefined, sub(upright(py, tip), tail)[2]]
              : sub(level(px, py, tip[2]), tail).slice(0, 2)
          model.patch(id, { comps: moved(item.comps!, values, state.snap ? 1 : 0.1) })
        },
        end() {
          isDragging = false
          if (hasMoved) redraw()
          else model.select([id])
        },
      }
    },
  }
}
