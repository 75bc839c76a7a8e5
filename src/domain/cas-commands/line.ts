import type { Token } from '../../engines/tree/token.ts'

/** What a line is made of, as the readers of typed text and of formula fields give it. */
export type Line = readonly Token[]

/** A word without accents and capitals. */
export const plainWord = (word: string) =>
  word
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()

export const wordOf = (token: Token | undefined): string =>
  token ? plainWord(token.written ?? token.text) : ''

/** Where the bracket closes that opens here; the end of a line that lacks it. */
export function closeOf(line: Line, open: number): number {
  for (let at = open, depth = 0; at < line.length; at++) {
    if (line[at]!.kind === 'open') depth++
    else if (line[at]!.kind === 'close' && --depth === 0) return at
  }
  return line.length
}

export const isName = (item: Line | undefined) => item?.length === 1 && item[0]!.kind === 'name'

/** The dx of an integral, which the dialect keeps whole. */
export const isDifferential = ({ text, isOwn }: Token) => isOwn === true && /^d[a-z]$/.test(text)
