import { createStepList } from '../../../kit/steps.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { DecimalNumber } from '../numbers/decimal.ts'
import { latexOperand } from '../numbers/format.ts'

/** What does not apply to the case at hand. */
type Absent = false | undefined

/** A sentence, or a title with its formulas, which stand one under the other. */
export type Step = string | [title: string, ...formulas: string[]] | Absent

export function stepsList(ctx: AppContext, steps: Step[]): HTMLElement {
  const records = steps
    .filter((step) => !!step)
    .map((step) => {
      const [title, ...formulas] = typeof step === 'string' ? [step] : (step as string[])
      return {
        title: title!,
        latex: formulas.length ? tex`\begin{aligned}${formulas.join(NEW_LINE)}\end{aligned}` : '',
      }
    })
  return createStepList(records, ctx)
}

/** A chain of equalities with a line for each, as a phone's width asks. */
export const equation = (left: string, ...sides: string[]) =>
  left + sides.map((side) => `&=${side}`).join(NEW_LINE)

/** (1 − (1 + i)⁻ⁿ)/i, with letters and with values. At i = 0 it is its limit, n. */
export function annuityFactorLatex(rate: DecimalNumber, count: number, n = 'n', i = 'i') {
  const factor = (i: string, n: string) => (rate.isZero() ? n : tex`\frac{1-(1+${i})^{-${n}}}{${i}}`)
  return { letters: factor(i, n), values: factor(latexOperand(rate, 8), String(count)) }
}

export const tex = String.raw

const NEW_LINE = tex`\\[4pt]`
