/** The flows of a project as they are typed: each row an amount, and for how many periods it repeats. */
import { textButton, textInput } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconButton, iconElement, iconTrash } from '../../../shell/ui/icons.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { expandCashFlows } from '../money/cash-flows.ts'
import { parseAmount } from '../numbers/numerals.ts'
import { markingFault, type Reader } from '../parts/reader.ts'
import type { Api } from '../parts/worksheet.ts'

export const MOST_ROWS = 500

export interface CashFlowRow {
  cf: string
  n: string
}

/** `onChange` hears that a field has been written, or a row removed. */
export function createFlowList({ persist }: Api, record: { rows: CashFlowRow[] }, onChange: () => void) {
  const head = h(
    '.fi-flow.nx-lab',
    {},
    ['t', 'Flujo CFⱼ', 'Veces Nⱼ', ''].map((title) => h('span', {}, title)),
  )
  const el = h('.fi-flows', { role: 'group', 'aria-label': 'Flujos de caja' }, head)
  saidAs(el, { name: 'Flujos', value: () => namedFlows(writtenRows(record.rows)) })
  const lines: FlowLine[] = []
  const addButton = textButton([iconElement(iconAdd, { size: 14 }), ' Añadir flujo'], add, {
    'aria-label': 'Añadir flujo',
  })

  function createLine(index: number): FlowLine {
    const field = (key: keyof CashFlowRow, inputmode: string) => {
      const input = unsaid(
        textInput(null, '', { class: 'nx-in', inputmode, placeholder: key === 'n' && '1' }),
      )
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
    line.n.ariaLabel = `Repeticiones del flujo ${index}`
    line.n.disabled = index === 0
    // The keys go from field to field; the menu removes.
    line.remove.tabIndex = -1
    line.remove.dataset.once = ''
    line.remove.addEventListener('click', () => remove(index))
    el.append(h('.fi-flow', {}, Object.values(line)))
    return line
  }

  /** The lines stay and take other texts, so that none loses the focus. */
  function sync() {
    const { rows } = record
    for (const { period } of lines.splice(rows.length)) period.parentElement!.remove()
    let start = 0
    for (const [index, row] of rows.entries()) {
      lines[index] ??= createLine(index)
      const { period, cf, n, remove } = lines[index]
      const count = index ? countOf(row.n) : 1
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
    enterField(lines[next]!.cf)
  }

  const removeLast = () => remove(record.rows.length - 1)
  return { el, addButton, removeLast, sync, lines }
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
  for (const [j, { cf, n }] of writtenRows(rows).entries()) {
    read.push({
      cf: await markingFault(lines[j]?.cf, () => amountIn(cf, `el flujo ${j}`)),
      count: j
        ? await markingFault(lines[j]?.n, () => wholeIn(n.trim() || '1', `Nⱼ del flujo ${j}`, 1, 5000))
        : 1,
    })
  }
  return expandCashFlows(read)
}

/** Without the empty lines at the end. */
const writtenRows = (rows: CashFlowRow[]) =>
  rows.slice(0, Math.max(2, 1 + rows.findLastIndex(({ cf }) => cf.trim())))

/** 6: −1200; 5 × 390. Of many, how they begin and end. */
function namedFlows(rows: CashFlowRow[]): string {
  const names = rows.map(({ cf, n }, at) => (at && countOf(n) > 1 ? `${n} × ${cf}` : cf))
  const shown = names.length > MOST_NAMED ? [...names.slice(0, MOST_NAMED - 2), '…', names.at(-1)] : names
  return `${rows.reduce((count, { n }, at) => count + (at ? countOf(n) : 1), 0)}: ${shown.join('; ')}`
}
const MOST_NAMED = 8

/** How often a flow repeats, as far as it can be read. */
const countOf = (n: string) => parseAmount(n)?.round().clamp(1, 1e9).toNumber() ?? 1
