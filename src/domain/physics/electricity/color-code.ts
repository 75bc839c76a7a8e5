/*
 * Translates between a resistor's value and its colour bands, in both directions. One colour table
 * and one list of roles by band count drive everything: the decoder reads a number from each band
 * by its role, and the encoder rounds a value, splits it into the same sequence of numbers and
 * looks up the colour of each. The encoder ends by decoding its own bands, so the value it reports
 * is the one the bands really write.
 */
import { demand, isPositive } from '../checks.ts'
import { formatDecimal } from './electric-values.ts'

/** A colour of IEC 60062 and what it means in each place: `power` of ten, `tol` in %, `tc` in ppm/K. */
export interface BandColor {
  id: string
  name: string
  css: string
  digit?: number
  power?: number
  tol?: number
  tc?: number
}

/**
 * A missing key means that the colour has no meaning in that role, so lookups test for the key.
 * Within a role no value occurs twice, which lets the encoder find a band by its number.
 */
const ResistorColorTable: readonly BandColor[] = [
  { id: 'negro', name: 'Negro', css: '#1a1a1a', digit: 0, power: 0, tc: 250 },
  { id: 'marron', name: 'Marrón', css: '#7b4019', digit: 1, power: 1, tol: 1, tc: 100 },
  { id: 'rojo', name: 'Rojo', css: '#d92020', digit: 2, power: 2, tol: 2, tc: 50 },
  { id: 'naranja', name: 'Naranja', css: '#f97316', digit: 3, power: 3, tol: 0.05, tc: 15 },
  { id: 'amarillo', name: 'Amarillo', css: '#fde016', digit: 4, power: 4, tol: 0.02, tc: 25 },
  { id: 'verde', name: 'Verde', css: '#16a34a', digit: 5, power: 5, tol: 0.5, tc: 20 },
  { id: 'azul', name: 'Azul', css: '#2563eb', digit: 6, power: 6, tol: 0.25, tc: 10 },
  { id: 'violeta', name: 'Violeta', css: '#8b35d6', digit: 7, power: 7, tol: 0.1, tc: 5 },
  { id: 'gris', name: 'Gris', css: '#808080', digit: 8, power: 8, tol: 0.01, tc: 1 },
  { id: 'blanco', name: 'Blanco', css: '#ffffff', digit: 9, power: 9 },
  { id: 'oro', name: 'Oro', css: '#c39b1e', power: -1, tol: 5 },
  { id: 'plata', name: 'Plata', css: '#c5c9d0', power: -2, tol: 10 },
  { id: 'rosa', name: 'Rosa', css: '#f78fc0', power: -3 },
  { id: 'ninguna', name: 'Ninguna', css: 'none', tol: 20 },
]

export type BandCount = 4 | 5 | 6
export type BandRole = 'digit' | 'power' | 'tol' | 'tc'

export const BAND_ROLES: Record<BandCount, readonly BandRole[]> = {
  4: ['digit', 'digit', 'power', 'tol'],
  5: ['digit', 'digit', 'digit', 'power', 'tol'],
  6: ['digit', 'digit', 'digit', 'power', 'tol', 'tc'],
}

/** The colours that mean something in a role. Only the resistor of four bands can lack that of its tolerance. */
export const bandChoices = (role: BandRole, count: BandCount): BandColor[] =>
  ResistorColorTable.filter((color) => role in color && (count === 4 || color.id !== 'ninguna'))

export const formatTolerance = (tol: number): string => `±${formatDecimal(tol)} %`

