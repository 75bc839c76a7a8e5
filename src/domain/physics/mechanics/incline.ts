import { writeNumber } from '../../../engines/text/write-number.ts'
import { demand } from '../checks.ts'

/** A block on a rough slope, in SI units and radians. Places, velocities and forces count up the slope from its foot. */
export interface InclineInput {
  m: number
  g?: number
  th: number
  mus: number
  muk: number
  v0?: number
  /** By default, the top. */
  s0?: number
  L: number
  F?: number
  /** The angle of F with the slope; a positive one pulls away from it. */
  phi?: number
  /** Hangs from a string that runs over a pulley at the top. */
  m2?: number
  /** The ends of the track, and what the motion is said to end in when it reaches each. */
  sMin?: number
  sMax?: number
  motivoMin?: TrackEnd
  motivoMax?: TrackEnd
}

export type TrackEnd = 'pie' | 'cima'

/** A stretch of time with one acceleration. */
export interface InclineSegment {
  t0: number
  t1: number
  s0: number
  v0: number
  a: number
  /** The friction. */
  f: number
  tipo: 'reposo' | 'desliza'
  sentido: number
  /** The heat made before it. */
  Q0: number
}

type InclineForces = ReturnType<typeof computeInclineForces>
export type InclineSolution = ReturnType<typeof solveIncline>
export type InclineState = ReturnType<InclineSolution['estado']>

/** The whole motion, until the block rests for good or reaches an end. Throws where the model does not hold. */
export function solveIncline(input: InclineInput) {
  const forces = computeInclineForces(input)
  const { q, N, M, fk, Fpar } = forces
  const { tramos, final } = followBlock(forces)
  /** The potential energy of both bodies gained in each metre. */
  const cU = net(forces.Ppar, -forces.P2)

  function estado(instant: number) {
    const t = Math.min(Math.max(instant, 0), final.t)
    const tramo = tramos.findLastIndex(({ t0 }) => t0 <= t)
    const { t0, s0, v0, a, f, tipo, sentido, Q0 } = tramos[tramo]!
    const fin = instant >= final.t
    const since = t - t0
    const [s, v] = fin ? [final.s, final.v] : [s0 + (v0 + (a * since) / 2) * since, v0 + a * since]
    return { t, s, v, a, f, N, tipo, sentido, tramo, T: q.m2 * (q.g - a), Q: Q0 + fk * Math.abs(s - s0), fin }
  }

  /** ΔK + ΔU + Q = W at every instant. U is 0 at the end of the track where it is least. */
  function energia(instant: number) {
    const { s, v, Q } = estado(instant)
    const [K, U] = [(M * v * v) / 2, cU * (s - (cU >= 0 ? q.sMin : q.sMax))]
    return { K, U, Q, W: Fpar * (s - q.s0), E: K + U }
  }

  return { datos: { ...forces, thc: Math.atan(q.mus), cU }, tramos, final, tFin: final.t, estado, energia, q }
}

function computeInclineForces(input: InclineInput) {
  const q = normalizeInclineInput(input)
  const [P, P2] = [q.m * q.g, q.m2 * q.g]
  const [Ppar, Pperp] = [P * Math.sin(q.th), P * Math.cos(q.th)]
  const [Fpar, Fperp] = [q.F * Math.cos(q.phi), q.F * Math.sin(q.phi)]
  const N = net(Pperp, -Fperp)
  const newtons = (force: number) => `${writeNumber(force, { digits: 4, comma: true }).text} N`
  demand(
    N >= 0,
    `La componente de F hacia fuera del plano (F·sen φ = ${newtons(Fperp)}) supera a m·g·cos θ (${newtons(Pperp)}): el bloque se despega del plano y este modelo ya no vale. Baja F o su ángulo φ.`,
  )
  /** What drives the block before friction. */
  const D = net(P2, Fpar, -Ppar)
  const [fsMax, fk] = [q.mus * N, q.muk * N]
  /** Whether static friction holds the block once it stands still. */
  const holds = Math.sign(D) * net(P2, Fpar, -Ppar, -Math.sign(D) * fsMax) <= 0
  return { P, Ppar, Pperp, Fpar, Fperp, P2, N, D, M: q.m + q.m2, fsMax, fk, holds, q }
}

