/*
 * Builds the canvas of the tank and ties it to the pointer. Each frame takes the phases from the
 * run and paints in layers: water, interference lines, sources, probe, texts and the screen's
 * panel. The lines are kept on a second canvas and drawn afresh only when something they depend on
 * changes. The pointer moves a source through onMueve, or sets a probe held here that callers read
 * through the returned function.
 */
import {
  type InterferenceLine,
  traceInterferenceLines,
} from '../../../../domain/physics/waves/interference.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { attachGrips } from '../../kit/grips.ts'
import { createInstrument, createMemo } from '../../kit/instrument.ts'
import type { Lab } from '../../kit/lab.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { writeOnWater } from './labels.ts'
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
  const overlayMemo = createMemo<readonly InterferenceLine[]>()
  let probe: Point | null = null

  // The callback uses grips, which is assigned further down, so it must not run before that line
  // has been reached.
  const { vp, paint, redraw } = createInstrument(lab, canvas, PALETTE, (face) => {
    const phases = run.phases()
    paintWater(face, phases, grips.isHeld())
    const lines = paintLines(face)
    // The phases come in the order of SOURCES, so the index joins them. With reduced motion the
    // pulse stays at 0.6.
    for (const [at, key] of SOURCES.entries()) {
      drawSource(
        face,
        state,
        key,
        lab.reducedMotion ? 0.6 : 0.5 + 0.5 * Math.cos(phases[at]!),
        grips.isHeld() && grips.pointed() === key,
      )
    }
    if (probe) drawProbe(face, state, probe)
    writeOnWater(face, state, lines, probe)
    drawScreenPanel(face, run.readScreen(), state.vista === 'inst')
  })

  function paintLines(face: TankFace): readonly InterferenceLine[] {
    const { width, height } = canvas
    const { f1, f2, lam, fase, coh, lineas } = state
    // Lists what the lines depend on, the canvas size in device pixels included. Time is not in
    // it, so a running wave does not trace them again.
    const lines = overlayMemo([f1, f2, lam, fase, coh, lineas, width, height], () => {
      const lines = lineas && coh ? traceInterferenceLines(state, TANK) : []
      // Setting the size clears the canvas and resets its transform, so the transform has to be
      // copied after it.
      const ctx = Object.assign(overlay, { width, height }).getContext('2d')!
      ctx.setTransform(face.ctx.getTransform())
      drawLines({ ...face, ctx }, lines)
      return lines
    })
    if (lineas && coh) face.ctx.drawImage(overlay, 0, 0, vp.width, vp.height)
    return lines
  }

  const grips = attachGrips(
    canvas,
    (x, y) => {
      const away = (key: SourceKey) => {
        const [sx, sy] = toCanvas(vp, state[key])
        return Math.hypot(x - sx, y - sy)
      }
      const id: SourceKey = away('f1') < away('f2') ? 'f1' : 'f2'
      // The starting place is fixed when the grip is picked, and dx and dy are added to it. On a
      // width of 320, 32 pixels are 4 cm, and downward means a smaller y.
      const [fromX, fromY] = state[id]
      const drag = (dx: number, dy: number) =>
        onMueve(id, fromX + (40 * dx) / vp.width, fromY - (24 * dy) / vp.height)
      // Farther than this from both sources there is no grip, and the pointer just probes.
      return away(id) <= REACH_PX ? { id, cursor: 'grab', drag } : undefined
    },
    redraw,
  )
  function setProbe(place: Point | null) {
    // A place over the panel or off the tank clears the probe. It is stored before onLectura, so
    // that a listener already reads the new one.
    probe = place && place[0] >= 0 && place[0] <= TANK.x1 && Math.abs(place[1]) <= TANK.y1 ? place : null
    onLectura()
    redraw()
  }
  // The inverse of toCanvas: on 320 by 192 the pixel (160, 96) is the point (20, 0). While a
  // source is held there is no probe.
  const follow = ({ offsetX, offsetY }: PointerEvent) =>
    setProbe(grips.isHeld() ? null : [(40 * offsetX) / vp.width, 12 - (24 * offsetY) / vp.height])
  canvas.addEventListener('pointerdown', follow)
  canvas.addEventListener('pointermove', follow)
  canvas.addEventListener('pointercancel', () => setProbe(null))
  // Only a mouse clears the probe on leaving. A finger leaves whenever it is lifted, and its
  // reading should remain.
  canvas.addEventListener('pointerleave', ({ pointerType }) => pointerType === 'mouse' && setProbe(null))

  return { canvas, pinta: paint, pide: redraw, probe: () => probe }
}

const REACH_PX = 20
