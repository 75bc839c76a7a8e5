/** The flows of a project as they are typed: each row an amount, and for how many periods it repeats. */
import { textButton, textInput } from '../../../kit/frames/controls.ts'
import { optional } from '../../../kit/frames/optional.ts'
import { same } from '../../../shell/records/roles.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconButton, iconElement, iconTrash } from '../../../shell/ui/icons.ts'
import { fire, showValue } from '../../../shell/ui/text-field.ts'
import { follow, isTravelling } from '../../../shell/undo/typing.ts'
import { isExample } from '../../../shell/writing/examples.ts'
import { isWrittenOver } from '../../../shell/writing/field.ts'
import { isOfThisProblem } from '../../../shell/writing/problem.ts'
import { expandCashFlows } from '../money/cash-flows.ts'
import { parseAmount } from '../numbers/numerals.ts'
import { markingFault, type Reader } from '../parts/reader.ts'
import { remark } from '../parts/results.ts'
import type { Api } from '../parts/worksheet.ts'

export const MOST_ROWS = 500

export interface CashFlowRow {
  cf: string
  n: string
}

interface FlowListOptions {
  /** The projects that the app brings, and the fields that go with theirs. */
  examples: readonly CashFlowRow[][]
  ofExample(): HTMLInputElement[]
  /** A field has been written, or a row removed. */
  onChange(): void
}

export function createFlowList(
  { persist }: Api,
  record: { rows: CashFlowRow[] },
  { examples, ofExample, onChange }: FlowListOptions,
) {
  const head = h(
    '.fi-flow.nx-lab',
    {},
    ['t', 'Flujo CFⱼ', 'Veces Nⱼ', ''].map((title) => h('span', {}, title)),
  )
  const el = h('.fi-flows', { role: 'group', 'aria-label': 'Flujos de caja' }, head)
  const lines: FlowLine[] = []
  const addButton = textButton([iconElement(iconAdd, { size: 14 }), ' Añadir flujo'], add, {
    'aria-label': 'Añadir flujo',
  })
  /** Those that somebody has written in, and not the next example's. */
  let written: CashFlowRow[] | undefined

  function createLine(index: number): FlowLine {
    const field = (key: keyof CashFlowRow, inputmode: string) => {
      const input = textInput(null, '', { class: 'nx-in', inputmode })
      input.addEventListener('input', () => {
        record.rows[index]![key] = input.value
        persist()
      })
      input.addEventListener('change', changed)
      return input
    }
    const line = {
      period: h('span'),
      cf: field('cf', 'decimal'),
      n: field('n', 'numeric'),
      remove: iconButton(iconTrash, `Quitar el flujo ${index}`),
    }
    followWriting(line.cf, index)
    line.n.ariaLabel = `Repeticiones del flujo ${index}`
    line.n.disabled = index === 0
    optional(line.n, '1')
    // The keys go from field to field; the menu removes.
    line.remove.tabIndex = -1
    line.remove.dataset.once = ''
    line.remove.addEventListener('click', () => remove(index))
    el.append(h('.fi-flow', {}, Object.values(line)))
    return line
  }

  /** The flows of an example go with the first one: who writes another there begins a project of his own. */
  function followWriting(field: HTMLInputElement, index: number) {
    let leavesExample = false
    field.addEventListener('beforeinput', () => {
      if (isTravelling || !isWrittenOver(field)) return
      const { rows } = record
      written = rows
      leavesExample = !index && examples.some((example) => same(example, rows))
    })
    field.addEventListener('input', () => {
      if (!leavesExample) return
      leavesExample = false
      const empty = (other: HTMLInputElement, text = '') =>
        follow(field, other, () => {
          showValue(other, text)
          fire(other, 'input')
        })
      for (const { cf, n } of lines.slice(1)) {
        empty(cf)
        empty(n, '1')
      }
      for (const other of ofExample()) if (isExample(other)) empty(other)
    })
  }

  /** Who types a shorter project over a longer one sees what is left of that. Another outlay alone is no other project. */
  function restOfLast() {
    const isOfThis = lines.map(({ cf }) => isOfThisProblem(cf))
    const end = isOfThis.lastIndexOf(true) + 1
    const hasRest = record.rows.slice(end).some(({ cf }) => cf.trim())
    if (record.rows !== written || !isOfThis[0] || end < 2 || !hasRest) return undefined
    const [start] = lines[end]!.period.textContent.split('–')
    return remark('warn', `Desde t = ${start} quedan flujos de antes.`, {
      label: 'Quitarlos',
      run() {
        record.rows.splice(end)
        changed()
      },
    })
  }

  /** The lines stay and take other texts, so that none loses the focus. */
  function sync() {
    const { rows } = record
    for (const { period } of lines.splice(rows.length)) period.parentElement!.remove()
    let start = 0
    for (const [index, row] of rows.entries()) {
      lines[index] ??= createLine(index)
      const { period, cf, n, remove } = lines[index]
      const count = index ? (parseAmount(row.n)?.round().clamp(1, 1e9).toNumber() ?? 1) : 1
      period.textContent = count > 1 ? `${start}–${start + count - 1}` : String(start)
      cf.ariaLabel = `Flujo en t = ${period.textContent}`
      cf.value = row.cf
      n.value = index ? row.n : '1'
      remove.disabled = rows.length <= 2
      start += count
    }
    addButton.disabled = rows.length >= MOST_ROWS
  }

  function changed() {
    persist()
    sync()
    onChange()
  }

  function remove(index: number) {
    if (record.rows.length <= 2) return
    record.rows = record.rows.toSpliced(index, 1)
    changed()
  }

  /** The next flow stands behind the last one that is written. */
  function add() {
    const { rows } = record
    const next = rows.findLastIndex(({ cf }) => cf.trim()) + 1
    if (next === rows.length) rows.push({ cf: '0', n: '1' })
    persist()
    sync()
    lines[next]!.cf.focus()
    lines[next]!.cf.select()
  }

  const removeLast = () => remove(record.rows.length - 1)
  return { el, addButton, removeLast, sync, lines, restOfLast }
}

export interface FlowLine {
  period: HTMLElement
  cf: HTMLInputElement
  n: HTMLInputElement
  remove: HTMLButtonElement
}

/** Every period's flow, without the empty lines at the end; one that cannot be read is marked in its line. */
export async function readFlows(
  { amountIn, wholeIn }: Pick<Reader<string>, 'amountIn' | 'wholeIn'>,
  rows: CashFlowRow[],
  lines: FlowLine[] = [],
) {
  const read = []
  const last = Math.max(
    1,
    rows.findLastIndex(({ cf }) => cf.trim()),
  )
  for (const [j, { cf, n }] of rows.slice(0, last + 1).entries()) {
    read.push({
      cf: await markingFault(lines[j]?.cf, () => amountIn(cf, `el flujo ${j}`)),
      count: j
        ? await markingFault(lines[j]?.n, () => wholeIn(n.trim() || '1', `Nⱼ del flujo ${j}`, 1, 5000))
        : 1,
    })
  }
  return expandCashFlows(read)
}
