import { continuedFractionApprox } from '../../../engines/numeric/closed-form.ts'

type Point = readonly [x: number, y: number]

/** x = A·sin(aωt + δ), y = B·sin(bωt), with δ in radians. */
export interface LissajousModel {
  A: number
  B: number
  a: number
  b: number
  delta: number
  omega: number
}

export const lissajousPoint = ({ A, B, a, b, delta, omega }: LissajousModel, t: number): Point => [
  A * Math.sin(a * omega * t + delta),
  B * Math.sin(b * omega * t),
]

/** a/b = p/q in lowest terms, with the common factor s; null when no denominator up to 100 000 gives it. */
export function approximateRatio(a: number, b: number): { p: number; q: number; s: number } | null {
  // The tolerance is absolute: one relative to the ratio would take π for a fraction.
  const [p, q] = continuedFractionApprox(a / b, 100_000, 1e-11) ?? [0, 0]
  return p >= 1 ? { p, q, s: a / p } : null
}

/** Whether the figure closes and when, and the simple figure that one which is nearly that seems to be, turning. */
export function classifyLissajousRatio(a: number, b: number, omega = 1) {
  const ratio = approximateRatio(a, b)
  const caso: 'sencilla' | 'larga' | 'nocierra' = !ratio
    ? 'nocierra'
    : Math.max(ratio.p, ratio.q) <= 16
      ? 'sencilla'
      : 'larga'
  const T = ratio ? TURN / (omega * ratio.s) : Infinity
  return { caso, ratio, T, cerca: caso === 'sencilla' ? null : nearestSimpleRatio(a, b, omega) }
}

/** One period of the figure, or as much of it as 20 000 points can draw. */
export function lissajousCurve(model: LissajousModel): Point[] {
  const { a, b, omega } = model
  const fastPeriod = TURN / (omega * Math.max(a, b))
  const { T } = classifyLissajousRatio(a, b, omega)
  const swings = Math.min(T / fastPeriod, Number.isFinite(T) ? 400 : 60)
  const count = Math.min(19_999, Math.max(400, Math.ceil(60 * swings)))
  return Array.from({ length: count + 1 }, (_, i) => lissajousPoint(model, (swings * fastPeriod * i) / count))
}

/** The spot stops at two corners and goes back the way it came. */
export function isOpenLissajous({ a, b, delta }: LissajousModel): boolean {
  const ratio = approximateRatio(a, b)
  return !!ratio && Math.abs(Math.sin(ratio.q * delta - ((ratio.q - ratio.p) * Math.PI) / 2)) < 1e-9
}

/** Where a simple figure touches its box, and how often on one upright and one level side; a corner counts ½. */
export function findTangencies({ A, B, a, b, delta }: LissajousModel) {
  const { caso, ratio } = classifyLissajousRatio(a, b)
  if (!ratio || caso !== 'sencilla') return null
  const { p, q } = ratio
  function touches(isUpright: boolean, phase: number) {
    const found: { x: number; y: number; along: number; esquina: boolean }[] = []
    for (let turn = 0; turn < (isUpright ? p : q); turn++) {
      const tau = isUpright ? (phase - delta + TURN * turn) / p : (phase + TURN * turn) / q
      const [x, y] = [Math.sin(p * tau + delta), Math.sin(q * tau)]
      const along = isUpright ? y : x
      if (found.some((other) => Math.abs(other.along - along) < 1e-9)) continue
      found.push({ x: A * x, y: B * y, along, esquina: 1 - Math.abs(along) < 1e-12 })
    }
    return found
  }
  const [right, top] = [touches(true, TURN / 4), touches(false, TURN / 4)]
  const count = (side: typeof right) => side.reduce((sum, { esquina }) => sum + (esquina ? 0.5 : 1), 0)
  const points = [...right, ...top, ...touches(true, -TURN / 4), ...touches(false, -TURN / 4)]
  return { points, nVertical: count(right), nHorizontal: count(top) }
}

export const lissajousSymmetry = (p: number, q: number) =>
  p % 2 === 0 ? 'ejeX' : q % 2 === 0 ? 'ejeY' : 'central'

/** The shape of two equal frequencies; null for any other ratio. */
export function classifyOneToOne({ A, B, a, b, delta }: LissajousModel) {
  const ratio = approximateRatio(a, b)
  if (ratio?.p !== 1 || ratio.q !== 1) return null
  const [sin, cos] = [Math.sin(delta), Math.cos(delta)]
  if (Math.abs(sin) < 1e-9) return { tipo: 'recta', pendiente: (Math.sign(cos) * B) / A } as const
  const isRound = Math.abs(cos) < 1e-9 && Math.abs(A - B) < 1e-9 * A
  return {
    tipo: isRound ? 'circunferencia' : 'elipse',
    sentido: sin > 0 ? 'antihorario' : 'horario',
  } as const
}

/** Of two equal ratios the one in lowest terms comes first, and stays. */
function nearestSimpleRatio(a: number, b: number, omega: number) {
  let best = { p: 0, q: 0, error: Infinity }
  for (let p = 1; p <= 8; p++) {
    for (let q = 1; q <= 8; q++) {
      const error = Math.abs(a / b - p / q) / (p / q)
      if (error < best.error - 1e-15) best = { p, q, error }
    }
  }
  if (best.error > 0.03) return null
  const { p, q } = best
  const rate = Math.abs(q * a - p * b) * omega
  return { p, q, gradosPorSegundo: (360 * rate) / (q * TURN), Tforma: TURN / rate }
}

const TURN = 2 * Math.PI
