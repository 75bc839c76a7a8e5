import { type Dense, largestEntry } from '../../../domain/linear-algebra/dense.ts'
import { ApproxNumber, type Scalar } from '../../../engines/exact/fraction.ts'
import { isShownWhole } from '../../../engines/text/write-number.ts'
import { createStepList } from '../../../kit/steps.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import {
  type ExplainedStep,
  linesLatex,
  type MatrixMarks,
  matrixLatex,
  relationTo,
} from '../algebra/latex.ts'
import type { RowStep } from '../algebra/row-reduction.ts'
import type { MatricesApi } from '../state.ts'

type Typesetter = Pick<AppContext, 'renderLatex'>

/** A number or a matrix, in fractions or in decimals as the user has chosen. */
export function shown(api: MatricesApi, value: Scalar | FieldMatrix, marks?: MatrixMarks): string {
  const inMode = inChosenForm(api, value)
  return inMode instanceof FieldMatrix ? matrixLatex(inMode, marks) : inMode.toLatex()
}

/** The same after its sign: "= 4", or "≈ 3.41421". */
export function equalTo(api: MatricesApi, value: Scalar | FieldMatrix): string {
  const inMode = inChosenForm(api, value)
  return `${relationTo(inMode instanceof FieldMatrix ? inMode.a.flat() : [inMode])} ${shown(api, value)}`
}

function inChosenForm({ state }: MatricesApi, value: Scalar | FieldMatrix) {
  const inMode = (cell: Scalar) => {
    if (state.display === 'frac' || cell.isInt()) return cell
    const decimal = cell.toNumber()
    return decimal && Number.isFinite(decimal) ? new ApproxNumber(decimal) : cell
  }
  return value instanceof FieldMatrix ? value.map(inMode) : inMode(value)
}

/** What a kernel gave, without the traces that rounding leaves where there are zeros. */
export function decimalMatrix(X: Dense): FieldMatrix {
  const noise = 4e-16 * Math.max(X.length, X[0]!.length) * largestEntry(X)
  return new FieldMatrix(
    X.map((row) => row.map((entry) => new ApproxNumber(Math.abs(entry) < noise ? 0 : entry))),
  )
}

export const decimalLatex = (value: number) => new ApproxNumber(value).toLatex()

/** "= 4" or "≈ 3.41421". */
export const equalDecimal = (value: number) =>
  `${isShownWhole(value, 6) ? '=' : '\\approx'} ${decimalLatex(value)}`

/** The letter of a factor of L. One that L has itself gets a prime: D = PD'P⁻¹. */
export const besides = (L: string, factor: string) => (factor === L ? `${factor}'` : factor)

export const tick = (holds: boolean) => (holds ? '✓' : '✗')

/** One formula, or several that stand side by side as far as there is room. Each scrolls when it is too wide. */
export function formula({ renderLatex }: Typesetter, latex: string | readonly string[]): HTMLElement {
  const pieces = [latex].flat().map((piece) => {
    const el = h('.math')
    renderLatex(el, displayStyleLatex(piece))
    return el
  })
  return h('.mx-formula', {}, pieces)
}

/** Formulas with a comma after each but the last. */
export const listed = (pieces: string[]) =>
  pieces.map((piece, k) => (k < pieces.length - 1 ? `${piece},` : piece))

export const stepList = ({ ctx }: MatricesApi, steps: readonly ExplainedStep[]) =>
  createStepList(steps, lazyTypesetter(ctx))

/** The operations of an elimination, each with the matrix that it leaves. */
export function rowStepList(api: MatricesApi, steps: readonly RowStep[], aug?: number): HTMLElement {
  return stepList(
    api,
    steps.map((step) => ({ title: step.text, latex: linesLatex(rowStepLatex(api, step, aug)) })),
  )
}

/** The first step is the matrix as it was, and no operation. */
export const operationCount = ({ length }: readonly RowStep[]) =>
  length === 2 ? '1 operación elemental' : `${length - 1} operaciones elementales`

/** The operation, if there is one, and the matrix. */
export function rowStepLatex(api: MatricesApi, { opLatex, matrix, pivot }: RowStep, aug?: number): string[] {
  return [opLatex, shown(api, matrix, { aug, pivot })].filter(Boolean)
}

/** As much LaTeX as is typeset within a few frames. */
const AT_ONCE = 1500

/**
 * Typesets the first formulas of a list at once, and the others when they are about to be seen: an inverse of order 10
 * has a hundred steps of two hundred cells.
 */
export function lazyTypesetter(ctx: Typesetter): Typesetter {
  let spent = 0
  const waiting = new WeakMap<Element, () => void>()
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { target } of entries.filter((entry) => entry.isIntersecting)) {
        observer.unobserve(target)
        waiting.get(target)!()
      }
    },
    { scrollMargin: '200px' },
  )
  return {
    renderLatex(element, latex, display) {
      spent += latex.length
      if (spent <= AT_ONCE) return ctx.renderLatex(element, latex, display)
      // About its height, or all that wait would fit on the screen together.
      element.style.minBlockSize = `${latex.split('\\\\').length * (latex.includes('\\frac') ? 2 : 1.45)}em`
      waiting.set(element, () => {
        element.style.minBlockSize = ''
        ctx.renderLatex(element, latex, display)
      })
      observer.observe(element)
    },
  }
}
