import { wordAt } from '../../engines/text/word-at.ts'
import type { KeyEvent } from '../keys/model.ts'

export type TextField = HTMLInputElement | HTMLTextAreaElement

export function isTextField(element: unknown): element is TextField {
  if (element instanceof HTMLInputElement) return !WITHOUT_TEXT.has(element.type)
  return element instanceof HTMLTextAreaElement
}

/** Fields that tell nothing of their selection, such as those for numbers, are edited at their end. */
export function selectionOf({ selectionStart, selectionEnd, value }: TextField): [number, number] {
  return [selectionStart ?? value.length, selectionEnd ?? value.length]
}

/**
 * Shows a value that was not typed. An old one that is selected, to be typed over, leaves the new one selected: also while the
 * field is being entered, when the one before it tells what was typed there.
 */
export function showValue(input: TextField | HTMLSelectElement, value: string): void {
  if (input.value === value) return
  const isWhole = isTextField(input) && String(selectionOf(input)) === String([0, input.value.length])
  const isSelected = isWhole && (input.value !== '' || input === document.activeElement)
  input.value = value
  // `select` would enter the field.
  if (isSelected && input.selectionStart !== null) input.setSelectionRange(0, value.length)
}

/** Types a text where the caret is, over what is selected there. The field's listeners hear it as typing. */
export function insertAtCaret(input: TextField, text: string): void {
  const [start, end] = selectionOf(input)
  replace(input, start, end, text)
}

/** Applies the keys that edit text (`del`, `clear`, `left`, `right`); false for any other. */
export function editText(input: TextField, { action }: KeyEvent): boolean {
  const [start, end] = selectionOf(input)
  if (action === 'del') {
    const last = /.?$/su.exec(input.value.slice(0, start))![0].length
    if (end > 0) replace(input, start === end ? start - last : start, end, '')
  } else if (action === 'clear') replace(input, 0, input.value.length, '')
  else if (action === 'left') moveCaret(input, start - 1)
  else if (action === 'right' && isInBracket(input)) insertAtCaret(input, ')')
  else if (action === 'right') moveCaret(input, end + 1)
  else return false
  showCaret(input)
  return true
}

/** Whether a line ends in a bracket that is open, as sqrt(3: ▶ leaves it, as it leaves a root in a formula. */
function isInBracket(input: TextField): boolean {
  const { value } = input
  const count = (bracket: string) => value.split(bracket).length
  const isAtEnd = String(selectionOf(input)) === String([value.length, value.length])
  return input instanceof HTMLInputElement && isAtEnd && !value.endsWith('(') && count('(') > count(')')
}

/** Scrolls a field to its caret, and what lies around it, as a keyboard would: for a program, no browser does it. */
export function showCaret(input: TextField): void {
  const { selectionEnd, scrollWidth, scrollHeight, clientWidth, clientHeight } = input
  const isLine = input instanceof HTMLInputElement
  const isFull = isLine ? scrollWidth > clientWidth : scrollHeight > clientHeight
  if (selectionEnd === null || (isLine && !isFull)) return
  // Long texts take long to lay out, and most are written at their end.
  const isAtEnd = isFull && selectionEnd === input.value.length
  const { right, bottom } = isAtEnd
    ? { right: scrollWidth, bottom: scrollHeight }
    : sizeUntil(input, selectionEnd)
  const follow = (at: number, end: number, room: number) => Math.max(Math.min(at, end - LINE_PX), end - room)
  if (isLine) {
    input.scrollLeft = follow(input.scrollLeft, right, clientWidth)
    return
  }
  input.scrollTop = follow(input.scrollTop, bottom, clientHeight)
  let pane = input.parentElement
  while (pane && !/auto|scroll/.test(getComputedStyle(pane).overflowY)) pane = pane.parentElement
  if (!pane) return
  const above = input.getBoundingClientRect().top - pane.getBoundingClientRect().top + pane.scrollTop
  pane.scrollTop = follow(pane.scrollTop, above + bottom - input.scrollTop, pane.clientHeight)
}

/** More than the height of a line. */
const LINE_PX = 32

/** How far the text before a place reaches, measured on a copy of its field. */
function sizeUntil(input: TextField, place: number) {
  const before = input.cloneNode() as TextField
  const width = input instanceof HTMLInputElement ? 0 : input.offsetWidth
  before.value = input.value.slice(0, place)
  before.style.cssText = `position: fixed; visibility: hidden; min-inline-size: 0; min-block-size: 0; block-size: 0; inline-size: ${width}px`
  input.after(before)
  const { scrollWidth: right, scrollHeight: bottom } = before
  before.remove()
  return { right, bottom }
}

