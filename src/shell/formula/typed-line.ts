import { casCommandWords } from '../../engines/text/command-bridge.ts'
import { drawLine, OPERAND } from '../../engines/text/text-to-latex.ts'
import { toSuperscript } from '../../engines/tree/scripts.ts'
import { ANS } from '../keys/going-on.ts'
import { makeRoom } from '../writing/room.ts'
import type { MathField, Part } from './caret.ts'
import {
  bracketAfter,
  endingAtCaret,
  isGap,
  isInList,
  latexAt,
  leaveItem,
  partAfter,
  partsBefore,
  passUnseenBlank,
  stepOverBracket,
} from './caret.ts'
import { asDeletion, deleteBackward, deleteSign, FUNCTION_NAME } from './deletions.ts'
import { caretIntoExponent, showCaret } from './editing.ts'
import { drawIn, insertText } from './insert-text.ts'
import { followPowerOfTen } from './power-of-ten.ts'
import { asOneStep } from './sent-lines.ts'

const LONGEST_WORD = 40

/**
 * Lets a formula be typed as a line of plain text. What has been typed since the caret was last moved is kept as text,
 * and drawn anew at every key by the reader of pasted text: so the two cannot differ.
 */
export function followTypedLine(field: MathField): void {
  // The editor's own events are sent to the field itself; those of the keyboard pass here.
  const on = <Name extends keyof HTMLElementEventMap>(
    name: Name,
    listener: (event: HTMLElementEventMap[Name]) => void,
  ) => field.shadowRoot!.addEventListener(name, listener as EventListener, { capture: true })

  on('keydown', (event) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey } = event
    // AltGr, which types [ and { on a Spanish keyboard, may come as Ctrl and Alt.
    if (metaKey || (ctrlKey && !altKey) || event.isComposing || field.readOnly) return
    const run = currentRun(field)
    if (key === 'Backspace') {
      event.preventDefault()
      event.stopPropagation()
      // Of π and of an empty root nobody sees the letters that have made them.
      const sign = latexAt(field, field.position).trim()
      const isDrawn = !field.selectionIsCollapsed || (/^\\[a-z]+$/i.test(sign) && !FUNCTION_NAME.test(sign))
      const isOneSign = isDrawn && /[\p{L}√]$/u.test(run?.text ?? '')
      if (run && !run.text.endsWith(OPERAND) && !isOneSign) asDeletion(field, () => rubOut(field, run))
      else deleteBackward(field)
    } else if ([...key].length === 1 || key === 'Dead') event.stopPropagation()
    else if (key.startsWith('Arrow')) {
      runs.delete(field)
      if (/t$/.test(key) && !shiftKey && !altKey) passUnseenBlank(field, key === 'ArrowRight' ? 1 : -1)
    }
  })
  on('beforeinput', (event) => {
    if (event.inputType !== 'insertText' || !event.data || field.readOnly) return
    event.preventDefault()
    // Some keyboards offer what was copied as one long word.
    if (event.data.length > LONGEST_WORD) insertText(field, event.data)
    else typeText(field, event.data)
  })
  on('pointerdown', () => runs.delete(field))

  // On a Spanish keyboard ^ and the accent wait for the next key. The editor shows them meanwhile.
  let interrupted: Run | undefined
  on('compositionstart', () => {
    interrupted = currentRun(field)
  })
  on('compositionend', (event) => {
    if (!event.data || field.readOnly) return
    event.stopPropagation()
    event.target!.dispatchEvent(new CompositionEvent('compositionend', { data: '' }))
    if (interrupted) draw(field, interrupted)
    typeText(field, event.data)
  })
}

