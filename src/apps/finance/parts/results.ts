/** What a computation tells, as data: the worksheet draws it, and a test reads it. */
import type { DecimalNumber } from '../numbers/decimal.ts'
import { latexOperand } from '../numbers/format.ts'

/** What does not apply to the case at hand. */
type Absent = false | '' | undefined

/** A sentence, or a title with its formulas, which stand one under the other. */
export type Step = string | [title: string, ...formulas: string[]] | Absent

/** One of the blocks of an answer, as the three functions below make them. */
export type Piece = ReturnType<typeof summary | typeof remark | typeof derivation> | Absent

type Figure = readonly [label: string, value: string | number]

/** The main result, and the figures that go with it. */
export const summary = (title: string, value: string, figures: (Figure | false)[] = []) => ({
  title,
  value,
  figures,
})

/** `choices` are the answers to what it asks. */
export const remark = (
  kind: 'help' | 'ok' | 'warn' | 'error',
  text: string,
  choices?: (readonly [label: string, run: () => void])[],
) => ({ kind, text, choices })

export const derivation = (heading: string, steps: Step[]) => ({ heading, steps })

/** A chain of equalities with a line for each, as a phone's width asks. A side may bring its sign. */
export const equation = (left: string, ...sides: string[]) =>
  left + sides.map((side) => `&${/^(=|\\approx)/.test(side) ? '' : '='}${side}`).join(NEW_LINE)

/** (1 − (1 + i)⁻ⁿ)/i, with letters and with values. At i = 0 it is its limit, n. */
export function annuityFactorLatex(rate: DecimalNumber, count: number, n = 'n', i = 'i') {
  const factor = (i: string, n: string) => (rate.isZero() ? n : tex`\frac{1-(1+${i})^{-${n}}}{${i}}`)
  return { letters: factor(i, n), values: factor(latexOperand(rate, 8), String(count)) }
}

export const tex = String.raw

export const NEW_LINE = tex`\\[4pt]`
