/** What an oscilloscope would record of a circuit, sweep after sweep. */
import {
  createSignalGenerator,
  longestPeriod,
  periodOf,
  type Signal,
  type SignalGenerator,
} from '../electricity/signal.ts'
import { type Circuit, createCircuit } from './circuits.ts'
import type { Choice, OpAmpModel, Values } from './configurations.ts'
import { createIdealRun, createRealRun, type Moment, type Run } from './runs.ts'

export interface Experiment extends Choice {
  values: Values
  signals: Signal[]
  opamp: OpAmpModel
  real: boolean
  /** The length of a sweep, in seconds. */
  window: number
}

export const SAMPLES = 700

/** The samples, and the least and greatest value between each and the one before. NaN where there is none. */
export type Trace = Record<'value' | 'lo' | 'hi', Float64Array>

export interface SweepRecord {
  /** By channel: `u0`, `u1`…, `vo`, and the extra ones. */
  traces: Record<string, Trace>
  /** One for each sample that was reached. They are fewer when the work ran out. */
  moments: Moment[]
  /** For each of those, the worst limit since the one before. */
  lim: Uint8Array
  /** The largest output of any op-amp, without its sign. */
  peak: number
  /** How often each channel changed its sign. */
  crossings: Record<string, number>
}

export interface Sweep {
  ideal: SweepRecord
  real?: SweepRecord
}

/** The steps that one sweep of one run may take, the way to its trigger included. */
const BUDGET = 120_000

