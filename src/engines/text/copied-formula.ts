import { asTyped } from './command-bridge.ts'
import { latexToEngineText } from './engine-text.ts'
import { withSigns } from './latex-tree.ts'
import { withoutMarkup } from './markup.ts'

/**
 * A formula that was shown, as a line that means the same wherever it is typed again. What no line can say, such as a
 * function in pieces, is given as its LaTeX: nothing is lost in that.
 */
export function copiedFormula(latex: string): string {
  const source = withoutMarkup(latex)
    .replace(/\\(?:displaystyle|mathbf|vec|cancel|boxed)(?![a-zA-Z])\s*/g, '')
    .replace(UNIT, '\\text{$1}')
    .replace(/_\{\\text\{([\p{L}\d]+)\}\}/gu, '_{$1}')
    .replace(/\\\\\[\d+pt\]/g, '\\\\ ')
    // A calculation that goes on in the next row is one line.
    .replace(/\\begin\{aligned\}(.*?)\\end\{aligned\}/gs, (rows, inside: string) => {
      const line = inside.replace(/\\\\\s*&\s*(?==|\\approx)/g, ' ')
      return line.includes('\\\\') ? rows : line.replaceAll('&', '')
    })
    .replace(
      /\\left\[\s*\\begin\{(matrix|array)\}(?:\{[clr]+\})?(.*?)\\end\{\1\}\s*\\right\]/gs,
      '\\begin{bmatrix}$2\\end{bmatrix}',
    )
    .trim()
  // x = 1 or x = 2: words between formulas stay where they are.
  const parts = source.split(WORDS).map((part, at) => (at % 2 ? part.trim() : part && formulaLine(part)))
  if (!parts.includes(undefined)) return parts.filter(Boolean).join(' ')
  // Of logic and sets, the signs are all.
  const signs = withSigns(source)
  return signs.includes('\\') ? source : signs
}

/** Nothing for what is no formula, or only a piece of one; it may begin with the sign of its value, as ≈ 3.46. */
export function formulaLine(latex: string): string | undefined {
  if (/\\text(?![a-zA-Z])|\\begin\{(?:cases|array)\}/.test(latex)) return undefined
  const [sign, command] = /^\s*(?:(=)|\\approx(?![a-zA-Z]))\s*/.exec(latex) ?? []
  if (sign) {
    const value = formulaLine(latex.slice(sign.length))
    return value && `${command ?? '≈'} ${value}`
  }
  try {
    const line = asTyped(
      latexToEngineText(latex.replace(FACTOR, '$& \\cdot '), { own: namesIn(latex) }),
    ).replaceAll('Infinity', '∞')
    if (line.includes('□')) return undefined
    // The engine has no points: it makes the vector [1, -2] of (1, −2).
    return /\[|\\lbrack|matrix\}/.test(latex) ? line : line.replace(/\[([^[\]]*)\]/g, '($1)')
  } catch {
    return undefined
  }
}

/** Behind its number, and behind all factors: 547.92 Hz. */
const UNIT =
  /\\[ ,;:]\s*\\mathrm\{([^{}\\]+)\}(?=\s*(?:$|[=,]|\\(?:approx|q?quad|end|to|[\\;])(?![a-zA-Z])))/g
const WORDS = /(?:\\q?quad|\\[,;: ]|\s)*\\text\{([^{}\\]*)\}(?:\\q?quad|\\[,;: ]|\s)*/
/** P_2 is a pressure here, and no permutation. */
const namesIn = (latex: string) =>
  [...latex.matchAll(/P_\{?(\d+)/g)].map(([, index]) => ({ name: `P_${index}`, params: [] }))

/** Answers write a product as x \left(…\right), and what is called as f{\left(…\right)}. */
const FACTOR = /(?<![a-zA-Z\\{])(?:[a-zA-Z]|\\pi)(?=\s+\\left\()/g