/** Selects what a double click meets: browsers take the letter after a number along, or the sign beside. */
export function selectWord(input: TextField, point: MouseEvent): void {
  const { value, selectionStart, selectionEnd } = input
  const selected = value.slice(selectionStart!, selectionEnd!)
  // Who has dragged on wants more than a word.
  if (selectionStart === null || /[^\p{L}\p{N}\s.,;_·:']./u.test(selected)) return
  const at = input instanceof HTMLInputElement ? signInLine(input, point) : signInLines(input, point)
  if (at === undefined || !value[at]?.trim()) return
  const begin = value.lastIndexOf('\n', at) + 1
  const line = value.slice(begin).split('\n', 1)[0]!
  const holds = input.closest<HTMLElement>('[data-holds]')?.dataset.holds
  // Where vectors are computed with, 2,5 without a bracket is a number.
  const holdsPoints = holds === 'points' || (holds === 'vectors' && /[([{]/.test(line))
  const { 0: { length } = ' ', index = at - begin } = wordAt(line, at - begin, holdsPoints) ?? {}
  input.setSelectionRange(begin + index, begin + index + length)
}

function signInLine(input: HTMLInputElement, { offsetX }: MouseEvent): number | undefined {
  const { value, selectionStart, clientWidth, scrollLeft } = input
  const widthTo = (place: number) => sizeUntil(input, place).right
  const { textAlign } = getComputedStyle(input)
  const free = Math.max(0, clientWidth - widthTo(value.length))
  const left =
    (textAlign === 'center' ? free / 2 : textAlign === 'end' ? free : 0) - widthTo(0) / 2 - scrollLeft
  // Behind the text it is a caret that somebody wants.
  if (selectionStart === value.length && left + widthTo(value.length) < offsetX) return undefined
  let at = Math.max(0, selectionStart! - 1)
  while (at < value.length - 1 && left + widthTo(at + 1) < offsetX) at++
  return at
}

/** An area doesn't tell where its signs are drawn; a copy of it does. None where the point lies beside the text. */
function signInLines(area: HTMLTextAreaElement, { clientX, clientY }: MouseEvent): number | undefined {
  const copy = document.createElement('div')
  const style = getComputedStyle(area)
  for (const name of style) copy.style.setProperty(name, style.getPropertyValue(name))
  Object.assign(copy.style, { position: 'fixed', visibility: 'hidden', transition: 'none' })
  copy.textContent = area.value
  area.after(copy)
  copy.scrollTop = area.scrollTop
  const [there, here] = [copy.getBoundingClientRect(), area.getBoundingClientRect()]
  const [x, y] = [clientX - here.left + there.left, clientY - here.top + there.top]
  const range = document.createRange()
  const isMet = (at: number) => {
    range.setStart(copy.firstChild!, at)
    range.setEnd(copy.firstChild!, at + 1)
    const { left, right, top, bottom, height } = range.getBoundingClientRect()
    const between = Math.max(0, Number.parseFloat(style.lineHeight) - height) / 2 || 0
    return left <= x && x < right && top - between <= y && y < bottom + between
  }
  const { selectionStart, selectionEnd } = area
  // The browser may have selected the word beside.
  const near = Array.from({ length: selectionEnd - selectionStart + 2 }, (_, k) => selectionStart - 1 + k)
  const met = near.find((at) => area.value[at] !== undefined && isMet(at))
  copy.remove()
  return met
}

/** Puts a text in the place of what a field holds. The field's listeners hear it as typing. */
export const rewrite = (input: TextField, text: string): void => replace(input, 0, input.value.length, text)

/** Tells the listeners of a field that it is being written in, that it was, that its value now holds, or that it is to be shown. */
export function fire(field: Element, type: 'beforeinput' | 'input' | 'change' | 'beforematch'): void {
  field.dispatchEvent(new Event(type, { bubbles: true }))
}

/** Tells of another choice in a list as a browser does. */
export function fireChoice(list: Element): void {
  fire(list, 'input')
  fire(list, 'change')
}

export function moveCaret(input: TextField, to: number): void {
  if (input.selectionStart === null) return
  const at = Math.min(Math.max(0, to), input.value.length)
  input.setSelectionRange(at, at)
}

const WITHOUT_TEXT = new Set(['checkbox', 'radio', 'range', 'button', 'submit', 'reset', 'file', 'color'])

function replace(input: TextField, start: number, end: number, text: string) {
  fire(input, 'beforeinput')
  input.value = input.value.slice(0, start) + text + input.value.slice(end)
  moveCaret(input, start + text.length)
  showCaret(input)
  tellOnLeaving(input)
  fire(input, 'input')
}

const untold = new WeakSet<TextField>()

/** Leaving a field tells its listeners of a change only when a person typed there; the device's keys count as typing. */
function tellOnLeaving(input: TextField) {
  if (untold.has(input)) return
  untold.add(input)
  const told = new AbortController()
  const { signal } = told
  const forget = () => {
    untold.delete(input)
    told.abort()
  }
  input.addEventListener('change', forget, { signal })
  input.addEventListener('blur', () => fire(input, 'change'), { signal })
}
