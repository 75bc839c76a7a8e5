import {
  type InterferenceLine,
  readInterferencePoint,
} from '../../../../domain/physics/waves/interference.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { measurePill, type PillOptions } from '../../kit/painters/pill.ts'
import { toCanvas } from './marks.ts'
import { phaseDegrees, type RippleTankState, SOURCES, separation } from './settings.ts'
import { cm, formatOrder, shownDifference } from './texts.ts'
import type { TankFace } from './water.ts'

type Plate = { x: number; y: number; width: number; height: number }
type Label = Plate & { text: string; look: PillOptions }

export type TankLabels = ReturnType<typeof layOutLabels>

/**
 * The texts on the water, none over another or over a source, for any place of the probe. The orders of the lines keep
 * their places, and are left out where the probe's texts cover them.
 */
export function layOutLabels(face: TankFace, state: RippleTankState, lines: readonly InterferenceLine[]) {
  const sources = SOURCES.map((key) => around(toCanvas(face.vp, state[key])))
  const fixed = createRoom(face, sources)
  placeNames(face, state, fixed)
  placeCaption(face, state, fixed)
  const orders = createRoom(face, fixed.taken)
  for (const line of lines) placeOrder(face, line, orders)

  return (probe: Point | null): Label[] => {
    if (!probe) return [...fixed.labels, ...orders.labels]
    const reading = createRoom(face, [...fixed.taken, around(toCanvas(face.vp, probe))])
    placeReading(face, state, probe, reading)
    return [...fixed.labels, ...orders.labels.filter(reading.isFree), ...reading.labels]
  }
}

type Room = ReturnType<typeof createRoom>

function createRoom(face: TankFace, obstacles: readonly Plate[]) {
  const taken = [...obstacles]
  const labels: Label[] = []
  const isFree = ({ x, y, width, height }: Plate) =>
    taken.every(
      (other) =>
        x > other.x + other.width ||
        other.x > x + width ||
        y > other.y + other.height ||
        other.y > y + height,
    )
  /** At the first of the middles that is free, and nowhere when none is. With `staysPut`, not pushed in from an edge. */
  function place(text: string, middles: readonly Point[], options: PillOptions, staysPut = false) {
    const look = { ...options, right: 0.8 * face.vp.width }
    const { width, height, cornerFor } = measurePill(face, text, look)
    for (const middle of middles) {
      const corner: Point = [middle[0] - width / 2, middle[1] - height / 2]
      const [x, y] = cornerFor(corner)
      const plate = { x, y, width, height }
      if ((staysPut && (x !== corner[0] || y !== corner[1])) || !isFree(plate)) continue
      taken.push(plate)
      labels.push({ ...plate, text, look })
      return
    }
  }
  return { taken, labels, isFree, place }
}

const around = ([x, y]: Point): Plate => ({ x: x - 8, y: y - 8, width: 16, height: 16 })

function placeCaption({ vp, palette }: TankFace, state: RippleTankState, room: Room) {
  const [lam, a, lead] = [cm(state.lam), cm(separation(state)), phaseDegrees(state)]
  const text =
    vp.width < 460
      ? `λ ${lam} · a ${a} cm · Δφ ${lead}° · ${state.coh ? 'coh.' : 'INCOH.'}`
      : `λ = ${lam} cm · a = ${a} cm · Δφ = ${lead}° · ${state.coh ? 'coherentes' : 'INCOHERENTES'}`
  const corners = [16, vp.height - 16, 64, 96].flatMap((y) => [0, vp.width].map((x): Point => [x, y]))
  room.place(text, corners, { color: palette.texto })
}

function placeNames({ vp, palette }: TankFace, state: RippleTankState, room: Room) {
  for (const key of SOURCES) {
    const [x, y] = toCanvas(vp, state[key])
    const isUpper = key === 'f2' ? state.f2[1] >= state.f1[1] : state.f1[1] > state.f2[1]
    const away = isUpper ? -17 : 17
    const sides = [26, -26].flatMap((dx) =>
      [away, 0, -away, 2 * away, -2 * away].map((dy): Point => [x + dx, y + dy]),
    )
    room.place(key === 'f1' ? 'F₁' : 'F₂', sides, { color: palette[key], size: 12 })
  }
}

/** On its line, near the end that is farthest from the sources. */
function placeOrder({ vp, palette }: TankFace, { tipo, q, tramos, rotulo }: InterferenceLine, room: Room) {
  const piece = tramos.find((points) => points[0] === rotulo || points.at(-1) === rotulo)
  if (!piece) return
  const walk = (piece[0] === rotulo ? piece : piece.toReversed()).map((point) => toCanvas(vp, point))
  const near = walk.filter(([x, y]) => {
    const walked = Math.hypot(x - walk[0]![0], y - walk[0]![1])
    return walked >= 16 && walked <= 140
  })
  const look = { color: palette[tipo], border: palette[tipo], size: 10 }
  room.place(formatOrder(q), near, look, true)
}

function placeReading({ vp, palette }: TankFace, state: RippleTankState, probe: Point, room: Room) {
  const { r1, r2, dr, tipo } = readInterferencePoint(state, ...probe)
  const [x, y] = toCanvas(vp, probe)
  const gap = shownDifference(state, dr)
  const inwards = probe[1] > 0 ? 1 : -1
  const borders = { constructiva: palette.ventral, destructiva: palette.nodal, intermedia: palette.suave }
  room.place(
    `Δr = ${cm(gap)} cm = ${cm(gap / state.lam)} λ · ${state.coh ? tipo : 'fases al azar'}`,
    [25, -25, 40, -40, 55, -55, 70, -70, 90, -90].map((dy): Point => [x, y + inwards * dy]),
    { color: palette.texto, border: borders[state.coh ? tipo : 'intermedia'] },
  )
  for (const key of SOURCES) {
    const [sx, sy] = toCanvas(vp, state[key])
    room.place(
      key === 'f1' ? `r₁ = ${cm(r1)}` : `r₂ = ${cm(r2)}`,
      [0.5, 0.4, 0.6, 0.3, 0.7].flatMap((part) =>
        [-10, 10].map((dy): Point => [sx + part * (x - sx), sy + part * (y - sy) + dy]),
      ),
      { color: palette[key], size: 10 },
    )
  }
}
