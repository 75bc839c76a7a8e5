/*
 * Reads the text of a «caso» into patterns and tests values against them. parseCasePatterns splits
 * the text and lets readPattern classify each item; casePatternMatches later takes one pattern at
 * a time. A pattern keeps its operands as text, and the caller's evaluate turns them into values
 * at each test, so they can depend on variables.
 */
import { fail } from './errors.ts'
import { compareValues } from './operations.ts'
import { splitList, splitRange } from './scanning.ts'
import { type Value, valuesEqual } from './values.ts'

export type Comparison = '<' | '>' | '≤' | '≥' | '=' | '≠'

/** One item of a «caso»: any value, a value, a comparison or a range. */
export type CasePattern =
  | { tipo: 'otro'; txt: string }
  | { tipo: 'igual'; txt: string }
  | { tipo: 'cmp'; op: Comparison; txt: string }
  | { tipo: 'rango'; a: string; b: string; txt: string }

/** Each comparison in plain signs, which are also Python's. */
export const PLAIN_COMPARISONS: Record<Comparison, string> = {
  '≤': '<=',
  '≥': '>=',
  '≠': '!=',
  '=': '==',
  '<': '<',
  '>': '>',
}

/**
 * The two-character signs come first; otherwise «<=» would be read as «<» followed by a stray «=».
 */
export const COMPARISON_SIGN = /[<>!=]=|[<>=≤≥≠]/

/**
 * Turns «<=» into «≤» and «==» into «=». A sign that is not a plain form, such as «≤» or a single
 * «=», comes back unchanged.
 */
export const comparisonOf = (sign: string) =>
  (Object.entries(PLAIN_COMPARISONS).find(([, plain]) => plain === sign)?.[0] ?? sign) as Comparison

export function parseCasePatterns(text: string): CasePattern[] {
  if (!text.trim()) {
    fail(
      'Este caso está vacío: escribe el valor (o varios: 1, 2, 3), un rango (1..5) o una condición (> 90).',
    )
  }
  const items = splitList(text)
  return items.map((item, k) => {
    const pattern = readPattern(item)
    const next = items[k + 1]
    // Catches a decimal comma that was split as a list: «> 3,5» gives the items «> 3» and «5», so
    // the message asks whether 3.5 was meant. With a space after the comma the text no longer
    // matches, and two items are accepted.
    if (
      pattern.tipo === 'cmp' &&
      '<>≤≥'.includes(pattern.op) &&
      text.includes(`${item},${next}`) &&
      /^\d+$/.test(next!)
    ) {
      fail(`¿${pattern.txt}.${next}, o ${pattern.txt} y ${next}? Escribe ${item}.${next} o ${item}; ${next}.`)
    }
    return pattern
  })
}

export function casePatternMatches(
  value: Value,
  pattern: CasePattern,
  evaluate: (text: string) => Value,
): boolean {
  if (pattern.tipo === 'otro') return true
  if (pattern.tipo === 'rango') {
    const { a, b } = pattern
    const [low, high] = [evaluate(a), evaluate(b)]
    // A reversed range such as 5..1 would match nothing, so it fails instead. Both ends belong to
    // the range: 5 matches 1..5.
    if (compareValues(low, high) > 0) {
      fail(`El rango «${a}..${b}» va de mayor a menor: escríbelo de menor a mayor (${b}..${a}).`)
    }
    return compareValues(low, value) <= 0 && compareValues(value, high) <= 0
  }
  const op = pattern.tipo === 'cmp' ? pattern.op : '='
  // The last comparison flips the answer for «≠»: with value 4 and «≠ 4», valuesEqual gives true,
  // the right side is false, and the pattern does not match.
  if (op === '=' || op === '≠') return valuesEqual(value, evaluate(pattern.txt)) === (op === '=')
  const order = compareValues(value, evaluate(pattern.txt))
  return { '<': order < 0, '>': order > 0, '≤': order <= 0, '≥': order >= 0 }[op]
}

function readPattern(txt: string): CasePattern {
  if (/^(?:_|otro|cualquiera)$/i.test(txt)) return { tipo: 'otro', txt }
  const sign = COMPARISON_SIGN.exec(txt)
  // Only a sign at the very start makes a comparison; one further inside leaves the item to be
  // read as a range or a value.
  if (sign?.index === 0)
    return { tipo: 'cmp', op: comparisonOf(sign[0]), txt: txt.slice(sign[0].length).trim() }
  // «de 1 a 5» gives the ends 1 and 5. Without two ends, the whole item is one value to be
  // equalled.
  const [a, b] = /^de\s+(.+?)\s+a\s+(.+)$/i.exec(txt)?.slice(1) ?? splitRange(txt) ?? []
  return a && b ? { tipo: 'rango', a, b, txt } : { tipo: 'igual', txt }
}
