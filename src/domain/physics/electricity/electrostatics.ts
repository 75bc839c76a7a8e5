import { demand, positive } from '../checks.ts'

/** N·m²/C² */
export const coulombK = 8.9875517923e9

/** In coulombs. Any unit of length will do, but only metres give volts and N/C. */
export interface PointCharge {
  q: number
  x: number
  y: number
}

export type Box = readonly [x0: number, x1: number, y0: number, y1: number]
type ChargeContribution = ReturnType<typeof chargeContribution>

export interface ChargeField {
  Ex: number
  Ey: number
  E: number
  /** In degrees; NaN where the field is zero. */
  angle: number
  V: number
  parts: ChargeContribution[]
  /** The index of a charge that stands on the point, where all totals are NaN; or −1. */
  singular: number
  zero: boolean
}

/** Field and potential at a point, by superposition. */
export function evaluateChargeField(charges: readonly PointCharge[], x: number, y: number): ChargeField {
  const parts = charges.map((charge) => chargeContribution(charge, x, y))
  // Nearer than the last digits of their places: 10⁻¹⁵ m are a distance, too.
  const singular = parts.findIndex(
    ({ r }, at) => r <= 1e-14 * (Math.hypot(x, y) + Math.hypot(charges[at]!.x, charges[at]!.y)),
  )
  if (singular >= 0) return { Ex: NaN, Ey: NaN, E: NaN, angle: NaN, V: NaN, parts, singular, zero: false }

  const total = (key: 'Ex' | 'Ey' | 'V') => parts.reduce((sum, part) => sum + part[key], 0)
  const largest = (key: 'E' | 'V') => parts.reduce((most, part) => Math.max(most, Math.abs(part[key])), 0)
  /** What is left by rounding alone is nothing. */
  const net = (sum: number, scale: number) => (Math.abs(sum) <= 1e-13 * scale ? 0 : sum)
  const [Ex, Ey] = [net(total('Ex'), largest('E')), net(total('Ey'), largest('E'))]
  const V = net(total('V'), largest('V'))
  const E = Math.hypot(Ex, Ey)
  return E <= 1e-9 * largest('E')
    ? { Ex: 0, Ey: 0, E: 0, angle: NaN, V, parts, singular, zero: true }
    : { Ex, Ey, E, angle: vectorAngleDeg(Ex, Ey), V, parts, singular, zero: false }
}

/** The share of one charge; `dx` and `dy` go from it to the point. */
function chargeContribution(charge: PointCharge, x: number, y: number) {
  const [dx, dy] = [x - charge.x, y - charge.y]
  const r = Math.hypot(dx, dy)
  const V = (coulombK * charge.q) / r
  const [Ex, Ey] = [(V * dx) / r ** 2, (V * dy) / r ** 2]
  return { dx, dy, r, E: Math.abs(V) / r, Ex, Ey, V, angle: vectorAngleDeg(Ex, Ey) }
}

/** Above −180°, up to 180°. Adding 0 keeps a negative zero from giving −180°. */
const vectorAngleDeg = (x: number, y: number): number => (Math.atan2(y + 0, x) * 180) / Math.PI

export function forceOnCharge(q0: number, { Ex, Ey, E }: ChargeField) {
  const [Fx, Fy, F] = [q0 * Ex, q0 * Ey, Math.abs(q0) * E]
  return { Fx, Fy, F, angle: F ? vectorAngleDeg(Fx, Fy) : NaN }
}

/** By default the first vertex is straight above the centre. */
export function placeChargePolygon({
  n,
  R,
  q,
  alternate = false,
  cx = 0,
  cy = 0,
  phase = Math.PI / 2,
}: {
  n: number
  R: number
  q: number
  alternate?: boolean
  cx?: number
  cy?: number
  phase?: number
}): PointCharge[] {
  demand(Number.isInteger(n) && n >= 2 && n <= 24, 'El polígono necesita de 2 a 24 vértices.')
  demand(R > 0 && R < Infinity, 'El radio del polígono debe ser positivo.')
  return Array.from({ length: n }, (_, at) => {
    const angle = phase + (2 * Math.PI * at) / n
    return { q: alternate && at % 2 ? -q : q, x: cx + R * Math.cos(angle), y: cy + R * Math.sin(angle) }
  })
}

/** −q and +q, a distance d apart. This and the next two lie on the x axis, centred on the origin. */
export const placeDipole = ({ q, d }: { q: number; d: number }): PointCharge[] =>
  inLine([-q, q], positive(d, 'La separación'))

export const placeQuadrupole = ({ q, d }: { q: number; d: number }): PointCharge[] =>
  inLine([q, -2 * q, q], positive(d, 'La separación'))

export function placeChargeLine({ n, q, L }: { n: number; q: number; L: number }): PointCharge[] {
  demand(Number.isInteger(n) && n >= 2 && n <= 24, 'La línea necesita de 2 a 24 cargas.')
  return inLine(Array(n).fill(q), positive(L, 'La longitud de la línea') / (n - 1))
}

/** The potentials whose lines are worth drawing in a view of that width, ascending: each twice the one before. */
export function equipotentialLevels(charges: readonly PointCharge[], width: number): number[] {
  const largest = charges.reduce((most, { q }) => Math.max(most, Math.abs(q)), 0)
  const ladder = [0.5, 1, 2, 4, 8, 16, 32, 64].map((times) => (times * coulombK * largest) / width)
  const [plus, minus] = [charges.some(({ q }) => q > 0), charges.some(({ q }) => q < 0)]
  return [
    ...(minus ? ladder.map((level) => -level).reverse() : []),
    ...(plus && minus ? [0] : []),
    ...(plus ? ladder : []),
  ]
}

export type ChargeGrid = ReturnType<typeof sampleChargeGrid>

/**
 * Potential and field strength at the nodes `xs` × `ys`, row by row from the bottom, as `marchingSquares` takes them.
 * On a charge they are not finite.
 */
export function sampleChargeGrid(charges: readonly PointCharge[], box: Box, nx: number, ny: number) {
  const nodes = (from: number, to: number, length: number) =>
    Float64Array.from({ length }, (_, at) => from + ((to - from) * at) / (length - 1))
  const [xs, ys] = [nodes(box[0], box[1], nx), nodes(box[2], box[3], ny)]
  const [V, E] = [new Float64Array(nx * ny), new Float64Array(nx * ny)]
  for (let node = 0; node < nx * ny; node++) {
    let potential = 0
    let Ex = 0
    let Ey = 0
    const nodeX = xs[node % nx]!
    const nodeY = ys[Math.floor(node / nx)]!
    for (const { q, x, y } of charges) {
      const dx = nodeX - x
      const dy = nodeY - y
      const squared = dx * dx + dy * dy
      const share = (coulombK * q) / Math.sqrt(squared)
      potential += share
      Ex += (share * dx) / squared
      Ey += (share * dy) / squared
    }
    V[node] = potential
    E[node] = Math.sqrt(Ex * Ex + Ey * Ey)
  }
  return { V, E, nx, ny, xs, ys, box }
}

const inLine = (charges: number[], gap: number): PointCharge[] =>
  charges.map((q, at) => ({ q, x: (at - (charges.length - 1) / 2) * gap, y: 0 }))
