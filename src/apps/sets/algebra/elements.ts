/** Lists of elements, and conditions on them, as they are typed. */
import { parseElementList } from '../../../domain/logic/first-order/definitions.ts'
import { parseFolFormula } from '../../../domain/logic/first-order/syntax.ts'
import { FiniteSet, type SetValue } from '../../../domain/sets/finite-set.ts'
import { pointedItems } from '../../../engines/typed/items.ts'

/** What stands between a set's braces: "1..3, a, (1, 2), {4}, ∅". */
export function readElements(text: string, depth = 0): SetValue[] {
  if (depth > 20) throw new Error('Hay demasiadas llaves unas dentro de otras.')
  const pieces = pointedItems(text).filter(Boolean)
  const values: SetValue[][] = []
  for (let at = 0; at < pieces.length; at++) {
    // "1, …, 9" and "1, 3, …, 9" are several pieces and one range.
    const dots = pieces.slice(at, at + 3).findIndex((piece) => piece === '…' || piece === '...')
    const piece = dots > 0 ? pieces.slice(at, at + dots + 2).join(', ') : pieces[at]!
    if (dots === 2 && breaksStep(pieces.slice(Math.max(0, at - 1), at + 2)))
      throw new Error(
        `En «${pieces[at - 1]}, ${piece}» la diferencia no es constante: escribe todos los elementos.`,
      )
    if (dots > 0) at += dots + 1
    const inner = () => readElements(piece.slice(1, -1), depth + 1)
    if (piece === '∅') values.push([new FiniteSet()])
    else if (/^\{.*\}$/s.test(piece)) values.push([new FiniteSet(inner())])
    else values.push(/^\(.*[{∅].*\)$/s.test(piece) ? [inner()] : parseElementList(piece))
    if (values.length > 20 && values.reduce((count, { length }) => count + length, 0) > 20_000)
      throw new Error('Hay demasiados elementos.')
  }
  return values.flat()
}

/** Whether three numbers are like 1, 2, 4, which no range of equal steps goes on from. */
function breaksStep(pieces: string[]): boolean {
  const [a = Number.NaN, b = Number.NaN, c = Number.NaN] = pieces.map((piece) =>
    Number(piece.replace('−', '-')),
  )
  return Math.abs(c - b - (b - a)) > 0
}

/** A set typed with or without its braces, in order. */
export function readElementSet(text: string): SetValue[] {
  const bare = splitOutside(text, /[,;]/).length > 1 ? text : text.replace(/^\s*(?:\{(.*)\}|∅)\s*$/s, '$1')
  return new FiniteSet(readElements(bare)).values()
}

/** Whether a text is like "(1,a), (2,b)": brackets that hold commas, and nothing but commas between them. */
export const isPairList = (text: string) =>
  /^\s*\{?\s*\(/.test(text) &&
  splitOutside(text.replace(/^\s*\{(.*)\}\s*$/s, '$1'), /[,;]/).every(
    (piece) =>
      !piece ||
      (/^\(.*\)$/s.test(piece) &&
        splitOutside(piece, /[^()]/).filter(Boolean).length === 1 &&
        splitOutside(piece.slice(1, -1), /,/).length > 1),
  )

/** Outside all brackets, a comma between digits can only be decimal. */
export const withDecimalPoints = (rule: string) =>
  splitOutside(rule, /,/).reduce(
    (before, piece) => `${before}${/\d$/.test(before) && /^\d/.test(piece) ? '.' : ', '}${piece}`,
  )

/** A formula in which "x + y es par", "x divide a y", "x | y" and "|x − y| < 2" may stand too. */
export function readCondition(text: string, variables: string[]) {
  const variable = `(?:${variables.join('|')})`
  const operand = `(?:\\d*${variable}|\\d+|\\([^()]*\\))`
  const hasY = variables.includes('y')
  const worded = withDecimalPoints(text)
    .replace(/(?<=\S)\s+y\s+(?=\S)/g, hasY ? '$&' : ' ∧ ')
    // xy and x(x + 1) are products.
    .replace(new RegExp(`(?<![\\p{L}\\d_])${variable}{2,}(?![\\p{L}\\d_(])`, 'gu'), (names) =>
      [...names].join('*'),
    )
    .replace(new RegExp(`(?<![\\p{L}_])(\\d*${variable})(?=\\()|(\\))(?=\\()`, 'gu'), '$1$2*')
    .replace(/\s+divide\s+a\s+/g, ' ∣ ')
    .replace(
      new RegExp(
        `(?<![\\w∀∃])((?:${operand}\\s*[-−+*·×^]\\s*)*${operand})\\s+(no\\s+)?(?:es\\s+)?(par|impar|primo)\\b(?!\\s*\\()`,
        'g',
      ),
      (_, term, no, test) => `${no ? '¬' : ''}${test}(${term})`,
    )
  // Between two connectives, one bar can only part two terms, and two bars enclose one.
  const clauses = worded.split(/([∧∨&→↔⊻]|\|\||\b(?:and|or)\b)/).map((clause, at) => {
    const bars = clause.split('|').length - 1
    if (at % 2 || !bars) return clause
    const comparisons = clause.match(/[<>=≤≥≠∈∉∣]+|\b(?:par|impar|primo|divide|cuadrado)\s*\(/g)?.length ?? 0
    if (bars === 1 && !comparisons) return clause.replace('|', '∣')
    return bars % 2 === 0 && comparisons === 1 ? clause.replace(/\|([^|]+)\|/g, 'abs($1)') : clause
  })
  return parseFolFormula(clauses.join(''))
}

/** The trimmed pieces between the separators that stand outside all brackets and quotes. */
export function splitOutside(text: string, separator: RegExp): string[] {
  const pieces = ['']
  let depth = 0
  for (const [sign] of text.matchAll(/"[^"]*"|(?<![\p{L}\d)\]}'])'[^']*'|./gsu)) {
    if ('([{'.includes(sign)) depth++
    if (!depth && sign.length === 1 && separator.test(sign)) pieces.push('')
    else pieces[pieces.length - 1] += sign
    if (')]}'.includes(sign)) depth = Math.max(0, depth - 1)
  }
  return pieces.map((piece) => piece.trim())
}
