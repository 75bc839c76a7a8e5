import { convertTo } from '../../../domain/quantities/convert.ts'
import { sameDimension } from '../../../domain/quantities/dimensions.ts'
import {
  makeQuantity,
  negateQuantity,
  numberQuantity,
  Quantity,
  unitText,
} from '../../../domain/quantities/quantity.ts'
import { parseUnit, type Unit } from '../../../domain/quantities/units/unit.ts'
import {
  type Contributions,
  combineContributions,
  forEachSource,
  sourceContribution,
} from './contributions.ts'

/** A physical quantity with its standard uncertainty. It never changes. */
export class SheetMeasure {
  private combined?: number

  constructor(
    readonly q: Quantity,
    readonly contributions: Contributions = null,
  ) {}

  /** In SI units; angles in radians. */
  get x(): number {
    return this.q.si
  }

  /** In the measure's own unit. */
  get value(): number {
    return this.q.value
  }

  /** The SI size of one step of its own unit. Spreads and uncertainties go by this alone, never by a scale's zero. */
  get factor(): number {
    return this.q.unit?.factor ?? 1
  }

  /** The signed contribution of each source, in SI units. */
  get d(): Map<string, number> {
    const sizes = new Map<string, number>()
    forEachSource(this.contributions, (id, size) => sizes.set(id, size))
    return sizes
  }

  /** The combined standard uncertainty, in SI units. */
  get u(): number {
    if (this.combined === undefined) {
      const sizes: number[] = []
      forEachSource(this.contributions, (_, size) => sizes.push(size))
      const largest = sizes.reduce((most, size) => Math.max(most, Math.abs(size)), 0)
      // In units of the largest, so that tiny ones are not lost when they are squared.
      this.combined =
        largest && largest * Math.sqrt(sizes.reduce((sum, size) => sum + (size / largest) ** 2, 0))
    }
    return this.combined
  }

  get unitText(): string {
    return unitText(this.q)
  }
}

/** What computes. */
export type Amount = number | SheetMeasure

export const isMeasure = (value: unknown): value is SheetMeasure => value instanceof SheetMeasure

export const isAmount = (value: unknown): value is Amount => typeof value === 'number' || isMeasure(value)

export const toMeasure = (amount: Amount) =>
  isMeasure(amount) ? amount : new SheetMeasure(numberQuantity(amount))

/** Without a unit and an uncertainty, a result is a plain number. */
export function finishMeasure(q: Quantity, contributions: Contributions = null): Amount {
  return !q.unit && !contributions && q.dimensionless ? q.si : new SheetMeasure(q, contributions)
}

/** A reading and its uncertainty, both in the unit; `source` tells it from all other readings. */
export function makeMeasure(value: number, uncertainty: number, unit: Unit | null, source: string): Amount {
  const size = Math.abs(uncertainty) * (unit?.factor ?? 1)
  return finishMeasure(makeQuantity(value, unit), sourceContribution(source, size))
}

export function negateMeasure({ q, contributions }: SheetMeasure): SheetMeasure {
  return new SheetMeasure(negateQuantity(q), combineContributions(contributions, -1))
}

/** Throws a `DimensionError` for a unit of another kind. */
export function convertMeasure({ q, contributions }: SheetMeasure, unit: Unit): SheetMeasure {
  // Between hertz and radians per second the SI value itself changes.
  const scale = convertTo(new Quantity(1, q.dim, q.unit), unit).si
  return new SheetMeasure(convertTo(q, unit), combineContributions(contributions, scale))
}

/** Angles count as pure numbers. */
export const isSameKind = (a: SheetMeasure, b: SheetMeasure) => sameDimension(a.q.dim, b.q.dim, true)

/** One step of the measure's unit: for 20 °C, a difference of 1 Δ°C. */
export function unitStep({ q }: SheetMeasure): Quantity {
  const unit = q.unit?.offset ? parseUnit(`Δ${q.unit.text}`) : q.unit
  return new Quantity(unit?.factor ?? 1, q.dim, unit)
}

/** An SI value shown in the unit of another quantity. */
export const inUnitOf = ({ dim, unit }: Quantity, si: number) => new Quantity(si, dim, unit)

/** The uncertainty in the value's own unit; 0 for all but measures. */
export const displayUncertainty = (value: unknown) => (isMeasure(value) ? value.u / value.factor : 0)

/** In the value's own unit; null for what is neither a number nor a measure. */
export function numericValue(value: unknown): number | null {
  return typeof value === 'number' ? value : isMeasure(value) ? value.value : null
}
