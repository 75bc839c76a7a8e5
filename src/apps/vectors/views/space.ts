import { ARROWS } from '../../../kit/keys.ts'
import '../../../styles/plot.css'
import { clamp } from '../../../engines/numeric/clamp.ts'
import { attachGestures, type Drag } from '../../../kit/plot/gestures.ts'
import { createSurface } from '../../../kit/plot/surface.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconReset, iconViewFromAbove, iconZoomIn, iconZoomOut } from '../../../shell/ui/icons.ts'
import { iconAction } from '../panels/parts.ts'
import { grabbableArrows } from '../scene/primitives.ts'
import { add, type Point, padTo3, sub } from '../scene/space.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { createCamera, fitAround, gridAround, HOME_VIEW, PITCH, type View, ZOOM } from './camera.ts'
import { moved } from './grips.ts'
import { paintSpace } from './paint-space.ts'

export function createVectorView3D(context: VectorsPanelContext) {
  const { model, ctx } = context
  const { state } = model
  const view = state.view3
  const size = new Viewport({ width: 300, height: 220 })
  let grid = gridAround([])
  let fitted = { to: '', cx: 0, cy: 0, s: 1 }
  let lastPoints = ''
  let isDragging = false
  let isShiftHeld = false
  let hasExplained = false
  const camera = () => createCamera(view, fitted, size)

  const canvas = h('canvas.tg-canvas.vx-3d-canvas', {
    tabindex: 0,
    role: 'img',
    'aria-label': 'Vista 3D de los vectores. Arrastra para girar; flechas: girar; + y −: zoom.',
  })
  const surface = createSurface(canvas, size, (sheet, colors) => {
    // A view that followed a dragged tip would carry it further out, for ever.
    if (!isDragging) followScene()
    paintSpace(sheet, camera(), colors, state.style, grid, context.scene())
  })

  function followScene() {
    const { pts } = context.scene()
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
    surface.redraw()
  }
  function refit(change: Partial<View>) {
    fitted.to = ''
    look(change)
  }
  const zoom = (factor: number) => look({ zoom: view.zoom * factor })
  const rotate = (yaw: number, pitch: number) => look({ yaw: view.yaw + yaw, pitch: view.pitch + pitch })

  /** The object whose tip is there; of several, the nearest to the viewer. */
  function tipAt(px: number, py: number): string | undefined {
    const { project } = camera()
    return grabbableArrows(context.scene())
      .map(({ id, b }) => ({ id, seen: project(b) }))
      .filter(({ seen }) => Math.hypot(seen[0] - px, seen[1] - py) < 14)
      .sort((p, q) => p.seen[2] - q.seen[2])[0]?.id
  }

  function dragTip(id: string, startX: number, startY: number): Drag {
    const write = model.gesture(id)
    let hasMoved = false
    isDragging = true
    return {
      move(px, py) {
        hasMoved ||= Math.hypot(px - startX, py - startY) > 2
        const [item, { val, tail: point }] = [model.item(id), model.ev(id)]
        if (!hasMoved || !item || val?.t !== 'v') return
        if (item.def !== undefined) return explain(item.name, item.def)
        const tail = padTo3(point!)
        const tip = add(tail, padTo3(val.c))
        const { isEdgeOn, upright, level } = camera()
        const values =
          isShiftHeld || isEdgeOn
            ? [undefined, undefined, sub(upright(py, tip), tail)[2]]
            : sub(level(px, py, tip[2]), tail).slice(0, 2)
        write({ comps: moved(item.comps!, values, state.snap ? 1 : 0.1) })
      },
      end() {
        isDragging = false
        if (hasMoved) surface.redraw()
        else model.select([id])
      },
    }
  }

  function explain(name: string, def: string) {
    if (!hasExplained) ctx.toast(`${name} depende de «${def}»: mueve los vectores de los que depende.`)
    hasExplained = true
  }

  canvas.addEventListener('pointermove', ({ shiftKey, buttons, offsetX, offsetY }) => {
    isShiftHeld = shiftKey
    if (!buttons) canvas.style.cursor = tipAt(offsetX, offsetY) ? 'grab' : ''
  })
  attachGestures(canvas, {
    pan: (dx, dy, fingers) => fingers === 1 && rotate(0.01 * dx, 0.01 * dy),
    zoom: (_x, _y, factor) => zoom(factor),
    press(px, py) {
      const id = tipAt(px, py)
      return id ? dragTip(id, px, py) : null
    },
    click: () => state.sel.length && model.select([]),
  })

  const tools = h(
    '.tg-toolbar',
    { role: 'toolbar', 'aria-label': 'Herramientas 3D', 'aria-orientation': 'vertical' },
    iconAction(iconZoomIn, 'Acercar (+)', () => zoom(1.25), 'tg-tool'),
    iconAction(iconZoomOut, 'Alejar (−)', () => zoom(0.8), 'tg-tool'),
    iconAction(iconReset, 'Vista inicial', () => refit(HOME_VIEW), 'tg-tool'),
    iconAction(iconViewFromAbove, 'Ver desde arriba (plano xy)', () => refit(FROM_ABOVE), 'tg-tool'),
  )

  return {
    el: h('.tg-plane.vx-3d', {}, canvas, tools),
    redraw: surface.redraw,
    fit: () => refit({ zoom: 1 }),
    destroy: surface.dispose,
    key({ action, ascii }: KeyEvent): boolean {
      const arrow = action && ARROWS[action]
      if (arrow) rotate(0.12 * arrow.right, -0.1 * arrow.down)
      else if (ascii === '+' || ascii === '-') zoom(ascii === '+' ? 1.25 : 0.8)
      else return false
      return true
    },
  }
}

const FROM_ABOVE = { yaw: -Math.PI / 2, pitch: Math.PI / 2 - 0.001 }
