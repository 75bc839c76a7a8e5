import { writeNumber } from '../../engines/text/write-number.ts'
import {
  addDimensions,
  type DimensionVector,
  isDimensionless,
  NAMED_DIMENSIONS,
  sameDimension,
  scaleDimension,
  siBaseUnitText,
  subtractDimensions,
} from './dimensions.ts'
import { derivedDisplayUnit, isMultipleOfPi, rootUnit } from './display-unit.ts'
import { makeUnit, parseUnit, raiseUnitText, type Unit } from './units/unit.ts'

/** A value with its dimension. It never changes: every operation gives a new one. */
export class Quantity {
  constructor(
    /** The value in coherent SI units; a temperature on a scale is held in kelvin. */
    readonly si: number,
    readonly dim: DimensionVector,
    /** The unit that it is shown in; null for SI base units. */
    readonly unit: Unit | null = null,
    /** Conventions that were applied on the way, to be shown under a result. */
    readonly notes: readonly string[] = [],
  ) {}

  /** The value in the quantity's own unit. */
  get value(): number {
    return this.unit ? this.valueIn(this.unit) : this.si
  }

  valueIn({ factor, offset }: Unit): number {
    return withoutNoise(offset ? Number(((this.si - offset) / factor).toFixed(10)) : this.si / factor)
  }

  /** A pure number: not even an angle. */
  get dimensionless(): boolean {
    return isDimensionless(this.dim)
  }
}

/** Two magnitudes that do not go together, told in a Spanish sentence. Callers know it by its name. */
export class DimensionError extends Error {
  override name = 'DimensionError'
  constructor(
    message: string,
    readonly left?: DimensionVector,
    readonly right?: DimensionVector,
  ) {
    super(message)
  }
}

export function makeQuantity(value: number, unit?: string | Unit | null): Quantity {
  if (unit === undefined || unit === null) return numberQuantity(value)
  const read = typeof unit === 'string' ? parseUnit(unit) : unit
  return new Quantity(value * read.factor + read.offset, read.dim, read.text ? read : null)
}

export const numberQuantity = (x: number) => new Quantity(x, NAMED_DIMENSIONS.one)

/** A quantity in a few words, for messages: "2.5 km". */
export function describeQuantity(quantity: Quantity): string {
  return withUnit(writeNumber(quantity.value, 6).text, unitText(quantity))
}

/** The unit that stands behind the shown value. */
export const unitText = ({ unit, dim }: Quantity) => unit?.text ?? siBaseUnitText(dim)

/** A number and its unit: "5 m", "30°". */
export const withUnit = (number: string, unit: string) =>
  number + (unit && !['°', '′', '″', '%'].includes(unit) ? ' ' : '') + unit

/** Sums and differences, with the rules for temperatures on a scale: 20 °C + 5 Δ°C, 30 °C − 10 °C = 20 Δ°C. */
export function addQuantities(left: Quantity, right: Quantity, op: '+' | '-' = '+'): Quantity {
  const a = isBareZero(left) ? zeroLike(right) : left
  const b = isBareZero(right) ? zeroLike(left) : right
  if (!sameDimension(a.dim, b.dim, true)) {
    throw new DimensionError(
      `No se puede ${op === '+' ? 'sumar' : 'restar'} ${describeQuantity(a)} con ${describeQuantity(b)}: son magnitudes de distinta clase.`,
      a.dim,
      b.dim,
    )
  }
  const si = op === '+' ? a.si + b.si : a.si - b.si
  return new Quantity(si, a.dim, sumUnit(a, b, op), mergeNotes(a, b))
}

export const subtractQuantities = (a: Quantity, b: Quantity) => addQuantities(a, b, '-')

export function multiplyQuantities(a: Quantity, b: Quantity): Quantity {
  const dim = addDimensions(a.dim, b.dim)
  return new Quantity(a.si * b.si, dim, derivedDisplayUnit(dim, a, b, '*'), factorNotes(a, b))
}

export function divideQuantities(a: Quantity, b: Quantity): Quantity {
  const dim = subtractDimensions(a.dim, b.dim)
  if (b.dimensionless && isMultipleOfPi(b.si) && sameDimension(dim, NAMED_DIMENSIONS.angVel)) {
    return new Quantity(a.si / b.si, NAMED_DIMENSIONS.freq, parseUnit('Hz'), mergeNotes(a, b)) // f = ω/(2π)
  }
  return new Quantity(a.si / b.si, dim, derivedDisplayUnit(dim, a, b, '/'), factorNotes(a, b))
}

/** Turns the sign of the value in its own unit: minus 20 °C is −20 °C. */
export function negateQuantity({ si, dim, unit, notes }: Quantity): Quantity {
  return new Quantity(2 * (unit?.offset ?? 0) - si, dim, unit, notes)
}