/** `next` gives a sweep each time, for `runInSlices`. Steps are at most a `fineness`-th of the quickest smooth wave. */
export function createOpAmpSimulator(experiment: Experiment, { tol = 1e-4, fineness = 400 } = {}) {
  const { values, signals, opamp, window } = experiment
  const circuit = createCircuit(experiment, values, opamp.Vsat)
  const period = longestPeriod(signals)
  const isPeriodic = Number.isFinite(period)
  const inputs = signals.map((signal, k) =>
    createSignalGenerator(
      signal,
      11 + 7 * k,
      Number.isFinite(periodOf(signal)) ? undefined : 200 / (isPeriodic ? 2 * period : window),
    ),
  )
  const quickest = Math.min(...signals.map(periodOf), isPeriodic ? period : window)
  const smooth = Math.min(
    ...signals.filter(({ forma }) => forma !== 'cuadrada').map(periodOf),
    isPeriodic ? period : window,
  )
  const longestStep = smooth / Math.max(24, Math.min(fineness, (BUDGET * smooth) / (2 * window)))
  const nudge = 1e-9 * quickest
  const drifts = circuit.capacitor?.decay === 0 && signals[0]!.offset !== 0
  const z0 = drifts ? 0 : startingCharge(circuit, signals[0]!, nudge)
  const ideal = createIdealRun(circuit, inputs, z0, nudge)
  const size = Math.max(...signals.map(({ A, offset, ruido }) => A + Math.abs(offset) + ruido))
  const scale = errorScale(experiment, size)
  const unity = 2 * Math.PI * opamp.GBW
  /** A linear circuit without a capacitor, whose only memory is its op-amps' lag. */
  const isAmplifier = circuit.noiseGain !== undefined
  const forgetting = 5 * Math.max(Math.min(circuit.noiseGain ?? 1, opamp.A0) / unity, ringingTime(experiment))
  const real = experiment.real ? startReal() : undefined
  const isImpulsive =
    circuit.capacitor?.decay === Number.POSITIVE_INFINITY &&
    signals[0]!.forma === 'cuadrada' &&
    signals[0]!.A > 0
  let end: number | undefined
  let isSettled = true

  function startReal(): Run {
    const swing =
      experiment.id === 'derivador' && signals[0]!.forma === 'seno'
        ? createSignalGenerator({ ...signals[0]!, offset: 0, ruido: 0 })
        : undefined
    const from = (state: number[], sources = inputs) =>
      createRealRun(circuit, sources, opamp, state, { nudge, tol, scale, swing })
    const outputs = ideal.now().y.map((y) => Math.max(-opamp.Vsat, Math.min(opamp.Vsat, y)) || 0)
    if (circuit.capacitor) return from([...outputs, experiment.id === 'integrador' ? -outputs[0]! : z0])
    if (isPeriodic && !isAmplifier) return from(outputs)

    // Where the offsets alone leave it: with a finite gain, or an inner rail, that is not the ideal output.
    const offsets = signals.map((signal) => createSignalGenerator({ ...signal, forma: 'continua', ruido: 0 }))
    const resting = from(outputs, offsets)
    const long = (40 * opamp.A0) / unity + (4 * opamp.Vsat) / opamp.SR
    for (let left = 3000; left > 0 && resting.t < long; left--) resting.step(long)
    const run = from(resting.state().map((y) => (Math.abs(y) < 1e-12 * scale ? 0 : y)))
    // An output that cannot keep up passes there a quarter into the cycle, and may never find its centre from elsewhere.
    if (isPeriodic) run.t = inputs[signals.map(periodOf).indexOf(quickest)]!.trigger(0) + quickest / 4
    return run
  }

  /** Leaves out as much of the way to `start` as the run would have forgotten by then, in whole cycles. */
  function skipTowards(run: Run, start: number) {
    if (!isAmplifier) return
    if (run === ideal) run.t = start
    else run.t += quickest * Math.max(0, Math.floor((start - run.t - 2 * forgetting) / quickest) - 20)
  }

  /** Goes to `target`, telling `see` of every step. False when the budget ends first. */
  function* advance(
    run: Run,
    target: number,
    budget: { left: number },
    see?: (moment: Moment) => void,
  ): Generator<void, boolean> {
    while (target - run.t > nudge) {
      if (budget.left-- <= 0) return false
      const corner = Math.min(...inputs.map(({ nextBreak }) => nextBreak(run.t)))
      // A corner that rounding sets just beside another stop is the same stop.
      const stop = run.t + (target - run.t) / Math.max(1, Math.ceil((target - run.t) / longestStep - 1e-6))
      const before =
        run === ideal && isImpulsive && see && corner <= stop + 1e3 * nudge ? run.now() : undefined
      run.step(corner <= stop + 1e3 * nudge ? corner : stop)
      if (before)
        see!({ ...before, out: { vo: (before.u[0]! - run.now().u[0]!) * Number.POSITIVE_INFINITY } })
      // Comparators remember what they have seen.
      if (see || run === ideal) {
        const moment = run.now()
        see?.(moment)
      }
      if (budget.left % 200 === 0) yield
    }
    return true
  }

  /** Whole periods, until the real circuit has forgotten how it started. */
  function* settle(run: Run): Generator<void, void> {
    const repeats = signals.every(
      (signal) => !signal.ruido && [period, Number.POSITIVE_INFINITY].includes(periodOf(signal)),
    )
    const budget = { left: BUDGET }
    const first = quickest * Math.floor(run.t / quickest)
    for (let turn = 1; turn <= 400; turn++) {
      const before = run.state()
      if (!(yield* advance(run, first + turn * quickest, budget))) break
      const change = Math.max(...run.state().map((value, j) => Math.abs(value - before[j]!)))
      if (run.t >= forgetting && (!repeats || change <= tol * scale)) return
    }
    isSettled = run.t >= forgetting
  }

  function* record(run: Run, start: number): Generator<void, SweepRecord> {
    skipTowards(run, start)
    const blank = () => new Float64Array(SAMPLES).fill(Number.NaN)
    const keys = [...inputs.map((_, k) => `u${k}`), ...Object.keys(run.now().out)]
    const traces = Object.fromEntries(keys.map((key) => [key, { value: blank(), lo: blank(), hi: blank() }]))
    const sweep: SweepRecord = { traces, moments: [], lim: new Uint8Array(SAMPLES), peak: 0, crossings: {} }
    const signs: Record<string, number> = {}
    const budget = { left: BUDGET }
    function note(key: string, value: number) {
      const k = sweep.moments.length
      const trace = sweep.traces[key]!
      trace.value[k] = value
      if (!(trace.lo[k]! <= value) && !Number.isNaN(value)) trace.lo[k] = value
      if (!(trace.hi[k]! >= value) && !Number.isNaN(value)) trace.hi[k] = value
      if (value * signs[key]! < 0) sweep.crossings[key] = (sweep.crossings[key] ?? 0) + 1
      signs[key] = Math.sign(value) || signs[key]!
    }
    function see({ u, y, out, lim }: Moment) {
      for (let k = 0; k < u.length; k++) note(`u${k}`, u[k]!)
      // Inputs that cancel leave only rounding.
      for (const key in out) note(key, u.length > 1 && Math.abs(out[key]!) < 1e-9 * size ? 0 : out[key]!)
      sweep.lim[sweep.moments.length] = Math.max(sweep.lim[sweep.moments.length]!, lim)
      for (const output of y) sweep.peak = Math.max(sweep.peak, Math.abs(output) || 0)
    }
    for (let k = 0; k < SAMPLES; k++) {
      if (!(yield* advance(run, start + (window * k) / (SAMPLES - 1), budget, k ? see : undefined))) break
      const moment = run.now()
      see(moment)
      sweep.moments.push(moment)
    }
    return sweep
  }

  return {
    circuit,
    /** An integrator that nothing discharges, with an input whose mean is not 0. */
    drifts,
    /** False when the real circuit was still starting up at the first sweep. */
    isSettled: () => isSettled,
    *next(): Generator<void, Sweep> {
      if (end === undefined && real && isPeriodic && !drifts) yield* settle(real)
      const start = inputs[0]!.trigger(end ?? (isPeriodic && !drifts ? Math.max(period, real?.t ?? 0) : 0))
      const sweep = { ideal: yield* record(ideal, start), real: real && (yield* record(real, start)) }
      end = Math.max(ideal.t, real?.t ?? 0)
      return sweep
    },
  }
}

