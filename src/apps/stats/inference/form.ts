import { belongsTo } from '../../../kit/frames/belonging.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { optional } from '../../../kit/frames/optional.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { DataLists } from '../data/lists.ts'
import {
  boundInput,
  boundSelect,
  controlGroup,
  listChips,
  listOptions,
  sampleOptions,
  toolButton,
} from '../parts/controls.ts'
import { MAX_TABLE_SIDE } from '../state.ts'
import type { FieldSpec, Values } from './procedures/fields.ts'

/** `reshaped` follows an edit that may change which controls there are; `edited`, any other. */
export interface FormListeners {
  edited(): void
  reshaped(): void
}

/** The controls of the fields that are shown with these values, which they write. */
export function fieldControls(
  fields: Record<string, FieldSpec>,
  values: Values,
  data: DataLists,
  listeners: FormListeners,
): HTMLElement[] {
  const { edited, reshaped } = listeners
  function control(key: string, { kind, label, def, opts = [], rows, isPaired }: FieldSpec): HTMLElement {
    const select = (options: readonly Option[]) => boundSelect(label, values, key, options, reshaped)
    switch (kind) {
      case 'sel':
        return select(opts)
      case 'list':
        return select(isPaired || def === '' ? listOptions(data, def === '') : sampleOptions(data))
      case 'lists':
        return listChips(label, data, values, key, edited)
      case 'table':
        return countsTable(label, values[key] as string[][], listeners)
      default:
        return boundInput(label, values, key, edited, {
          placeholder: String(def),
          text: kind === 'text',
          rows,
        })
    }
  }
  const shown = Object.entries(fields).filter(([, { when }]) => when?.(values) !== false)
  const controls = new Map(shown.map(([key, field]) => [key, control(key, field) as HTMLLabelElement]))
  for (const [key, { empty, of = [] }] of shown) {
    const owners = of.flatMap((owner) => controls.get(owner) ?? [])
    if (empty) optional(controls.get(key)!, empty)
    if (owners.length) belongsTo(controls.get(key)!, ...owners)
  }
  return [...controls.values()]
}

function countsTable(label: string, rows: string[][], { edited, reshaped }: FormListeners): HTMLElement {
  const columns = rows[0]!
  const cell = (row: string[], i: number, j: number) =>
    h('td', {}, boundInput('', row, j, edited, { name: `Fila ${i + 1}, columna ${j + 1}` }))
  const heads = columns.map((_, j) => h('th', { scope: 'col' }, `C${j + 1}`))
  const lines = rows.map((row, i) => {
    const cells = row.map((_, j) => cell(row, i, j))
    return h('tr', {}, h('th', { scope: 'row' }, `F${i + 1}`), cells)
  })
  const eachRow = (change: (row: string[]) => void) => () => rows.forEach(change)
  const tools: [name: string, title: string, isPossible: boolean, change: () => void][] = [
    ['+ fila', 'Añadir una fila', rows.length < MAX_TABLE_SIDE, () => rows.push(columns.map(() => '0'))],
    ['− fila', 'Quitar la última fila', rows.length > 2, () => rows.pop()],
    ['+ columna', 'Añadir una columna', columns.length < MAX_TABLE_SIDE, eachRow((row) => row.push('0'))],
    ['− columna', 'Quitar la última columna', columns.length > 2, eachRow((row) => row.pop())],
  ]
  const buttons = tools.map(([name, title, isPossible, change]) => {
    const onClick = () => {
      if (!isPossible) return
      change()
      reshaped()
    }
    return Object.assign(toolButton(name, onClick, title), { ariaDisabled: String(!isPossible) })
  })
  const table = h('table', {}, h('tr', {}, h('td'), heads), lines)
  return controlGroup(label, h('.sta-counts', {}, table), h('.row', {}, buttons))
}
