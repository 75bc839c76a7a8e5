import { withNamedLogarithms } from './command-bridge.ts'
import { latexToEngineText } from './engine-text.ts'

/**
 * A formula that was shown, as a line that means the same wherever it is typed again. What no line can say, such as a
 * function in pieces, is given as its LaTeX: nothing is lost in that.
 */
export function copiedFormula(latex: string): string {
  const source = latex
    .replace(/\\displaystyle(?![a-zA-Z])\s*/g, '')
    .replace(
      /\\left\[\s*\\begin\{matrix\}(.*?)\\end\{matrix\}\s*\\right\]/gs,
      '\\begin{bmatrix}$1\\end{bmatrix}',
    )
    .trim()
  // x = 1 or x = 2: words between formulas stay where they are.
  const parts = source.split(WORDS).map((part, at) => (at % 2 ? part.trim() : part && formulaLine(part)))
  return parts.includes(undefined) ? source : parts.filter(Boolean).join(' ')
}

/** Nothing for what is no formula, or only a piece of one. */
export function formulaLine(latex: string): string | undefined {
  if (/\\text(?![a-zA-Z])|\\begin\{(?:cases|array)\}/.test(latex)) return undefined
  try {
    const line = withNamedLogarithms(latexToEngineText(latex.replace(FACTOR, '$& \\cdot '))).replaceAll(
      'Infinity',
      '∞',
    )
    return line.includes('□') ? undefined : line
  } catch {
    return undefined
  }
}

const WORDS = /(?:\\q?quad|\\[,;: ]|\s)*\\text\{([^{}\\]*)\}(?:\\q?quad|\\[,;: ]|\s)*/
/** Answers write a product as x \left(…\right), and what is called as f{\left(…\right)}. */
const FACTOR = /(?<![a-zA-Z\\{])(?:[a-zA-Z]|\\pi)(?=\s+\\left\()/g
