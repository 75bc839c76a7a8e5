import { demand, positive } from '../checks.ts'
import { G_STANDARD } from '../gravity.ts'
import { rowById } from '../row-by-id.ts'
import { circleArea, HydroLiquids, P_ATM } from './hydrostatics.ts'

const liquid = (id: string) => ({ ...rowById(HydroLiquids, id), gas: false })
const AIR = { id: 'aire', name: 'Aire', withArticle: 'el aire', rho: 1.204, pv: 0, gas: true } as const

export const PipeFluids = [liquid('agua'), liquid('aceite'), liquid('alcohol'), AIR]
export const ManometerLiquids = [liquid('hg'), liquid('agua'), liquid('aceite'), AIR]
export type Fluid = (typeof PipeFluids)[number]

/** With their coefficients of contraction and of velocity. */
export const OrificeKinds = [
  { id: 'ideal', name: 'Ideal', Cc: 1, Cv: 1 },
  { id: 'afilado', name: 'Borde afilado', Cc: 0.62, Cv: 0.98 },
  { id: 'tubo', name: 'Tubo corto', Cc: 1, Cv: 0.82 },
]

/** The place along a pipe, its inner radius and the height of its axis. Everything here is in SI units. */
export interface PipePoint {
  x: number
  r: number
  z: number
}

/**
 * Ideal flow through a pipe that changes smoothly from point to point. `P1` is the absolute pressure at the first, `pv`
 * the vapour pressure of a liquid.
 */
export function solveBernoulliPipe<Node extends PipePoint>(pipe: {
  nodes: readonly Node[]
  Q: number
  rho: number
  P1: number
  g?: number
  pv?: number
}) {
  const { nodes, Q, rho, P1, g = G_STANDARD, pv = 0 } = pipe
  demand(nodes.length >= 2, 'La tubería necesita al menos dos tramos.')
  for (const [at, { r }] of nodes.entries()) positive(r, `El radio del punto ${at + 1}`)
  positive(rho, 'La densidad')
  demand(Q >= 0 && Q < Infinity, 'El caudal no puede ser negativo.')
  positive(P1, 'La presión de entrada')

  const [first, last] = [nodes[0]!, nodes.at(-1)!]
  const speed = (r: number) => Q / circleArea(2 * r)
  const motionAndHeight = (r: number, z: number) => rho * (speed(r) ** 2 / 2 + g * z)
  const H = P1 + motionAndHeight(first.r, first.z)

  function at(x: number) {
    const next = nodes.findIndex((node, index) => index > 0 && x <= node.x)
    const [from, to] = next < 0 ? [nodes.at(-2)!, last] : [nodes[next - 1]!, nodes[next]!]
    const along = Math.min(1, Math.max(0, (x - from.x) / (to.x - from.x || 1)))
    const blend = (1 - Math.cos(Math.PI * along)) / 2
    const [r, z] = [from.r + (to.r - from.r) * blend, from.z + (to.z - from.z) * blend]
    return { r, z, v: speed(r), P: H - motionAndHeight(r, z) }
  }

  // The points themselves too: a throat is seldom on one of the even samples.
  const samples = Array.from({ length: 401 }, (_, i) => first.x + ((last.x - first.x) * i) / 400)
  let [Pmin, xPmin] = [Infinity, first.x]
  for (const x of [...samples, ...nodes.map(({ x }) => x)].sort((a, b) => a - b)) {
    const { P } = at(x)
    if (P < Pmin) [Pmin, xPmin] = [P, x]
  }
  return {
    /** The energy of a unit of volume, the same everywhere. */
    H,
    at,
    Pmin,
    xPmin,
    /** With the gauge pressure, and the stagnation pressure that a Pitot tube reads. */
    nodes: nodes.map((node) => {
      const { v, P } = at(node.x)
      return { ...node, v, P, Pman: P - P_ATM, P0: P + (rho * v ** 2) / 2, cav: P < pv }
    }),
    cavita: Pmin < pv,
    imposible: Pmin <= 0,
  }
}

/**
 * A Venturi meter read by a U-tube of density `rhom`; `Cd` is its discharge coefficient. With the fluid of the pipe in the
 * U-tube there is no level to read: `dh` is NaN.
 */
export function solveVenturi(meter: {
  D1: number
  D2: number
  rho: number
  rhom: number
  Q: number
  Cd?: number
  g?: number
}) {
  const { rho, rhom, Cd = 1, g = G_STANDARD } = meter
  const A1 = circleArea(positive(meter.D1, 'El diámetro de entrada'))
  const A2 = circleArea(positive(meter.D2, 'El diámetro de la garganta'))
  demand(A2 < A1, 'La garganta debe ser más estrecha que la entrada.')
  positive(rho, 'La densidad del fluido')
  positive(rhom, 'La densidad del líquido del manómetro')
  const contrast = rhom === rho ? Number.NaN : Math.abs(rhom - rho)
  demand(Cd > 0 && Cd <= 1, 'El coeficiente de descarga va de 0 a 1.')

  const Q = Math.max(0, meter.Q)
  const beta = 1 - (A2 / A1) ** 2
  const dP = (rho * (Q / (Cd * A2)) ** 2 * beta) / 2
  const K = Cd * A2 * Math.sqrt((2 * g * contrast) / (rho * beta))
  return {
    A1,
    A2,
    v1: Q / A1,
    v2: Q / A2,
    dP,
    dh: dP / (contrast * g),
    /** The manometer's liquid is the lighter: it hangs upside down over the pipe. */
    invertido: rhom < rho,
    K,
    /** The flow that a difference of levels stands for. */
    Qde: (dh: number) => K * Math.sqrt(Math.max(0, dh)),
  }
}

/** A tank of diameter D drains from H above an orifice of diameter d, which is `y` above the floor. */
export function solveTorricelliTank(tank: {
  H: number
  D: number
  d: number
  y: number
  /** The coefficients of contraction and of velocity. */
  Cc?: number
  Cv?: number
  g?: number
}) {
  const { H, y, Cc = 1, Cv = 1, g = G_STANDARD } = tank
  positive(H, 'La altura del agua')
  const A = circleArea(positive(tank.D, 'El diámetro del tanque'))
  const a = circleArea(positive(tank.d, 'El diámetro del orificio'))
  demand(a < A, 'El orificio debe ser más pequeño que el tanque.')
  demand(y >= 0, 'La altura del orificio sobre el suelo no puede ser negativa.')

  const ratio = (Cc * a) / A
  /** The jet's speed is this times √h, and √h falls at a steady rate. */
  const speedFactor = Cv * Math.sqrt((2 * g) / (1 - ratio ** 2))
  const tVacio = (2 * Math.sqrt(H)) / (ratio * speedFactor)
  const tVuelo = Math.sqrt((2 * y) / g)
  function at(t: number) {
    const h = H * (1 - Math.min(1, Math.max(0, t / tVacio))) ** 2
    const v = speedFactor * Math.sqrt(h)
    return { h, v, Q: Cc * a * v, R: v * tVuelo, tVuelo }
  }
  /** The surface would have to outrun a falling stone: the flow is far from steady, and the model fails. */
  const outrunsFreeFall = tVacio < Math.sqrt((2 * H) / g)
  return { tVacio, Q0: at(0).Q, at, outrunsFreeFall }
}
