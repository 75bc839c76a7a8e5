import type { StepRecord } from '../../../../engines/engine.ts'
import { FormulaError } from '../../../../engines/text/formula-error.ts'
import { listItems, math, matrixText, parseInteger, parseMatrixText, withoutBrackets } from '../fields.ts'
import type { OperationSpec } from '../operation.ts'
import { casSubmission, factorLatex, latexOf, type OperationSubmission, rows, step } from '../submissions.ts'

const matrixOf = (...lines: string[]) => `\\begin{pmatrix}${lines.join('\\\\')}\\end{pmatrix}`
const MATRIX = matrixOf('4&1', '2&3')
const COEFFICIENTS = matrixOf('2&1', '1&-1')
const RIGHT_SIDE = matrixOf('5', '1')

/** One request about one matrix; `word` is the command that does the same in the input line. */
const matrixForm = (
  [id, topic, title, word, example = MATRIX]: [
    id: string,
    topic: string,
    title: string,
    word: string,
    example?: string,
  ],
  sub = id,
): OperationSpec => ({
  id,
  item: `lineal/${topic}`,
  title,
  fields: [math('A', 'Matriz A', example)],
  build({ A = '' }, tex) {
    const request = { op: 'matrix', sub, expr: matrixText(parseMatrixText(A, 'la matriz A')) }
    return casSubmission(request, `\\operatorname{${word}}\\left(${tex.A}\\right)`)
  },
})

const systemFields = [math('A', 'Matriz A', COEFFICIENTS), math('b', 'Vector b', RIGHT_SIDE)]

const vectorFields = [
  math('u', 'Vector u', '\\left(1,2,3\\right)'),
  math('v', 'Vector v', '\\left(4,5,6\\right)'),
]

