import type { StepRecord } from '../../engines/engine.ts'
import { bigIntLatex, digitCount } from './numbers.ts'

/** A count with the way there. */
export interface CountResult {
  /** Null when the result is no whole number (a binomial with a fraction on top). */
  value: bigint | null
  /** The general formula. */
  latexFormula: string
  /** The formula with the user's numbers. */
  latexSubstituted: string
  steps: StepRecord[]
  /** The exact value of a binomial, reduced. */
  fraction?: { num: bigint; den: bigint }
  /** The options of each stage of a product, powers written out. */
  stages?: bigint[]
}

/** What is counted always has a whole number as its result. */
export type WholeCount = CountResult & { value: bigint }

const LONGEST_SHOWN = 60

export const step = (title: string, latex: string, why?: string): StepRecord =>
  why === undefined ? { title, latex } : { title, latex, why }

/** The last step of a count: the number, and how long it is when it is too long to read. */
export function resultStep(label: string, value: bigint): StepRecord {
  const digits = digitCount(value)
  const why = digits > 15 ? `El resultado exacto tiene ${digits} cifras.` : undefined
  return step('Resultado', `${label} = ${bigIntLatex(value, LONGEST_SHOWN)}`, why)
}

export const shownNumber = (value: bigint): string => bigIntLatex(value, LONGEST_SHOWN)

/** The product of `count` factors that go down from `top` by `by`; a long one is shortened in the middle. */
export function fallingProduct(top: bigint, count: bigint, by = 1n): string {
  if (count <= 0n) return '1'
  const factors = (from: bigint, to: bigint) =>
    Array.from({ length: Number(to - from) }, (_, i) => String(top - (from + BigInt(i)) * by)).join('\\cdot ')
  return count > 8n ? `${factors(0n, 3n)}\\cdots ${factors(count - 1n, count)}` : factors(0n, count)
}
