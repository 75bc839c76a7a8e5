import { shownFormula } from '../../engines/text/shown-formula.ts'
import { drawLine } from '../../engines/text/text-to-latex.ts'
import { displayStyleLatex, renderLatex } from '../../shell/ui/latex.ts'

/** Typed formulas as they were read. */
export const drawQuestion = (element: HTMLElement, formulas: readonly string[]): void =>
  renderLatex(
    element,
    displayStyleLatex(formulas.map((text) => shownFormula(drawLine(text).latex)).join(',\\quad ')),
  )
