/** What the answers of several tabs are built from. */
import { type Formula, formulaToLatex } from '../../../domain/logic/formula.ts'
import { bitOf } from '../../../domain/logic/truth.ts'
import { paragraph, type Row, table } from '../../../kit/frames/kit/blocks.ts'
import type { Answer } from '../../../kit/frames/kit/kit-form.ts'
import type { LogicState } from '../state.ts'

export type LogicAnswer = Answer<LogicState>

export const typeset = (formula: Formula) => paragraph({ latex: formulaToLatex(formula) })

/** How false and true are written. */
export type Signs = 'FV' | '01'

export const assignmentText = (vars: string[], row: number, signs: Signs = 'FV') =>
  vars.map((name, k) => `${name} = ${signs[bitOf(row, k, vars.length)]}`).join(', ') || 'sin variables'

/** A table whose numbers are truth values. */
export const truthGrid = (
  headers: string[],
  rows: Row[],
  { signs = 'FV', rowClasses }: { signs?: Signs; rowClasses?: (string | false)[] } = {},
) =>
  table(
    headers.map((text) => ({ text, cls: '', title: text })),
    rows.map((cells) =>
      cells.map((cell) =>
        typeof cell === 'number' ? { text: signs[cell]!, cls: cell ? 'is-true' : 'is-false' } : cell,
      ),
    ),
    { cls: 'lg-truth', rowClasses },
  )

/** The first items of a list, and a sign when there are more. */
export const someOf = (items: readonly (string | number)[], most = 256) =>
  items.slice(0, most).join(', ') + (items.length > most ? ', …' : '')
