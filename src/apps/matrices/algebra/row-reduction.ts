/*
 * Records an elimination as a list of explained steps, and builds the inverse and the LU
 * factorization on the same elimination routine. The routine reports each operation through a
 * callback: one caller turns the reports into text, LaTeX and matrix snapshots, the other into the
 * factors P and L.
 */
import { fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import {
  defaultPivoting,
  type EliminationOptions,
  eliminate,
  type Position,
  type RowOperation,
} from './elimination.ts'
import { FieldMatrix } from './field-matrix.ts'
import { factorLatex, sumLatex } from './latex.ts'

/** The whole matrix after one row operation. The first step of a reduction has no operation. */
export interface RowStep {
  opLatex: string
  text: string
  matrix: FieldMatrix
  pivot?: Position
}

export interface RowReduction {
  steps: RowStep[]
  result: FieldMatrix
  pivots: Position[]
  rank: number
  swaps: number
}

/** An elimination with every operation told. */
export function rowReduce(A: FieldMatrix, options: EliminationOptions = {}): RowReduction {
  const isPartial = (options.pivoting ?? defaultPivoting(A.a)) === 'partial'
  // This first entry also gives the callback a matrix to look back on at the first operation.
  const steps: RowStep[] = [{ opLatex: '', text: 'Matriz inicial.', matrix: A }]
  const { rows, pivots, swaps } = eliminate(A.a, options, (op, after, pivot) => {
    // The callback receives only the rows after the operation, so the previous step provides the
    // state before it; the text must be made before the new step is pushed.
    const text = tell(op, steps.at(-1)!.matrix, pivot, isPartial)
    steps.push({ opLatex: rowOpLatex(op), text, matrix: new FieldMatrix(after), pivot })
  })
  return { steps, result: new FieldMatrix(rows), pivots, rank: pivots.length, swaps }
}

export function inverseByGaussJordan(A: FieldMatrix): {
  inverse?: FieldMatrix
  steps: RowStep[]
  text: string
} {
  if (!A.square) throw new Error(`Solo las matrices cuadradas tienen inversa (esta es ${A.size}).`)
  // Pivots are confined to the left half. Otherwise the identity block would supply the missing
  // ones, and the rank would be A.r even for a singular A.
  const { steps, result, rank } = rowReduce(A.augment(FieldMatrix.identity(A.r)), {
    mode: 'gj',
    pivotCols: A.r,
  })
  if (rank < A.r) {
    const text = `La parte izquierda no llega a la identidad (rango ${rank} < ${A.r}): la matriz es singular y no tiene inversa.`
    return { steps, text }
  }
  const text = 'La parte izquierda llegó a la identidad: la parte derecha es la inversa.'
  return { inverse: result.colsSlice(A.r), steps, text }
}

/** PA = LU with ones on the diagonal of L; rows change places only where a pivot is 0. */
export function exactLU(A: FieldMatrix) {
  if (!A.square) throw new Error('LU: la matriz debe ser cuadrada.')
  let P = FieldMatrix.identity(A.r).a
  let multipliers = A.map(() => fractionZero).a
  const { rows, pivots, swaps } = eliminate(A.a, { pivoting: 'natural' }, (op) => {
    // Adding k times row j is undone by −k, which is the entry of L. For rows (2, 1) and (4, 5), k
    // is −2, so L gets 2 and U keeps (0, 3).
    if (op.type === 'add') multipliers = multipliers.with(op.i, multipliers[op.i]!.with(op.j, op.k.neg()))
    if (op.type !== 'swap') return
    P = P.with(op.i, P[op.j]!).with(op.j, P[op.i]!)
    // Multipliers found so far travel with their rows. The ones of the diagonal are added only at
    // the end, so a swap cannot displace them.
    multipliers = multipliers.with(op.i, multipliers[op.j]!).with(op.j, multipliers[op.i]!)
  })
  const L = new FieldMatrix(multipliers).shift(fractionOne)
  return { P: new FieldMatrix(P), L, U: new FieldMatrix(rows), swaps, singular: pivots.length < A.r }
}

function rowOpLatex(op: RowOperation): string {
  const row = (i: number) => `F_{${i + 1}}`
  if (op.type === 'swap') return `${row(op.i)} \\leftrightarrow ${row(op.j)}`
  if (op.type === 'scale')
    return `${row(op.i)} \\leftarrow ${op.k.eq(-1) ? '-' : factorLatex(op.k)}${row(op.i)}`
  return `${row(op.i)} \\leftarrow ${sumLatex([
    [fractionOne, row(op.i)],
    [op.k, row(op.j)],
  ])}`
}

function tell(op: RowOperation, before: FieldMatrix, [top, column]: Position, isPartial: boolean): string {
  const [i, t] = [op.i + 1, column + 1]
  // Read before the operation: for a scaling it is the divisor, and for a swap a zero here means
  // that the exchange was necessary rather than chosen.
  const pivot = before.get(top, column)
  if (op.type === 'scale')
    return `Se divide la fila ${i} entre ${String(pivot).replaceAll('-', '−')} para que el pivote valga 1.`
  if (op.type === 'add')
    return `Se anula la entrada (${i}, ${t}) por ${op.i < top ? 'encima' : 'debajo'} del pivote.`
  if (pivot.isZero())
    return `En la columna ${t} la fila ${i} tiene un cero: se intercambia con la fila ${op.j + 1}.`
  const gain = isPartial ? 'de mayor valor absoluto' : 'más cómodo'
  return `Se intercambian las filas ${i} y ${op.j + 1} para usar un pivote ${gain}.`
}
