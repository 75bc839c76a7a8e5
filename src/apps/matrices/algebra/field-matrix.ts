/*
 * Holds matrix arithmetic on scalars that are either exact fractions or decimals. Rank, inverse
 * and the determinant of decimals read the pivots that `eliminate` finds, while a determinant of
 * fractions alone is worked out in whole numbers. Products, scaling and powers go through size
 * checks, several of them on an estimate made beforehand, so that a result too long ends in an
 * error and not in a long wait.
 */
import {
  ApproxNumber,
  ExactFraction,
  fractionOne,
  fractionZero,
  type NumberLike,
  type Scalar,
  toScalar,
} from '../../../engines/exact/fraction.ts'
import { eliminate } from './elimination.ts'
import { digitsOf, MOST_DIGITS, refuseCells, refuseDigits, refuseOversize } from './size.ts'
import {
  innerProduct,
  isExact,
  isZeroVector,
  overOneDenominator,
  productOf,
  sumOf,
  type Vector,
} from './vectors.ts'

/**
 * A matrix as a value: no operation changes it. It is exact as long as all its cells are, and a cell turns decimal when
 * it meets a decimal. What cannot be done throws the sentence to show.
 */
export class FieldMatrix {
  readonly r: number
  readonly c: number

  constructor(readonly a: readonly Vector[]) {
    this.r = a.length
    // No rows and an empty first row both give 0 here, so one test refuses both.
    this.c = a[0]?.length ?? 0
    if (!this.c) throw new Error('La matriz está vacía.')
    if (a.some((row) => row.length !== this.c)) {
      throw new Error('Todas las filas deben tener el mismo número de columnas.')
    }
  }

  static from(rows: readonly (readonly NumberLike[])[]) {
    return new FieldMatrix(rows.map((row) => row.map(toScalar)))
  }
  static tabulate(r: number, c: number, cell: (i: number, j: number) => Scalar) {
    // Checked before the arrays are built, since the size may come from a product, as in `kron`.
    refuseCells(r, c)
    return new FieldMatrix(
      Array.from({ length: r }, (_, i) => Array.from({ length: c }, (_, j) => cell(i, j))),
    )
  }
  static diagonal(values: Vector) {
    return FieldMatrix.tabulate(values.length, values.length, (i, j) => (i === j ? values[i]! : fractionZero))
  }
  static identity(n: number) {
    return FieldMatrix.tabulate(n, n, (i, j) => (i === j ? fractionOne : fractionZero))
  }
  static col(values: Vector) {
    return new FieldMatrix(values.map((value) => [value]))
  }
  static fromCols(columns: readonly Vector[]) {
    // The columns are first laid down as rows, so columns of unequal length are refused by the
    // constructor before the transposition.
    return new FieldMatrix(columns).T()
  }

  get exact() {
    return this.a.every(isExact)
  }
  get square() {
    return this.r === this.c
  }
  get size() {
    return `${this.r}×${this.c}`
  }

  get(i: number, j: number) {
    return this.a[i]![j]!
  }
  colAt(j: number): Vector {
    return this.a.map((row) => row[j]!)
  }
  cols(): Vector[] {
    return this.a[0]!.map((_, j) => this.colAt(j))
  }
  diagonal(): Vector {
    // Needs at least as many columns as rows, or the last places would be undefined.
    return this.a.map((row, i) => row[i]!)
  }
  map(change: (cell: Scalar, i: number, j: number) => Scalar) {
    return new FieldMatrix(this.a.map((row, i) => row.map((cell, j) => change(cell, i, j))))
  }
  /**
   * `end` itself is not included, and without it the slice runs to the last column. A slice with
   * no columns throws, as an empty matrix does.
   */
  colsSlice(start: number, end?: number) {
    return new FieldMatrix(this.a.map((row) => row.slice(start, end)))
  }
  /** Without row `i` and column `j`. */
  minorMat(i: number, j: number) {
    // `toSpliced` copies, so the rows shared with this matrix stay as they are. A 1×1 matrix has
    // no such minor and throws.
    return new FieldMatrix(this.a.toSpliced(i, 1).map((row) => row.toSpliced(j, 1)))
  }
  augment(B: FieldMatrix) {
    if (this.r !== B.r) throw new Error('Para aumentar, las matrices deben tener el mismo número de filas.')
    return new FieldMatrix(this.a.map((row, i) => [...row, ...B.a[i]!]))
  }
  T() {
    return new FieldMatrix(this.cols())
  }

