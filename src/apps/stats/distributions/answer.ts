/*
 * Turns the settings of a distribution into LaTeX, a line with the moments and a picture. The
 * question is completed first, then its numbers are settled together, and only then are the
 * parameters validated and used for a quantile or a probability. The multinomial takes a path of
 * its own, from two typed lists to a formula without a picture. Unreadable bounds and results that
 * are not numbers are thrown as StatsError, so a caller gets a whole answer or none.
 */
import {
  distMoments,
  distProbability,
  distQuantile,
  TOO_EXTREME,
  validateDistParams,
} from '../../../domain/statistics/distributions/distribution.ts'
import { multinomialProbability } from '../../../domain/statistics/distributions/multinomial.ts'
import { getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import { listSum } from '../../../domain/statistics/lists.ts'
import { typedNumber, typedWhole } from '../../../domain/statistics/readers.ts'
import { StatsError } from '../../../domain/statistics/stats-error.ts'
import { settleFields } from '../../../engines/tree/number-marks.ts'
import { num, percentText, tex, texFactor } from '../parts/texts.ts'
import { drawDistribution } from '../plot/distribution.ts'
import type { Picture } from '../plot/stats-plot.ts'
import type { StatsState } from '../state.ts'
import { firstBounds, questionOf } from './question.ts'

type Settings = StatsState['dist']

export interface DistributionAnswer {
  latex: string
  remark?: string
  picture?: Picture
  /** How numbers such as 1.500 were read. */
  notes?: string[]
}

export const needsUpperBound = ({ mode }: Pick<Settings, 'mode'>) => mode === 'between' || mode === 'outside'

/** The probability or the quantile that the settings ask for. A blank bound is 0. */
export function distributionAnswer(written: Settings): DistributionAnswer {
  const settings = questionOf(written)
  if (settings.id === 'multinomial') return multinomialAnswer(settings)
  const dist = getDistribution(settings.id)
  const { params, question, notes } = settled(settings)
  const P = validateDistParams(dist, params)
  const { mean, variance, sd } = distMoments(dist, P)
  const moments = `μ = ${num(mean, 8)} · σ² = ${num(variance, 8)} · σ = ${num(sd, 8)}`
  const type = settings.mode
  if (type === 'quantile') {
    const p = read(question.p!)
    const x = distQuantile(dist, P, p)
    if (!Number.isFinite(x)) throw new StatsError(TOO_EXTREME)
    return {
      latex: `x = ${tex(x, 10)} \\text{ con } P(X \\le x) ${dist.kind === 'discrete' ? '\\ge' : '='} ${tex(p, 10)}`,
      remark: moments,
      notes,
      picture: drawDistribution(dist, P, { type: 'le', a: x }),
    }
  }

  // Discrete bounds are read as whole numbers and take no part in settling; in both branches a
  // blank bound is 0.
  const bound = (text: string) => (dist.kind === 'discrete' ? typedWhole(text.trim() || 0) : read(text))
  // A b that is not asked for becomes 0, so text left over in its hidden field cannot fail the
  // check below.
  const [a, b] = [bound(question.a!), needsUpperBound(settings) ? bound(question.b!) : 0]
  // One sum tests both bounds: NaN or an infinity in either makes it non-finite, and opposite
  // infinities add up to NaN.
  if (!Number.isFinite(a + b)) throw new StatsError('Escribe los valores de a (y b).')
  const p = distProbability(dist, P, { type, a, b })
  if (Number.isNaN(p)) throw new StatsError(TOO_EXTREME)
  const [from, to] = [tex(a, 12), tex(b, 12)]
  const event = {
    le: `P(X \\le ${from})`,
    lt: `P(X < ${from})`,
    ge: `P(X \\ge ${from})`,
    gt: `P(X > ${from})`,
    eq: `P(X = ${from})`,
    between: `P(${from} \\le X \\le ${to})`,
    outside: `P(X < ${from}) + P(X > ${to})`,
  }[type]
  return {
    latex: `${event} = ${tex(p, 10)}`,
    remark: `${moments} · ${percentText(p, 6)}`,
    notes,
    picture: drawDistribution(dist, P, { type, a, b }),
  }
}

/** The parameters, and what is asked of them, with the numbers for measures read by one another. */
function settled(settings: ReturnType<typeof questionOf>) {
  const { id, mode, a, b, p, params } = settings
  const { kind, params: specs } = getDistribution(id)
  const typed = params[id] ?? {}
  const bounds = kind === 'discrete' ? {} : { a, ...(needsUpperBound(settings) && { b }) }
  const asked: Record<string, string> = mode === 'quantile' ? { p } : bounds
  // Whole-number parameters and those nobody has typed are not settled; they go on to validation
  // as they are.
  const measures = specs.filter(({ integer, key }) => !integer && typed[key] !== undefined)
  // The prefix keeps parameters apart from the a, b and p of the question. The binomial has a
  // parameter p of its own, and without the prefix one would overwrite the other when they are
  // merged.
  const values = Object.fromEntries(measures.map(({ key }) => [`param ${key}`, String(typed[key])]))
  const examples = Object.fromEntries(measures.map(({ key, value }) => [`param ${key}`, String(value)]))
  const { fields, notes } = settleFields({ ...values, ...asked }, { ...firstBounds(settings), ...examples })
  const read = measures.map(({ key }) => [key, fields[`param ${key}`]!])
  // Settled texts are spread last and so replace the typed ones; what was not settled, such as a
  // discrete bound, passes through unchanged.
  return { params: { ...typed, ...Object.fromEntries(read) }, question: { a, b, p, ...fields }, notes }
}

function multinomialAnswer({ ks, ps }: Settings): DistributionAnswer {
  // Blank pieces are dropped, so a doubled separator adds no zero. Without a semicolon the comma
  // separates: "0,5 0,5" gives four numbers, "0,5; 0,5" gives two.
  const [counts, probabilities] = [readList(ks), readList(ps)]
  const p = multinomialProbability(counts, probabilities)
  const factorials = counts.map((k) => `${k}!`).join('\\cdot ')
  // Counts and probabilities pair up by position. Counts 1 1 1 with three thirds give
  // 3!/(1!·1!·1!) · (1/3)³ = 6/27 = 0.2222.
  const powers = probabilities.map((share, i) => `${texFactor(share)}^{${counts[i]}}`).join('\\cdot ')
  return { latex: `P = \\frac{${listSum(counts)}!}{${factorials}}\\cdot ${powers} = ${tex(p, 10)}` }
}

const read = (text: string) => typedNumber(text.trim() || 0)

/** With semicolons between them, the numbers may have decimal commas. */
const readList = (text: string) =>
  text
    .split(text.includes(';') ? ';' : /[\s,]+/)
    .filter((piece) => piece.trim())
    .map(read)
