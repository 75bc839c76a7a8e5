import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { showValue } from '../../../shell/ui/text-field.ts'
import { createAutoFitPlotCanvas } from '../../plot/auto-fit-canvas.ts'
import { createWindowedRows } from '../../windowed-rows.ts'
import { clearFaults, markFault } from '../answer.ts'
import {
  type Children,
  type Option,
  optionElements,
  PLAIN_TEXT,
  type Settable,
  segmentedControl,
  type TextKey,
} from '../controls.ts'
import { type NxCell, nxFormatNumber, tableParts } from '../table.ts'
import { writtenMath } from '../written-math.ts'

export { type NxCell, nxFormatNumber } from '../table.ts'

/** A field of a form, written into the state field `key`. */
export type NxField<Key extends string> = {
  key: Key
  label: string
  title?: string
  placeholder?: string
  size?: 'narrow' | 'mid' | 'wide'
} & ({ type: 'select'; options: readonly Option[] } | { type?: 'text' | 'number' | 'words' | 'textarea' })

type NxInput = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

export interface NxForm<Key extends string> {
  el: HTMLElement
  inputs: Record<Key, NxInput>
  /** Shows values that were set in the state. */
  sync(): void
  /** Hands a field's text to a reader, and marks the field when that fails. */
  read<Value>(key: Key, reader: (text: string) => Value | Promise<Value>): Promise<Value>
}

/**
 * A form bound to `state`: what is typed is there at once, and `onChange` is told when a field has been written or a
 * choice made. It is for the caller to persist.
 */
export function nxForm<State extends object, Key extends TextKey<State>>(
  fields: readonly NxField<Key>[],
  state: State,
  onChange: (key: Key) => void,
): NxForm<Key> {
  const inputs = {} as Record<Key, NxInput>
  const el = h('.nx-form')

  for (const field of fields) {
    const { key, label, title, placeholder, size } = field
    const id = `nx-${key}-${Math.random().toString(36).slice(2, 7)}`
    const typed = { id, title, placeholder, ...PLAIN_TEXT }
    const input =
      field.type === 'select'
        ? h('select.nx-in.field', { id, title }, ...optionElements(field.options))
        : field.type === 'textarea'
          ? h('textarea.nx-in.field', typed)
          : h('input.nx-in.field', {
              type: 'text',
              inputmode: { number: 'decimal', words: 'text', text: null }[field.type ?? 'text'],
              ...typed,
            })
    const write = () => {
      state[key] = input.value as State[Key]
    }
    input.addEventListener('input', write)
    input.addEventListener('change', () => {
      write()
      onChange(key)
    })
    inputs[key] = input
    const wrap = h('label.nx-field', { for: id }, h('span.nx-lab', {}, label), input)
    if (size) wrap.classList.add(`is-${size}`)
    el.append(wrap)
  }

  async function read<Value>(key: Key, reader: (text: string) => Value | Promise<Value>) {
    try {
      return await reader(state[key] as string)
    } catch (error) {
      markFault(inputs[key])
      throw error
    }
  }

  function sync() {
    clearFaults(el)
    for (const { key } of fields) showValue(inputs[key], (state[key] as string | undefined) ?? '')
  }
  sync()
  return { el, inputs, sync, read }
}

/**
 * A table of results. Numbers are written with `digits` significant digits. A long one shows its first rows and its
 * last ones until the reader asks for all.
 */
