/*
 * Turns typed samples or counts into confidence intervals, each with its rows, formula and
 * warnings for display. Every builder reads the level and the data first, then finds a critical
 * value and a standard error, or the quantiles of a skewed distribution. Symmetric intervals go
 * through `around`, which calls `between`; Wilson, exact and variance intervals call `between`
 * directly, because their estimate need not lie in the middle. The errors for two samples come
 * from the modules of the matching tests. Nothing is shared between calls.
 */
import { betaQuantile, ContinuousDistributionTable } from '../distributions/continuous.ts'
import { normalQuantile } from '../functions/normal.ts'
import { pairedDifferences, sampleSummary } from '../lists.ts'
import { digitsToShow, statNumberLatex, statNumberText } from '../number-text.ts'
import {
  isBlank,
  readConf,
  readNumber,
  readSample,
  requireDeviations,
  type Typed,
  type TypedSample,
} from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { differenceError, knownDifferenceError } from './means.ts'
import { isBelowTen, readSuccesses, shareDifferenceError } from './proportions.ts'
import type { ResultRow } from './test-result.ts'
import { readDeviation } from './variances.ts'

/** Confidence intervals for means, proportions and variances. */

export interface IntervalResult {
  /**
   * Tells this result apart from those of tests ('test') and of sample sizes ('size').
   */
  kind: 'ci'
  name: string
  /** The point estimate. */
  est: number
  /**
   * For a Wald interval the ends may lie outside the parameter's range; they come with a warning
   * and are not clipped.
   */
  lo: number
  hi: number
  /**
   * A fraction, not a percentage: 0.95 leaves (1 − 0.95)/2 = 0.025 in each tail.
   */
  conf: number
  /** Half the width. */
  E: number
  rows: ResultRow[]
  /** The formula, where possible with the numbers in it. */
  latex: string
  warnings: string[]
}

type WithConf = { conf?: Typed }

/** z when σ is given, otherwise t. */
export function meanInterval(input: TypedSample & WithConf & { sigma?: Typed }): IntervalResult {
  // With n = 25, mean 100, σ = 15 and conf 0.95, the standard error is 15/5 = 3 and z ≈ 1.96, so E
  // ≈ 5.88 and the interval runs from about 94.12 to 105.88.
  const conf = readConf(input.conf)
  // When σ is given, the typed deviation is withheld from the reader, since the z interval has no
  // use for it.
  const { n, mean, sd } = readSample({
    n: input.n,
    mean: input.mean,
    sd: isBlank(input.sigma) ? input.sd : null,
  })
  if (!isBlank(input.sigma)) {
    const sigma = readNumber(input.sigma, 'σ', { min: 0, open: true })
    const z = zCritical(conf)
    const se = sigma / Math.sqrt(n)
    return around(mean, z * se, {
      name: 'Intervalo z para la media (σ conocida)',
      conf,
      rows: [
        ['n', n],
        ['x̄', mean],
        ['σ', sigma],
        ['z crítico', z],
        ['Error típico σ/√n', se],
        ['Error máximo E', z * se],
      ],
      latex: `\\bar x \\pm z_{\\alpha/2}\\frac{\\sigma}{\\sqrt n} = ${meanFormula(mean, z, sigma, n)}`,
    })
  }
  // A single value would leave 0 degrees of freedom for t. The z branch has returned by now and
  // needs none.
  if (n < 2) throw new StatsError('Con σ desconocida hacen falta al menos 2 datos.')
  return meanTInterval({ n, mean, sd: readNumber(sd, 's', { min: 0, open: true }) }, conf)
}

export function pairedInterval(
  xs: readonly unknown[],
  ys: readonly unknown[],
  options: WithConf = {},
): IntervalResult {
  // The pairs collapse into one sample of differences, so the rest is the interval for a single
  // mean. The count is checked on the differences rather than on the length of either list.
  const differences = pairedDifferences(xs, ys)
  if (differences.length < 2) throw new StatsError('Hacen falta al menos 2 pares completos (x, y).')
  return meanTInterval(sampleSummary(differences), readConf(options.conf), {
    name: 'Intervalo t para la media de las diferencias (pareadas)',
    mean: 'd̄',
    sd: 's_d',
    latexMean: '\\bar d',
    latexSd: 's_d',
  })
}

