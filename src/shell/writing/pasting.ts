import { oversize } from '../../engines/text/line-size.ts'
import { valueShown } from '../../engines/text/shown-value.ts'
import { copiedValue, forgetCopied, isOwnCopy, noteCopied } from '../ui/clipboard.ts'
import { isTextField, selectionOf, type TextField } from '../ui/text-field.ts'
import { toast } from '../ui/toast.ts'
import { isMathField, takesValue } from './field.ts'
import { answerFor, inPlainField } from './own-text.ts'
import { isForWords } from './phone-keyboard.ts'
import { putIn } from './room.ts'

/**
 * Numbers that were copied from a table, as a line takes them: 1, 2; 3, 4, without their heading. Other lines are items too:
 * the equations of a system, names or formulas. One that was merely wrapped stays, and so do LaTeX and tables with gaps. A formula
 * from a text comes without the signs around it.
 */
export function inOneLine(pasted: string, hasNames = false): string {
  const text = pasted.replace(FORMULA_IN_TEXT, '$1')
  const lines = text.trim().split(/(?: *\r?\n)+/)
  if (lines[1] && lines.every((line) => EQUATION.test(line))) return lines.join('; ')
  const rows = lines.map((line) => line.split(lines[1] ? /[\t;]/ : '\t').map((cell) => cell.trim()))
  const heading =
    !hasNames && rows.length > 2 && rows[0]!.every((cell) => /^\p{L}/u.test(cell)) && rows.shift()
  if (!rows.flat().every((cell) => NUMBER.test(cell) || (hasNames && NAME.test(cell)))) {
    if (/\t|\\[a-z]/i.test(text)) return text
    return (text.includes('=') ? text : text.replace(BEFORE_SIGN, '; ')).replace(BETWEEN_FORMULAS, '; ')
  }
  // In R kΩ the unit counts: it stays, for the field to refuse.
  if (heading && !heading.every((cell) => HEADING.test(cell))) rows.unshift(heading)
  return rows.map((row) => row.join(', ')).join('; ')
}

/** In a text, a formula stands in $ … $ or \( … \); the $ of 12 € + 3 $ is money. */
const FORMULA_IN_TEXT = /^\s*(?:\$\$?|\\[([])\s*((?:[^$\\]|\\[^()[\]])+?)\s*(?:\$\$?|\\[)\]])\s*$/
const SIGNS = '-−+*/^=<>≤≥≠±·×÷&∧∨⊻⊕→↔∪∩∖△,;'
const BETWEEN_FORMULAS = new RegExp(`(?<=[^${SIGNS}√([{\\s])\\s*\\n\\s*(?=[^${SIGNS})\\]}\\s])`, 'g')
/** Where no equation goes on, a formula may begin with its sign, as -x + 1 does; - x + 1 and -2 belong to the line before. */
const BEFORE_SIGN = /(?<=[\p{L}\p{N})\]]) *\r?\n\s*(?=[-−](?![\d.,]+\s*$)[^\s>])/gmu
const EQUATION = /^[^=]+=[^=]+$/
/** Names no unit and no prefix for sure, unlike n, m, km or Ohmios. */
const HEADING =
  /^(?:[a-cfilqrtv-z]|(?:resistencia|condensador|capacidad|valor|n[uú]mero|dato|punto|tiempo|distancia|longitud|altura|lado|edad|nota)(?:e?s)?)$/iu
const NAME = /^\p{L}[\p{L}\d]*$/u
const NUMBER = /^[-−+]?\d(?:[\d.,/' ]*\d)? ?(?![xyz])\p{L}{0,3}$/u

/** Pastes a text as Ctrl+V does: whoever takes a table or a program apart hears of it. */
export function pasteInto(field: Element, text: string): void {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
  if (field.dispatchEvent(event)) putIn(field as TextField, { text })
}

/** What is selected on the page is text of this program, and what is selected in a field its user's. Formulas tell by themselves. */
function noteCopying(event: ClipboardEvent) {
  const { target, clipboardData, defaultPrevented } = event
  if (isMathField(target)) return
  if (isTextField(target) || (target as Element).closest?.('[contenteditable]')) return forgetCopied()
  const text = defaultPrevented ? clipboardData?.getData('text/plain') : String(getSelection())
  if (text) noteCopied(text)
}

/** A result comes as the value that it shows, and a text of this program keeps its meaning. */
function asValue(text: string, field: TextField): string {
  const isOwn = isOwnCopy(text)
  const isValue = takesValue(field)
  const copied = isForWords(field) ? undefined : copiedValue(text)
  if (copied !== undefined) return answerFor(field, copied)
  // Several lines hold definitions.
  const isAnswer = isValue || (isOwn && field instanceof HTMLInputElement)
  const value = isForWords(field) ? text : valueShown(text, { isAnswer, isValue })
  return isOwn ? inPlainField(value, field) : value
}

/**
 * Refuses what is too long or too deep for a line before any app reads it, and says so. Lists, tables and programs are
 * pasted into fields of several lines. With `data-pasted`, a field says that it also takes columns of `names`, and that each of
 * its lines holds one of several `lists`. Started once, by the shell.
 */
export function watchPasting(): void {
  const check = (event: ClipboardEvent) => {
    const text = event.clipboardData?.getData('text/plain') ?? ''
    const field = event.target
    const refusal = field instanceof HTMLInputElement && oversize(text)
    const own = isTextField(field) && !field.readOnly ? asValue(text, field) : text
    if (!refusal && own === text) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (refusal) toast(refusal, 'error')
    else pasteInto(field as TextField, own)
  }
  for (const type of ['copy', 'cut'] as const) window.addEventListener(type, noteCopying)
  document.addEventListener('paste', check, { capture: true })
  // Last of all: cells take a table as it is.
  window.addEventListener('paste', (event) => {
    const field = event.target
    const text = event.clipboardData?.getData('text/plain') ?? ''
    if (event.defaultPrevented || !isTextField(field)) return
    // A = {, and then a column
    const takes = field.dataset.pasted ?? ''
    const isInList = takes.includes('lists') && /=.*$/.test(field.value.slice(0, selectionOf(field)[0]))
    if (field instanceof HTMLTextAreaElement && (!isInList || text.includes('='))) return
    const line = inOneLine(text, takes.includes('names'))
    if (line === text) return
    event.preventDefault()
    putIn(field, { text: line })
  })
}
