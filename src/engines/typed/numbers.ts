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
  const inDegrees = options.unit === 'degrees'
  const [radians, marked] = (inDegrees && RADIANS.exec(text)) || []
  const sum = inDegrees && !radians ? plainDegrees(text) : marked ? text.replace(marked, '') : text
  const formula = readFormula(sum ?? '', [], { angle: angleInUse() })
  const value = (formula.ok ? formula.fn() : Number.NaN) * (radians ? 180 / Math.PI : 1)
  return Number.isFinite(value) ? value : null
}

/** 7π/6 and 1,2 rad: nobody writes degrees with π, but for those of 180/π. */
const RADIANS = /(?:\b|\d)(rad(?:ianes)?)\s*$|(?<!\/\s*\(?\s*)(?:π|(?<!\p{L})pi(?!\p{L}))/iu

/** A typed end of an interval: a number, or `∞`, `-oo`, `inf`. */
export function readBound(text: string): number | null {
  const sign = /^\s*([+−-]?)\s*(?:∞|oo|inf|infinito|infinity)\s*$/i.exec(text)?.[1]
  if (sign === undefined) return readNumber(text)
  return sign === '' || sign === '+' ? Number.POSITIVE_INFINITY : Number.NEGATIVE_INFINITY
}
