import { FormulaError } from '../tree/formula-error.ts'
import { builtinFunctionNames, functionAliases, mostArguments } from '../tree/names.ts'
import type { Takes } from '../tree/token.ts'

/** The one rule for commas: which of them are decimal, and which part the items of a list, a point or a call. */

/** What the rule sees of a token. Numbers are `num`, functions and other names `id`, and braces are operators. */
export interface CommaToken {
  t: string
  v: string
  /** No blank stands between it and the token before. */
  tight?: boolean
}

export interface CommaRules {
  /** What a function takes; undefined for one that has nothing of its own. */
  takes?: (name: string) => Takes | undefined
  /** Whether a name is called when a parenthesis follows. */
  isFunc?: (name: string) => boolean
  /** Parentheses may hold a point or a vector; with `always`, 2(1,5) is twice one, and with `unscaled` twice 1.5. */
  points?: boolean | 'always' | 'unscaled'
  /** A semicolon in square brackets ends a row also where no comma parts its entries: [1; 2] is a column. */
  rows?: boolean
  /** What the line itself takes. */
  line?: Takes
  /** The text is still being written: a comma with two readings separates. */
  draft?: boolean
}

/**
 * What each comma and semicolon of the tokens stands for, by its index: a decimal point, a comma between items, or the
 * semicolon that ends a row of a matrix. Throws a sentence that names both ways of writing where two readings make sense.
 */
export function meaningOfCommas(
  tokens: readonly CommaToken[],
  rules: CommaRules = {},
): Map<number, '.' | ',' | ';'> {
  const found = new Map<number, '.' | ',' | ';'>()
  if (!tokens.some(isComma)) return found
  const open: Level[] = [{ tokens, start: -1, end: tokens.length, commas: [] }]
  const settle = (end: number) => {
    const level = { ...open.pop()!, end }
    if (!level.commas.length) return
    const separates = separatorsOf(level, takenBy(level, rules), rules.draft)
    const hasRows =
      tokens[level.start]?.v === '[' &&
      (rules.rows || level.commas.some((at, k) => separates[k] && tokens[at]!.v === ','))
    for (const [k, at] of level.commas.entries()) {
      found.set(at, !separates[k] ? '.' : hasRows && tokens[at]!.v === ';' ? ';' : ',')
    }
  }
  tokens.forEach((token, at) => {
    if (OPENERS.has(token.v)) open.push({ tokens, start: at, end: tokens.length, commas: [] })
    else if (CLOSERS.has(token.v) && open.length > 1) settle(at)
    else if (isComma(token)) open.at(-1)!.commas.push(at)
  })
  while (open.length) settle(tokens.length)
  return found
}

/** What stands between a bracket and the one that closes it; the line itself starts at −1. */
interface Level {
  tokens: readonly CommaToken[]
  start: number
  end: number
  commas: number[]
}

const isComma = ({ v }: CommaToken) => v === ',' || v === ';'
const OPENERS = new Set('([{')
const CLOSERS = new Set(')]}')
const RELATIONS = new Set('= == != < > <= >='.split(' '))

const TAKES = new Map<string, Takes>(
  (
    [
      ['log round random Heaviside', [1, 2]],
      ['nthRoot atan2 mod nCr nPr tvPolar dot cross randomInt', [2]],
      ['If', [2, 3]],
      ['norm det inv transpose trace rank size', 'list'],
    ] as const
  ).flatMap(([names, takes]) => names.split(' ').map((name) => [name, takes] as const)),
)

/** Whether a built-in function or a command takes more than one item. */
export const takesSeveral = (name: string): boolean => takenByFunction(name) !== 'one'

function takenByFunction(name: string): Takes {
  const known = functionAliases.get(name) ?? name
  return TAKES.get(known) ?? (mostArguments.get(known) === 1 || /^log_/.test(name) ? 'one' : 'list')
}

