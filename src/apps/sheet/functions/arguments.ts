import { DECIMAL_POINT_HINT } from '../language/parser.ts'
import { toText } from '../values/format.ts'
import { readBoolean } from '../values/literal.ts'
import {
  attempt,
  type CellValue,
  collapse,
  fail,
  isRange,
  type RangeValue,
  type SheetValue,
  sheetError,
  sound,
  toAmount,
  toNumber,
} from '../values/value.ts'

/** Gets the values of all its arguments, and a giver of ids for the uncertainties that it makes. Never throws. */
export interface SheetFunction {
  (args: readonly SheetValue[], newSource: () => string): SheetValue
  accepts(count: number): boolean
}

type Body = (args: readonly SheetValue[], newSource: () => string) => SheetValue

/** A function of so many arguments. Its body may give up at any point: the readers below do so at an error. */
export function takes(least: number, most: number, body: Body): SheetFunction {
  const accepts = (count: number) => count >= least && count <= most
  const call: Body = (args, newSource) => {
    if (accepts(args.length)) return attempt(() => body(args, newSource))
    const wanted = least === most ? `${least}` : `${least} o ${most}`
    const hint = args.length > most ? ` ${DECIMAL_POINT_HINT}` : ''
    return sheetError(
      '#N/A',
      `La función lleva ${wanted} argumento${most > 1 ? 's' : ''}, no ${args.length}.${hint}`,
    )
  }
  return Object.assign(call, { accepts })
}

export const takesAny = (body: Body) => takes(0, Infinity, body)

export const takesNone = (name: string, body: () => number) =>
  takesAny((args) => (args.length ? fail('#N/A', `${name}() no lleva argumentos.`) : body()))

type Argument = SheetValue | undefined

export const valueOfArgument = (arg: Argument) => sound(collapse(arg ?? null))
export const numberOf = (arg: Argument) => sound(toNumber(arg ?? null))
export const amountOf = (arg: Argument) => sound(toAmount(arg ?? null))
export const textOf = (arg: Argument) => toText(valueOfArgument(arg))

export function booleanOf(arg: Argument): boolean {
  const value = valueOfArgument(arg)
  if (typeof value !== 'string' || value === '') return numberOf(value) !== 0
  return readBoolean(value.trim()) ?? fail('#VALOR!', `«${value}» no es VERDADERO ni FALSO.`)
}

export function rangeOf(arg: Argument, refusal = 'El primer argumento debe ser un rango.'): RangeValue {
  return isRange(sound(arg)) ? (arg as RangeValue) : fail('#VALOR!', refusal)
}

/** The arguments, with the cells of each range in its place. */
export const flatten = (args: readonly SheetValue[]): CellValue[] =>
  args.flatMap((arg) => (isRange(arg) ? arg.cells : [arg]))
