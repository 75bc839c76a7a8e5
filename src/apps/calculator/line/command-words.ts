import { casCommandWords } from '../../../engines/text/command-bridge.ts'
import type { MathField } from '../../../shell/formula/math-field.ts'

/**
 * Lets commands be typed in a formula field that turns shorter words into signs: "integrate" would stop at ∫ after its
 * third letter, and "limite" would go on below the lim.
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

  let typed = ''
  field.addEventListener(
    'keydown',
    ({ key }) => {
      if (key === 'Shift') return
      const sign = /(?:lim|sum|prod)$/.exec(typed)?.[0]
      // Undone, the sign is its letters again.
      if (sign && casCommandWords.some((word) => `${word}(`.startsWith(sign + key))) {
        field.executeCommand('undo')
      }
      typed = key.length === 1 ? typed + key : ''
    },
    { capture: true },
  )
  field.addEventListener('focusout', () => {
    typed = ''
  })
}
