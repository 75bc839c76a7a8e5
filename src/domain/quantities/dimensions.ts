import { fromSuperscript, toSuperscript } from '../../engines/tree/scripts.ts'

/**
 * The exponents of the nine base dimensions, in the order of `BASE_DIMENSIONS`. The plane angle is one of them, so
 * that rad/s and Hz stay apart; where only the physics counts, comparisons leave it out (`ignoreAngle`).
 */
export type DimensionVector = readonly number[]

/** Symbol, Spanish name and SI unit of each base dimension. */
export const BASE_DIMENSIONS = [
  { symbol: 'L', name: 'longitud', unit: 'm' },
  { symbol: 'M', name: 'masa', unit: 'kg' },
  { symbol: 'T', name: 'tiempo', unit: 's' },
  { symbol: 'I', name: 'corriente eléctrica', unit: 'A' },
  { symbol: 'Θ', name: 'temperatura', unit: 'K' },
  { symbol: 'N', name: 'cantidad de sustancia', unit: 'mol' },
  { symbol: 'J', name: 'intensidad luminosa', unit: 'cd' },
  { symbol: 'A', name: 'ángulo', unit: 'rad' },
  { symbol: 'B', name: 'información', unit: 'bit' },
] as const

/** The index of the plane angle. */
export const ANGLE = 7

type DimensionLetter = 'L' | 'M' | 'T' | 'I' | 'Th' | 'Θ' | 'N' | 'J' | 'A' | 'B'

/** A dimension from its exponents: a list in the base order, or a record by letter (`Th` or `Θ` for temperature). */
function makeDimension(spec?: readonly number[] | Partial<Record<DimensionLetter, number>>): DimensionVector {
  if (Array.isArray(spec)) return BASE_DIMENSIONS.map((_, i) => spec[i] || 0)
  const by = (spec ?? {}) as Partial<Record<DimensionLetter, number>>
  return BASE_DIMENSIONS.map(({ symbol }) => by[symbol] ?? (symbol === 'Θ' ? by.Th : 0) ?? 0)
}

/** The dimensions of the units that have names of their own. */
export const NAMED_DIMENSIONS = {
  one: makeDimension(),
  L: makeDimension({ L: 1 }),
  M: makeDimension({ M: 1 }),
  T: makeDimension({ T: 1 }),
  I: makeDimension({ I: 1 }),
  Th: makeDimension({ Th: 1 }),
  N: makeDimension({ N: 1 }),
  J: makeDimension({ J: 1 }),
  ang: makeDimension({ A: 1 }),
  info: makeDimension({ B: 1 }),
  vel: makeDimension({ L: 1, T: -1 }),
  acc: makeDimension({ L: 1, T: -2 }),
  force: makeDimension({ L: 1, M: 1, T: -2 }),
  energy: makeDimension({ L: 2, M: 1, T: -2 }),
  power: makeDimension({ L: 2, M: 1, T: -3 }),
  pressure: makeDimension({ L: -1, M: 1, T: -2 }),
  freq: makeDimension({ T: -1 }),
  charge: makeDimension({ T: 1, I: 1 }),
  volt: makeDimension({ L: 2, M: 1, T: -3, I: -1 }),
  ohm: makeDimension({ L: 2, M: 1, T: -3, I: -2 }),
  farad: makeDimension({ L: -2, M: -1, T: 4, I: 2 }),
  henry: makeDimension({ L: 2, M: 1, T: -2, I: -2 }),
  tesla: makeDimension({ M: 1, T: -2, I: -1 }),
  weber: makeDimension({ L: 2, M: 1, T: -2, I: -1 }),
  siemens: makeDimension({ L: -2, M: -1, T: 3, I: 2 }),
  area: makeDimension({ L: 2 }),
  vol: makeDimension({ L: 3 }),
  angVel: makeDimension({ T: -1, A: 1 }),
  dose: makeDimension({ L: 2, T: -2 }),
  fieldH: makeDimension({ L: -1, I: 1 }),
  illum: makeDimension({ L: -2, J: 1 }),
  visc: makeDimension({ L: -1, M: 1, T: -1 }),
  kvisc: makeDimension({ L: 2, T: -1 }),
  invL: makeDimension({ L: -1 }),
  katal: makeDimension({ T: -1, N: 1 }),
  entropy: makeDimension({ L: 2, M: 1, T: -2, Th: -1 }),
  molarEnergy: makeDimension({ L: 2, M: 1, T: -2, N: -1 }),
  molarEntropy: makeDimension({ L: 2, M: 1, T: -2, Th: -1, N: -1 }),
  exposure: makeDimension({ M: -1, T: 1, I: 1 }),
  solid: makeDimension({ A: 2 }),
} satisfies Record<string, DimensionVector>

