/*
 * Compares observed counts with expected ones and adds up the squared differences, each divided by
 * its expected count, into a χ² statistic for buildTest. For goodness of fit the expected counts
 * come from the caller or from equal shares; for a table they follow from the totals of its rows
 * and columns. Both tests check their input before dividing, share the warnings about small
 * expected counts, and return the cell-by-cell figures beside the test result.
 */
import { listSum, type Numbers } from '../lists.ts'
import { checkNumber, readAlpha, readNumber, type Typed, typedWhole } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { buildTest, type ResultRow, type TestResult } from './test-result.ts'

/** χ² tests of counts: against a proposed distribution, and in a contingency table. */

export interface GoodnessTable {
  observed: number[]
  expected: number[]
  /** (O − E)²/E. */
  contrib: number[]
  /** (O − E)/√E. */
  resid: number[]
}

export interface ContingencyTable {
  observed: number[][]
  expected: number[][]
  /** (|O − E| − correction)²/E. */
  contrib: number[][]
  /** What Yates takes off each difference, which are alike: 0.5, or all of a smaller one. */
  correction: number
  /**
   * (O − E)/√E with its sign and without the correction of Yates, so its squares are not `contrib`
   * when that applies.
   */
  resid: number[][]
  rowTotals: number[]
  colTotals: number[]
  total: number
}

/** Without `expected` or `probs` every category is as likely; `ddof` counts the parameters estimated from the data. */
export function goodnessOfFitTest(
  counts: readonly Typed[],
  options: {
    expected?: readonly Typed[]
    probs?: readonly Typed[]
    ddof?: Typed
    alpha?: Typed
  } = {},
): TestResult & { table: GoodnessTable } {
  const observed = counts.map((count, i) => readCount(count, `Observada ${i + 1}`))
  const k = observed.length
  if (k < 2) throw new StatsError('Hacen falta al menos 2 categorías.')
  const total = listSum(observed)
  // The expected counts are shares of this total and would all be 0.
  if (!(total > 0)) throw new StatsError('La suma de las frecuencias observadas es 0.')

  const expected = expectedCounts(k, total, options)
  // Each estimated parameter costs a degree of freedom. Three categories with 2 of them leave 3 −
  // 1 − 2 = 0, which the next line refuses.
  const nu = k - 1 - readNumber(options.ddof ?? 0, 'Parámetros estimados m', { integer: true, min: 0 })
  if (nu < 1) throw new StatsError('No quedan grados de libertad (demasiados parámetros estimados).')

  // The sign shows whether a category has more or fewer than expected; squaring loses it, so both
  // lists are kept.
  const resid = observed.map((count, i) => (count - expected[i]!) / Math.sqrt(expected[i]!))
  const contrib = resid.map((r) => r * r)
  // Any departure from the proposal makes the sum larger, so only the upper tail counts. Observed
  // 30, 20, 10 against 20 each contribute 5, 0 and 5, a statistic of 10 with 2 degrees of freedom.
  const result = buildTest({
    name: 'Prueba χ² de bondad de ajuste',
    h0: '\\text{los datos siguen la distribución propuesta}',
    h1: '\\text{no la siguen}',
    claim: 'los datos no siguen la distribución propuesta',
    tail: 'greater',
    fixedTail: true,
    alpha: readAlpha(options.alpha),
    statSym: '\\chi^2',
    stat: listSum(contrib),
    dist: { id: 'chi2', params: { k: nu } },
    rows: [
      ['N (total)', total],
      ['Categorías', k],
      ['gl = k − 1 − m', nu],
    ],
    warnings: expectedCountWarnings([expected]),
  })
  return { ...result, table: { observed, expected, contrib, resid } }
}

