/*
 * Builds one form per probability distribution and answers it here, without the algebra engine.
 * The specification of a distribution decides the parameter fields, whether x must be whole and
 * which questions are offered. On submission the parameters stay text until distributionResult
 * converts and validates them, and then the moments and the answer are computed from the same
 * checked values.
 */
import {
  type DistributionSpec,
  distMoments,
  distProbability,
  distQuantile,
  validateDistParams,
} from '../../../../domain/statistics/distributions/distribution.ts'
import { getDistribution } from '../../../../domain/statistics/distributions/tables.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { choice, given, numberValue, type OperationField, parseSingleNumber, whole } from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  type Answer,
  decimalAnswer,
  localSubmission,
  nameLatex,
  numberLatex,
  numberText,
  step,
} from '../submissions.ts'

/** Engine id, place in the catalog and sign of each distribution. */
const DISTRIBUTIONS = [
  ['binomial', 'discretas/binomial', 'B'],
  ['poisson', 'discretas/Poisson', '\\text{Pois}'],
  ['geometric', 'discretas/geométrica', '\\text{Geo}'],
  ['hypergeometric', 'discretas/hipergeométrica', 'H'],
  ['normal', 'continuas/normal', 'N'],
  ['t', 'continuas/t de Student', 't'],
  ['chi2', 'continuas/χ²', '\\chi^2'],
  ['f', 'continuas/F', 'F'],
  ['exponential', 'continuas/exponencial', '\\text{Exp}'],
] as const

/**
 * Parameter keys that are also LaTeX commands and get a backslash when shown, so mu is written
 * \mu.
 */
const GREEK = new Set(['mu', 'sigma', 'lambda', 'nu', 'theta'])

/**
 * The keys are the question types that answerTo tells apart. `eq` is offered for discrete
 * distributions and `pdf` for continuous ones; the rest serve both.
 */
const QUERIES = {
  eq: { label: 'P(X = x)', latex: (x: string) => `P(X=${x})` },
  pdf: { label: 'densidad f(x)', latex: (x: string) => `f(${x})` },
  le: { label: 'P(X ≤ x)', latex: (x: string) => `P(X\\le ${x})` },
  ge: { label: 'P(X ≥ x)', latex: (x: string) => `P(X\\ge ${x})` },
  between: { label: 'P(a ≤ X ≤ b)', latex: (a: string, b: string) => `P(${a}\\le X\\le ${b})` },
  quantile: {
    label: 'cuantil: x con P(X ≤ x) = q',
    latex: (q: string) => `x:\\ P(X\\le x)=${q}`,
  },
}

type QueryType = keyof typeof QUERIES

/** What is asked of a distribution; `x` is the lower end for `between`, and the probability for `quantile`. */
interface DistributionQuery {
  /**
   * Decides how the numbers are read: `b` is filled in for `between` alone.
   */
  type: QueryType
  x: number
  b?: number
}

export const distributions: OperationSpec[] = DISTRIBUTIONS.map(([id, topic, sign]) => {
  const spec = getDistribution(id)
  const isDiscrete = spec.kind === 'discrete'
  const { eq, pdf, ...others } = QUERIES
  // Puts the one question that depends on the kind first in the menu. The cast further down hides
  // from the types that the other one is missing.
  const types = { ...(isDiscrete ? { eq } : { pdf }), ...others }
  const number = (isWhole: boolean | undefined, label: string, example: string) =>
    isWhole ? whole(given(label, example)) : given(label, example)
  // The prefix p_ keeps the parameters apart from the fields type, x, b and q, whatever keys a
  // distribution uses; `parameter` adds it again to read them.
  const measures = spec.params.map(({ key, label, value, integer }) => [
    `p_${key}`,
    number(integer, label, String(value)),
  ])
  return form({
    id: `dist-${id}`,
    item: `probabilidad/${topic}`,
    title: `Distribución ${spec.name}`,
    fields: {
      ...(Object.fromEntries(measures) as Record<`p_${string}`, OperationField<string>>),
      type: choice('Calcular', optionsOf(types as typeof QUERIES), 'le'),
      x: {
        ...number(isDiscrete, 'x (en P(a ≤ X ≤ b) es a)', isDiscrete ? '3' : '1.96'),
        when: ({ type }) => type !== 'quantile',
      },
      b: { ...number(isDiscrete, 'b', isDiscrete ? '6' : '3'), when: ({ type }) => type === 'between' },
      q: { ...given('q', '0.95'), when: ({ type }) => type === 'quantile' },
    },
    // Only the numbers that the question needs are parsed, and for a quantile `x` carries the
    // probability q.
    build(values, tex) {
      const { type, x, b, q } = values
      // What is not asked for may be left blank.
      const query: DistributionQuery = {
        type,
        x: type === 'quantile' ? parseSingleNumber(q, 'q') : parseSingleNumber(x, 'x'),
        ...(type === 'between' && { b: parseSingleNumber(b, 'b') }),
      }
      const params = Object.fromEntries(spec.params.map(({ key }) => [key, parameter(values, key)]))
      const shown = spec.params.map(
        ({ key }) => `${GREEK.has(key) ? '\\' : ''}${nameLatex(key)}=${parameter(tex, key)}`,
      )
      // The 0 just fills the second place: `between` is the one question that writes it, and there
      // b is set.
      const question = QUERIES[type].latex(numberLatex(query.x), numberLatex(query.b ?? 0))
      return localSubmission(
        `X\\sim ${sign}\\left(${shown.join(',\\ ')}\\right):\\ ${question}`,
        `${id}(${Object.values(params)})`,
        distributionResult(id, params, query),
      )
    },
  })
})

/**
 * Works on the values and on their LaTeX alike, since both use the same keys. It expects a field
 * for the key, and a missing one would throw on trim.
 */
const parameter = (record: Record<string, string>, key: string) => record[`p_${key}`]!.trim()

/**
 * Validation comes before the moments and the answer, so neither is computed from refused
 * parameters. The keys after the spread replace those of decimalAnswer. Only the quantile of a
 * discrete distribution is marked as exact, being one of its whole values.
 */
function distributionResult(
  id: string,
  typed: Readonly<Record<string, string>>,
  { type, x, b }: DistributionQuery,
): Answer {
  const spec = getDistribution(id)
  const params = validateDistParams(spec, Object.fromEntries(Object.entries(typed).map(readParameter)))
  const { mean, sd } = distMoments(spec, params)
  const value = answerTo(spec, params, { type, x, b })
  return {
    ...decimalAnswer(value),
    approx: type !== 'quantile' || spec.kind === 'continuous',
    latex: numberLatex(value),
    numeric: String(value),
    steps: [step('Distribución', spec.latex, `Media ${moment(mean)}, desviación ${moment(sd)}.`)],
  }
}

/**
 * Quantile and density have functions of their own; the other types go to distProbability, where x
 * becomes the lower end `a`.
 */
function answerTo(spec: DistributionSpec, params: Record<string, number>, { type, x, b }: DistributionQuery) {
  if (type === 'quantile') return distQuantile(spec, params, x)
  if (type === 'pdf') return spec.pdf(x, params)
  return distProbability(spec, params, { type, a: x, b })
}

/** A probability may be typed as a fraction; what is no number keeps its text for the refusal. */
function readParameter([key, text]: [string, string]): [string, string | number] {
  const value = numberValue(text)
  return [key, Number.isFinite(value) ? value : text]
}

/**
 * Some moments don't exist: a Student t with one degree of freedom has no mean, and the step then
 * says so instead of printing NaN or Infinity.
 */
const moment = (x: number) => (Number.isFinite(x) ? numberText(x, 6) : 'no definida')