export type ProportionMethod = 'wilson' | 'wald' | 'exact'

export function proportionInterval(
  input: WithConf & { n: Typed; x: Typed; method?: ProportionMethod },
): IntervalResult {
  const conf = readConf(input.conf)
  const { n, x, share } = readSuccesses(input.n, input.x, ['n', 'x (éxitos)'])
  const z = zCritical(conf)
  const rows: ResultRow[] = [
    ['x', x],
    ['n', n],
    ['p̂ = x/n', share],
  ]
  // Without a method, Wilson is used.
  switch (input.method ?? 'wilson') {
    case 'wald': {
      // At x = 0 or x = n this error is 0, so the interval shrinks to a single point.
      const se = Math.sqrt((share * (1 - share)) / n)
      const reach = z * se
      const warnings: string[] = []
      // n·p̂ is x itself and n·(1 − p̂) is n − x, so the whole counts are compared. With x = 1 and
      // n = 20, reach is about 0.096 around 0.05, and both warnings appear.
      if (isBelowTen(x) || isBelowTen(n - x)) {
        warnings.push(
          'n·p̂ o n·(1 − p̂) es menor que 10: el intervalo de Wald es poco fiable (usa Wilson o el exacto).',
        )
      }
      if (share - reach < 0 || share + reach > 1) warnings.push('El intervalo de Wald se sale de [0, 1].')
      return around(share, reach, {
        name: 'Intervalo de Wald para la proporción',
        conf,
        rows: [...rows, ['z crítico', z], ['Error típico', se], ['Error máximo E', reach]],
        latex: '\\hat p \\pm z_{\\alpha/2}\\sqrt{\\frac{\\hat p(1-\\hat p)}{n}}',
        warnings,
      })
    }
    case 'wilson': {
      // The centre is drawn from p̂ towards 1/2, the more so the smaller n is. For x = 8, n = 10
      // and z = 1.96, scale is 1.384, the centre 0.717 and reach 0.227, giving about [0.490,
      // 0.943] while `est` stays 0.8.
      const scale = 1 + (z * z) / n
      const center = (share + (z * z) / (2 * n)) / scale
      const reach = (z * Math.sqrt((share * (1 - share)) / n + (z * z) / (4 * n * n))) / scale
      // At x = 0 centre and reach are equal in exact arithmetic, and at x = n they add up to 1.
      // Setting those ends directly keeps rounding from leaving a tiny remainder.
      return between(x === 0 ? 0 : Math.max(0, center - reach), x === n ? 1 : Math.min(1, center + reach), {
        name: 'Intervalo de Wilson para la proporción',
        est: share,
        conf,
        rows: [...rows, ['z crítico', z], ['Centro', center]],
        latex:
          '\\frac{\\hat p + \\frac{z^2}{2n} \\pm z\\sqrt{\\frac{\\hat p(1-\\hat p)}{n}+\\frac{z^2}{4n^2}}}{1+\\frac{z^2}{n}}',
      })
    }
    case 'exact': {
      const side = (1 - conf) / 2
      // The ends for x = 0 and x = n are set by hand because a beta parameter would be 0 there.
      // With x = 0, n = 10 and conf 0.95, the upper end is the 0.975 quantile of beta(1, 10),
      // about 0.308.
      const lo = x === 0 ? 0 : betaQuantile(side, x, n - x + 1)
      const hi = x === n ? 1 : betaQuantile(1 - side, x + 1, n - x)
      return between(lo, hi, {
        name: 'Intervalo exacto de Clopper–Pearson para la proporción',
        est: share,
        conf,
        rows,
        latex: '\\left[B_{\\alpha/2}(x,\\,n-x+1),\\ B_{1-\\alpha/2}(x+1,\\,n-x)\\right]',
      })
    }
    default:
      // The type rules this out, but a method chosen at run time may still be some other string.
      throw new StatsError(`Método desconocido: ${input.method}`)
  }
}

