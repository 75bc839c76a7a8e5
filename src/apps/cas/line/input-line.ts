import type { CasDefinition } from '../../../engines/engine.ts'
import { cleanMathFieldAscii } from '../../../engines/text/command-bridge.ts'
import { setUserFunctionNames } from '../../../engines/text/notations.ts'
import { applyKeyToTextInput, insertAtCaret } from '../../../kit/keys.ts'
import { moveUpright } from '../../../shell/formula/caret.ts'
import {
  applyKeyToMathField,
  applyMathFieldBehavior,
  createMathField,
  insertTemplate,
  insertText,
  type MathField,
  typeText,
} from '../../../shell/formula/math-field.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconElement, iconEnter, iconGrid } from '../../../shell/ui/icons.ts'
import { casTextToLatex } from './answer-latex.ts'
import { casInputWords, isRefusal, latexToCasText } from './read-latex.ts'
import { takenByOwn } from './request.ts'

export interface InputLineOptions {
  textMode?: boolean
  onSubmit(): void
  /** Enter and the arrows up and down, which a line of plain text does not use itself. */
  onKey(key: KeyEvent): void
  onModeChange(textMode: boolean): void
  onWriting(): void
  /** The user's own variables and functions. */
  definitions(): CasDefinition[]
  onMatrix(): void
}

export interface ReadLine {
  /** Text for the algebra engine. */
  text: string
  /** The formula as it was written; absent in text mode. */
  srcLatex?: string
  /** Why the line cannot be computed, in a sentence for the user. */
  error?: string
}

interface LineContent {
  latex?: string | null
  text?: string
}

export type InputLine = ReturnType<typeof CasInputLine>

