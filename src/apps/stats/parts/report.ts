import type { AnovaRow } from '../../../domain/statistics/inference/analysis-of-variance.ts'
import { StatsError } from '../../../domain/statistics/stats-error.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import type { Child, Children } from '../../../kit/frames/controls.ts'
import { resultTable } from '../../../kit/frames/table.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import { num, pWithStars } from './texts.ts'

/** What results are put together from. */

export type Typesetter = Pick<AppContext, 'renderLatex'>

export function formula({ renderLatex }: Typesetter, latex: string, small = false): HTMLElement {
  const el = h('.math.sta-formula')
  el.classList.toggle('is-small', small)
  renderLatex(el, displayStyleLatex(latex))
  return el
}

export const note = (text: string) => h('p.note', {}, writtenMath(text))

export const busyNote = () => h('p.busy', { role: 'status' }, 'Calculando…')

/** What a result is, in bold, with what else its first line says. */
export function nameLine(name: string, ...remarks: (string | false)[]) {
  const rest = remarks.map((remark) => remark && ` · ${remark}`)
  return h('p', {}, h('b', {}, name), rest)
}

export const summaryBlock = (...children: Children[]) => h('.sta-summary', {}, ...children)

/** The summary of a result: its name with the remarks on it, the body, and last what it warns of. */
export const resultSummary = (
  { name, warnings = [] }: { name: string; warnings?: readonly string[] },
  remarks: (string | false)[],
  ...body: Children[]
) => summaryBlock(nameLine(name, ...remarks), ...body, warningList(warnings))

export function warningList(warnings: readonly string[]) {
  const items = [...new Set(warnings)].map((text) => h('li.warning', {}, text))
  return items.length > 0 && h('ul.sta-warns', {}, items)
}

/** A refusal is the user's to read; any other error is a fault, and is logged too. */
export function errorNote(error: unknown): HTMLElement {
  if (!(error instanceof StatsError)) console.error('[stats]', error)
  return h('p.error.sta-error', { role: 'alert' }, messageOf(error))
}

/** Whether an answer is the note of an error. */
export const isRefusedAnswer = (answer: HTMLElement) => answer.querySelector('.sta-error') !== null

/** What `build` gives, or the note of its error. */
export function orErrorNote(build: () => Children): Children {
  try {
    return build()
  } catch (error) {
    return errorNote(error)
  }
}

/** One row for each item. */
export const statsTable = <Item>(
  headers: readonly string[],
  items: readonly Item[],
  cells: (item: Item, index: number) => readonly Child[],
): HTMLElement => {
  const rows = { length: items.length, at: (i: number) => (i in items ? cells(items[i]!, i) : undefined) }
  return resultTable(['table-scroll', 'sta-table'], headers, rows, { most: 60 })
}

export const anovaTable = (rows: readonly AnovaRow[], ssDigits = 6) =>
  statsTable(['Fuente', 'SC', 'gl', 'CM', 'F', 'p'], rows, ({ source, ss, df, ms, F, p }) => [
    source,
    num(ss, ssDigits),
    String(df),
    ms === undefined ? '' : num(ms),
    F === undefined ? '' : num(F, 5),
    p === undefined ? '' : pWithStars(p),
  ])