/** Goes on with the line as if these characters were typed on a real keyboard. */
export function typeText(field: MathField, text: string): void {
  // After a waiting ^, the system makes â of an a and ² of a 2.
  const typed = text
    .replace(/[âêîôûŷẑĉĝĥĵŝŵ]/gi, (letter) => `^${letter.normalize('NFD')[0]}`)
    .replace(/[⁰¹²³⁴-⁹⁻⁽]+/g, (raised, at) => {
      // Of ⁻¹, typed sign by sign, the second goes on in the exponent. But 10^6² and 2e6² have another one.
      const isInExponent = at === 0 && lastRaised.get(field) === stateOf(field)
      return `${isInExponent ? '' : '^'}${raised.normalize('NFKC')}`
    })
  if (field.mode === 'text') field.insert(text, { mode: 'text', selectionMode: 'after', feedback: false })
  else
    asOneStep(field, () => {
      if (makeRoom(field, { text: typed })) for (const character of typed) typeCharacter(field, character)
    })
  if (/[⁰¹²³⁴-⁹⁻⁽]$/.test(text)) lastRaised.set(field, stateOf(field))
  showCaret(field)
}

/** The state in which a raised sign left each field. */
const lastRaised = new WeakMap<MathField, string>()

/** Text that was typed at one go, and its place in the field. */
interface Run {
  text: string
  /** The parts of the formula that it goes on from, for which `OPERAND` stands in the text. */
  operands: string[]
  /** How many places of the caret lie before it, and after it. */
  before: number
  after: number
  /** It stands among the items of a list, where a comma between digits separates. */
  isInList: boolean
}

/** Each field's run, with the state in which it left the field: any other edit or move ends it. */
const runs = new WeakMap<MathField, Run & { state: string }>()

const stateOf = (field: MathField) => `${field.selection.ranges} ${field.value}`

function currentRun(field: MathField): Run | undefined {
  const run = runs.get(field)
  return run?.state === stateOf(field) ? run : undefined
}

/** Of each bracket that was typed, the line up to it, by the formula around it. */
const openings = new WeakMap<MathField, Map<string, Run>>()

/** Where a bracket stands, and the formula without what it holds. */
function formulaAround(field: MathField, { from, to }: Part): string {
  // Not as it was written: the editor keeps the braces of 2^{2} until something in that part changes.
  const bracket = field.getValue(from, to, 'latex-unstyled')
  const around = field.getValue('latex-unstyled').replace(bracket, () => bracket.slice(0, '\\left('.length))
  return `${from} ${around}`
}

/** Remembers which brackets a line has open at the caret, since the caret may move before they are closed. */
function rememberOpenings(field: MathField, run: Run) {
  const ends = endingAtCaret(field)
    .map((latex, steps) => (latex.startsWith('\\left') ? field.position + steps + 1 : Infinity))
    .filter((place) => place <= field.lastOffset - run.after)
  const typed = openBrackets(run.text)
  if (ends.length !== typed.length) return
  const known = openings.get(field) ?? new Map<string, Run>()
  openings.set(field, known)
  for (const place of ends) {
    const text = run.text.slice(0, typed.pop()! + 1)
    known.set(formulaAround(field, partsBefore(field, place)[0]!), { ...run, text })
  }
}

/** The places of the brackets that a line leaves open. */
function openBrackets(line: string): number[] {
  const open: number[] = []
  for (const { 0: sign, index } of line.matchAll(/[()[\]{}|]/g)) {
    if (/[)\]}]/.test(sign) || (sign === '|' && line[open.at(-1)!] === '|')) open.pop()
    else open.push(index)
  }
  return open
}

/**
 * A line whose bracket was closed goes on as if the caret had never moved in it: in √(x²+1) and 1/(x²+1) the bracket ends the
 * root and the fraction.
 */
function resumeRun(field: MathField, closing: string) {
  const [bracket] = partsBefore(field, field.position)
  const run = bracket && openings.get(field)?.get(formulaAround(field, bracket))
  if (!run) return
  const operands = run.operands.slice(0, run.text.split(OPERAND).length - 1)
  const content = field.getValue(bracket.from + 1, bracket.to - 1)
  draw(field, { ...run, text: run.text + OPERAND + closing, operands: [...operands, content] })
}

