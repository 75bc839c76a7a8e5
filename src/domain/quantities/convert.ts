import {
  ANGLE,
  type DimensionVector,
  dimensionName,
  isDimensionless,
  NAMED_DIMENSIONS,
  sameDimension,
} from './dimensions.ts'
import { siUnit } from './display-unit.ts'
import { DimensionError, describeQuantity, mergeNotes, Quantity } from './quantity.ts'
import { UNIT_REGISTRY, type UnitRecord } from './units/registry.ts'
import { findUnit, parseUnit, type Unit } from './units/unit.ts'

/** The same quantity shown in another unit. Throws a `DimensionError` when it cannot be. */
export function convertTo(q: Quantity, unit: string | Unit): Quantity {
  const target = typeof unit === 'string' ? parseUnit(unit) : unit
  const refuse = (message: string): never => {
    throw new DimensionError(message, q.dim, target.dim)
  }
  if (tellsConsumption(q.dim) && target.dim.every((exponent, at) => exponent === -q.dim[at]!)) {
    if (!q.si) throw new DimensionError('Son unidades inversas, y 0 no tiene inverso.', q.dim, target.dim)
    return new Quantity(1 / q.si, target.dim, target, q.notes)
  }
  if (!sameDimension(q.dim, target.dim, true)) {
    refuse(
      `No se puede convertir ${describeQuantity(q)} a «${target.text}» [${dimensionName(target.dim)}]: son magnitudes incompatibles.`,
    )
  }
  const kinds = `${q.unit?.kind} → ${target.kind}`
  if (kinds === 'abs → delta') {
    refuse(
      `${describeQuantity(q)} es una temperatura absoluta; no se convierte a una diferencia (${target.text}). Convierte a °C, °F, K o °R.`,
    )
  }
  if (kinds === 'delta → abs') {
    refuse(
      `${describeQuantity(q)} es una diferencia de temperatura; conviértela a K, Δ°C o Δ°F, no a una escala absoluta (${target.text}).`,
    )
  }
  if (q.si < -1e-9 && kinds.includes('abs')) {
    refuse('No hay nada más frío que el cero absoluto: 0 K = −273.15 °C = −459.67 °F.')
  }
  const [from = 0, to = 0] = [q.dim[ANGLE], target.dim[ANGLE]]
  if (from === 1 && countsCycles(target.dim, target)) return turned(q, target, 1 / (2 * Math.PI))
  if (to === 1 && countsCycles(q.dim, q.unit)) return turned(q, target, 2 * Math.PI)
  const angleDropped = Math.abs(from - to) > 1e-9 && !isDimensionless(target.dim, true)
  return new Quantity(q.si, q.dim, target, angleDropped ? mergeNotes(q, { notes: [RADIAN_NOTE] }) : q.notes)
}

/** Of km/L and of L/km, which say the same. */
const tellsConsumption = ([length = 0, ...others]: DimensionVector) =>
  Math.abs(length) === 2 && !others.some(Boolean)

/** The same quantity in the SI unit of its kind: kHz in Hz, km/h in m/s, eV in J. */
export function toSI(q: Quantity): Quantity {
  return new Quantity(q.si, q.dim, isDimensionless(q.dim) ? null : siUnitOf(q), q.notes)
}

/** The same quantity with the prefix that brings its value between 1 and 1000. */
export function autoPrefix(q: Quantity): Quantity {
  if (!q.unit || q.unit.offset || q.unit.kind) return q
  const root = rootOf(findUnit(q.unit.text))
  const fits = ({ factor }: { factor: number }) => {
    const size = Math.abs(q.si / factor)
    return size >= 1 && size < 1000
  }
  if (!root?.prefixable || q.si === 0 || !Number.isFinite(q.si) || fits(q.unit)) return q
  for (const prefix of AUTO_PREFIX_ORDER) {
    const record = UNIT_REGISTRY.get(prefix + root.sym)
    if (record && fits(record)) return new Quantity(q.si, q.dim, parseUnit(record.sym), q.notes)
  }
  return q
}

/** The prefixes that results use; nobody reads hectometres or decigrams. */
const AUTO_PREFIX_ORDER = ['', ...'kmMµGnTpPfEaZzYyRrQq']

const CYCLE_NOTE = 'ω = 2π·f: 1 rev = 2π rad equivale a un ciclo.'
const RADIAN_NOTE = 'Se tomó 1 rad = 1 (SI). Si querías ciclos, usa rev: 1 rev/s = 1 Hz = 2π rad/s.'

/** Hertz and "per minute" count turns. 1/s does not: v/r gives it, a speed of rotation in radians. */
const countsCycles = (dim: DimensionVector, unit: Unit | null) =>
  sameDimension(dim, NAMED_DIMENSIONS.freq) && unit !== null && unit.text !== '1/s'

const turned = (q: Quantity, target: Unit, by: number) =>
  new Quantity(q.si * by, target.dim, target, mergeNotes(q, { notes: [CYCLE_NOTE] }))

/** For prefixes, the kilogram is a form of the gram. */
function rootOf(record: UnitRecord | null): UnitRecord | undefined {
  const root = record?.sym === 'kg' ? 'g' : record?.root
  return root ? UNIT_REGISTRY.get(root) : (record ?? undefined)
}

function siUnitOf({ unit, dim }: Quantity): Unit {
  const root = unit && rootOf(findUnit(unit.text))
  const named = root?.factor === 1 && root.system === 'SI' && !root.kind
  return named ? parseUnit(root.sym) : siUnit(dim)
}
