import { findConstant } from '../../quantities/constants.ts'

/** kT/e, of a temperature in °C. */
export const thermalVoltage = (T: number) => (findConstant('k_B')!.value / 1.602176634e-19) * (T + 273.15)

/** Shockley's law. Far beyond any real current it goes on along its tangent, so that it stays finite. */
export function createDiode(Is: number, T: number) {
  const VT = thermalVoltage(T)
  return {
    VT,
    current: (v: number) => Is * (v <= 60 * VT ? Math.expm1(v / VT) : Math.exp(60) * (v / VT - 59) - 1),
    /** The drop at which it carries a forward current. */
    drop: (i: number) => VT * Math.log1p(Math.max(0, i) / Is),
  }
}

/**
 * Finds the voltage of a node at which the currents into it, which fall as it rises, add up to nothing. It lies between
 * the voltages around it. Each search starts from the last answer: Newton's steps while they gain, else halving.
 */
export function createNodeSolver(): (net: (v: number) => number, around: number[]) => number {
  let last = 0
  return (net, around) => {
    let [lo, hi] = [Math.min(...around) - 1e-9, Math.max(...around) + 1e-9]
    if (!Number.isFinite(hi - lo)) return Number.NaN
    let v = Math.min(hi, Math.max(lo, last))
    for (let round = 0, before = hi - lo; round < 200; round++) {
      const value = net(v)
      if (value > 0) lo = v
      else hi = v
      const newton = (value * 1e-8) / (value - net(v + 1e-8))
      const step =
        v + newton >= lo && v + newton <= hi && Math.abs(newton) <= before / 2 ? newton : (lo + hi) / 2 - v
      v += step
      before = Math.abs(step)
      if (before <= 1e-13 * (1 + Math.abs(v))) break
    }
    last = v
    return v
  }
}
