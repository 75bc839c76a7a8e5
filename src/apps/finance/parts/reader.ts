import { markFault, nxCompile, nxReadInt } from '../../../kit/frames/numeric-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { type DecimalNumber, decimal } from '../money/decimal.ts'
import { checkRate } from '../money/factors.ts'
import { parseNumeral } from '../money/numerals.ts'

type Engines = Pick<AppContext, 'engines'>

export interface Demands {
  sign?: 'positive' | 'not negative'
  /** What an empty field stands for. */
  empty?: string
}

/**
 * A numeral, or a quotient of two, with all its digits; any other expression as far as a double goes. Rejects with a
 * sentence about `name`, such as "la tasa".
 */
export async function readDecimalField(
  ctx: Engines,
  text: string,
  name: string,
  { sign, empty = '' }: Demands = {},
): Promise<DecimalNumber> {
  const written = text.trim() || empty
  if (!written) throw new Error(`Falta ${name}.`)
  const value = parseNumeral(written) ?? parseQuotient(written) ?? (await evaluate(ctx, written))
  if (!value?.isFinite()) throw new Error(`Revisa ${name}: «${written}» no es un número válido.`)
  if (sign === 'positive' && value.lte(0)) throw new Error(`Revisa ${name}: hace falta un número positivo.`)
  if (sign && value.lt(0)) throw new Error(`Revisa ${name}: no se admite un número negativo.`)
  return value
}

export type Reader<Key extends string> = ReturnType<typeof createReader<Key>>

/** Reads the fields of a record; one that cannot be read is marked. */
export function createReader<Key extends string>(
  ctx: Engines,
  record: Record<Key, string>,
  inputs: Partial<Record<Key, Element>>,
) {
  const text = <Value>(key: Key, reader: (text: string) => Value | Promise<Value>) =>
    markingFault(inputs[key], async () => reader(record[key]))
  const readPercent = async (written: string, name: string, demands?: Demands) =>
    (await readDecimalField(ctx, written.replace(/%\s*$/, ''), name, demands)).div(100)
  const readRate = async (written: string, name: string, demands?: Demands) =>
    checkRate(await readPercent(written, name, demands), name[0]!.toUpperCase() + name.slice(1))
  const list = (key: Key, reader: (entry: string) => Promise<DecimalNumber>) =>
    text(key, (written) => Promise.all((written.match(/[^\s;]+/g) ?? []).map(reader)))

  return {
    text,
    isEmpty: (key: Key) => !record[key].trim(),
    amount: (key: Key, name: string, demands?: Demands) =>
      text(key, (written) => readDecimalField(ctx, written, name, demands)),
    /** A percentage, as a fraction. */
    percent: (key: Key, name: string, demands?: Demands) =>
      text(key, (written) => readPercent(written, name, demands)),
    /** The same, above −100 %. */
    rate: (key: Key, name: string, demands?: Demands) =>
      text(key, (written) => readRate(written, name, demands)),
    whole: (key: Key, name: string, min: number, max: number, empty = '') =>
      text(key, (written) => readWholeField(ctx, written.trim() || empty, name, min, max)),
    amounts: (key: Key, name: string, demands?: Demands) =>
      list(key, (entry) => readDecimalField(ctx, entry, name, demands)),
    rates: (key: Key, name: string) => list(key, (entry) => readRate(entry, name)),
  }
}

/** `name` begins a sentence. */
export async function readWholeField(ctx: Engines, text: string, name: string, min: number, max: number) {
  if (!text.trim()) throw new Error(`Falta ${name[0]!.toLowerCase()}${name.slice(1)}.`)
  return nxReadInt(ctx, parseNumeral(text)?.toString() ?? text, name, min, max)
}

export async function markingFault<Value>(input: Element | undefined, read: () => Promise<Value>) {
  try {
    return await read()
  } catch (error) {
    if (input) markFault(input)
    throw error
  }
}

function parseQuotient(text: string) {
  const [above, below, ...more] = text.split('/').map(parseNumeral)
  return below && !more.length ? above?.div(below) : undefined
}

async function evaluate(ctx: Engines, text: string) {
  // "20 00" is a slip of the finger, not a product.
  if (/\d\s+\d/.test(text)) return undefined
  const formula = await nxCompile(ctx, text, []).catch(() => undefined)
  return formula && decimal(formula()).toSignificantDigits(15)
}
