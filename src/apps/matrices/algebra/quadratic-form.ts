/*
 * Reads a typed quadratic form into a symmetric matrix, and classifies such a matrix by sign.
 * Classification diagonalizes the matrix by applying the same operations to rows and columns, then
 * counts the signs on the diagonal. That signature alone decides the kind; the leading minors only
 * feed the sentence about Sylvester's criterion.
 */
import { variableNameLatex } from '../../../domain/quantities/analysis/variable-names.ts'
import { fractionOne, fractionZero, type Scalar } from '../../../engines/exact/fraction.ts'
import { readLine } from '../../../engines/tree/grammar.ts'
import { FieldMatrix } from './field-matrix.ts'
import { defaultVariables, type ExplainedStep, matrixLatex, sumLatex } from './latex.ts'
import { isNumbered, polynomialOf } from './polynomial.ts'
import { LARGEST_SIDE, refuseOversize } from './size.ts'
import { plusMultiple } from './vectors.ts'

/** The symmetric matrix of a typed form such as 2x^2 + 4xy, and its variables in LaTeX. */
export function parseQuadraticForm(text: string): { A: FieldMatrix; vars: string[] } {
  if (!text.trim()) throw new Error('Escribe la forma cuadrática, por ejemplo 2x^2 + 4xy + 3y^2.')
  const terms = [...polynomialOf(readLine(text, { names: isNumbered }))].map(([letters, coefficient]) => {
    const pair = letters.split('*').filter(Boolean)
    // A term that cancelled to 0 passes whatever its degree: x − x + y^2 is accepted, and x still
    // counts as a variable.
    if (pair.length !== 2 && !coefficient.isZero()) {
      const term = letters.replace(/\b(\w+)(\*\1\b)+/g, (run, letter) => `${letter}^${run.split('*').length}`)
      throw new Error(`El término «${term || coefficient}» no es de grado 2 (solo ax^2 y bxy).`)
    }
    return { coefficient, pair }
  })
  const names = [...new Set(terms.flatMap(({ pair }) => pair))].sort()
  if (names.length > LARGEST_SIDE) throw new Error(`Máximo ${LARGEST_SIDE} variables.`)
  // Half of each coefficient goes to its place and the transpose supplies the rest. In 2x^2 + 4xy
  // the 2 becomes 1 + 1 on the diagonal, and the 4 becomes 2 at (0, 1) and 2 at (1, 0).
  const half = FieldMatrix.tabulate(names.length, names.length, (i, j) =>
    terms
      .filter(({ pair }) => pair[0] === names[i] && pair[1] === names[j])
      .reduce<Scalar>((sum, { coefficient }) => sum.add(coefficient.div(2)), fractionZero),
  )
  return { A: half.add(half.T()), vars: names.map(variableNameLatex) }
}

export function classifyQuadraticForm(A: FieldMatrix, vars = defaultVariables(A.r)) {
  if (!A.isSymmetric()) throw new Error('La matriz de una forma cuadrática debe ser simétrica.')
  const { D, steps } = diagonalizeByCongruence(A)
  // Congruence keeps the number of positive, negative and zero diagonal entries, though not their
  // values, so these counts belong to the form itself.
  const [p = 0, q = 0, z = 0] = [1, -1, 0].map((sign) => D.filter((d) => d.sign() === sign).length)
  const minors = A.a.map((_, k) => new FieldMatrix(A.a.slice(0, k + 1)).colsSlice(0, k + 1).det())
  const summands = A.a.flatMap((row, i) =>
    row
      .slice(i)
      .map((entry, k) =>
        k ? ([entry.mul(2), vars[i]! + vars[i + k]] as const) : ([entry, `${vars[i]}^{2}`] as const),
      ),
  )
  return {
    signature: { p, q, z },
    kind: p && q ? 'indefinida' : `${z ? 'semi' : ''}definida ${q ? 'negativa' : 'positiva'}`,
    minors,
    sylvester: sylvester(minors.map((minor) => minor.sign())),
    steps,
    canonical: sumLatex(D.map((d, k) => [d, `y_{${k + 1}}^{2}`])),
    formLatex: sumLatex(summands),
  }
}

function diagonalizeByCongruence(A: FieldMatrix) {
  let M = A
  const steps: ExplainedStep[] = []
  const tell = (title: string) => steps.push({ title, latex: matrixLatex(M) })
  const onRowsAndColumns = (change: (rows: FieldMatrix['a']) => FieldMatrix['a']) => {
    // The second change works on the columns of the first result. That leaves the matrix
    // transposed, which does no harm because M is symmetric before and after.
    M = new FieldMatrix(change(new FieldMatrix(change(M.a)).cols()))
    refuseOversize(M.a.flat())
  }
  const add = (i: number, k: Scalar, j: number) =>
    onRowsAndColumns((rows) => rows.with(i, plusMultiple(rows[i]!, k, rows[j]!)))

  for (let e = 0; e < A.r; e++) {
    const later = [...A.a.keys()].slice(e + 1)
    // A function, because M is replaced by every operation and the list must be taken from the
    // current one.
    const crossed = () => later.filter((t) => !M.get(e, t).isZero())
    if (M.get(e, e).isZero()) {
      const square = later.find((t) => !M.get(t, t).isZero())
      const [t] = crossed()
      if (square !== undefined) {
        onRowsAndColumns((rows) => rows.with(e, rows[square]!).with(square, rows[e]!))
        tell(`Pivote nulo: se intercambian las variables ${e + 1} y ${square + 1}`)
      } else if (t !== undefined) {
        // With no square left to swap in, adding row and column t makes the pivot twice the
        // crossed entry: for xy, with 1/2 off the diagonal, it becomes 1, and elimination then
        // leaves −1/4 below it.
        add(e, fractionOne, t)
        tell(`Diagonal nula: F${e + 1} ← F${e + 1} + F${t + 1} y C${e + 1} ← C${e + 1} + C${t + 1}`)
      }
    }
    const rows = crossed()
    // The division is sound: a zero pivot with crossed entries was replaced above, and without
    // them this loop is empty.
    for (const i of rows) add(i, M.get(i, e).div(M.get(e, e)).neg(), e)
    if (rows.length) tell(`Se anulan fila y columna ${e + 1} fuera de la diagonal (congruencia)`)
  }
  return { D: M.diagonal(), steps }
}

function sylvester(signs: number[]): string {
  if (signs.every((sign) => sign > 0)) {
    return 'Todos los menores principales líderes son positivos ⇒ definida positiva (criterio de Sylvester).'
  }
  // Index k is the minor of order k + 1, so the pattern wanted is −, +, −, …
  if (signs.every((sign, k) => sign === (k % 2 ? 1 : -1))) {
    return 'Los menores principales líderes alternan de signo empezando en negativo ⇒ definida negativa.'
  }
  return signs.includes(0)
    ? 'Algún menor principal líder es 0: el criterio de Sylvester no decide; manda la signatura.'
    : 'Los menores principales líderes no siguen el patrón de las definidas: no es definida.'
}
