export type SymbolKind = 'logic' | 'switching' | 'sets' | 'interval' | 'fol' | 'plain'

/** What a key of the keypad types into a field of this kind, after the text `before`. */
export function typedSymbol(kind: SymbolKind, before: string, pressed: string): string {
  // No field of these apps reads ±.
  const key = pressed === '+-' ? '-' : pressed
  // What stands between the braces of a set is arithmetic.
  if (kind === 'sets' && key !== ']' && before.split('{').length > before.split('}').length) return key
  if (kind === 'interval' && /[+*]/.test(key) && (endsInEndpoint(before) || endsInBars(before))) return key
  const symbols = SYMBOLS[kind] ?? {}
  return Object.hasOwn(symbols, key) ? symbols[key]! : key
}

const NOT_AND_IF = { '-': '¬', '!': '¬', '/': '→' }

/** What the keypad's keys type into a field of each kind, where it is not what they say. */
const SYMBOLS: Readonly<Record<SymbolKind, Readonly<Record<string, string>>>> = {
  logic: { ...NOT_AND_IF, '*': '∧', '+': '∨', '=': '↔', '^': '∧', pi: 'π', oo: '∞' },
  // S = A + BC: with ↔, S would be one of the variables.
  switching: NOT_AND_IF,
  sets: { '[': '{', ']': '}', '+': '∪', '*': '∩', '-': '−', '^': 'ᶜ' },
  interval: { '+': '∪', '*': '∩', oo: '∞', pi: 'π' },
  fol: {},
  plain: {},
}

/** What a field of each kind takes from a table that is pasted; see `watchPasting`. */
export const PASTED: Partial<Record<SymbolKind, string>> = { sets: 'names lists', fol: 'names' }

/** There ! is a negation, and -> an arrow. */
export const HOLDS_LOGIC: Partial<Record<SymbolKind, true>> = { logic: true, switching: true, fol: true }

/** Whether the bracket that is still open holds only numbers so far, as in "[0, 2(1"; not in "(A" or "((0, 1)". */
function endsInEndpoint(text: string): boolean {
  const open: number[] = []
  for (const { 0: bracket, index } of text.matchAll(/[()[\]{}]/g)) {
    if ('([{'.includes(bracket)) open.push(index)
    else open.pop()
  }
  return open.length > 0 && !/[A-Zℝ∅[{<>≤≥≠=]|\([^()]*[,;]/.test(text.slice(open.at(-1)! + 1))
}

/** As in |2x. */
const endsInBars = (text: string) => text.split('|').length % 2 === 0
