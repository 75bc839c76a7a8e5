/*
 * Splits the variation of grouped numbers into sums of squares and tests the effects with F
 * statistics that buildTest turns into results. With one factor, lists without data are dropped,
 * the spread between the group means is set against the spread within the groups, and that inner
 * mean square then goes on to the pairwise comparisons. With two factors, the rows are first
 * sorted into cells of equal size, from which come both main effects, the interaction and the
 * error. Too few groups, levels or data, unequal cells or an error of zero end in a StatsError
 * before any F is computed.
 */
import { studentizedRangeCdf, studentizedRangeQuantile } from '../distributions/studentized-range.ts'
import { finiteNumbers, listMean, listSum, type Numbers, sumOfSquares } from '../lists.ts'
import { readAlpha, type Typed } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { buildTest, type TestResult } from './test-result.ts'

/** Analysis of variance with one factor and Tukey's comparisons, and with two factors. */

export interface GroupSummary {
  name: string
  n: number
  mean: number
  /** NaN for a single value. */
  sd: number
  /**
   * Squared deviations from the group's own mean; added over the groups they give the error's sum
   * of squares.
   */
  ss: number
}

/** A row of an analysis of variance; the error has no F, the total no mean square. */
export interface AnovaRow {
  source: string
  ss: number
  df: number
  ms?: number
  F?: number
  p?: number
  /**
   * Filled in for the effects of the two-factor table; the one-factor table leaves it out, as the
   * decision stands in the result around it.
   */
  reject?: boolean
}

/** Two groups compared: how far the mean of `b` lies above that of `a`. */
interface TukeyPair {
  a: string
  b: string
  diff: number
  /**
   * The interval is diff ± qcrit·se, so it leaves out 0 when q exceeds qcrit.
   */
  lo: number
  hi: number
  q: number
  p: number
  reject: boolean
}

export interface TukeyComparisons {
  /**
   * NaN, with an empty list of pairs, when the error has fewer than 2 degrees of freedom.
   */
  qcrit: number
  pairs: TukeyPair[]
}

export interface OneWayResult extends TestResult {
  groups: GroupSummary[]
  anova: AnovaRow[]
  eta2: number
  F: number
  tukey: TukeyComparisons
}

export interface TwoWayResult {
  kind: 'anova2'
  name: string
  alpha: number
  anova: AnovaRow[]
  /** One for each effect, in the order of the rows. */
  tests: TestResult[]
  /**
   * Data per cell. With 1 there is no test of the interaction, whose sum of squares then serves as
   * the error.
   */
  replicates: number
  levelsA: string[]
  levelsB: string[]
  /**
   * Indexed by level of A, then level of B, in the order of levelsA and levelsB.
   */
  cellMeans: number[][]
  meansA: number[]
  meansB: number[]
  grand: number
  warnings: string[]
}

export interface NamedGroup {
  name: string
  values: number[]
}

export function oneWayAnova(
  lists: readonly (readonly unknown[])[],
  options: { alpha?: Typed; names?: readonly string[] } = {},
): OneWayResult {
  // Empty lists are gone after this step and at least 2 groups remain, so k counts groups with
  // data and dfB is at least 1.
  const data = namedGroups(lists, options.names)
  const alpha = readAlpha(options.alpha)
  const all = data.flatMap((group) => group.values)
  const [k, n] = [data.length, all.length]
  const [dfB, dfW] = [k - 1, n - k]
  // Each group has at least one value, so n − k is 0 just when all groups hold a single one. Sizes
  // 1, 1 and 3 pass with 5 − 3 = 2.
  if (dfW < 1) throw new StatsError('Hacen falta más datos que grupos (algún grupo con 2 o más datos).')

  const grand = listMean(all)
  const groups = data.map(({ name, values }): GroupSummary => {
    const mean = listMean(values)
    const ss = sumOfSquares(values, mean)
    return { name, n: values.length, mean, sd: Math.sqrt(ss / (values.length - 1)), ss }
  })
  // Each squared distance is weighted by the size of its group, because the grand mean is that of
  // all data and not of the group means.
  const ssB = listSum(groups.map((group) => group.n * (group.mean - grand) ** 2))
  const ssW = listSum(groups.map((group) => group.ss))
  const [msB, msW] = [ssB / dfB, ssW / dfW]
  // F divides by msW. The negated comparison refuses NaN as well as 0.
  if (!(msW > 0)) {
    throw new StatsError('No hay variación dentro de los grupos (todos los datos de cada grupo son iguales).')
  }

  // Lies between 0 and 1; the check on msW has made the denominator positive.
  const eta2 = ssB / (ssB + ssW)
  // Only a large F speaks against equal means, so the tail is fixed and callers can't choose one.
  // The null hypothesis is written out for 2 or 3 groups and shortened with dots from 4 on.
  const result = buildTest({
    name: 'ANOVA de un factor',
    h0: k < 4 ? groups.map((_, i) => `\\mu_${i + 1}`).join(' = ') : `\\mu_1 = \\mu_2 = \\cdots = \\mu_{${k}}`,
    h1: '\\text{al menos una media es distinta}',
    claim: 'al menos una de las medias poblacionales es distinta de las demás',
    tail: 'greater',
    fixedTail: true,
    alpha,
    statSym: 'F',
    stat: msB / msW,
    dist: { id: 'f', params: { d1: dfB, d2: dfW } },
    rows: [
      ['k (grupos)', k],
      ['N (datos)', n],
      ['Media global', grand],
      ['η² = SC entre / SC total', eta2],
    ],
  })
  return {
    ...result,
    groups,
    anova: [
      { source: 'Entre grupos (factor)', ss: ssB, df: dfB, ms: msB, F: result.stat, p: result.p },
      { source: 'Dentro de los grupos (error)', ss: ssW, df: dfW, ms: msW },
      { source: 'Total', ss: ssB + ssW, df: n - 1 },
    ],
    eta2,
    F: result.stat,
    tukey: tukeyHsd(groups, msW, dfW, alpha),
  }
}

