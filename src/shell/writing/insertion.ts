import { asOneValue, outsideBrackets } from '../../engines/text/one-value.ts'
import type { KeyEvent, Meaning } from '../keys/model.ts'

/** What is put in, whichever way it comes. */
export interface Insertion {
  /** As a plain field writes it. */
  text: string
  kind?: Meaning | undefined
}

/** What a key puts into a plain field. One that writes another sign there than its own has no meaning but that. */
export const insertionOf = ({ ascii, means }: KeyEvent, text = ascii ?? ''): Insertion => ({
  text,
  kind: text === ascii ? means : undefined,
})

/** Where it is put in. */
export interface Place {
  before: string
  selected: string
  after: string
  /** Nobody has selected it: it is an example or an old value, which is there to be written over. */
  isOld?: boolean
  /** A plain number, where a sign begins another one. */
  isNumber?: boolean
  /** The line stays there after its answer: a sign goes on from it. */
  isAnswered?: boolean
  /** There ! is a negation, and begins a formula. */
  isLogic?: boolean
  /** An empty line goes on from the last answer. */
  hasAnswer?: boolean
  /** Not selected: the value that has just been put in, with the caret behind it. */
  isPutIn?: boolean
}

export const isValue = ({ text, kind }: Insertion): boolean =>
  CONSTANT.test(text) ||
  (kind === 'value' && !TIMES.test(text) && /^(?:[\d.]|[\p{L}(√](?!.*\($))/su.test(text))

/** What makes room for an insertion: it takes the place of what is selected but for its first `skipped` signs. */
export interface Room {
  /** What becomes of what is selected: it goes, stays in front, in brackets where it needs them, or is taken into those of a function. */
  selected: 'replaced' | 'kept' | 'bracketed' | 'enclosed'
  skipped: number
  /** Goes in front: the last answer, or a sign of multiplication. */
  before: '' | 'ans' | '*'
  after: '' | '*'
}

/**
 * Where it goes. What the app has selected goes on with an operator, as on any calculator, and what a person has selected is taken by
 * what follows a value, by a function and by a fraction; anything else takes its place. A value is a factor beside a digit. Null
 * where nothing is to be put in.
 */
export function roomFor(insertion: Insertion, place: Place): Room | null {
  const { text } = insertion
  const { before, selected, after } = place
  if (text.startsWith('°') && /°\s*$/.test(selected || before)) return null
  if (!(before + selected + after)) return inEmptyLine(insertion, place)
  const room = place.isPutIn
    ? behindValue(insertion, place)
    : selected && (place.isOld ? overOld : overChosen)(insertion, place)
  return room || { ...REPLACED, ...factorSigns(insertion, place) }
}

/** Only its digit tells that a comma was not to go on from the last answer: ,5 is 0.5. */
export const beginsDecimal = (line: string, { text }: Insertion): boolean =>
  line === 'ans,' && /^\d/.test(text)

/** EE goes on from a number, and begins one elsewhere: e3 would be a product. */
export const mantissaFor = ({ kind }: Insertion, before: string): string => {
  if (kind !== 'ten' || /[\d.]$/.test(before)) return ''
  return OPERAND_END.test(before) ? '*1' : '1'
}

/** □/□ takes the number before it. Without one it begins a fraction, with the caret above its bar. */
export const beginsFraction = ({ text, kind }: Insertion, before: string, after: string): boolean =>
  kind === 'fraction' && text === '/' && BEGINNING.test(before) && /^\s*(?:$|[-−+*/·×÷=<>,;)\]}])/.test(after)

const isFollowing = ({ text }: Insertion, { isLogic }: Place) =>
  FOLLOWS.test(text) && !(isLogic && text.startsWith('!'))

function inEmptyLine(insertion: Insertion, place: Place): Room {
  const { text, kind } = insertion
  const isNew = kind === 'sign' || kind === 'fraction' || (kind !== 'operator' && /^[-−]/.test(text))
  const goesOn = isFollowing(insertion, place) || TIMES.test(text) || OPERATOR.test(text) || SIGN.test(text)
  return { ...REPLACED, before: place.hasAnswer && goesOn && !isNew ? 'ans' : '' }
}

const REPLACED: Room = { selected: 'replaced', skipped: 0, before: '', after: '' }

/** It stays in front of what is put in. */
const kept = (isBracketed: boolean, skipped = 0): Room => ({
  ...REPLACED,
  selected: isBracketed ? 'bracketed' : 'kept',
  skipped,
})

