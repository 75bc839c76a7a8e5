import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  ABSOLUTE_ZERO,
  convertFromCelsius,
  type ScaleId,
  TemperatureScales,
} from '../../../../domain/physics/heat/temperature.ts'
import type { Tone } from '../../kit/tones.ts'

/** Four, and more within a hair of absolute zero: a microkelvin is not 0 K. A double holds eleven of them there. */
export function decimalsFor(c: number): number {
  const kelvins = c - ABSOLUTE_ZERO
  return kelvins > 0 ? Math.min(11, Math.max(4, 3 - Math.floor(Math.log10(kelvins)))) : 4
}

/** A temperature in °C as a scale reads it, to so many decimals at most. */
export const roundedIn = (scale: ScaleId, c: number, decimals = decimalsFor(c)) =>
  Number(convertFromCelsius(c, scale).toFixed(decimals))
export const numberIn = (scale: ScaleId, c: number, decimals = decimalsFor(c)) =>
  formatDecimal(roundedIn(scale, c, decimals), 15)
export const readingIn = (scale: ScaleId, c: number, decimals = decimalsFor(c)) =>
  `${numberIn(scale, c, decimals)}\u00A0${TemperatureScales[scale].symbol}`

/** Those with a `line` are drawn across the thermometers, under its wide or its narrow label. */
export const REFERENCE_POINTS: {
  name: string
  c: number
  line?: [wide: string, narrow: string, tone: Tone]
}[] = [
  { name: 'Cero absoluto', c: ABSOLUTE_ZERO, line: ['Cero absoluto', '0 K', 'plot-5'] },
  { name: 'El nitrógeno hierve', c: -195.8 },
  { name: 'El hielo seco sublima', c: -78.5 },
  { name: 'Celsius = Fahrenheit', c: -40, line: ['°C = °F', 'C = F', 'muted'] },
  { name: 'El hielo se funde', c: 0, line: ['Hielo fundente', 'Hielo', 'plot-1'] },
  { name: 'Temperatura ambiente', c: 20 },
  { name: 'Cuerpo humano', c: 37, line: ['Cuerpo humano', 'Cuerpo', 'good'] },
  { name: 'El agua hierve', c: 100, line: ['Agua hirviendo', 'Hierve', 'bad'] },
]
