import { fail } from './errors.ts'
import type { KnownNames } from './names.ts'
import { wordPattern } from './scanning.ts'

const SIGNS: Record<string, string> = {
  '¬': ' not ',
  '∧': ' and ',
  '∨': ' or ',
  '⊻': ' xor ',
  '⊕': ' xor ',
  '&&': ' and ',
  '<>': '≠',
}
/** They are written in any letter case. */
const WORDS = new RegExp(wordPattern('verdadero|falso|true|false|and|or|xor|not'), 'giu')

const RELATION = '[<>=≤≥≠∈∉⊂⊆⊃⊇⊈]'
/** What makes a text a condition: «3 y 5» is none. */
const CONDITION = new RegExp(`${RELATION}|\\)|${wordPattern('not|and|or|verdadero|falso')}`, 'u')
/** Two comparisons with «y» or «o» between them. */
const REST = '(?:[^,;]|(?<=\\d),(?=\\d))*'
const JOINED = new RegExp(`${RELATION}${REST}\\S\\s+([yo])\\s+[^\\s<>=≤≥≠∈∉⊂⊆⊃⊇⊈)]${REST}${RELATION}`)
const BETWEEN = /(?<=\S\s+)([yo])(?=\s+[^\s)])/g
const DENIED = new RegExp(`${wordPattern('no')}(?=\\s+[\\p{L}\\d(]|\\()`, 'gu')

/** The signs of logic, and the words y, o and no between conditions, as the words that formulas are read with. */
export function plainLogic(text: string, { vars, functions }: KnownNames): string {
  const isTaken = (word: string) => vars.includes(word) || functions.includes(word)
  const written = text
    .replace(/[¬∧∨⊻⊕]|&&|<>/g, (sign) => SIGNS[sign]!)
    .replace(WORDS, (word) => (isTaken(word) ? word : word.toLowerCase()))
  const taken = JOINED.exec(written)?.[1]
  if (taken && isTaken(taken)) {
    fail(`Aquí «${taken}» es tu variable: para unir dos condiciones escribe ${taken === 'y' ? '∧' : '∨'}.`)
  }
  const denied = isTaken('no') ? written : written.replace(DENIED, ' not ')
  if (!CONDITION.test(denied)) return denied
  return denied.replace(BETWEEN, (word) => (isTaken(word) ? word : word === 'y' ? 'and' : 'or'))
}
