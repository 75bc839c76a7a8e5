import { type ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'

type Matrix = ExactFraction[][]

/** One vector for each free column of the reduced form `R`, with a 1 there and a 0 in the other free ones. */
export function nullSpaceBasis(matrix: Matrix, width: number): { base: Matrix; R: Matrix; libres: number[] } {
  const { R, pivotes } = rrefExact(matrix, width)
  const columns = Array.from({ length: width }, (_, column) => column)
  const libres = columns.filter((column) => !pivotes.includes(column))
  const base = libres.map((free) =>
    columns.map((column) =>
      column === free ? fractionOne : (R[pivotes.indexOf(column)]?.[free]?.neg() ?? fractionZero),
    ),
  )
  return { base, R, libres }
}

/** Gauss–Jordan. The arithmetic is exact, so the first entry that is not zero serves as pivot. */
function rrefExact(matrix: Matrix, width: number): { R: Matrix; pivotes: number[] } {
  let R = [...matrix]
  const pivotes: number[] = []
  for (let column = 0; column < width; column++) {
    const top = pivotes.length
    const found = R.findIndex((row, at) => at >= top && !row[column]!.isZero())
    if (found < 0) continue
    const pivotRow = R[found]!.map((entry) => entry.div(R[found]![column]!))
    R[found] = R[top]!
    R = R.map((row, at) => {
      if (at === top) return pivotRow
      const factor = row[column]!
      return factor.isZero() ? row : row.map((entry, j) => entry.sub(factor.mul(pivotRow[j]!)))
    })
    pivotes.push(column)
  }
  return { R, pivotes }
}