export const matrices: OperationSpec[] = [
  matrixForm(['det', 'operaciones/determinante', 'Determinante', 'det']),
  matrixForm(['inv', 'operaciones/inversa', 'Matriz inversa', 'inversa', matrixOf('4&3', '2&2')]),
  matrixForm(['transpose', 'operaciones/transpuesta', 'Matriz transpuesta', 'transpuesta']),
  {
    id: 'trace',
    item: 'lineal/operaciones/traza',
    title: 'Traza',
    fields: [math('A', 'Matriz A', MATRIX)],
    build({ A = '' }, tex) {
      const entries = parseMatrixText(A, 'la matriz A')
      requireSquare(entries, 'La traza')
      const diagonal = entries.map((row, i) => row[i]!)
      const show = `\\operatorname{tr}\\left(${tex.A}\\right)`
      return evaluation(diagonal.map((entry) => `(${entry})`).join('+'), show, (answer) => [
        step(
          'Sumar la diagonal',
          `\\operatorname{tr}A=${diagonal.map((entry, i) => (i ? factorLatex(latexOf(entry)) : latexOf(entry))).join('+')}=${answer}`,
        ),
      ])
    },
  },
  matrixForm(['rank', 'operaciones/rango', 'Rango', 'rango', matrixOf('1&2&3', '2&4&6', '1&0&1')]),
  {
    id: 'matpow',
    item: 'lineal/operaciones/potencia',
    title: 'Potencia de una matriz',
    fields: [math('A', 'Matriz A', matrixOf('1&1', '1&0')), math('n', 'Exponente n', '10')],
    build({ A = '', n = '' }, tex) {
      const entries = parseMatrixText(A, 'la matriz A')
      requireSquare(entries, 'La potencia')
      const exponent = parseInteger(n, 'el exponente')
      const request = { op: 'evaluate', expr: `(${matrixText(entries)})^(${exponent})` }
      return casSubmission(request, `${tex.A}^{${exponent}}`)
    },
  },
  {
    id: 'dot',
    item: 'lineal/vectores/producto escalar',
    title: 'Producto escalar',
    fields: vectorFields,
    build(values, tex) {
      const [u, v] = readVectors(values)
      const products = u.map(
        (entry, i) => `${factorLatex(latexOf(entry))}\\cdot ${factorLatex(latexOf(v[i]!))}`,
      )
      const sum = u.map((entry, i) => `(${entry})*(${v[i]})`).join('+')
      return evaluation(sum, `${tex.u}\\cdot ${tex.v}`, (answer) => [
        step(
          'Multiplicar y sumar',
          rows('u\\cdot v=u_1v_1+u_2v_2+\\cdots', `=${products.join('+')}`, `=${answer}`),
          'Componente por componente. Si da 0, los vectores son perpendiculares.',
        ),
      ])
    },
  },
  {
    id: 'cross',
    item: 'lineal/vectores/producto vectorial',
    title: 'Producto vectorial',
    fields: vectorFields,
    build(values, tex) {
      const [u, v] = readVectors(values)
      if (u.length !== 3) throw new FormulaError('El producto vectorial necesita vectores de 3 componentes.')
      const line = (vector: string[]) => vector.map(latexOf).join('&')
      const show = `${tex.u}\\times ${tex.v}`
      return evaluation(`cross([${u}],[${v}])`, show, (answer) => [
        step(
          'Escribir un determinante',
          `u\\times v=\\begin{vmatrix}\\vec\\imath&\\vec\\jmath&\\vec k\\\\${line(u)}\\\\${line(v)}\\end{vmatrix}`,
          'Se desarrolla por la primera fila, con los signos +, −, +.',
        ),
        step('Desarrollar', `u\\times v=${answer}`, 'El resultado es perpendicular a los dos vectores.'),
      ])
    },
  },
  {
    id: 'norm',
    item: 'lineal/vectores/norma',
    title: 'Norma de un vector',
    fields: [math('u', 'Vector u', '\\left(2,3,6\\right)')],
    build({ u = '' }, tex) {
      const entries = readVector(u, 'el vector u')
      const squares = entries.map(
        (entry) => `${factorLatex(latexOf(entry)).replace(/^(\\frac.*)$/, '\\left($1\\right)')}^2`,
      )
      const show = `\\left\\Vert ${tex.u}\\right\\Vert`
      return evaluation(`norm([${entries}])`, show, (answer) => [
        step(
          'Teorema de Pitágoras',
          rows(`\\left\\Vert u\\right\\Vert=\\sqrt{${squares.join('+')}}`, `=${answer}`),
        ),
      ])
    },
  },
  {
    id: 'rref',
    item: 'lineal/sistemas/Gauss-Jordan (rref)',
    title: 'Gauss-Jordan: reducir [A | b]',
    fields: systemFields,
    build(values, tex) {
      const { A, b } = readSystem(values)
      const expr = matrixText(A.map((row, i) => [...row, b[i]!]))
      return casSubmission(
        { op: 'matrix', sub: 'rref', expr },
        `\\operatorname{rref}\\left[\\,${tex.A}\\ \\middle|\\ ${tex.b}\\,\\right]`,
      )
    },
  },
  {
    id: 'linsolve',
    item: 'lineal/sistemas/sistema Ax=b',
    title: 'Sistema Ax = b',
    fields: systemFields,
    build(values, tex) {
      const { A, b } = readSystem(values)
      const { equations, unknowns } = systemEquations(A, b)
      const request = { op: 'solve', expr: equations.join(', '), var: unknowns.join(', ') }
      return casSubmission(request, `${tex.A}\\,\\vec{x}=${tex.b}`)
    },
  },
  {
    id: 'cramer',
    item: 'lineal/sistemas/regla de Cramer',
    title: 'Regla de Cramer',
    fields: systemFields,
    build: cramer,
  },
  {
    id: 'charpoly',
    item: 'lineal/espectral/polinomio característico',
    title: 'Polinomio característico',
    fields: [math('A', 'Matriz A', MATRIX)],
    build: characteristicPolynomial,
  },
  matrixForm(['eigenvals', 'espectral/valores propios', 'Valores propios', 'eigenvals']),
  matrixForm(['eigenvects', 'espectral/vectores propios', 'Vectores propios', 'eigenvects']),
  {
    id: 'diagonalize',
    item: 'lineal/espectral/diagonalizar',
    title: 'Diagonalizar: A = P·D·P⁻¹',
    fields: [math('A', 'Matriz A', MATRIX)],
    build: diagonalization,
  },
]

