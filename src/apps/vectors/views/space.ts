/*
 * Builds the 3D drawing of the vectors: a canvas with a toolbar, and the object through which its
 * owner mounts, redraws, fits and destroys it. Gestures, buttons and keys are turned into calls on
 * one orbit, which supplies the camera. The surface paints the scene through that camera.
 */
import { ARROWS } from '../../../kit/keys.ts'
import '../../../styles/plot.css'
import { attachGestures } from '../../../kit/plot/gestures.ts'
import { createSurface } from '../../../kit/plot/surface.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconReset, iconViewFromAbove, iconZoomIn, iconZoomOut } from '../../../shell/ui/icons.ts'
import { iconAction } from '../panels/parts.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { HOME_VIEW } from './camera.ts'
import { createOrbit } from './orbit.ts'
import { paintSpace } from './paint-space.ts'

export function createVectorView3D({ model, scene, ctx }: VectorsPanelContext) {
  const { state } = model
  const size = new Viewport({ width: 300, height: 220 })
  let isShiftHeld = false
  let hasExplained = false
  const canvas = h('canvas.tg-canvas.vx-3d-canvas', {
    tabindex: 0,
    role: 'img',
    'aria-label': 'Vista 3D de los vectores. Arrastra para girar; flechas: girar; + y −: zoom.',
  })
  // The painter reads `orbit`, which is declared further down because it needs `surface.redraw`;
  // painting before that declaration has run would throw.
  const surface = createSurface(canvas, size, (sheet, colors) => {
    const { camera, grid } = orbit.sight()
    paintSpace(sheet, camera, colors, state.style, grid, scene())
  })
  const orbit = createOrbit({
    model,
    scene,
    size,
    redraw: surface.redraw,
    explain({ name, def }) {
      // Told once per view, however many dependent vectors are tried.
      if (!hasExplained) ctx.toast(`${name} depende de «${def}»: mueve los vectores de los que depende.`)
      hasExplained = true
    },
  })
  const { zoom, rotate, refit, tipAt } = orbit

  canvas.addEventListener('pointermove', ({ shiftKey, buttons, offsetX, offsetY }) => {
    // `press` receives no modifier keys, so the last move's Shift is kept and handed on as a
    // function, to be read during the drag.
    isShiftHeld = shiftKey
    if (!buttons) canvas.style.cursor = tipAt(offsetX, offsetY) ? 'grab' : ''
  })
  attachGestures(canvas, {
    // Dragging 100 pixels turns by 1; panning with more fingers turns nothing.
    pan: (dx, dy, fingers) => fingers === 1 && rotate(0.01 * dx, 0.01 * dy),
    zoom: (_x, _y, factor) => zoom(factor),
    press(px, py) {
      const id = tipAt(px, py)
      return id ? orbit.dragTip(id, px, py, () => isShiftHeld) : null
    },
    click: () => state.sel.length && model.select([]),
  })

  // The zoom steps cancel out: 1.25 × 0.8 = 1.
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
    // Returns false for a key it has no use for.
    key({ action, ascii }: KeyEvent): boolean {
      const arrow = action && ARROWS[action]
      if (arrow) rotate(0.12 * arrow.right, -0.1 * arrow.down)
      else if (ascii === '+' || ascii === '-') zoom(ascii === '+' ? 1.25 : 0.8)
      else return false
      return true
    },
  }
}

/**
 * The pitch stops 0.001 short of a quarter turn.
 */
const FROM_ABOVE = { yaw: -Math.PI / 2, pitch: Math.PI / 2 - 0.001 }
