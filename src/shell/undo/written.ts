import { isTextField, type TextField } from '../ui/text-field.ts'
import { isSlider } from '../writing/slider.ts'

/** A field as its user knows it: it is found again when its app has been mounted anew. */
export interface NamedField {
  name: string
  /** Its place among those on show that are called the same. */
  at: number
}

/** What a field held before something was written in it, and after. */
export interface Rewriting {
  was: string
  is: string
  /** How many signs of both stand behind the place where it was written. */
  behind: number
}

/** What a step was made with. It holds no element, so that an app that is thrown away leaves nothing behind. */
export type Written = Rewriting & NamedField

/** None when it is not on show. */
export function nameField(field: TextField, root: ParentNode): NamedField | undefined {
  const name = nameOf(field)
  const at = fieldsNamed(name, root).indexOf(field)
  return at < 0 ? undefined : { name, at }
}

export const findField = (root: ParentNode, { name, at }: NamedField): TextField | undefined =>
  fieldsNamed(name, root)[at]

/** What holds a text, or the number that a slider stands for. */
export const isPlainField = (element: unknown): element is TextField =>
  isTextField(element) || isSlider(element)

const nameOf = (field: TextField) => field.ariaLabel ?? field.labels?.[0]?.textContent ?? ''

const fieldsNamed = (name: string, root: ParentNode) =>
  [...root.querySelectorAll('input, textarea')].filter(
    (field): field is TextField => isPlainField(field) && nameOf(field) === name && field.checkVisibility(),
  )
