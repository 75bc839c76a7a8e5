import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { type OperationField, readField, settleForm } from './fields.ts'
import { latexOf, type OperationSubmission } from './submissions.ts'

/** An operation of the Operaciones catalog: a template for the input line, or a form that computes. */
export type OperationSpec = {
  /** Its place in the catalog of topics: category/subtopic/topic word. */
  item: string
} & ({ insert: string; fields?: undefined } | ({ insert?: undefined; id: string; title: string } & FormParts))

interface FormParts<Values extends Record<string, unknown> = Record<string, never>> {
  fields: { [Key in keyof Values]: OperationField<Values[Key]> }
  /**
   * Gets what the fields mean, their LaTeX, and what the user has defined. What is wrong with them is thrown, in a sentence for
   * the user.
   */
  build(values: Values, tex: Record<keyof Values, string>, own: DefinedNames): OperationSubmission
}

export type FormSpec = Extract<OperationSpec, FormParts>

/** A form; without a title of its own it has that of its topic. */
export const form = <Values extends Record<string, unknown>>(
  spec: { id: string; item: string; title?: string } & FormParts<Values>,
) => ({ title: topicLabel(spec.item.split('/')[2]!), ...spec }) as unknown as FormSpec

/** A letter that stands alone is a symbol: e, π and t de Student keep theirs. */
export const topicLabel = (word: string) =>
  word.replace(/\p{L}/u, (letter) =>
    /^\P{L}*\p{L}(?!\p{L})/u.test(word) ? letter : letter.toLocaleUpperCase('es'),
  )

/** What a form asks for that is filled in with this LaTeX, and with the choices of its lists. */
export function submissionOf(
  { fields, build }: FormSpec,
  written: Record<string, string>,
  own: DefinedNames = [],
): OperationSubmission {
  const { typed } = settleForm(fields, written)
  const values: Record<string, unknown> = {}
  const texts: Record<string, string> = {}
  const tex: Record<string, string> = {}
  for (const [key, field] of Object.entries<OperationField>(fields)) {
    const { text, latex } = readField(key, field, typed, own)
    const found = field.unless && !text.trim() ? field.unless.found(texts) : undefined
    texts[key] = found ?? text
    values[key] = field.read(texts[key], own)
    tex[key] = found ? latexOf(found) : latex
  }
  return build(values as never, tex as never, own)
}
