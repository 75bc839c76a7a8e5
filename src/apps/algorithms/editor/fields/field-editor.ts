import { withWholeDivisors } from '../../../../domain/quantities/calculator/divisors.ts'
import type { DefinedNames } from '../../../../engines/text/defined-names.ts'
import { wholeNumeral } from '../../../../engines/tree/number-marks.ts'
import { markFault } from '../../../../kit/frames/answer.ts'
import { moveUpright } from '../../../../shell/formula/caret.ts'
import { ownNotation } from '../../../../shell/formula/insert-text.ts'
import {
  applyMathFieldBehavior,
  createMathField,
  insertTemplate,
  type MathField,
  typeText,
} from '../../../../shell/formula/math-field.ts'
import { TYPED_SHORTCUTS } from '../../../../shell/formula/shortcuts.ts'
import type { KeyAction, KeyEvent } from '../../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { moveCaret } from '../../../../shell/ui/text-field.ts'
import { noteOwnText } from '../../../../shell/writing/examples.ts'
import { selectExample, selectOldValue } from '../../../../shell/writing/field.ts'
import { putIn } from '../../../../shell/writing/room.ts'
import type { Writing } from '../../../../shell/writing/writing.ts'
import { latexToAlgorithmText } from '../../text/from-latex.ts'
import { BLOCK_WORDS } from '../block-words.ts'
import { displayLatex } from '../display.ts'
import type { MathDescriptor, TextDescriptor } from './descriptors.ts'
import { formulaValue } from './formula-value.ts'

/**
 * Where the caret is when a field opens: with `all` its old value is selected; a click gives its place in the text that was
 * shown, which moves a little when its field opens.
 */
export type Caret = 'start' | 'end' | 'all' | DOMRectReadOnly

/** The one input of the block editor, which takes the place of whichever field is being written. */
export class FieldEditor {
  readonly host = h('span.alg-input')
  /** Hears the keys of a real keyboard that lead out of the field. */
  onKey: (action: KeyAction) => void = () => {}
  private readonly input = h('input', {
    type: 'text',
    inputmode: 'text',
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
  })
  private readonly formula = createMathField()
  private field?: MathDescriptor | TextDescriptor
  private openedWith = ''
  private words = ''
  private names: DefinedNames = []

  constructor(private readonly writing: Writing) {
    // a!=b is no factorial, and the 4 s of 100 m/4 s are one time.
    ownNotation.set(this.formula, (text) => withWholeDivisors(text.replaceAll('!=', '≠'), false, this.names))
    this.input.addEventListener('input', () => this.fitInput())
    this.host.addEventListener('keydown', (event) => this.takeKey(event), { capture: true })
  }

  get mathField(): MathField | undefined {
    return this.field?.kind === 'math' ? this.formula : undefined
  }

  /** The host must stand in the page already. */
  open(field: MathDescriptor | TextDescriptor, names: string[], caret: Caret): void {
    this.field = field
    this.host.toggleAttribute('data-short', Boolean(field.short))
    if (field.kind === 'math') this.openFormula(field, names, caret)
    else {
      Object.assign(this.input, {
        value: field.get(),
        placeholder: field.ph,
        ariaLabel: field.label,
        ariaInvalid: null,
      })
      this.input.toggleAttribute('data-mono', Boolean(field.mono))
      // A sentence is written on the phone's own keyboard, names and numbers on the keypad.
      this.input.inputMode = field.mono ? '' : 'text'
      this.fitInput()
      this.host.replaceChildren(this.input)
      this.input.focus()
      // What stands in a program is no example.
      noteOwnText(this.input.value)
      if (typeof caret === 'string') selectOldValue(this.input)
      else {
        moveCaret(this.input, Math.round((caret.x / caret.width) * this.input.value.length))
        selectExample(this.input)
      }
    }
    this.openedWith = this.value()
  }

  /** What is being written belongs to this field from now on: the program was read anew. */
  goOn(field: MathDescriptor | TextDescriptor): void {
    this.field = field
    this.focus()
  }

  close(): void {
    this.field = undefined
    this.host.replaceChildren()
    this.host.remove()
  }

  focus(): void {
    this.mathField?.focus()
    // By itself a formula takes the keyboard only a moment later, and a quick accented letter would be lost.
    const sink =
      this.mathField?.shadowRoot?.querySelector<HTMLElement>('[part="keyboard-sink"]') ?? this.input
    sink.focus({ preventScroll: true })
  }

  /** Stores what was typed, if anything was. Gives the reason why it cannot, or null. */
  store(): string | null {
    const { field } = this
    const value = this.value()
    if (!field || !this.isTouched()) return null
    if (field.kind === 'text') {
      const problem = field.set(value)
      if (problem) markFault(this.input)
      return problem
    }
    try {
      const written = this.isEmpty() ? '' : latexToAlgorithmText(value, field.que).txt
      const txt = field.isWhole ? wholeNumeral(written) : written
      Object.assign(field.obj, { txt, tex: txt !== written || !txt || TYPESET_ANEW.test(txt) ? txt : value })
      return null
    } catch (error) {
      return (error as Error).message
    }
  }

  isTouched(): boolean {
    return this.value() !== this.openedWith
  }

  isEmpty(): boolean {
    return !this.value()
      .replace(/\\[,;]/g, '')
      .trim()
  }

