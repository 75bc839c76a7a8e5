import { textToLatex } from '../../engines/text/text-to-latex.ts'
import { insertTemplate, type MathField } from './editing.ts'

/** Writes a text at the caret as a formula, whether it is LaTeX or a plain line such as sqrt(2)/2. */
export function insertText(field: MathField, text: string): void {
  const source = text.trim().replace(/^\$+|\$+$/g, '')
  const latex = /\\[a-zA-Z]/.test(source) ? source : textToLatex(source)
  if (latex === null) field.insert(source, { format: 'ascii-math', focus: true })
  else insertTemplate(field, latex)
}
