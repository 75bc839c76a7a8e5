/** Reading a line by what stands outside its brackets. */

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

/** Where the bracket at `start` closes; −1 when it does not. */
export function closingBracket(text: string, start: number): number {
  for (let at = start, depth = 0; at < text.length; at++) {
    if ('([{'.includes(text[at]!)) depth++
    else if (')]}'.includes(text[at]!) && --depth === 0) return at
  }
  return -1
}

/** What one pair of brackets around the whole text holds. */
export function enclosed(text: string, bracket = '('): string | null {
  return text[0] === bracket && closingBracket(text, 0) === text.length - 1 ? text.slice(1, -1) : null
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
