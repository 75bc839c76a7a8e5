import { wholeNumeral } from '../../engines/tree/number-marks.ts'
import type { readNumber as readSum } from '../../engines/typed/numbers.ts'
import { readNumeral } from '../../engines/typed/numerals.ts'
import { StatsError } from './stats-error.ts'

/** Reads what people type into the forms of tests and intervals. Each refusal names the field by its label. */

/** A number, or the text of one. */
export type Typed = string | number | null | undefined

export interface NumberBounds {
  integer?: boolean
  min?: number
  max?: number
  /** The bounds themselves are excluded. */
  open?: boolean
}

/** The alternative that H₁ states: different, less or greater. */
export type Tail = 'two' | 'less' | 'greater'

/** What every test is asked for beside its data. */
export interface TestOptions {
  tail?: string
  alpha?: Typed
}

/** A sample as typed, or as `sampleSummary` makes it from a list. */
export interface TypedSample {
  n: Typed
  mean?: Typed
  sd?: Typed
}

/** NaN for a blank, and for what is no number. */
export function typedNumber(value: Typed): number {
  return (typeof value === 'string' ? (readNumeral(value) ?? computed?.(value)) : value) ?? Number.NaN
}

let computed: typeof readSum | undefined

/**
 * Makes the fields read sums like 15/√9, and then asks `again`. It brings the expression library, so this waits until a text
 * has been refused.
 */
export async function readSums(again: () => void): Promise<void> {
  if (computed) return
  computed = (await import('../../engines/typed/numbers.ts')).readNumber
  again()
}

/** The same in a field that takes only whole numbers: `1.000` is no 1. */
export const typedWhole = (value: Typed): number =>
  typedNumber(typeof value === 'string' ? wholeNumeral(value) : value)

export function readNumber(value: Typed, label: string, bounds: NumberBounds = {}): number {
  return checkNumber(bounds.integer ? typedWhole(value) : typedNumber(value), label, bounds)
}

/** Gives back a finite number within its bounds, and refuses any other. */
export function checkNumber(x: number, label: string, { integer, min, max, open }: NumberBounds): number {
  if (!Number.isFinite(x)) throw new StatsError(`${label}: escribe un número.`)
  if (integer && !Number.isInteger(x)) throw new StatsError(`${label} debe ser un número entero.`)
  if (min !== undefined && (open ? x <= min : x < min)) {
    throw new StatsError(`${label} debe ser ${open ? 'mayor que' : 'al menos'} ${min}.`)
  }
  if (max !== undefined && (open ? x >= max : x > max)) {
    throw new StatsError(`${label} debe ser ${open ? 'menor que' : 'como mucho'} ${max}.`)
  }
  return x
}

/** Whether an optional field was left alone. */
export function isBlank(value: Typed): value is null | undefined | '' {
  return value === null || value === undefined || value === ''
}

export function readTail(value: string | undefined): Tail {
  if (value === undefined || value === 'two') return 'two'
  if (value === 'less' || value === 'greater') return value
  throw new StatsError(`Hipótesis alternativa desconocida: ${value}`)
}

export function readAlpha(value: Typed): number {
  return readNumber(isBlank(value) ? 0.05 : value, 'α (significación)', LEVEL)
}

/** No level is above 1: 95 is meant as a percentage. */
export function readConf(value: Typed): number {
  const conf = readNumber(isBlank(value) ? 0.95 : value, 'Nivel de confianza')
  return checkNumber(conf > 1 ? conf / 100 : conf, 'Nivel de confianza', LEVEL)
}

const LEVEL: NumberBounds = { min: 0, max: 1, open: true }

/** `sd` is NaN when it was left blank, or when a single value has none. */
export function readSample({ n, mean, sd }: TypedSample, suffix = '') {
  const isMissing = isBlank(sd) || Number.isNaN(sd)
  return {
    n: readNumber(n, `n${suffix}`, { integer: true, min: 1 }),
    mean: readNumber(mean, `x̄${suffix}`),
    sd: isMissing ? Number.NaN : readNumber(sd, `s${suffix}`, { min: 0 }),
  }
}

/** As `readSample`, for two samples that are compared by their own deviations. */
export function requireDeviations(...samples: { n: number; sd: number }[]) {
  for (const [i, { n }] of samples.entries()) {
    readNumber(n, samples.length > 1 ? `n${'₁₂'[i]}` : 'n', { min: 2 })
  }
  if (!samples.some(({ sd }) => Number.isNaN(sd))) return
  throw new StatsError(
    samples.length > 1
      ? 'Escribe las desviaciones típicas s₁ y s₂.'
      : 's: escribe la desviación típica muestral.',
  )
}
