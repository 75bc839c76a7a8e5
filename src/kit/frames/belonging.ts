import { fire, showValue } from '../../shell/ui/text-field.ts'
import { isExample } from '../../shell/writing/examples.ts'
import { type Field, isField } from '../../shell/writing/field.ts'

/** A field or a list, or the label around it. */
export type FormField = Field | HTMLSelectElement | HTMLLabelElement

export const controlOf = (field: FormField): Field | HTMLSelectElement =>
  field instanceof HTMLLabelElement ? (field.control as HTMLInputElement) : field

/**
 * What a field holds belongs to what stands in others, its owners, as a derivative to its function: it goes when another function
 * is written, and comes back with the first one. The form hears it as if it had been typed, together with the owner's text.
 * What an app itself puts into a form, as an example does, belongs together; it sets all of it.
 */
export function belongsTo<Belonging extends FormField>(
  belonging: Belonging,
  ...owners: readonly FormField[]
): Belonging {
  const field = controlOf(belonging) as HTMLInputElement
  const controls = owners.map(controlOf)
  const owned = () => JSON.stringify(controls.map(({ value }) => value))
  let known = { owned: '', text: '' }
  /** It was written before its owner was: it waits for that. */
  let isEarly = false
  let isUntold = false

  function look(owner: Field | HTMLSelectElement) {
    if (!field.value) return
    known = { owned: owned(), text: field.value }
    isEarly = isField(owner) && (!owner.value || isExample(owner)) && !isExample(field)
  }
  function follow() {
    const text = isEarly || owned() === known.owned ? known.text : ''
    if (field.value === text) return
    showValue(field, text)
    fire(field, 'input')
    isUntold = true
  }
  function tell() {
    if (isUntold) fire(field, 'change')
    isUntold = false
  }
  for (const owner of controls) {
    const on = (type: string, listener: () => void) => owner.addEventListener(type, listener, true)
    on('focusin', () => look(owner))
    on('input', follow)
    // Before the form computes with the owner's new text.
    on('change', () => {
      follow()
      tell()
      look(owner)
    })
    on('focusout', tell)
  }
  return belonging
}
