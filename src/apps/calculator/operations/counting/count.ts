/*
 * Counts groupings exactly with bigints and records the steps that explain the result.
 * `countExact` first lets `checkCount` refuse what has no count, then settles the cases that need
 * no formula, and finally calls the counter of its kind. The steps open with the definition,
 * followed by the formula with the user's numbers where these are small, and then by the counter's
 * own steps. The check has to stay first, since the later code subtracts and takes factorials
 * without looking at signs.
 */
import { countCircular, countMultiset, countPermutations } from '../../../../domain/counting/orderings.ts'
import type { WholeCount } from '../../../../domain/counting/result.ts'
import {
  countCombinations,
  countCombinationsRep,
  countVariations,
  countVariationsRep,
} from '../../../../domain/counting/selections.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { CombinatoricsError, factorial } from '../../../../engines/exact/counts.ts'
import { step } from '../submissions.ts'
import { COUNT_DEFINITIONS, type CountKind, notation } from './definitions.ts'

export interface ExactCount {
  value: bigint
  steps: StepRecord[]
}

/** The count of `kind` with the numbers of its notation; what cannot be counted throws a `CombinatoricsError`. */
export function countExact(
  kind: CountKind,
  args: readonly bigint[],
  reps: readonly bigint[] = [],
): ExactCount {
  checkCount(kind, args, reps)
  const shown = notation(kind, args, reps)
  const first = definitionStep(kind)
  // Kinds with a single number, such as P and PC, carry it in `m` and leave `n` at 0, although
  // their notation calls it n.
  const [m = 0n, n = 0n] = args
  // Only the binomial coefficient is 0 here, as for 3 over 5; C with the same numbers has already
  // thrown in `checkCount`.
  if (kind === 'binom' && n > m) {
    const why = `No se pueden elegir ${n} elementos distintos entre ${m}.`
    return { value: 0n, steps: [first, step('Sin grupos', `${shown} = 0`, why)] }
  }
  // Repetitions of zero are dropped because 0! = 1 changes nothing: P_3^{0,3} is counted as 3!/3!
  // = 1.
  const times = reps.filter((count) => count > 0n)
  // The repetitions add up to m by now, so with no positive one left m is 0, and there is exactly
  // one way to order nothing.
  if (kind === 'PR' && !times.length) {
    return { value: 1n, steps: [first, step('Resultado', `${shown} = 1`)] }
  }
  const { value, steps } = COUNTS[kind](m, n, times)
  const substitution = substitutionStep(kind, args, times, shown, value)
  // The counter may bring a step with the same title; it is left out so that the substitution
  // isn't shown twice.
  const others = substitution ? steps.filter(({ title }) => title !== substitution.title) : steps
  return { value, steps: [first, ...(substitution ? [substitution] : []), ...others] }
}

/**
 * Shared with the formulas in letters, so both kinds of answer open with the same step.
 */
export function definitionStep(kind: CountKind): StepRecord {
  const { name, formula, why } = COUNT_DEFINITIONS[kind]
  return step(name, formula, why)
}

const COUNTS: Record<CountKind, (m: bigint, n: bigint, reps: bigint[]) => WholeCount> = {
  C: countCombinations,
  binom: countCombinations,
  V: countVariations,
  P: countPermutations,
  CR: countCombinationsRep,
  VR: countVariationsRep,
  // The total is not passed on: `checkCount` has made sure that the repetitions add up to it.
  PR: (_, __, reps) => countMultiset(reps),
  PC: countCircular,
}

/**
 * Negative numbers are refused first, so the comparisons further down deal with non-negative
 * values only. `binom`, `P` and `VR` have no condition beyond that.
 */
