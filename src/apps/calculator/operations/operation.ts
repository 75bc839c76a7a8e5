import { onlyLetter } from '../../../domain/cas-commands/letters.ts'
import type { CasDefinition, CasRequest } from '../../../engines/engine.ts'
import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { namesIn, withDefinitions } from '../../../engines/text/hand-over.ts'
import { withValues } from '../../../engines/text/values-told.ts'
import { type OperationField, readField, settleForm, withGivenValues } from './fields.ts'
import { latexOf, type OperationSubmission, telling } from './submissions.ts'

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

/**
 * What a form asks for that is filled in with this LaTeX, and with the choices of its lists. Where the algebra engine has a letter
 * to choose, it is x.
 */
export function submissionOf(
  spec: FormSpec,
  written: Record<string, string>,
  own: readonly CasDefinition[] = [],
): OperationSubmission {
  const { values, tex, told, strange } = readFields(spec, written, own)
  return telling(spec.build(values as never, tex as never, own), [...withValues([...told]), ...strange])
}

/** The same once `choose` has asked the algebra engine for the letters that were left to it. */
export async function settledSubmissionOf(
  spec: FormSpec,
  written: Record<string, string>,
  own: readonly CasDefinition[],
  choose: (request: CasRequest) => Promise<string>,
): Promise<OperationSubmission> {
  const letters: Record<string, string> = {}
  for (const [key, { variableOf }] of Object.entries<OperationField>(spec.fields)) {
    if (!variableOf || written[key]?.trim()) continue
    const { values } = readFields(spec, written, own)
    const formulas = variableOf.formulas.map((name) => String(values[name]))
    if (!onlyLetter(...formulas))
      letters[key] = latexOf(await choose({ ...variableOf.request, expr: formulas.join(', ') }))
  }
  return submissionOf(spec, { ...written, ...letters }, own)
}

function readFields({ fields }: FormSpec, written: Record<string, string>, own: readonly CasDefinition[]) {
  const entries = Object.entries<OperationField>(fields)
  const asked = entries.map(([key, { when }]) => [key, (when?.(written) !== false && written[key]) || ''])
  const { typed } = settleForm(fields, Object.fromEntries(asked))
  const values: Record<string, unknown> = {}
  const texts: Record<string, string> = {}
  const tex: Record<string, string> = {}
  const told = new Map<string, string>()
  /** Of a variable that may have been written for another formula. */
  const strange: string[] = []
  for (const [key, field] of entries) {
    const { text, latex } = readField(key, field, typed, own)
    const found = field.unless && !text.trim() ? field.unless.found(texts) : undefined
    const given = field.isGiven ? withGivenValues(text, field, own) : { text, told: [] }
    for (const [name, value] of given.told) told.set(name, value)
    const isIn = (formula: string) =>
      namesIn(
        withDefinitions(
          texts[formula]!,
          own.filter(({ name }) => name !== text),
        ),
      ).has(text)
    if (field.variableOf && found === undefined && !field.variableOf.formulas.some(isIn))
      strange.push(`${text} no aparece en la función.`)
    texts[key] = found ?? given.text
    values[key] = field.read(texts[key], own)
    tex[key] = texts[key] === text ? latex : latexOf(texts[key])
  }
  return { values, tex, told, strange }
}
