/*
 * Gives function names written without parentheses their brackets by splicing a copy of the
 * tokens. The walk runs from right to left: in `sin cos x` the cosine has its brackets before the
 * sine looks for its argument, and a splice never moves a token still to be visited. A power
 * between name and argument is handed to readPowerOfCall, which rewrites the same array.
 */
import { builtinFunctionNames, functionAliases } from '../tree/names.ts'
import { argumentEnd, operandEnd } from './operands.ts'
import {
  closeOf,
  closing,
  id,
  inParentheses,
  isOp,
  type NameTests,
  op,
  opening,
  type Token,
} from './tokens.ts'

export const maxNesting = 100
export const tooNested = `Hay demasiados paréntesis anidados: admite hasta ${maxNesting}.`

/** Writes the parentheses of calls: `sin x`, `sin^2 x`, `sin^-1 x`, `log_2 8`. */
export function readCalls(tokens: Token[], names: NameTests, takesBare = names.isFunc): Token[] {
  const result = [...tokens]
  let nested = 0
  for (let at = result.length - 1; at >= 0; at--) {
    const token = result[at] as Token
    const { tight } = token
    const next = result[at + 1]
    // Counts function names that directly follow one another, as in `sin cos tan x`; any other
    // token starts again at 0.
    nested = token.t === 'id' && names.isFunc(token.v) ? nested + 1 : 0
    if (nested > maxNesting) throw new Error(tooNested)
    if (token.t !== 'id' || !next) continue
    if (token.v === 'log_' && next.t === '(') {
      // log_(b)(x)
      const end = closeOf(result, at + 1) + 1
      const last = result[end]?.t === '(' ? closeOf(result, end) + 1 : argumentEnd(result, end, names)
      // The closing parenthesis is cut off so that the base can follow as second argument:
      // `log_(2) 8` becomes log(8, (2)).
      const argument = inParentheses(result.slice(end, last)).slice(0, -1)
      const call = [
        id('log'),
        ...argument,
        { t: ',' as const, v: ',' },
        ...result.slice(at + 1, end),
        closing,
      ]
      if (last > end) result.splice(at, last - at, ...call)
      continue
    }
    const base = /^log_(\d+|[a-z])$/.exec(token.v)?.[1]
    // A variable or function that is itself called `log_2` wins over the logarithm.
    if (base && !names.vars.has(token.v) && !names.isFunc(token.v)) {
      const end = next.t === '(' ? closeOf(result, at + 1) + 1 : argumentEnd(result, at + 1, names)
      const argument = inParentheses(result.slice(at + 1, end))
      const second: Token[] = [
        { t: ',', v: ',' },
        { t: /\d/.test(base) ? 'num' : 'id', v: base },
      ]
      result.splice(at, end - at, id('log'), ...argument.slice(0, -1), ...second, closing)
    } else if (takesBare(token.v) && next.t !== '(') {
      if (isOp(next, '^')) readPowerOfCall(result, at, names)
      else if (next.t === 'num' || next.t === 'id' || next.t === '[' || next.t === 'str' || isOp(next, '-')) {
        // A root takes just the next operand: `sqrt 2x` is sqrt(2)x, but `sin 2x` is sin(2x).
        const isRoot = /^(?:sqrt|cbrt)$/.test(functionAliases.get(token.v) ?? token.v)
        const end = isRoot ? operandEnd(result, at + 1, names, false) : argumentEnd(result, at + 1, names)
        if (end > at + 1) result.splice(at + 1, end - at - 1, ...inParentheses(result.slice(at + 1, end)))
      }
    }
    // The token now standing here may be a new one; it takes over `tight`, by which canonicalText
    // decides about the blank before it.
    if (result[at] !== token) result[at] = { ...result[at]!, tight }
  }
  return result
}

function readPowerOfCall(tokens: Token[], at: number, names: NameTests): void {
  const exponentEnd = operandEnd(tokens, at + 2, names, false)
  if (exponentEnd === at + 2) return
  const end =
    tokens[exponentEnd]?.t === '('
      ? closeOf(tokens, exponentEnd) + 1
      : argumentEnd(tokens, exponentEnd, names)
  if (end === exponentEnd) return
  const exponent = tokens.slice(at + 2, exponentEnd)
  const argument = inParentheses(tokens.slice(exponentEnd, end))
  const typed = (tokens[at] as Token).v
  const name = functionAliases.get(typed) ?? typed
  // `sin^-1 x` becomes asin(x); where no built-in name with that `a` exists, −1 stays an ordinary
  // exponent.
  const isInverse = /^(-1|\(-1\))$/.test(exponent.map((token) => token.v).join(''))
  const call =
    isInverse && builtinFunctionNames.has(`a${name}`)
      ? [id(`a${name}`), ...argument]
      : [opening, id(typed), ...argument, closing, op('^'), ...exponent]
  // Another sign follows: without outer brackets, the 3 in `sin^2(x)^3` would land on the exponent
  // 2 instead of the whole power.
  const isRaised = isOp(tokens[end], '^') || isOp(tokens[end], '!')
  tokens.splice(at, end - at, ...(isRaised ? inParentheses(call) : call))
}
