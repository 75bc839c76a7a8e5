/** A choice: what is stored, and what is shown. */
export type Option<Value extends string = string> = readonly [value: Value, label: string]

/** The choices of a list, from their names by value, or from a table whose rows have a label or a name. */
export function optionsOf<Value extends string>(
  table: Readonly<Record<Value, string | { label: string } | { name: string }>>,
): [value: Value, label: string][] {
  const nameOf = (row: string | { label: string } | { name: string }) =>
    typeof row === 'string' ? row : 'label' in row ? row.label : row.name
  return (Object.keys(table) as Value[]).map((value) => [value, nameOf(table[value])])
}

/** Only what is stored. */
export const valuesOf = <Value extends string>(table: Readonly<Record<Value, unknown>>) =>
  Object.keys(table) as Value[]
