/*
 * Tests variances from summary figures alone: a size and a standard deviation per sample. One test
 * sets a sample against a given σ₀ by χ², the other sets two samples against each other by F. Both
 * take their samples through readDeviation, whose bounds keep the divisors and degrees of freedom
 * above zero, and pass the statistic with its distribution to buildTest.
 */
import {
  readAlpha,
  readNumber,
  readTail,
  type TestOptions,
  type Typed,
  type TypedSample,
} from '../readers.ts'
import { buildTest, claimSentence, hypothesisPair, type TestResult } from './test-result.ts'

/** Tests of one variance and of the ratio of two. */

export function varianceTest(input: TypedSample & TestOptions & { sigma0: Typed }): TestResult {
  const { n, sd } = readDeviation(input)
  // Zero is excluded because the statistic divides by σ₀. It is typed as a deviation, while the
  // hypotheses speak of its square.
  const sigma0 = readNumber(input.sigma0, 'σ₀', { min: 0, open: true })
  const tail = readTail(input.tail)
  // With n = 10, s = 3 and σ₀ = 2, ν is 9 and χ² = 9 · 1.5² = 20.25.
  const nu = n - 1
  return buildTest({
    name: 'Prueba χ² para la varianza',
    ...hypothesisPair('\\sigma^2', sigma0 ** 2, tail),
    claim: claimSentence('la varianza poblacional σ²', sigma0 ** 2, tail),
    tail,
    alpha: readAlpha(input.alpha),
    statSym: '\\chi^2',
    stat: nu * (sd / sigma0) ** 2,
    dist: { id: 'chi2', params: { k: nu } },
    rows: [
      ['n', n],
      ['s', sd],
      ['s²', sd ** 2],
      ['σ₀²', sigma0 ** 2],
      ['gl', nu],
    ],
    warnings: ['Esta prueba es muy sensible a la falta de normalidad de los datos.'],
  })
}

/**
 * The order of the samples matters: `a` is the numerator and gives d1, `b` the denominator and
 * gives d2, so 'greater' means σ₁² > σ₂². Deviations 3 and 2 from 10 and 8 values give F = 2.25
 * with 9 and 7 degrees of freedom.
 */
export function twoVariancesTest(input: TestOptions & { a: TypedSample; b: TypedSample }): TestResult {
  const [one, two] = [readDeviation(input.a, '₁'), readDeviation(input.b, '₂')]
  const tail = readTail(input.tail)
  const [relation, claim] = {
    two: ['\\neq', 'las varianzas σ₁² y σ₂² son distintas'] as const,
    less: ['<', 'la varianza σ₁² es menor que σ₂²'] as const,
    greater: ['>', 'la varianza σ₁² es mayor que σ₂²'] as const,
  }[tail]
  return buildTest({
    name: 'Prueba F para dos varianzas',
    h0: '\\sigma_1^2 = \\sigma_2^2',
    h1: `\\sigma_1^2 ${relation} \\sigma_2^2`,
    claim,
    tail,
    alpha: readAlpha(input.alpha),
    statSym: 'F',
    stat: (one.sd / two.sd) ** 2,
    dist: { id: 'f', params: { d1: one.n - 1, d2: two.n - 1 } },
    rows: [
      ['s₁²', one.sd ** 2],
      ['s₂²', two.sd ** 2],
      ['gl numerador', one.n - 1],
      ['gl denominador', two.n - 1],
    ],
    warnings: ['La prueba F es muy sensible a la falta de normalidad.'],
  })
}

export function readDeviation({ n, sd }: TypedSample, suffix = '') {
  return {
    n: readNumber(n, `n${suffix}`, { integer: true, min: 2 }),
    sd: readNumber(sd, `s${suffix}`, { min: 0, open: true }),
  }
}
