import { withPlainPoints } from '../../engines/text/own-numbers.ts'
import { holdsItems } from '../../engines/text/word-at.ts'
import { isGap, type MathField, partAfter, partsBefore } from '../formula/caret.ts'
import { ANS, hasAnswer } from '../keys/going-on.ts'
import { insertAtCaret, moveCaret, selectionOf, type TextField } from '../ui/text-field.ts'
import {
  continueField,
  enterField,
  type Field,
  forgetOldValue,
  isMathField,
  isPlainNumber,
  isSelectedForTyping,
  isWhole,
  selectedIn,
} from './field.ts'
import { beginFraction } from './fraction.ts'
import {
  beginsDecimal,
  beginsFraction,
  type Insertion,
  isValue,
  isValueInLine,
  mantissaFor,
  type Place,
  type Room,
  roomFor,
} from './insertion.ts'
import { isForWords } from './phone-keyboard.ts'

/** Puts a text into a plain field, where somebody means it. Whatever writes for a person there calls this. */
export function putIn(field: TextField, insertion: Insertion): void {
  enter(field)
  const found = findRoom(field, insertion)
  if (!found) return
  const { text } = insertion
  const { front, back, isEnclosed } = found
  selectPart(field, found)
  if (found.isFraction) {
    beginFraction(field)
    return
  }
  insertAtCaret(field, front + text + back)
  // In a fraction, it may have got brackets around it.
  const end = selectionOf(field)[0] - back.length
  // A function of several arguments waits for the others.
  const isWaiting = isEnclosed && holdsItems('(', text.slice(0, -1))
  if (back) moveCaret(field, isEnclosed ? end + back.length - (isWaiting ? 1 : 0) : end)
  if (isValue(insertion) && !text.endsWith('(')) notePutIn(field, end - text.length, end)
}

/**
 * Whether a plain field hears a text by itself. What goes on from a selection is put in: phones set the caret by where that began, and
 * the next sign would stand before this one.
 */
export function hearsItself(field: TextField, insertion: Insertion): boolean {
  enter(field)
  const found = findRoom(field, insertion)
  if (found && !found.front && !found.back) return true
  if (found) putIn(field, insertion)
  return false
}

/**
 * Makes room for what a plain field is about to hear from a keyboard, or a formula from anywhere: what stays of the selection stands
 * before the caret. False when nothing is to come.
 */
export function makeRoom(field: Field, insertion: Insertion): boolean {
  if (isMathField(field)) return makeRoomInFormula(field, insertion)
  enter(field)
  const found = findRoom(field, insertion)
  if (!found) return false
  const { from, to, front, back } = found
  if (front + back === field.value.slice(from, to)) {
    if (front) moveCaret(field, to)
  } else if (front + back) {
    selectPart(field, found)
    insertAtCaret(field, front + back)
    moveCaret(field, from + front.length)
  }
  return true
}

const enter = (field: Field) => field === document.activeElement || enterField(field)

/**
 * Prepares a line for a command that is about to be put in: it takes what is selected, else all that stands there. Where the line waits for
 * more, as 2+ does, it goes to the caret, and a definition begins its line.
 */
export function makeRoomForCommand(field: Field, text: string): void {
  const isFormula = isMathField(field)
  const line = isFormula ? plainSigns(field.value) : field.value
  const isWaiting = !isValueInLine(line) || /\(\)|\\placeholder/.test(isFormula ? line + field.value : line)
  if (selectedIn(field) || (text.endsWith('(') && isWaiting)) return
  forgetOldValue(field)
  const end = text.endsWith('(') ? (isFormula ? field.lastOffset : field.value.length) : 0
  if (isFormula) field.selection = { ranges: [[0, end]] }
  else field.setSelectionRange(0, end)
}

interface Found {
  from: number
  to: number
  /** What stands around the insertion, in the place of all from `from` to `to`. */
  front: string
  back: string
  isEnclosed: boolean
  /** The bar goes behind the caret. */
  isFraction?: boolean
}

function findRoom(field: TextField, insertion: Insertion): Found | undefined {
  const { value } = field
  const isPutIn = isBehindPutIn(field)
  const [from, to] = isPutIn ? putInLast!.range : selectionOf(field)
  const [before, selected, after] = [value.slice(0, from), value.slice(from, to), value.slice(to)]
  if (isForWords(field)) return { from, to, front: '', back: '', isEnclosed: false }
  if (hasAnswer(field) && beginsDecimal(value, insertion))
    return { from: 0, to: value.length, front: ',', back: '', isEnclosed: false }
  const room = roomFor(insertion, { before, selected, after, isPutIn, ...aboutField(field) })
  if (!room) return undefined
  const rest = selected.slice(room.skipped)
  const kept = { replaced: '', kept: rest, bracketed: `(${rest})`, enclosed: '' }[room.selected]
  const isEnclosed = room.selected === 'enclosed'
  return {
    from,
    to,
    front: selected.slice(0, room.skipped) + kept + room.before + mantissaFor(insertion, before),
    back: isEnclosed ? `${rest})` : room.after,
    isEnclosed,
    isFraction: room.selected === 'replaced' && beginsFraction(insertion, before, after),
  }
}

function selectPart(field: TextField, { from, to }: Found) {
  // Those for numbers have no selection to be set.
  if (String(selectionOf(field)) !== String([from, to])) field.setSelectionRange(from, to)
}

