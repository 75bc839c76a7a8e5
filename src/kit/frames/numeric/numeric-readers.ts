import { parseMatrixText, parseVectorText } from '../../../engines/numeric/numerical-tools.ts'
import { settleText, wholeNumeral } from '../../../engines/tree/number-marks.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { TextKey } from '../controls.ts'
import { type NxField, nxBox } from './numeric-parts.ts'

/** What the readers need. What the user has `written` into the form tells how numbers such as 1.500 are meant. */
export type NxContext = Pick<AppContext, 'engines'> & { written?: readonly string[] }

/**
 * What a user has `written` into these fields, and what to say of its numbers. `lists` are those that take a vector, or a matrix
 * where they have several lines; what was `given` by defaults and examples tells nothing.
 */
export function nxReadTogether<State extends object>(
  fields: readonly NxField<TextKey<State>>[],
  state: State,
  given: readonly Partial<State>[],
  lists: readonly string[] = [],
) {
  const open = fields.filter(({ type }) => type !== 'select' && type !== 'number')
  const entriesIn = (type?: string) => (text: string) =>
    type === 'textarea' ? parseMatrixText(text, String).flat() : parseVectorText(text, String)
  const { written, notes } = readTogether(
    Object.fromEntries(open.map(({ key }) => [key, state[key] as string])),
    given,
    Object.fromEntries(
      open.filter(({ key }) => lists.includes(key)).map(({ key, type }) => [key, entriesIn(type)]),
    ),
  )
  return { written, remarks: notes.map((note) => nxBox('help', note)) }
}

/**
 * Reads a formula that a user typed as a function of the named variables, in their order. Rejects with a sentence that
 * can be shown, as the other readers do.
 */
export async function nxCompile(
  { engines, written }: NxContext,
  text: string,
  variables: string[],
): Promise<(...values: number[]) => number> {
  if (!text.trim()) throw new Error('Falta una expresión.')
  const formula = (await engines.get('numeric')).readFormula(text, variables, { written })
  if (!formula.ok) throw new Error(formula.error)
  return formula.fn
}

const NUMERAL = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i

/** Reads a number, also one written as `sqrt(2)/2`. `name` is what the field is called in a message. */
export async function nxReadNumber(ctx: NxContext, text: string, name: string): Promise<number> {
  const settled = settleText(text.trim(), ctx.written ?? []).text
  if (!settled) throw new Error(`Falta ${name}.`)
  const value = NUMERAL.test(settled) ? Number(settled) : (await nxCompile(ctx, settled, []))()
  if (!Number.isFinite(value)) throw new Error(`${asSubject(name)} no es un número válido.`)
  return value
}

export async function nxReadInt(
  ctx: NxContext,
  text: string,
  name: string,
  min: number,
  max: number,
): Promise<number> {
  const value = await nxReadNumber(ctx, wholeNumeral(text), name)
  if (Number.isInteger(value) && value >= min && value <= max) return value
  throw new Error(`${asSubject(name)} debe ser un entero entre ${min} y ${max}.`)
}

/** «el paso» begins a sentence as «El paso»; a letter such as h stays. */
const asSubject = (name: string) =>
  name.replace(/^(?:el|la) /, (article) => `${article[0]!.toUpperCase()}${article.slice(1)}`)