function typeCharacter(field: MathField, character: string) {
  let run = currentRun(field)
  if (run && fillsTemplate(run.text, character)) run.text += ' '
  // A bracket has enclosed what was selected; whoever goes on with a number or a name meant to begin anew. From a part, − subtracts.
  const isWhole = !run?.before && !run?.after
  if (run?.text === `(${OPERAND}` && (character === '-' ? isWhole : /[\p{L}\d.√(|]/u.test(character)))
    run = { ...run, text: '(', operands: [] }
  const { position } = field
  followPowerOfTen(field, character)
  if (field.position !== position) run = undefined
  // What the run has not opened belongs to the formula around it.
  if (/[)\]}|,;=<>]/.test(character) && !(run && drawLine(run.text).brackets)) {
    const end = run ? field.lastOffset - run.after : field.position
    if (run) field.position = end
    if (/[,;=<>]/.test(character) && !run?.text.endsWith('-')) {
      if (leaveItem(field, character)) return
    } else if (!(character === '|' && !run) && stepOverBracket(field, character))
      return resumeRun(field, character)
    else if (/[)\]]/.test(character)) return writeAlone(field, character)
    if (field.position !== end) run = undefined
  }
  run ??= beginRun(field, character)
  // The bracket that it will divide is still to be opened.
  if (character === '/' && /^[)\]]$/.test(run.operands[0] ?? '')) return writeAlone(field, character)
  if (character === '√') run = withIndex(run)
  draw(field, character === '(' && run.text === `(${OPERAND}` ? run : { ...run, text: run.text + character })
}

/** Writes a sign that no later one draws anew. */
function writeAlone(field: MathField, sign: string) {
  field.insert(sign, { format: 'latex', selectionMode: 'after', feedback: false })
}

