import { wholeNumeral } from '../../../engines/tree/number-marks.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'

type Engines = Pick<AppContext, 'engines'>

/**
 * Reads a formula that a user typed as a function of the named variables, in their order. Rejects with a sentence that
 * can be shown, as the other readers do.
 */
export async function nxCompile(
  ctx: Engines,
  text: string,
  variables: string[],
): Promise<(...values: number[]) => number> {
  if (!text.trim()) throw new Error('Falta una expresión.')
  const formula = (await ctx.engines.get('numeric')).readFormula(text, variables)
  if (!formula.ok) throw new Error(formula.error)
  return formula.fn
}

const NUMERAL = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i

/** Reads a number, also one written as `sqrt(2)/2`. `name` is what the field is called in a message. */
export async function nxReadNumber(ctx: Engines, text: string, name: string): Promise<number> {
  const written = text.trim()
  if (!written) throw new Error(`Falta ${name}.`)
  const value = NUMERAL.test(written) ? Number(written) : (await nxCompile(ctx, written, []))()
  if (!Number.isFinite(value)) throw new Error(`${name} no es un número válido.`)
  return value
}

export async function nxReadInt(
  ctx: Engines,
  text: string,
  name: string,
  min: number,
  max: number,
): Promise<number> {
  const value = await nxReadNumber(ctx, wholeNumeral(text), name)
  if (Number.isInteger(value) && value >= min && value <= max) return value
  throw new Error(`${name} debe ser un entero entre ${min} y ${max}.`)
}