export function nxTable(
  headers: readonly string[],
  rows: readonly (readonly NxCell[])[],
  {
    maxRows = 40,
    tall = true,
    highlightLast = true,
    digits = 10,
    caption,
  }: { maxRows?: number; tall?: boolean; highlightLast?: boolean; digits?: number; caption?: string } = {},
): HTMLElement {
  const write = (cells: readonly NxCell[]) => cells.map((cell) => nxFormatNumber(cell, digits))
  const { head, row } = tableParts(write(rows[0] ?? []))
  const writeRow = (cells: readonly NxCell[]) => row(write(cells))
  const body = h('tbody')
  const show = (shown: HTMLElement[]) => {
    if (highlightLast) shown.at(-1)?.classList.add('is-last')
    body.replaceChildren(...shown)
  }
  const table = h('table.nx-table', {}, caption && h('caption.nx-help', {}, caption), head(headers), body)
  const scroll = h('.nx-scroll', {}, table)
  scroll.classList.toggle('is-tall', tall)
  const el = h('div', {}, scroll)

  if (rows.length <= maxRows) {
    show(rows.map(writeRow))
    return el
  }
  const hidden = rows.length - maxRows + 1
  show([
    ...rows.slice(0, maxRows - 5).map(writeRow),
    h('tr', {}, h('td.is-text', { colspan: headers.length }, `… ${hidden} filas más …`)),
    ...rows.slice(-4).map(writeRow),
  ])
  const more = h('button.btn.ghost.nx-more', { type: 'button' }, `Ver las ${rows.length} filas`)
  more.addEventListener('click', () => {
    more.remove()
    if (rows.length <= MOST_ROWS_AT_ONCE) return show(rows.map(writeRow))
    scroll.classList.add('is-tall')
    createWindowedRows(scroll, body, (index) => {
      const made = writeRow(rows[index]!)
      made.classList.toggle('is-last', highlightLast && index === rows.length - 1)
      return made
    }).show(rows.length)
  })
  el.append(more)
  return el
}

const MOST_ROWS_AT_ONCE = 200

/** A matrix, with names for its rows and columns where they are given, and a rule before the column `aug`. */
export function nxMatrixTable(
  rows: readonly (readonly NxCell[])[],
  {
    colHead,
    rowHead,
    mark,
    digits = 6,
    aug,
  }: {
    colHead?: readonly string[]
    rowHead?: readonly string[]
    /** The style class of a cell that stands out. */
    mark?(row: number, column: number): string | null | undefined | false
    digits?: number
    aug?: number
  } = {},
): HTMLElement {
  const head =
    colHead &&
    h('thead', {}, h('tr', {}, rowHead && h('td'), ...colHead.map((name) => h('th', { scope: 'col' }, name))))
  const body = rows.map((cells, row) =>
    h(
      'tr',
      {},
      rowHead && h('th', { scope: 'row' }, rowHead[row]),
      ...cells.map((cell, column) => {
        const classes = [mark?.(row, column), column === aug && 'is-aug'].filter(Boolean)
        return h('td', { class: classes.join(' ') || undefined }, writtenMath(nxFormatNumber(cell, digits)))
      }),
    ),
  )
  return h('.nx-scroll', {}, h('table.nx-table', {}, head, h('tbody', {}, ...body)))
}

export function nxBox(kind: 'help' | 'ok' | 'warn' | 'error', ...children: Children[]): HTMLElement {
  return h(`div.nx-${kind}`, { role: kind === 'error' && 'alert' }, ...children)
}

/** The figures that sum a result up. */
export function nxKpis(pairs: readonly (readonly [label: string, value: NxCell])[]): HTMLElement {
  return h(
    '.nx-kpis',
    {},
    ...pairs.map(([label, value]) =>
      h('.nx-kpi', {}, h('span', {}, writtenMath(label)), h('b', {}, writtenMath(nxFormatNumber(value, 8)))),
    ),
  )
}

export function nxSegmented<Value extends string>(
  options: readonly Option<Value>[],
  current: NoInfer<Value>,
  onChange: (value: Value) => void,
  ariaLabel: string,
): Settable<Value, HTMLElement> {
  return segmentedControl({ group: 'nx-seg', button: 'nx-seg-btn' }, ariaLabel, options, current, onChange)
}

export function nxLegend(pairs: readonly (readonly [colour: string, label: string])[]): HTMLElement {
  return h(
    '.nx-legend',
    {},
    ...pairs.map(([background, label]) =>
      h('span', {}, h('i', { style: { background } }), h('span', {}, writtenMath(label))),
    ),
  )
}

/** A chart that fits itself to its data until the user moves it. */
export function nxCanvasPlot(
  ariaLabel: string,
  options?: Parameters<typeof createAutoFitPlotCanvas>[1],
): { el: HTMLElement; plot: ReturnType<typeof createAutoFitPlotCanvas>; canvas: HTMLCanvasElement } {
  const canvas = h('canvas.nx-canvas', { role: 'img', 'aria-label': ariaLabel })
  const el = h(
    '.nx-canvas-box',
    { title: 'Arrastra para mover · rueda o pellizco para zoom · doble clic para reencuadrar' },
    canvas,
  )
  return { el, plot: createAutoFitPlotCanvas(canvas, options), canvas }
}