export function contingencyTest(
  cells: readonly (readonly Typed[])[],
  options: { kind?: 'independence' | 'homogeneity'; yates?: boolean; alpha?: Typed } = {},
): TestResult & { table: ContingencyTable; cramerV: number } {
  const observed = cells.map((row, i) => row.map((cell, j) => readCount(cell, `Celda (${i + 1}, ${j + 1})`)))
  // An empty table has no first row; it counts as 0 columns and is refused next.
  const [rows, columns] = [observed.length, observed[0]?.length ?? 0]
  if (rows < 2 || columns < 2) throw new StatsError('La tabla debe tener al menos 2 filas y 2 columnas.')
  // Must come before the column totals, which read each row at the positions of the first.
  if (observed.some((row) => row.length !== columns)) {
    throw new StatsError('Todas las filas deben tener el mismo número de columnas.')
  }
  const rowTotals = observed.map((row) => listSum(row))
  const colTotals = observed[0]!.map((_, j) => listSum(observed.map((row) => row[j]!)))
  // Such a row or column would have expected counts of 0, by which the statistic divides.
  if ([...rowTotals, ...colTotals].some((sum) => sum === 0)) {
    throw new StatsError('Hay una fila o una columna con total 0: elimínala.')
  }

  const total = listSum(rowTotals)
  const nu = (rows - 1) * (columns - 1)
  // The correction is for 2 × 2 tables, the ones with a single degree of freedom; for larger ones
  // the option is ignored without an error.
  const hasYates = options.yates === true && nu === 1
  // What independence predicts from the totals: a row of 30 and a column of 40 among 100 give 30 ·
  // 40 / 100 = 12.
  const expected = rowTotals.map((inRow) => colTotals.map((inColumn) => (inRow * inColumn) / total))
  // Applies a formula to each observed count and its expected one, keeping the shape of the table.
  const each = (of: (o: number, e: number) => number) =>
    observed.map((row, i) => row.map((o, j) => of(o, expected[i]![j]!)))
  const most = hasYates ? 0.5 : 0
  // In a 2 × 2 table the four differences have the same size, so the first cell stands for all.
  // With 10, 20 / 30, 40 it is |10 − 12| = 2 and the correction is the full 0.5; with 10, 20 / 30,
  // 61 it is about 0.08, and all of it goes.
  const correction = Math.min(most, Math.abs(observed[0]![0]! - expected[0]![0]!))
  // Of smaller differences nothing is left, not even what rounding makes them differ by.
  const contrib = each((o, e) => Math.max(0, Math.abs(o - e) - most) ** 2 / e)
  const chi2 = listSum(contrib.flat())
  // Scales the statistic to run from 0 to 1 whatever the size of the table. It uses the corrected
  // χ² when Yates applies.
  const cramerV = Math.sqrt(chi2 / (total * Math.min(rows - 1, columns - 1)))

  const isHomogeneity = options.kind === 'homogeneity'
  // Independence and homogeneity share the whole calculation; `kind` changes just the wording.
  const result = buildTest({
    name: `Prueba χ² de ${isHomogeneity ? 'homogeneidad' : 'independencia'} (${rows} × ${columns})`,
    h0: isHomogeneity
      ? '\\text{las poblaciones (filas) tienen la misma distribución}'
      : '\\text{las dos variables son independientes}',
    h1: isHomogeneity
      ? '\\text{al menos una población es distinta}'
      : '\\text{las variables están relacionadas}',
    claim: isHomogeneity
      ? 'las poblaciones no tienen la misma distribución'
      : 'las dos variables están relacionadas (no son independientes)',
    tail: 'greater',
    fixedTail: true,
    alpha: readAlpha(options.alpha),
    statSym: '\\chi^2',
    stat: chi2,
    dist: { id: 'chi2', params: { k: nu } },
    rows: [
      ['N (total)', total],
      ['gl = (r − 1)(c − 1)', nu],
      ['V de Cramér', cramerV],
      ...(hasYates ? [['Corrección de Yates', 'sí'] satisfies ResultRow] : []),
    ],
    warnings: expectedCountWarnings(expected),
  })
  const resid = each((o, e) => (o - e) / Math.sqrt(e))
  return {
    ...result,
    table: { observed, expected, contrib, correction, resid, rowTotals, colTotals, total },
    cramerV,
  }
}

/** Small expected counts make the χ² approximation doubtful; they never stop a test. */
function expectedCountWarnings(tables: readonly Numbers[]): string[] {
  const counts = tables.flat()
  // The graver warning replaces the other one, so at most one is returned.
  if (counts.some((count) => count < 1)) {
    return ['Hay frecuencias esperadas menores que 1: la aproximación χ² no es válida (agrupa categorías).']
  }
  // Exactly a fifth is still accepted: 1 small count of 5 passes, 1 of 4 (25 %) brings the
  // warning.
  const share = counts.filter((count) => count < 5).length / counts.length
  if (share <= 0.2) return []
  return [
    `El ${Math.round(share * 100)} % de las frecuencias esperadas es menor que 5 (máximo recomendado: 20 %).`,
  ]
}

function expectedCounts(
  k: number,
  total: number,
  { expected = [], probs = [] }: { expected?: readonly Typed[]; probs?: readonly Typed[] },
): number[] {
  // `expected` takes precedence: when both lists are given, `probs` is not looked at.
  if (expected.length) {
    if (expected.length !== k) {
      throw new StatsError(`Hay ${k} observadas y ${expected.length} esperadas: deben coincidir.`)
    }
    const counts = readPositive(expected, 'Esperada')
    const sum = listSum(counts)
    // Expected counts may be given as mere proportions. For 60 observed, 1, 1, 2 become 15, 15,
    // 30; sums that already agree leave the caller's figures untouched.
    return Math.abs(sum - total) > 1e-6 * total ? counts.map((count) => (count * total) / sum) : counts
  }
  if (probs.length) {
    if (probs.length !== k) {
      throw new StatsError(`Hay ${k} observadas y ${probs.length} probabilidades: deben coincidir.`)
    }
    const shares = readPositive(probs, 'Probabilidad')
    const sum = listSum(shares)
    // Leaves room for rounded probabilities. Three times 0.333 add up to 0.999 and pass, and
    // dividing by that sum below still gives each a full third of the total.
    if (Math.abs(sum - 1) > 0.01) {
      throw new StatsError(`Las probabilidades suman ${sum.toPrecision(6)}; deben sumar 1.`)
    }
    return shares.map((share) => (total * share) / sum)
  }
  return new Array<number>(k).fill(total / k)
}

/**
 * The label is numbered from 1, so that an error names the entry as the user counts them.
 */
function readPositive(values: readonly Typed[], label: string): number[] {
  return values.map((value, i) => readNumber(value, `${label} ${i + 1}`, { min: 0, open: true }))
}

/** Counts are whole, so that 1.250 is a thousand and some. Weighted ones may have decimals. */
const readCount = (value: Typed, label: string) => checkNumber(typedWhole(value), label, { min: 0 })