  add(B: FieldMatrix) {
    return this.cellwise('Suma', B, (x, y) => x.add(y))
  }
  sub(B: FieldMatrix) {
    return this.cellwise('Resta', B, (x, y) => x.sub(y))
  }
  hadamard(B: FieldMatrix) {
    return this.cellwise('Hadamard', B, (x, y) => x.mul(y))
  }
  neg() {
    return this.map((cell) => cell.neg())
  }
  scale(k: Scalar) {
    // Each cell that is not 0 may grow by the digits of `k`, so their number times those digits
    // estimates the growth.
    refuseDigits(digitsOf([k]) * this.a.flat().filter((cell) => !cell.isZero()).length, 4 * MOST_DIGITS)
    return this.map((cell) => cell.mul(k))
  }
  /** A + k·I */
  shift(k: Scalar) {
    return this.map((cell, i, j) => (i === j ? cell.add(k) : cell))
  }

  mul(B: FieldMatrix) {
    if (this.c !== B.r) {
      throw new Error(
        `Producto: el número de columnas de la primera (${this.c}) debe ser igual al de filas de la segunda (${B.r}).`,
      )
    }
    refuseCells(this.r, B.c)
    const columns = B.cols()
    // A single decimal in either matrix sends the whole product this way, cell by cell.
    if (!(this.a.every(isExact) && columns.every(isExact))) {
      return new FieldMatrix(this.a.map((row) => columns.map((column) => innerProduct(row, column))))
    }
    // Reducing a fraction is what takes time: in whole numbers it is done once for each cell, and only if it fits.
    const [left, right] = [this.a.map(overOneDenominator), columns.map(overOneDenominator)]
    // Each cell is kept as an unreduced numerator and denominator: a row 3, 2 over 6 times a
    // column 1, 1 over 1 gives 5 over 6.
    const cells = left.map((row) =>
      right.map((column): [bigint, bigint] => [
        row.whole.reduce((sum, n, k) => sum + n * column.whole[k]!, 0n),
        row.denominator * column.denominator,
      ]),
    )
    // Cells with numerator 0 are not counted, however long their denominator is.
    refuseDigits(digitsOf(cells.flat().flatMap((cell) => (cell[0] ? cell : []))), 4 * MOST_DIGITS)
    return new FieldMatrix(cells.map((row) => row.map(([n, d]) => new ExactFraction(n, d))))
  }

  kron(B: FieldMatrix) {
    // Each cell of this matrix is used `B.r * B.c` times, and each cell of B once for every cell
    // here; the two totals bound the digits to come.
    refuseDigits(
      digitsOf(this.a.flat()) * B.r * B.c + digitsOf(B.a.flat()) * this.r * this.c,
      4 * MOST_DIGITS,
    )
    // The quotient picks the cell of this matrix and the remainder the cell of B: if B has 2 rows,
    // row 3 of the result belongs to row 1 here and row 1 of B.
    return FieldMatrix.tabulate(this.r * B.r, this.c * B.c, (i, j) =>
      this.get(Math.floor(i / B.r), Math.floor(j / B.c)).mul(B.get(i % B.r, j % B.c)),
    )
  }

  /** By repeated squaring, which stops as soon as a square is too long. */
  pow(k: number): FieldMatrix {
    this.requireSquare('La potencia')
    if (!Number.isInteger(k)) throw new Error('La potencia de una matriz debe tener exponente entero.')
    // A singular matrix has no negative powers, and `inverse` throws the sentence for it.
    if (k < 0) return this.inverse().pow(-k)
    if (k === 0) return FieldMatrix.identity(this.r)
    // For k = 5 the half is the square, which is squared again and multiplied once by the matrix.
    // The halving ends at k = 0 with the identity.
    const half = this.pow(Math.floor(k / 2))
    const power = k % 2 ? half.mul(half).mul(this) : half.mul(half)
    refuseOversize(power.a.flat())
    return power
  }

  trace() {
    this.requireSquare('La traza')
    return sumOf(this.diagonal())
  }

