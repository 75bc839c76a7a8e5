/** Single angles in degrees: their sexagesimal form, and where they fall on the circle. */

/** Degrees, minutes and seconds of the size of an angle. */
export interface Dms {
  d: number
  m: number
  s: number
  sign: 1 | -1
}

/** To the hundredth of a second, with 60″ carried into the minutes. What rounds to nothing is not negative. */
export function splitDms(degrees: number): Dms {
  const size = Math.abs(degrees)
  const hundredths = Math.round((size % 1) * 360_000)
  const d = Math.floor(size) + Math.floor(hundredths / 360_000)
  const m = Math.floor(hundredths / 6000) % 60
  const s = (hundredths % 6000) / 100
  return { d, m, s, sign: degrees < 0 && d + m + s > 0 ? -1 : 1 }
}

export function formatDms(degrees: number): string {
  const { d, m, s, sign } = splitDms(degrees)
  return `${sign < 0 ? '−' : ''}${d}° ${m}′ ${s}″`
}

/** The same angle in [0°, 360°). What only rounding keeps from a whole degree is that degree: 18π rad is 0°. */
export function normalizeDegrees(degrees: number): number {
  const rest = degrees % 360
  const whole = Math.round(rest)
  const turned = Math.abs(rest - whole) <= Math.min(1e-6, 1e-14 * Math.abs(degrees)) ? whole : rest
  return turned < 0 ? (turned + 360) % 360 : Math.abs(turned) % 360
}

export interface QuadrantInfo {
  /** 0 on an axis. */
  q: 0 | 1 | 2 | 3 | 4
  axis?: string
}

export function quadrantOf(degrees: number): QuadrantInfo {
  const quarters = normalizeDegrees(degrees) / 90
  if (Number.isInteger(quarters)) return { q: 0, axis: AXES[quarters] }
  return { q: Math.ceil(quarters) as QuadrantInfo['q'] }
}

const AXES = ['eje x positivo', 'eje y positivo', 'eje x negativo', 'eje y negativo']

/** The angle between the terminal side and the x axis, from 0° to 90°. */
export function referenceAngle(degrees: number): number {
  const turned = normalizeDegrees(degrees)
  return Math.min(turned, Math.abs(turned - 180), 360 - turned)
}