/** The ³ of ³√, typed before its root, is no exponent where nothing but the last answer stands before it. */
function withIndex(run: Run): Run {
  const [, before, index] = /^(.*[-+*·×/(=,; ]|\ufffc?)\^([3-9])$/.exec(run.text) ?? []
  if (index === undefined || (before === OPERAND && run.operands[0] !== ANS)) return run
  return { ...run, text: `${before === OPERAND ? '' : before}${toSuperscript(index)}` }
}

function rubOut(field: MathField, run: Run) {
  const text = run.text.slice(0, -1)
  // Deleting all that a root or a bracket holds would take it along; deleting one digit does not.
  draw(field, { ...run, text: text.trim() ? text : '0' })
  if (!text.trim()) deleteSign(field)
}

/** lim and sum show their gaps at once. The next key is for the first of them, unless it makes limite or sum(. */
function fillsTemplate(text: string, character: string): boolean {
  const word = /(?<![a-z])(?:lim|sum|prod)$/i.exec(text)?.[0]
  if (!word || '(_'.includes(character)) return false
  return !casCommandWords.some((command) => command.startsWith(word + character))
}

/** A run takes along what stands before the caret: it may be the start of a number, or become a numerator. */
function beginRun(field: MathField, character: string): Run {
  if (character === '^' && field.selectionIsCollapsed) caretIntoExponent(field)
  const [start, end] = field.selection.ranges[0]!.toSorted((a, b) => a - b) as [number, number]
  const place = { after: field.lastOffset - end, isInList: isInList(field) }
  if (start < end) {
    const operand = field.getValue(start, end)
    const isKept = '/('.includes(character) && !operand.includes('\\placeholder')
    return {
      text: !isKept ? '' : character === '(' ? `(${OPERAND}` : OPERAND,
      operands: [operand],
      before: start,
      ...place,
    }
  }
  const parts = partsBefore(field, end)
  const kinds = parts
    .map(({ latex }) => KINDS.find(([, pattern]) => pattern.test(latex))?.[0] ?? '-')
    .join('')
  // A decimal comma is part of its number, and so are the blanks between thousands.
  const number = place.isInList ? undefined : /^(?:1+,)?(?:111 )+1{1,3}(?!1)|^1+,1+/.exec(kinds)?.[0]
  const group = lastGroup(kinds)
  const taken =
    number ??
    /^1+p1+/.exec(kinds)?.[0] ??
    (group && group + /^(?:\^*f|a+|u+)?/.exec(kinds.slice(group.length))![0]) ??
    /^(?:[1a]+|\^*(?:\((?:\^*f|a+|u+)?|1+|a+|u+|v|\])|\?)/.exec(kinds)?.[0] ??
    ''
  const before = parts[taken.length - 1]?.from ?? end
  const operand = taken ? field.getValue(before, end) : ''
  const text = /^[1a, ]*$/.test(taken) ? operand.replaceAll('\\,', ' ') : taken === '?' ? '' : OPERAND
  return { text, operands: operand ? [operand] : [], before, ...place }
}

/** The keypad writes brackets one by one: the kinds from the one that ends the line to its partner, with its exponents. */
function lastGroup(kinds: string): string | undefined {
  const bars = /^\^*\|[^|]*\|/.exec(kinds)
  if (bars) return bars[0]
  const start = /^\^*/.exec(kinds)![0].length
  for (let at = start, depth = 0; kinds[at] && kinds[start] === ']'; at++) {
    if (kinds[at] === ']') depth++
    else if (kinds[at] === '[' && --depth === 0) return kinds.slice(0, at + 1)
  }
  return undefined
}

/** Parts of a formula by a sign of their kind, so that a pattern finds the last operand: it is read from right to left. */
const KINDS: [string, RegExp][] = [
  ['1', /^[\d.]$/],
  // Of an answer, which stays as it was written.
  ['p', /^\\mathrm\{\.\}$/],
  [',', /^,$/],
  [' ', /^\\,$/],
  ['a', /^[a-zA-Z]$/],
  ['u', /^\\mathrm\{\w+\}$/],
  ['^', /^(?:[\^_!]|\\%)/],
  ['(', /^\\left/],
  ['[', /^[([]$/],
  [']', /^[)\]]$/],
  ['|', /^\|$/],
  ['f', FUNCTION_NAME],
  ['v', /^\\(?:[dt]?frac|sqrt|binom|begin|pi|theta|alpha|beta|lambda|omega|infty)/],
  ['?', /^\\placeholder/],
]

/** The bracket that ends a line and is typed before something that stands there already: it will be closed behind that. */
function openBracket(field: MathField, run: Run, drawn: string): RegExpExecArray | null {
  const pair = EMPTY_PAIR.exec(drawn)
  const next = partAfter(field, field.lastOffset - run.after)?.latex ?? ''
  const isBeforeOperand = OPERAND_START.test(next) || (next === '-' && !run.operands.length)
  const bars = partsBefore(field, run.before).filter(({ latex }) => latex === '|')
  return isBeforeOperand || (pair?.[2] === '|' && bars.length % 2 === 1) ? pair : null
}

/** Before a bracket, a root is that of what stands in it. */
const ROOT = /\\sqrt\{\\placeholder\{\}\}$/
const EMPTY_PAIR = /\\sqrt\{\\left(\()\\right\)\}$|\\left(\(|\[|\\\{|\|)\\right(?:[)\]|]|\\\})$/
const OPERAND_START = /^(?:[\w([]|\\(?!(?:[,%;]|cdot|times|div|to|bmod|pm|le|ge|ne|placeholder)(?![a-z])))/

function draw(field: MathField, run: Run) {
  let { latex, depth, brackets } = drawIn(field, run.text, run)
  if (!latex) return
  if (ROOT.test(latex) && bracketAfter(field, field.lastOffset - run.after))
    [latex, depth] = [latex.replace(ROOT, '\\operatorname{sqrt}'), 0]
  const write = (part: string) => writeAlone(field, part)
  const open = openBracket(field, run, latex)
  field.selection = { ranges: [[run.before, field.lastOffset - run.after]] }
  if (open) {
    const [, root, bracket] = open
    write(latex.slice(0, open.index) + (root ? '\\operatorname{sqrt}' : ''))
    // Together with the name of a function, the editor would close it.
    write(root ?? bracket!)
    return
  }
  write(latex)
  const end = field.position
  const caret = end - depth
  field.selection = { ranges: [[isGap(field, caret) ? caret - 1 : caret, caret]] }
  const drawn = { ...run, after: field.lastOffset - end }
  runs.set(field, { ...drawn, state: stateOf(field) })
  if (brackets) rememberOpenings(field, drawn)
}
