import { ApproxNumber, type Scalar } from '../../../engines/exact/fraction.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import { normalizeCasText } from '../../../engines/text/command-bridge.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import { parseNumberText } from '../../../kit/frames/math-text.ts'
import { hasSplitNumber, parseCell } from '../algebra/cell.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { matrixLatex } from '../algebra/latex.ts'
import { refuseOversize } from '../algebra/size.ts'
import { DECIMAL_MARK, type MatrixLibrary } from './library.ts'

/** A matrix of the library, read. What is shown, computed and sent to the algebra engine all come from this reading. */
export interface MatrixOperand {
  name: string
  kind: 'exact' | 'real' | 'symbolic'
  /** Null when a cell holds a letter or is not real. */
  mat: FieldMatrix | null
  /** As the algebra engine reads it. */
  text: string
  latex: string
}

export function loadMatrixOperand(library: MatrixLibrary, name: string): MatrixOperand {
  const record = library[name]
  if (!record) throw new Error(`La matriz ${name} no existe. Créala en el Editor.`)
  const cells = record.cells.map((row, i) =>
    row.map((typed, j) => {
      const cell = readCell(typed.trim() || '0')
      if (!cell)
        throw new Error(
          `No entiendo «${typed.trim().slice(0, 40)}» en la fila ${i + 1}, columna ${j + 1} de ${name}.`,
        )
      return cell
    }),
  )
  const values = cells.map((row) => row.flatMap(({ value }) => value ?? []))
  refuseOversize(values.flat())
  const mat = cells.flat().every(({ value }) => value) ? new FieldMatrix(values) : null
  return {
    name,
    kind: !mat ? 'symbolic' : mat.exact ? 'exact' : 'real',
    mat,
    text: `[${cells.map((row) => `[${row.map(({ text }) => text)}]`)}]`,
    latex: matrixLatex(mat ?? cells.map((row) => row.map(({ text }) => textToLatex(text) ?? text))),
  }
}

export function requireNumericMatrix(library: MatrixLibrary, name: string): FieldMatrix {
  const { mat } = loadMatrixOperand(library, name)
  if (!mat) throw new Error(`La matriz ${name} tiene símbolos, y este cálculo necesita números reales.`)
  return mat
}

function readCell(typed: string): { value?: Scalar; text: string } | undefined {
  if (hasSplitNumber(typed)) return undefined
  if (typed.startsWith(DECIMAL_MARK)) {
    const decimal = parseNumberText(typed.slice(1))
    return decimal === null ? undefined : { value: new ApproxNumber(decimal), text: String(decimal) }
  }
  const exact = parseCell(typed)
  if (exact) return { value: exact, text: String(exact) }
  const pointed = withDecimalPoints(typed)
  if (!pointed || !/[\p{L}√^]/u.test(typed)) return undefined
  const number = evaluateCellNumber(pointed)
  // a11 is one name, as in a textbook, and not a·11.
  const text = toCasText(normalizeCasText(pointed.replace(/(?<![\w.])([A-Za-z])(\d+)\b/g, '$1_$2')))
  if (number !== null) return { value: new ApproxNumber(number), text }
  return /[A-Za-z]/.test(text) && !/[[\]{};=<>]|\boo\b/.test(text) && textToLatex(text) ? { text } : undefined
}

/** sin(pi) and sqrt(2)^2-2 are 0, where doubles leave a trace that would count in a rank. */
function evaluateCellNumber(text: string): number | null {
  const value = parseNumberText(text)
  const cancels = /(sin|sen|cos|tan).*(pi|π|°)|[\d)]\s*[-+−]/.test(text) && !/\d[eE]-|\^\(?-/.test(text)
  return value !== null && cancels && Math.abs(value) < 1e-14 ? 0 : value
}

/** A comma is decimal, but for those between the arguments of a function that takes two. Undefined when it is neither. */
function withDecimalPoints(text: string): string | undefined {
  const separating: boolean[] = []
  let written = ''
  for (const [at, sign] of text.split('').entries()) {
    if (sign === '(') separating.push(/(log|root|nthRoot|nCr|nPr|m[aá]x|m[ií]n|mod)\s*$/.test(written))
    if (sign === ')') separating.pop()
    const isDecimal = sign === ',' && !separating.at(-1)
    if (isDecimal && !(/(?<![\d.])\d+$/.test(written) && /\d/.test(text[at + 1] ?? ''))) return undefined
    written += isDecimal ? '.' : sign
  }
  return written
}
