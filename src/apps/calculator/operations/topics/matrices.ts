/*
 * Builds the list of linear algebra operations: matrices, vectors, linear systems and eigenvalue
 * problems. Entries stay text from the fields to the engine, so each `build` checks shapes, writes
 * an expression and leaves the arithmetic to a later request. Simple operations send a single
 * request, whereas Cramer's rule, the characteristic polynomial and the diagonalization chain
 * several inside `exec`, feeding the text of one answer into the next. Shape checks run in
 * `build`, before a request exists; findings such as a zero determinant or too few eigenvectors
 * surface only while `exec` runs.
 */
import type { StepRecord } from '../../../../engines/engine.ts'
import type { DefinedNames } from '../../../../engines/text/defined-names.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import type { Takes } from '../../../../engines/tree/token.ts'
import {
  given,
  listItems,
  matrixText,
  parseInteger,
  parseMatrixText,
  whole,
  withoutBrackets,
} from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  casSubmission,
  factorLatex,
  firstAnswer,
  latexOf,
  type OperationSubmission,
  rows,
  step,
  tupleLatex,
} from '../submissions.ts'

/**
 * Each argument is a whole row with its entries already joined by &, so matrixOf('4&1', '2&3') is
 * a 2×2 matrix and matrixOf('5', '1') a column.
 */
const matrixOf = (...lines: string[]) => `\\begin{pmatrix}${lines.join('\\\\')}\\end{pmatrix}`
/** However it was typed: 5,1 is no decimal here. */
const columnOf = (entries: readonly string[]) => matrixOf(...entries.map(latexOf))
const MATRIX = matrixOf('4&1', '2&3')

const matrixField = (example = MATRIX) => given('Matriz A', example, parseMatrixText, 'la matriz A')
/**
 * The label goes to readVector as part of its error message, so it is worded to fit inside a
 * sentence.
 */
const vectorField = (name: string, example: string) =>
  given(`Vector ${name}`, `\\left(${example}\\right)`, readVector, `el vector ${name}`)

/** One request about one matrix; `word` is the command that does the same in the input line. */
const matrixForm = (id: string, topic: string, title: string, word: string, example = MATRIX) =>
  form({
    id,
    item: `lineal/${topic}`,
    title,
    fields: { A: matrixField(example) },
    // The form's id is also sent as the engine's `sub`, so renaming an id changes the request. The
    // `word` affects only what is shown.
    build: ({ A }, tex) =>
      casSubmission(
        { op: 'matrix', sub: id, expr: matrixText(A) },
        `\\operatorname{${word}}\\left(${tex.A}\\right)`,
      ),
  })

/**
 * Shared by the two operations that solve a system, and reused in part by the reduction, where b
 * may be left out.
 */
const systemFields = {
  A: matrixField(matrixOf('2&1', '1&-1')),
  b: {
    ...given('Vector b', matrixOf('5', '1'), parseMatrixText, 'el vector b'),
    // Has to follow the spread, or the value set by `given` would win.
    takes: (): Takes => 'list',
  },
}

const vectorFields = { u: vectorField('u', '1,2,3'), v: vectorField('v', '4,5,6') }

