import type { ComplexNumber } from '../../../engines/complex/number.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { evalComplexExpr } from '../../../kit/complex/compile.ts'
import { parseComplexExpr } from '../../../kit/complex/parser.ts'
import { textInput } from '../../../kit/frames/controls.ts'
import {
  createCasPanel,
  markFault,
  runCas,
  type TgTab,
  tgButton,
  tgError,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSelect,
} from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { complexEigenvalues } from '../mathematics/eigenvalues.ts'
import { type ComplexMatrix, complexLU, determinant, invert, solve } from '../mathematics/lu.ts'
import { type ComplexTabContext, MAX_SIZE, MAX_TEXT } from '../state.ts'
import { toCasText } from '../writing/cas-text.ts'
import { decimalLatex } from '../writing/forms.ts'
import { casAnswer } from './cards.ts'

const SIZES = Array.from({ length: MAX_SIZE }, (_, k) => [String(k + 1), `${k + 1}×${k + 1}`] as const)

/** Determinant, inverse, system and eigenvalues of a complex matrix. */
export function createComplexMatrixTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.matrix
  const out = createCasPanel()
  const grid = h('.cx-grid')
  const size = tgSelect('Tamaño', SIZES, String(saved.n), resize)
  size.control!.ariaLabel = 'Tamaño n'
  /** What the answer in sight is to, and the angle unit in which the cells were read for it. */
  let answered: { run(): void; angle: string } | undefined

  const numeric = MATRIX_OPERATIONS.map(({ button, label, title = label, answer }) =>
    operation(button, title, label, (A, b) => {
      const { latex, warning, note } = answer(A, b)
      out.show(tgLatex(ctx, latex, true), warning && h('p.warning', {}, warning), tgNote(note))
    }),
  )
  const exact = operation('λ exactos', 'Autovalores exactos con el CAS', 'Autovalores exactos (CAS)', () => {
    const write = (text: string) => toCasText(parseComplexExpr(text.trim() || '0'), new Map(), api.getAngle())
    const expr = `[${saved.A.map((row) => `[${row.map(write).join(',')}]`).join(',')}]`
    out.run(
      api.cas,
      async (cas) => {
        const result = await runCas(cas, { op: 'matrix', sub: 'eigenvals', expr })
        return result.ok ? casAnswer(ctx, result) : tgError(result.error)
      },
      'Calculando con el CAS…',
    )
  })
  const operations = [...numeric, exact]

  function operation(
    button: string,
    title: string,
    label: string,
    show: (A: ComplexMatrix, b: ComplexNumber[]) => void,
  ) {
    function run() {
      answered = { run, angle: api.getAngle() }
      api.expectAnswer()
      try {
        const A = saved.A.map((row, r) => row.map((text, c) => readCell(text, r, c)))
        show(
          A,
          saved.b.map((text, r) => readCell(text, r, saved.n)),
        )
      } catch (error) {
        out.show(tgError((error as Error).message))
      }
    }
    return { label, run, button: tgButton(button, run, { title }) }
  }

  /** Column n is b. */
  function readCell(text: string, r: number, c: number): ComplexNumber {
    try {
      const z = evalComplexExpr(text.trim() || '0', undefined, { angle: api.getAngle() })
      if (!z.isFinite()) throw new Error('no finito')
      return z
    } catch (error) {
      markFault(grid.querySelectorAll('input')[r * (saved.n + 1) + c]!)
      throw new Error(`${c < saved.n ? `A(${r + 1},${c + 1})` : `b(${r + 1})`}: ${(error as Error).message}`)
    }
  }

  function changed() {
    answered = undefined
    out.show()
    api.persist()
  }

  function cell(texts: string[], at: number, label: string) {
    const input = textInput(label, texts[at]!, { class: 'tg-in', maxlength: MAX_TEXT })
    input.addEventListener('input', () => {
      texts[at] = input.value
      changed()
    })
    return input
  }

  function resize(chosen: string) {
    const n = Number(chosen)
    const places = [...Array(n).keys()]
    saved.n = n
    saved.A = places.map((r) => places.map((c) => saved.A[r]?.[c] ?? (r === c ? '1' : '0')))
    saved.b = places.map((r) => saved.b[r] ?? '0')
    size.set(chosen)
    grid.style.setProperty('--size', chosen)
    tgFill(
      grid,
      saved.A.flatMap((row, r) => [
        ...places.map((c) => cell(row, c, `A fila ${r + 1} columna ${c + 1}`)),
        h('span', { 'aria-hidden': 'true' }, '│'),
        cell(saved.b, r, `b fila ${r + 1}`),
      ]),
    )
    changed()
  }
  resize(String(saved.n))

  return {
    el: h(
      '.cx-matrix',
      {},
      h('.cx-pair', {}, size, tgNote('Entradas como 2+3i, 1∠45°, e^(iπ/3)')),
      grid,
      tgRow(operations.map(({ button }) => button)),
      out.el,
    ),
    render: () => answered && answered.angle !== api.getAngle() && answered.run(),
    compute: operations[2]!.run,
    menu: () => [...operations, optionsMenu('Tamaño', SIZES, resize)],
  }
}

