import { counted } from '../../../engines/text/wording.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { nxBox } from '../../../kit/frames/numeric/numeric-parts.ts'
import { tgNote, tgSelect } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type Column, columnAt, ownTotals } from '../book/columns.ts'
import type { ComputedSheet } from '../book/exchange.ts'
import { columnRemarks } from '../book/remarks.ts'
import type { Cells } from '../book/workbook.ts'
import { columnName } from '../language/address.ts'

/** What the chart and the statistics both show of the sheet's columns. */

export const noNumbersNote = () =>
  h(
    '.empty',
    {},
    h('p', {}, 'La hoja no tiene números todavía.'),
    h('p', {}, 'Escribe datos en la pestaña Hoja o abre un ejemplo (menú → Ejemplos).'),
  )

/** One for each column that mixes kinds of unit. */
export const mixedNotes = (columns: readonly Column[]) =>
  [...new Set(columns)]
    .filter(({ isMixed }) => isMixed)
    .map(({ label }) =>
      tgNote(`La columna ${label} mezcla unidades de distinta clase, o valores con unidad y sin ella.`),
    )

/** One for each column that holds totals of itself, which falsify what is made of its readings. The first is read with the others. */
const totalsNotes = (
  cells: Cells,
  columns: readonly Column[],
  then: (totals: ReadonlyMap<number, string>) => string = () => '',
) =>
  [...new Set(columns)].flatMap((column) => {
    const totals = ownTotals(cells, column, column === columns[0] ? columns.slice(1) : [columns[0]!])
    const named = [...totals.values()].map((address) => `${address} (${cells[address]})`).join(', ')
    return totals.size
      ? nxBox(
          'warn',
          `Ojo: entre los datos de ${column.label} cuenta también su propio resumen, ${named}. ${then(totals)}`,
        )
      : []
  })

/** What falsifies the columns' readings, does not count, or may be read otherwise than it was meant. */
export const columnNotes = (
  sheet: ComputedSheet,
  columns: readonly Column[],
  withoutTotals?: Parameters<typeof totalsNotes>[2],
) => [
  ...totalsNotes(sheet.cells, columns, withoutTotals),
  ...[...new Set(columns)].flatMap(({ index, firstRow }) =>
    columnRemarks(sheet, index, firstRow).map(({ text }) => tgNote(`${text}.`)),
  ),
]

/** "B, 5 datos" */
export const sizedColumn = ({ index, readings }: Column) =>
  `${columnName(index)}, ${counted(readings.size, 'dato')}`

export function columnSelect(
  label: string,
  columns: readonly Column[],
  current: number,
  onChange: (index: number) => void,
) {
  let chosen = current
  const options = columns.map(({ index, label }) => [`${index}`, label] as const)
  const select = tgSelect<string>(label, options, `${current}`, (index) => {
    chosen = Number(index)
    onChange(chosen)
  })
  return saidAs(select, { value: () => sizedColumn(columnAt(columns, chosen)!) })
}
