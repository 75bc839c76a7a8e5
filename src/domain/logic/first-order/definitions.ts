/** The world in which a first-order formula is judged, and how it is typed. */

import { demandClearCommas, placesOf, settleItems } from '../../../engines/text/items.ts'
import { functionElsewhere } from '../../../engines/text/wording.ts'
import { isCalculatorCall } from '../../../engines/tree/names.ts'
import { type SetValue, setValueKey } from '../../sets/finite-set.ts'
import { readPart, TokenCursor } from '../connectives.ts'
import { type FolFormula, parseFolFormula, tokenizeFol, withPlainCommas } from './syntax.ts'

export interface FolContext {
  /** Absent when none was defined; it may be defined as empty. */
  domain?: readonly SetValue[]
  /**
   * Found by name. A name missing here makes the evaluator throw, whereas an empty list is a set
   * like any other.
   */
  sets?: ReadonlyMap<string, readonly SetValue[]>
  preds?: ReadonlyMap<string, { params: string[]; body: FolFormula }>
}

/** Reads lines like "D = {1, …, 10}" and "P(x) := x > 2". It never throws: `errors` names each line that it could not read. */
export function parseFolDefinitions(text: string): FolContext & { errors: string[] } {
  const sets = new Map<string, SetValue[]>()
  const preds = new Map<string, { params: string[]; body: FolFormula }>()
  const errors: string[] = []
  for (const [at, line] of settleItems(text).text.split('\n').entries()) {
    // A semicolon followed by a closing brace before any opening one stands inside a set and does
    // not split: "D = {1; 2}; E = {3}" is cut at its second semicolon.
    const pieces = line.split(/;(?![^{]*\})/)
    const places = placesOf(line, pieces)
    for (const [k, piece] of pieces.entries()) {
      if (!piece.trim() || piece.trim().startsWith('#')) continue
      try {
        // Each piece is read by itself, so one that throws leaves the others in force. Its place
        // goes along because a reported position counts from the start of the line, not of the
        // piece.
        readPart(places[k]!, () => define(piece))
      } catch (error) {
        errors.push(`Línea ${at + 1}: ${(error as Error).message}`)
      }
    }
  }

  function define(piece: string) {
    // `setStart` includes the opening bracket, so its length is where the elements begin. With ∅
    // `elements` stays empty, and the set is defined without members.
    const [, setStart = '', setName, elements = ''] =
      /^(\s*(\p{L}[\p{L}\d_]*)\s*:?=\s*[{[]?)(?:(?<=[{[])(.*)[}\]]|∅)\s*$/u.exec(piece) ?? []
    const [, start = '', name, params = '', body = ''] =
      /^(\s*([\p{L}_][\p{L}\d_]*)\s*\(([^)]*)\)\s*(?::=|[:=≡⇔]))(.*)$/u.exec(piece) ?? []
    // The parameters become the variables of the body, which is how xy is read as a product in
    // P(x, y) := xy = 12.
    const names = params.split(/[\s,]+/).filter(Boolean)
    if (setName)
      sets.set(
        setName,
        readPart(setStart.length, () => parseElementList(elements)),
      )
    else if (name)
      preds.set(name, { params: names, body: readPart(start.length, () => parseFolFormula(body, names)) })
    else if (/=\s*[NZQRCℕℤℚℝℂ]\s*$/.test(piece))
      throw new Error('el conjunto es infinito. Escribe un dominio finito, como D = {1, …, 20}.')
    else throw new Error('usa «D = {…}» o «P(x) := fórmula».')
  }

  // The first of these names in the order of definition wins. The set also stays in `sets`, so a
  // formula may say x ∈ D.
  const domain = [...sets].find(([name]) => ['D', 'U', 'dominio', 'Dominio'].includes(name))?.[1]
  return { domain, sets, preds, errors }
}

/** "1..10", "2, 4, …, 20" or "a, 'b', (1, 2)": the distinct values in the order written. Throws for anything else. */
export function parseElementList(typed: string): SetValue[] {
  demandClearCommas(typed)
  const text = withPlainCommas(typed.replaceAll('−', '-'))
  // "2, 4, …, 20" gives 2, 4 and 20 here, while "1..10" leaves `second` undefined. Only a text
  // that is one progression from end to end matches; other lists are read element by element.
  const [, first, second, last] =
    /^(-?\d+)\s*(?:\.\.\.?|…|(?:,\s*(-?\d+)\s*)?,\s*(?:\.\.\.?|…)\s*,)\s*(-?\d+)$/.exec(text.trim()) ?? []
  if (first)
    return progression(Number(first), Number(last), second === undefined ? undefined : Number(second))

  const tokens: TokenCursor = new TokenCursor(text, tokenizeFol(text), 50_000)
  // Brackets around one item are dropped, so (5) is 5. Within a tuple the commas are optional: (1
  // 2) is (1, 2).
  function element(): SetValue {
    if (tokens.peek().t === 'end') tokens.fail('Falta un elemento.')
    if (tokens.take('(')) {
      const items: SetValue[] = []
      while (!tokens.take(')') && tokens.peek().t !== 'end') {
        items.push(tokens.nested(element))
        tokens.take(',')
      }
      return items.length === 1 ? items[0]! : items
    }
    const sign = tokens.take('-') ? -1 : 1
    const token = sign < 0 ? tokens.take('num') : tokens.take('num', 'id', 'str')
    if (token?.t === 'id' && tokens.peek().t === '(' && isCalculatorCall(token.v!)) {
      tokens.fail(functionElsewhere(token.v!, 'conjuntos'))
    }
    if (token && token.t !== 'num') return token.v!
    // A divisor that is zero or no number fails the test below. The + 0 there turns −0 into 0.
    const divisor = token && tokens.take('/') ? Number(tokens.take('num')?.v) : 1
    return divisor && Math.abs(Number(token?.v)) <= Number.MAX_SAFE_INTEGER
      ? (sign * Number(token!.v)) / divisor + 0
      : tokens.fail(`Elemento no válido en «${typed.trim()}».`)
  }
  const values: SetValue[] = []
  while (tokens.peek().t !== 'end') {
    if (values.length && !tokens.take(',')) tokens.fail('Separa los elementos con comas.')
    values.push(element())
  }
  // Values with the same key collapse into one, at the place of the first.
  return [...new Map(values.map((value) => [setValueKey(value), value])).values()]
}

function progression(first: number, last: number, second?: number): number[] {
  // The sign is 0 when both ends are equal, and a step of 0 would make the count NaN, so 4..4
  // steps by 1.
  const step = second === undefined ? Math.sign(last - first) || 1 : second - first
  // Rounded down, so the end need not be hit: 1, 3, …, 10 has floor(9 / 2) + 1 = 5 values, the
  // last being 9. For 5, 6, …, 1 the count is −3.
  const count = Math.floor((last - first) / step) + 1
  // Negated as a whole so that a NaN count, as from 2, 2, …, 2, is refused too.
  if (!(count >= 1 && count <= 5000 && [first, last].every(Number.isSafeInteger))) {
    throw new Error(
      second === undefined ? 'El rango es demasiado grande (máx. 5000 elementos).' : 'Progresión no válida.',
    )
  }
  return Array.from({ length: count }, (_, i) => first + i * step)
}
