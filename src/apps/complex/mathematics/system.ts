import type { ComplexNumber } from '../../../engines/complex/number.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { numeralNotes, settleText } from '../../../engines/tree/number-marks.ts'
import { evalComplexExpr } from '../../../kit/complex/compile.ts'
import type { ComplexState } from '../state.ts'
import type { ComplexMatrix } from './lu.ts'

/** Ax = b */
export interface System {
  A: ComplexMatrix
  b: ComplexNumber[]
}

/** Says why a cell will not do. `place` counts the cells row by row, each with its b at the end. */
export class CellFault extends Error {
  constructor(
    readonly place: number,
    message: string,
  ) {
    super(message)
  }
}

type Cells = ComplexState['matrix']

/** The cells that count, with their numbers read by one another, and what to say of that. Those of a larger matrix stay. */
export function settleCells({ n, ...all }: Cells): Cells & { notes: string[] } {
  const A = all.A.slice(0, n).map((row) => row.slice(0, n))
  const b = all.b.slice(0, n)
  const written = [...A.flat(), ...b]
  const settle = (text: string) => settleText(text, written).text
  return { A: A.map((row) => row.map(settle)), b: b.map(settle), n, notes: numeralNotes(written) }
}

/** An empty cell is 0. */
export function readSystem({ A, b, n }: Cells, angle: AngleUnit): System {
  function read(text: string, r: number, c: number): ComplexNumber {
    try {
      const z = evalComplexExpr(text.trim() || '0', undefined, { angle })
      if (!z.isFinite()) throw new Error('no finito')
      return z
    } catch (error) {
      const name = c < n ? `A(${r + 1},${c + 1})` : `b(${r + 1})`
      throw new CellFault(r * (n + 1) + c, `${name}: ${(error as Error).message}`)
    }
  }
  return {
    A: A.map((row, r) => row.map((text, c) => read(text, r, c))),
    b: b.map((text, r) => read(text, r, n)),
  }
}
