import { formatDecimal, formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { type ElectricUnit, parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'

export const UNITS = { R: 'Ω', L: 'H', C: 'F' } as const
export type PartKind = keyof typeof UNITS

/** The name of a part with what is to be lowered marked: "R_i1". */
export const withIndex = (name: string): string => name.replace(/^([a-z])(\w)/i, '$1_$2')

/** A value with its prefix, and with its `unit` if the user likes. The error names it by the noun phrase. */
export function readFilterValue(text: string, noun: string, unit?: ElectricUnit): number {
  try {
    return parseElectricValue(text, unit)
  } catch (error) {
    const reason = text.trim() ? (error as Error).message.replace(/^No/, 'no') : 'falta su valor.'
    throw new Error(`Revisa ${noun}: ${reason}`)
  }
}

/** For a field: "4,7k". */
export const formatInputValue = (value: number): string => formatEngineering(value, '', 3).replace(' ', '')

export const formatHertz = (f: number | null): string => formatEngineering(f ?? Number.NaN, 'Hz')

/** With digits enough for their difference: to four, both edges of a narrow band would be its centre. */
export function formatEdges(edges: readonly (number | null)[]): string[] {
  const [low, high] = edges
  const digits = low && high ? clamp(3 + Math.floor(Math.log10(high / (high - low))), 4, 12) : 4
  return edges.map((f) => formatEngineering(f ?? Number.NaN, 'Hz', digits))
}

export const formatSeconds = (t: number | null): string => formatEngineering(t ?? Number.NaN, 's')

/** Less than a thousandth of a decibel is none. */
export const formatDecibels = (level: number, digits = 4): string =>
  `${formatDecimal(Math.abs(level) < 1e-3 ? 0 : level, digits)} dB`
export const formatDegrees = (angle: number): string => `${formatDecimal(tidy(angle))}°`

export function formatRelativeError(actual: number, wanted: number): string {
  const error = tidy(actual / wanted - 1)
  return `${error < 0 ? '−' : '+'}${formatDecimal(100 * Math.abs(error), 2)} %`
}

/** Of a figure that does not depend on the scale, so little is only rounding. */
export const tidy = (figure: number): number => (Math.abs(figure) < 1e-9 ? 0 : figure)
