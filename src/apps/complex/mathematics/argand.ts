import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { cleanComplex } from '../../../kit/complex/functions.ts'
import { type ComplexState, MAX_POINTS } from '../state.ts'
import { VISUAL_OPS, type VisualOp } from './visual-operations.ts'

export interface ArgandScene {
  numbers: ComplexNumber[]
  selected: number
  op: VisualOp
  /** The exponent of the power. */
  n: number
  /** None when an operand is missing. */
  result?: ComplexNumber
}

/** The numbers of the plane, one of them selected. `saved` is the live record. */
export function createArgandNumbers(saved: ComplexState['argand']) {
  let selected = 0
  const numbers = () => saved.points.map(({ re, im }) => complex(re, im))
  function place(k: number, z: ComplexNumber, typed = '') {
    const { re, im } = cleanComplex(z)
    saved.points[k] = { re, im, typed }
    selected = k
  }
  return {
    place,
    /** The names z1, z2 … by which other tabs know them. */
    byName: () => new Map(numbers().map((z, k) => [`z${k + 1}`, z])),
    scene(): ArgandScene {
      const [all, op, { n }] = [numbers(), VISUAL_OPS[saved.op], saved]
      const result = all.length >= op.takes ? cleanComplex(op.apply(all[0]!, all[1]!, n)) : undefined
      return { numbers: all, selected, op, n, result }
    },
    select(k: number) {
      selected = k
    },
    remove(k: number) {
      saved.points.splice(k, 1)
      selected = 0
    },
    /** False when there are as many as there may be. */
    add(): boolean {
      const count = saved.points.length
      if (count < MAX_POINTS) place(count, complex(-1 - 0.5 * count, 1))
      return count < MAX_POINTS
    },
  }
}
