import { traceInterferenceLines } from '../../../../domain/physics/waves/interference.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { createInstrument, createMemo } from '../../kit/instrument.ts'
import type { Lab } from '../../kit/lab.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { drawPill } from '../../kit/painters/pill.ts'
import { guardCanvasTouch } from '../../kit/scrolling.ts'
import { layOutLabels, type TankLabels } from './labels.ts'
import { drawLines, drawProbe, drawSource, toCanvas } from './marks.ts'
import type { TankRun } from './run.ts'
import { drawScreenPanel } from './screen.ts'
import { type FIELDS, SOURCES, type SourceKey, TANK } from './settings.ts'
import { createWater, PALETTE, type TankFace } from './water.ts'

/** The tank and its screen. The pointer drags a source, and anywhere else it is a probe. */
export function createRippleTankView(
  lab: Lab<typeof FIELDS>,
  run: TankRun,
  { onMueve, onLectura }: { onMueve(key: SourceKey, x: number, y: number): void; onLectura(): void },
) {
  const { settings: state } = lab
  const canvas = h('canvas.rp-canvas', { tabindex: 0, role: 'img' })
  const paintWater = createWater(state)
  const overlay = document.createElement('canvas')
  const overlayMemo = createMemo<TankLabels>()
  let held: { key: SourceKey; offset: Point } | null = null
  let probe: Point | null = null

  const { vp, paint, redraw } = createInstrument(lab, canvas, PALETTE, (face) => {
    const phases = run.phases()
    paintWater(face, phases, held !== null)
    const labelsWith = paintLines(face)
    for (const [at, key] of SOURCES.entries()) {
      drawSource(
        face,
        state,
        key,
        lab.reducedMotion ? 0.6 : 0.5 + 0.5 * Math.cos(phases[at]!),
        held?.key === key,
      )
    }
    if (probe) drawProbe(face, state, probe)
    for (const { text, x, y, look } of labelsWith(probe)) drawPill(face, text, [x, y], look)
    drawScreenPanel(face, run.readScreen(), state.vista === 'inst')
  })

  function paintLines(face: TankFace): TankLabels {
    const { width, height } = canvas
    const { f1, f2, lam, fase, coh, lineas } = state
    const labels = overlayMemo([f1, f2, lam, fase, coh, lineas, width, height], () => {
      const lines = lineas && coh ? traceInterferenceLines(state, TANK) : []
      const ctx = Object.assign(overlay, { width, height }).getContext('2d')!
      ctx.setTransform(face.ctx.getTransform())
      drawLines({ ...face, ctx }, lines)
      return layOutLabels(face, state, lines)
    })
    if (lineas && coh) face.ctx.drawImage(overlay, 0, 0, vp.width, vp.height)
    return labels
  }

  function sourceAt(x: number, y: number, reach: number): SourceKey | null {
    const away = (key: SourceKey) => {
      const [sx, sy] = toCanvas(vp, state[key])
      return Math.hypot(x - sx, y - sy)
    }
    const nearest: SourceKey = away('f1') < away('f2') ? 'f1' : 'f2'
    return away(nearest) <= reach ? nearest : null
  }
  const sourceUnder = (event: PointerEvent) =>
    sourceAt(event.offsetX, event.offsetY, event.pointerType === 'mouse' ? 15 : TOUCH_PX)
  const placeOf = ({ offsetX, offsetY }: PointerEvent): Point => [
    (40 * offsetX) / vp.width,
    12 - (24 * offsetY) / vp.height,
  ]

  function setProbe(place: Point | null) {
    probe = place && place[0] >= 0 && place[0] <= TANK.x1 && Math.abs(place[1]) <= TANK.y1 ? place : null
    onLectura()
    redraw()
  }
  function release() {
    held = null
    redraw()
  }
  guardCanvasTouch(canvas, (x, y) => sourceAt(x, y, TOUCH_PX) !== null)
  canvas.addEventListener('pointerdown', (event) => {
    canvas.setPointerCapture(event.pointerId)
    const [key, [x, y]] = [sourceUnder(event), placeOf(event)]
    held = key && { key, offset: [state[key][0] - x, state[key][1] - y] }
    setProbe(held ? null : [x, y])
  })
  canvas.addEventListener('pointermove', (event) => {
    const [x, y] = placeOf(event)
    canvas.style.cursor = held ? 'grabbing' : sourceUnder(event) ? 'grab' : ''
    if (held) onMueve(held.key, x + held.offset[0], y + held.offset[1])
    else setProbe([x, y])
  })
  canvas.addEventListener('pointerup', release)
  canvas.addEventListener('pointercancel', () => {
    release()
    setProbe(null)
  })
  canvas.addEventListener('pointerleave', ({ pointerType }) => pointerType === 'mouse' && setProbe(null))

  return { canvas, pinta: paint, pide: redraw, probe: () => probe }
}

const TOUCH_PX = 24
