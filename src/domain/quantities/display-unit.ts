import {
  type DimensionVector,
  isDimensionless,
  NAMED_DIMENSIONS,
  rationalApprox,
  replaceSuperscripts,
  sameDimension,
  siBaseUnitText,
} from './dimensions.ts'
import { makeUnit, parseUnit, raiseUnitText, type Unit, underSlash } from './units/unit.ts'

/**
 * The units that a computed dimension is shown in, where the dimension leaves no doubt about the magnitude. T⁻¹ is
 * not among them, being hertz, becquerels or radians per second, nor L²·T⁻², a dose or a squared speed.
 */
const PREFERRED_UNITS: readonly (readonly [string, DimensionVector])[] = [
  ['N', NAMED_DIMENSIONS.force],
  ['J', NAMED_DIMENSIONS.energy],
  ['W', NAMED_DIMENSIONS.power],
  ['Pa', NAMED_DIMENSIONS.pressure],
  ['C', NAMED_DIMENSIONS.charge],
  ['V', NAMED_DIMENSIONS.volt],
  ['Ω', NAMED_DIMENSIONS.ohm],
  ['S', NAMED_DIMENSIONS.siemens],
  ['F', NAMED_DIMENSIONS.farad],
  ['H', NAMED_DIMENSIONS.henry],
  ['T', NAMED_DIMENSIONS.tesla],
  ['Wb', NAMED_DIMENSIONS.weber],
]

/** SI units that say more than base units do. Where the operands have kJ and mol, the result is in kJ/mol. */
const JOULES_PER: typeof PREFERRED_UNITS = [
  ['J/K', NAMED_DIMENSIONS.entropy],
  ['J/mol', NAMED_DIMENSIONS.molarEnergy],
  ['J/(mol·K)', NAMED_DIMENSIONS.molarEntropy],
]

/** What of a quantity decides on the unit of a result. */
type Factor = { si: number; unit: Unit | null; dimensionless: boolean }

/** The unit that people expect for a product, a quotient or a power of quantities; null for a pure number. */
export function derivedDisplayUnit(
  dim: DimensionVector,
  left: Factor,
  right: Factor | null,
  op: '*' | '/' | '^',
): Unit | null {
  if (isDimensionless(dim)) return null
  const preferred = unitAmong(PREFERRED_UNITS, dim)
  if (preferred) return preferred
  const a = composable(left)
  const b = right && composable(right)
  if (op !== '^') {
    if (a && b) {
      return onePower(a, b, op, dim) ?? cancelled(a, b, op, dim) ?? composed(a, b, op, dim) ?? siUnit(dim)
    }
    if (a && right?.dimensionless && !isAngular(a, right.si)) return makeUnit(dim, a.factor, a.text)
    if (b && left.dimensionless && !isAngular(b, left.si)) {
      if (op === '*') return makeUnit(dim, b.factor, b.text)
      // Divided by 1/min or by h⁻¹, a number is in min or in h; by Hz, in s.
      const above = readAs(b.text.replace(/^1\/|⁻¹$/, ''), dim)
      return above ?? oneBaseUnit(dim) ?? makeUnit(dim, 1 / b.factor, `1/${underSlash(b.text)}`)
    }
  }
  return siUnit(dim)
}

function unitAmong(units: typeof PREFERRED_UNITS, dim: DimensionVector): Unit | null {
  const found = units.find(([, known]) => sameDimension(known, dim))
  return found ? parseUnit(found[0]) : null
}

/** The SI unit that people expect for this dimension, if it can mean nothing else. */
export const siUnit = (dim: DimensionVector) =>
  unitAmong(PREFERRED_UNITS, dim) ?? unitAmong(JOULES_PER, dim) ?? siBaseUnit(dim)

export const siBaseUnit = (dim: DimensionVector) => makeUnit(dim, 1, siBaseUnitText(dim))

const oneBaseUnit = (dim: DimensionVector) => (/^\p{L}+$/u.test(siBaseUnitText(dim)) ? siBaseUnit(dim) : null)

/** The root of a unit that is written as a power: the square root of km² is km. */
export function rootUnit({ text }: Unit, dim: DimensionVector, n: number): Unit | null {
  const exponent = Math.round(1 / n)
  if (Math.abs(n * exponent - 1) > 1e-9 || exponent < 2) return null
  const whole = raiseUnitText('', exponent)
  if (!text.endsWith(whole)) return null
  return readAs(text.slice(0, -whole.length), dim)
}

const composable = ({ unit }: Factor) => (unit && !unit.offset && !isDimensionless(unit.dim) ? unit : null)

/** 2π · 50 Hz is an angular velocity in 1/s, and no longer a frequency in hertz. */
const isAngular = ({ dim }: Unit, by: number) =>
  sameDimension(dim, NAMED_DIMENSIONS.freq) && isMultipleOfPi(by)

export const isMultipleOfPi = (x: number) => x !== 0 && rationalApprox(x / Math.PI) !== null

/** cm² · cm is cm³. */
function onePower(a: Unit, b: Unit, op: '*' | '/', dim: DimensionVector): Unit | null {
  const [left, right] = [a, b].map(({ text }) => replaceSuperscripts(text, (n) => `^${n}`).split('^'))
  const [symbol = '', m = '1'] = left!
  const [other, n = '1'] = right!
  const exponent = op === '*' ? Number(m) + Number(n) : Number(m) - Number(n)
  if (symbol !== other || /[·/()]/.test(symbol) || !(exponent > 0)) return null
  return readAs(raiseUnitText(symbol, exponent), dim)
}

/** km/h · h is km; N·m / m is N. */
function cancelled(a: Unit, b: Unit, op: '*' | '/', dim: DimensionVector): Unit | null {
  const rest =
    op === '*'
      ? (withoutEnd(a.text, `/${b.text}`) ?? withoutEnd(b.text, `/${a.text}`))
      : (withoutEnd(a.text, `·${b.text}`) ??
        (a.text.startsWith(`${b.text}·`) ? a.text.slice(b.text.length + 1) : null))
  return rest && !rest.startsWith('(') && !rest.endsWith(')') ? readAs(rest, dim) : null
}

const withoutEnd = (text: string, end: string) => (text.endsWith(end) ? text.slice(0, -end.length) : null)

/** A unit text, if it reads as a unit of this dimension. Brackets around all of it are left out. */
function readAs(text: string, dim: DimensionVector): Unit | null {
  try {
    const unit = parseUnit(text.replace(/^\((.*)\)$/, '$1'))
    return sameDimension(unit.dim, dim) && !unit.offset ? makeUnit(dim, unit.factor, unit.text) : null
  } catch {
    return null
  }
}

function composed(a: Unit, b: Unit, op: '*' | '/', dim: DimensionVector): Unit | null {
  if (oneBaseUnit(dim) || (isBaseText(a) && isBaseText(b))) return null
  // Read back after another unit, G would be the constant of gravitation.
  if (a.text.includes('/') || /[·/]|^G$/.test(b.text)) return null
  if (op === '/') return makeUnit(dim, a.factor / b.factor, `${a.text}/${b.text}`)
  return makeUnit(dim, a.factor * b.factor, `${a.text}·${b.text}`)
}

const BASE_SYMBOLS = new Set(['m', 'kg', 's', 'A', 'K', 'mol', 'cd', 'rad', 'bit'])

/** Written with SI base units alone. J/K is not: it says more than kg·m²/(s²·K). */
const isBaseText = ({ text }: Unit) => (text.match(/\p{L}+/gu) ?? []).every((name) => BASE_SYMBOLS.has(name))
