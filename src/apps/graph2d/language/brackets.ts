/** Reading a line by what stands outside its brackets. */
import { enclosed } from '../../../engines/text/brackets.ts'

/** The trimmed pieces between the separators that stand outside (), [] and {}. Empty pieces stay. */
export function splitGraphArgs(text: string, separators: readonly string[] = [',']): string[] {
  return splitKeeping(text, separators).filter((_, k) => k % 2 === 0)
}

/** Pieces and separators by turns. Of separators that begin alike, name the longer one first. */
export function splitKeeping(text: string, separators: readonly string[]): string[] {
  const parts: string[] = []
  let [start, depth] = [0, 0]
  for (let at = 0; at < text.length; at++) {
    if ('([{'.includes(text[at]!)) depth++
    else if (')]}'.includes(text[at]!)) depth--
    const separator = depth === 0 && at >= start && separators.find((one) => text.startsWith(one, at))
    if (!separator) continue
    parts.push(text.slice(start, at).trim(), separator)
    start = at + separator.length
  }
  return [...parts, text.slice(start).trim()]
}

/** The coordinates of `(a, b, …)`; null for any other text. */
export function readTuple(text: string): string[] | null {
  const inside = enclosed(text)
  return inside === null ? null : splitGraphArgs(inside)
}

/** A text that is one `word(…)`: the word, and the arguments that are not empty. */
export function readCall(text: string): { word: string; args: string[] } | null {
  const [, word, rest] = /^(\p{L}[\p{L} ]*?) ?(\(.*\))$/su.exec(text) ?? []
  const args = rest && readTuple(rest)
  return word && args ? { word, args: args.filter(Boolean) } : null
}
