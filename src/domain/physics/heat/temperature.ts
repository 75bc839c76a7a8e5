import { readNumber } from '../../../engines/typed/numbers.ts'
import { demand } from '../checks.ts'

/** A temperature is a·C + b in each scale. */
export const TemperatureScales = {
  C: { name: 'Celsius', symbol: '°C', a: 1, b: 0 },
  F: { name: 'Fahrenheit', symbol: '°F', a: 9 / 5, b: 32 },
  K: { name: 'Kelvin', symbol: 'K', a: 1, b: 273.15 },
  R: { name: 'Rankine', symbol: '°R', a: 9 / 5, b: 491.67 },
}

export type ScaleId = keyof typeof TemperatureScales
export const SCALE_IDS = Object.keys(TemperatureScales) as ScaleId[]

/** Both in °C. */
export const ABSOLUTE_ZERO = -273.15
export const HOTTEST = 1e12 + ABSOLUTE_ZERO

export function convertFromCelsius(c: number, scale: ScaleId): number {
  const { a, b } = TemperatureScales[scale]
  return a * c + b
}

export function convertToCelsius(value: number, scale: ScaleId): number {
  const { a, b } = TemperatureScales[scale]
  return (value - b) / a
}

/** What was typed in the field of a scale: "36,6", "300 K", "100/3". A letter at its end overrules the field. */
export function readTemperatureEntry(text: string, fieldScale: ScaleId) {
  const [, number = '', letter] = /^(.*?\d.*?)\s*[°º]?\s*([CFKR])?$/i.exec(text.trim()) ?? []
  const v = readNumber(number)
  demand(v !== null, `No entiendo «${text}». Escribe un número, por ejemplo 36,6 o −40.`)
  const scale = (letter?.toUpperCase() ?? fieldScale) as ScaleId
  const c = convertToCelsius(v, scale)
  // −459,67 °F misses absolute zero by a rounding error.
  demand(
    c >= ABSOLUTE_ZERO - 1e-12,
    'No hay nada más frío que el cero absoluto: 0 K = −273,15 °C = −459,67 °F.',
  )
  demand(c <= HOTTEST, 'Esa temperatura es demasiado alta: escribe como mucho 10¹² K.')
  return { c: Math.max(c, ABSOLUTE_ZERO), scale, v }
}
