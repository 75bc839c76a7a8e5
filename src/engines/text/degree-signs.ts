import type { AngleUnit } from '../engine.ts'
import { functionAliases, trigFunctionNames } from '../tree/names.ts'

/** A function's body, which is kept with (30*tvDeg) for 30°, as it was typed. */
export const withDegreeSigns = (body: string): string =>
  body.replace(/(?<!\w)\(([\w.]+)\*tvDeg\)/g, '$1°').replaceAll('*tvDeg', '°')

/**
 * A remark on sin(30) and 5∠30 in radians, where thirty are nearly five turns, and on sin(π/6) in degrees: whoever writes
 * that mostly means the other unit.
 */
export function doubtfulAngle(text: string, unit: AngleUnit): string[] {
  const calls = text.replace(/∠([\d.]+)/g, '∠($1)').matchAll(unit === 'rad' ? CALL_OF_DEGREES : CALL_OF_PI)
  const found = [...calls].find(
    ([, name = '']) => name === '∠' || trigFunctionNames.has(functionAliases.get(name) ?? name),
  )
  if (!found) return []
  const angle = found[2]!.replace('pi', 'π').replace('*', '')
  const [meant, taken] = unit === 'rad' ? ['°', ' rad'] : [' rad', unit === 'deg' ? '°' : ' gra']
  return [`Son ${angle}${taken}, no ${angle}${meant}`]
}

const CALL_OF_DEGREES = /(?<![A-Za-z])([A-Za-z]+|∠)\((-?\d\d+(?:\.\d+)?)\)/g
const CALL_OF_PI = /(?<![A-Za-z])([A-Za-z]+|∠)\((-?(?:[\d.]+\*?)?pi(?:\/\d+)?)\)/g