  atEdge(direction: -1 | 1): boolean {
    const { mathField: formula, input } = this
    if (formula)
      return (
        formula.selectionIsCollapsed &&
        (direction < 0 ? formula.position === 0 : formula.position >= formula.lastOffset)
      )
    return direction < 0 ? input.selectionEnd === 0 : input.selectionStart === input.value.length
  }

  /** Up or down inside a fraction, a power or a matrix; false when there is nowhere to go. */
  moveCaret(direction: 'up' | 'down'): boolean {
    return Boolean(this.mathField && moveUpright(this.mathField, direction))
  }

  /** Null switches between formula and text. A plain field takes it as it stands. */
  insertLatex(latex: string | null): void {
    const { formula } = this
    if (!this.mathField) putIn(this.input, { text: latex ?? '"' })
    else if (latex === null) formula.executeCommand(['switchMode', formula.mode === 'text' ? 'math' : 'text'])
    else if (formula.mode !== 'text') insertTemplate(formula, latex)
    else if (IN_TEXT[latex]) {
      typeText(formula, IN_TEXT[latex])
      if (IN_TEXT[latex].length > 1) formula.executeCommand('moveToPreviousChar')
    } else {
      formula.executeCommand(['switchMode', 'math'])
      insertTemplate(formula, latex)
    }
    this.focus()
  }

  /** As if it were typed on a real keyboard. */
  type(text: string): void {
    if (!this.mathField) putIn(this.input, { text })
    else if (text === '"') this.insertLatex(null)
    else typeText(this.mathField, text)
  }

  /** Inside a text, every key writes its letter or sign. */
  applyKey(key: KeyEvent): boolean {
    const formula = this.mathField
    if (formula?.mode !== 'text' || !key.ascii || key.action) return this.writing.type(key)
    typeText(formula, key.ascii)
    this.focus()
    return true
  }

  private value(): string {
    return this.mathField ? formulaValue(this.mathField) : this.input.value
  }

  private fitInput() {
    const { value, placeholder } = this.input
    this.input.size = Math.min(30, Math.max(4, value.length + 1, placeholder.length + 1))
  }

  private openFormula({ obj, que, ph, label }: MathDescriptor, names: string[], caret: Caret) {
    const { formula } = this
    this.names = names.map((name) => ({ name, params: [] }))
    formula.placeholder = `\\text{${ph.replace(/[\\{}$&#^_%~]/g, '')}}`
    formula.ariaLabel = label
    this.host.replaceChildren(formula)
    formula.menuItems = []
    const words = [...names, ...BLOCK_WORDS.keys()]
    if (words.join(' ') !== this.words) {
      this.words = words.join(' ')
      // After the field's own setting up, which gives it all the shortcuts.
      setTimeout(() => {
        if (!formula.isConnected) this.words = ''
        else {
          formula.inlineShortcuts = TYPED_SHORTCUTS
          applyMathFieldBehavior(formula, { words })
        }
      })
    }
    // Quotes would be letters like any other here, and what is typed after the last one would end up behind it.
    const latex = displayLatex(obj, que, names).replace(/\\text\{“([^“”]+)”\}/g, '\\text{$1}')
    // Before it is written, so that a step back leads to it again.
    formula.resetUndo()
    formula.setValue(latex, { mode: 'math', silenceNotifications: true })
    this.focus()
    if (caret === 'all') selectOldValue(formula)
    else if (typeof caret === 'string') formula.position = caret === 'start' ? 0 : formula.lastOffset
    else {
      const { left, top, height } = formula
        .shadowRoot!.querySelector('[part=content]')!
        .getBoundingClientRect()
      const down = (caret.y / caret.height) * height
      formula.position = formula.getOffsetFromPoint(left + caret.x, top + down)
      selectExample(formula)
    }
    const isInText = caret === 'end' && /\\text\{(?:\\.|[^\\{}])*\}$/.test(latex)
    if (isInText !== (formula.mode === 'text')) this.insertLatex(null)
  }

  private takeKey(event: KeyboardEvent) {
    if (event.ctrlKey || event.metaKey || event.altKey || event.isComposing) return
    const { key, shiftKey } = event
    const isQuote = key === '"' && this.mathField
    const action = shiftKey ? undefined : this.actionOf(key)
    if (!isQuote && !action) return
    event.preventDefault()
    event.stopPropagation()
    if (action) this.onKey(action)
    else this.insertLatex(null)
  }

  /** From a formula, the shell itself passes on Enter, Tab, and the arrows up and down. */
  private actionOf(key: string): KeyAction | undefined {
    if (key === 'ArrowLeft') return this.atEdge(-1) ? 'left' : undefined
    if (key === 'ArrowRight') return this.atEdge(1) ? 'right' : undefined
    if (key === 'Backspace') return this.mathField && this.isEmpty() ? 'del' : undefined
    return LEAVING_KEYS[key]
  }
}

/**
 * A text is typed without quotes: typeset anew it gets them, and is no longer mistaken for a name. The words between
 * conditions become the signs that they stand for, and div is no product of three letters.
 */
const TYPESET_ANEW = /"| (?:[yo]|div) |(?:^|[ (])no[ (]/

const LEAVING_KEYS: Partial<Record<string, KeyAction>> = {
  Enter: 'enter',
  Tab: 'tab',
  ArrowUp: 'up',
  ArrowDown: 'down',
}
/** The buttons that also mean something inside a text. */
const IN_TEXT: Partial<Record<string, string>> = {
  '>': '>',
  '<': '<',
  '\\left\\lbrace#?\\right\\rbrace': '{}',
  '\\left[#?\\right]': '[]',
}
