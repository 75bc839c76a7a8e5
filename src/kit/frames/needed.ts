/** Leaves each app as it stands until it has moved over. */
import type { FormField } from './form-field.ts'

export const needed = <Fields extends readonly FormField[]>(...fields: Fields): Fields => fields
