import type { KeyEvent } from '../../../../shell/keys/model.ts'
import { snapTo } from '../../kit/fields.ts'
import { createStage } from '../../kit/stage/stage.ts'
import { fractionAt, layOut, separationAt, zonesOf } from './layout.ts'
import { drawPlateCapacitor } from './scene.ts'
import { type CapacitorsLab, FIELDS, type PlateState, type Settings } from './settings.ts'

/** The plate capacitor, whose slab and top plate are moved by hand or with the arrows. */
export function createPlateStage(
  lab: CapacitorsLab,
  first: PlateState,
  change: (changes: Partial<Settings>) => void,
  connect: (modo: Settings['modo']) => void,
) {
  const motion = { time: 0, flow: 0, sense: 1 }
  let state = first
  const stage = createStage(
    'Condensador de placas. Arrastra la lámina (◀ ▶) o la placa de arriba (▲ ▼).',
    () => motion.time,
    (pen, hand) => {
      const { ctx, colors, W, H } = pen
      const layout = layOut({ width: W, height: H }, state)
      const zones = zonesOf(layout)
      const onSlab = hand.offer({
        id: 'slab',
        zone: zones.slab,
        cursor: 'ew-resize',
        drag: (_, right) => change({ f: fractionAt(layout, layout.edge + right) }),
      })
      const onPlate = hand.offer({
        id: 'plate',
        zone: zones.plate,
        drag: (rise) => change({ d: separationAt(layout, layout.top - rise) }),
      })
      drawPlateCapacitor({ pen, ctx, colors, layout, state, onSlab, onPlate, motion })
    },
    [260, 196],
  )
  stage.canvas.classList.add('cap-canvas')
  lab.onDestroy(stage.dispose)

  const clock = lab.clock({
    dt: 1 / 120,
    step(dt) {
      motion.time += dt
      motion.flow -= dt / FLOW_SECONDS
    },
    render() {
      stage.paint()
      if (motion.flow <= 0 && !state.zonaRuptura) clock.pause()
    },
  })

  return {
    ...stage,
    show(next: PlateState) {
      const gained = next.Q - state.Q
      state = next
      stage.redraw()
      if (lab.reducedMotion) return
      if (Math.abs(gained) > 1e-6 * Math.abs(next.Q))
        Object.assign(motion, { flow: 1, sense: Math.sign(gained) })
      if (motion.flow > 0 || next.zonaRuptura) clock.play()
    },
    handleKey({ action }: KeyEvent): boolean {
      if (document.activeElement !== stage.canvas) return false
      const { f, d } = state
      if (action === 'left' || action === 'right')
        change({ f: snapTo(FIELDS.f, f + (action === 'left' ? 0.05 : -0.05)) })
      else if (action === 'up' || action === 'down') {
        const step = Math.max(FIELDS.d.step, 0.05 * d)
        change({ d: snapTo(FIELDS.d, d + (action === 'up' ? step : -step)) })
      } else if (action === 'enter') connect(state.modo === 'V' ? 'Q' : 'V')
      else return false
      return true
    },
  }
}

const FLOW_SECONDS = 0.9
