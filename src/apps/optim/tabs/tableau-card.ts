/*
 * Turns one simplex step into a titled section with its table and its note. Each constraint row is
 * named after its basic variable and holds the column entries, the right-hand side and, where
 * there are any, the ratio; the cost row and an optional row of column ratios follow. The entering
 * and leaving indices decide the marks throughout.
 */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { heading } from '../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { TableauStep } from '../linear/tableau.ts'
import { type BigMValue, type Display, formatLpValue } from '../linear/values.ts'
import { cell, row, table } from './parts.ts'

/** One simplex table with its pivot marked, and the note that explains it. */
export function tableauCard(step: TableauStep, at: number, display: Display): HTMLElement {
  const { cols, T, rhs, basis, zrow, zval, entering, leaving, colRatios, phase } = step
  // A missing value becomes a dash. An exact zero is an object and therefore truthy, so it is
  // still written as a number.
  const value = (exact: ExactFraction | BigMValue | null | undefined, mark?: string | false) =>
    cell(exact ? formatLpValue(exact, display) : '—', mark)
  const ratio = (exact: ExactFraction | null | undefined, isChosen: boolean) =>
    value(exact, isChosen ? 'is-chosen' : 'is-muted')
  // Without a single ratio this is falsy, and the extra column disappears from the header and the
  // rows alike.
  const ratios = step.ratios?.some(Boolean) && step.ratios

  const rows = T.map((entries, i) => {
    // Within the entering column, the cell of the leaving row is the pivot and the others are
    // merely shaded.
    const mark = i === leaving ? 'is-pivot' : 'is-column'
    const cells = cols.map((_, j) => value(entries[j], j === entering && mark))
    return row(
      cols[basis[i]!],
      [...cells, value(rhs[i], 'is-aug'), ratios && ratio(ratios[i], i === leaving)],
      i === leaving && 'is-leaving',
    )
  })
  const costs = zrow.map((cost, j) => value(cost, j === entering && 'is-column is-chosen'))
  // The blank cell keeps this row as long as the others when the ratio column is shown.
  rows.push(row('zⱼ − cⱼ', [...costs, value(zval, 'is-aug'), ratios && cell('')], 'is-total'))
  // Here the ratios run along the columns and the chosen one belongs to the entering variable,
  // unlike the ratios above, where it belongs to the leaving row.
  if (colRatios) {
    rows.push(
      row('|(zⱼ−cⱼ)/aᵣⱼ|', [
        ...colRatios.map((exact, j) => ratio(exact, j === entering)),
        cell('', 'is-aug'),
      ]),
    )
  }
  const title = `Tabla ${at + 1}`
  return h(
    'section.op-step',
    { 'aria-label': title },
    heading(phase ? `${title} · Fase ${phase}` : title),
    table(['Básica', ...cols, 'LD', ...(ratios ? ['Cociente'] : [])], rows),
    h('p', {}, step.note),
  )
}
