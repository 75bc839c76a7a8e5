/** A circuit going forward in time, with ideal op-amps or with real ones. */
import { solveLinearSystem } from '../../linear-algebra/lu.ts'
import type { SignalGenerator } from '../electricity/signal.ts'
import type { Circuit, Nodes } from './circuits.ts'
import type { OpAmpModel } from './configurations.ts'

export const [FREE, SLEWING, SATURATED] = [0, 1, 2]

export interface Moment extends Nodes {
  u: number[]
  /** The op-amps' outputs. */
  y: number[]
  /** The worst that any op-amp suffers: `FREE`, `SLEWING` or `SATURATED`. */
  lim: number
}

export interface Run {
  /** Setting it skips time, and keeps the state. */
  t: number
  /** What the circuit does at `t`; at a jump, just after it. */
  now(): Moment
  /** Takes one step, no further than `limit`. The inputs must be smooth on the way. */
  step(limit: number): void
  state(): number[]
}

/** `nudge` is a time far shorter than anything that the inputs do. */
export function createIdealRun(circuit: Circuit, inputs: SignalGenerator[], z0: number, nudge: number): Run {
  const at = (t: number) => inputs.map(({ v }) => v(t))
  let [z, y] = [z0, [] as number[]]
  const run: Run = {
    t: 0,
    state: () => [z],
    now() {
      const u = at(run.t + nudge)
      // The instant that the nudge skips counts too, where the capacitor follows its input closely.
      const held = advanced(z, u[0]! - nudge * inputs[0]!.dv(run.t + nudge), u[0]!, nudge)
      y = circuit.ideal(
        u,
        inputs.map(({ dv }) => dv(run.t + nudge)),
        held,
        y,
      )
      const nodes = circuit.nodes(u, y, held)
      if (circuit.idealOutput) nodes.out.vo = circuit.idealOutput(u)
      return { ...nodes, u, y, lim: FREE }
    },
    step(limit) {
      const [{ v }, h] = [inputs[0]!, limit - run.t]
      const slope = h > 4 * nudge ? (v(limit - nudge) - v(run.t + nudge)) / (h - 2 * nudge) : 0
      const start = v(run.t + nudge) - slope * nudge
      z = advanced(z, start, start + slope * h, h)
      run.t = limit
    },
  }

  /** Exact for an input that goes straight from u0 to u1, however short the time constant. */
  function advanced(from: number, u0: number, u1: number, h: number): number {
    if (!circuit.capacitor) return 0
    const { gain, decay } = circuit.capacitor
    if (!Number.isFinite(decay)) return u1
    const x = decay * h
    const mean = x < 1e-4 ? 1 - x / 2 + (x * x) / 6 : -Math.expm1(-x) / x
    const ramp = x < 1e-4 ? 1 / 2 - x / 6 + (x * x) / 24 : (1 - mean) / x
    return from * Math.exp(-x) + gain * h * (u0 * mean + (u1 - u0) * ramp)
  }
  return run
}

/**
 * Rosenbrock's method of two stages (Verwer and others, 1999), which is stable however fast the op-amp is. Each step's
 * error stays below `tol` times `scale` plus the state. `start` holds the op-amps' outputs, then the capacitor's voltage.
 *
 * `swing` is a wave of the first input that the capacitor follows. It is taken out of both: a derivator would amplify
 * the least error in following it into a ringing that is not there.
 */
