import { sampleSummary } from '../../../../domain/statistics/lists.ts'
import type { TypedSample } from '../../../../domain/statistics/readers.ts'
import { StatsError } from '../../../../domain/statistics/stats-error.ts'
import { settleFields } from '../../../../engines/tree/number-marks.ts'
import { type Option, optionsOf } from '../../../../kit/frames/controls.ts'
import {
  type DataLists,
  hasData,
  type ListName,
  listValues,
  namedLists,
  STATS_LISTS,
} from '../../data/lists.ts'

/** The fields of the procedures' forms. Numbers stay as they were typed: the statistics engine reads them. */

export type Value = string | string[][]
export type Values = Record<string, Value>

export interface FieldSpec<Entered extends Value = Value> {
  kind: 'num' | 'text' | 'sel' | 'list' | 'lists' | 'table'
  label: string
  def: Entered
  /** The number counts something, so that 1.000 can only be a thousand. */
  isWhole?: boolean
  /** The choices of a `sel` or a `list`. */
  opts?: readonly Option[]
  /** The rows of a `list`, if one is chosen, go with those of the others, so that no frequencies count. */
  isPaired?: boolean
  /** The `list` is a sample by itself, so that one's own is the one that Descriptiva shows. */
  isSample?: boolean
  /** Makes a `text` a text area. */
  rows?: number
  /** It may be left empty, and then this holds. */
  empty?: string
  /** What it is called where the answer begins with it, if not as its label. Empty: it doesn't. */
  said?: string
  /** The answer itself shows it, but a refusal doesn't. */
  isShown?: boolean
  /** Shows the field only while it holds; a hidden one keeps its value. */
  when?(values: Values): boolean
}

export const number = (label: string, def = ''): FieldSpec<string> => ({ kind: 'num', label, def })

export const count = (label: string, def = '') => ({ ...number(label, def), isWhole: true })

export const text = (label: string, def = '', rows?: number): FieldSpec<string> => ({
  kind: 'text',
  label,
  def,
  rows,
})

/** By default, the first of the options. Mostly, the answer is named after what is chosen. */
export function choice<const Id extends string>(
  label: string,
  labels: Readonly<Record<Id, string | { name: string }>> | readonly Option<Id>[],
  def?: NoInfer<Id>,
): FieldSpec<Id> {
  const opts: readonly Option<Id>[] = Array.isArray(labels) ? labels : optionsOf(labels as Record<Id, string>)
  return { kind: 'sel', label, def: def ?? opts[0]![0], opts, said: '' }
}

const LISTS = STATS_LISTS.map((name) => [name, name] as const)

export const list = (label: string, def: ListName): FieldSpec<ListName> => ({
  kind: 'list',
  label,
  def,
  opts: LISTS,
})

export const sampleList = (label: string, def: ListName) => ({ ...list(label, def), isSample: true })

export const pairedList = (label: string, def: ListName) => ({ ...list(label, def), isPaired: true })

export function optionalList(label: string, isPaired = false): FieldSpec<ListName | ''> {
  return { isPaired, kind: 'list', label, def: '', opts: [['', '— ninguna —'], ...LISTS] }
}

/** The same field, which may be left empty. */
export const ifGiven = (field: FieldSpec<string>, empty: string): FieldSpec<string> => ({ ...field, empty })

export const said = <Entered extends Value>(name: string, field: FieldSpec<Entered>): FieldSpec<Entered> => ({
  ...field,
  said: name,
})

export const shownInAnswer = <Entered extends Value>(field: FieldSpec<Entered>) => ({
  ...field,
  isShown: true,
})

export const lists = (label: string, def: string): FieldSpec<string> => ({ kind: 'lists', label, def })

export const table = (label: string, def: string[][]): FieldSpec<string[][]> => ({
  kind: 'table',
  label,
  def,
})

export function when<Entered extends Value>(
  holds: (values: Values) => boolean,
  field: FieldSpec<Entered>,
): FieldSpec<Entered> {
  return { ...field, when: holds }
}

export const tail = choice('Hipótesis alternativa H₁', {
  two: '≠  bilateral',
  less: '<  unilateral izquierda',
  greater: '>  unilateral derecha',
})
export const alpha = shownInAnswer(number('α (significación)', '0.05'))
export const conf = said('Confianza', shownInAnswer(number('Nivel de confianza', '0.95')))
export const varianceMode = choice('Supuesto', {
  welch: 'varianzas distintas (Welch)',
  pooled: 'varianzas iguales (combinada)',
})
export const pairedLists = {
  x: said('Antes', pairedList('Lista 1 (antes)', 'L1')),
  y: said('Después', pairedList('Lista 2 (después)', 'L2')),
}
export const twoProportions = {
  x1: count('x₁', '45'),
  n1: count('n₁', '100'),
  x2: count('x₂', '30'),
  n2: count('n₂', '100'),
}
export const groups = said('Grupos', lists('Grupos (una lista por nivel)', 'L1,L2'))