function behindValue(insertion: Insertion, { selected }: Place): Room {
  const { text } = insertion
  const isFactor = isValue(insertion) || /^[\d.]/.test(text)
  const isApart = OPERATOR.test(text) || SIGN.test(text)
  const sign = FOLLOWS.test(text) || TIMES.test(text) ? text : '*'
  return { ...kept(!isApart && needsBrackets(selected, sign)), before: isFactor ? '*' : '' }
}

function overOld(insertion: Insertion, place: Place): Room | undefined {
  const { text, kind } = insertion
  const { selected } = place
  if (kind === 'fraction') return undefined
  const follows = isFollowing(insertion, place) && (!text.startsWith('°') || MEASURE.test(selected))
  if (follows || TIMES.test(text)) return kept(needsBrackets(selected, text))
  // That of a speed is its direction, which a new one has too.
  const isDirection = /^[←→]/.test(selected) && text.startsWith('→')
  // There they are an arrow and an «or».
  const isConnective = place.isLogic && /^[-|]/.test(text)
  const goesOn = SIGN.test(text) ? goesOnWithSign(text, kind, place) : OPERATOR.test(text) && !isDirection
  return goesOn || isConnective ? kept(false) : undefined
}

function overChosen(insertion: Insertion, place: Place): Room | undefined {
  const { text, kind } = insertion
  const { before, selected } = place
  if (!isValueInLine(selected)) return undefined
  // The sign of −4 belongs to the 3 before it.
  const skipped = /^[-−+]/.test(selected) && OPERAND_END.test(before) ? 1 : 0
  if (isFollowing(insertion, place) || (text === '/' && kind !== 'operator'))
    return kept(needsBrackets(selected.slice(skipped), text), skipped)
  return FUNCTION.test(text) ? { ...REPLACED, selected: 'enclosed', skipped } : undefined
}

function goesOnWithSign(text: string, kind: Insertion['kind'], { isNumber, isAnswered }: Place): boolean {
  if (kind === 'sign') return false
  if (/^[-−]/.test(text)) return Boolean(isAnswered && (kind === 'operator' || !isNumber))
  return Boolean(isAnswered || !isNumber)
}

/** 2e and 3 would be 2000. */
function factorSigns(insertion: Insertion, { before, after }: Place) {
  const { text } = insertion
  const isDigit = /^[\d.]/.test(text)
  const behind = isDigit
    ? OPERAND_END
    : /^(?:e|ans)$/.test(text)
      ? /(?:\d|(?<!\p{L})\p{L})$/u
      : /(?<!\p{L})\p{L}$/u
  const isBeside = isValue(insertion) && behind.test(before.trimEnd())
  const isFactorOfNext = isValue(insertion) && /^\s*[\d.]/.test(after)
  return { before: isBeside ? '*' : '', after: isFactorOfNext ? '*' : '' } as const
}

/** Lists and equations need none, and a product needs none to be multiplied. */
function needsBrackets(selected: string, text: string): boolean {
  const outside = outsideBrackets(selected)
  if (/[=<>≤≥≠≈;→\n]|,\s|,.*,/.test(outside) || DECIMAL.test(outside)) return false
  if (/^[*·×÷/]/.test(text) && !/.[-−+±∠]|[\p{L}°′'"]\s+\S|\d\s+\d/u.test(outside)) return false
  return asOneValue(selected) !== selected
}

/** Where a value is yet to come. */
const BEGINNING = /(?:^|[-−+±*/·×÷=<>≤≥≠≈,;([{^√|→]|\smod|\s)\s*$/
/** What follows a value and belongs to it alone. A ³ may also be the index of a root. */
const FOLLOWS = /^(?:[\^!%°ᶜ'’′]|[²³¹⁰⁴-⁹⁻]+(?!√))/
const TIMES = /^(?:[*/·×÷]|\s?mod(?:\s|$))/
/** What cannot begin a formula. */
const OPERATOR = /^(?:[=<>≤≥≠),;&∧∨⊻⊕→↔∪∩∖△∠])/
const SIGN = /^[-−+±]/
/** What a root, a function or a power of e or 10 writes. */
const FUNCTION = /[^([{]\($/
const CONSTANT = /^(?:pi|π|tau|phi|oo|∞)$/
/** ° begins a unit behind a name. */
const MEASURE = /[\dπ)]|pi/
const DECIMAL = /^\d+,\d+$/
const OPERAND_END = /(?:[\d.)\]²³!%°π]|(?<!\p{L})(?:\p{L}|pi|ans))$/u
/** Nobody squares a sign. */
export const isValueInLine = (text: string): boolean => VALUE.test(text)
const VALUE = /^(?=.*[\p{L}\d∞\]])(?![*/·×÷^=,;)]).*[^-−+*/·×÷^=<>,;([{]$/su