function takenBy(level: Level, rules: CommaRules): Takes | 'unclear' {
  const { tokens, start, end } = level
  if (start < 0) return rules.line ?? 'one'
  const [before, after] = [calledBefore(tokens, start), tokens[end + 1]]
  if (tokens[start]!.v !== '(') return isMatrixOfDigits(tokens.slice(start + 1, end)) ? 'unclear' : 'list'
  if (before?.t === 'id' && (rules.isFunc?.(before.v) ?? true)) {
    return rules.takes?.(before.v) ?? takenByFunction(before.v)
  }
  if (rules.points === 'always') return 'list'
  const computed = computedInside(level)
  if (computed === 'between commas') return 'one'
  // (x+1)(x-2,5) is a product.
  const isItem = endsItem(before) && endsItem(after) && !isSign(before, ')]') && !isSign(after, '([')
  if (isItem) {
    const isNested = /^[([{]$/.test(before?.v ?? '') || /^[)\]}]$/.test(after?.v ?? '')
    if (!rules.points && isNested) return 'one'
    return computed === 'numbers' ? 'unclear' : 'list'
  }
  // In a bracket that is computed with, a value is meant; (1,2,3) has more commas than a number.
  return level.commas.some((at, k) => level.commas[k + 1] === at + 2) ? 'list' : 'one'
}

/** What stands before a bracket; in sin^-1(0,5) and log^2(2,5) that is the function. */
function calledBefore(tokens: readonly CommaToken[], start: number): CommaToken | undefined {
  let at = start - 1
  if (tokens[at]?.v === ')') while (at > 0 && tokens[at]!.v !== '(') at--
  else if (/^[-−]$/.test(tokens[at - 1]?.v ?? '')) at--
  const name = tokens[at - 1]?.v === '^' ? tokens[at - 2] : undefined
  return name?.t === 'id' && (name.v === 'log_' || builtinFunctionNames.has(name.v))
    ? name
    : tokens[start - 1]
}

/**
 * Whether the items of a bracket are computed, as those of a point seldom are: between any two commas, as in (1,5+2,5),
 * with nothing but numbers, as in (1,5+2), or with names.
 */
function computedInside({
  tokens,
  start,
  end,
  commas,
}: Level): 'between commas' | 'numbers' | 'names' | false {
  const hasSign = (from: number, to: number) =>
    tokens.slice(from + 1, to).some(({ v }, k) => k > 0 && /^[-+*·⋅×−]$/.test(v))
  if (commas.length > 1 && commas.every((at, k) => !k || hasSign(commas[k - 1]!, at))) return 'between commas'
  if (![start, ...commas].some((at, k) => hasSign(at, commas[k] ?? end))) return false
  return tokens.slice(start, end).some(({ t }) => t === 'id') ? 'names' : 'numbers'
}

const isSign = (token: CommaToken | undefined, signs: string) =>
  token !== undefined && signs.includes(token.v)
const endsItem = (token: CommaToken | undefined) =>
  !token || /^(?:[,;()[\]{}:|<>]|[<>!=:]?=|→)$/.test(token.v)

/** [1,2;3,4]: two decimals, or two rows. */
const isMatrixOfDigits = (inside: CommaToken[]) =>
  /^\d+,\d+(?:;\d+,\d+)+$/.test(
    inside
      .map(({ v, tight }, at) => (at && tight === false && inside[at - 1]!.v === ',' ? ' ' : '') + v)
      .join(''),
  )