  det(): Scalar {
    this.requireSquare('El determinante')
    // Testing the rows directly, not through `exact`, lets the compiler know that they hold
    // fractions.
    if (this.a.every(isExact)) return exactDeterminant(this.a)
    const { rows, pivots, swaps } = eliminate(this.a)
    // A missing pivot has to be answered here, because `triangularDeterminant` would refuse the
    // zero on the diagonal.
    if (pivots.length < this.r) return new ApproxNumber(0)
    return triangularDeterminant(new FieldMatrix(rows).diagonal(), swaps)
  }

  inverse() {
    this.requireSquare('La inversa')
    const beside = this.augment(FieldMatrix.identity(this.r))
    const { rows, pivots } = eliminate(beside.a, { mode: 'gj', pivotCols: this.r })
    if (pivots.length < this.r) throw new Error('La matriz es singular (determinante 0): no tiene inversa.')
    return new FieldMatrix(rows).colsSlice(this.r)
  }

  rank() {
    return eliminate(this.a).pivots.length
  }

  eq(B: FieldMatrix) {
    // Sizes are compared first, so `B.get` stays within range. That also makes `isSymmetric` false
    // for a matrix that is not square.
    return this.size === B.size && this.a.every((row, i) => row.every((cell, j) => cell.eq(B.get(i, j))))
  }
  isZero() {
    return this.a.every(isZeroVector)
  }
  isIdentity() {
    // Beside the ones of the diagonal, what rounding has left of a zero does not count.
    return (
      this.square && this.a.every((row, i) => row.every((cell, j) => (i === j ? cell : cell.add(1)).isOne()))
    )
  }
  isSymmetric() {
    return this.eq(this.T())
  }

  /** [[1,2],[3,4]], as the calculator and the algebra engine read it. */
  toText() {
    return `[${this.a.map((row) => `[${row.join(',')}]`).join(',')}]`
  }
  toNumbers() {
    return this.a.map((row) => row.map((cell) => cell.toNumber()))
  }

  requireSquare(subject: string) {
    if (!this.square)
      throw new Error(`${subject} solo existe para matrices cuadradas (esta es ${this.size}).`)
  }

  private cellwise(name: string, B: FieldMatrix, combine: (x: Scalar, y: Scalar) => Scalar) {
    if (this.size !== B.size) {
      throw new Error(`${name}: las matrices deben tener el mismo tamaño (${this.size} y ${B.size}).`)
    }
    return this.map((cell, i, j) => combine(cell, B.get(i, j)))
  }
}

/** The determinant from the pivots of an elimination. A product that decimals cannot hold is refused, not called 0. */
export function triangularDeterminant(pivots: Vector, swaps: number): Scalar {
  const value = productOf(pivots)
  refuseOversize([value])
  // The callers pass nonzero pivots only, so a 0 here can come from nothing but rounding.
  if (value.isZero())
    throw new Error('El determinante no es 0, pero es demasiado pequeño para los decimales.')
  return swaps % 2 ? value.neg() : value
}

/** Bareiss's elimination, whose divisions are all exact: no fraction is reduced but the last. */
function exactDeterminant(fractions: readonly (readonly ExactFraction[])[]): ExactFraction {
  // Each row is multiplied by its own denominator, which multiplies the determinant by all of
  // them; the last division undoes this.
  const cleared = fractions.map(overOneDenominator)
  let rows = cleared.map(({ whole }) => whole)
  refuseDigits(digitsOf(rows.flat()) / rows.length, MOST_DIGITS / 4)
  let previous = 1n
  let sign = 1n
  while (rows.length) {
    // A column with nothing but zeros means that the determinant is 0.
    const place = rows.findIndex((row) => row[0])
    if (place < 0) return fractionZero
    const top = rows[place]!
    // Each step removes one row and one column. For 2 1; 4 5 it leaves 5·2 − 4·1 = 6, divided by
    // the initial 1, and 6 is the determinant. Later steps divide by the pivot before, which keeps
    // the numbers short.
    rows = rows
      .toSpliced(place, 1)
      .map((row) => row.slice(1).map((n, j) => (n * top[0]! - row[0]! * top[j + 1]!) / previous))
    previous = top[0]!
    // The row taken out moves up past `place` others that keep their order, which is `place` swaps
    // of neighbours; only an odd number changes the sign.
    if (place % 2) sign = -sign
  }
  // When no rows are left, `previous` holds the last pivot, which is the determinant of the
  // whole-number rows apart from its sign.
  return new ExactFraction(
    sign * previous,
    cleared.reduce((product, { denominator }) => product * denominator, 1n),
  )
}