export type NamedDimension = keyof typeof NAMED_DIMENSIONS

export const addDimensions = (a: DimensionVector, b: DimensionVector) =>
  a.map((x, i) => settle(x + (b[i] ?? 0)))
export const subtractDimensions = (a: DimensionVector, b: DimensionVector) =>
  a.map((x, i) => settle(x - (b[i] ?? 0)))
export const scaleDimension = (d: DimensionVector, by: number) => d.map((x) => settle(x * by))

export const withoutAngle = (d: DimensionVector) => d.map((x, i) => (i === ANGLE ? 0 : x))

export function sameDimension(a: DimensionVector, b: DimensionVector, ignoreAngle = false): boolean {
  return BASE_DIMENSIONS.every((_, i) => (ignoreAngle && i === ANGLE) || isZero((a[i] ?? 0) - (b[i] ?? 0)))
}

export function isDimensionless(d: DimensionVector, ignoreAngle = false): boolean {
  return sameDimension(d, NAMED_DIMENSIONS.one, ignoreAngle)
}

/** "longitud · tiempo⁻¹". An angle is named only when there is nothing else. */
export function dimensionName(d: DimensionVector): string {
  const onlyAngle = isDimensionless(d, true)
  const names = factors(d)
    .filter(({ index }) => index !== ANGLE || onlyAngle)
    .map(({ index, exponent }) => raised(BASE_DIMENSIONS[index]!.name, exponent))
  return names.join(' · ') || 'adimensional'
}

/** "L·M·T⁻²". */
export function dimensionFormula(d: DimensionVector): string {
  return (
    factors(d)
      .map(({ index, exponent }) => raised(BASE_DIMENSIONS[index]!.symbol, exponent))
      .join('·') || '1'
  )
}

/** The SI base units of a dimension: "kg·m²/(s³·A)". Empty for a pure number. */
export function siBaseUnitText(d: DimensionVector): string {
  const found = factors(d)
  if (!found.length) return ''
  const write = (sign: number) =>
    found
      .filter(({ exponent }) => exponent * sign > 0)
      .map(({ index, exponent }) => raised(BASE_DIMENSIONS[index]!.unit, Math.abs(exponent)))
  const above = write(1)
  above.sort((a, b) => Number(b.startsWith('kg')) - Number(a.startsWith('kg')))
  const below = write(-1)
  const under = below.length > 1 ? `(${below.join('·')})` : below.join('')
  return (above.join('·') || '1') + (under && `/${under}`)
}

/** The fraction [p, q] with q up to 12 that `x` stands for, or null. */
export function rationalApprox(x: number): [number, number] | null {
  for (let q = 1; q <= 12; q++) {
    const p = Math.round(x * q)
    if (Math.abs(p / q - x) < 1e-9) return [p || 0, q]
  }
  return null
}

/** An exponent in raised characters: "⁻²", "¹ᐟ²". */
export function superscriptNumber(x: number | string): string {
  const fraction = typeof x === 'number' && !Number.isInteger(x) ? rationalApprox(x) : null
  return toSuperscript(fraction ? fraction.join('/') : x)
    .replaceAll('.', '·')
    .replaceAll('/', 'ᐟ')
}

/** A text whose raised exponents are written in another way; `write` gets them in plain characters: "-1/2". */
export function replaceSuperscripts(text: string, write: (exponent: string) => string): string {
  // In 3²·³√8 the last one belongs to the root.
  return text.replace(/(?![³⁴-⁹]√)[⁻⁺]?[⁰¹²³⁴-⁹]+(?:[·ᐟ](?![³⁴-⁹]√)[⁰¹²³⁴-⁹]+)?/g, (run) =>
    write(fromSuperscript(run).replace('·', '.').replace('ᐟ', '/')),
  )
}

/** Exponents count as equal within this. */
const TOLERANCE = 1e-9
const isZero = (x: number) => Math.abs(x) <= TOLERANCE

/** Thirds must come back to whole numbers: cbrt(8 m)³ is a length. */
function settle(x: number): number {
  const whole = Math.round(x)
  return isZero(x - whole) ? whole || 0 : Math.round(x * 1e12) / 1e12
}

function factors(d: DimensionVector) {
  return BASE_DIMENSIONS.map((_, index) => ({ index, exponent: settle(d[index] ?? 0) })).filter(
    ({ exponent }) => exponent !== 0,
  )
}

const raised = (name: string, exponent: number) =>
  exponent === 1 ? name : name + superscriptNumber(exponent)
