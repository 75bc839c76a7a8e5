import { midpoint, type Point } from '../../geometry/points.ts'

/**
 * Two point sources of one wavelength, all lengths in one unit. The order of a point is (r₁ − r₂)/λ + Δφ/2π: whole on the
 * antinodal lines, half on the nodal ones.
 */
export interface InterferenceSetup {
  f1: Point
  f2: Point
  lam: number
  /** Δφ, the lead of the second source, in radians. */
  fase?: number
  /** Whether amplitudes fall as 1/√r. */
  atenua?: boolean
}

export interface Area {
  x0: number
  x1: number
  y0: number
  y1: number
}

/** 1 within a wavelength of the source, and everywhere without attenuation. */
export const waveAmplitude = (r: number, lam: number, atenua = false): number =>
  atenua && r > lam ? Math.sqrt(lam / r) : 1

function pathDifferenceAt(f1: Point, f2: Point, x: number, y: number) {
  // Asked for thousands of times at each move of a source: `Math.hypot` would take most of it.
  const r1 = Math.sqrt((x - f1[0]) ** 2 + (y - f1[1]) ** 2)
  const r2 = Math.sqrt((x - f2[0]) ** 2 + (y - f2[1]) ** 2)
  return { r1, r2, dr: r1 - r2 }
}

export function readInterferencePoint({ f1, f2, lam, fase = 0 }: InterferenceSetup, x: number, y: number) {
  const paths = pathDifferenceAt(f1, f2, x, y)
  const q = paths.dr / lam + turns(fase)
  const off = Math.abs(q - Math.round(q))
  const tipo: 'constructiva' | 'destructiva' | 'intermedia' =
    off <= 0.05 ? 'constructiva' : off >= 0.45 ? 'destructiva' : 'intermedia'
  return { ...paths, q, tipo }
}

/** The orders that sources a distance `a` apart give. One that falls on the axis outside them is flagged, not counted. */
export function countInterferenceLines({ a, lam, fase = 0 }: { a: number; lam: number; fase?: number }) {
  const [reach, lead] = [a / lam, turns(fase)]
  function ordersFrom(offset: number) {
    const inside: number[] = []
    let onAxis = false
    for (let q = Math.floor(lead - reach) - 1 + offset; q <= lead + reach + 1; q++) {
      const beyond = Math.abs(q - lead) - reach
      if (beyond < -1e-9) inside.push(q)
      else onAxis ||= beyond <= 1e-9
    }
    return [inside, onAxis] as const
  }
  const [[qVentrales, ejeVentral], [qNodales, ejeNodal]] = [ordersFrom(0), ordersFrom(0.5)]
  return {
    ventrales: qVentrales.length,
    nodales: qNodales.length,
    qVentrales,
    qNodales,
    ejeVentral,
    ejeNodal,
  }
}

/** The pieces of the line r₁ − r₂ = D that lie in the area. */
function traceHyperbolaBranches(f1: Point, f2: Point, D: number, area: Area, samples = 480): Point[][] {
  const c = Math.hypot(f2[0] - f1[0], f2[1] - f1[1]) / 2
  if (!(Math.abs(D) / 2 < c * (1 - 1e-9))) return []
  const [ux, uy] = [(f2[0] - f1[0]) / (2 * c), (f2[1] - f1[1]) / (2 * c)]
  const [ox, oy] = midpoint(f1, f2)
  const B = Math.sqrt(c ** 2 - (D / 2) ** 2)
  const farthest = Math.hypot(Math.max(ox - area.x0, area.x1 - ox), Math.max(oy - area.y0, area.y1 - oy))
  const end = Math.asinh(farthest / B) + 0.05

  const pieces: Point[][] = [[]]
  for (let k = 0; k <= samples; k++) {
    const tau = end * ((2 * k) / samples - 1)
    const [along, across] = [(D / 2) * Math.cosh(tau), B * Math.sinh(tau)]
    const [x, y] = [ox + ux * along - uy * across, oy + uy * along + ux * across]
    if (x >= area.x0 && x <= area.x1 && y >= area.y0 && y <= area.y1) pieces.at(-1)!.push([x, y])
    else if (pieces.at(-1)!.length) pieces.push([])
  }
  return pieces.filter((piece) => piece.length > 1)
}

export interface InterferenceLine {
  tipo: 'ventral' | 'nodal'
  q: number
  /** r₁ − r₂ on it. */
  D: number
  tramos: Point[][]
  /** Where its order is written: its end farthest from the sources. */
  rotulo: Point | null
}

/** The antinodal lines, then the nodal ones, each by ascending order. */
export function traceInterferenceLines({ f1, f2, lam, fase = 0 }: InterferenceSetup, area: Area) {
  const count = countInterferenceLines({ a: Math.hypot(f2[0] - f1[0], f2[1] - f1[1]), lam, fase })
  const [ox, oy] = midpoint(f1, f2)
  const away = ([x, y]: Point) => Math.hypot(x - ox, y - oy)
  return [...count.qVentrales, ...count.qNodales].map((q): InterferenceLine => {
    const D = (q - turns(fase)) * lam
    const tramos = traceHyperbolaBranches(f1, f2, D, area)
    const ends = tramos.flatMap((piece) => [piece[0]!, piece.at(-1)!]).sort((a, b) => away(b) - away(a))
    return { tipo: Number.isInteger(q) ? 'ventral' : 'nodal', q, D, tramos, rotulo: ends[0] ?? null }
  })
}

