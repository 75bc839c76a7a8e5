import { isGroupedWhole } from '../../../engines/tree/plain-numeral.ts'
import type { Takes, Token } from '../../../engines/tree/token.ts'

/** What is known of the functions before their formula is computed. */
export interface Signatures {
  isKnown(name: string): boolean
  /** Whether a function may have so many arguments. */
  accepts(name: string, count: number): boolean
  /** Whether a plain number can stand in that place, where others want a text or a range. */
  takesNumber(name: string, place: number): boolean
}

/**
 * What a function takes, where a comma may part its arguments or be decimal. Where arguments have places of their own, as
 * those of SI and POTENCIA, commas part them wherever the function takes so many, as in any spreadsheet.
 */
export const takenByCall =
  (name: string, signatures: Signatures, habits: Habits): Takes =>
  (args, parted) => {
    const { accepts, isKnown, takesNumber } = signatures
    // It will be refused by its name, not asked about.
    if (!isKnown(name)) return args.length === parted.length
    if (accepts(name, Infinity)) return fitValues(name, args, signatures, habits)
    return accepts(name, 1) && accepts(name, 2) && takesNumber(name, 1)
      ? fitOption(name, args, parted, habits)
      : fitPlaces(name, args, parted, signatures)
  }

/** Whoever writes decimals with a comma, and whoever parts arguments by it, does so in the whole formula. */
export interface Habits {
  /** Arguments are parted by a semicolon or by a comma and a blank. */
  hasClearSeparators?: boolean
  /** What begins the brackets inside of arguments that semicolons part, where commas are decimal. */
  amongSemicolons?: ReadonlySet<Token>
  /** Outside of calls, and beside semicolons, there are commas that can only be decimal. */
  hasDecimalCommas?: boolean
  /** There are decimal points, and no comma that can only be decimal. */
  hasOnlyPoints?: boolean
}

interface Level {
  isCall: boolean
  hasSemicolons: boolean
  around?: Level
}

const isAmong = ({ hasSemicolons, around }: Level): boolean => hasSemicolons || (!!around && isAmong(around))

export function habitsOf(tokens: readonly Token[]): Habits {
  const open: Level[] = [{ isCall: false, hasSemicolons: false }]
  const inside = new Map<Token, Level>()
  const commas = tokens.flatMap(({ kind, text }, at) => {
    if (kind === 'open') {
      const around = open.at(-1)!
      inside.set(tokens[at + 1]!, around)
      open.push({ isCall: tokens[at - 1]?.kind === 'function', hasSemicolons: false, around })
    }
    if (kind === 'close') open.pop()
    if (kind !== 'comma') return []
    const level = open.at(-1)!
    level.hasSemicolons ||= text === ';'
    return { at, level }
  })
  const uses = commas.map(({ at, level }) => {
    if (tokens[at]!.text === ';' || tokens[at + 1]?.isApart) return 'separates'
    return !level.isCall || (level.hasSemicolons && isTight(tokens, at)) ? 'decimal' : 'unclear'
  })
  return {
    hasClearSeparators: uses.includes('separates'),
    amongSemicolons: new Set([...inside].flatMap(([first, around]) => (isAmong(around) ? first : []))),
    hasDecimalCommas: uses.includes('decimal'),
    hasOnlyPoints:
      uses.every((use) => use === 'unclear') &&
      tokens.some(({ kind, text }) => kind === 'number' && /\d\.\d/.test(text)),
  }
}

interface TightRun {
  numbers: string[]
  /** The function that they are given to, if any. */
  call: string
  /** Two of them look like one with a decimal comma. */
  looksDecimal: boolean
}

/** 7,5,8: whole numbers that only commas part, which others would take for decimals. */
export function tightRuns(tokens: readonly Token[]): TightRun[] {
  const calls = ['']
  return tokens.flatMap(({ kind }, at) => {
    if (kind === 'open') calls.push(tokens[at - 1]?.kind === 'function' ? tokens[at - 1]!.text : '')
    if (kind === 'close') calls.pop()
    if (isTight(tokens, at - 1) || !isTight(tokens, at + 1)) return []
    let last = at + 1
    while (isTight(tokens, last + 2)) last += 2
    const numbers = tokens.slice(at, last + 2).filter(({ kind }) => kind === 'number')
    return {
      numbers: numbers.map(({ text }) => text),
      call: calls.at(-1)!,
      looksDecimal: numbers.some((number, k) => looksDecimal([number], numbers.slice(k + 1))),
    }
  })
}

