/** Leaves each app as it stands until it has moved over. */
import { isField } from '../../shell/writing/field.ts'
import { controlOf, type FormField } from './form-field.ts'

export { drawnInQuestion } from './given.ts'
export function optional<Given extends FormField>(given: Given, empty = ''): Given {
  const field = controlOf(given)
  if (empty && isField(field)) field.setAttribute('placeholder', empty)
  return given
}
