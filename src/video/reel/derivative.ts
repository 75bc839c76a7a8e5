import type { TypedLine } from '../kit/index.ts'

/** What the reel asks the CAS, and finds again in the history of the phone. */
export const DERIVATIVE = {
  keys: 'ddx x sq sin x enter',
  when: [0, 0.02, 0.42],
  input: '\\frac{d}{dx}\\left(x^2\\sin\\left(x\\right)\\right)',
  result: 'x\\left(x\\cos x+2\\sin x\\right)',
} satisfies TypedLine
