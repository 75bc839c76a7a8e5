import { tgError, tgFill, tgLatex, tgNote } from '../../../../kit/frames/tool-parts.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { wrappedTable } from '../readouts.ts'

/** What an experiment says in words and numbers. Entries that are false are left out. */
export interface Report {
  formulas?: readonly string[]
  /** The large line, or lines. */
  headline?: string | readonly (string | false)[]
  /** Why there is no answer. */
  refusal?: string
  /** What to think of the answer. */
  warnings?: readonly (string | false)[]
  /** The first row of each is its head. */
  tables?: readonly (readonly (readonly string[] | false)[])[]
  notes?: readonly (string | false)[]
}

/**
 * The short answer and its details, to stand on either side of a graph. Only the parts that change are written anew, and the
 * answer to other settings: the optional values that are said with it may be others, though its text is the same.
 */
export function createReport(ctx: Pick<AppContext, 'renderLatex'>) {
  const summary = part((text: string) => h('p.tg-big', {}, text))
  const refusal = part((text: string) => tgError(text))
  const warnings = part((text: string) => h('p.verdict', { 'data-ok': 'false' }, text))
  const formulas = part((latex: string) => tgLatex(ctx, latex, true))
  const tables = part((rows: readonly (readonly string[] | false)[]) => {
    const [head, ...body] = rows.filter((row) => row !== false)
    return wrappedTable(head!, body)
  })
  const notes = part(tgNote)
  summary.el.ariaLive = 'polite'
  return {
    answer: [summary.el, refusal.el, warnings.el],
    details: [formulas.el, tables.el, notes.el],
    show(report: Report, isOther = true) {
      summary.show([report.headline ?? []].flat(), isOther)
      refusal.show([report.refusal ?? false])
      warnings.show(report.warnings)
      formulas.show(report.formulas)
      tables.show(report.tables)
      notes.show(report.notes)
    },
  }
}

function part<Item>(build: (item: Item) => HTMLElement) {
  const el = h('.ph-report')
  let shown = ''
  function show(items: readonly (Item | false)[] = [], isOther = false) {
    const content = JSON.stringify(items)
    if (content !== shown || isOther)
      tgFill(
        el,
        items.map((item) => item !== false && build(item)),
      )
    shown = content
  }
  return { el, show }
}