export const matrices: OperationSpec[] = [
  matrixForm('det', 'operaciones/determinante', 'Determinante', 'det'),
  matrixForm('inv', 'operaciones/inversa', 'Matriz inversa', 'inversa', matrixOf('4&3', '2&2')),
  matrixForm('transpose', 'operaciones/transpuesta', 'Matriz transpuesta', 'transpuesta'),
  form({
    id: 'trace',
    item: 'lineal/operaciones/traza',
    fields: { A: matrixField() },
    build({ A: entries }, tex) {
      // Comes before the diagonal is read: in a matrix with more rows than columns, row[i] would
      // run past the end.
      requireSquare(entries, 'La traza')
      const diagonal = entries.map((row, i) => row[i]!)
      const show = `\\operatorname{tr}\\left(${tex.A}\\right)`
      // Each entry is bracketed so that a negative one can follow a plus sign. The example matrix
      // gives (4)+(3) = 7.
      return evaluation(diagonal.map((entry) => `(${entry})`).join('+'), show, (answer) => [
        step(
          'Sumar la diagonal',
          `\\operatorname{tr}A=${diagonal.map((entry, i) => (i ? factorLatex(latexOf(entry)) : latexOf(entry))).join('+')}=${answer}`,
        ),
      ])
    },
  }),
  matrixForm('rank', 'operaciones/rango', 'Rango', 'rango', matrixOf('1&2&3', '2&4&6', '1&0&1')),
  form({
    id: 'matpow',
    item: 'lineal/operaciones/potencia',
    title: 'Potencia de una matriz',
    fields: {
      A: matrixField(matrixOf('1&1', '1&0')),
      n: whole(given('Exponente n', '10', parseInteger, 'el exponente')),
    },
    build({ A, n }, tex) {
      requireSquare(A, 'La potencia')
      // The brackets around the exponent let a negative one stand after ^. The example, rows 1,1
      // and 1,0 to the 10th power, has rows 89,55 and 55,34.
      return casSubmission({ op: 'evaluate', expr: `(${matrixText(A)})^(${n})` }, `${tex.A}^{${n}}`)
    },
  }),
  form({
    id: 'dot',
    item: 'lineal/vectores/producto escalar',
    fields: vectorFields,
    build({ u, v }) {
      requireSameLength(u, v)
      // The products are for the written step; the sum below is what the engine computes.
      const products = u.map(
        (entry, i) => `${factorLatex(latexOf(entry))}\\cdot ${factorLatex(latexOf(v[i]!))}`,
      )
      // For (1,2,3) and (4,5,6): (1)*(4)+(2)*(5)+(3)*(6) = 32. Equal lengths, checked above,
      // guarantee a partner for each entry.
      const sum = u.map((entry, i) => `(${entry})*(${v[i]})`).join('+')
      return evaluation(sum, `${tupleLatex(u)}\\cdot ${tupleLatex(v)}`, (answer) => [
        step(
          'Multiplicar y sumar',
          rows('u\\cdot v=u_1v_1+u_2v_2+\\cdots', `=${products.join('+')}`, `=${answer}`),
          'Componente por componente. Si da 0, los vectores son perpendiculares.',
        ),
      ])
    },
  }),
  form({
    id: 'cross',
    item: 'lineal/vectores/producto vectorial',
    fields: vectorFields,
    build({ u, v }) {
      requireSameLength(u, v)
      // Testing u alone is enough, because both vectors are known to have the same length by now.
      if (u.length !== 3) throw new FormulaError('El producto vectorial necesita vectores de 3 componentes.')
      const line = (vector: string[]) => vector.map(latexOf).join('&')
      const show = `${tupleLatex(u)}\\times ${tupleLatex(v)}`
      // An array inside a template string is joined with commas, so this becomes
      // cross([1,2,3],[4,5,6]), whose result is (-3, 6, -3).
      return evaluation(`cross([${u}],[${v}])`, show, (answer) => [
        step(
          'Escribir un determinante',
          `u\\times v=\\begin{vmatrix}\\vec\\imath&\\vec\\jmath&\\vec k\\\\${line(u)}\\\\${line(v)}\\end{vmatrix}`,
          'Se desarrolla por la primera fila, con los signos +, −, +.',
        ),
        step('Desarrollar', `u\\times v=${answer}`, 'El resultado es perpendicular a los dos vectores.'),
      ])
    },
  }),
  form({
    id: 'norm',
    item: 'lineal/vectores/norma',
    title: 'Norma de un vector',
    fields: { u: vectorField('u', '2,3,6') },
    build({ u: entries }) {
      // An entry that starts with \frac gets its own brackets, because the exponent would
      // otherwise not visibly apply to the whole fraction.
      const squares = entries.map(
        (entry) => `${factorLatex(latexOf(entry)).replace(/^(\\frac.*)$/, '\\left($1\\right)')}^2`,
      )
      const show = `\\left\\Vert ${tupleLatex(entries)}\\right\\Vert`
      // The entries go to the engine as typed, not the squares above: (2,3,6) gives √(4+9+36) = 7.
      return evaluation(`norm([${entries}])`, show, (answer) => [
        step(
          'Teorema de Pitágoras',
          rows(`\\left\\Vert u\\right\\Vert=\\sqrt{${squares.join('+')}}`, `=${answer}`),
        ),
      ])
    },
  }),
  form({
    id: 'rref',
    item: 'lineal/sistemas/Gauss-Jordan (rref)',
    title: 'Gauss-Jordan: reducir [A | b]',
    fields: {
      A: systemFields.A,
      b: {
        ...systemFields.b,
        unless: { is: 'ninguno', found: () => '' },
        // Blank text becomes an empty matrix instead of reaching the parser, and `build`
        // recognizes the missing b by its zero length.
        read: (text, own) => (text ? systemFields.b.read(text, own) : []),
      },
    },
    build(values, tex) {
      // Without b the matrix is reduced alone. This has to be settled before readSystem, which
      // would refuse an empty column.
      if (!values.b.length) {
        const request = { op: 'matrix', sub: 'rref', expr: matrixText(values.A) }
        return casSubmission(request, `\\operatorname{rref}\\left(${tex.A}\\right)`)
      }
      const { A, b } = readSystem(values)
      // Appends b as a last column: rows 2,1 and 1,-1 with b = 5,1 become 2,1,5 and 1,-1,1.
      // readSystem has ensured one entry of b for each row.
      const expr = matrixText(A.map((row, i) => [...row, b[i]!]))
      return casSubmission(
        { op: 'matrix', sub: 'rref', expr },
        `\\operatorname{rref}\\left[\\,${tex.A}\\ \\middle|\\ ${columnOf(b)}\\,\\right]`,
      )
    },
  }),
  form({
    id: 'linsolve',
    item: 'lineal/sistemas/sistema Ax=b',
    title: 'Sistema Ax = b',
    fields: systemFields,
    // A need not be square here, since the system is sent as equations. The example becomes
    // (2)*x+(1)*y=5, (1)*x+(-1)*y=1, with solution x=2, y=1.
    build(values, tex) {
      const { A, b } = readSystem(values)
      const { equations, unknowns } = systemEquations(A, b)
      const request = { op: 'solve', expr: equations.join(', '), var: unknowns.join(', ') }
      return casSubmission(request, `${tex.A}\\,\\vec{x}=${columnOf(b)}`)
    },
  }),
  form({
    id: 'cramer',
    item: 'lineal/sistemas/regla de Cramer',
    fields: systemFields,
    build: cramer,
  }),
  form({
    id: 'charpoly',
    item: 'lineal/espectral/polinomio característico',
    fields: { A: matrixField() },
    build: characteristicPolynomial,
  }),
  matrixForm('eigenvals', 'espectral/valores propios', 'Valores propios', 'eigenvals'),
  matrixForm('eigenvects', 'espectral/vectores propios', 'Vectores propios', 'eigenvects'),
  form({
    id: 'diagonalize',
    item: 'lineal/espectral/diagonalizar',
    title: 'Diagonalizar: A = P·D·P⁻¹',
    fields: { A: matrixField() },
    build: diagonalization,
  }),
]

