import type { ComplexNumber } from '../../../engines/complex/number.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { complexEigenvalues } from '../mathematics/eigenvalues.ts'
import { type ComplexMatrix, complexLU, determinant, invert, solve } from '../mathematics/lu.ts'
import type { System } from '../mathematics/system.ts'
import { decimalLatex, decimalSign } from './forms.ts'

/** What is worked out in numbers, and how it is told. */
interface Operation {
  button: string
  /** In the menu, and on the button where it has no title of its own. */
  label: string
  title?: string
  /** Throws the sentence to show when there is no such result. */
  answer(system: System): { latex: string; note: string; warning?: string | false }
}

export const MATRIX_OPERATIONS: Operation[] = [
  {
    button: 'det A',
    label: 'Determinante',
    answer({ A }) {
      const lu = complexLU(A)
      const det = determinant(lu)
      const [sign, parity] = lu.sign < 0 ? ['−', 'número impar'] : ['+', 'número par']
      return {
        latex: `\\det A ${decimalSign(det, 8)} ${decimalLatex(det, 8)}`,
        note: lu.singular
          ? 'Un pivote se anula: la matriz es singular.'
          : `Por LU con pivoteo parcial: det A = ${sign}∏ uᵢᵢ (${parity} de intercambios de filas). Coste O(n³).`,
      }
    },
  },
  {
    button: 'A⁻¹',
    label: 'Inversa',
    answer({ A }) {
      const { inverse, residual } = invert(A)
      return {
        latex: `A^{-1} ${matrixLatex(inverse)}`,
        note: `Comprobación: ‖A·A⁻¹ − I‖ ≈ ${writeNumber(residual, 2).text}`,
      }
    },
  },
  {
    button: 'Ax = b',
    title: 'Resolver el sistema',
    label: 'Resolver Ax = b',
    answer: ({ A, b }) => ({
      // b may be that of another A.
      latex: `A\\mathbf{x} ${columnLatex(b)}:\\quad \\mathbf{x} ${columnLatex(solve(complexLU(A), b))}`,
      note: 'Sustitución progresiva (Ly = Pb) y regresiva (Ux = y) tras la factorización PA = LU.',
    }),
  },
  {
    button: 'λ (num.)',
    title: 'Autovalores numéricos (QR)',
    label: 'Autovalores (numéricos)',
    answer({ A }) {
      const { values, inexact } = complexEigenvalues(A)
      const sign = (z: ComplexNumber) => (inexact ? '\\approx' : decimalSign(z, 8))
      return {
        latex: values.map((z, k) => `\\lambda_{${k + 1}} ${sign(z)} ${decimalLatex(z, 8)}`).join(',\\quad '),
        note: 'QR con desplazamientos de Wilkinson sobre la forma de Hessenberg (válido para cualquier n).',
        warning:
          inexact &&
          'Hay autovalores muy próximos (quizá uno múltiple) o muy pequeños frente a la matriz: sus cifras son inexactas. Usa «λ exactos».',
      }
    },
  },
]

const columnLatex = (column: ComplexNumber[]) => matrixLatex(column.map((z) => [z]))

/** After its sign. */
function matrixLatex(rows: ComplexMatrix): string {
  const sign = rows.flat().every((z) => decimalSign(z, 6) === '=') ? '=' : '\\approx'
  const lines = rows.map((row) => row.map((z) => decimalLatex(z, 6)).join(' & '))
  return `${sign} \\begin{bmatrix}${lines.join(' \\\\ ')}\\end{bmatrix}`
}
