/** A command of the catalog: a word to type with its arguments, and a form that asks for them. */
export interface CasCommandSpec {
  id: string
  /** The word that is typed; the command bridge may know others for it. */
  name: string
  label: string
  /** The operation of the algebra engine, and what this command adds to every request. */
  op: string
  fixed?: Readonly<Record<string, string>>
  fields: readonly CasCommandField[]
  examples: readonly CasCommandExample[]
  hint?: string
  /** All that is typed between the parentheses is one text, `expr`. */
  allInExpr?: true
  /** What else people call it when they ask for it in a line. */
  spoken?: readonly string[]
  /** What it is called in English, where no word of the command bridge says so. */
  english?: string
  /** Its place in the taxonomy of topics: category/topic. */
  topic: string
}

export interface CasCommandField {
  /** The field of the request that it fills. */
  key: string
  label: string
  value?: string
  placeholder?: string
  options?: readonly string[]
  /** It takes several items: there 3,2 are two. */
  isList?: true
}

/** Fields that are not named take their own defaults. */
export interface CasCommandExample {
  label: string
  values: Readonly<Record<string, string>>
}

export interface CasCommandSection {
  id: string
  label: string
  commands: readonly CasCommandSpec[]
}

export const expressionField = (placeholder: string, label = 'Expresión'): CasCommandField => ({
  key: 'expr',
  label,
  placeholder,
})

export const variableField = (value = 'x', label = 'Variable'): CasCommandField => ({
  key: 'var',
  label,
  value,
  isList: true,
})

export const limitPointField: CasCommandField = { key: 'point', label: 'Tiende a', value: '0' }

/** Examples as they are read and what they fill in; a text alone is the expression. */
export function examples(
  table: readonly (readonly [label: string, values: string | Record<string, string>])[],
): CasCommandExample[] {
  return table.map(([label, values]) => ({
    label,
    values: typeof values === 'string' ? { expr: values } : values,
  }))
}
