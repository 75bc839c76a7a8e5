/** Which whole numbers a condition can hold for: {x ∈ ℤ | x² < 10} is a finite set, {x ∈ ℤ | x > 3} is none. */
import type { Comparison, FolFormula, FolTerm } from '../../../domain/logic/first-order/syntax.ts'

type Bounds = readonly [least: number, greatest: number]
const NONE: Bounds = [-Infinity, Infinity]

const TURNED: Record<Comparison, Comparison> = { '<': '>', '>': '<', '≤': '≥', '≥': '≤', '=': '=', '≠': '≠' }

/** Beyond them the condition is false; between them it may be. They are infinite where nothing tells. */
export function boundsOf(condition: FolFormula, variable: string): Bounds {
  if (condition.type === 'bin' && (condition.op === 'and' || condition.op === 'or')) {
    const [a, b] = [boundsOf(condition.a, variable), boundsOf(condition.b, variable)]
    return condition.op === 'and'
      ? [Math.max(a[0], b[0]), Math.min(a[1], b[1])]
      : [Math.min(a[0], b[0]), Math.max(a[1], b[1])]
  }
  if (condition.type === 'cmp') {
    const { a, b, op } = condition
    const [left, right] = [numberIn(a), numberIn(b)]
    if (right !== undefined) return boundsOfTerm(a, op, right, variable)
    if (left !== undefined) return boundsOfTerm(b, TURNED[op], left, variable)
  }
  // A divisor of 12 is no larger than it.
  if (condition.type === 'pred' && condition.name === 'divide' && isVariable(condition.args[0], variable)) {
    const multiple = numberIn(condition.args[1]!)
    if (multiple) return [-Math.abs(multiple), Math.abs(multiple)]
  }
  return NONE
}

function boundsOfTerm(term: FolTerm, op: Comparison, limit: number, variable: string): Bounds {
  if (op === '≠') return NONE
  const isBelow = op !== '>' && op !== '≥'
  if (isVariable(term, variable))
    return [op === '<' || op === '≤' ? -Infinity : limit, isBelow ? limit : Infinity]
  const isEven = term.t === 'op' && term.op === '^' && isVariable(term.a, variable) && numberIn(term.b) === 2
  const isAbsolute = term.t === 'call' && term.name === 'abs' && isVariable(term.args[0], variable)
  if (!isBelow || !(isEven || isAbsolute)) return NONE
  const size = isEven ? Math.sqrt(Math.max(0, limit)) : Math.max(0, limit)
  return [-size, size]
}

const isVariable = (term: FolTerm | undefined, name: string) => term?.t === 'id' && term.name === name

function numberIn(term: FolTerm): number | undefined {
  if (term.t === 'num') return term.v
  return term.t === 'neg' && term.a.t === 'num' ? -term.a.v : undefined
}