export function varianceInterval(
  input: TypedSample & WithConf,
): IntervalResult & { sdLo: number; sdHi: number } {
  const conf = readConf(input.conf)
  const { n, sd } = readDeviation(input)
  const nu = n - 1
  const quantile = (q: number) => ContinuousDistributionTable.chi2.quantile!(q, { k: nu })
  // Dividing by the larger quantile gives the smaller end, so the two swap roles in the next line.
  // With n = 10, s = 2 and conf 0.95, the quantiles are about 19.02 and 2.70, and 36 over each
  // gives about [1.89, 13.33].
  const [upper, lower] = [quantile((1 + conf) / 2), quantile((1 - conf) / 2)]
  const [lo, hi] = [(nu * sd * sd) / upper, (nu * sd * sd) / lower]
  // The square root is increasing, so these ends hold σ with the same confidence as the others
  // hold σ².
  const [sdLo, sdHi] = [Math.sqrt(lo), Math.sqrt(hi)]
  const interval = between(lo, hi, {
    name: 'Intervalo χ² para la varianza σ²',
    est: sd * sd,
    conf,
    rows: [
      ['n', n],
      ['s²', sd * sd],
      ['gl', nu],
      ['χ² superior', upper],
      ['χ² inferior', lower],
      ['IC para σ (desviación)', `[${statNumberText(sdLo, 6)}, ${statNumberText(sdHi, 6)}]`],
    ],
    latex: '\\left[\\frac{(n-1)s^2}{\\chi^2_{1-\\alpha/2}},\\ \\frac{(n-1)s^2}{\\chi^2_{\\alpha/2}}\\right]',
    warnings: ['Exige que la población sea normal (es muy sensible a la falta de normalidad).'],
  })
  return { ...interval, sdLo, sdHi }
}

/** z with both σ known; otherwise t, pooled or by Welch. */
export function twoMeansInterval(
  input: WithConf & { a: TypedSample; b: TypedSample; sigma1?: Typed; sigma2?: Typed; pooled?: boolean },
): IntervalResult {
  const conf = readConf(input.conf)
  const [one, two] = [readSample(input.a, '₁'), readSample(input.b, '₂')]
  const difference = one.mean - two.mean
  const rows: ResultRow[] = [
    ['x̄₁', one.mean],
    ['x̄₂', two.mean],
    ['x̄₁ − x̄₂', difference],
  ]
  // σ₁ decides the branch; `knownDifferenceError` then reads both deviations as numbers.
  if (!isBlank(input.sigma1)) {
    const se = knownDifferenceError(one.n, input.sigma1, two.n, input.sigma2)
    const z = zCritical(conf)
    return around(difference, z * se, {
      name: 'Intervalo z para μ₁ − μ₂ (σ conocidas)',
      conf,
      rows: [...rows, ['z crítico', z], ['Error típico', se]],
      latex:
        '(\\bar x_1-\\bar x_2) \\pm z_{\\alpha/2}\\sqrt{\\frac{\\sigma_1^2}{n_1}+\\frac{\\sigma_2^2}{n_2}}',
    })
  }

  // Must come before `differenceError`, which squares both deviations and needs them as numbers.
  requireDeviations(one, two)
  // The error and its degrees of freedom belong together: n₁ + n₂ − 2 goes with the pooled error,
  // Welch's usually fractional value with the separate one.
  const { se, nu, sp } = differenceError(one, two, input.pooled)
  const t = tCritical(conf, nu)
  return around(difference, t * se, {
    name: input.pooled ? 'Intervalo t para μ₁ − μ₂ (varianzas iguales)' : 'Intervalo t de Welch para μ₁ − μ₂',
    conf,
    rows: [
      ...rows,
      ...(input.pooled ? [['s_p', sp] satisfies ResultRow] : []),
      ['gl', nu],
      ['t crítico', t],
      ['Error típico', se],
    ],
    latex: input.pooled
      ? '(\\bar x_1-\\bar x_2) \\pm t_{\\alpha/2,\\,n_1+n_2-2}\\,s_p\\sqrt{\\frac1{n_1}+\\frac1{n_2}}'
      : '(\\bar x_1-\\bar x_2) \\pm t_{\\alpha/2,\\,\\nu}\\sqrt{\\frac{s_1^2}{n_1}+\\frac{s_2^2}{n_2}}',
  })
}