function checkCount(kind: CountKind, args: readonly bigint[], reps: readonly bigint[]) {
  const { name } = COUNT_DEFINITIONS[kind]
  const negative = args.findIndex((value) => value < 0n)
  if (negative >= 0) {
    // With two numbers the first is m; a single one is called n, as in P_n.
    const letter = args.length > 1 && negative === 0 ? 'm' : 'n'
    throw new CombinatoricsError(
      `${name}: ${letter} = ${args[negative]} tiene que ser un entero no negativo.`,
    )
  }
  if (reps.some((count) => count < 0n)) {
    throw new CombinatoricsError(`${name}: las repeticiones tienen que ser enteros no negativos.`)
  }
  const [m = 0n, n = 0n] = args
  if (kind === 'C' && n > m) {
    throw new CombinatoricsError(
      `En C(m, n) no se pueden elegir n = ${n} elementos distintos entre m = ${m} (n > m). ¿Querías combinaciones con repetición CR(${m}, ${n})?`,
    )
  }
  if (kind === 'V' && n > m) {
    throw new CombinatoricsError(
      `En V(m, n) no se pueden ordenar n = ${n} elementos distintos tomados de m = ${m} (n > m). ¿Querías variaciones con repetición VR(${m}, ${n})?`,
    )
  }
  if (kind === 'PC' && m < 1n) {
    throw new CombinatoricsError('PC(n) necesita n ≥ 1: sin nadie no hay mesa redonda.')
  }
  // This holds even for n = 0, where the substitution would otherwise need the factorial of m − 1
  // = −1.
  if (kind === 'CR' && m < 1n) {
    throw new CombinatoricsError('CR(m, n) necesita al menos un tipo de elemento (m ≥ 1).')
  }
  // For P_5^{2,2} the total is 4, which is not 5, and the message shows that sum.
  const total = reps.reduce((sum, count) => sum + count, 0n)
  if (kind === 'PR' && total !== m) {
    throw new CombinatoricsError(
      `En las permutaciones con repetición P_n^{a,b,…} las repeticiones deben sumar n: ${reps.join(' + ')} = ${total} ≠ ${m}.`,
    )
  }
}

/** Up to here the factorials are short enough to be written out. */
const LARGEST_WRITTEN = 10n

/** The formula with the user's numbers and the values of its factorials; null where they would be too long. */
function substitutionStep(
  kind: CountKind,
  [m = 0n, n = 0n]: readonly bigint[],
  reps: readonly bigint[],
  shown: string,
  value: bigint,
): StepRecord | null {
  // The repetitions that arrive here no longer contain zeros, so the fraction doesn't show any 0!.
  const forms = substituted(kind, m, n, reps)
  if (!forms) return null
  return step(
    'Sustitución',
    [shown, ...forms, value].join(' = '),
    'Se sustituyen los números en la fórmula y se calculan los factoriales.',
  )
}

/**
 * Returns the stages between the notation and the value. For C_{5,2} they are 5!/((5-2)!·2!),
 * 5!/(3!·2!) and 120/(6·2), to which `substitutionStep` adds the final 10.
 */
function substituted(kind: CountKind, m: bigint, n: bigint, reps: readonly bigint[]): string[] | null {
  const fraction = (above: unknown, ...below: unknown[]) => `\\frac{${above}}{${below.join('\\cdot ')}}`
  // The size is judged by the largest factorial written: m + n − 1 for CR, and m for C, V and PR.
  // PC only writes the notation (m-1)! and no factorial values, and its limit works out at m = 13.
  const largest = kind === 'CR' ? m + n - 1n : kind === 'PC' ? m - 3n : m
  if (largest > LARGEST_WRITTEN) return null
  switch (kind) {
    case 'C':
    case 'binom':
      return [
        fraction(`${m}!`, `(${m}-${n})!`, `${n}!`),
        fraction(`${m}!`, `${m - n}!`, `${n}!`),
        fraction(factorial(m), factorial(m - n), factorial(n)),
      ]
    case 'V':
      return [
        fraction(`${m}!`, `(${m}-${n})!`),
        fraction(`${m}!`, `${m - n}!`),
        fraction(factorial(m), factorial(m - n)),
      ]
    case 'CR':
      return [
        fraction(`(${m}+${n}-1)!`, `(${m}-1)!`, `${n}!`),
        fraction(`${m + n - 1n}!`, `${m - 1n}!`, `${n}!`),
        fraction(factorial(m + n - 1n), factorial(m - 1n), factorial(n)),
      ]
    // There is nothing to subtract, so one stage fewer is needed: P_4^{2,1,1} goes from
    // 4!/(2!·1!·1!) to 24/(2·1·1).
    case 'PR':
      return [
        fraction(`${m}!`, ...reps.map((count) => `${count}!`)),
        fraction(factorial(m), ...reps.map(factorial)),
      ]
    // The value follows directly after these: PC_5 reads (5-1)! = 4! = 24.
    case 'PC':
      return [`(${m}-1)!`, `${m - 1n}!`]
    // P and VR get no substitution step, and `countExact` then keeps all the steps of their
    // counter.
    default:
      return null
  }
}
