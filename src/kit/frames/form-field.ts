import type { Field } from '../../shell/writing/field.ts'

/** A field or a list, or the label around it. */
export type FormField = Field | HTMLSelectElement | HTMLLabelElement
export type FieldOrList = HTMLInputElement | HTMLSelectElement

export const controlOf = (field: FormField): FieldOrList =>
  (field instanceof HTMLLabelElement ? field.control : field) as FieldOrList
