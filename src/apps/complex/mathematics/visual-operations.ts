import type { ComplexNumber } from '../../../engines/complex/number.ts'
import { cleanSum } from '../../../kit/complex/functions.ts'

/** An operation on the first numbers of the plane, and the figure that explains it. */
export interface VisualOp {
  label: string
  explanation: string
  takes: 1 | 2
  apply(z1: ComplexNumber, z2: ComplexNumber, n: number): ComplexNumber
  /** The corners of its dashed construction; without them, the arguments are compared by arcs. */
  construction?(z1: ComplexNumber, z2: ComplexNumber, result: ComplexNumber): ComplexNumber[]
}

export type VisualOpId = 'sum' | 'diff' | 'prod' | 'quot' | 'conj' | 'pow'

export const VISUAL_OPS: Record<VisualOpId, VisualOp> = {
  sum: {
    label: 'z₁ + z₂',
    explanation: 'Suma: regla del paralelogramo.',
    takes: 2,
    apply: cleanSum,
    construction: (z1, z2, result) => [z1, result, z2],
  },
  diff: {
    label: 'z₁ − z₂',
    explanation: 'Resta: vector de z₂ a z₁.',
    takes: 2,
    apply: (z1, z2) => cleanSum(z1, z2.neg()),
    construction: (z1, z2) => [z2, z1],
  },
  prod: {
    label: 'z₁ · z₂',
    explanation: 'Producto: módulos se multiplican, argumentos se suman.',
    takes: 2,
    apply: (z1, z2) => z1.mul(z2),
  },
  quot: {
    label: 'z₁ / z₂',
    explanation: 'Cociente: módulos se dividen, argumentos se restan.',
    takes: 2,
    apply: (z1, z2) => z1.div(z2),
  },
  conj: {
    label: 'conj(z₁)',
    explanation: 'Conjugado: reflexión en el eje real.',
    takes: 1,
    apply: (z1) => z1.conj(),
    construction: (z1, _, result) => [z1, result],
  },
  pow: {
    label: 'z₁ⁿ',
    explanation: 'Potencia: De Moivre (rⁿ, nθ).',
    takes: 1,
    apply: (z1, _, n) => z1.powInt(n),
  },
}

export const VISUAL_OP_IDS = Object.keys(VISUAL_OPS) as VisualOpId[]

/** A round length near six pixels: what dragged numbers are multiples of. */
export function snapStep(pixelsPerUnit: number): number {
  const length = 6 / pixelsPerUnit
  const power = 10 ** Math.floor(Math.log10(length))
  return length / power > 5 ? 5 * power : power
}
