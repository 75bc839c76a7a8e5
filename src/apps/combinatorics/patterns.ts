/** What can be seen in Pascal's triangle around one of its cells. */
import { pascalRows } from '../../domain/counting/numbers.ts'

/**
 * The number of the last row that can be shown; counting row 0, that makes 31 rows.
 */
export const MOST_ROWS = 30

/**
 * Patterns may count on 0 ≤ k ≤ n ≤ rows, which `change` in pascal.ts establishes before it calls
 * them.
 */
export interface Selection {
  rows: number
  n: number
  k: number
  mod: number
}

/** A diagonal through the last row starts twice as far down. */
const TRIANGLE = pascalRows(2 * MOST_ROWS)

/**
 * Needs 0 ≤ k ≤ n, as the `!` checks nothing at run time. The deepest row read is 60, by the
 * Fibonacci diagonal of n = k = 30.
 */
export const entry = (n: number, k: number) => TRIANGLE[n]![k]!

/** `marks` tells the cells that take part; `identity` is LaTeX. */
export const PATTERNS = {
  stifel: {
    label: 'Regla de Stifel',
    // The two cells above. On an edge one of them lies outside the triangle and matches no cell:
    // for n = 4, k = 0 only (3, 0) is marked.
    marks: ({ n, k }, i, j) => i === n - 1 && (j === k - 1 || j === k),
    identity: ({ n, k }) =>
      k === 0 || k === n
        ? `${binom(n, k)} = 1\\quad\\allowbreak\\text{(borde del triángulo)}`
        : `${binom(n, k)} = ${binom(n - 1, k - 1)} + ${binom(n - 1, k)} = ${entry(n - 1, k - 1)} + ${entry(n - 1, k)} = ${entry(n, k)}`,
  },
  mod: {
    label: 'Múltiplos de m (Sierpinski)',
    marks: ({ mod }, i, j) => divides(mod, entry(i, j)),
    identity({ rows, n, k, mod }) {
      // Counts over the rows shown, not just row n. With 4 rows and m = 2 the multiples are 2, 4,
      // 6 and 4, so 4.
      const count = TRIANGLE.slice(0, rows + 1)
        .flat()
        .filter((value) => divides(mod, value)).length
      const sign = divides(mod, entry(n, k)) ? '\\equiv' : '\\not\\equiv'
      return `${binom(n, k)} = ${entry(n, k)}\\ ${sign} 0 \\pmod{${mod}};\\quad\\allowbreak ${count}\\ \\text{múltiplos}`
    },
  },
  hockey: {
    label: 'Palo de hockey',
    // Column k − 1 first exists in row k − 1, so the marks run from there to row n − 1. For n = 4,
    // k = 2 they are 1, 2 and 3, which add up to C(4, 2) = 6.
    marks: ({ n, k }, i, j) => i < n && j === k - 1,
    identity: ({ n, k }) =>
      k === 0
        ? '\\text{Elige una celda con } k \\ge 1'
        : `\\sum_{i=${k - 1}}^{${n - 1}}${binom('i', k - 1)} = ${sum(n - k + 1, (i) => entry(k - 1 + i, k - 1))} = ${binom(n, k)} = ${entry(n, k)}`,
  },
  fib: {
    label: 'Diagonales: Fibonacci',
    marks: ({ n, k }, i, j) => i + j === n + k,
    identity({ n, k }) {
      // Walks up the diagonal until the column would pass the row. For n = 4, k = 2 the terms are
      // 1 + 5 + 6 + 1 = 13 = F_7. They may come from rows below the last one shown.
      const terms = Array.from({ length: Math.floor((n + k) / 2) + 1 }, (_, j) => entry(n + k - j, j))
      return `\\text{Diagonal } ${n + k}:\\ ${terms.join(' + ')} = ${terms.reduce((a, b) => a + b)} = F_{${n + k + 1}}`
    },
  },
  sum: {
    label: 'Suma de la fila = 2ⁿ',
    marks: ({ n }, i) => i === n,
    // Beyond row 8 dots replace the terms to keep the line short. `2 ** n` is an ordinary number,
    // exact here since n is at most 30.
    identity: ({ n }) =>
      `\\sum_{j=0}^{${n}}${binom(n, 'j')} = ${n > 8 ? '\\cdots' : sum(n + 1, (j) => entry(n, j))} = 2^{${n}} = ${2 ** n}`,
  },
} satisfies Record<
  string,
  {
    label: string
    marks(selection: Selection, row: number, column: number): boolean
    identity(selection: Selection): string
  }
>
export type Pattern = keyof typeof PATTERNS

const binom = (n: number | string, k: number | string) => `\\binom{${n}}{${k}}`
const divides = (mod: number, value: bigint) => value % BigInt(mod) === 0n
const sum = (count: number, term: (at: number) => bigint) =>
  Array.from({ length: count }, (_, at) => term(at)).join(' + ')
