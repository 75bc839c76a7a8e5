import { sameDimension } from '../dimensions.ts'
import { findUnit } from '../units/unit.ts'

/**
 * Measures of several units with a blank between their parts, as 1 h 30 min has them: 1h30, 1:30 h, 3min20s, 1m80cm. LaTeX has
 * another `blank`.
 */
export const partedMeasures = (text: string, blank = ' '): string =>
  text
    .replace(CLOCK, (_, hours, ...minutes) => [hours, 'h', minutes.find(Boolean), 'min'].join(blank))
    .replace(TOGETHER, (unit, next) => (areParts(unit, next) ? unit + blank : unit))

const CLOCK =
  /(?<![\p{L}\d:.,])(\d+)(?::([0-5]\d)(?: |\\,)?h|h([0-5]?\d)(?:(?: |\\,)?min)?)(?![\p{L}\d:.,/^²³])/gu

const TOGETHER = /(?<=\d)\p{L}+(?=(?![23](?: |\\,))\d+(?:[.,]\d+)?(?: |\\,)?(\p{L}+))/gu

/** But 2m3s is m³·s, as 3m2 cm is m²·cm, and 2t3g may have a t and a g that are no units. */
function areParts(unit: string, next: string): boolean {
  const [one, other] = [unit, next].map(findUnit)
  return (
    !!one && !!other && one !== other && unit.length + next.length > 2 && sameDimension(one.dim, other.dim)
  )
}
