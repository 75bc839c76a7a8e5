/** Leaves each app as it stands until it has moved over. */
import type { FormField } from './form-field.ts'

export { controlOf, type FormField } from './form-field.ts'
export { onlyLatest } from './only-latest.ts'
export const belongsTo = <Belonging extends FormField>(
  belonging: Belonging,
  ..._owners: readonly FormField[]
): Belonging => belonging
export const whileItFits = <Belonging extends FormField>(
  belonging: Belonging,
  _holds: (own: string, isExample: boolean) => boolean,
): Belonging => belonging
