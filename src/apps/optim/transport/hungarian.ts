/*
 * Solves the assignment problem by the Hungarian method in exact fractions and records the steps
 * for display. The matrix is made square, turned into losses when maximising, and reduced by rows
 * and columns. Each round then looks for independent zeros: n of them end the search, while fewer
 * lead to a shift of the matrix that creates a new zero. The generator pauses once a round, so a
 * caller can spread or stop the work.
 */
import { type ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { greatest, least, total } from '../fractions.ts'
import type { Sense } from '../linear/model.ts'
import { type Cell, type Costs, checkSize, formatAmount } from './table.ts'

/**
 * Neighbouring steps may hold the very same matrix, so M must never be altered in place.
 */
export interface HungarianStep {
  title: string
  M: Costs
  /** The lines that cover the zeros. */
  cover?: { rows: boolean[]; cols: boolean[] }
  /** The row chosen for each column. */
  match?: number[]
}

/** The best one-to-one assignment of rows to columns. Of a matrix that is not square, some lines stay out. */
export function* hungarianAssignment(
  matrix: Costs,
  sense: Sense,
): Generator<void, { assignment: Cell[]; cost: ExactFraction; steps: HungarianStep[] }> {
  checkSize(matrix)
  const n = Math.max(matrix.length, matrix[0]!.length)
  const lines = [...Array(n).keys()]
  const steps: HungarianStep[] = []
  let M = lines.map((i) => lines.map((j) => matrix[i]?.[j] ?? fractionZero))
  // Builds a new matrix instead of editing the old one, which earlier steps still show.
  function change(title: string, entryAt: (entry: ExactFraction, i: number, j: number) => ExactFraction) {
    M = M.map((row, i) => row.map((entry, j) => entryAt(entry, i, j)))
    steps.push({ title, M })
  }
  if (matrix.length !== matrix[0]!.length) {
    steps.push({ title: `Se completa a ${n}×${n} con filas/columnas ficticias de costo 0.`, M })
  }
  if (sense === 'max') {
    // With a largest gain of 9, gains of 9 and 5 become losses of 0 and 4. Dummy lines stay at 0;
    // as their cells are all alike, they do not favour any choice.
    const top = greatest(matrix.flat())!
    change(`Maximizar: se usa la matriz de pérdidas (${formatAmount(top)} − cᵢⱼ).`, (entry, i, j) =>
      matrix[i]?.[j] ? top.sub(entry) : entry,
    )
  }
  const rowLeast = M.map((row) => least(row)!)
  change('Paso 1: a cada fila se le resta su mínimo.', (entry, i) => entry.sub(rowLeast[i]!))
  // Has to be taken after the row step, because the minima must be those of the already reduced
  // matrix.
  const columnLeast = lines.map((j) => least(M.map((row) => row[j]!))!)
  change('Paso 2: a cada columna se le resta su mínimo.', (entry, _, j) => entry.sub(columnLeast[j]!))

  // Each round covers one more column or matches one more row: there are n² at most.
  for (;;) {
    yield
    const { match, cover, size } = matchZeros(M)
    if (size === n) {
      steps.push({ title: `Se pueden elegir ${n} ceros independientes: asignación óptima.`, M, match })
      // Turns the match by column into pairs by row and drops those that fall on a dummy line. A
      // real cost of 0 is an object, so its pair stays.
      const assignment = lines.map((i): Cell => [i, match.indexOf(i)]).filter(([i, j]) => matrix[i]?.[j])
      return { assignment, cost: total(assignment.map(([i, j]) => matrix[i]![j]!)), steps }
    }
    const times = (i: number, j: number) => Number(cover.rows[i]) + Number(cover.cols[j])
    // Fewer than n lines cannot cover an n×n matrix, so an uncovered cell exists, and it is above
    // 0 because the zeros are covered.
    const k = least(M.flatMap((row, i) => row.filter((_, j) => !times(i, j))))!
    const title = `Paso 3: ${size} rectas cubren todos los ceros (< ${n}). Menor elemento no cubierto: ${formatAmount(k)}.`
    steps.push({ title, M, cover })
    // With k = 2 an uncovered 5 becomes 3, an entry under one line stays, and a 1 at a crossing
    // becomes 3. This equals taking k from the uncovered rows and adding it to the covered
    // columns, so the ranking of the assignments is kept.
    change(
      `Paso 4: se resta ${formatAmount(k)} a los no cubiertos y se suma a las intersecciones.`,
      (entry, i, j) => (times(i, j) === 1 ? entry : times(i, j) ? entry.add(k) : entry.sub(k)),
    )
  }
}

/** A largest set of independent zeros, by augmenting paths, and as few lines that cover all zeros (König). */
function matchZeros(M: Costs) {
  const match = M.map(() => -1)
  // Seeks a zero for the row, moving the row that holds its column elsewhere if need be. `reached`
  // keeps a column from being tried twice, and the match changes only along a path that succeeds.
  function augment(i: number, reached: Set<number>): boolean {
    return M[i]!.some((entry, j) => {
      if (!entry.isZero() || reached.has(j)) return false
      reached.add(j)
      if (match[j]! >= 0 && !augment(match[j]!, reached)) return false
      match[j] = i
      return true
    })
  }
  const unmatched = [...M.keys()].filter((i) => !augment(i, new Set()))
  const reached = new Set<number>()
  // The matching is already as large as possible, so these searches fail and leave it unchanged;
  // they serve to collect the columns reached from unmatched rows.
  for (const i of unmatched) augment(i, reached)
  // Each matched pair gives one line: its column if reached, otherwise its row. The number of
  // lines therefore equals `size`.
  const cover = {
    rows: M.map((_, i) => match.includes(i) && !reached.has(match.indexOf(i))),
    cols: M.map((_, j) => reached.has(j)),
  }
  return { match, cover, size: M.length - unmatched.length }
}