/** The line that is being written, as a formula or as plain text. */
export function CasInputLine({ textMode = false, definitions, ...on }: InputLineOptions) {
  const names = () => definitions().map(({ name }) => name)
  const mf = createMathField({ placeholder: '\\text{Escribe y pulsa Enter}' })
  mf.setAttribute('aria-label', 'Línea de entrada (editor matemático)')
  applyMathFieldBehavior(mf, { words: casInputWords })
  writeCommandsUpright(mf)
  // A name of the user's is one word while it is typed: pib is no π·b.
  mf.addEventListener('keydown', () => setUserFunctionNames(names()), { capture: true })
  const textField = h('input.field.mono', {
    type: 'text',
    'aria-label': 'Línea de entrada (texto lineal)',
    placeholder: 'diff(sin(x)^2, x)   ·   Define f(x)=x^2',
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
    dataset: { osk: 'off' },
  })
  textField.addEventListener('keydown', (event) => {
    const action = ({ Enter: 'enter', ArrowUp: 'up', ArrowDown: 'down' } as const)[event.key]
    if (!action || event.isComposing) return
    event.preventDefault()
    on.onKey({ id: action, action, shift: false, alpha: false })
  })
  for (const field of [mf, textField]) {
    field.dataset.draft = ''
    // The formula editor tells of a change only when the next key may have come.
    for (const type of ['beforeinput', 'input']) field.addEventListener(type, noteWriting)
  }

  const modeButton = h('button.btn.ghost.nb-mode', { type: 'button', onclick: switchMode })
  const matrixButton = iconButton(iconGrid, 'Construir una matriz de cualquier tamaño')
  matrixButton.addEventListener('click', on.onMatrix)
  const runButton = h(
    'button.btn.primary.nb-run',
    { type: 'button', title: 'Calcular (Enter)', 'aria-label': 'Calcular (Enter)', onclick: on.onSubmit },
    iconElement(iconEnter, { size: 20 }),
  )
  const slot = h('.nb-slot')
  const problem = h('p.error.nb-problem', { role: 'alert', hidden: true })
  const el = h('.nb-input', {}, modeButton, matrixButton, slot, runButton)
  showMode()

  function showMode() {
    const title = textMode ? 'Cambiar a editor matemático 2D' : 'Cambiar a texto lineal'
    modeButton.title = title
    modeButton.ariaLabel = title
    modeButton.textContent = textMode ? '√x' : 'abc'
    slot.replaceChildren(textMode ? textField : mf)
  }

  function noteWriting() {
    showProblem('')
    on.onWriting()
  }

  function showProblem(text: string) {
    problem.hidden = !text
    problem.textContent = text
  }

  function setMode(next: boolean) {
    if (textMode === next) return
    textMode = next
    showMode()
    on.onModeChange(textMode)
  }

  function switchMode() {
    const { text } = read()
    setMode(!textMode)
    if (textMode) textField.value = text
    else {
      mf.value = ''
      const latex = casTextToLatex(text, names())
      if (latex !== null) mf.value = latex
      else if (text) insertText(mf, text)
    }
    focus()
  }

  function read(): ReadLine {
    // n!=120 speaks of n!; ≠ has its own key.
    if (textMode) return { text: textField.value.trim().replace(/(?<=[\w)])!=/g, '! =') }
    const latex = mf.getValue('latex-expanded').trim()
    if (!latex) return { text: '' }
    setUserFunctionNames(names())
    try {
      return { text: latexToCasText(latex, names(), { takes: takenByOwn(definitions()) }), srcLatex: latex }
    } catch (error) {
      if (!isRefusal(error)) throw error
      return { text: cleanMathFieldAscii(mf.getValue('ascii-math')), srcLatex: latex, error: error.message }
    }
  }

  function focus() {
    if (textMode) textField.focus()
    else mf.focus()
  }

  return {
    el,
    mf,
    /** Stands above the line. */
    problem,
    showProblem,
    read,
    focus,
    get textMode() {
      return textMode
    },
    clear() {
      if (textMode) textField.value = ''
      else mf.value = ''
    },
    /** Writes at the caret. */
    insert({ latex, text = '' }: LineContent) {
      if (textMode) insertAtCaret(textField, text)
      else if (latex) insertTemplate(mf, latex)
      else insertText(mf, text)
      focus()
    },
    /** Replaces the line. What has no formula is shown as text. */
    set({ latex, text = '' }: LineContent) {
      if (!textMode && !latex) setMode(true)
      if (textMode) textField.value = text
      else mf.value = latex!
      focus()
    },
    /** Applies a key of the device; false when it means nothing here. */
    key(key: KeyEvent): boolean {
      if (textMode) {
        if (!applyKeyToTextInput(textField, key)) return false
        textField.focus()
        return true
      }
      if (key.ascii && !key.latex && !key.action) {
        typeText(mf, key.ascii)
        return true
      }
      return applyKeyToMathField(mf, key)
    },
    /** Goes on with what is typed on a real keyboard while the focus is elsewhere. */
    type(character: string) {
      focus()
      if (textMode) insertAtCaret(textField, character)
      else typeText(mf, character)
    },
    /** Moves the caret within a formula, out of an exponent or into a fraction; false where there is no way. */
    moveCaret(direction: 'up' | 'down'): boolean {
      return !textMode && moveUpright(mf, direction)
    },
    /** Goes on to the next empty place of a matrix or a template; false when there is none. */
    nextGap(): boolean {
      if (textMode || !mf.value.includes('\\placeholder')) return false
      mf.executeCommand('moveToNextPlaceholder')
      return true
    },
  }
}

/** A command is a word, and looks like one: diff(x², x) with its name upright. */
function writeCommandsUpright(field: MathField) {
  const commands = casInputWords.filter((word) => word.length > 2)
  field.addEventListener(
    'mount',
    () => {
      field.inlineShortcuts = {
        ...field.inlineShortcuts,
        ...Object.fromEntries(commands.map((word) => [word, `\\operatorname{${word}}`])),
        exp: '\\exp',
      }
    },
    { once: true },
  )
}