/**
 * Divides determinants: one of A, then one for each column of A replaced by b. The equations serve
 * only as the command shown for the input line.
 */
function cramer(values: System, tex: Record<'A' | 'b', string>): OperationSubmission {
  const { A, b } = readSystem(values)
  if (A.length !== A[0]!.length) {
    throw new FormulaError('Para la regla de Cramer, A debe ser cuadrada: tantas ecuaciones como incógnitas.')
  }
  // Decimals are turned into fractions before the determinants are requested, while the equations
  // below keep the entries as typed.
  const [matrix, side] = [A.map((row) => row.map(exactText)), b.map(exactText)]
  const { equations } = systemEquations(A, b)
  return {
    kind: 'cas',
    show: `${tex.A}\\,\\vec{x}=${columnOf(b)}\\quad\\text{(Cramer)}`,
    command: `solve(${equations.join(', ')})`,
    // The requests are awaited one after another, so steps and solutions end up in column order.
    // Inside this function `whole` is the determinant of A and hides the imported field helper.
    async exec(run) {
      const determinant = (entries: string[][]) =>
        run({ op: 'matrix', sub: 'det', expr: matrixText(entries) })
      const whole = await determinant(matrix)
      // Must come before the loop, which divides by this determinant. The comparison is with the
      // text "0", which is why exact entries matter.
      if (whole.text === '0') {
        throw new FormulaError(
          'det(A) = 0: la regla de Cramer no se aplica (el sistema no tiene solución única).',
        )
      }
      const steps: StepRecord[] = [step('Determinante del sistema', `\\Delta=\\det A=${whole.latex}`)]
      const found: { text: string; latex: string }[] = []
      for (const column of matrix.keys()) {
        // `with` returns a copy of the row, so `matrix` stays intact for the next column. In the
        // example Δ = -3, Δ₁ = -6 and Δ₂ = -3, hence x₁ = 2 and x₂ = 1.
        const replaced = await determinant(matrix.map((row, i) => row.with(column, side[i]!)))
        // Both determinants are bracketed because either may be a sum when entries contain
        // letters.
        const value = await run({ op: 'evaluate', expr: `(${replaced.text})/(${whole.text})` })
        const s = column + 1
        steps.push(
          step(
            `Columna ${s} sustituida por b`,
            `x_{${s}}=\\frac{\\Delta_{${s}}}{\\Delta}=\\frac{${replaced.latex}}{${whole.latex}}=${value.latex}`,
          ),
        )
        found.push(value)
      }
      // The first solution supplies the base of the answer; text and LaTeX are then overwritten to
      // list the whole set. The spread must stay first for that.
      return {
        ...firstAnswer(found[0]!),
        text: found.map(({ text }) => text).join(', '),
        latex: found.map(({ latex }, i) => `x_{${i + 1}}=${latex}`).join(',\\ '),
        steps,
      }
    },
  }
}

