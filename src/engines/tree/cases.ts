import { endsOperand, type Token } from './token.ts'

/**
 * The words and signs of a function in pieces as signs between its parts: `if` stands before a condition, as in
 * x² si x < 0, and `then` behind it, as in {x < 0: −x, x²}. Where nothing else holds the condition is `true`.
 */
export function settleCases(tokens: readonly Token[]): Token[] {
  const settled: Token[] = []
  const put = (text: string, kind: Token['kind'] = 'sign') => settled.push({ kind, text })
  /** x + 1, si x < 0 has a comma where others have none. */
  const beginCondition = () => {
    if (settled.at(-1)?.kind === 'comma') settled.pop()
    if (settled.length && settled.at(-1)!.kind !== 'open') put('if')
  }
  /** For each open bracket, whether its item has been compared: a colon behind a condition does not divide. */
  const levels: Level[] = [{ isBrace: false, isCondition: false }]
  for (let at = 0; at < tokens.length; at++) {
    const token = tokens[at]!
    const { kind, text } = token
    const level = levels.at(-1)!
    const otherwise = lengthOfOtherwise(tokens, at)
    if (otherwise) {
      at += otherwise - 1
      if (tokens[at + 1]?.text !== ':') beginCondition()
      put('true', 'name')
      level.isCondition = true
    } else if (
      CONDITION.has(text) &&
      (kind === 'name' || (kind === 'function' && isBehind(settled, levels)))
    ) {
      beginCondition()
    } else if (text === ':' && level.isCondition) {
      put('then')
      level.isCondition = false
    } else if (text === '&&' || text === '∧' || isWordAnd(tokens, at)) put('and')
    else if (text === '∨' || (text === '||' && level.isCondition && isBetweenComparisons(tokens, at)))
      put('or')
    else {
      settled.push(token)
      if (kind === 'open') levels.push({ isBrace: text === '{', isCondition: text === '{' })
      else if (kind === 'close') levels.pop()
      else if (kind === 'comma') level.isCondition = level.isBrace
      else if (text === '?') level.isCondition = false
      else if (COMPARISON.test(text)) level.isCondition = true
    }
  }
  return settled
}

interface Level {
  isBrace: boolean
  isCondition: boolean
}

/** In x² si (x < 0) a condition follows its value. What begins a value itself is a call: y = si(x < 0, 1, si(x < 2, x, 3)). */
const isBehind = (before: readonly Token[], levels: readonly Level[]) =>
  endsOperand(before.at(-1)) ||
  (before.at(-1)?.kind === 'comma' && (levels.length === 1 || levels.at(-1)!.isBrace))

const COMPARISON = /^[<>]=?$/
const CONDITION = new Set(['si', 'para', 'cuando', 'con'])
const OTHERWISE = new Set([
  'en otro caso',
  'en los demás casos',
  'otro caso',
  'los demás casos',
  'si no',
  'sino',
  'resto',
  'otro',
  'else',
  'otherwise',
])

/** The words that a line with cases keeps whole. */
export const caseWords: ReadonlySet<string> = new Set([
  ...CONDITION,
  ...[...OTHERWISE].flatMap((phrase) => phrase.split(' ')),
])

function lengthOfOtherwise(tokens: readonly Token[], at: number): number {
  if (!caseWords.has(tokens[at]!.text)) return 0
  const words = tokens.slice(at, at + 4).map(({ text }) => text)
  return [4, 3, 2, 1].find((length) => OTHERWISE.has(words.slice(0, length).join(' '))) ?? 0
}

/** y > x y x < 3: the y between two comparisons is no factor. */
function isWordAnd(tokens: readonly Token[], at: number): boolean {
  const [word, next] = tokens.slice(at, at + 2)
  return (
    word!.text === 'y' &&
    Boolean(word!.isApart && next?.isApart && next.kind !== 'sign') &&
    tokens.slice(0, at).some(({ text }) => COMPARISON.test(text)) &&
    isBetweenComparisons(tokens, at)
  )
}

/** Whether || parts two comparisons: else it is two bars. */
function isBetweenComparisons(tokens: readonly Token[], at: number): boolean {
  const next = tokens
    .slice(at + 1)
    .find(({ kind, text }) => COMPARISON.test(text) || kind === 'comma' || kind === 'close')
  return endsOperand(tokens[at - 1]) && next !== undefined && COMPARISON.test(next.text)
}
