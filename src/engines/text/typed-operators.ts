import { greekNames } from '../tree/names.ts'
import { type DrawnLine, GAP } from './write-latex.ts'

/** A sign of calculus with what it runs over, as it is typed or said: lim x->0, suma k=1 a 10, int 0 to 1. */
export interface TypedOperator extends DrawnLine {
  /** Where the line goes on. */
  end: number
}

const SIGNS = new Map<string, '\\int ' | '\\lim ' | '\\sum ' | '\\prod '>([
  ...['int', '∫', 'integral', 'integrar', 'integrate'].map((word) => [word, '\\int '] as const),
  ...['lim', 'limite', 'límite', 'limit'].map((word) => [word, '\\lim '] as const),
  ...['sum', '∑', 'suma', 'sumatorio'].map((word) => [word, '\\sum '] as const),
  ...['prod', 'producto', 'productorio'].map((word) => [word, '\\prod '] as const),
])
/** These are the sign whatever follows, and the others only where a range does. */
const IS_SIGN = /^(?:int|lim|sum|prod|∫|∑)$/

const WORDS = [...SIGNS.keys()].filter((word) => word.length > 1)
export const OPERATOR = new RegExp(`(?<![\\p{L}\\d])(?:${WORDS.join('|')})(?!\\p{L})|[∫∑]`, 'gu')

/** The operator whose word was found in the line; undefined for a function or another word. */
export function operatorAt(
  line: string,
  { 0: word, index }: RegExpExecArray,
  draw: (bound: string) => DrawnLine,
): TypedOperator | undefined {
  const sign = SIGNS.get(word)!
  let end = index + word.length
  const take = (pattern: RegExp) => {
    pattern.lastIndex = end
    const found = pattern.exec(line)
    if (found) end += found[0].length
    return found
  }
  let latex: string = sign
  let depth = 0
  let brackets = 0
  /** A limit of the range, in which typing goes on while nothing follows it. */
  const bound = (text: string, places = 1) => {
    const [, value = '', side] = /^(.+?)\^?([-+])?$/.exec(text) ?? []
    const drawn = draw(value)
    const isLast = end === line.length && !/\s$/.test(line)
    if (isLast) depth = places + drawn.depth + (side ? 1 : 0)
    return (value ? drawn.latex : GAP) + (side ? `^{${side}}` : '')
  }
  const upper = () => {
    const found =
      take(/\^(?:\(([^()]*)\)|\{([^{}]*)\}|(\S*))/y) ?? take(/\s+(?:(?:to|hasta|a)(?:\s+|$))?(\S*)/y)
    if (found?.slice(1).some(Boolean)) return `^{${bound(found.slice(1).find(Boolean) ?? '')}}`
    depth ||= 1
    return `^{${GAP}}`
  }

  if (sign === '\\int ') {
    const low = take(/_(?:\(([^()]*)\)|([^\s^]*))/y) ?? take(/\s+(\d\S*)(?=\s+(?:\d|(?:to|hasta|a)\s+\S))/y)
    if (low) latex += `_{${bound(low.slice(1).find(Boolean) ?? '')}}${upper()}`
    else if (!IS_SIGN.test(word) || line[end] === '(') {
      const rest = line.slice(end)
      const hasDifferential =
        line[end] === '(' ? /(?<!\p{L})d[a-df-z]\s*$/u : /(?<!\p{L}{2})d[a-df-z](?!\p{L})/u
      // What is said in words stays as it is said: integral de x^2 dx entre 0 y 1.
      if (!hasDifferential.test(rest) || /(?<!\p{L})(?:de|entre|desde)(?!\p{L})/u.test(rest)) return undefined
    }
  } else {
    const relation = sign === '\\lim ' ? '(?:->|→)' : '='
    const range = take(
      new RegExp(
        `(?:_?(\\()|_|\\s+)\\s*(${LETTER})\\s*${relation}\\s*(${'[^\\s()]*(?:\\([^()]*\\))?'})`,
        'uy',
      ),
    )
    if (range) {
      const [, bracket, letter = '', from = ''] = range
      const isClosed = bracket && take(/\s*\)/y)
      const places = sign === '\\lim ' ? 1 : 3
      const start = `${letterLatex(letter)}${sign === '\\lim ' ? '\\to ' : '='}${bound(from, places)}`
      if (bracket && !isClosed) {
        brackets = 1
        depth += 1
      }
      latex += `_{${bracket && !isClosed ? `\\left(${start}\\right)` : start}}`
      if (sign !== '\\lim ') latex += upper()
    } else {
      if (!IS_SIGN.test(word) || /[(_]/.test(line[end] ?? '')) return undefined
      const [begun, letter = '', arrow = ''] = /^\s*(\p{L}?)(-?)$/u.exec(line.slice(end)) ?? []
      if (begun !== undefined) {
        end = line.length
        depth = arrow ? 1 : 3
      }
      latex += sign === '\\lim ' ? `_{${letter || GAP}\\to ${GAP}}` : `_{${letter || GAP}}^{${GAP}}`
    }
  }
  take(/\s+(?:de|of)(?=\s)/y)
  return { latex: latex.trimEnd(), depth, brackets, end }
}

const LETTER = `\\p{L}(?!\\p{L})|${[...new Set(greekNames.values())].join('|')}`
const letterLatex = (letter: string) => {
  const name = greekNames.get(letter) ?? letter
  return name.length > 1 ? `\\${name} ` : name
}
