import { casCommandWords } from '../../../engines/text/command-bridge.ts'
import type { MathField } from '../../../shell/formula/math-field.ts'

/**
 * Lets commands be typed on the editor's own keyboard, which turns shorter words into signs: "integrate" would stop at
 * ∫ after its third letter.
 */
export function acceptCommandWords(field: MathField): void {
  field.addEventListener(
    'mount',
    () => {
      const signs = Object.keys(field.inlineShortcuts).filter((typed) => /^[a-z]{3,}$/.test(typed))
      const isCutShort = (word: string) => !signs.includes(word) && signs.some((sign) => word.includes(sign))
      field.inlineShortcuts = {
        ...field.inlineShortcuts,
        ...Object.fromEntries(
          casCommandWords.filter(isCutShort).map((word) => [word, `\\operatorname{${word}}`]),
        ),
      }
    },
    { once: true },
  )
}
