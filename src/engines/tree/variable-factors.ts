import { hasLetter, termsOf } from '../text/terms.ts'
import { quantityNamed } from './names.ts'

/**
 * The products in a function of these variables that would be names elsewhere: of x, vx and v0x are v·x and v0·x. But nobody writes a factor
 * twice: in vx x − 5x², (vy/vx)·x and x = vx t they are the components of a velocity.
 */
export function variableFactors(
  line: string,
  variables: readonly string[],
): Map<string, { factors: string[] }> {
  const words = [...line.matchAll(/(?<![\p{L}_])(\p{L}0?)([A-Za-z]+)(?![\p{L}\d_'])/gu)]
    .map(([word, first = '', index = '']) => ({ word, first, index: [...index] }))
    .filter(({ word, index }) => index.every((letter) => variables.includes(letter)) && isName(word))
  if (!words.length) return new Map()
  const terms = termsOf(line)
  const names = words.filter(({ word, index }) =>
    index.some(
      (variable) =>
        new RegExp(`^ *${variable} *=|= *${variable} *$`).test(line) ||
        terms.some((term) => hasLetter(term, word) && hasLetter(term.replaceAll(word, ' '), variable)),
    ),
  )
  return new Map(
    words
      .filter(({ first }) => !names.some((name) => name.first === first))
      .map(({ word, first, index }) => [word, { factors: [first, ...index] }]),
  )
}

const isName = (word: string) => /^v0[xyz]$/.test(word) || !!quantityNamed(word)
