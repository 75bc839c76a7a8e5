import { expandAt, readFunction } from './model.ts'
import { remainders } from './remainder.ts'

function allDegrees(text: string) {
  const model = expandAt(readFunction(text), 0.5)
  return () => remainders(model, -0.5, 1.5)
}

/** The mathematics of one update of the panel, without its typesetting. */
export default {
  'bounds and errors of 41 degrees, e^(sin x)·atan x': allDegrees('e^(sin(x))*atan(x)'),
  'bounds and errors of 41 degrees, sin(x)/x': allDegrees('sin(x)/x'),
}