function characteristicPolynomial(
  { A: entries }: Record<'A', string[][]>,
  tex: Record<'A', string>,
): OperationSubmission {
  requireSquare(entries, 'El polinomio característico')
  // Subtracts the unknown on the diagonal only, so rows 4,1 and 2,3 become (4)-lamda,1 and
  // 2,(3)-lamda. The spelling has to match the `letters` passed in both requests below.
  const shifted = matrixText(entries.map((row, i) => row.with(i, `(${row[i]})-lamda`)))
  return {
    kind: 'cas',
    show: `p(\\lambda)=\\det\\left(${tex.A}-\\lambda I\\right)`,
    command: `factor(det(${shifted}))`,
    async exec(run) {
      const expanded = await run({ op: 'matrix', sub: 'det', expr: shifted, letters: 'lamda' })
      // Factoring is a refinement: if that request fails, the expanded polynomial stands as the
      // answer. The example expands to λ²-7λ+10 and factors into (λ-2)(λ-5).
      const answer = await run({ op: 'factor', expr: expanded.text, letters: 'lamda' }).catch(() => expanded)
      // When factoring changed nothing, the second line is left out so the step does not repeat
      // itself.
      const last = answer.latex === expanded.latex ? [] : [`=${answer.latex}`]
      return {
        ...answer,
        steps: [
          step(
            'Definición',
            'p(\\lambda)=\\det(A-\\lambda I)',
            'Las raíces de p(λ) son los valores propios de A.',
          ),
          step('Desarrollo del determinante', rows(`p(\\lambda)=${expanded.latex}`, ...last)),
        ],
      }
    },
  }
}

/**
 * Asks for the eigenvectors, arranges them into P and the eigenvalues into D, then has the engine
 * typeset both matrices.
 */
function diagonalization(
  { A: entries }: Record<'A', string[][]>,
  tex: Record<'A', string>,
): OperationSubmission {
  requireSquare(entries, 'La diagonalización')
  const expr = matrixText(entries)
  return {
    kind: 'cas',
    show: `${tex.A}=P\\,D\\,P^{-1}`,
    command: `eigenvects(${expr})`,
    async exec(run) {
      const spectrum = await run({ op: 'matrix', sub: 'eigenvects', expr })
      const pairs = eigenpairs(spectrum.text)
      // A matrix of size n needs n independent eigenvectors. Rows 1,1 and 0,1 yield one vector for
      // two rows and are refused here.
      if (pairs.length < entries.length) {
        throw new FormulaError('A no es diagonalizable: le faltan vectores propios independientes.')
      }
      // Row i collects component i of each vector, which makes the vectors columns. With 2: (-1,2)
      // and 5: (1,1), P has rows -1,1 and 2,1.
      const P = matrixText(entries.map((_, i) => pairs.map(({ vector }) => vector[i]!)))
      // D follows the same order of pairs as P, here 2 then 5; sorting one without the other would
      // break A = P·D·P⁻¹.
      const D = matrixText(pairs.map((_, i) => pairs.map(({ value }, j) => (i === j ? value : '0'))))
      const written = async (expr: string) => (await run({ op: 'evaluate', expr })).latex
      const latex = `P=${await written(P)},\\quad D=${await written(D)}`
      const why =
        'Las columnas de P son los vectores propios; en D, cada valor propio ocupa el lugar del suyo.'
      // The last step of the eigenvector answer gives way to the one that forms P and D. Of the
      // two matrices, only P is stored.
      return {
        store: P,
        text: `P = ${P}, D = ${D}`,
        latex,
        steps: [...spectrum.steps.slice(0, -1), step('Formar P y D', latex, why)],
        warnings: spectrum.warnings,
      }
    },
  }
}

