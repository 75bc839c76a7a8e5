import { readNumber } from '../../engines/numeric/formula.ts'
import { parseDms } from './angles.ts'

/**
 * What a field in degrees holds: `30`, `30°`, `40°30'`, `-12 30`, `360/7`, `90° - 12°30'`. Null when it is no finite
 * angle. `readNumber` is no reader for such a field: it turns a degree sign into radians.
 */
export function readDegrees(text: string): number | null {
  const plain = parseDms(text)
  if (plain !== null) return plain
  const typed = text.replace(/deg/gi, '°')
  if (!/[°º'′’"″”]|\d\s+\d/.test(typed)) return readNumber(text)
  // Inside a function, as in sin(30°), a marked angle would not stand for its number of degrees.
  if (/\p{L}/u.test(typed.replaceAll('º', ''))) return null
  const sum = typed.replace(/\)\s*[°º]/g, ')').replace(ANGLE, (angle) => `(${parseDms(angle) ?? '0/0'})`)
  return readNumber(sum)
}

const ANGLE = /[\d.,][\d.,\s°º'′’"″”]*/g