function cramer(values: Record<string, string>, tex: Record<string, string>): OperationSubmission {
  const { A, b } = readSystem(values)
  if (A.length !== A[0]!.length) {
    throw new FormulaError('Para la regla de Cramer, A debe ser cuadrada: tantas ecuaciones como incógnitas.')
  }
  const [matrix, side] = [A.map((row) => row.map(exactText)), b.map(exactText)]
  const { equations } = systemEquations(A, b)
  return {
    kind: 'cas',
    show: `${tex.A}\\,\\vec{x}=${tex.b}\\quad\\text{(Cramer)}`,
    command: `solve(${equations.join(', ')})`,
    async exec(run) {
      const determinant = (entries: string[][]) =>
        run({ op: 'matrix', sub: 'det', expr: matrixText(entries) })
      const whole = await determinant(matrix)
      if (whole.text === '0') {
        throw new FormulaError(
          'det(A) = 0: la regla de Cramer no se aplica (el sistema no tiene solución única).',
        )
      }
      const steps: StepRecord[] = [step('Determinante del sistema', `\\Delta=\\det A=${whole.latex}`)]
      const found: { text: string; latex: string }[] = []
      for (const column of matrix.keys()) {
        const replaced = await determinant(matrix.map((row, i) => row.with(column, side[i]!)))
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
      return {
        text: found.map(({ text }) => text).join(', '),
        latex: found.map(({ latex }, i) => `x_{${i + 1}}=${latex}`).join(',\\ '),
        steps,
      }
    },
  }
}

function characteristicPolynomial(
  { A = '' }: Record<string, string>,
  tex: Record<string, string>,
): OperationSubmission {
  const entries = parseMatrixText(A, 'la matriz A')
  requireSquare(entries, 'El polinomio característico')
  const shifted = matrixText(entries.map((row, i) => row.with(i, `(${row[i]})-lamda`)))
  return {
    kind: 'cas',
    show: `p(\\lambda)=\\det\\left(${tex.A}-\\lambda I\\right)`,
    command: `factor(det(${shifted}))`,
    bound: ['lamda'],
    async exec(run) {
      const expanded = await run({ op: 'matrix', sub: 'det', expr: shifted })
      const answer = await run({ op: 'factor', expr: expanded.text }).catch(() => expanded)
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

function diagonalization(
  { A = '' }: Record<string, string>,
  tex: Record<string, string>,
): OperationSubmission {
  const entries = parseMatrixText(A, 'la matriz A')
  requireSquare(entries, 'La diagonalización')
  const expr = matrixText(entries)
  return {
    kind: 'cas',
    show: `${tex.A}=P\\,D\\,P^{-1}`,
    command: `eigenvects(${expr})`,
    async exec(run) {
      const spectrum = await run({ op: 'matrix', sub: 'eigenvects', expr })
      const pairs = eigenpairs(spectrum.text)
      if (pairs.length < entries.length) {
        throw new FormulaError('A no es diagonalizable: le faltan vectores propios independientes.')
      }
      const P = matrixText(entries.map((_, i) => pairs.map(({ vector }) => vector[i]!)))
      const D = matrixText(pairs.map((_, i) => pairs.map(({ value }, j) => (i === j ? value : '0'))))
      const written = async (expr: string) => (await run({ op: 'evaluate', expr })).latex
      const latex = `P=${await written(P)},\\quad D=${await written(D)}`
      const why =
        'Las columnas de P son los vectores propios; en D, cada valor propio ocupa el lugar del suyo.'
      return {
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

function readSystem({ A: a = '', b: side = '' }: Record<string, string>) {
  const A = parseMatrixText(a, 'la matriz A')
  const column = parseMatrixText(side, 'el vector b')
  // A list such as 5, 1 is a column too.
  const b = column.length === 1 ? column[0]! : column.map((row) => row.join())
  if (b.length !== A.length || (column.length > 1 && column[0]!.length > 1)) {
    throw new FormulaError('b debe ser una columna con tantas filas como A.')
  }
  return { A, b }
}

function systemEquations(A: string[][], b: string[]) {
  const letters = ['x', 'y', 'z']
  const hasLetters = /[xyz]/.test(`${A} ${b}`) || A[0]!.length > letters.length
  const unknowns = A[0]!.map((_, i) => (hasLetters ? `x_${i + 1}` : letters[i]!))
  const equations = A.map(
    (row, i) => `${row.map((entry, j) => `(${entry})*${unknowns[j]}`).join('+')}=${b[i]}`,
  )
  return { equations, unknowns }
}

function readVector(text: string, label: string): string[] {
  const written = parseMatrixText(text, label)
  if (written.length > 1 && written[0]!.length > 1) {
    throw new FormulaError(`Escribe ${label} como una lista: (1, 2, 3).`)
  }
  return written.flat()
}

function readVectors({ u = '', v = '' }: Record<string, string>): [string[], string[]] {
  const vectors: [string[], string[]] = [readVector(u, 'el vector u'), readVector(v, 'el vector v')]
  if (vectors[0].length !== vectors[1].length) {
    throw new FormulaError('Los dos vectores deben tener el mismo número de componentes.')
  }
  return vectors
}

function requireSquare(entries: string[][], what: string) {
  if (entries.length === entries[0]!.length) return
  throw new FormulaError(`${what} solo existe para matrices cuadradas: escribe tantas filas como columnas.`)
}

/** 2.5 as (25/10): one decimal would make a determinant a decimal. */
const exactText = (text: string) =>
  text.replace(
    /(?<![\w.])(\d*)\.(\d+)(?![\w.])/g,
    (_, whole, decimals) => `(${whole}${decimals}/${10n ** BigInt(decimals.length)})`,
  )
