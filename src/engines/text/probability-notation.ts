import { functionGiven } from './defined-names.ts'

/**
 * Whether a formula speaks of events and distributions, as P(A|B) and X ~ N(0, 1) do. These name something, and no line
 * has a value for them; a name that the user has defined is the user's.
 */
export function isProbabilityNotation(latex: string, defined: readonly string[]): boolean {
  // P(V) = nRT/V is a function of the line's own.
  const known = [...defined, functionGiven(latex)?.name ?? '']
  const text = latex.replace(/\\(?:left|right|,|;)(?![A-Za-z])|\s/g, '')
  return NOTATIONS.some((notation) => {
    const found = notation.exec(text)
    return found !== null && !known.includes(found[1] ?? '') && !known.includes(found[0][0]!)
  })
}

/** The name that a user may have given another meaning is the first group. */
const NOTATIONS = [
  // Events are capitals, or comparisons: P(n) and P(5) are permutations.
  /(?<![A-Za-z{])P\((?:\\(?:overline|bar)\{)?([A-Z])(?:\}|'|\^\{?c\}?)?\)/,
  /(?<![A-Za-z{])(P)\([^()]*(?:\\mid|\||[<>=]|\\(?:le|ge|leq|geq|cup|cap)(?![a-z]))/,
  /(?<![A-Za-z{])(E)\[[A-Z][^\]]*\]/,
  /\\operatorname\{(Po|Exp|Var)\}\(/,
  /(?<![A-Za-z{])(B)\([^(),;]+[,;][^(),;]+\)/,
  /\\mathcal\{?(N)\}?\(/,
  /\\(chi)\^\{?2\}?_/,
  /(?<![A-Za-z{])(F)_\{\d+,\d+\}/,
  /[A-Z]\\sim/,
]

export const PROBABILITY_IS_ELSEWHERE =
  'Esta notación nombra sucesos y distribuciones: aquí no tiene valor. Las distribuciones se calculan en la app Estadística.'
