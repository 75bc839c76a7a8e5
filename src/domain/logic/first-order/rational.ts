/** Terms as exact fractions, for the comparisons that doubles cannot settle: 1 − 1/2⁶⁰ < 1, (x + 1)/x − 1 = 1/x. */
import { ExactFraction } from '../../../engines/exact/fraction.ts'
import type { SetValue } from '../../sets/finite-set.ts'
import type { FolTerm } from './syntax.ts'

/** Undefined when the term has a part that is not known exactly, such as a root. `spend` is told of the work. */
export function rationalValue(
  term: FolTerm,
  bindings: ReadonlyMap<string, SetValue>,
  spend: (steps: number) => void,
): ExactFraction | undefined {
  const inner = (part: FolTerm) => rationalValue(part, bindings, spend)
  if (term.t === 'num') return asWritten(term.v)
  if (term.t === 'id') return asWritten(bindings.get(term.name))
  if (term.t === 'neg') return inner(term.a)?.neg()
  if (term.t === 'call') return term.name.toLowerCase() === 'abs' ? inner(term.args[0]!)?.abs() : undefined
  if (term.t !== 'op' || term.op === '%') return undefined
  const [a, b] = [inner(term.a), inner(term.b)]
  if (!a || !b) return undefined
  const digits = term.op === '^' ? digitsOf(a) * Math.abs(b.toNumber()) : digitsOf(a) + digitsOf(b)
  if (digits > MOST_DIGITS) return undefined
  spend(digits)
  if (term.op === '^') return b.isInt() && !a.isZero() ? a.pow(b.toNumber()) : undefined
  if (term.op === '/') return b.isZero() ? undefined : a.div(b)
  return term.op === '*' ? a.mul(b) : term.op === '+' ? a.add(b) : a.sub(b)
}

const MOST_DIGITS = 2000

const digitsOf = ({ n, d }: ExactFraction) => Math.max(String(n).length, String(d).length)

/** A number with all the digits of a double was rounded on its way here, as 1/3 is when it is passed to a predicate. */
const asWritten = (value: SetValue | undefined) =>
  typeof value === 'number' && (Number.isSafeInteger(value) || Number(value.toPrecision(12)) === value)
    ? ExactFraction.from(value)
    : undefined
