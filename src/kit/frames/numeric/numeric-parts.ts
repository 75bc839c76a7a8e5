import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { createAutoFitPlotCanvas } from '../../plot/auto-fit-canvas.ts'
import { clearFaults } from '../answer.ts'
import {
  boundControls,
  type Children,
  type Control,
  choiceList,
  labelled,
  type Option,
  type Settable,
  segmentedControl,
  type TextKey,
  textButton,
  textInput,
} from '../controls.ts'
import { saidAs, unsaid } from '../given.ts'
import { type NxCell, nxFormatNumber, resultTable, shownCell } from '../table.ts'
import { writtenMath } from '../written-math.ts'

export { type NxCell, nxFormatNumber } from '../table.ts'

/** A field of a form, written into the state field `key`. */
export type NxField<Key extends string> = {
  key: Key
  label: string
  title?: string
  placeholder?: string
  size?: 'narrow' | 'mid' | 'wide'
  /** It is optional, and this holds while it is empty: an answer then begins with it. */
  empty?: string
  /** Its short name where an answer begins with what it was computed with; false where that says it itself. */
  said?: string | false
} & ({ type: 'select'; options: readonly Option[] } | { type?: 'text' | 'number' | 'words' | 'textarea' })

export interface NxForm<Key extends string> {
  el: HTMLElement
  inputs: Record<Key, Control>
  /** Shows values that were set in the state. */
  sync(): void
  /** Hands a field's text to a reader, and marks the field when that fails. */
  read<Value>(key: Key, reader: (text: string) => Value): Value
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
  const { bind, inputs, read, sync } = boundControls<State, Key>(state)
  const el = h('.nx-form')
  for (const field of fields) {
    const { key, label, title, empty, placeholder = empty, size, said } = field
    const look = { class: 'nx-in', title, id: `nx-${key}-${Math.random().toString(36).slice(2, 7)}` }
    const input =
      field.type === 'select'
        ? choiceList(null, field.options, undefined, look)
        : textInput(null, '', {
            ...look,
            placeholder,
            rows: field.type === 'textarea' && 2,
            inputmode: { number: 'decimal', words: 'text', textarea: null, text: null }[field.type ?? 'text'],
          })
    bind(key, input)
    if (said === false) unsaid(input)
    else saidAs(input, { name: said, empty })
    const settle = () => input.removeAttribute('data-edited')
    input.addEventListener('input', () => input.setAttribute('data-edited', ''))
    // Browsers tell of no change when the same text was written again.
    input.addEventListener('blur', settle)
    input.addEventListener('change', () => {
      settle()
      onChange(key)
    })
    const wrap = Object.assign(labelled(label, input, 'nx'), { htmlFor: input.id })
    if (size) wrap.classList.add(`is-${size}`)
    if (field.type === 'select' && size !== 'wide') {
      const longest = Math.max(...field.options.map(([, text]) => text.length))
      if (longest > 13) el.classList.add('has-long-choices')
      if (longest > 24) wrap.classList.add('has-longest')
    }
    el.append(wrap)
  }
  return {
    el,
    inputs,
    read,
    sync() {
      clearFaults(el)
      for (const input of Object.values<Control>(inputs)) input.removeAttribute('data-edited')
      sync()
    },
  }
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
  const draw = (shown: typeof rows) => {
    const at = (index: number) => shown.at(index)?.map((cell) => nxFormatNumber(cell, digits))
    const rowClass = (row: number) => highlightLast && row === shown.length - 1 && 'is-last'
    const scroll = tall ? 'table-scroll nx-scroll is-tall' : 'table-scroll nx-scroll'
    const options = { caption, rowClass, most: MOST_ROWS_AT_ONCE }
    return resultTable([scroll, 'nx-table'], headers, { length: shown.length, at }, options)
  }
  if (rows.length <= maxRows) return h('div', {}, draw(rows))

  const ends = draw([...rows.slice(0, maxRows - 5), ...rows.slice(-4)])
  const gap = h('td.is-text', { colspan: headers.length }, `… ${rows.length - maxRows + 1} filas más …`)
  ends.querySelector('tbody')!.children[maxRows - 5]!.before(h('tr', {}, gap))
  const showAll = () => {
    more.remove()
    ends.replaceWith(draw(rows))
  }
  const more = textButton(`Ver las ${rows.length} filas`, showAll, { class: 'ghost nx-more' })
  return h('div', {}, ends, more)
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
  return h('.table-scroll.nx-scroll', {}, h('table.nx-table', {}, head, h('tbody', {}, ...body)))
}

const BOXES = { help: 'note', ok: 'verdict', warn: 'verdict', error: 'error' }

export function nxBox(kind: 'help' | 'ok' | 'warn' | 'error', ...children: Children[]): HTMLElement {
  return h(`div.${BOXES[kind]}.nx-${kind}`, { role: kind === 'error' && 'alert' }, ...children)
}

type Kpi = readonly [label: string, value: NxCell, tooltip?: string]

/** The figures that sum a result up; what does not apply is left out. */
export function nxKpis(figures: readonly (Kpi | false | null | undefined)[]): HTMLElement {
  const figure = ([label, value, title]: Kpi) =>
    h(
      '.nx-kpi',
      { title },
      h('span', {}, writtenMath(label)),
      h('b', {}, writtenMath(nxFormatNumber(value, 8))),
    )
  return h(
    '.nx-kpis',
    {},
    figures.map((given) => given && figure(given)),
  )
}

/** The main result: what it is, its value, perhaps with a line about it, and the figures that go with it. */
export function nxSummary(
  label: string,
  value: Children,
  figures: Parameters<typeof nxKpis>[0] = [],
): HTMLElement {
  const [result, line] = [value].flat()
  return h(
    '.summary',
    {},
    h('p.note', {}, label),
    result && h('p.tg-big', {}, shownCell(result)),
    line && h('p', {}, shownCell(line)),
    figures.some(Boolean) && nxKpis(figures),
  )
}

export function nxSegmented<Value extends string>(
  options: readonly Option<Value>[],
  current: NoInfer<Value>,
  onChange: (value: Value) => void,
  ariaLabel: string,
): Settable<Value, HTMLElement> {
  return segmentedControl(ariaLabel, options, current, onChange, ['segmented nx-seg'])
}

export function nxLegend(pairs: readonly (readonly [colour: string, label: string])[]): HTMLElement {
  return h(
    '.legend.nx-legend',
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
    '.plot.nx-canvas-box',
    { title: 'Arrastra para mover · rueda o pellizco para zoom · doble clic para reencuadrar' },
    canvas,
  )
  return { el, plot: createAutoFitPlotCanvas(canvas, options), canvas }
}