/** Commas part wherever the function takes as many arguments then; else no more of them are decimal than have to be. */
function fitPlaces(
  name: string,
  args: Token[][],
  parted: Token[][],
  { accepts, takesNumber }: Signatures,
): boolean {
  const holds = (some: Token[][]) =>
    accepts(name, some.length) && some.every((arg, place) => takesNumber(name, place) || !isNumber(arg))
  // Behind the 4,5 of SI(A1>4,5, "apto") a blank says which comma parts.
  const isSpaced = parted.some(([first], k) => k && first?.isApart)
  const isThreshold = (arg: Token[], k: number) => arg.length > 1 && looksDecimal(arg, parted[k + 1])
  // SI.ERROR(A1/0,5) and POTENCIA(A1*1,5) need both arguments.
  const needsAll = !accepts(name, parted.length - 1)
  const isLoose = (arg: Token[], k: number) =>
    isPointless(arg, k, parted) && (!needsAll || /^[*·×^]0$/.test(ending(arg)))
  if (holds(parted) && !parted.some(isLoose) && !(isSpaced && parted.some(isThreshold)))
    return args.length === parted.length

  let most = parted.length - 1
  while (most && !accepts(name, most)) most--
  if (args.length !== most || !holds(args)) return false
  if (most < parted.length - 1) return true
  // SI(A1>4,5,1,2) has one comma too many, and 4,5 looks more like a decimal than 5,1 and 1,2.
  const likely = parted.flatMap((arg, k) => {
    const joined = parted.toSpliced(k, 2, [...arg, COMMA, ...(parted[k + 1] ?? [])])
    return looksDecimal(arg, parted[k + 1]) && holds(joined) ? k : []
  })
  const joined = args.findIndex((arg, k) => arg.length > parted[k]!.length)
  const part = parted[joined + 1]![0]!.text
  if (!likely.length) return part !== '0'
  // SI(A1>9,8,1,5) may as well begin with A1>9.8.
  const isCompared = !joined && args[0]!.some(({ text }) => /[<>=]/.test(text))
  return likely.includes(joined) || (likely.length === 1 && isCompared && !part.endsWith('0'))
}

/**
 * REDONDEAR, TRUNCAR and LOG take a number and an option, which a comma parts. The number would do alone, too: where the option
 * is computed, or the formula has decimal commas, both readings stand, and it is asked.
 */
function fitOption(name: string, args: Token[][], parted: Token[][], habits: Habits): boolean {
  const isLog = name === 'LOG'
  const isAmongSemicolons = habits.amongSemicolons?.has(parted[0]![0]!) === true
  const hasDecimals = isAmongSemicolons || habits.hasDecimalCommas === true
  const isLone = parted.length === 2
  const isOneNumber = isLone && parted.some(isPointless)
  // Nobody rounds a bare 0 or 1. LOG(3,75) is asked about, as everywhere.
  const isBare = /^[01]$/.test(soleText(parted[0]!))
  if (isLone && !isOneNumber && !isBare && !isLog && !hasDecimals && isCount(parted[1]!))
    return args.length === 2

  const [number, option] = args as [Token[], Token[]?]
  if (!option) return true
  if (args.length > 2) return false
  if (!isWhole(number.at(-1)) || !isWhole(option[0]) || option[0]!.isApart) return true
  if (isOneNumber || endsInZero(number) || soleText(number) === '0') return false
  // In 1,21,2 one of the commas parts, and 0,8*1,21,2 may be 0.8·1 and 21.2, or 0.8·1.21 and 2.
  if (parted.slice(1, -1).some(soleText))
    return !countDecimalCommas(option) || (isNumber(option) && countDecimalCommas(number) > 0)
  // Few logarithms name their base: 4,74+LOG(A1/2,5) has that of A1/2.5.
  if (isLog && hasDecimals) return false
  if (isAmongSemicolons && looksDecimal(number, option)) return false
  if (hasDecimals || !isLone) return isComputedCount(option)
  if (/^\d+$/.test(soleText(option))) return true
  // Nor is a number such as 9 rounded to 8*A1 decimals.
  return !isBare && mayBeOption(option) && (!isNumber(number) || isComputedCount(option))
}

