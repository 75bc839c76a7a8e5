import { QUANTITIES_AMONG_LETTERS } from '../../engines/tree/names.ts'

export interface Word {
  word: string
  first: string
  index: string
  /** The NA of nNA */
  isHidden?: boolean
}

/** A line with blanks between names that are written together: GMT, and mAvA, whose letters have one index each. */
export const apart = (line: string) =>
  line
    // The budget pxx + pyy = m
    .replace(/(?<!\p{L})(?=\p{L}([xy])\1(?!\p{L}))../gu, '$& ')
    // ηWa
    .replace(/(?<!\p{L})[αβη](?=\p{Lu}[A-Za-z](?!\p{L}))/gu, '$& ')
    // A field draws Π and π for the Pi and pi beside Pf and pf.
    .replace(/[Ππ](?=.*(?<!\p{L})[Pp]f)|(?<=(?<!\p{L})[Pp]f.*)[Ππ]/gu, (sign) => (sign === 'π' ? 'pi' : 'Pi'))
    .replace(
      /(?<!\p{L})(?!para(?!\p{L}))(G(?=M\p{Lu}(?!\p{L}))|\p{L}(\p{L})(?=(?:\p{L}\2)+(?!\p{L}))(?<=\p{Lu}\p{L}?|[cfhmnprvρ]\p{L}))/gu,
      '$1 ',
    )

/** ∫, dA/dt, d²A/dt² and what a field draws for them. But do is a distance. */
const DIFFERENTIALS = /∫|(?<!\p{L})d(?:[²³⁴]|[ {]*\^[ {]*\d)?[ }]*\p{L}?[ }]*[/{]+ *d(?!o)/u

const HIDDEN = new RegExp(QUANTITIES_AMONG_LETTERS, 'gu')

/** The words of two letters or a letter and a digit. */
export const wordsOf = (line: string): Word[] =>
  [
    ...[...line.matchAll(/(?<!\p{L})(\p{L})([A-Za-z](?![\p{L}\d])|\d(?!\d))/gu)].map(
      ([word, first = '', index = '']) => ({ word, first, index }),
    ),
    ...(line.match(/\p{L}{3,}/gu) ?? [])
      .flatMap((run) => run.match(HIDDEN) ?? [])
      .map((word) => ({ word, first: word[0]!, index: word.slice(1), isHidden: true })),
  ]
    // The dx of an integral, the dA of a derivative and the phase ωt are none.
    .filter(
      ({ word, first }) =>
        !/^(?:ln|lg|tg|al|de|el|en|es|la|se|un)$/.test(word) &&
        !/[Δπ]/.test(first) &&
        !/^[αβγκλμω]t$/.test(word) &&
        (first !== 'd' || !DIFFERENTIALS.test(line)),
    )

/** The words of two letters, also the MT of GMT. */
export const wordsWritten = (line: string): string[] => wordsOf(apart(line)).map(({ word }) => word)
