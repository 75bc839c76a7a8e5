/*
 * Draws an editable table of counts with buttons that add or remove its last row or column. Cells
 * and buttons change the caller's array in place. A cell edit reports edited, while a change of
 * size reports reshaped, on which the caller has to build the table again: headings, cells and
 * button limits are fixed when it is drawn.
 */
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { boundInput, controlGroup, toolButton } from '../parts/controls.ts'
import { MAX_TABLE_SIDE } from '../state.ts'

type Table = string[][]

/** `reshaped` follows an edit that may change which controls there are; `edited`, any other. */
export interface FormListeners {
  edited(): void
  reshaped(): void
}

/** A table of counts that grows and shrinks. */
export function countsTable(label: string, table: Table, { edited, reshaped }: FormListeners): HTMLElement {
  // The first row sets the number of columns, so the table needs at least one row.
  const columns = table[0]!
  const cell = (row: string[], i: number, j: number) =>
    h('td', {}, boundInput('', row, j, edited, { name: `Fila ${i + 1}, columna ${j + 1}` }))
  const heads = columns.map((_, j) => h('th', { scope: 'col' }, `C${j + 1}`))
  const lines = table.map((row, i) => {
    const cells = row.map((_, j) => cell(row, i, j))
    return h('tr', {}, h('th', { scope: 'row' }, `F${i + 1}`), cells)
  })
  // Changing every row alike keeps the table rectangular.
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
    // The button is only marked as disabled for assistive technology and can still be pressed, so
    // the handler checks the limit itself.
    const button = toolButton(name, () => isPossible && change(), title)
    return Object.assign(button, { ariaDisabled: String(!isPossible) })
  })
  const grid = h('table', {}, h('tr', {}, h('td'), heads), lines)
  return controlGroup(label, h('.sta-counts', {}, grid), h('.row', {}, buttons))
}
