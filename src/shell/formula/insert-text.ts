import { withoutMarkup } from '../../engines/text/markup.ts'
import { drawLine } from '../../engines/text/text-to-latex.ts'
import { insertTemplate, type MathField } from './editing.ts'

/** Writes a text at the caret as a formula, whether it is LaTeX or a plain line such as sqrt(2)/2. */
export function insertText(field: MathField, text: string): void {
  const source = text.trim().replace(/^\$+|\$+$/g, '')
  if (/\\[a-zA-Z]/.test(source)) insertLatex(field, source)
  else insertTemplate(field, drawLine(source).latex)
}

/** Writes LaTeX from elsewhere at the caret: its mathematics, and nothing else. */
export function insertLatex(field: MathField, latex: string): void {
  insertTemplate(field, withoutMarkup(latex))
}