type Suffix = '' | '1' | '2'

/** One sample, as a list or as its summary. A procedure that needs no mean, or no deviation, asks for none. */
export function sampleFields(
  suffix: Suffix,
  def: ListName,
  without?: 'mean' | 'sd',
): Record<never, FieldSpec> {
  const index = { '': '', 1: '₁', 2: '₂' }[suffix]
  const mark = index && ` ${index}`
  const isSummary = (values: Values) => values[`src${suffix}`] === 'sum'
  const summary = { mean: 'resumen n, s', sd: 'resumen n, x̄', all: 'resumen n, x̄, s' }[without ?? 'all']
  return {
    [`src${suffix}`]: choice(`Muestra${mark}`, { list: 'datos de una lista', sum: summary }),
    [`L${suffix}`]: when((values) => !isSummary(values), { ...list(`Lista${mark}`, def), isSample: !suffix }),
    [`n${suffix}`]: when(isSummary, count(`n${index}`, '30')),
    ...(without !== 'mean' && { [`m${suffix}`]: when(isSummary, number(`x̄${index}`, '10')) }),
    ...(without !== 'sd' && { [`s${suffix}`]: when(isSummary, number(`s${index}`, '2')) }),
  }
}

export const twoSamples = (without?: 'mean' | 'sd') => ({
  ...sampleFields('1', 'L1', without),
  ...sampleFields('2', 'L2', without),
})

/** What the fields of `sampleFields` say. */
export function sampleOf(values: Values, data: DataLists, suffix: Suffix = ''): TypedSample {
  const typed = (key: string) => values[key + suffix] as string | undefined
  if (typed('src') === 'sum') return { n: typed('n'), mean: typed('m'), sd: typed('s') }
  return sampleSummary(listValues(data, typed('L') as ListName))
}

export const samplesOf = (values: Values, data: DataLists) => ({
  a: sampleOf(values, data, '1'),
  b: sampleOf(values, data, '2'),
})

/** Of the lists that a `lists` field marks, those with data. */
export function markedLists(marked: string, data: DataLists, minimum: number): ListName[] {
  const names = namedLists(marked).filter((name) => hasData(data.lists[name]))
  if (names.length >= minimum) return names
  throw new StatsError(
    minimum > 1 ? `Marca al menos ${minimum} listas con datos.` : 'Marca al menos 1 lista con datos.',
  )
}

/** The lists of the field `groups`, with their titles. */
export function groupsOf(marked: string, data: DataLists) {
  const names = markedLists(marked, data, 2)
  return {
    values: names.map((name) => listValues(data, name)),
    names: names.map((name) => titleOf(data, name)),
  }
}

export const titleOf = (data: DataLists, name: ListName) => data.titles[name] || name

/** The lists that are chosen. */
export const usedNames = (fields: Record<string, FieldSpec>, values: Values): ListName[] =>
  Object.entries(fields).flatMap(([key, { kind, when }]) =>
    (kind === 'list' || kind === 'lists') && when?.(values) !== false ? namedLists(String(values[key])) : [],
  )

/** Whether the rows of the lists go together. */
export const isPairing = (fields: Record<string, FieldSpec>, values: Values): boolean =>
  Object.entries(fields).some(
    ([key, { isPaired, when }]) => isPaired && values[key] && when?.(values) !== false,
  )

/** The values with the marks of their numbers read as one writer means them, and what is to be told of that. */
export function settleValues(fields: Record<string, FieldSpec>, values: Values) {
  const shown = Object.entries(fields).filter(
    ([, { kind, when }]) => (kind === 'num' || kind === 'text') && when?.(values) !== false,
  )
  const measures = shown.filter(([, { isWhole }]) => !isWhole)
  const settled = settleFields(
    Object.fromEntries(measures.map(([key]) => [key, String(values[key])])),
    Object.fromEntries(measures.map(([key, { def }]) => [key, def])),
    shown.flatMap(([key, { isWhole }]) => (isWhole ? String(values[key]).trim() : [])),
  )
  return { values: { ...values, ...settled.fields }, notes: settled.notes }
}

/** Gives each field its default where `values` holds nothing that it can take. */
export function completeValues(fields: Record<string, FieldSpec>, values: Values): Values {
  for (const [key, { def, opts }] of Object.entries(fields)) {
    const value = values[key]
    const fits = opts
      ? opts.some(([option]) => option === value)
      : Array.isArray(def)
        ? Array.isArray(value) && value.length >= 2 && value.every((row) => row.length === value[0]!.length)
        : typeof value === 'string'
    if (!fits) values[key] = structuredClone(def)
  }
  return values
}