export function twoProportionsInterval(
  input: WithConf & { n1: Typed; x1: Typed; n2: Typed; x2: Typed },
): IntervalResult {
  const conf = readConf(input.conf)
  const one = readSuccesses(input.n1, input.x1, ['n₁', 'x₁'])
  const two = readSuccesses(input.n2, input.x2, ['n₂', 'x₂'])
  const difference = one.share - two.share
  // Each sample keeps its own proportion here, unlike in the test, where H₀ makes the two equal
  // and the error is pooled.
  const [z, se] = [zCritical(conf), shareDifferenceError(one, two)]
  return around(difference, z * se, {
    name: 'Intervalo para p₁ − p₂ (Wald)',
    conf,
    rows: [
      ['p̂₁', one.share],
      ['p̂₂', two.share],
      ['p̂₁ − p̂₂', difference],
      ['z crítico', z],
      ['Error típico', se],
    ],
    latex:
      '(\\hat p_1-\\hat p_2) \\pm z_{\\alpha/2}\\sqrt{\\frac{\\hat p_1(1-\\hat p_1)}{n_1}+\\frac{\\hat p_2(1-\\hat p_2)}{n_2}}',
  })
}

/** The normal quantile that leaves `conf` between −z and z. */
export function zCritical(conf: number): number {
  // By symmetry the lower quantile with its sign changed is the upper one: conf 0.95 asks for
  // 0.025, gets about −1.96 and returns 1.96. The small tail probability also keeps digits that
  // one close to 1 would lose.
  return -normalQuantile((1 - conf) / 2)
}

/** The quantile of t that leaves `conf` between −t and t. */
export function tCritical(conf: number, df: number): number {
  // `df` need not be whole, as Welch's intervals pass fractions.
  return -ContinuousDistributionTable.t.quantile!((1 - conf) / 2, { nu: df })
}

/**
 * What a caller words for itself; the ends, E and `kind` are filled in by `between`.
 */
type Described = Pick<IntervalResult, 'name' | 'conf' | 'rows' | 'latex'> & { warnings?: string[] }

/**
 * E is half the width even when `est` is off centre, so `est` ± E does not always give the ends
 * back.
 */
function between(lo: number, hi: number, described: Described & { est: number }): IntervalResult {
  const { name, est, conf, rows, latex, warnings = [] } = described
  return { kind: 'ci', name, est, lo, hi, conf, E: (hi - lo) / 2, rows, latex, warnings }
}

/**
 * For symmetric intervals, where `reach` is the critical value times the standard error and comes
 * back as E.
 */
function around(est: number, reach: number, described: Described): IntervalResult {
  return between(est - reach, est + reach, { ...described, est })
}

/**
 * Shared by the one-sample and the paired interval, which differ only in labels. A caller's
 * `labels` replaces the default as a whole, so it must hold all five. `n` must be at least 2,
 * which both callers check.
 */
function meanTInterval(
  { n, mean, sd }: { n: number; mean: number; sd: number },
  conf: number,
  labels = {
    name: 'Intervalo t para la media (σ desconocida)',
    mean: 'x̄',
    sd: 's',
    latexMean: '\\bar x',
    latexSd: 's',
  },
): IntervalResult {
  const nu = n - 1
  const t = tCritical(conf, nu)
  const se = sd / Math.sqrt(n)
  return around(mean, t * se, {
    name: labels.name,
    conf,
    rows: [
      ['n', n],
      [labels.mean, mean],
      [labels.sd, sd],
      ['gl', nu],
      ['t crítico', t],
      [`Error típico ${labels.sd}/√n`, se],
      ['Error máximo E', t * se],
    ],
    latex: `${labels.latexMean} \\pm t_{\\alpha/2,\\,${nu}}\\frac{${labels.latexSd}}{\\sqrt n} = ${meanFormula(mean, t, sd, n)}`,
  })
}

/**
 * Serves z and t alike: `sd` is σ or s, and `critical` the matching quantile. The digits of the
 * mean are chosen with its standard error in view.
 */
function meanFormula(mean: number, critical: number, sd: number, n: number): string {
  return `${statNumberLatex(mean, digitsToShow(mean, sd / Math.sqrt(n)))} \\pm ${statNumberLatex(critical, 5)}\\cdot\\frac{${statNumberLatex(sd)}}{\\sqrt{${n}}}`
}
