import { FormulaError } from './formula-error.ts'
import { isGroupedWhole } from './plain-numeral.ts'
import { endsOperand, type Takes, type Token } from './token.ts'
import { writeText } from './write-text.ts'

/** What the brackets and the line of a field hold. */
export interface CommaRules {
  /** What the line itself takes; one value where it does not say. */
  line?: Takes
  /** Brackets hold points or vectors: 2(1,5) is twice one, not twice 1.5, unless only a bracket that stands alone is one. */
  hasPoints?: boolean | 'alone'
  /** Round brackets hold one value, also where they stand alone, and no comma parts equations: (1,5), 1 < 2,5 < 3. */
  hasOnlyValues?: boolean
  /** A semicolon in square brackets ends a row also where no comma parts its entries: [1; 2] is a column. */
  hasRows?: boolean
  /** Two numbers have no determinant and no inverse: [1,2;3,4] has four entries. */
  hasMatrices?: boolean
  /** The line is still being written: a comma with two readings separates. */
  isDraft?: boolean
}

/**
 * The tokens with their decimal commas joined to the numbers, and commas only between items; a semicolon that is left ends a
 * row. Throws a sentence that names both ways of writing where two readings make sense.
 */
export function settleCommas(tokens: readonly Token[], rules: CommaRules = {}): Token[] {
  if (!tokens.some(isComma)) return [...tokens]
  const meanings = new Map<number, '.' | ',' | ';'>()
  const written = new Map<number, string>()
  const values: Level[] = []
  const open: Level[] = [{ tokens, start: -1, end: tokens.length, commas: [], written }]
  const settle = (end: number) => {
    const level = { ...open.pop()!, end }
    if (!level.commas.length) return
    const takes = takenBy(level, open.at(-1)?.start ?? -1, rules)
    if (takes === 'one' && tokens[level.start]?.text === '(') values.push(level)
    const separates = separatorsOf(level, takes, rules)
    // The brackets in [[0,5; 2], [3; 4]] are rows themselves.
    const isRow = tokens[open.at(-1)?.start ?? -1]?.text === '['
    const hasRows =
      tokens[level.start]?.text === '[' &&
      ((rules.hasRows && !isRow) || level.commas.some((at, k) => separates[k] && tokens[at]!.text === ','))
    for (const [k, at] of level.commas.entries()) {
      meanings.set(at, !separates[k] ? '.' : hasRows && tokens[at]!.text === ';' ? ';' : ',')
      written.set(at, clearly(level, at, separates[k]))
    }
  }
  tokens.forEach((token, at) => {
    if (token.kind === 'open') open.push({ tokens, start: at, end: tokens.length, commas: [], written })
    else if (token.kind === 'close' && open.length > 1) settle(at)
    else if (isComma(token)) open.at(-1)!.commas.push(at)
  })
  while (open.length) settle(tokens.length)
  if (!rules.isDraft && !rules.hasOnlyValues) refusePairs(tokens, values)

  const settled: Token[] = []
  tokens.forEach((token, at) => {
    const meaning = meanings.get(at)
    if (meaning === '.' || meanings.get(at - 1) === '.') {
      const number = settled.pop()!
      if (number.kind === 'operand') throw commaOutside(`${number.text},${tokens[at + 1]?.text}`)
      settled.push({ ...number, text: number.text + token.text })
    } else settled.push(meaning ? { ...token, text: meaning, written: token.text } : token)
  })
  return settled
}

/** One (2,4) holds a value, but 2(1,2) + 3(−1,4) may join two vectors. */
function refusePairs(tokens: readonly Token[], values: readonly Level[]) {
  const pairs = values.filter(({ start, end, commas }) => {
    const inside = tokens.slice(start + 1, end).map(({ text }) => text)
    return (
      /^-?\d+,(?!0\d)\d+$/.test(inside.join('')) &&
      !tokens[commas[0]! + 1]!.isApart &&
      !/^[\^/÷:]$/.test(tokens[end + 1]?.text ?? '')
    )
  })
  for (const [k, { commas, end }] of pairs.entries()) {
    const between = tokens.slice(end + 1, pairs[k + 1]?.start ?? end).map(({ text }) => text)
    if (!/^[-+*·×](?: [\d.]+(?: [*·×])?)?$/.test(between.join(' '))) continue
    const [whole, part] = [tokens[commas[0]! - 1]!.text, tokens[commas[0]! + 1]!.text]
    throw new FormulaError(
      `¿${whole}.${part}, o ${whole} y ${part}? Escribe ${whole}.${part} para el número, o (${whole}; ${part}) para el vector.`,
    )
  }
}