function aboutField(field: Field): Partial<Place> {
  return {
    isOld: isSelectedForTyping(field),
    isNumber: isPlainNumber(field.value) || NUMBERS.test(field.value),
    isAnswered: field.dataset.answered !== undefined,
    isLogic: field.dataset.holds === 'logic',
    hasAnswer: !field.value && hasAnswer(field),
  }
}

/** What an app begins with where it takes numbers: 45°, 20 L/s, −3, 0, 1e-6, π/2, c = 0. */
const NUMBERS = /^(?:\w = )?[-−+]?(?:\d|π|pi)(?:[^-−+xyz(=^]|(?<=[\s,;e])[-−+](?=\d))*$/

/** The value that was put in last, as long as nothing else is written. */
let putInLast: { field: Field; value: string; range: [number, number] } | undefined

export function notePutIn(field: Field, from: number, to: number): void {
  putInLast = { field, value: field.value, range: [from, to] }
}

function isBehindPutIn(field: Field): boolean {
  if (field !== putInLast?.field || field.value !== putInLast.value) return false
  const ends = isMathField(field) ? field.selection.ranges[0]! : selectionOf(field)
  return ends.every((end) => end === putInLast!.range[1])
}

function makeRoomInFormula(field: MathField, insertion: Insertion): boolean {
  const isPutIn = isBehindPutIn(field)
  const [start, to] = isPutIn ? putInLast!.range : field.selection.ranges[0]!.toSorted((a, b) => a - b)
  if (hasAnswer(field) && beginsDecimal(field.value.replace(ANS, 'ans'), insertion)) {
    field.executeCommand('deleteAll')
    field.insert(',', { format: 'latex', selectionMode: 'after', feedback: false })
    return true
  }
  // At each key of a long formula, the rest would take too long.
  if (start === to && field.lastOffset && !isValue(insertion) && !insertion.text.startsWith('°')) return true
  const isFilled = to! - start! === 1 && isGap(field, to!)
  const selected = isFilled ? '' : plainSigns(field.getValue(start!, to!))
  const near = partsBefore(field, start!).slice(0, 3)
  const room = roomFor(insertion, {
    before: plainSigns(near.reduce((all, { latex }) => latex + all, '')),
    selected,
    after: plainSigns(partAfter(field, to!)?.latex ?? ''),
    isPutIn,
    ...aboutField(field),
  })
  if (!room) return false
  write(field, room, start! + room.skipped, to!, insertion)
  return true
}

function write(
  field: MathField,
  { selected, before, after }: Room,
  from: number,
  to: number,
  { text, kind }: Insertion,
) {
  // A typed fraction takes its numerator itself.
  if (text === '/' && !kind && selected !== 'replaced') {
    field.selection = { ranges: [[from, to]] }
    return
  }
  const insert = (latex: string) =>
    field.insert(latex, { format: 'latex', selectionMode: 'after', feedback: false })
  if (selected === 'bracketed') {
    field.selection = { ranges: [[from, to]] }
    insert(`\\left(${field.getValue(from, to)}\\right)`)
  } else if (selected === 'kept') {
    if (to === field.lastOffset) continueField(field)
    else field.position = to
  } else if (selected === 'enclosed') field.selection = { ranges: [[from, to]] }
  // What takes in what is selected would take in the old formula.
  else if (/\($/.test(text) && isSelectedForTyping(field)) {
    if (isWhole(field)) field.executeCommand('deleteAll')
    else field.insert('\\placeholder{}', { format: 'latex', selectionMode: 'placeholder', feedback: false })
  }
  if (before) insert(before === 'ans' ? ANS : '\\cdot')
  if (!after) return
  const { position } = field
  insert('\\cdot')
  field.position = position
}

/** What a formula, or a template, says in the signs of a plain field: enough to see what it is. */
export const plainSigns = (latex: string): string =>
  SIGNS.reduce((text, [sign, plain]) => text.replace(sign, plain), withPlainPoints(latex)).trim()

const SIGNS: [RegExp, string][] = [
  [/^.*#0.*$/s, 'f('],
  [/^#@/, ''],
  // EE: part of a number, as in a plain field.
  [/^\\times10\^.*/, 'e'],
  [/\\angle(?![a-z])/g, '∠'],
  [/\\begin\{[a-z]*\}.*\\end\{[a-z]*\}/gs, '[]'],
  [/\\placeholder\{\}/g, ''],
  [/\\(?:left|right)(?![a-z])|(?<=^)\^(?=\{\\circ)/g, ''],
  [/\^?\{?\\(?:circ|degree)(?![a-z])\}?/g, '°'],
  [/\\(?:cdot|times)(?![a-z]) ?/g, '*'],
  [/\\div(?![a-z]) ?/g, '/'],
  [/\\bmod(?![a-z]) ?/g, ' mod '],
  [/\\pm(?![a-z]) ?/g, '±'],
  [/\\(?:[lg]eq?|neq?|approx|equiv|in|sub\w+|sup\w+)(?![a-z]) ?/g, '='],
  [/\\(?:to|rightarrow|leftrightarrow|cup|cap|setminus|land|lor|veebar)(?![a-z]) ?/g, '→'],
  [/\\pi(?![a-z]) ?/g, 'π'],
  [/\\infty(?![a-z]) ?/g, '∞'],
  [/\\(?:mathrm|operatorname)\{(\w+)\}/g, '$1'],
  [/\\[,;: ]/g, ' '],
  [/\\([%{}a-z])/gi, '$1'],
]
