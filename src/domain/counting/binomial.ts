/*
 * Computes a binomial coefficient exactly, even with a fraction or negative number on top. The top
 * is read into a fraction in lowest terms, then k factors are multiplied in one at a time, each
 * product staying reduced. The same fractions are rendered as LaTeX for the formula and the steps.
 */
import { CombinatoricsError } from '../../engines/exact/counts.ts'
import { greatestCommonDivisor } from '../../engines/exact/divisors.ts'
import { plainNumeral } from '../../engines/tree/plain-numeral.ts'
import { readCountInteger, type WholeInput } from './inputs.ts'
import { type CountResult, shownNumber, step } from './result.ts'

/**
 * Kept in lowest terms with a positive denominator by `reduced` and `times`, so a denominator of 1
 * is the test for a whole number.
 */
interface Fraction {
  num: bigint
  den: bigint
}

/** The binomial coefficient with any fraction on top: the coefficient of xᵏ in (1 + x)^α. */
export function countBinomial(topInput: string | number | undefined, kInput: WholeInput): CountResult {
  const top = readTop(String(topInput ?? ''))
  const k = readCountInteger(kInput, 'k')
  // Bounds the work before the loop starts: the characters of the top times k. For 1/2 and k =
  // 10000 that is 2 · 10000 = 20000, which passes.
  if (BigInt(String(top.num).length + String(top.den).length) * k > 200_000n) {
    throw new CombinatoricsError('El binomial tendría demasiadas cifras.')
  }
  let fraction: Fraction = { num: 1n, den: 1n }
  for (let e = 0n; e < k; e++) {
    // Factor e is (α − e)/(e + 1). For α = 1/2 and k = 3 the factors are 1/2, −1/4 and −1/2, which
    // multiply to 1/16.
    fraction = times(fraction, reduced(top.num - e * top.den, top.den * (e + 1n)))
  }
  const label = `\\binom{${fractionLatex(top)}}{${k}}`
  const factor = (e: number) =>
    `\\left(${fractionLatex({ num: top.num - BigInt(e) * top.den, den: top.den })}\\right)`
  const factors = Array.from({ length: Number(k > 6n ? 3n : k) }, (_, e) => factor(e)).join('\\cdot ')
  const latexFormula = '\\binom{\\alpha}{k} = \\frac{\\alpha(\\alpha-1)\\cdots(\\alpha-k+1)}{k!}'
  const latexSubstituted =
    k === 0n ? `${label} = 1` : `${label} = \\frac{${factors}${k > 6n ? '\\cdots' : ''}}{${k}!}`
  const steps = [
    step(
      'Definición',
      latexFormula,
      'Generaliza C(n, k) a cualquier α: es el coeficiente de x^k en (1 + x)^α (binomio de Newton generalizado).',
    ),
    step('Sustitución', latexSubstituted),
  ]
  // With α = −2 and k = 3 the upper number is 3 + 2 − 1 = 4, so the step shows (−1)³ · C(4, 3) =
  // −4.
  if (top.den === 1n && top.num < 0n && k > 0n) {
    steps.push(
      step(
        'Identidad del binomio negativo',
        `\\binom{-n}{k} = (-1)^k\\binom{n+k-1}{k} = (-1)^{${k}}\\binom{${k - top.num - 1n}}{${k}}`,
        'Cada factor es negativo; sacando los k signos queda un binomial ordinario.',
      ),
    )
  }
  const whole = fraction.den === 1n
  steps.push(step('Resultado', `${label} = ${whole ? shownNumber(fraction.num) : fractionLatex(fraction)}`))
  return { value: whole ? fraction.num : null, fraction, latexFormula, latexSubstituted, steps }
}

function readTop(input: string): Fraction {
  const text = input
    .split('/')
    .map((part) => plainNumeral(part) ?? part)
    .join('/')
  const [, num, den = '1'] = text.match(/^([+-]?\d+)(?:\/([+-]?\d+))?$/) ?? []
  const [, sign, whole, decimals] = text.match(/^([+-]?)(\d*)\.(\d+)$/) ?? []
  if (text.length < 100) {
    // The text '0' is truthy, so a top of 0 passes, while a denominator of 0 drops to the next
    // line.
    if (num && BigInt(den)) return reduced(BigInt(num), BigInt(den))
    if (num) throw new CombinatoricsError('El número de arriba del binomial no puede tener denominador 0.')
    // Dropping the point scales by a power of ten: 0.5 becomes 05/10 and reduces to 1/2.
    if (decimals) return reduced(BigInt(`${sign}${whole}${decimals}`), 10n ** BigInt(decimals.length))
  }
  throw new CombinatoricsError(
    `El número de arriba del binomial debe ser entero, fracción (1/2) o decimal (0.5); recibido «${input}».`,
  )
}

function reduced(num: bigint, den: bigint): Fraction {
  const divisor = greatestCommonDivisor(num, den) * (den < 0n ? -1n : 1n)
  return { num: num / divisor, den: den / divisor }
}

/** The reduced product of a long fraction and a short one: cancelled crosswise, which is far cheaper than afterwards. */
function times(long: Fraction, short: Fraction): Fraction {
  // Both fractions must arrive in lowest terms; only then does crosswise cancelling leave a
  // reduced product.
  const above = greatestCommonDivisor(long.num, short.den)
  const below = greatestCommonDivisor(long.den, short.num)
  return { num: (long.num / above) * (short.num / below), den: (long.den / below) * (short.den / above) }
}

function fractionLatex({ num, den }: Fraction): string {
  const { num: above, den: below } = reduced(num, den)
  if (below === 1n) return String(above)
  return `${above < 0n ? '-' : ''}\\frac{${above < 0n ? -above : above}}{${below}}`
}
