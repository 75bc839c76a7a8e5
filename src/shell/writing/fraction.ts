import { GROUP, outsideBrackets } from '../../engines/text/one-value.ts'
import type { KeyAction } from '../keys/model.ts'
import { insertAtCaret, moveCaret, selectionOf, type TextField } from '../ui/text-field.ts'
import { takesUnits } from './field.ts'

/**
 * The fraction that □/□ begins in a plain field, where it stands in a line: 100/8. As in a formula, ▼ leads from its numerator to its
 * denominator, and what is written there belongs to it, in brackets where the line would say something else: (3+2)/(2π).
 */
interface Fraction {
  field: TextField
  /** What stands before and behind it. */
  before: string
  after: string
  numerator: Side
  denominator: Side
  /** The one in which it stands, in brackets. */
  outer: Fraction | undefined
}

/** What was typed, and the brackets around it that were not. */
interface Side {
  opening: string
  text: string
  closing: string
}

let open: Fraction | undefined

/** Writes the bar at the caret, which stays before it. */
export function beginFraction(field: TextField): void {
  const outer = placeIn(field) && open
  insertAtCaret(field, outer ? '(/)' : '/')
  const bar = field.value.indexOf('/', selectionOf(field)[0] - (outer ? 2 : 1))
  const nothing: Side = { opening: '', text: '', closing: '' }
  const [before, after] = [field.value.slice(0, bar), field.value.slice(bar + 1)]
  open = { field, before, after, numerator: nothing, denominator: nothing, outer }
  moveCaret(field, bar)
}

/** What is written next is no part of any. */
export function forgetFraction(): void {
  open = undefined
}

/** What a key does within a fraction alone: false where it means what it always does. */
export function moveInFraction(field: Element | null, action: KeyAction | undefined): boolean {
  const place = placeIn(field)
  if (!place || !open) return false
  const { bar, end, isAbove, isAtEnd } = place
  const { field: line, before, after, numerator, denominator, outer } = open
  if (isAbove && (action === 'down' || action === 'tab' || (action === 'right' && isAtEnd)))
    moveCaret(line, end - denominator.closing.length)
  else if (!isAbove && action === 'up') moveCaret(line, bar - numerator.closing.length)
  else if (!isAbove && action === 'right' && isAtEnd) {
    moveCaret(line, end + (outer ? 1 : 0))
    leave()
  } else if (isAbove && action === 'del' && !numerator.text) {
    // The bar goes with what was to stand above it.
    const isBracketed = outer && !denominator.text && after.startsWith(')')
    line.setSelectionRange(before.length - (isBracketed ? 1 : 0), bar + (isBracketed ? 2 : 1))
    insertAtCaret(line, '')
  } else if (outer && (action === 'down' || action === 'tab')) {
    leave()
    return moveInFraction(field, action)
  } else return false
  return true
}

/** Where the caret stands in the fraction that is being written; undefined outside. */
function placeIn(field: Element | null) {
  if (!open || open.field !== field || lineOf(open) !== open.field.value) return undefined
  const [caret, to] = selectionOf(open.field)
  const { before, numerator, denominator } = open
  const bar = before.length + shown(numerator).length
  const end = bar + 1 + shown(denominator).length
  if (caret !== to || caret < before.length || caret > end) return undefined
  const isAbove = caret <= bar
  const isAtEnd = caret >= (isAbove ? bar - numerator.closing.length : end - denominator.closing.length)
  return { bar, end, isAbove, isAtEnd }
}

/** Puts a side of the fraction that was written in into brackets, or takes them away: before anybody else hears of it. */
export function hearInFraction(field: EventTarget | null): void {
  if (!open || open.field !== field) return
  const { field: line, before, numerator, denominator, after, outer } = open
  const { value } = line
  const [caret] = selectionOf(line)
  const below = `/${shown(denominator)}${after}`
  const above = `${before}${shown(numerator)}/`
  const isAbove = value.endsWith(below) && value.startsWith(before) && caret <= value.length - below.length
  const isBelow = value.startsWith(above) && value.endsWith(after)
  const from = isAbove ? before.length : above.length
  const to = value.length - (isAbove ? below : after).length
  const key = isAbove ? 'numerator' : 'denominator'
  const old = open[key]
  const text = value.slice(from + old.opening.length, Math.max(from, to - old.closing.length))
  const side = isAbove || isBelow ? sideOf(text, { isAbove, hasUnits: takesUnits(line) }) : undefined
  if (side) {
    open = { ...open, [key]: side }
    if (lineOf(open) === value) return
    line.value = lineOf(open)
    moveCaret(line, caret + side.opening.length - old.opening.length)
    return
  }
  // Whoever closes a bracket that is there already is behind it.
  if ((old.closing || outer) && text.endsWith(')') && value[caret] === ')') {
    line.value = value.slice(0, caret) + value.slice(caret + 1)
    moveCaret(line, caret)
    if (isAbove && old.closing) {
      open = { ...open, numerator: { opening: '', text: shown(old), closing: '' } }
      return
    }
  }
  leave()
}

/** It belongs to the side of another one, if there is any. */
function leave() {
  const line = open?.field
  open = open?.outer
  if (line) hearInFraction(line)
}

const shown = ({ opening, text, closing }: Side) => opening + text + closing

const lineOf = ({ before, numerator, denominator, after }: Fraction) =>
  `${before}${shown(numerator)}/${shown(denominator)}${after}`

/**
 * A side of a fraction as a line has it, with the brackets closed that somebody has left open. Undefined for what belongs to no side: a
 * second item, a relation, or what follows a blank, such as a unit.
 */
export function sideOf(text: string, { isAbove = false, hasUnits = false }): Side | undefined {
  const missing: string[] = []
  for (const sign of text) {
    const closing = CLOSING[sign]
    if (closing) missing.unshift(closing)
    else if (/[)\]}]/.test(sign) && missing.shift() !== sign) return undefined
  }
  const closing = missing.join('')
  const outside = outsideBrackets(text + closing).replace(/(?<=\d)e[-−+]?(?=\d|$)/i, '')
  if (/[=<>≤≥≠≈;→\n]|,\s|\S\s/.test(outside)) return undefined
  const isOne = isAbove ? !/.[-−+±∠]/.test(outside) : ONE.test(outside) || (hasUnits && AMOUNT.test(outside))
  return isOne ? { opening: '', text, closing } : { opening: '(', text, closing: `${closing})` }
}

const CLOSING: Partial<Record<string, string>> = { '(': ')', '[': ']', '{': '}' }
/** What a bar takes: a number, a name, a call or a bracket, with its power. */
const ONE = new RegExp(`^√?(?:\\d*(?:[.,]\\d*)?|∞|(?:\\p{L}[\\p{L}\\w]*)?${GROUP}?)(?:[²³°!]|\\^\\d*)*$`, 'u')
/** The unit of the whole. */
const AMOUNT = /^\d+(?:[.,]\d+)?(?!pi|π|e$)\p{L}/u