/** For each comma of a level whether it separates. */
function separatorsOf(level: Level, takes: Takes | 'unclear', isDraft = false): boolean[] {
  const { tokens, start, commas } = level
  const all = commas.map(() => true)
  const decimals = decimalCommas(level)
  if (!decimals.length) return all
  const isSpaced = commas.some((at) => tokens[at]!.v === ';' || tokens[at + 1]?.tight === false)
  // In 0,0,5 only one of the two can be decimal.
  const touches = (k: number) => decimals.includes(k + 1) && commas[k + 1] === commas[k]! + 2
  const isChained = decimals.some(touches)
  const asDecimals = all.map((_, k) => !decimals.includes(k))
  if (takes === 'one') return isChained ? all : asDecimals
  if (takes === 'list') return isSpaced && !isChained ? asDecimals : all
  const isSure = isSpaced && !isChained
  if (takes === 'unclear') {
    if (isSure && tokens[start]!.v === '(') return asDecimals
    if (isDraft) return all
    throw twoReadings(level, asDecimals, all)
  }
  if (isSure && commas.some((at) => tokens[at]!.v === ';')) return asDecimals
  const fits = (separators: boolean[]) => {
    if (typeof takes !== 'function') return takes.includes(separators.filter(Boolean).length + 1)
    return takes(
      itemsOf(level, separators).map((item) =>
        item.map(({ t, v }) => ({ kind: t === 'num' ? 'number' : t === 'id' ? 'name' : 'sign', text: v })),
      ),
    )
  }
  if (decimals.length > MOST_DOUBTS || (isSure && fits(asDecimals))) return isChained ? all : asDecimals
  const readings = Array.from({ length: 2 ** decimals.length }, (_, bits) =>
    all.map((_, k) => !(decimals.includes(k) && (bits >> decimals.indexOf(k)) & 1)),
  ).filter(
    (separators) => !separators.some((is, k) => !is && touches(k) && !separators[k + 1]) && fits(separators),
  )
  if (!readings.length) return isChained ? all : asDecimals
  const points = (separators: boolean[]) => separators.filter((is) => !is).length
  const [first, ...others] = readings.sort((a, b) => points(a) - points(b))
  const other = others.findLast((separators) => points(separators) === points(others[0]!))
  if (other && isDraft) return all
  if (other) throw twoReadings(level, other, first!)
  return first!
}

const MOST_DOUBTS = 8

/** Which commas stand between digits as a decimal comma does. */
function decimalCommas({ tokens, start, end, commas }: Level): number[] {
  // x+y=5,2x-y=1 are two equations.
  const relations = [...commas, end].map((at, k) =>
    tokens.slice((k ? commas[k - 1]! : start) + 1, at).some(({ v }) => RELATIONS.has(v)),
  )
  return commas.flatMap((at, k) => {
    const [before, comma, after] = [tokens[at - 1], tokens[at]!, tokens[at + 1]]
    const isTight = comma.v === ',' && comma.tight !== false && after?.tight !== false
    if (!isTight || before?.t !== 'num' || after?.t !== 'num' || (relations[k] && relations[k + 1])) return []
    return /^(?:\d+|[1-9]\d{0,2}(?:\.\d{3})+)$/.test(before.v) && /^\d+(?:[eE][-+]?\d+)?$/.test(after.v)
      ? k
      : []
  })
}

function itemsOf({ tokens, start, end, commas }: Level, separators: boolean[]): CommaToken[][] {
  const cuts = [start, ...commas.filter((_, k) => separators[k]), end]
  return cuts.slice(1).map((cut, k) => tokens.slice(cuts[k]! + 1, cut))
}

function twoReadings(level: Level, one: boolean[], other: boolean[]): Error {
  const { tokens, start, end, commas } = level
  const last = commas[one.findLastIndex((is, k) => !is && other[k])]!
  const [whole, part] = [tokens[last - 1]!.v, tokens[last + 1]!.v]
  const from = tokens[start - 1]?.t === 'id' ? start - 1 : Math.max(start, 0)
  const hasRows = tokens[start]?.v === '['
  const [first, second] = [one, other].map((separators) =>
    tokens
      .slice(from, end + 1)
      .map(({ v, t, tight }, k) => {
        const comma = commas.indexOf(from + k)
        if (comma < 0) return t === 'op' && tight === false ? ` ${v.trim()}` : v.trim()
        return !separators[comma] ? '.' : hasRows ? `${v} ` : '; '
      })
      .join('')
      // The points of 2.346,5 part thousands.
      .replace(/\d+(?:\.\d{3})+(?=\.\d)/g, (groups) => groups.replaceAll('.', '')),
  )
  return new FormulaError(
    `¿${whole.replaceAll('.', '')}.${part}, o ${whole} y ${part}? Escribe ${first} o ${second}.`,
  )
}
