import '../../styles/typeset.css'
import '../../styles/formula.css'
import { type Keybinding, MathfieldElement } from 'mathlive'
import { oversize } from '../../engines/text/line-size.ts'
import { withPlainPoints } from '../../engines/text/own-numbers.ts'
import { decimalCommas } from '../../engines/text/shown-formula.ts'
import { translate } from '../texts.ts'
import { noteCopied } from '../ui/clipboard.ts'
import { toast } from '../ui/toast.ts'
import { virtualKeyboardPolicy } from '../writing/phone-keyboard.ts'
import { type MathField, namesFor } from './caret.ts'
import { pasteText } from './insert-text.ts'
import { followPointer } from './pointing.ts'
import { beginNextLine } from './sent-lines.ts'
import { MATH_FIELD_TEXTS, TYPED_SHORTCUTS } from './shortcuts.ts'
import { speakSpanish } from './speech.ts'
import { followTypedLine } from './typed-line.ts'
import { dockVirtualKeyboard } from './virtual-keyboard.ts'

export type { MathField } from './caret.ts'
export { applyKeyToMathField, insertTemplate } from './editing.ts'
export { insertText } from './insert-text.ts'
export { typeText } from './typed-line.ts'

export interface MathFieldOptions {
  /** LaTeX that an empty field shows. */
  placeholder?: string
  id?: string
}

/**
 * A new formula field, to be put into the page by the caller, who also names it (`aria-label`, or a label around it).
 * Importing this file loads the formula editor: apps do, the shell must not before the home screen stands.
 */
export function createMathField({ placeholder = '', id }: MathFieldOptions = {}): MathField {
  dockVirtualKeyboard()
  const field = new MathfieldElement()
  if (id) field.id = id
  field.placeholder = placeholder
  field.smartFence = true
  // The editor's own rule leaves an exponent after one digit, so that 2^10 would be 2¹·0.
  field.smartSuperscript = false
  field.popoverPolicy = 'off'
  field.mathVirtualKeyboardPolicy = virtualKeyboardPolicy()
  field.addEventListener('mount', () => setUp(field), { once: true })
  followTypedLine(field)
  followPointer(field)
  pasteAsFormula(field)
  keepClipboard(field)
  speakSpanish(field)
  forgetTypingWhenReplaced(field)
  insertUnstyled(field)
  field.addEventListener('input', () => tightenDecimals(field))
  return field
}

/**
 * Prepares a field in which command words are typed on the editor's own keyboard: none of `words` is turned into
 * symbols half-way, and the space bar leaves a gap.
 */
export function applyMathFieldBehavior(
  field: MathField,
  { words = [] }: { words?: readonly string[] } = {},
): void {
  const attach = () => {
    field.mathModeSpace = '\\,'
    if (!words.length) return
    const text = words.join(' ').toLowerCase()
    field.inlineShortcuts = Object.fromEntries(
      Object.entries(field.inlineShortcuts).filter(
        ([typed]) => !/^[a-z]{2,}$/i.test(typed) || !text.includes(typed.toLowerCase()),
      ),
    )
  }
  if (field.shadowRoot?.querySelector('[part="keyboard-sink"]')) attach()
  else field.addEventListener('mount', attach, { once: true })
}

MathfieldElement.fontsDirectory = null
// Carets and selections are measured, so the typefaces should be there before the first formula is.
for (const family of ['Main', 'Math', 'Size1', 'Size2', 'Size3']) document.fonts.load(`1em KaTeX_${family}`)

// A formula is never a link, wherever it came from.
MathfieldElement.openUrl = () => {}
MathfieldElement.soundsDirectory = null
MathfieldElement.keypressVibration = false
MathfieldElement.locale = 'es'
MathfieldElement.strings = { es: MATH_FIELD_TEXTS }

function setUp(field: MathField) {
  field.inlineShortcuts = TYPED_SHORTCUTS
  field.onExport = (_, latex) => {
    const plain = withPlainPoints(latex)
    noteCopied(plain, latex)
    return plain
  }
  field.keybindings = field.keybindings.filter(({ command }) => !leavesMathematics(command))
  field.menuItems = menuOf(field)
  const named =
    field.matches('[aria-label], [aria-labelledby], label *') ||
    (field.id && document.querySelector(`label[for="${CSS.escape(field.id)}"]`))
  if (!named) field.ariaLabel = 'Fórmula'
}

