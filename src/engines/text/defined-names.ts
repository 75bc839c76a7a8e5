import type { CasDefinition, CasSuccess } from '../engine.ts'
import { builtinFunctionNames, greekNames, nameWritten, quantityNamed } from '../tree/names.ts'
import type { Takes } from '../tree/token.ts'

/** What the user has defined: so pib is no π·b, and C_1 no count. `params` is empty for a variable. */
export type DefinedNames = readonly Pick<CasDefinition, 'name' | 'params'>[]

/** K_b and Kb are one name: who defines one replaces the other. */
export const isSameName = (one: string, other: string) => one.replace('_', '') === other.replace('_', '')

/** The same for a reader of lines: f(2,5) has one value where f takes one. */
export function ownNames(defined: DefinedNames) {
  const functions = defined.filter(({ params }) => params.length)
  return {
    names: defined.filter(({ params }) => !params.length).map(({ name }) => name),
    functions: Object.fromEntries(
      functions.map(({ name, params }): [string, Takes] => [name, [params.length]]),
    ),
  }
}

/**
 * The name that a line gives a value by :=, what it is to be, and both as a formula whose name every reader takes whole. What stands there is always a name, also
 * where its letters would be a product or a derivative elsewhere: Px := 4, \\mu s := 0.3, f^{\\prime} := 20.
 */
export function valueGiven(line: string): { name: string; body: string; latex: string } | undefined {
  const [, head = '', body = ''] = DEFINED.exec(line) ?? []
  const letters = head
    .replace(/\^\s*(?:\{\s*)?\\prime(?![A-Za-z])(?:\s*\})?|[′’´]/g, "'")
    .replace(/\\(?:operatorname|mathrm|text)(?![A-Za-z])/g, '')
    .replace(/\\([A-Za-z]+) */g, (command, name) => GREEK_SIGNS.get(name) ?? command)
    .replace(/[{}]/g, '')
  if (!/^\p{L}+_?[\p{L}\d]*'?$/u.test(letters)) return undefined
  const name = nameWritten(letters)
  return { name, body, latex: `${name.replace(/_(\w+)/, '_{$1}')}:=${body}` }
}
const DEFINED = /^\s*([^:=()[\]]+?)\s*(?::=|\\[Cc]olon(?:eqq?|equals)(?![A-Za-z]))(.*)$/su
const GREEK_SIGNS = new Map([...greekNames].reverse().map(([letter, name]) => [name, letter]))

/**
 * The function that a line gives a formula of its letters, typed or drawn: θ(t) = t², V(r, h) = πr²h, CMe(q) := (q² + 100)/q. With
 * other letters, as in I(R) = V, the head is a product or a question.
 */
export function functionGiven(line: string): DefinedNames[number] | undefined {
  const [, head = '', inside = '', body = ''] = GIVEN.exec(line) ?? []
  const word = letterNamed(head)
  const name = GREEK.has(word) || /^\p{L}(?:_?\d+|_\w+)?$/u.test(word) ? word : quantityNamed(word)
  const params = inside.split(/[,;]/).map(letterNamed)
  const letters = new Set(
    (body.replace(INDEXED, ' ').match(/\\?\p{L}+/gu) ?? []).flatMap((word) => [
      letterNamed(word),
      ...(word[0] === '\\' ? [] : word),
    ]),
  )
  const isGiven =
    !!name &&
    !builtinFunctionNames.has(name) &&
    name !== 'pi' &&
    params.every((param) => /^\p{L}\d?$/u.test(param) || GREEK.has(param)) &&
    params.some((param) => letters.has(param)) &&
    ![...params, ...letters].includes(name)
  return isGiven ? { name, params } : undefined
}

/** The R₀ of R(T) = R₀(1 + αT) is no R. */
const INDEXED = /(?:\\[A-Za-z]+|\p{L})(?:_(?:\{[^{}]*\}|\w+)|[₀-₉]+)/gu
const GIVEN = /^([^=()]+?)(?:\\left)?\(([^=()]+?)(?:\\right)?\)\s*:?=([^=<>]+)$/u
const GREEK = new Set(greekNames.values())

/** The name of a letter that is typed, θ, or drawn, \theta. */
const letterNamed = (written: string) => {
  const word = written.replace(/\\(?:operatorname|mathrm)(?![A-Za-z])|[{}\\\s]/g, '')
  return greekNames.get(word) ?? word
}

/**
 * An answer that is kept, as `ans` or under a name: the n that it brought, of + 2πn, is none that has or will get a value. A
 * transform is about its s.
 */
export const withOwnLetters = (text: string, { letters = '' }: Pick<CasSuccess, 'letters'>): string =>
  text.replace(/(?<!\w)[A-Za-z](?![\w(])/g, (name) =>
    letters.split(', ').includes(name) && !/[sxyzt]/.test(name) ? `${name}_1` : name,
  )