/** Every pair of groups, with intervals that hold for all of them together. */
function tukeyHsd(
  groups: readonly Pick<GroupSummary, 'name' | 'n' | 'mean'>[],
  mse: number,
  df: number,
  alpha = 0.05,
): TukeyComparisons {
  // Leaves out the comparisons but not the analysis: groups of 1 and 2 values have one degree of
  // freedom and still get their F.
  if (df < 2) return { qcrit: Number.NaN, pairs: [] }
  const k = groups.length
  // One critical value serves all pairs, since it depends on the number of groups and the error's
  // degrees of freedom, not on the sizes of the two groups compared.
  const qcrit = studentizedRangeQuantile(1 - alpha, k, df)
  // Each pair appears once, with the earlier group as `a`: 4 groups give 3 + 2 + 1 = 6 pairs.
  const pairs = groups.flatMap((a, i) =>
    groups.slice(i + 1).map((b): TukeyPair => {
      // Allows for groups of different size. With equal sizes it comes down to √(mse/n): mse = 0.4
      // and n = 10 in both give √(0.2 · 0.2) = 0.2.
      const se = Math.sqrt((mse / 2) * (1 / a.n + 1 / b.n))
      const diff = b.mean - a.mean
      const q = Math.abs(diff) / se
      // Rounding could bring the distribution function a hair above 1, and p must not turn
      // negative.
      const p = Math.max(0, 1 - studentizedRangeCdf(q, k, df))
      return {
        a: a.name,
        b: b.name,
        diff,
        lo: diff - qcrit * se,
        hi: diff + qcrit * se,
        q,
        p,
        reject: p <= alpha,
      }
    }),
  )
  return { qcrit, pairs }
}

