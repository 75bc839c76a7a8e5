import { demand } from '../../../../../domain/physics/checks.ts'
import { createSignalGenerator, seededGaussian } from '../../../../../domain/physics/electricity/signal.ts'
import { ComplexNumber } from '../../../../../engines/complex/number.ts'
import type { ScopeTrace } from '../../../kit/oscilloscope.ts'
import { readFilterValue } from '../numbers.ts'
import type { SignalSettings } from '../settings.ts'
import { defaultStepSpan, filterSignal } from './time-response.ts'
import { type FilterZpk, responseAt, TURN } from './transfer.ts'

export interface SignalComponent {
  /** Its place among all of them, from 1. */
  number: number
  forma: 'seno' | 'cuadrada'
  A: number
  f: number
}

/** The components that are on, and the deviation of the noise. */
export interface SignalSpec {
  comps: SignalComponent[]
  sigma: number
}

export function readSignalSpec(settings: SignalSettings): SignalSpec {
  const comps = settings.comps.flatMap(({ forma, ...texts }, at) => {
    if (forma === 'nada') return []
    const A = readFilterValue(texts.A, `la amplitud de la componente ${at + 1}`, 'V')
    const f = readFilterValue(texts.f, `la frecuencia de la componente ${at + 1}`, 'Hz')
    demand(A >= 0, 'Las amplitudes no pueden ser negativas.')
    demand(f > 0, 'Las frecuencias de la señal deben ser positivas.')
    demand(
      f > 1e-15 && f < 1e18 && A < 1e18,
      `La componente ${at + 1} es demasiado grande o demasiado lenta para simularla.`,
    )
    return { number: at + 1, forma, A, f }
  })
  const sigma = readFilterValue(settings.ruido || '0', 'el ruido σ', 'V')
  demand(sigma >= 0, 'El ruido σ no puede ser negativo.')
  demand(comps.length > 0 || sigma > 0, 'Enciende al menos una componente (o pon ruido).')
  return { comps, sigma }
}

/** The sines of which a component is made: for a square wave, up to the 99th harmonic. */
export function spectrumLines({ forma, A, f }: SignalComponent): { f: number; A: number }[] {
  if (forma === 'seno') return [{ f, A }]
  return Array.from({ length: 50 }, (_, at) => ({
    f: (2 * at + 1) * f,
    A: (4 * A) / (Math.PI * (2 * at + 1)),
  }))
}

/** Of the slowest component; noise alone is watched for as long as the filter takes to settle. */
export const signalPeriod = (zpk: FilterZpk, { comps }: SignalSpec): number =>
  comps.length ? 1 / Math.min(...comps.map(({ f }) => f)) : defaultStepSpan(zpk) / 2

export interface SignalWindow {
  u: ScopeTrace
  y: ScopeTrace
  /** The samples ran out before the transient did. */
  recorte: boolean
  /** Too fast for the step, where they would pass for slow ones: they only widen the traces, by their steady amplitude. */
  unresolved: SignalComponent[]
}

/** One sweep of `span` seconds, from t = 0 or after the transient. */
export function* simulateSignalWindow(
  zpk: FilterZpk,
  spec: SignalSpec,
  span: number,
  fromStart: boolean,
): Generator<void, SignalWindow> {
  const { h, substeps, first, recorte } = planSteps(zpk, spec, span, fromStart)
  const unresolved = spec.comps.filter(({ f }) => f * h > 1 / 8)
  const sources = spec.comps
    .filter((component) => !unresolved.includes(component))
    .map((component) => createSignalGenerator({ ...component, offset: 0, fase: 0, ruido: 0 }))
  const filter = filterSignal(zpk, h)
  const u = createTrace(unresolved.reduce((sum, { A }) => sum + A, 0))
  const y = createTrace(unresolved.reduce((sum, component) => sum + steadyPeak(zpk, component), 0))
  for (let k = 0; k <= first + (SAMPLES - 1) * substeps; k++) {
    let input = spec.sigma && spec.sigma * seededGaussian(7, k)
    for (const source of sources) input += source.v(k * h)
    const output = filter(input)
    if (k >= first) {
      const sample = Math.ceil((k - first) / substeps)
      u.record(sample, input)
      y.record(sample, output)
    }
    if (k % 2000 === 0) yield
  }
  return { u: u.trace, y: y.trace, recorte, unresolved }
}

const SAMPLES = 700
const MOST_STEPS = 300_000

/** The budget first coarsens the step, down to that of the screen, and only then shortens the wait. */
function planSteps(zpk: FilterZpk, spec: SignalSpec, span: number, fromStart: boolean) {
  const period = signalPeriod(zpk, spec)
  const spacing = span / (SAMPLES - 1)
  const fastest = Math.max(0, ...spec.comps.map(({ forma, f }) => (forma === 'seno' ? f : 9 * f)))
  const wait = fromStart ? 0 : Math.ceil(defaultStepSpan(zpk) / period) * period
  const affordable = Math.floor((MOST_STEPS * spacing) / (wait + span))
  const substeps = Math.max(1, Math.min(affordable, Math.max(4, Math.ceil(40 * fastest * spacing - 1e-9))))
  const h = spacing / substeps
  const skip = affordable ? wait : Math.floor((MOST_STEPS * h - span) / period) * period
  return { h, substeps, first: Math.round(skip / h), recorte: !affordable }
}

function createTrace(blur: number) {
  const filled = (value: number) => new Float64Array(SAMPLES).fill(value)
  const trace: ScopeTrace = { value: filled(0), lo: filled(Infinity), hi: filled(-Infinity) }
  function record(at: number, value: number) {
    trace.value[at] = value
    trace.lo[at] = Math.min(trace.lo[at]!, value - blur)
    trace.hi[at] = Math.max(trace.hi[at]!, value + blur)
  }
  return { trace, record }
}

/** The harmonics fade towards the last one (Fejér), or the corners of a square wave would ring. */
function steadyPeak(zpk: FilterZpk, component: SignalComponent): number {
  const lines = spectrumLines(component).map(({ f, A }, at, all) =>
    responseAt(zpk, f).scale(A * (1 - at / all.length)),
  )
  if (lines.length === 1) return lines[0]!.abs()
  const valueAt = (cycle: number) =>
    lines.reduce((sum, line, at) => sum + line.mul(ComplexNumber.polar(1, TURN * (2 * at + 1) * cycle)).im, 0)
  return Math.max(...Array.from({ length: 100 }, (_, at) => Math.abs(valueAt(at / 200))))
}
