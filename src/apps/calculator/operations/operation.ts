import type { OperationField } from './fields.ts'
import { fieldText } from './fields.ts'
import type { OperationSubmission } from './submissions.ts'

/** An operation of the Operaciones catalog: a template for the input line, or a form that computes. */
export type OperationSpec = {
  id: string
  /** Its place in the catalog of topics: category/subtopic/topic word. */
  item: string
  title: string
} & ({ insert: string; fields?: undefined } | ({ insert?: undefined } & FormParts))

interface FormParts<Values extends Record<string, unknown> = Record<string, never>> {
  fields: { [Key in keyof Values]: OperationField<Values[Key]> }
  /** Gets what the fields mean, and their LaTeX. What is wrong with them is thrown, in a sentence for the user. */
  build(values: Values, tex: Record<keyof Values, string>): OperationSubmission
}

export type FormSpec = Extract<OperationSpec, FormParts>

export const form = <Values extends Record<string, unknown>>(
  spec: Pick<OperationSpec, 'id' | 'item' | 'title'> & FormParts<Values>,
) => spec as unknown as FormSpec

/** What a form asks for that is filled in with this LaTeX, and with the choices of its lists. */
export function submissionOf({ fields, build }: FormSpec, tex: Record<string, string>): OperationSubmission {
  const values = Object.entries<OperationField>(fields).map(([key, field]) => [
    key,
    field.read(fieldText(field, tex[key]!)),
  ])
  return build(Object.fromEntries(values), tex)
}
