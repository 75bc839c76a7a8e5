/** From text to the expression library's tree, which is still unchecked. Both readers throw what is wrong. */
import type { MathNode } from 'mathjs'
import { mathNumber } from '../library.ts'
import { functionAliases, greekNames } from '../names.ts'
import { preprocess } from '../preprocess.ts'

export function parseTyped(text: string, declared: string[]): MathNode {
  const written = nameGreekLetters(text)
  // Left to the preprocessor, k1 would be k·1 and mu0 zero.
  const indexed = (written.match(WORDS) ?? []).filter(isLetter)
  const vars = [...declared, ...LETTERS, ...indexed.filter((name) => name.length > 1)]
  const names = { vars, functions: ['If', 'Heaviside', 'erfc'] }
  return mathNumber.parse(preprocess(readDecimalCommas(written), names))
}

/** The engine writes every product, so its text needs no preprocessor; its pairs become calls of `tuple`. */
export function parseAnswer(text: string): MathNode {
  return mathNumber.parse(text.replaceAll('**', '^').replace(/(?<=[(,] ?)\(/g, 'tuple('))
}

/** `2πρ` becomes `2 pi  rho `, and `μ₀` ` mu0`. */
export function nameGreekLetters(text: string): string {
  return text
    .replace(/[₀-₉]/g, (digit) => String(digit.charCodeAt(0) - 0x2080))
    .replaceAll('µ', 'μ')
    .replace(/([\u0370-\u03ff])(_\w+|\d*)/g, (found, letter: string, index: string) => {
      const name = greekNames.get(letter)
      return name === 'pi' ? ` pi ${index}` : name ? ` ${name}${index} ` : found
    })
}

/** Whether a name is one Latin or Greek letter, with or without an index. */
export function isLetter(name: string): boolean {
  const stem = name.replace(/(\d+|_[A-Za-z\d]+)$/, '')
  return /^[A-Za-z]$/.test(stem) || GREEK.includes(stem)
}

const GREEK = [...new Set(greekNames.values())].filter((name) => name !== 'pi')
/** Run together they are a product. Not so the shortest Greek names: xi is more likely x·i. */
const LETTERS = [
  ...'abcdfghjklmnopqrstuvwxyz',
  ...GREEK.filter((name) => name.length > 2 && name !== 'gamma'),
]
/** Numbers too, so that the e3 of 2e3 is no name. */
const WORDS = /[\d.]+(?:[eE][+-]?\d+)?|[A-Za-z]\w*/g

const TAKE_SEVERAL = new Set('nthRoot atan2 mod nCr nPr gcd lcm'.split(' '))
const TAKE_ANY_NUMBER = new Set('log max min hypot If'.split(' '))

/** A comma between digits is decimal, unless it stands between the arguments of a function. */
function readDecimalCommas(text: string): string {
  const callers: string[] = []
  const pieces = /([A-Za-z]\w*)?\s?\(|\)|[A-Za-z]\w*|(\d+),(?=(\d+))/g
  return text.replace(pieces, (found, name = '', whole?: string, decimals?: string) => {
    if (found === ')') callers.pop()
    else if (found.endsWith('(')) callers.push(calledIn(name))
    const caller = callers.at(-1) ?? ''
    if (!whole || TAKE_SEVERAL.has(caller)) return found
    if (!TAKE_ANY_NUMBER.has(caller)) return `${whole}.`
    throw new Error(
      `«${whole},${decimals}» puede ser un decimal o dos argumentos: escribe ${whole}.${decimals}, o deja un espacio tras la coma.`,
    )
  })
}

/** The function that a word ends in, when it takes several arguments: xlog is x·log. */
function calledIn(word: string): string {
  const endings = [...word.slice(-12)].map((_, k) => word.slice(-k - 1))
  const names = endings.map((ending) => functionAliases.get(ending) ?? ending)
  return names.find((name) => TAKE_SEVERAL.has(name) || TAKE_ANY_NUMBER.has(name)) ?? ''
}
