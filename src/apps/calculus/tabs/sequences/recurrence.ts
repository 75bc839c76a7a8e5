import type { Formula } from '../../../../engines/numeric/formula.ts'
import { plainLine } from '../../../../engines/tree/plain-line.ts'
import { asNumber, compileCalcFunction, readCalcNumber } from '../../tools/reading.ts'

/** As many terms as are ever computed. */
export const MOST_STEPS = 500

export interface Recurrence {
  /** Of n, a(n − 1), a(n − 2) and a(n − 3). */
  next: Formula['fn']
  /** The given terms by their index. */
  given: Map<number, number>
  /** The same for the algebra engine. */
  request: { expr: string; ics: string }
}

/** `a(n) = a(n-1) + a(n-2)` and `a(1)=1, a(2)=1`, with any letter for a. Throws the sentence to show. */
export function readRecurrence(text: string, ics: string): Recurrence {
  const letter = /^\s*(?!n)(\p{L})(?:_|\s*\(\s*n)/u.exec(plainLine(text))?.[1]
  const rule = termsAsCalls(text, letter)
  const [head = '', ahead = 0] = /^\s*a\s*\(\s*n\s*(?:\+\s*([123])\s*)?\)\s*=/.exec(rule) ?? []
  // a(n+1) = 3a(n) is a(n) = 3a(n-1).
  const right = rule
    .slice(head.length)
    .replace(/a\s*\(\s*n\s*(?:([-−+])\s*(\d)\s*)?\)/g, (term, sign, places = 0) => {
      const back = Number(ahead) - (sign === '+' ? 1 : -1) * Number(places)
      return back > 0 && back < 4 ? ` p${back} ` : term
    })
    .replace(/(?<!\p{L})n(?!\p{L})/gu, ahead ? `(n-${ahead})` : 'n')
  if (/a\s*\(|=/.test(right))
    throw new Error('Despeja el término, como en a(n) = 2a(n-1) + 1. Usa solo a(n-1), a(n-2) o a(n-3).')
  const { fn, casText } = compileCalcFunction(right, ['n', 'p1', 'p2', 'p3'])
  const terms = splitTerms(termsAsCalls(ics, letter)).flatMap((piece) => {
    const [, index, value] = /^\s*a\s*\(\s*(\d+)\s*\)\s*=(.+)$/.exec(piece) ?? []
    return value ? [{ index: Number(index), value, name: `a(${index})` }] : []
  })
  if (terms.length === 0) throw new Error('Indica las condiciones iniciales, p. ej. a(1)=1, a(2)=1.')
  if (terms.some(({ index }) => index > MOST_STEPS))
    throw new Error(`Los índices llegan hasta ${MOST_STEPS}.`)
  return {
    next: fn,
    given: new Map(terms.map(({ index, value, name }) => [index, readCalcNumber(value, name)])),
    request: {
      expr: `a(n) = ${casText.replace(/\bp([123])\b/g, 'a(n-$1)')}`,
      ics: terms.map(({ value, name }) => `${name}=${asNumber(value, name)}`).join(', '),
    },
  }
}

/** The given terms. A comma parts two only before the next a(…): 0,5 is a number. */
export const splitTerms = (text: string) => text.split(/[,;]\s*(?=[a-z]|$)/i)

/** aₙ₊₁, a_{n+1} and a_(n+1) are a(n+1), and so is C(n+1) in a sequence C. */
export const termsAsCalls = (text: string, letter = 'a') =>
  plainLine(text).replace(
    new RegExp(`(?<!\\p{L})${letter}(?:_(?:[({]([^(){}]+)[)}]|(n|\\d+))|(?=\\s*\\())`, 'gu'),
    (_, inside = '', index = '') => (inside + index ? `a(${inside}${index})` : 'a'),
  )

/** The terms from the first given one up to the index `last`; NaN where an earlier one is missing. */
export function iterateRecurrence({ next, given }: Recurrence, last: number): { k: number; a: number }[] {
  const rows: { k: number; a: number }[] = []
  const back = (places: number) => rows.at(-places)?.a ?? Number.NaN
  for (let k = Math.min(...given.keys()); k <= last; k++) {
    rows.push({ k, a: given.get(k) ?? next(k, back(1), back(2), back(3)) })
  }
  return rows
}
