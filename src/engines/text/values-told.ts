import type { CasDefinition } from '../engine.ts'
import { withGreekSigns } from '../tree/names.ts'
import { isSameName } from './defined-names.ts'
import { undefinedVariable } from './wording.ts'

/** «Con a = 3 y c = 1.»: what an answer says of letters whose values it took. Nothing when there are none. */
export function withValues(letters: readonly (readonly [name: string, value: string])[]): string[] {
  return letters.length ? [withGiven(letters.map(withValue))] : []
}

/** «Con densidad 1,12 g/mL.»: what else an answer was computed with. */
export const withGiven = (items: readonly string[]): string => `Con ${listed(items)}.`

/** a, x e y. */
export const listed = (items: readonly string[]): string =>
  LIST.formatToParts(items)
    .map(({ value }, at, parts) =>
      value === ' y ' && /^y(?!\p{L})/u.test(parts[at + 1]?.value ?? '') ? ' e ' : value,
    )
    .join('')
const LIST = new Intl.ListFormat('es')

const withValue = ([name, value]: readonly [name: string, value: string]) =>
  withGreekSigns(
    /^-?\d*\.\d{9,}$/.test(value)
      ? `${name} ≈ ${Number(Number(value).toPrecision(6))}`
      : `${name} = ${value}`,
  )

/** a, or f(x). */
export const headOf = ({ name, params }: CasDefinition) =>
  withGreekSigns(params.length ? `${name}(${params.join(', ')})` : name)

/**
 * What became of the names: «Ahora a = 7.» A step back takes a definition and leaves its line, under which the next one would be
 * computed with another value. Empty when nothing did.
 */
export function definitionsChanged(before: readonly CasDefinition[], now: readonly CasDefinition[]): string {
  const textOf = (definition: CasDefinition) => `${headOf(definition)} = ${definition.body}`
  const known = before.map(textOf)
  const made = now.map(textOf).filter((text) => !known.includes(text))
  const gone = before.filter(({ name }) => !now.some((other) => other.name === name)).map(textOf)
  return [made.length > 0 && `Ahora ${listed(made)}.`, gone.length > 0 && `Ya sin ${listed(gone)}.`]
    .filter(Boolean)
    .join(' ')
}

/** What nobody can type again at a glance is not lost without a word: «Antes: f(x) = x^2-2.» A number is. */
export function replacedBy(definition: CasDefinition, definitions: readonly CasDefinition[]): string[] {
  const before = definitions.find(({ name }) => isSameName(name, definition.name))
  if (!before || (!before.params.length && NUMBER.test(before.body))) return []
  if (before.body === definition.body && headOf(before) === headOf(definition)) return []
  const written = before.body.replace(/(?<=(?<![\w.])[\d.]+)\*(?=[A-Za-z(])/g, '').replaceAll('*', '·')
  return [`Antes: ${withValue([headOf(before), written])}.`]
}

const NUMBER = /^[-\d./()\s]+(?:e[-+]?\d+)?$/

/** The answer to a name without a value, with the way to give it one. */
export function valueMissing(name: string): string {
  const written = withGreekSigns(name)
  return `${undefinedVariable(written)} Defínela con ${written} := valor.`
}