const commaOutside = (number: string) =>
  new FormulaError(
    `La coma de «${number}» queda fuera: escríbela dentro para los decimales, o separa con punto y coma.`,
  )

/** What stands between a bracket and the one that closes it; the line itself starts at −1. */
interface Level {
  tokens: readonly Token[]
  start: number
  end: number
  commas: number[]
  /** How the commas in the brackets inside are written when nobody is to doubt them. */
  written: ReadonlyMap<number, string>
}

const isComma = ({ kind }: Token) => kind === 'comma'
const isRelation = ({ kind, text }: Token) => kind === 'sign' && /[<>=]/.test(text)

/** `around` is the bracket in which this one stands. */
function takenBy(
  level: Level,
  around: number,
  { line, hasPoints, hasOnlyValues }: CommaRules,
): Takes | 'unclear' {
  const { tokens, start, end } = level
  if (start < 0) return line ?? 'one'
  const [before, opening, after] = [tokens[start - 1], tokens[start]!.text, tokens[end + 1]]
  if (/[|⌊⌈]/.test(opening)) return 'one'
  // {x+y=5,5, x-y=1}
  if (opening === '{' && tokens.slice(start, end).some(isRelation)) return 'one'
  if (opening === '[' && hasEqualRows(level)) return 'unclear'
  if (opening !== '(') return 'list'
  const called = calledBefore(tokens, start)
  if (called) return called
  if (hasOnlyValues) return 'one'
  if (hasPoints === true || hasThreeNumbers(level)) return 'list'
  // nthRoot((2,25); 2), but norm((3,4) + (1,2))
  const call = tokens[around]?.text === '(' ? tokens[around - 1] : undefined
  if (call?.takes && !call.isOwn) {
    if (/^(?:norma?|dot)$/.test(call.text)) return 'list'
    if (before?.kind === 'open') return 'one'
  }
  // In a bracket that is computed with, a value is meant: 1500·(2,5/100).
  return isItem(before, after) && (hasPoints || !isComputed(level)) ? 'list' : 'one'
}

/** What the function before a bracket takes, also in sen^-1(0,5) and log_3(2,5). */
function calledBefore(tokens: readonly Token[], start: number): Takes | undefined {
  // In 2^max(1,2) the power is none of the function.
  const own = tokens[start - 1]?.takes
  if (own) return own
  let at = start - 1
  if (tokens[at]?.kind === 'close') while (at > 0 && tokens[at]!.kind !== 'open') at--
  else if (tokens[at - 1]?.text === '-') at--
  const script = /^[\^_]$/.exec(tokens[at - 1]?.text ?? '')?.[0]
  // log_3(2,5) and log3(2,5) have their base.
  const hasBase =
    script === '_' || (tokens[start - 1]?.kind === 'number' && tokens[start - 2]?.text === 'log')
  const takes = tokens[script ? at - 2 : hasBase ? start - 2 : start - 1]?.takes
  return takes && hasBase ? 'one' : takes
}

/** Whether a bracket stands alone, as a point does. */
const isItem = (before: Token | undefined, after: Token | undefined) =>
  (!before || before.kind === 'open' || isSeparator(before)) &&
  (!after || after.kind === 'close' || isSeparator(after))
const isSeparator = ({ kind, text }: Token) =>
  kind === 'comma' || kind === 'end' || /^(?:[<>!=:]?=|[<>]|->)$/.test(text)

/** (2,5/100): the sign after its decimals says that a value is meant. A point may be (1/2,3/4). */
function isComputed({ tokens, start, end, commas }: Level): boolean {
  return (
    commas[0] === start + 2 &&
    tokens.slice(start, end).some(({ kind, text }, at) => at > 1 && kind === 'sign' && text !== '-')
  )
}

/** (1,2,3) has more commas than a number. */
const hasThreeNumbers = ({ commas }: Level) => commas.some((at, k) => commas[k + 1] === at + 2)

/** [1,2;-3,4]: two decimals, or two rows. */
const hasEqualRows = ({ tokens, commas }: Level) =>
  /^(,+)(?:;\1)+$/.test(commas.map((at) => tokens[at]!.text).join('')) &&
  !commas.some((at) => tokens[at]!.text === ',' && tokens[at + 1]?.isApart)

