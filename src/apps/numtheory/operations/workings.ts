/** The tables that several operations show. */
import type { modPowTable } from '../arithmetic/congruences.ts'
import type { extendedEuclid } from '../arithmetic/euclid.ts'
import { say } from '../arithmetic/writing.ts'
import { type Block, card, cutNote, type Inline, note, styled, table } from './blocks.ts'

/**
 * Default columns in their order of display; callers may pass fewer.
 */
const COLUMNS = ['i', 'q', 'r', 's', 't'] as const

/** The row of the gcd is highlighted. */
export function extendedEuclidCard(
  title: string,
  { rows, count }: ReturnType<typeof extendedEuclid>,
  columns: readonly (typeof COLUMNS)[number][] = COLUMNS,
): Block {
  const cells = withGap(rows, (row) => columns.map((column) => row[column] ?? '—'))
  // The last row has remainder 0, so the row before it holds the gcd. The highlight counts in
  // `cells`, not `rows`, because a row of dots may have been added.
  return card(
    title,
    table([...columns], cells, { highlighted: cells.length - 2 }),
    gapNote(count - rows.length),
    rows.at(-2)!.r < 0n && note('El último resto no nulo es negativo: el mcd, s y t cambian de signo.'),
  )
}

/** The cells of numbered rows, with a row of dots where some are missing. */
export function withGap<Row extends { i: number }>(
  rows: readonly Row[],
  cellsOf: (row: Row) => (Inline | bigint | number)[],
) {
  return rows.flatMap((row, at) => {
    const cells = cellsOf(row)
    // Rows numbered 0, 1, 7 give dots between 1 and 7. The first row has no predecessor to compare
    // with, hence the test of `at`.
    return at && row.i > rows[at - 1]!.i + 1 ? [cells.map(() => '⋮'), cells] : [cells]
  })
}

export const gapNote = (omitted: number): Block | false =>
  omitted > 0 && note(say`Filas intermedias sin mostrar: ${omitted}.`)

/**
 * A bit of 1 means this square was multiplied into the accumulated product, so that cell is
 * marked; a 0 leaves the product unchanged.
 */
export const squaringsCard = ({ rows, bits }: ReturnType<typeof modPowTable>): Block =>
  card(
    'Cuadrados sucesivos (bits de derecha a izquierda)',
    table(
      ['k', 'bit', 'b^(2^k) mod m', 'acumulado'],
      rows.map(({ bit, base, acc }, k) => [k, bit, base, styled(acc, bit === '1' ? 'is-true' : 'st-zero')]),
    ),
    cutNote(rows.length, bits.length),
  )
