import { closeOf, endsOperand, isOp, type NameTests, type Token } from './tokens.ts'

/** Where the operand that ends the list begins: a number, a name, a group or a call, with its factorial or index. */
export function operandStart(tokens: Token[], { isFunc }: NameTests): number {
  let at = tokens.length
  while (isOp(tokens[at - 1], '!')) at--
  for (;;) {
    const last = tokens[at - 1]
    if (!last || !endsOperand(last) || last.t === 'op') return tokens.length
    if (last.t !== ')' && last.t !== ']') return at - 1
    let depth = 0
    do {
      at--
      const t = tokens[at]?.t
      if (t === ')' || t === ']') depth++
      else if (t === '(' || t === '[') depth--
    } while (depth > 0)
    const before = tokens[at - 1]
    if (last.t === ']' && before && (before.t === 'id' || before.t === ']' || before.t === ')')) continue
    return before?.t === 'id' && last.t === ')' && isFunc(before.v) ? at - 1 : at
  }
}

/**
 * Where the operand that begins at `start` ends: signs, then a number, a name, a group or a call.
 * `powers` takes its factorials and exponents along.
 */
export function operandEnd(tokens: Token[], start: number, names: NameTests, powers: boolean): number {
  let at = start
  while (isOp(tokens[at], '-') || isOp(tokens[at], '+')) at++
  const first = tokens[at]
  if (!first || first.t === 'op' || ')],'.includes(first.t)) return start
  if (first.t === '(' || first.t === '[') at = closeOf(tokens, at)
  else if (first.t === 'id' && tokens[at + 1]?.t === '(' && names.isFunc(first.v))
    at = closeOf(tokens, at + 1)
  else if (first.t === 'id' && tokens[at + 1]?.t === '[' && tokens[at + 2]?.t !== '[')
    at = closeOf(tokens, at + 1)
  at++
  if (!powers) return at
  while (isOp(tokens[at], '!') || isOp(tokens[at], '°')) at++
  if (!isOp(tokens[at], '^')) return at
  const exponentEnd = operandEnd(tokens, at + 1, names, true)
  return exponentEnd === at + 1 ? at : exponentEnd
}

/**
 * What a function written without parentheses applies to: `sin 2x` takes 2x and `sin 2(x+1)` all of it;
 * `sin x cos x` and `sin x (1+x)` take x.
 */
export function argumentEnd(tokens: Token[], start: number, names: NameTests): number {
  let end = operandEnd(tokens, start, names, true)
  for (;;) {
    const next = tokens[end]
    const isAngle = next?.t === '(' && tokens[closeOf(tokens, end) - 1]?.v === 'tvDeg'
    const isMultiple = next?.t === '(' && end === start + 1 && tokens[start]?.t === 'num'
    if (
      !next ||
      isOp(tokens[end - 1], '°') ||
      !(isAngle || isMultiple || next.t === 'num' || (next.t === 'id' && !names.isFunc(next.v)))
    )
      break
    end = operandEnd(tokens, end, names, true)
  }
  return angleFractionEnd(tokens, start, end)
}

/** An angle written as a fraction of pi stays whole: sin π/6 is the sine of π/6, and sin πx/2 half of sin πx. */
export function angleFractionEnd(tokens: Token[], start: number, end: number): number {
  const divisor = tokens[end + 1]
  const isFraction =
    isOp(tokens[end], '/') &&
    divisor?.t === 'num' &&
    !isOp(tokens[end + 2], '∠') &&
    tokens.slice(start, end).some((token) => token.t === 'id' && token.v === 'pi') &&
    !tokens.slice(start, end).some((token) => token.t === 'id' && token.v !== 'pi')
  return isFraction ? end + 2 : end
}
