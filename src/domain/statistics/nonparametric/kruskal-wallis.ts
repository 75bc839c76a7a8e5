/*
 * Ranks the values of all groups together and measures how far each group's mean rank lies from
 * the middle rank, weighted by the group's size. The ranks return as one flat list and are dealt
 * out again by position, so pooling and slicing must follow the same group order. The spread,
 * corrected for ties, goes to buildTest as H with k − 1 degrees of freedom.
 */
import { namedGroups } from '../inference/analysis-of-variance.ts'
import { buildTest, type ResultRow, type TestResult } from '../inference/test-result.ts'
import { listSum } from '../lists.ts'
import { readAlpha, type Typed } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { rankValues } from './ranks.ts'

/** The analysis of variance of ranks: whether several populations differ in position. */
export function kruskalWallisTest(
  lists: readonly (readonly unknown[])[],
  options: { alpha?: Typed; names?: readonly string[] } = {},
): TestResult {
  const groups = namedGroups(lists, options.names)
  const all = ([] as number[]).concat(...groups.map((group) => group.values))
  const [k, n] = [groups.length, all.length]
  const { ranks, ties } = rankValues(all)
  const correction = 1 - ties / (n ** 3 - n)
  // The negation also refuses NaN, which 0/0 would give for a single value, where n³ − n is 0.
  if (!(correction > 0)) throw new StatsError('Todos los datos son iguales: la prueba no está definida.')

  let start = 0
  const meanRanks = groups.map(({ values }) => {
    const own = ranks.slice(start, start + values.length)
    start += values.length
    return listSum(own) / own.length
  })
  // From the deviations: the usual difference of large sums gives the same and loses digits.
  const spread = listSum(meanRanks, (rank, i) => groups[i]!.values.length * (rank - (n + 1) / 2) ** 2)
  // For [1, 2] and [3, 4] the mean ranks are 1.5 and 3.5 around 2.5, the spread is 2 · 1 + 2 · 1 =
  // 4 and H = 12/20 · 4 = 2.4. Differences in either direction enlarge H, hence the fixed upper
  // tail.
  return buildTest({
    name: 'Kruskal–Wallis',
    h0: `\\text{las } ${k} \\text{ poblaciones tienen la misma distribución}`,
    h1: '\\text{al menos una difiere en posición}',
    claim: 'al menos una de las poblaciones difiere en posición',
    tail: 'greater',
    fixedTail: true,
    alpha: readAlpha(options.alpha),
    statSym: 'H',
    stat: ((12 / (n * (n + 1))) * spread) / correction,
    dist: { id: 'chi2', params: { k: k - 1 } },
    rows: [
      ['k (grupos)', k],
      ['N', n],
      ...groups.map(({ name }, i): ResultRow => [`Rango medio ${name}`, meanRanks[i]!]),
      ['Corrección por empates C', correction],
      ['gl', k - 1],
    ],
    warnings: groups.some((group) => group.values.length < 5)
      ? ['Algún grupo tiene menos de 5 datos: la aproximación χ² es orientativa.']
      : [],
  })
}