export function powQuantity(base: Quantity, exponent: number | Quantity): Quantity {
  if (typeof exponent !== 'number' && !exponent.dimensionless) {
    throw new DimensionError(`El exponente no puede tener unidades (${describeQuantity(exponent)}).`)
  }
  const n = typeof exponent === 'number' ? exponent : exponent.si
  return power(base, n, base.si ** n, typeof exponent === 'number' ? [] : exponent.notes)
}

/** The real root; an odd one has negative quantities too. */
export function rootQuantity(q: Quantity, n: number): Quantity {
  const size = n === 3 ? Math.cbrt(Math.abs(q.si)) : Math.abs(q.si) ** (1 / n)
  return power(q, 1 / n, q.si >= 0 ? size : Math.abs(n % 2) === 1 ? -size : Number.NaN)
}

export const sqrtQuantity = (q: Quantity) => rootQuantity(q, 2)
export const cbrtQuantity = (q: Quantity) => rootQuantity(q, 3)

export const mergeNotes = (...from: Pick<Quantity, 'notes'>[]) => [...new Set(from.flatMap((q) => q.notes))]

/** On a scale with a shifted zero: 20 °C, but not 293.15 K nor a difference of 20 °C. */
export const onScale = (q: Quantity) => q.unit?.kind === 'abs'

/** The 20 °C of a scale as 20 degrees of difference. */
export const asDifference = (q: Quantity, ...notes: string[]) => {
  const { si, dim, unit } = makeQuantity(q.value, differenceUnit(q))
  return new Quantity(si, dim, unit, mergeNotes(q, { notes }))
}

const isBareZero = (q: Quantity) => q.si === 0 && !q.unit && q.dimensionless

const zeroLike = (q: Quantity) =>
  onScale(q) ? makeQuantity(0, differenceUnit(q)) : new Quantity(0, q.dim, q.unit)

const differenceUnit = (q: Quantity) => (q.unit?.text.includes('F') ? 'Δ°F' : 'Δ°C')

function sumUnit(a: Quantity, b: Quantity, op: '+' | '-'): Unit | null {
  if (onScale(a) && onScale(b)) {
    if (op === '-') return parseUnit(differenceUnit(a))
    const [first, second] = [a, b].map((q) => writeNumber(q.value, 6).text)
    throw new DimensionError(
      `No se pueden sumar dos temperaturas absolutas (${describeQuantity(a)} + ${describeQuantity(b)}): ` +
        'el cero de la escala se contaría dos veces. Si querías subir la temperatura, escribe la diferencia: ' +
        `${first} ${a.unit?.text} + ${second} ${differenceUnit(b)}.`,
    )
  }
  if (onScale(b)) {
    if (op === '+') return b.unit
    throw new DimensionError(
      `No tiene sentido restar una temperatura absoluta (${describeQuantity(b)}) de una diferencia o de un kelvin.`,
    )
  }
  return a.unit ?? b.unit
}

/** Only kelvins can be multiplied; twice 20 °C is not 40 °C. */
function factorNotes(...factors: Quantity[]): string[] {
  const scales = factors.filter(onScale).map((q) => {
    const kelvins = writeNumber(q.si, 8).text
    const difference = withUnit(writeNumber(q.value, 6).text, differenceUnit(q))
    return `En productos y cocientes las temperaturas cuentan en kelvin: ${describeQuantity(q)} = ${kelvins} K. Si es una diferencia, escribe ${difference}.`
  })
  return mergeNotes(...factors, { notes: scales })
}

function power(base: Quantity, n: number, si: number, notes: readonly string[] = []): Quantity {
  if (!base.dimensionless && ![1, 2, 3, 4, 6].some((k) => Math.abs(n * k - Math.round(n * k)) <= 1e-9)) {
    throw new DimensionError(
      `Una magnitud con unidades solo se eleva a exponentes enteros o fracciones sencillas (llegó ${n}).`,
    )
  }
  if (Number.isFinite(base.si) && !Number.isFinite(si)) throw new Error('La potencia no es un número real.')
  const dim = scaleDimension(base.dim, n)
  return new Quantity(si, dim, powerUnit(base, dim, n), mergeNotes(base, { notes }))
}

function powerUnit(base: Quantity, dim: DimensionVector, n: number): Unit | null {
  if (base.dimensionless || n === 0) return null
  const { unit } = base
  if (unit && !onScale(base)) {
    if (Number.isInteger(n) && !unit.text.includes('ᐟ'))
      return makeUnit(dim, unit.factor ** n, raiseUnitText(unit.text, n))
    const root = rootUnit(unit, dim, n)
    if (root) return root
  }
  return derivedDisplayUnit(dim, base, null, '^')
}

/** A conversion leaves noise in the last digits: 211.99999999999994 °F. What is left after it is a short number. */
function withoutNoise(x: number): number {
  const short = Number(x.toPrecision(15))
  return String(short).length < String(x).length - 2 ? short : x
}
