import type { AngleUnit } from '../engine.ts'
import { functionAliases, trigFunctionNames } from '../tree/names.ts'

/** A function's body, which is kept with (30*tvDeg) for 30°, as it was typed. */
export const withDegreeSigns = (body: string): string =>
  body.replace(/(?<!\w)\(([\w.]+)\*tvDeg\)/g, '$1°').replaceAll('*tvDeg', '°')

/** A remark on sin(30) in radians, where thirty are nearly five turns: whoever writes that mostly means degrees. */
export function doubtfulRadians(text: string, unit: AngleUnit): string[] {
  const calls = unit === 'rad' ? [...text.matchAll(/(?<![A-Za-z])([A-Za-z]+)\((-?\d\d+(?:\.\d+)?)\)/g)] : []
  const found = calls.find(([, name = '']) => trigFunctionNames.has(functionAliases.get(name) ?? name))
  return found ? [`Son ${found[2]} rad, no ${found[2]}°`] : []
}
