import { listed } from '../../../engines/text/values-told.ts'
import { counted } from '../../../engines/text/wording.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { ReadingNote } from '../data/editor.ts'
import { boundInput, controlGroup, toolButton } from '../parts/controls.ts'
import { MAX_TABLE_SIDE } from '../state.ts'

type Table = string[][]

/** `reshaped` follows an edit that may change which controls there are; `edited`, any other. */
export interface FormListeners {
  edited(): void
  reshaped(): void
}

/** How many rows and columns have been written since the first cell was, which begins another table. */
const written = new WeakMap<Table, readonly [rows: number, columns: number]>()

/** A table of counts that grows and shrinks. */
export function countsTable(label: string, table: Table, { edited, reshaped }: FormListeners): HTMLElement {
  const columns = table[0]!
  function write(i: number, j: number) {
    const [rows, columns] = (i + j && written.get(table)) || [0, 0]
    if (rows || !(i + j)) written.set(table, [Math.max(rows, i + 1), Math.max(columns, j + 1)])
    edited()
  }

  const cell = (row: string[], i: number, j: number) =>
    h(
      'td',
      {},
      boundInput('', row, j, () => write(i, j), { name: `Fila ${i + 1}, columna ${j + 1}` }),
    )
  const heads = columns.map((_, j) => h('th', { scope: 'col' }, `C${j + 1}`))
  const lines = table.map((row, i) => {
    const cells = row.map((_, j) => cell(row, i, j))
    return h('tr', {}, h('th', { scope: 'row' }, `F${i + 1}`), cells)
  })
  const eachRow = (change: (row: string[]) => void) => () => table.forEach(change)
  const tools: [name: string, title: string, isPossible: boolean, how: () => void][] = [
    ['+ fila', 'Añadir una fila', table.length < MAX_TABLE_SIDE, () => table.push(columns.map(() => '0'))],
    ['− fila', 'Quitar la última fila', table.length > 2, () => table.pop()],
    ['+ columna', 'Añadir una columna', columns.length < MAX_TABLE_SIDE, eachRow((row) => row.push('0'))],
    ['− columna', 'Quitar la última columna', columns.length > 2, eachRow((row) => row.pop())],
  ]
  const buttons = tools.map(([name, title, isPossible, how]) => {
    const change = () => {
      how()
      reshaped()
    }
    const button = toolButton(name, () => isPossible && change(), title)
    return Object.assign(button, { ariaDisabled: String(!isPossible) })
  })
  const grid = h('table', {}, h('tr', {}, h('td'), heads), lines)
  return controlGroup(label, h('.sta-counts', {}, grid), h('.row', {}, buttons))
}

/** Who writes a smaller table over the last one sees what is left of that. Added rows and columns hold zeros. */
export function restOfTable(table: Table): ReadingNote | undefined {
  const [rows, columns] = written.get(table) ?? [0, 0]
  if (rows < 2 || columns < 2) return undefined
  const hasCounts = (cells: string[]) => cells.some((text) => Number(text) !== 0)
  const moreRows = table.slice(rows).some(hasCounts) ? table.length - rows : 0
  const moreColumns = table.some((row) => hasCounts(row.slice(columns))) ? table[0]!.length - columns : 0
  if (!moreRows && !moreColumns) return undefined
  const parts = [moreRows && counted(moreRows, 'fila'), moreColumns && counted(moreColumns, 'columna')]
  return {
    text: `La tabla tiene ${listed(parts.filter((part) => part !== 0))} más, de antes`,
    objection: moreRows + moreColumns === 1 ? 'Quitarla' : 'Quitarlas',
    object() {
      table.length -= moreRows
      for (const row of table) row.length -= moreColumns
    },
  }
}
