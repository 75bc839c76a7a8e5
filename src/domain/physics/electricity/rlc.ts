import { demand, isPositive } from '../checks.ts'
import { classifyOscillator, naturalResponse, type Regime, slowRate } from '../mechanics/oscillator.ts'

/** A series circuit in ohms, henries and farads. Once validated, an RC circuit has L = 0 and an RL circuit C = ∞. */
export interface RlcCircuit {
  R: number
  L: number
  C: number
  kind: 'rc' | 'rl' | 'rlc'
}

/** A circuit as it is asked about: RLC unless it says otherwise, and without the part that its kind lacks. */
export type RlcInput = Pick<RlcCircuit, 'R'> & Partial<RlcCircuit>

export function validateRlc({ R, L = NaN, C = NaN, kind = 'rlc' }: RlcInput): RlcCircuit {
  demand(R === 0 || isPositive(R), 'La resistencia R debe ser un número ≥ 0.')
  demand(kind === 'rc' || isPositive(L), 'La inductancia L debe ser positiva.')
  demand(kind === 'rl' || isPositive(C), 'La capacidad C debe ser positiva.')
  demand(
    kind === 'rlc' || R > 0,
    `En un circuito ${kind.toUpperCase()} la resistencia debe ser positiva (con R = 0 no hay constante de tiempo).`,
  )
  return { R, L: kind === 'rc' ? 0 : L, C: kind === 'rl' ? Infinity : C, kind }
}

/** The natural response. What only a second-order circuit has is NaN for RC and RL. */
export interface RlcRegimeInfo {
  regime: Regime | 'rc' | 'rl'
  alpha: number
  w0: number
  wd: number
  beta: number
  Q: number
  /** Of the slowest exponential. */
  tau: number
  /** A stretch of time that shows the response well. A slow decay outlasts it: see `transientEnd`. */
  settle: number
}

/**
 * After this time less than 1 % of the transient is left; never, without resistance. It is 5τ, and up to 7τ near
 * critical damping, where the slowest exponential starts far above the step.
 */
export function transientEnd({ regime, alpha, w0, wd, beta, tau }: RlcRegimeInfo): number {
  if (regime === 'critico') return 7 * tau
  const start = regime === 'sub' ? w0 / wd : regime === 'sobre' ? (alpha + beta) / (2 * beta) : 1
  return Math.min(7, Math.max(5, Math.log(100 * start))) * tau
}

export function analyzeRlcRegime(circuit: RlcInput): RlcRegimeInfo {
  const { R, L, C, kind } = validateRlc(circuit)
  if (kind !== 'rlc') {
    const tau = kind === 'rc' ? R * C : L / R
    return { regime: kind, alpha: NaN, w0: NaN, wd: NaN, beta: NaN, Q: NaN, tau, settle: 5 * tau }
  }
  const [alpha, w0] = [R / (2 * L), 1 / Math.sqrt(L * C)]
  const { regime, wd, kappa: beta } = classifyOscillator(alpha, w0)
  const tau = 1 / (regime === 'sobre' ? slowRate(alpha, w0, beta) : alpha)
  const period = (2 * Math.PI) / wd
  const settle = {
    libre: 4 * period,
    sub: Math.max(2 * period, Math.min(5 * tau, 12 * period)),
    critico: 7 * tau,
    sobre: 5 * tau,
  }[regime]
  return { regime, alpha, w0, wd, beta, Q: (w0 * L) / R, tau, settle }
}

/** A constant source E switched on at t = 0. In an RL circuit, `q` is the charge that has flowed. */
export function solveRlcDc(input: RlcInput & { E?: number; q0?: number; i0?: number }) {
  const circuit = validateRlc(input)
  const info = analyzeRlcRegime(circuit)
  const [E, q0, i0] = [input.E || 0, input.q0 || 0, input.i0 || 0]
  const [qf, iF] = circuit.kind === 'rl' ? [NaN, E / circuit.R] : [circuit.C * E, 0]
  const steady: Flow = (t) => (circuit.kind === 'rl' ? [iF * t, iF] : [qf, 0])
  const flow = startingFrom(info, steady, q0, i0)
  return { info, qf, iF, at: (t: number) => voltages(circuit, E, ...flow(t)) }
}

/** A phasor P stands for the signal P.re·sin ωt + P.im·cos ωt. */
export interface ComplexValue {
  re: number
  im: number
}

/** With the source V₀·sin(2πft). */
type AcInput = RlcInput & { V0: number; f: number }