/** Each band must be one of the `bandChoices` of its place. */
export function decodeColorBands(bands: readonly BandColor[]) {
  const count = bands.length as BandCount
  demand(count in BAND_ROLES, 'Usa 4, 5 o 6 bandas.')
  const meanings = BAND_ROLES[count].map((role, at) => {
    const band = bands[at]!
    // Tests for the key and not for a truthy value, since black is a valid digit and multiplier of
    // 0.
    demand(role in band, MISPLACED[role](band.name, at + 1))
    demand(
      count === 4 || band.id !== 'ninguna',
      'Solo la resistencia de 4 bandas puede quedarse sin banda de tolerancia (entonces tiene 3 y ±20 %).',
    )
    return band[role]!
  })
  // Taking the digits out leaves power, tolerance and, with six bands, the temperature coefficient
  // at the front of the array.
  const digits = meanings.splice(0, count === 4 ? 2 : 3).join('')
  const [power, tol, tc] = meanings as [number, number, number?]
  // Parsed as decimal text, so 1, 2 and a power of −1 give the double nearest to 1.2, with no
  // error from multiplying by 0.1.
  const R = Number(`${digits}e${power}`)
  return { R, tol, tc, min: R * (1 - tol / 100), max: R * (1 + tol / 100) }
}

/** The bands for a value, rounded half up to the digits that they hold, and the value `R` that they write. */
export function encodeColorBands(value: number, count: BandCount = 4, tol = count === 4 ? 5 : 1, tc = 100) {
  demand(isPositive(value), 'El valor debe ser positivo.')
  demand(
    count === 4 || tol !== 20,
    `±20 % es la resistencia SIN banda de tolerancia (3 bandas): no se hace de ${count} bandas.`,
  )
  const places = count === 4 ? 2 : 3
  // Rounded in its decimal writing: the double nearest to 1.15 lies below the half.
  const [mantissa, exponent] = value.toExponential(12).split('e')
  // For 1.15 in four bands the text "1.150000000000e1" reads as exactly 11.5 and rounds to 12.
  const rounded = String(Math.round(Number(`${mantissa}e${places - 1}`)))
  // The last term counts a carry: 999.6 rounds from 99.96 to 100, one digit too long, so the power
  // becomes 2 − 1 + 1 = 2.
  const power = Number(exponent) - (places - 1) + (rounded.length - places)
  const [most, least] =
    count === 4
      ? ['99 GΩ (blanco-blanco', '0,01 Ω (marrón-negro']
      : ['999 GΩ (blanco-blanco-blanco', '0,1 Ω (marrón-negro-negro']
  // Checked after rounding, because a carry can leave the range: 99.6 GΩ in four bands would need
  // a power of 10.
  demand(
    power <= 9,
    `Demasiado grande para ${count} bandas: lo más que se escribe es ${most} × 10⁹, banda blanca).`,
  )
  demand(
    power >= -3,
    `Demasiado pequeño para ${count} bandas: lo menos que se escribe es ${least} × 0,001, banda rosa).`,
  )
  // The order must follow BAND_ROLES. The slice drops the extra 0 of a carry, and with four or
  // five bands the coefficient is left unread.
  const meanings = [...[...rounded.slice(0, places)].map(Number), power, tol, tc]
  const bands = BAND_ROLES[count].map((role, at) => {
    // Digits and the powers from −3 to 9 have a colour each, so only a tolerance or a coefficient
    // can fail here.
    const band = ResistorColorTable.find((color) => color[role] === meanings[at])
    if (!band) throw new Error(role === 'tol' ? colorlessTolerance(tol) : colorlessCoefficient(tc))
    return band
  })
  return { bands, R: decodeColorBands(bands).R }
}

const MISPLACED: Record<BandRole, (name: string, place: number) => string> = {
  digit: (name, place) => `La banda ${place} debe ser un dígito (no ${name.toLowerCase()}).`,
  power: (name) => `${name} no es un multiplicador.`,
  tol: (name) => `${name} no es un color de tolerancia.`,
  tc: (name) => `${name} no es un coeficiente de temperatura.`,
}

/**
 * Asking for five bands leaves the 20 % of the missing band out of the list.
 */
function colorlessTolerance(tol: number) {
  const known = bandChoices('tol', 5).map((color) => formatTolerance(color.tol!))
  return `${formatTolerance(tol)} no tiene color. Las tolerancias con color: ${known.join(', ')}.`
}

function colorlessCoefficient(tc: number) {
  const known = bandChoices('tc', 6).map((color) => color.tc)
  return `${tc} ppm/K no tiene color. Los que tienen: ${known.join(', ')} ppm/K.`
}
