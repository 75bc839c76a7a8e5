import type { BlockKind } from '../program/blocks.ts'

/** In the picker's order: the letter that inserts each kind with alpha, and the words that a line turns into it with. */
export const BLOCK_SHORTCUTS: [kind: BlockKind, letter: string, ...words: string[]][] = [
  ['linea', 'l'],
  ['si', 's', 'si', 'if'],
  ['para', 'p', 'para', 'for'],
  ['mientras', 'm', 'mientras', 'while'],
  ['mostrar', 'o', 'mostrar', 'escribir'],
  ['devolver', 'd', 'devolver', 'return'],
  ['paracada', 'e', 'paracada', 'cada'],
  ['veces', 'v', 'veces'],
  ['repetir', 'h', 'repetir', 'hasta'],
  ['segun', 'g', 'segun', 'según'],
  ['romper', 'r', 'romper', 'salir'],
  ['continuar', 'c', 'continuar'],
  ['funcion', 'f', 'funcion', 'función'],
  ['nota', 'n', 'nota'],
]

export const BLOCK_WORDS = new Map(
  BLOCK_SHORTCUTS.flatMap(([kind, , ...words]) => words.map((word) => [word, kind] as const)),
)

export const kindOfLetter = (letter: string): BlockKind | undefined =>
  BLOCK_SHORTCUTS.find((shortcut) => shortcut[1] === letter.toLowerCase())?.[0]

/** The kind that a line names when it holds one word and nothing else: `s + i` is a sum. */
export function kindOfWord(latex: string): BlockKind | undefined {
  const word = latex
    .replace(/\\(?:neg|lnot)/g, 'not')
    .replace(/\\(?:mathrm|mathit|text|operatorname|[,;])|[{}\s]/g, '')
  return BLOCK_WORDS.get(word.toLowerCase())
}