/** The steady state. `phi` is the angle by which the voltage leads the current. */
export function solveRlcAc(input: AcInput) {
  const { R, L, C } = validateRlc(input)
  const { V0, f } = input
  demand(isPositive(f), 'La frecuencia f debe ser positiva.')
  demand(isPositive(V0), 'La amplitud V₀ debe ser positiva.')
  const { w, XL, XC, X } = reactances(L, C, f)
  demand(R > 0 || X !== 0, 'Con R = 0 y en resonancia la impedancia es 0: la corriente no tendría límite.')

  const Z = Math.hypot(R, X)
  const I0 = V0 / Z
  const [fp, S] = [R / Z, (V0 * I0) / 2]
  const I = { re: I0 * fp, im: (-I0 * X) / Z }
  /** The voltage across an impedance re + j·im. */
  const across = (re: number, im: number) => ({ re: I.re * re - I.im * im, im: I.re * im + I.im * re })
  const fasores = { V: { re: V0, im: 0 }, I, VR: across(R, 0), VL: across(0, XL), VC: across(0, -XC) }
  const caracter: 'inductivo' | 'capacitivo' | 'resistivo' =
    Math.abs(X) <= 1e-12 * Z ? 'resistivo' : X > 0 ? 'inductivo' : 'capacitivo'
  return {
    w,
    f,
    XL,
    XC,
    X,
    Z,
    Zc: { re: R, im: X },
    phi: Math.atan2(X, R),
    I0,
    Vrms: V0 / Math.SQRT2,
    Irms: I0 / Math.SQRT2,
    P: S * fp,
    S,
    Qr: (S * X) / Z,
    fp,
    caracter,
    fasores,
    at(t: number) {
      const now = ({ re, im }: ComplexValue) => re * Math.sin(w * t) + im * Math.cos(w * t)
      return { v: now(fasores.V), i: now(I), vR: now(fasores.VR), vL: now(fasores.VL), vC: now(fasores.VC) }
    },
  }
}

/** The same source switched on at t = 0, with no charge and no current. */
export function solveRlcAcTransient(input: AcInput) {
  const circuit = validateRlc(input)
  const [st, info] = [solveRlcAc(input), analyzeRlcRegime(circuit)]
  const { re, im } = st.fasores.I
  const steady: Flow = (t) => {
    const [sin, cos] = [Math.sin(st.w * t), Math.cos(st.w * t)]
    return [(im * sin - re * cos) / st.w, re * sin + im * cos]
  }
  const flow = startingFrom(info, steady, 0, 0)
  return { st, info, at: (t: number) => voltages(circuit, input.V0 * Math.sin(st.w * t), ...flow(t)) }
}

/** The resonance of an RLC circuit and its half-power frequencies, in Hz; null for RC and RL. */
export function rlcResonance(circuit: RlcInput): { f0: number; f1: number; f2: number; Q: number } | null {
  const { alpha, w0, Q } = analyzeRlcRegime(circuit)
  if (Number.isNaN(w0)) return null
  const upper = Math.hypot(alpha, w0) + alpha
  const hertz = (w: number) => w / (2 * Math.PI)
  return { f0: hertz(w0), f1: hertz(w0 ** 2 / upper), f2: hertz(upper), Q }
}

export function rlcCurrentAmplitude(circuit: RlcInput, V0: number, f: number): number {
  const { R, L, C } = validateRlc(circuit)
  return V0 / Math.hypot(R, reactances(L, C, f).X)
}

function reactances(L: number, C: number, f: number) {
  const w = 2 * Math.PI * f
  const [XL, XC] = [w * L, C === Infinity ? 0 : 1 / (w * C)]
  // A resonance frequency typed with seven digits is the resonance.
  return { w, XL, XC, X: Math.abs(XL - XC) <= 1e-6 * (XL + XC) ? 0 : XL - XC }
}

type Flow = (t: number) => [q: number, i: number]

/** A steady flow, and the natural response that makes it start as given. The current of an RC circuit is not free. */
function startingFrom({ regime, tau, alpha, w0 }: RlcRegimeInfo, steady: Flow, q0: number, i0: number): Flow {
  const [dq, di] = [q0 - steady(0)[0], i0 - steady(0)[1]]
  const natural: Flow = (t) => {
    if (regime === 'rc') return [dq * Math.exp(-t / tau), (-dq / tau) * Math.exp(-t / tau)]
    if (regime === 'rl') return [dq - di * tau * Math.expm1(-t / tau), di * Math.exp(-t / tau)]
    return naturalResponse(alpha, w0, dq, di, t)
  }
  return (t) => {
    const [lasting, passing] = [steady(t), natural(t)]
    return [lasting[0] + passing[0], lasting[1] + passing[1]]
  }
}

function voltages({ R, C, kind }: RlcCircuit, v: number, q: number, i: number) {
  const [vR, vC] = [R * i, kind === 'rl' ? 0 : q / C]
  return { v, q, i, vR, vC, vL: kind === 'rc' ? 0 : v - vR - vC }
}
