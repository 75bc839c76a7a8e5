import { greekNames } from '../../../engines/tree/names.ts'
import { casInputWords, casKnownWords } from './read-latex.ts'

/** The letters of a text that stand for no value, each once: of a·x² + 3 they are a and x. `defined` have theirs. */
export function lettersIn(text: string, defined: readonly string[] = []): string[] {
  const words = [...text.matchAll(/(?<![A-Za-z_]\w*)([A-Za-z]\w*)(\s*\()?/g)].flatMap(
    ([, word = '', call]) => {
      if (GREEK.has(word) || word.length < 2 || /\d/.test(word)) return word
      // xy is x·y.
      return call || WORDS.has(word) || defined.includes(word) ? [] : [...word]
    },
  )
  return [...new Set(words)].filter((letter) => !defined.includes(letter) && !/^[ei]$/.test(letter))
}

const GREEK = new Set(greekNames.values())
GREEK.delete('pi')
const WORDS = new Set([...casKnownWords, ...casInputWords])
