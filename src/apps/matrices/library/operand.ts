import { ApproxNumber, type Scalar } from '../../../engines/exact/fraction.ts'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import { settleFields } from '../../../engines/tree/number-marks.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { matrixLatex, relationTo } from '../algebra/latex.ts'
import { parseCell } from '../algebra/polynomial.ts'
import { refuseOversize } from '../algebra/size.ts'
import { DECIMAL_MARK, type MatrixLibrary } from './library.ts'

/** A matrix of the library, read. What is shown, computed and sent to the algebra engine all come from this reading. */
export interface MatrixOperand {
  name: string
  kind: 'exact' | 'real' | 'symbolic'
  /** Null when a cell holds a letter or is not real. */
  mat: FieldMatrix | null
  /** As the algebra engine reads it, and the cells of each row. */
  text: string
  rows: string[][]
  /** As it was typed, after its sign: "= [√2 1]". */
  latex: string
  /** How numbers such as 1.500 were read. */
  notes: string[]
}

export function loadMatrixOperand(library: MatrixLibrary, name: string): MatrixOperand {
  const record = library[name]
  if (!record) throw new Error(`La matriz ${name} no existe. Créala en el Editor.`)
  const texts = Object.fromEntries(record.cells.flat().entries())
  const results = Object.entries(texts).filter(([, text]) => text.startsWith(DECIMAL_MARK))
  const { fields, notes } = settleFields(texts, Object.fromEntries(results))
  const cells = record.cells.map((row, i) =>
    row.map((_, j) => {
      const typed = fields[i * row.length + j]!
      const cell = readCell(typed.trim() || '0')
      if (cell) return cell
      const place = `en la fila ${i + 1}, columna ${j + 1} de ${name}.`
      const advice = typed.includes('=') ? ' Un sistema de ecuaciones se escribe en «Sistemas».' : ''
      throw new Error(`No entiendo «${typed.trim().slice(0, 40)}» ${place}${advice}`)
    }),
  )
  const values = cells.map((row) => row.flatMap(({ value }) => value ?? []))
  refuseOversize(values.flat())
  const rows = cells.map((row) => row.map(({ text }) => text))
  // A root stays one on the screen: only a saved decimal has lost its digits.
  const written = cells.map((row) =>
    row.map(({ value, text }) => {
      if (value?.exact) return value
      return Number.isFinite(Number(text)) ? new ApproxNumber(Number(text)) : (textToLatex(text) ?? text)
    }),
  )
  const mat = cells.flat().every(({ value }) => value) ? new FieldMatrix(values) : null
  return {
    name,
    kind: !mat ? 'symbolic' : mat.exact ? 'exact' : 'real',
    mat,
    text: `[${rows.map((row) => `[${row}]`)}]`,
    rows,
    latex: `${relationTo(written.flat())} ${matrixLatex(written)}`,
    notes,
  }
}

/** A vector b for a matrix with so many rows. */
export function loadColumn(library: MatrixLibrary, name: string, length: number): MatrixOperand {
  const b = loadMatrixOperand(library, name)
  const { length: columns } = b.rows[0]!
  if (columns > 1) throw new Error(`b debe ser una sola columna (${name} tiene ${columns}).`)
  if (b.rows.length !== length) throw new Error(`b debe tener ${length} filas (tiene ${b.rows.length}).`)
  return b
}

export const requireNumericMatrix = (library: MatrixLibrary, name: string): FieldMatrix =>
  numbersOf(loadMatrixOperand(library, name))

export function numbersOf({ name, mat }: MatrixOperand): FieldMatrix {
  if (!mat) throw new Error(`La matriz ${name} tiene símbolos, y este cálculo necesita números reales.`)
  return mat
}

/** A number, or what the algebra engine makes of a text with letters; undefined for what cannot be read. */
export function readCell(typed: string): { value?: Scalar; text: string } | undefined {
  // Elsewhere `y = 2x` is 2x; in a matrix it is an equation that went astray.
  if (typed.includes('=')) return undefined
  if (typed.startsWith(DECIMAL_MARK)) {
    const decimal = readNumber(typed.slice(1))
    return decimal === null ? undefined : { value: new ApproxNumber(decimal), text: String(decimal) }
  }
  const exact = parseCell(typed)
  if (exact) return { value: exact, text: String(exact) }
  // As a variable, i stays whole and reaches the algebra engine, for which it is the imaginary unit.
  const formula = readFormula(typed, ['i'], { parameters: 'free' })
  if (!formula.ok) return undefined
  const text = formula.casText
  if (formula.uses.length || formula.params.length) return { text }
  const value = formula.fn(0)
  if (Number.isFinite(value)) return { value: new ApproxNumber(isRoundedZero(value, text) ? 0 : value), text }
  return Number.isNaN(value) && text.includes('sqrt') ? { text } : undefined
}

/** sin(pi) and sqrt(2)^2-2 are 0, where doubles leave a trace that would count in a rank. */
function isRoundedZero(value: number, text: string): boolean {
  const mayCancel = /(sin|cos|tan).*pi|[\d)]\s*[-+]/.test(text)
  const hasSmallTerms = /\de-|(\^\s*\(?|exp\()-|0{6}/.test(text)
  return Math.abs(value) < 1e-14 && mayCancel && !hasSmallTerms
}