/** For each comma of a level whether it separates. */
function separatorsOf(level: Level, takes: Takes | 'unclear', rules: CommaRules): boolean[] {
  const { tokens, commas } = level
  const all = commas.map(() => true)
  const { isDraft, hasMatrices, hasOnlyValues = false } = rules
  const groups = takes === 'one' ? groupingCommas(level) : []
  const isClear = (at: number) => isOneNumber(tokens, at, mayEndItem(at, level, takes, rules))
  const decimals = decimalCommas(level, hasOnlyValues, isClear)
  if (groups.length) return all.map((_, k) => !groups.includes(k) && !decimals.includes(k))
  if (!decimals.length) return all
  const isSpaced = commas.some((at) => tokens[at]!.text === ';' || tokens[at + 1]?.isApart)
  // In 0,0,5 only one of the two can be decimal.
  const touches = (k: number) => decimals.includes(k + 1) && commas[k + 1] === commas[k]! + 2
  const isChained = decimals.some(touches)
  const asDecimals = [...all]
  for (const k of decimals) asDecimals[k] = asDecimals[k - 1] === false && commas[k - 1] === commas[k]! - 2
  const clear = decimals.filter((k) => isClear(commas[k]!))
  const apart = all.map((_, k) => !clear.includes(k))
  if (takes === 'one') return isChained ? all : asDecimals
  const isSure = isSpaced && !isChained
  if (clear.length === decimals.length) return asDecimals
  // Nor has anybody 5 + 1 for a base: log(1,5+1).
  const isSum = decimals.some((k) => /^(?:sign|name)$/.test(tokens[commas[k]! + 2]?.kind ?? ''))
  if (takes === 'list') {
    if (isSure) return asDecimals
    // max(1,2,3) has three numbers; in max(2^(1/3),1,25) nobody can tell.
    const call = tokens[level.start - 1]
    const isPlain = tokens
      .slice(level.start + 1, level.end)
      .every(({ kind, text }) => /number|comma/.test(kind) || text === '-')
    if (isDraft || (!clear.length && (call?.kind !== 'function' || call.isOwn || isPlain))) return apart
    throw twoReadings(level, asDecimals, apart)
  }
  if (takes === 'unclear') {
    if (clear.length) return asDecimals
    const isSureMatrix =
      isChained || commas.some((at, k) => tokens[at]!.text === ',' && !decimals.includes(k))
    if (isSureMatrix || isDraft || hasMatrices || /^(?:det|inv)/.test(tokens[level.start - 2]?.text ?? ''))
      return all
    throw twoReadings(level, asDecimals, all)
  }
  if (isSure && commas.some((at) => tokens[at]!.text === ';')) return asDecimals
  const fits = (separators: boolean[]) => {
    if (typeof takes !== 'function') return takes.includes(separators.filter(Boolean).length + 1)
    return takes(itemsOf(level, separators), itemsOf(level, apart))
  }
  if (
    decimals.length > MOST_DOUBTS ||
    (!isChained && (isSure || (isSum && typeof takes !== 'function')) && fits(asDecimals))
  )
    return isChained ? all : asDecimals
  const readings = Array.from({ length: 2 ** decimals.length }, (_, bits) =>
    all.map((_, k) => !(decimals.includes(k) && (bits >> decimals.indexOf(k)) & 1)),
  ).filter(
    (separators) =>
      !separators.some((is, k) => (is ? clear.includes(k) : touches(k) && !separators[k + 1])) &&
      fits(separators),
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

/** Which commas part thousands for sure, as those of 1,234.5 and 1,000,000 do where one value stands. */
function groupingCommas({ tokens, commas }: Level): number[] {
  const runs: number[][] = []
  for (const [k, at] of commas.entries()) {
    if (commas[k - 1] === at - 2) runs.at(-1)!.push(k)
    else runs.push([k])
  }
  return runs
    .filter((run) => {
      const parts = tokens.slice(commas[run[0]!]! - 1, commas[run.at(-1)!]! + 2)
      const isTight = !parts.slice(1).some(({ isApart, written }) => isApart || written)
      return isTight && GROUPED.test(parts.map(({ text }) => text).join(''))
    })
    .flat()
}

/** 100,200,300 may be three numbers. */
const GROUPED = /^[1-9](?:\d?(?:,\d{3}){2,}|\d{0,2}(?:,\d{3})+\.\d+)$/

/** Whether the 0 of 3-0,4 may end an item: before another one, and in a vector or a point. But 2·[1-0,5] is 1. */
function mayEndItem(at: number, level: Level, takes: Takes | 'unclear', rules: CommaRules): boolean {
  const { line, hasPoints } = rules
  const { tokens, start, end, commas } = level
  if (takes !== 'list' || start < 0 || calledBefore(tokens, start)) return false
  if (tokens[at + 2]?.text === ',') return true
  // (cos(t),sen(t)-0,5) has its two items without it.
  const isPair =
    commas.length === 1 &&
    tokens.slice(start + 1, end).every(({ kind }) => /^(?:number|comma|sign)$/.test(kind))
  // What a drawn fraction or root holds is computed with: [1-0,5]/2 is 0.25.
  const isVector = tokens[start]!.text === '[' && !(start === 0 && line === 'one')
  return isPair && (!!hasPoints || isVector) && isItem(tokens[start - 1], tokens[end + 1])
}

/**
 * Nobody writes 001 for an item, unless he writes codes as in 00,01,10, and nobody adds 0: 0,001 and 1+0,21 are one number in
 * any list. But (3-0,4-0) is the difference of two points, and so is (3-0,4) where points are written.
 */
function isOneNumber(tokens: readonly Token[], at: number, mayEnd: boolean): boolean {
  const [sign = '', whole = '', , part = '', next = ''] = [-2, -1, 0, 1, 2].map(
    (step) => tokens[at + step]?.text,
  )
  if (/^0\d/.test(part)) return !/^0\d/.test(whole)
  const isDifference = endsOperand(tokens[at - 3]) && (mayEnd || /^[+-]$/.test(next))
  return whole === '0' && /^[+-]$/.test(sign) && !isDifference
}

/** Which commas stand between digits as a decimal comma does; in -0,5,2 only the first. */
function decimalCommas(
  { tokens, start, end, commas }: Level,
  hasOnlyValues: boolean,
  isClear: (at: number) => boolean,
): number[] {
  // x+y=5,2x-y=1 are two equations.
  const relations = [...commas, end].map((at, k) =>
    tokens.slice((k ? commas[k - 1]! : start) + 1, at).some(isRelation),
  )
  const isBetweenDigits = (at: number, k: number) => {
    const [before, comma, after] = [tokens[at - 1], tokens[at]!, tokens[at + 1]]
    // One that has been settled before stays what it is.
    const isTight = comma.text === ',' && !comma.written && !comma.isApart && !after?.isApart
    if (
      !isTight ||
      !/^(?:number|operand)$/.test(before?.kind ?? '') ||
      after?.kind !== 'number' ||
      (relations[k] && relations[k + 1] && !hasOnlyValues)
    )
      return false
    return isGroupedWhole(before!.text) && /^\d+(?:[eE][-+]?\d+)?$/.test(after.text)
  }
  const between = new Set(commas.filter(isBetweenDigits))
  const isFree = (at: number) => !between.has(at) || !isClear(at)
  return commas.flatMap((at, k) => (between.has(at) && isFree(at - 2) && isFree(at + 2) ? k : []))
}

function itemsOf({ tokens, start, end, commas }: Level, separators: boolean[]): Token[][] {
  const cuts = [start, ...commas.filter((_, k) => separators[k]), end]
  return cuts.slice(1).map((cut, k) => tokens.slice(cuts[k]! + 1, cut))
}

const clearly = ({ tokens, start }: Level, at: number, separates: boolean | undefined) =>
  !separates ? '.' : tokens[start]?.text === '[' ? `${tokens[at]!.text} ` : '; '

/** A token as one types it, also a fraction that a field has drawn. */
function asTyped(tokens: readonly Token[], at: number): string {
  const { kind, text, written = text, tree } = tokens[at]!
  if (kind !== 'operand' || !tree) return written
  const typed = writeText(tree)
  const [before, after] = [tokens[at - 1]?.text ?? '', tokens[at + 1]]
  const isOneThing = /^[\w.]+$|^\w*\([^()]*\)$/.test(typed)
  const isBeside = /^[\^/√]$/.test(before) || (after && /^(?:number|name|operand|open)$/.test(after.kind))
  return isBeside && !isOneThing ? `(${typed})` : typed
}

function twoReadings(level: Level, one: boolean[], other: boolean[]): Error {
  const { tokens, start, end, commas, written: inside } = level
  const last = commas[one.findLastIndex((is, k) => !is && other[k])]!
  const [whole, part] = [tokens[last - 1]!.text, tokens[last + 1]!.text]
  const from = tokens[start - 1]?.kind === 'function' ? start - 1 : Math.max(start, 0)
  const [first, second] = [one, other].map((separators) =>
    tokens
      .slice(from, end + 1)
      .map(({ isApart, kind }, k) => {
        const comma = commas.indexOf(from + k)
        if (comma >= 0) return clearly(level, from + k, separators[comma])
        const isBesideSign = kind === 'sign' || tokens[from + k - 1]?.kind === 'sign'
        return inside.get(from + k) ?? (isApart && k && isBesideSign ? ' ' : '') + asTyped(tokens, from + k)
      })
      .join('')
      // The points of 2.346,5 part thousands.
      .replace(/\d+(?:\.\d{3})+(?=\.\d)/g, (groups) => groups.replaceAll('.', '')),
  )
  return new FormulaError(
    `¿${whole.replaceAll('.', '')}.${part}, o ${whole} y ${part}? Escribe ${first} o ${second}.`,
  )
}
