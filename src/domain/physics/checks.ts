/** The value, when it is a finite number above zero. Otherwise the error names it, as in "La densidad". */
export function positive(value: number | undefined, label: string): number {
  demand(isPositive(value), `${label} debe ser un número positivo.`)
  return value
}

export const isPositive = (value: number | undefined): value is number => Number.isFinite(value) && value! > 0

/** Models refuse their data with a sentence that is shown to the user as it stands. */
export function demand(holds: boolean, message: string): asserts holds {
  if (!holds) throw new Error(message)
}
