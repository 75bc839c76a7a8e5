import {
  builtinFunctionNames,
  functionAliases,
  greekNames,
  inverseTrigFunctionNames,
  trigFunctionNames,
} from '../tree/names.ts'
import { fromSuperscript } from '../tree/scripts.ts'
import { casCommandWords } from './command-bridge.ts'
import { isUserName } from './notations.ts'

export interface LineToken {
  text: string
  /** A blank stands before it. */
  apart: boolean
}

/** The numbers, words and signs of a plain line. Words typed together are taken apart: 2xsenx is 2, x, sen, x. */
export function lineTokens(line: string): LineToken[] {
  const plain = line.replace(/[⁰¹²³⁴⁵⁶⁷⁸⁹⁻]+/g, (raised) => `^(${fromSuperscript(raised)})`)
  const defined = DEFINED.exec(plain)?.slice(1)
  return [...plain.matchAll(TOKEN)].flatMap(([, blank, text = '']) => {
    const pieces = defined?.includes(text) ? [text] : piecesOf(text)
    return pieces.map((piece, k) => ({ text: piece, apart: Boolean(blank) && k === 0 }))
  })
}

/** The name of a function that needs no brackets around its argument (sen x is `sin`), else undefined. */
export function bareFunction(word: string): string | undefined {
  const name = functionAliases.get(word) ?? word
  return BARE.has(name) ? name : undefined
}

export const isGreekName = (word: string): boolean => GREEK.has(word)

// n!=120 is an equation with a factorial; a != b, as programs have it, is ≠.
const TOKEN =
  /(\s*)((?:\d+\.?\d*|\.\d+)(?:[eE]\d+|[eE][+-]\d+(?![\d.a-z]))?|[\p{Script=Latin}_][\p{Script=Latin}\d_]*|\p{Script=Greek}(?:_\w*)?|\*\*|:=|[<>=]=|(?<=\s)!=|->|\S)/gu

const DEFINED = /^\s*(?:define|definir)\s+(\w+)|^\s*(\w+)\s*(?:\([^()]*\)\s*)?:=|(?:->|→)\s*(\w+)\s*$/i

const BARE = new Set([
  ...trigFunctionNames,
  ...inverseTrigFunctionNames,
  ...'sinh cosh tanh coth sech csch asinh acosh atanh ln log'.split(' '),
])
// Typed as letters, xi is x·i.
const GREEK = new Set([...greekNames.values()].filter((name) => name !== 'xi' && name !== 'omicron'))

/** Words that are recognised inside a run of letters; the longest is tried first. */
const INNER = [
  ...[...builtinFunctionNames].filter(bareFunction),
  ...'sqrt cbrt raiz raíz exp abs mod pi theta alpha beta omega lambda'.split(' '),
]
  .sort((a, b) => b.length - a.length)
  .join('|')
/** What may stand beside them: a number, a letter, or a usual product such as kx. More is a name: coste, capital. */
const BESIDE = /^\d*(?:[a-zA-Z]?[xyz]|[awk]t|[xyz]e|rh|[a-zA-Z])?(?:d[xyt])?$/

function piecesOf(word: string): string[] {
  const isName = builtinFunctionNames.has(word) || casCommandWords.includes(word) || GREEK.has(word)
  const lowered = word.toLowerCase()
  // A phone begins a line with a capital, but Asen x is A·sen x.
  if (
    !isName &&
    !isUserName(word) &&
    (lowered === 'pi' ||
      (word.length > 1 && bareFunction(lowered) && !/^a(?:s[ei]n|cos|tan|tg)/.test(lowered)))
  )
    return [lowered]
  if (isName || isUserName(word) || NAMES.has(word) || !/^\p{L}[\p{L}\d]+$/u.test(word)) return [word]
  // In x^2dx and e^xdx the differential is no part of the exponent.
  const pieces = word.split(new RegExp(`(${INNER}|(?<=[xyt])d[xyt]$)`))
  if (pieces.length === 1 || !pieces.every((piece, k) => k % 2 || BESIDE.test(piece))) return [word]
  return pieces.flatMap((piece) => piece.match(/\d+|\D+/g) ?? [])
}

/** Names that only look like such a run. */
const NAMES = new Set('seno modo pie'.split(' '))
