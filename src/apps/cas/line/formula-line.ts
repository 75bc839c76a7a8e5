import { casInputWords, isRefusal, latexToCasText } from '../../../domain/cas-line/read-latex.ts'
import type { CasDefinition } from '../../../engines/engine.ts'
import { definedNames, moveUpright, partsBefore } from '../../../shell/formula/caret.ts'
import {
  applyKeyToMathField,
  applyMathFieldBehavior,
  createMathField,
  insertTemplate,
  insertText,
  typeText,
} from '../../../shell/formula/math-field.ts'
import type { Writing } from './writing.ts'

/** The line as a formula. `definitions` are the user's own variables and functions. */
export function createFormulaLine(onWriting: () => void, definitions: () => CasDefinition[]): Writing {
  const el = createMathField({ placeholder: '\\text{Escribe y pulsa Enter}' })
  el.setAttribute('aria-label', 'Línea de entrada (editor matemático)')
  el.dataset.draft = ''
  applyMathFieldBehavior(el, { words: casInputWords })
  // A command is a word, and looks like one: diff(x², x) with its name upright.
  const commands = casInputWords.filter((word) => word.length > 2)
  const upright = Object.fromEntries(commands.map((word) => [word, `\\operatorname{${word}}`]))
  const writeUpright = () => {
    el.inlineShortcuts = { ...el.inlineShortcuts, ...upright, exp: '\\exp' }
  }
  el.addEventListener('mount', writeUpright, { once: true })
  definedNames.set(el, definitions)
  // The editor tells that something was written only when the next key may have come, Enter too.
  el.addEventListener('beforeinput', onWriting)

  return {
    el,
    read(part) {
      const latex = (part || el.getValue('latex-expanded')).trim()
      if (!latex) return { text: '' }
      try {
        const text = latexToCasText(latex, definitions())
        return { text, srcLatex: latex }
      } catch (error) {
        if (!isRefusal(error)) throw error
        const text = el.getValue('ascii-math')
        return { text, srcLatex: latex, error: error.message }
      }
    },
    set({ latex, text }) {
      el.value = latex ?? ''
      if (!latex && text) insertText(el, text)
    },
    places() {
      const parts = partsBefore(el, el.lastOffset)
      const [last] = parts
      if (last?.latex.startsWith('\\left')) return [last.from + 1, last.to - 1]
      return [parts.find(({ latex }) => latex === '=')?.to ?? 0, el.lastOffset]
    },
    insert: ({ latex, text = '' }) =>
      latex ? insertTemplate(el, latex, 'value') : insertText(el, text, { kind: 'value' }),
    key(key) {
      if (!key.ascii || key.latex || key.action) return applyKeyToMathField(el, key)
      typeText(el, key.ascii)
      return true
    },
    moveCaret: (direction) => moveUpright(el, direction),
  }
}