function normalizeInclineInput(input: InclineInput): Required<InclineInput> {
  const { m, g = 9.81, th, mus, muk, v0 = 0, L, s0 = L, F = 0, phi = 0, m2 = 0, sMin = 0, sMax = L } = input
  const numbers = { m, g, th, mus, muk, v0, s0, L, F, phi, m2, sMin, sMax }
  for (const [key, value] of Object.entries(numbers)) {
    demand(Number.isFinite(value), `El dato «${key}» debe ser un número.`)
  }
  demand(m > 0, 'La masa m del bloque debe ser positiva.')
  demand(g > 0, 'La gravedad g debe ser positiva.')
  demand(th >= 0 && th < Math.PI / 2, 'El ángulo θ del plano debe estar entre 0° y 90° (sin llegar a 90°).')
  demand(mus >= 0 && muk >= 0, 'Los coeficientes de rozamiento no pueden ser negativos.')
  demand(
    muk <= mus,
    'El coeficiente dinámico μₖ no puede ser mayor que el estático μₛ: cuesta más arrancar un bloque que mantenerlo deslizando.',
  )
  demand(L > 0, 'La longitud del plano debe ser positiva.')
  demand(m2 >= 0, 'La masa colgante m₂ no puede ser negativa.')
  demand(
    F >= 0,
    'El módulo de la fuerza F no puede ser negativo (para empujar hacia abajo, cambia su ángulo).',
  )
  demand(sMin <= sMax, 'No cabe el recorrido: el borde de abajo queda por encima del de arriba.')
  demand(
    s0 >= sMin - 1e-12 && s0 <= sMax + 1e-12,
    'La posición inicial debe estar sobre el plano, dentro de su recorrido.',
  )
  const { motivoMin = 'pie', motivoMax = 'cima' } = input
  return { ...numbers, s0: Math.min(sMax, Math.max(sMin, s0)), motivoMin, motivoMax }
}

interface Timeline {
  tramos: InclineSegment[]
  final: { motivo: TrackEnd | 'reposo'; t: number; s: number; v: number }
}

/** There are two segments at most: as μₖ ≤ μₛ, a block that starts from rest never stops again. */
function followBlock({ q, D, M, P2, Fpar, Ppar, fk, holds }: InclineForces): Timeline {
  const tramos: InclineSegment[] = []
  let [t, s, v, Q] = [0, q.s0, q.v0, 0]
  while (v !== 0 || !holds) {
    const sentido = Math.sign(v || D)
    const f = -sentido * fk
    const a = net(P2, Fpar, -Ppar, f) / M
    demand(
      q.m2 === 0 || net(q.g, -a) >= 0,
      'La cuerda se afloja (T < 0) y este modelo ya no vale. Baja F o el rozamiento.',
    )
    const [end, motivo] = sentido > 0 ? [q.sMax, q.motivoMax] : [q.sMin, q.motivoMin]
    const slide = { t0: t, s0: s, v0: v, a, f, tipo: 'desliza', sentido, Q0: Q } as const
    if (s === end) {
      const empty = { ...slide, t1: t, a: 0, f: 0, sentido: 0 }
      return { tramos: [...tramos, empty], final: { motivo, t, s, v } }
    }
    const squareAtEnd = net(v * v, 2 * a * (end - s))
    if (squareAtEnd >= 0) {
      const vEnd = sentido * Math.sqrt(squareAtEnd)
      const t1 = t + (2 * (end - s)) / (v + vEnd)
      return { tramos: [...tramos, { ...slide, t1 }], final: { motivo, t: t1, s: end, v: vEnd } }
    }
    const run = (-v * v) / (2 * a)
    ;[t, s, v, Q] = [t - v / a, s + run, 0, Q + fk * Math.abs(run)]
    tramos.push({ ...slide, t1: t })
  }
  tramos.push({ t0: t, t1: Infinity, s0: s, v0: 0, a: 0, f: -D, tipo: 'reposo', sentido: 0, Q0: Q })
  return { tramos, final: { motivo: 'reposo', t: Infinity, s, v: 0 } }
}

/** A sum, or 0 when its terms balance but for rounding: or a block in balance would set off, and arrive in years. */
function net(...terms: number[]): number {
  const sum = terms.reduce((total, term) => total + term, 0)
  return Math.abs(sum) <= 1e-12 * terms.reduce((size, term) => size + Math.abs(term), 0) ? 0 : sum
}