export function createRealRun(
  circuit: Circuit,
  inputs: SignalGenerator[],
  { A0, GBW, SR, Vsat }: OpAmpModel,
  start: number[],
  { nudge, scale, tol, swing }: { nudge: number; scale: number; tol: number; swing?: SignalGenerator },
): Run {
  const count = start.length - (circuit.capacitor ? 1 : 0)
  // Both values damp what is stiff. The smaller follows a ringing loop far more closely; the larger is safer with diodes.
  const gamma = circuit.capacitor ? 1 - Math.SQRT1_2 : 1 + Math.SQRT1_2
  const pole = (2 * Math.PI * GBW) / A0
  const at = (t: number) => inputs.map(({ v }) => v(t) - (swing?.v(t) ?? 0))
  const swingRate = (t: number) => swing?.dv(t) ?? 0
  let state = swing ? start.with(count, start[count]! - swing.v(0)) : start
  let proposed = Number.POSITIVE_INFINITY
  let known: ReturnType<typeof evaluate> | undefined
  let knownAt = Number.NaN

  /** `wanted` are the rates without limits. */
  function evaluate(u: number[], x: number[], t = run.t) {
    const nodes = circuit.nodes(u, x, x[count] ?? 0)
    const wanted = x.map((value, j) =>
      j < count ? pole * (A0 * nodes.vd[j]! - value) : nodes.dz! - swingRate(t),
    )
    const limits = wanted.map((rate, j) =>
      j >= count ? FREE : Math.sign(rate) * x[j]! >= Vsat ? SATURATED : Math.abs(rate) > SR ? SLEWING : FREE,
    )
    const rates = wanted.map((rate, j) =>
      limits[j] === FREE ? rate : limits[j] === SLEWING ? Math.sign(rate) * SR : 0,
    )
    return { nodes, u, wanted, limits, rates }
  }
  function current() {
    if (!known || knownAt !== run.t) [known, knownAt] = [evaluate(at(run.t + nudge), state), run.t]
    return known
  }

  const run: Run = {
    t: 0,
    state: () => state,
    now() {
      const { nodes, limits } = current()
      const u = inputs.map(({ v }) => v(run.t + nudge))
      return { ...nodes, u, y: state.slice(0, count), lim: Math.max(...limits) }
    },
    step(limit) {
      const { u, wanted, limits, rates } = current()
      // A rate at its limit depends on nothing.
      const slopes = (nearby: number[], distance: number) =>
        nearby.map((rate, i) => (limits[i] ? 0 : (rate - wanted[i]!) / distance))
      const columns = state.map((value, j) => slopes(evaluate(u, state.with(j, value + DELTA)).wanted, DELTA))
      const du = inputs.map(({ dv }) => dv(run.t + nudge) - swingRate(run.t + nudge))
      const instant =
        (DELTA * (Math.min(1, Math.max(...u.map(Math.abs))) || 1e-3)) / Math.max(...du.map(Math.abs))
      const drive = Number.isFinite(instant)
        ? slopes(
            evaluate(
              u.map((value, k) => value + instant * du[k]!),
              state,
            ).wanted,
            instant,
          )
        : state.map(() => 0)
      if (swing) drive[count]! -= (swingRate(run.t + 1e3 * nudge) - swingRate(run.t)) / (1e3 * nudge)

      for (let tries = 0; ; tries++) {
        const isLast = proposed >= limit - run.t
        const h = isLast ? limit - run.t : proposed
        // Positive feedback is followed explicitly: an implicit step would balance on the unstable point.
        const W = state.map((_, i) =>
          columns.map((column, j) =>
            i === j ? 1 - gamma * h * Math.min(0, column[i]!) : -gamma * h * column[i]!,
          ),
        )
        const k1 = solveSmall(
          W,
          rates.map((rate, i) => rate + gamma * h * drive[i]!),
        )
        const ahead = evaluate(
          at(run.t + h + (isLast ? -nudge : nudge)),
          state.map((value, i) => value + h * k1[i]!),
          run.t + h,
        ).rates
        const k2 = solveSmall(
          W,
          ahead.map((rate, i) => rate - 2 * k1[i]! - gamma * h * drive[i]!),
        )
        const error = Math.max(
          ...state.map(
            (value, i) => Math.abs((h / 2) * (k1[i]! + k2[i]!)) / (tol * (scale + Math.abs(value))),
          ),
        )
        const fitting = h * Math.min(4, Math.max(0.1, 0.85 / Math.sqrt(error)) || 0.1)
        proposed = isLast && error <= 1 ? Math.max(proposed, fitting) : fitting
        if (!(error <= 1) && tries < 30) continue
        state = state.map((value, i) => {
          const next = value + h * (1.5 * k1[i]! + 0.5 * k2[i]!)
          // An output that is driven into a rail arrives there, and does not creep towards it for ever.
          return i < count && Math.abs(next) >= Vsat * (1 - tol) && next * rates[i]! >= 0
            ? Math.sign(next) * Vsat
            : next
        })
        run.t = isLast ? limit : run.t + h
        known = undefined
        return
      }
    },
  }
  return run
}

const DELTA = 1e-6

/** Most circuits have one or two unknowns, for which a factorisation would be half of a step's work. */
function solveSmall(W: number[][], b: number[]): number[] {
  if (b.length > 2) return solveLinearSystem(W, b) ?? b
  const [upper, lower] = [W[0]!, W[1]]
  if (!lower) return [b[0]! / upper[0]!]
  const determinant = upper[0]! * lower[1]! - upper[1]! * lower[0]!
  return [
    (b[0]! * lower[1]! - upper[1]! * b[1]!) / determinant,
    (upper[0]! * b[1]! - b[0]! * lower[0]!) / determinant,
  ]
}
