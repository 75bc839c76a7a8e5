import { hasLetter, termsOf } from '../text/terms.ts'
import { quantityNamed } from './names.ts'
import type { Shown } from './words.ts'

/**
 * What words are in a function of these variables that would be names elsewhere: of x, vx and v0x are v·x and v0·x. But nobody writes a
 * factor twice: in vx x − 5x², (vy/vx)·x and x = vx t they are the components of a velocity, and in pxx + pyy = m there are two prices.
 */
export function variableFactors(line: string, variables: readonly string[]): Map<string, Shown> {
  const twice = [...line.matchAll(TWICE)].filter(
    ([, first = '', index = '']) => variables.includes(index) && !variables.includes(first),
  )
  const shown = new Map<string, Shown>()
  const words = [...line.matchAll(/(?<![\p{L}_])(\p{L}0?)([A-Za-z]+)(?![\p{L}\d_'])/gu)]
    .map(([word, first = '', index = '']) => ({ word, first, index: [...index] }))
    .filter(({ index }) => index.every((letter) => variables.includes(letter)))
  for (const [word, first, index = ''] of twice) {
    shown.set(word, { factors: [first + index, index] })
    for (const name of [
      first + index,
      ...words.flatMap((other) => (other.first === first ? other.word : [])),
    ])
      if (name.length === 2) shown.set(name, { text: quantityNamed(name) ?? `${first}_${name[1]}` })
  }
  const quantities = words.filter(({ word }) => isName(word) && !shown.has(word))
  if (!quantities.length) return shown
  const terms = termsOf(line)
  const names = quantities.filter(({ word, index }) =>
    index.some(
      (variable) =>
        new RegExp(`^ *${variable} *=|= *${variable} *$`).test(line) ||
        terms.some((term) => hasLetter(term, word) && hasLetter(term.replaceAll(word, ' '), variable)),
    ),
  )
  for (const { word, first, index } of quantities)
    if (!names.some((name) => name.first === first)) shown.set(word, { factors: [first, ...index] })
  return shown
}

const isName = (word: string) => /^v0[xyz]$/.test(word) || !!quantityNamed(word)
/** pxx, px x and px·x */
const TWICE = /(?<![\p{L}_])([A-Za-z])([a-z]) *[·*]? *\2(?![\p{L}\d_'])/gu
