import { angleInUse } from '../numeric/angle-in-use.ts'
import { readFormula } from '../numeric/formula.ts'
import { plainDegrees } from './degrees.ts'
import { type NumberOptions, readNumeral } from './numerals.ts'

/**
 * What is typed into a field for a number: all that `readNumeral` takes, and arithmetic such as `√2/2`, `log(50)` or
 * `5 cos(60)`, in the angle unit in use. Null when it is no number, or no finite one. It brings the expression library,
 * which not every app needs.
 */
export function readNumber(text: string, options: NumberOptions = {}): number | null {
  const written = readNumeral(text, options)
  if (written !== null) return written
  const sum = options.unit === 'degrees' ? plainDegrees(text) : text
  const formula = readFormula(sum ?? '', [], { angle: angleInUse() })
  const value = formula.ok ? formula.fn() : Number.NaN
  return Number.isFinite(value) ? value : null
}

/** A typed end of an interval: a number, or `∞`, `-oo`, `inf`. */
export function readBound(text: string): number | null {
  const sign = /^\s*([+−-]?)\s*(?:∞|oo|inf|infinito|infinity)\s*$/i.exec(text)?.[1]
  if (sign === undefined) return readNumber(text)
  return sign === '' || sign === '+' ? Number.POSITIVE_INFINITY : Number.NEGATIVE_INFINITY
}