/** What the editor offers for matrices, and the four things that everybody looks for in such a menu. */
function menuOf(field: MathField): MathField['menuItems'] {
  const paste = async () => {
    const text = await navigator.clipboard?.readText?.().catch(() => null)
    if (text == null) toast(translate('shell.pasteHint'))
    else pasteText(field, text)
  }
  return [
    ...field.menuItems.filter((item) => 'id' in item && /^(add|delete)-(row|column)/.test(item.id ?? '')),
    { label: 'Cortar', onMenuSelect: () => field.executeCommand('cutToClipboard') },
    { label: 'Copiar', onMenuSelect: () => field.executeCommand('copyToClipboard') },
    { label: 'Pegar', onMenuSelect: paste },
    { label: 'Seleccionar todo', onMenuSelect: () => field.select() },
  ]
}

/** A backslash or a quotation mark would switch to typing LaTeX commands or text, where every later key goes astray. */
const leavesMathematics = (command: Keybinding['command']) =>
  /switchMode|speak|toggle/.test(Array.isArray(command) ? String(command[0]) : command)

/** Text from elsewhere is read as this calculator writes it; what was copied from a formula is LaTeX. */
function pasteAsFormula(field: MathField) {
  field.addEventListener(
    'paste',
    (event) => {
      const { clipboardData } = event
      if (!clipboardData) return
      event.preventDefault()
      event.stopPropagation()
      const isLatex = clipboardData.types.some((type) => type.includes('mathlive'))
      pasteText(field, clipboardData.getData('text/plain'), isLatex)
    },
    { capture: true },
  )
}

/** The editor copies the whole formula when nothing is selected: an empty one would empty the clipboard. */
function keepClipboard(field: MathField) {
  const check = (event: Event) => field.value || event.stopPropagation()
  for (const name of ['copy', 'cut']) field.addEventListener(name, check, { capture: true })
}

/**
 * The editor remembers what was typed, to turn the letters of "sin" into a function. When the content is replaced
 * between two keys, it would bring the old formula back; moving the caret makes it forget.
 */
function forgetTypingWhenReplaced(field: MathField) {
  const setValue = field.setValue
  field.setValue = (latex = '', options) => {
    const refusal = oversize(latex)
    if (refusal) return toast(refusal, 'error')
    if (field.isConnected) field.executeCommand('moveToMathfieldEnd')
    setValue.call(field, latex, options)
    if (!latex && field.isConnected && field.dataset.draft !== undefined) beginNextLine(field)
    // Behind words in quotation marks it writes text, also once they are gone.
    if (!latex && field.mode === 'text') field.mode = 'math'
    tightenDecimals(field)
  }
}

/**
 * The editor leaves a blank after every comma. Written as {,} a decimal comma would have none, but three places for the caret:
 * so the editor is told here that it is an ordinary sign.
 */
function tightenDecimals(field: MathField) {
  const { model } = (field as unknown as { _mathfield?: { model: EditorModel } })._mathfield ?? {}
  if (!model || !field.value.includes(',')) return
  const commas = Array.from({ length: field.lastOffset + 1 }, (_, at) => model.at(at)).filter(
    ({ type, value }) => value === ',' && /^m(?:punct|ord)$/.test(type),
  )
  const areDecimal = decimalCommas(field.value, namesFor(field))
  for (const [at, comma] of commas.entries()) comma.type = areDecimal[at] ? 'mord' : 'mpunct'
}

/** What of the editor's own model is used. */
interface EditorModel {
  at(offset: number): { type: string; value?: string }
}

/**
 * The editor gives what is inserted the style of the caret, and visits every part again for each bracket around it:
 * the time doubles with each level. Formulas here have no styles.
 */
function insertUnstyled(field: MathField) {
  const insert = field.insert
  field.insert = (latex, options) => {
    const isInserted = insert.call(field, latex, { style: undefined, ...options })
    tightenDecimals(field)
    return isInserted
  }
}