/** How slowly the loop of a derivator's RC and its op-amp's pole stops ringing. */
function ringingTime({ id, values: { R, C, Rs }, opamp }: Experiment): number {
  return id === 'derivador' ? 2 / (1 / (R * C) + (2 * Math.PI * opamp.GBW * Rs) / (R + Rs)) : 0
}

/** The volts against which errors count: the inputs' `size`, or the output's where that is no guide. One at most. */
function errorScale({ id, values: { R, C, Rf }, signals }: Experiment, size: number): number {
  if (id === 'transimpedancia') return Math.min(1, size * Rf) || 1
  const { A, f } = signals[0]!
  return Math.min(1, size, (id === 'derivador' && 4 * A * f * R * C) || 1) || 1
}

/** The capacitor's voltage on the orbit that repeats, noise aside. With a constant input an integrator starts empty. */
function startingCharge(circuit: Circuit, signal: Signal, nudge: number): number {
  const { capacitor } = circuit
  if (!capacitor) return 0
  const [period, quiet] = [periodOf(signal), createSignalGenerator({ ...signal, ruido: 0 })]
  const follows = capacitor.gain === capacitor.decay
  if (!Number.isFinite(period) || !Number.isFinite(capacitor.decay)) return follows ? quiet.v(nudge) : 0
  const { end, mean } = onePeriod(createIdealRun(circuit, [quiet], 0, nudge), quiet, period)
  const lost = -Math.expm1(-capacitor.decay * period)
  return lost > 1e-5
    ? end / lost
    : (signal.offset && (capacitor.gain * signal.offset) / capacitor.decay) - mean + end / 2
}

function onePeriod(run: Run, input: SignalGenerator, period: number) {
  let area = 0
  while (period - run.t > 1e-9 * period) {
    const [t, z] = [run.t, run.state()[0]!]
    run.step(Math.min(period, t + period / 2000, input.nextBreak(t)))
    area += ((run.t - t) * (z + run.state()[0]!)) / 2
  }
  return { end: run.state()[0]!, mean: area / period }
}

/** The greatest and the least finite value; undefined when there is none. */
export function extremesOf({ lo, hi }: Trace): { max: number; min: number } | undefined {
  const finite = [...lo, ...hi].filter(Number.isFinite)
  if (!finite.length) return undefined
  const [max, min] = [Math.max(...finite), Math.min(...finite)]
  const clean = (value: number) => (Math.abs(value) < 1e-6 * (max - min) ? 0 : value + 0)
  return { max: clean(max), min: clean(min) }
}