/** For designs with the same number of data in every cell. The factors' codes are compared as texts. */
export function twoWayAnova(
  codesA: readonly unknown[],
  codesB: readonly unknown[],
  responses: readonly unknown[],
  options: { alpha?: Typed } = {},
): TwoWayResult {
  const alpha = readAlpha(options.alpha)
  const data: { a: string; b: string; y: number }[] = []
  // Entries beyond the shortest of the three lists are ignored.
  for (let i = 0; i < Math.min(codesA.length, codesB.length, responses.length); i++) {
    const y = responses[i]
    // A row with a missing code or without a finite number is dropped whole. A response given as
    // text is dropped too, not converted.
    if (isCode(codesA[i]) && isCode(codesB[i]) && typeof y === 'number' && Number.isFinite(y)) {
      data.push({ a: String(codesA[i]), b: String(codesB[i]), y })
    }
  }
  // Levels are taken from the rows kept, so one whose rows were all dropped doesn't count.
  const [usedA, usedB] = [new Set(data.map((row) => row.a)), new Set(data.map((row) => row.b))]
  const [a, b] = [usedA.size, usedB.size]
  if (a < 2 || b < 2) throw new StatsError('Cada factor necesita al menos 2 niveles distintos.')
  const byCell = new Map<string, number[]>()
  for (const row of data) {
    // The line break keeps pairs such as ('1', '12') and ('11', '2') apart, which would be the
    // same text if simply joined.
    const key = `${row.a}\n${row.b}`
    byCell
      .set(key, byCell.get(key) ?? [])
      .get(key)!
      .push(row.y)
  }
  // Also reveals absent cells. Three data in a 2 × 2 design give m = 0.75, which no cell can have;
  // and if all cells present held m data, a missing one would make the total fall short of a·b·m.
  const m = data.length / (a * b)
  if ([...byCell.values()].some((cell) => cell.length !== m)) {
    throw new StatsError(
      'El diseño no está balanceado: cada combinación de niveles (A, B) debe tener el mismo número de datos. Este caso aún no está soportado.',
    )
  }

  const [levelsA, levelsB] = [levelsOf(usedA), levelsOf(usedB)]
  // The balance check guarantees that each combination of levels has its cell.
  const cells = levelsA.map((inA) => levelsB.map((inB) => byCell.get(`${inA}\n${inB}`)!))
  const all = cells.flat(2)
  const grand = listMean(all)
  const cellMeans = cells.map((row) => row.map((cell) => listMean(cell)))
  // Averaging cell means gives the mean of the data themselves, because the cells are equally
  // large.
  const meansA = cellMeans.map((row) => listMean(row))
  const meansB = levelsB.map((_, j) => listMean(cellMeans.map((row) => row[j]!)))
  const deviations = (means: Numbers) => listSum(means, (mean) => (mean - grand) ** 2)
  const sst = sumOfSquares(all, grand)
  // What is left of each cell mean once the effects of its row and column are taken away.
  const joint =
    m *
    listSum(
      cellMeans.flatMap((row, i) => row.map((mean, j) => mean - meansA[i]! - meansB[j]! + grand)),
      square,
    )
  const within = listSum(
    cells.flatMap((row, i) => row.map((cell, j) => sumOfSquares(cell, cellMeans[i]![j]))),
  )

  // The mean of a level of A rests on b·m data and that of a level of B on a·m, hence the weights.
  const effects = [
    { source: 'Factor A', ss: b * m * deviations(meansA), df: a - 1 },
    { source: 'Factor B', ss: a * m * deviations(meansB), df: b - 1 },
  ]
  const interaction = { ss: joint, df: (a - 1) * (b - 1) }
  if (m > 1) effects.push({ source: INTERACTION, ...interaction })
  // With one datum in a cell, what the factors don't explain together is the error.
  const error = m > 1 ? { ss: within, df: a * b * (m - 1) } : interaction
  // Compared with the total, because rounding leaves a tiny remainder in place of 0. The responses
  // 0.1, 0.2, 0.3, 0.4 in a 2 × 2 design are purely additive and are refused here.
  if (!(error.ss > 1e-12 * sst)) throw new StatsError('El error es nulo: no se puede calcular la F.')

  const mse = error.ss / error.df
  const tests = effects.map(({ source, ss, df }) =>
    buildTest({
      name: `ANOVA de dos factores: ${source}`,
      ...effectTexts(source),
      tail: 'greater',
      fixedTail: true,
      alpha,
      statSym: 'F',
      stat: ss / df / mse,
      dist: { id: 'f', params: { d1: df, d2: error.df } },
      rows: [
        ['gl', df],
        ['gl del error', error.df],
      ],
    }),
  )
  // Tests and effects share their order, so the index joins them.
  const rows = effects.map((effect, i): AnovaRow => {
    const { stat: F, p, reject } = tests[i]!
    return { ...effect, ms: effect.ss / effect.df, F, p, reject }
  })
  return {
    kind: 'anova2',
    name: 'ANOVA de dos factores',
    alpha,
    anova: [
      ...rows,
      { source: 'Error (residual)', ...error, ms: mse },
      { source: 'Total', ss: sst, df: all.length - 1 },
    ],
    tests,
    replicates: m,
    levelsA,
    levelsB,
    cellMeans,
    meansA,
    meansB,
    grand,
    warnings:
      m > 1
        ? []
        : ['Con un solo dato por celda no se puede estimar la interacción: se supone un modelo aditivo.'],
  }
}

/** The lists that hold data, each with its name or else its place in the input. */
export function namedGroups(
  lists: readonly (readonly unknown[])[],
  names: readonly string[] = [],
): NamedGroup[] {
  // Names are given before empty lists are removed: if the second of three is empty, the others
  // remain G1 and G3. An empty name also falls back to the place.
  const groups = lists
    .map((list, i) => ({ name: names[i] || `G${i + 1}`, values: finiteNumbers(list) }))
    .filter((group) => group.values.length)
  if (groups.length < 2) throw new StatsError('Hacen falta al menos 2 grupos con datos.')
  return groups
}

const square = (x: number) => x * x

/**
 * 0 and false are valid codes, which a plain truth test would lose.
 */
const isCode = (code: unknown) => code !== undefined && code !== null && code !== ''

function levelsOf(codes: Set<string>): string[] {
  // Numeric codes sort by value, so 2 comes before 10. For other texts the difference is NaN,
  // which is falsy, and the Spanish alphabetical order decides.
  return [...codes].sort((one, other) => Number(one) - Number(other) || one.localeCompare(other, 'es'))
}

const INTERACTION = 'Interacción A×B'

function effectTexts(source: string) {
  if (source === INTERACTION) {
    return {
      h0: '\\text{no hay interacción entre A y B}',
      h1: '\\text{hay interacción}',
      claim: 'hay interacción entre los factores A y B',
    }
  }
  // Lowers the word but restores its last letter, the factor's name: 'Factor A' becomes 'factor
  // A'.
  const factor = source.toLowerCase().replace(/.$/, (letter) => letter.toUpperCase())
  return {
    h0: `\\text{el ${factor} no tiene efecto}`,
    h1: '\\text{tiene efecto}',
    claim: `el ${factor} influye en la respuesta media`,
  }
}
