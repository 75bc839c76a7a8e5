import { canonicalText } from '../tree/canonical.ts'
import { closingBracket } from './brackets.ts'
import { splitItems } from './items.ts'

/** Points, lines and planes as books write them: `r: (x, y, z) = (1, 2, 3) + t(1, 0, 1)`. */

/** Whether a text without the head of an equation is meant as vectors: `2(1,5)` is more likely twice 1.5. */
export const isPlainVector = ({ factors }: VectorSum) =>
  factors.trim() === '(1)' || factors.split('(1)').length > 2

/** A line without the name that books put before it: `π: x + y = 1`, `r ≡ y = 2x`. */
export const withoutLabel = (text: string): string =>
  text.replace(/^\s*\p{L}[\d₀-₉'′]*\s*[:≡]\s*/u, '').trim()

/** What `(1, 2) + t(3, 4)` is in each coordinate. */
export interface VectorSum {
  /** `(1) + t(3)` and `(2) + t(4)`. */
  coordinates: string[]
  /** The same with 1 in the place of each vector: its letters are what the vectors are multiplied by. */
  factors: string
}

/** Null for a text that is no sum of vectors with the same number of coordinates. */
export function readVectorSum(text: string): VectorSum | null {
  const outside: string[] = []
  const vectors: string[][] = []
  let from = 0
  for (let at = text.indexOf('('); at >= 0; at = text.indexOf('(', at + 1)) {
    const end = closingBracket(text, at)
    const items = splitItems(text.slice(at + 1, end))
    // `2t(1, 2)` multiplies, `ln(2,5)` and `C(5, 2)` are calls.
    const isCall = /(\p{L}{2,}\d*|\p{Lu})\s*$/u.test(text.slice(from, at))
    if (end > 0 && items.length > 1 && !isCall) {
      outside.push(text.slice(from, at))
      vectors.push(items)
      from = end + 1
    }
    if (end > 0) at = end
  }
  const [first, ...others] = vectors
  if (!first || others.some(({ length }) => length !== first.length)) return null
  const inEach = (item: (vector: string[]) => string) =>
    vectors.map((vector, k) => `${outside[k]}(${item(vector)})`).join('') + text.slice(from)
  // Each term has one vector: there is no (1, 2) + 3.
  const isSum = [...outside, text.slice(from)].every((piece, k, { length }) =>
    (k === length - 1 ? /^[^-+−]*$/ : k ? /^\s*[-+−][^-+−]*$/ : /^\s*[-+−]?[^-+−]*$/).test(
      piece.replace(/\([^()]*\)/g, ''),
    ),
  )
  if (!isSum || /[=^/] *\(1/.test(inEach(() => '1')) || text.includes('=')) return null
  return {
    coordinates: first.map((_, k) => inEach((vector) => canonicalText(vector[k]!))),
    factors: inEach(() => '1'),
  }
}

/**
 * The right side of `(x, y) = …`, with or without the name of a line before it, and of `x = 1 + t, y = 2 - t` the two
 * sides as one pair; null for any other text. `axes` are the coordinates in their order.
 */
export function readVectorEquation(text: string, axes: readonly string[]): string | null {
  const line = withoutLabel(text)
  const together = new RegExp(`^\\(\\s*${axes.join('\\s*[,;]\\s*')}\\s*\\)\\s*=([^=]+)$`).exec(line)
  if (together) return together[1]!.trim()
  const apart = new RegExp(`^${axes.map((axis) => `\\s*${axis}\\s*=([^=]+)`).join('[,;\\n]')}$`).exec(line)
  return apart && !/\.\.|…/.test(line) ? `(${apart.slice(1).join('; ')})` : null
}
