/**
 * Which texts an app has brought and which are somebody's own. One's own are those that were written in this visit, and
 * those that were saved in the place of an example. What an app shows otherwise is an example, or follows from other fields.
 */
const examples = new Set<string>()
const own = new Set<string>()
const written = new WeakMap<object, string>()
const formulas = new WeakMap<object, string>()

/** Tells of a text that an app begins with. */
export function noteExample(text: string): void {
  if (text) examples.add(text)
}

/** Tells that a formula field holds an example. It must be in the page: it writes what it is given in its own way. */
export function noteFormulaExample(field: Written): void {
  formulas.set(field, field.value)
}

/** Tells of a text that somebody wrote in an earlier visit. */
export function noteOwnText(text: string): void {
  own.add(text)
}

type Written = HTMLElement & { value: string }

export function noteWriting(field: Written): void {
  written.set(field, field.value)
}

/** What was written in a field is known from now on: an app may build its fields anew. */
export function noteLeaving(field: Written): void {
  if (written.get(field) === field.value) own.add(field.value)
}

/** Whether nobody has touched what a field holds. */
export const isExample = (field: Written): boolean =>
  field.localName === 'math-field'
    ? formulas.get(field) === field.value
    : written.get(field) !== field.value && (examples.has(field.value) || !own.has(field.value))