interface Operation {
  button: string
  /** In the menu, and on the button where it has no title of its own. */
  label: string
  title?: string
  /** Throws the sentence to show when there is no such result. */
  answer(A: ComplexMatrix, b: ComplexNumber[]): { latex: string; note: string; warning?: string | false }
}

export const MATRIX_OPERATIONS: Operation[] = [
  {
    button: 'det A',
    label: 'Determinante',
    answer(A) {
      const lu = complexLU(A)
      const [sign, parity] = lu.sign < 0 ? ['−', 'número impar'] : ['+', 'número par']
      return {
        latex: `\\det A = ${decimalLatex(determinant(lu), 8)}`,
        note: lu.singular
          ? 'Un pivote se anula: la matriz es singular.'
          : `Por LU con pivoteo parcial: det A = ${sign}∏ uᵢᵢ (${parity} de intercambios de filas). Coste O(n³).`,
      }
    },
  },
  {
    button: 'A⁻¹',
    label: 'Inversa',
    answer(A) {
      const { inverse, residual } = invert(A)
      return {
        latex: `A^{-1} = ${matrixLatex(inverse)}`,
        note: `Comprobación: ‖A·A⁻¹ − I‖ ≈ ${writeNumber(residual, 2).text}`,
      }
    },
  },
  {
    button: 'Ax = b',
    title: 'Resolver el sistema',
    label: 'Resolver Ax = b',
    answer: (A, b) => ({
      latex: `\\mathbf{x} = ${matrixLatex(solve(complexLU(A), b).map((z) => [z]))}`,
      note: 'Sustitución progresiva (Ly = Pb) y regresiva (Ux = y) tras la factorización PA = LU.',
    }),
  },
  {
    button: 'λ (num.)',
    title: 'Autovalores numéricos (QR)',
    label: 'Autovalores (numéricos)',
    answer(A) {
      const { values, inexact } = complexEigenvalues(A)
      const equals = inexact ? '\\approx' : '='
      return {
        latex: values.map((z, k) => `\\lambda_{${k + 1}} ${equals} ${decimalLatex(z, 8)}`).join(',\\quad '),
        note: 'QR con desplazamientos de Wilkinson sobre la forma de Hessenberg (válido para cualquier n).',
        warning:
          inexact &&
          'Hay autovalores muy próximos (quizá uno múltiple) o muy pequeños frente a la matriz: sus cifras son inexactas. Usa «λ exactos».',
      }
    },
  },
]

const matrixLatex = (rows: ComplexMatrix) =>
  `\\begin{bmatrix}${rows.map((row) => row.map((z) => decimalLatex(z, 6)).join(' & ')).join(' \\\\ ')}\\end{bmatrix}`
