/*
 * Puts the texts over the tank: what the probe reads, the names of the sources, a line with the
 * settings and the orders of the interference lines. All go through one writer inside a single
 * labelling pass over the tank's part of the canvas. Points to keep clear are marked in the label
 * room of that pass, and the order of writing decides which texts meet the emptier surface.
 * Positions start in tank centimetres and become pixels through toCanvas.
 */
import {
  type InterferenceLine,
  readInterferencePoint,
} from '../../../../domain/physics/waves/interference.ts'
import { type Label, labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { paintWithLabels } from '../../../../kit/plot/labels/painting.ts'
import { drawName } from '../../kit/painters/captions.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { toCanvas } from './marks.ts'
import { phaseDegrees, type RippleTankState, SOURCES, separation } from './settings.ts'
import { cm, formatOrder, shownDifference } from './texts.ts'
import type { TankFace } from './water.ts'

/** The texts on the water: what the probe reads, the sources, the orders of the lines and the settings. */
export function writeOnWater(
  face: TankFace,
  state: RippleTankState,
  lines: readonly InterferenceLine[],
  probe: Point | null,
): void {
  const { ctx, vp, colors, palette } = face
  const write = (label: Label) => drawName(face, { plate: true, ...label })
  // The screen's panel has its own texts.
  paintWithLabels(ctx, colors, { width: 0.8 * vp.width, height: vp.height }, () => {
    // Both sources are marked before the first text is written, so that the probe's reading, which
    // comes next, already has to respect them.
    for (const key of SOURCES) labelRoom(ctx)?.mark(toCanvas(vp, state[key]), 8)
    if (probe) writeDifference(face, state, probe, write)
    for (const key of SOURCES) {
      // At equal heights F₂ counts as the upper one and F₁ does not (>= against >), so the two
      // names still go to opposite sides.
      const isUpper = key === 'f2' ? state.f2[1] >= state.f1[1] : state.f1[1] > state.f2[1]
      const at = toCanvas(vp, state[key])
      write({
        text: key === 'f1' ? 'F₁' : 'F₂',
        at,
        side: [1, isUpper ? -1 : 1],
        gap: 10,
        reach: 52,
        color: palette[key],
      })
    }
    if (probe) writePaths(face, state, probe, write)
    const [lam, a, lead] = [cm(state.lam), cm(separation(state)), phaseDegrees(state)]
    write({
      text: `λ = ${lam} cm · a = ${a} cm · Δφ = ${lead}° · ${state.coh ? 'coherentes' : 'INCOHERENTES'}`,
      short: `λ ${lam} · a ${a} cm · Δφ ${lead}°`,
      at: [14, vp.height - 14].map((y): Point => [4, y]),
      side: [1, 0],
      gap: 0,
      color: palette.texto,
      size: 11,
      minor: true,
    })
    for (const line of lines) {
      const at = placesFor(face, line)
      // The order sits on its line: no side, no reach, only the places found along the curve. A
      // line too short to offer a place gets no text.
      const look = { side: [0, 0], reach: 0, size: 10, minor: true } as const
      if (at.length) write({ text: formatOrder(line.q), at, color: palette[line.tipo], ...look })
    }
  })
}

/** On its line, near the end that is farthest from the sources. */
function placesFor({ vp }: TankFace, { tramos, rotulo }: InterferenceLine): Point[] {
  // The label point is compared by identity, so it must be the very object that ends one of the
  // pieces, not an equal copy. If no piece has it, the result is an empty list and nothing is
  // written.
  const piece = tramos.find((points) => points[0] === rotulo || points.at(-1) === rotulo) ?? []
  // The walk starts at the label point, so a piece that ends there is turned round. The places
  // kept are 16 to 140 pixels from it in a straight line.
  const walk = (piece[0] === rotulo ? piece : piece.toReversed()).map((point) => toCanvas(vp, point))
  return walk.filter(([x, y]) => {
    const walked = Math.hypot(x - walk[0]![0], y - walk[0]![1])
    return walked >= 16 && walked <= 140
  })
}

function writeDifference(
  { ctx, vp, palette }: TankFace,
  state: RippleTankState,
  probe: Point,
  write: (label: Label) => void,
) {
  const { dr, tipo } = readInterferencePoint(state, ...probe)
  const at = toCanvas(vp, probe)
  // Without a lead the sign is dropped: with λ = 2 and dr = −3 the text reads 3.00 cm = 1.50 λ.
  const gap = shownDifference(state, dr)
  const colors = { constructiva: palette.ventral, destructiva: palette.nodal, intermedia: palette.texto }
  labelRoom(ctx)?.mark(at, 8)
  write({
    text: `Δr = ${cm(gap)} cm = ${cm(gap / state.lam)} λ · ${state.coh ? tipo : 'fases al azar'}`,
    short: `Δr = ${cm(gap / state.lam)} λ`,
    at,
    side: [0, probe[1] > 0 ? 1 : -1],
    gap: 14,
    reach: 70,
    color: colors[state.coh ? tipo : 'intermedia'],
  })
}

function writePaths(
  { vp, palette }: TankFace,
  state: RippleTankState,
  probe: Point,
  write: (label: Label) => void,
) {
  // The candidates lie on the segment from source to probe, the middle first. With the source at x
  // = 40 and the probe at x = 100, the part 0.4 gives 64.
  const { r1, r2 } = readInterferencePoint(state, ...probe)
  const at = toCanvas(vp, probe)
  for (const key of SOURCES) {
    const [sx, sy] = toCanvas(vp, state[key])
    write({
      text: key === 'f1' ? `r₁ = ${cm(r1)}` : `r₂ = ${cm(r2)}`,
      at: [0.5, 0.4, 0.6, 0.3, 0.7].map(
        (part): Point => [sx + part * (at[0] - sx), sy + part * (at[1] - sy)],
      ),
      side: [0, -1],
      color: palette[key],
      size: 10,
    })
  }
}
