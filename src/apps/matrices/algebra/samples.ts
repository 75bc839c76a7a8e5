import { ApproxNumber, ExactFraction } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from './field-matrix.ts'

/** For tests and benchmarks: `matrix('1 2; 3/4 ~1.5')`, where ~ marks a decimal. */
export function matrix(text: string): FieldMatrix {
  const cell = (typed: string) => (typed[0] === '~' ? new ApproxNumber(Number(typed.slice(1))) : typed)
  return FieldMatrix.from(text.split(';').map((row) => row.trim().split(' ').map(cell)))
}

export const hilbert = (n: number) => FieldMatrix.tabulate(n, n, (i, j) => new ExactFraction(1, i + j + 1))

/** The same numbers at every run. Small entries make singular and contradictory cases common. */
export function dice() {
  let seed = 1
  function upTo(most: number) {
    seed = (seed * 48271) % 2147483647
    return 1 + (seed % most)
  }
  const entry = () => new ExactFraction(upTo(3) === 1 ? 0 : upTo(5) - 3, upTo(6) === 1 ? 2 : 1)
  return { upTo, matrix: (r: number, c: number) => FieldMatrix.tabulate(r, c, entry) }
}
