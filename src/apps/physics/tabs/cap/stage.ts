import { createSurface } from '../../../../kit/plot/surface.ts'
import { Viewport } from '../../../../kit/plot/viewport.ts'
import type { KeyEvent } from '../../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { snapTo } from '../../kit/fields.ts'
import { guardCanvasTouch } from '../../kit/scrolling.ts'
import { fractionAt, type Grip, gripAt, layOut, separationAt } from './layout.ts'
import { drawPlateCapacitor } from './scene.ts'
import { type CapacitorsLab, FIELDS, type PlateState, type Settings } from './settings.ts'

/** The canvas of the plate capacitor, on which the slab and the top plate are moved by hand or with the arrows. */
export function createStage(
  lab: CapacitorsLab,
  first: PlateState,
  change: (changes: Partial<Settings>) => void,
) {
  const canvas = h('canvas.cap-canvas.drawing', {
    tabindex: 0,
    role: 'img',
    'aria-label': 'Condensador de placas. Arrastra la lámina (◀ ▶) o la placa de arriba (▲ ▼).',
  })
  const size = new Viewport({ width: 340, height: 300 })
  const motion = { time: 0, flow: 0, sense: 1 }
  let state = first
  let hover: Grip | null = null
  /** From the edge of what is dragged to the pointer. */
  let grabbed: [dx: number, dy: number] | null = null
  const layout = () => layOut(size, state)
  const surface = createSurface(
    canvas,
    size,
    (ctx, colors) => drawPlateCapacitor({ ctx, colors, layout: layout(), state, hover, motion }),
    { least: [260, 196] },
  )
  lab.onDestroy(surface.dispose)

  const clock = lab.clock({
    dt: 1 / 120,
    step(dt) {
      motion.time += dt
      motion.flow -= dt / FLOW_SECONDS
    },
    render() {
      surface.paint()
      if (motion.flow <= 0 && !state.zonaRuptura) clock.pause()
    },
  })

  function point(grip: Grip | null) {
    if (grip === hover) return
    hover = grip
    canvas.style.cursor = grip ? CURSORS[grip] : ''
    surface.redraw()
  }
  canvas.addEventListener('pointerdown', ({ offsetX, offsetY, pointerId }) => {
    const now = layout()
    point(gripAt(now, offsetX, offsetY))
    if (!hover) return
    grabbed = [offsetX - now.edge, offsetY - now.top]
    canvas.setPointerCapture(pointerId)
    canvas.focus({ preventScroll: true })
  })
  canvas.addEventListener('pointermove', ({ offsetX, offsetY }) => {
    if (!grabbed) point(gripAt(layout(), offsetX, offsetY))
    else if (hover === 'slab') change({ f: fractionAt(layout(), offsetX - grabbed[0]) })
    else change({ d: separationAt(layout(), offsetY - grabbed[1]) })
  })
  canvas.addEventListener('lostpointercapture', () => {
    grabbed = null
  })
  canvas.addEventListener('pointerleave', () => grabbed || point(null))
  guardCanvasTouch(canvas, (x, y) => gripAt(layout(), x, y) !== null)

  return {
    canvas,
    show(next: PlateState) {
      const gained = next.Q - state.Q
      state = next
      surface.redraw()
      if (lab.reducedMotion) return
      if (Math.abs(gained) > 1e-6 * Math.abs(next.Q))
        Object.assign(motion, { flow: 1, sense: Math.sign(gained) })
      if (motion.flow > 0 || next.zonaRuptura) clock.play()
    },
    handleKey({ action }: KeyEvent): boolean {
      if (document.activeElement !== canvas) return false
      const { f, d } = state
      if (action === 'left' || action === 'right')
        change({ f: snapTo(FIELDS.f, f + (action === 'left' ? 0.05 : -0.05)) })
      else if (action === 'up' || action === 'down') {
        const step = Math.max(FIELDS.d.step, 0.05 * d)
        change({ d: snapTo(FIELDS.d, d + (action === 'up' ? step : -step)) })
      } else return false
      return true
    },
  }
}

const FLOW_SECONDS = 0.9
const CURSORS = { plate: 'ns-resize', slab: 'ew-resize' }