export type SampledField = ReturnType<typeof sampleInterferenceField>

/**
 * Each source's wave at the centres of the cells, row by row from the top. At the phase φ it lifts a cell by
 * Cr·cos φ − Ci·sin φ, so that a frame needs no root and no sine of its own for any cell.
 */
export function sampleInterferenceField(
  { f1, f2, lam, atenua }: InterferenceSetup,
  { nx, ny, x0, x1, y0, y1 }: Area & { nx: number; ny: number },
) {
  function sample([sx, sy]: Point) {
    const [Cr, Ci] = [new Float32Array(nx * ny), new Float32Array(nx * ny)]
    for (let row = 0; row < ny; row++) {
      const dy = y1 - ((row + 0.5) * (y1 - y0)) / ny - sy
      for (let column = 0; column < nx; column++) {
        const dx = x0 + ((column + 0.5) * (x1 - x0)) / nx - sx
        const r = Math.sqrt(dx * dx + dy * dy)
        const amplitude = waveAmplitude(r, lam, atenua)
        Cr[row * nx + column] = amplitude * Math.cos((2 * Math.PI * r) / lam)
        Ci[row * nx + column] = -amplitude * Math.sin((2 * Math.PI * r) / lam)
      }
    }
    return { Cr, Ci }
  }
  return { nx, ny, fuentes: [sample(f1), sample(f2)] as const }
}

/** Writes the height of the surface into `out`, with the sources at these phases. */
export function composeInstantField(
  { fuentes: [first, second] }: SampledField,
  [phase1, phase2]: readonly [number, number],
  out: Float32Array,
): void {
  const [cos1, sin1, cos2, sin2] = [Math.cos(phase1), Math.sin(phase1), Math.cos(phase2), Math.sin(phase2)]
  for (let i = 0; i < out.length; i++) {
    out[i] = first.Cr[i]! * cos1 - first.Ci[i]! * sin1 + second.Cr[i]! * cos2 - second.Ci[i]! * sin2
  }
}

/** The mean intensity at heights `ys` of the screen at x. */
export function screenIntensityProfile(
  setup: InterferenceSetup,
  x: number,
  ys: readonly number[],
  coherent: boolean,
): number[] {
  return ys.map((y) => {
    const { r1, r2, q } = readInterferencePoint(setup, x, y)
    const [A1, A2] = [waveAmplitude(r1, setup.lam, setup.atenua), waveAmplitude(r2, setup.lam, setup.atenua)]
    return (A1 ** 2 + A2 ** 2) / 2 + (coherent ? A1 * A2 * Math.cos(2 * Math.PI * q) : 0)
  })
}

/** A bright fringe, and how well the small-angle formula places it; NaN where that does not apply. */
interface ScreenFringe {
  m: number
  y: number
  yAprox: number
  error: number
  valida: boolean
}

/** The bright fringes on the screen at x, from y0 up to y1. */
export function locateScreenFringes(setup: InterferenceSetup, x: number, y0: number, y1: number) {
  const { f1, f2, lam, fase = 0 } = setup
  const orderAt = (y: number) => readInterferencePoint(setup, x, y).q
  const [ox, oy] = midpoint(f1, f2)
  const [distance, gap] = [x - ox, f2[1] - f1[1]]
  const spacing = Math.abs(gap) > 1e-9 * lam && distance > 0 ? (lam * distance) / gap : NaN

  const fringes: ScreenFringe[] = []
  let [high, to] = [y0, orderAt(y0)]
  for (let i = 1; i <= SCREEN_STEPS; i++) {
    const [low, from] = [high, to]
    high = y0 + ((y1 - y0) * i) / SCREEN_STEPS
    to = orderAt(high)
    if (from === to) continue
    for (let m = Math.ceil(Math.min(from, to)) + 0; m <= Math.max(from, to); m++) {
      const y = bisect((y) => orderAt(y) - m, low, high)
      if (fringes.some((other) => other.m === m && Math.abs(other.y - y) < 1e-6 * lam)) continue
      const yAprox = oy + (m - turns(fase)) * spacing
      const error = Math.abs(yAprox - y) / Math.max(Math.abs(y - oy), 0.001 * lam)
      fringes.push({ m, y, yAprox, error, valida: error < 0.05 })
    }
  }
  return fringes.sort((a, b) => a.y - b.y)
}

function bisect(f: (y: number) => number, from: number, to: number): number {
  const sign = Math.sign(f(from))
  let [low, high] = [from, to]
  for (let i = 0; i < 60; i++) {
    const middle = (low + high) / 2
    if (Math.sign(f(middle)) === sign) low = middle
    else high = middle
  }
  return (low + high) / 2
}

const SCREEN_STEPS = 1200
const turns = (angle: number) => angle / (2 * Math.PI)
