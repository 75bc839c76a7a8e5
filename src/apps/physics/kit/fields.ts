import { formatDecimal } from '../../../domain/physics/electricity/electric-values.ts'
import { type Option, optionsOf } from '../../../kit/frames/options.ts'
import { between, choice, type Schema, type Shape, type StateOf } from '../../../kit/frames/schema.ts'

/** What a tab saves: the fields of `saved.record`, with `ranged` for those that a slider sets and `named` for choices. */
export type Fields = { readonly [field: string]: Shape }
export type SettingsOf<F extends Fields> = { -readonly [Key in keyof F]: StateOf<F[Key]> }

export type Ranged = Schema<number> & {
  min: number
  max: number
  step: number
  reach?: readonly [least: number, most: number]
}

/**
 * A number with its range said once, for the check of what was saved and for its slider. In `reach` lies what may be written:
 * the slider offers what shows well, and the problems of a book have cannon balls and wheels of a lorry.
 */
export const ranged = (
  initial: number,
  min: number,
  max: number,
  step: number,
  reach?: Ranged['reach'],
): Ranged => Object.assign(between(initial, ...(reach ?? [min, max])), { min, max, step, reach })

export type Named<Value extends string> = Schema<Value> & { options: readonly Option<Value>[] }

/** A choice with the names that the user sees said once, for the check of what was saved, its control and the menu. */
export function named<const Value extends string>(
  names: Readonly<Record<Value, string | { name: string }>> | readonly { id: Value; name: string }[],
  initial?: NoInfer<Value>,
): Named<Value> {
  const options = Array.isArray(names)
    ? names.map(({ id, name }): Option<Value> => [id, name])
    : optionsOf(names as Record<Value, string>)
  const values = options.map(([value]) => value)
  return Object.assign(choice<Value>(values, initial), { options })
}

/** Substances to choose from, each with its density in its name. */
export const withDensity = <Id extends string>(rows: readonly { id: Id; name: string; rho: number }[]) =>
  rows.map(({ id, name, rho }) => ({ id, name: `${name} (${formatDecimal(rho, 5)} kg/m³)` }))

/** The nearest value that the slider of a field can take: for what is dragged in a scene. */
export function snapTo({ min, max, step }: Ranged, value: number): number {
  return Math.min(max, Math.max(min, Number((Math.round(value / step) * step).toPrecision(12))))
}

/** The field `g` of a tab that lets the user choose it. */
export const gravityField = ranged(9.81, 1, 25, 0.01, [0.001, 1000])
