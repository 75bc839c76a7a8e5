/** Where the bracket at `start` closes; −1 when it does not. */
export function closingBracket(text: string, start: number): number {
  for (let at = start, depth = 0; at < text.length; at++) {
    if ('([{'.includes(text[at]!)) depth++
    else if (')]}'.includes(text[at]!) && --depth === 0) return at
  }
  return -1
}

/** The places of these signs that stand outside every bracket. */
export function placesOutside(text: string, signs: string): number[] {
  const places: number[] = []
  let depth = 0
  for (let at = 0; at < text.length; at++) {
    if ('([{'.includes(text[at]!)) depth++
    else if (')]}'.includes(text[at]!)) depth--
    else if (depth <= 0 && signs.includes(text[at]!)) places.push(at)
  }
  return places
}

/** The pieces between these places, trimmed. */
export const cutAt = (text: string, places: readonly number[]): string[] =>
  [...places, text.length].map((end, k) => text.slice(k ? places[k - 1]! + 1 : 0, end).trim())

/** The pieces of a text between separators that stand outside every bracket; empty ones are left out. */
export const splitTopLevel = (text: string, separator = ','): string[] =>
  cutAt(text, placesOutside(text, separator)).filter(Boolean)

/** Rewrites every call, whatever its name, inner ones first; one without its closing bracket stays. */
export function rewriteCalls(text: string, rewrite: (name: string, inside: string) => string): string {
  const call = /([A-Za-z]\w*)\s*\(/.exec(text)
  const open = call ? call.index + call[0].length - 1 : 0
  const close = closingBracket(text, open)
  if (!call || close < 0) return text
  const inside = rewriteCalls(text.slice(open + 1, close), rewrite)
  return text.slice(0, call.index) + rewrite(call[1]!, inside) + rewriteCalls(text.slice(close + 1), rewrite)
}

/** The content of the brace group that starts at `index`, blanks skipped, and the index after it; null without one. */
export function readBraceGroup(text: string, index: number): [string, number] | null {
  let start = index
  while (/\s/.test(text[start] ?? '')) start++
  if (text[start] !== '{') return null
  for (let i = start, depth = 0; i < text.length; i++) {
    if (text[i] === '\\') i++
    else if (text[i] === '{') depth++
    else if (text[i] === '}' && --depth === 0) return [text.slice(start + 1, i), i + 1]
  }
  return null
}

/** What one pair of brackets around the whole text holds. */
export function enclosed(text: string, bracket = '('): string | null {
  return text[0] === bracket && closingBracket(text, 0) === text.length - 1 ? text.slice(1, -1) : null
}

/** With the brackets and bars that only the end of the line has left open. A text with another fault stays as it is. */
export function withLastBrackets(text: string): string {
  const open: string[] = []
  for (const sign of text) {
    const closer = CLOSERS.get(sign)
    if (sign === open.at(-1)) open.pop()
    else if (closer) open.push(closer)
    else if (')]}'.includes(sign)) return text
  }
  return text + open.reverse().join('')
}

const CLOSERS = new Map(['()', '[]', '{}', '||'].map(([opener, closer]) => [opener!, closer!]))

/**
 * With the brackets of the calls and powers that the end of the text has left open: a key opens them, as in `ln(x`. Where one
 * that a person wrote is open as well, only he knows where it ends.
 */
export function withLastCalls(text: string): string {
  const isCall: boolean[] = []
  for (const [at, sign] of [...text].entries()) {
    if (sign === '(') isCall.push(/(?:[a-z]{2}|log10|\^)$/.test(text.slice(0, at)))
    else if (sign === ')') isCall.pop()
  }
  return isCall.every(Boolean) ? text + ')'.repeat(isCall.length) : text
}
