import { splitItems } from '../../../engines/text/items.ts'

/** A line apart from the `, a <= t <= b` after it. A bound that is not given is empty. */
export interface RangedLine {
  base: string
  v: string
  min: string
  max: string
}

/** Only the domain of a function, in x, may be bounded on one side. */
export function parseRangeSuffix(text: string, variable = 't'): RangedLine {
  const [base = '', range = '', ...more] = splitItems(readRangeComma(text))
  const [first = '', op = '', second = '', lastOp = '', third = '', ...rest] = range
    .split(/(<=|>=|[<>≤≥])/)
    .map((part) => part.trim())
  const isPlain = !more.length && !rest.length && !/&&|\|\||[∧∨]| (and|or) /.test(range)
  if (
    isPlain &&
    first &&
    third &&
    RISING.includes(op) &&
    RISING.includes(lastOp) &&
    /^(t|θ|theta|x)$/.test(second)
  ) {
    return { base, v: second.replace('theta', 'θ'), min: first, max: third }
  }
  if (isPlain && variable === 'x' && first === 'x' && second && !lastOp) {
    return RISING.includes(op)
      ? { base, v: 'x', min: '', max: second }
      : { base, v: 'x', min: second, max: '' }
  }
  return { base: text.trim(), v: variable, min: '', max: '' }
}

/** The line again. A curve's parameter takes its usual bound where one of the two is missing. */
export function writeRangeSuffix({ base, v, min, max }: RangedLine): string {
  if (!min && !max) return base
  if (v !== 'x' || (min && max)) return `${base}, ${min || '0'} <= ${v} <= ${max || '2π'}`
  return min ? `${base}, x >= ${min}` : `${base}, x <= ${max}`
}

/** A comma before a range, as in `x^2,0<x<1`, separates also between digits. */
const readRangeComma = (text: string): string => text.replace(BEFORE_RANGE, '$1; ')

const BEFORE_RANGE =
  /^((?:(?!,\s)[^<>≤≥;])*\p{L}(?:(?!,\s)[^<>≤≥;])*),(?=\d[^,<>≤≥]*(?:<=?|≤|>=?|≥) *(?:x|t|θ|theta) *(?:$|[<>≤≥]))/u

const RISING = ['<=', '≤', '<']
