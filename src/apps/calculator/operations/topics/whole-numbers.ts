import { bigIntLatex, digitCount } from '../../../../domain/counting/numbers.ts'
import { divisorsFrom, type PrimePower } from '../../../../domain/whole-numbers/divisors.ts'
import { absBig } from '../../../../domain/whole-numbers/modular.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { formatBigInt } from '../../../../engines/numeric/format.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import { listItems, parseInteger, withoutBrackets } from '../fields.ts'
import type { Answer } from '../submissions.ts'

/** Number theory on whole numbers of any size; refusals are sentences for the form. */

/** The answer record of a whole number: all its digits in `ans`, grouped and perhaps shortened on the screen. */
export function bigIntResult({ value, steps }: { value: bigint; steps: StepRecord[] }): Answer {
  const text = String(value)
  const digits = digitCount(value)
  return {
    text,
    store: text,
    latex: bigIntLatex(value, 60),
    // Beyond the range of doubles there is no decimal form that could take the number's place.
    ...(digits > 15 && digits < 300 && { numeric: formatBigInt(value, { digits: 15 }).numeric }),
    steps,
    warnings: [],
  }
}

export function parseIntegerList(text: string, label: string): bigint[] {
  const items = listItems(withoutBrackets(text)).filter(Boolean)
  if (items.length < 2) {
    throw new FormulaError(`Escribe al menos dos enteros separados por comas en ${label}.`)
  }
  return items.map((item) => parseInteger(item, `cada número de ${label}`))
}

/** The greatest common divisor of two numbers with the divisions of Euclid's algorithm; that of 0 and 0 is 0. */
export function euclid(a: bigint, b: bigint): { value: bigint; divisions: string[] } {
  let [large, small] = [absBig(a), absBig(b)]
  if (large < small) [large, small] = [small, large]
  const divisions: string[] = []
  while (small) {
    divisions.push(`${large}=${large / small}\\cdot ${small}+${large % small}`)
    ;[large, small] = [small, large % small]
  }
  return { value: large, divisions }
}

/** The prime factors with their exponents, smallest first. */
function primeFactors(n: bigint): PrimePower[] {
  const factors: PrimePower[] = []
  // Below 2⁵³ doubles divide exactly, and many times faster.
  let rest = Number(n)
  const divideBy = (d: number) => {
    let exponent = 0
    for (; rest % d === 0; exponent++) rest /= d
    if (exponent) factors.push([BigInt(d), exponent])
  }
  divideBy(2)
  divideBy(3)
  for (let d = 5; d * d <= rest; d += 6) {
    if (rest % d === 0) divideBy(d)
    if (rest % (d + 2) === 0) divideBy(d + 2)
  }
  if (rest > 1) factors.push([BigInt(rest), 1])
  return factors
}

/** All positive divisors in rising order. */
export function listDivisors(n: bigint): { divisors: bigint[]; factors: PrimePower[] } {
  const size = absBig(n)
  if (size === 0n) throw new FormulaError('0 tiene infinitos divisores.')
  if (size > 10n ** 14n) {
    throw new FormulaError(
      'Para números tan grandes usa «Factorizar entero» (los divisores salen de la factorización).',
    )
  }
  const factors = primeFactors(size)
  return { divisors: divisorsFrom(factors), factors }
}

export const factorsLatex = (factors: PrimePower[]) =>
  factors
    .map(([prime, exponent]) => (exponent > 1 ? `${prime}^{${exponent}}` : `${prime}`))
    .join('\\cdot ') || '1'