/** Reads {2: (-1, 2); 5: (1, 1)}: one pair for each vector. */
function eigenpairs(text: string): { value: string; vector: string[] }[] {
  // The outer braces are cut off, then each part between semicolons is one eigenvalue with its
  // vectors. 3: (1, 0), (0, 1) yields two pairs with value 3, so repeated eigenvalues count once
  // for each vector.
  return text
    .slice(1, -1)
    .split(';')
    .flatMap((line) => {
      const [value = '', vectors = ''] = line.split(':').map((part) => part.trim())
      return listItems(vectors).map((vector) => ({ value, vector: listItems(withoutBrackets(vector)) }))
    })
}

/** An expression without variables of its own, whose answer the steps repeat. */
function evaluation(
  expr: string,
  show: string,
  steps: (answer: string) => StepRecord[],
): OperationSubmission {
  // The expression is both the command shown and the request sent. The steps arrive as a function
  // because they quote a result that exists only after `run`.
  return {
    kind: 'cas',
    show,
    command: expr,
    async exec(run) {
      const answer = await run({ op: 'evaluate', expr })
      return { ...answer, steps: steps(answer.latex) }
    },
  }
}

type System = Record<'A' | 'b', string[][]>

function readSystem({ A, b: column }: System) {
  // A list such as 5, 1 is a column too.
  const b = column.length === 1 ? column[0]! : column.map((row) => row.join())
  // A b with several rows and several columns is refused here; the join above would have glued
  // each of its rows into one entry. A single row counts by its entries, a column by its rows.
  if (b.length !== A.length || (column.length > 1 && column[0]!.length > 1)) {
    throw new FormulaError('b debe ser una columna con tantas filas como A.')
  }
  return { A, b }
}

/**
 * Writes one equation per row and returns the names of the unknowns in column order, so that a
 * solver can be told what to solve for.
 */
function systemEquations(A: string[][], b: string[]) {
  const letters = ['x', 'y', 'z']
  // The names x, y, z serve up to three columns, unless one of these letters occurs somewhere in
  // the entries, even within a longer name. Then x_1, x_2 and so on keep unknowns and parameters
  // apart.
  const hasLetters = /[xyz]/.test(`${A} ${b}`) || A[0]!.length > letters.length
  const unknowns = A[0]!.map((_, i) => (hasLetters ? `x_${i + 1}` : letters[i]!))
  const equations = A.map(
    (row, i) => `${row.map((entry, j) => `(${entry})*${unknowns[j]}`).join('+')}=${b[i]}`,
  )
  return { equations, unknowns }
}

/**
 * Accepts a row or a column and flattens it to one list. Only text with several rows and several
 * columns is refused.
 */
function readVector(text: string, label: string, own: DefinedNames): string[] {
  const written = parseMatrixText(text, label, own)
  if (written.length > 1 && written[0]!.length > 1) {
    throw new FormulaError(`Escribe ${label} como una lista: (1, 2, 3).`)
  }
  return written.flat()
}

function requireSameLength(u: string[], v: string[]) {
  if (u.length === v.length) return
  throw new FormulaError('Los dos vectores deben tener el mismo número de componentes.')
}

function requireSquare(entries: string[][], what: string) {
  // Compares the number of rows with the width of the first row, so it relies on a matrix that is
  // not empty and has rows of equal length.
  if (entries.length === entries[0]!.length) return
  throw new FormulaError(`${what} solo existe para matrices cuadradas: escribe tantas filas como columnas.`)
}

/** 2.5 as (25/10): one decimal would make a determinant a decimal. */
const exactText = (text: string) =>
  text.replace(
    /(?<![\w.])(\d*)\.(\d+)(?![\w.])/g,
    (_, whole, decimals) => `(${whole}${decimals}/${10n ** BigInt(decimals.length)})`,
  )