/** Where any number of values may stand, it matters how the rest of the formula is written. */
function fitValues(name: string, args: Token[][], { accepts }: Signatures, habits: Habits): boolean {
  const decimals = args.map(countDecimalCommas)
  const parted = args.filter((arg, k) => {
    const next = args[k + 1] ?? []
    if (!isWhole(arg.at(-1)) || !isWhole(next[0]) || next[0]!.isApart) return false
    // Where decimals are written so, 0,8*1,21,2 may be 0.8·1 and 21.2, or 0.8·1.21 and 2.
    const isBehindDecimal = (decimals[k]! > 1 || !isNumber(arg)) && arg.at(-2)?.kind === 'comma'
    return !(decimals[k] && (isBehindDecimal || decimals[k + 1]))
  })
  // Nobody multiplies by a bare 0, but in max(3-0,4-0) both are differences.
  const isPointless = parted.some(endsInZero) && !endsInZero(args.at(-1)!)
  // A computed number alone has no maximum: MAX(A1-5,0) has two values.
  const isAlone = args.length === 1 && !isNumber(args[0]!) && /^M(?:[AÁ]X|[IÍ]N)$/.test(name)
  if (isPointless || isAlone || !accepts(name, args.length)) return false
  if (!decimals.some(Boolean)) return !parted.length || !habits.hasClearSeparators
  return !parted.length && !habits.hasOnlyPoints
}

/** Nobody multiplies by a bare 0 or 1: in A1*1,21 the comma is decimal. */
const isPointless = (arg: readonly Token[], k: number, args: readonly Token[][]) =>
  /^[*·×/÷^][01]$/.test(ending(arg)) && isWhole(args[k + 1]?.[0]) && args[k + 1]![0]!.text !== '0'

const endsInZero = (arg: readonly Token[]) => arg.length > 2 && /^[-+*·×/÷^]0$/.test(ending(arg))

const ending = (arg: readonly Token[]) =>
  arg
    .slice(-2)
    .map(({ text }) => text)
    .join('')

/** There are no 20 decimals to keep. */
const isCount = (arg: readonly Token[]) => arg.length === 1 && isComputedCount(arg)

/** 3-1 and 4/2, but none of a cell. */
const isComputedCount = (arg: readonly Token[]) =>
  /^1?\d$/.test(arg[0]!.text) && arg.every(({ kind }) => /number|sign/.test(kind))

/** The commas of 3,14*A1^2 and 4,7*10^-5 are decimal, and 2A1 has no meaning. */
const mayBeOption = (arg: readonly Token[]) =>
  (isComputedCount(arg) || /^(?:\d|10)$/.test(arg[0]!.text)) &&
  arg[1]?.kind !== 'operand' &&
  !/^\d+[*·×]10[\^¹²³⁰-⁻]/.test(arg.map(({ text }) => text).join(''))

const soleText = ([first, ...others]: Token[]) => (others.length ? '' : (first?.text ?? ''))

/** Of its own: those inside a call or a bracket, as in SUMA(A1,A2)/3, are settled already. */
function countDecimalCommas(arg: readonly Token[]): number {
  let depth = 0
  return arg.filter(({ kind }) => {
    if (kind === 'open') depth++
    if (kind === 'close') depth--
    return kind === 'comma' && !depth
  }).length
}

const COMMA: Token = { kind: 'comma', text: ',' }

/** 0,1 and 4,5 are the decimals that people write most. */
const looksDecimal = (arg: readonly Token[], next: readonly Token[] = []) =>
  isWhole(arg.at(-1)) &&
  isWhole(next[0]) &&
  !next[0]!.isApart &&
  (next[0]!.text.endsWith('5') || (arg.at(-1)!.text === '0' && next[0]!.text !== '0'))

const isNumber = (arg: readonly Token[]) =>
  arg.length > 0 && arg.every(({ kind, text }) => /number|comma/.test(kind) || text === '-')

/** A comma that parts two whole numbers with no blank between them. */
function isTight(tokens: readonly Token[], at: number): boolean {
  const [before, { kind, text = '', written = text } = {}, after] = [
    tokens[at - 1],
    tokens[at],
    tokens[at + 1],
  ]
  return kind === 'comma' && written === ',' && isWhole(before) && isWhole(after) && !after!.isApart
}

const isWhole = (token: Token | undefined) =>
  token?.kind === 'number' && isGroupedWhole(token.text.replace(/e[-+]?\d+$/i, ''))
