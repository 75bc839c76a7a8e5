import { magnitudesAmong } from '../../../engines/text/constant-as-letter.ts'
import { capitalized } from '../../../engines/text/wording.ts'
import {
  type Guess,
  guess,
  guessTexts,
  isDoubtful,
  NUMERAL,
  settleAmount,
  shownMark,
  wholeNumeral,
} from '../../../engines/tree/number-marks.ts'
import { markFault, nxCompile, nxReadInt } from '../../../kit/frames/numeric/numeric-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { checkRate } from '../money/factors.ts'
import { type DecimalNumber, decimal } from '../numbers/decimal.ts'
import { parseNumeral, withoutGroups } from '../numbers/numerals.ts'

type Engines = Pick<AppContext, 'engines'>

export interface Demands {
  sign?: 'positive' | 'not negative'
  /** What an empty field stands for. */
  empty?: string
  /** The price of something is near this value. */
  near?: DecimalNumber
}

export type Reader<Key extends string> = ReturnType<typeof createReader<Key>>

/** Reads the fields of a record for one computation; one that cannot be read is marked. */
export function createReader<Key extends string>(
  ctx: Engines,
  record: Record<Key, string>,
  inputs: Partial<Record<Key, Element>>,
) {
  const guesses: Guess[] = []
  const tell = (guess: Guess) => void guesses.push(guess)
  /** Whoever writes decimals with a comma means thousands by a point. */
  const hasCommas = JSON.stringify(record)
    .match(NUMERAL)
    ?.some((numeral) => shownMark(numeral) === ',')
  const writtenOut: Partial<Record<Key, string>> = {}
  function settled(written: string) {
    const { text, guesses } = settleAmount(written)
    for (const guess of guesses) if (!hasCommas || guess.written.includes(',')) tell(guess)
    return text
  }

  const text = <Value>(key: Key, reader: (text: string) => Value | Promise<Value>) =>
    markingFault(inputs[key], async () => reader(record[key]))
  async function amountIn(written: string, name: string, demands?: Demands) {
    checkWhole(written, name)
    return readDecimalField(ctx, settled(written), name, demands, written)
  }
  /** Each number there is a percentage, so 12%/12 is 1 %. */
  const percentIn = async (written: string, name: string, demands?: Demands) =>
    (await readDecimalField(ctx, written.replaceAll('%', ''), name, demands, written)).div(100)
  const rateIn = async (written: string, name: string, demands?: Demands) =>
    checkRate(await percentIn(written, name, demands), capitalized(name))
  /** `name` begins a sentence. */
  async function wholeIn(written: string, name: string, min: number, max: number) {
    if (!written.trim()) throw new Error(`Falta ${name[0]!.toLowerCase()}${name.slice(1)}.`)
    const plain = settled(wholeNumeral(written))
    return nxReadInt(ctx, parseNumeral(plain)?.toString() ?? plain, name, min, max)
  }
  const field = (reader: typeof amountIn) => (key: Key, name: string, demands?: Demands) =>
    text(key, (written) => reader(written, name, demands))
  const list = (reader: typeof amountIn) => (key: Key, name: string, demands?: Demands) =>
    text(key, (written) => Promise.all(itemsOf(written).map((entry) => reader(entry, name, demands))))

  return {
    /** How the numerals that have two readings were read. */
    doubts: () => guessTexts(guesses),
    tell,
    /** What the other fields have settled, as it was read: the next question may be asked without them. */
    writtenOut,
    text,
    amountIn,
    wholeIn,
    isEmpty: (key: Key) => !record[key].trim(),
    /** Money or units, which may be written with a mark between thousands. */
    amount: field(amountIn),
    /**
     * A price as markets quote it, with three decimals: a lone mark is the decimal one, unless that is further from the value
     * of what is paid for. Either is told.
     */
    quotation: field((written, name, demands) => {
      checkWhole(written, name)
      const numeral = written.replace(/[$€£¥]/g, '').trim()
      if (!isDoubtful(numeral)) return readDecimalField(ctx, numeral, name, demands)
      const distance = (read: string) => Math.abs(Math.log(Number(read) / Number(demands?.near ?? read)))
      const [decimals, thousands] = [guess(numeral, false), guess(numeral, true)]
      const nearer = distance(thousands.read) < distance(decimals.read) ? thousands : decimals
      tell(nearer)
      return readDecimalField(ctx, nearer.read, name, demands)
    }),
    /**
     * A time or a factor: a lone mark is the decimal one, but for a point where others have commas. So has the `rate` of 3,125 %:
     * none has thousands.
     */
    number: (key: Key, name: string, { rate, ...demands }: Demands & { rate?: Key } = {}) =>
      text(key, (written) => {
        const isGrouped = hasCommas || (rate && /\d,\d/.test(record[rate]))
        const plain = written.replace(NUMERAL, (numeral) => {
          if (!isGrouped || !isDoubtful(numeral) || numeral.includes(',')) return numeral
          const thousands = guess(numeral, true)
          tell(thousands)
          return thousands.read
        })
        if (plain !== written) writtenOut[key] = plain
        return readDecimalField(ctx, plain, name, demands)
      }),
    /** A percentage, as a fraction. */
    percent: field(percentIn),
    /** The same, above −100 %. */
    rate: field(rateIn),
    whole: (key: Key, name: string, min: number, max: number, empty = '') =>
      text(key, (written) => wholeIn(written.trim() || empty, name, min, max)),
    amounts: list(amountIn),
    rates: list(rateIn),
  }
}

/** 3,1 % 8,4 % and 3,1, 8,4 are two entries. */
const itemsOf = (text: string) =>
  text
    .replace(/\s+%/g, '%')
    .split(/\s*;\s*|,?\s+/)
    .filter(Boolean)

export async function markingFault<Value>(input: Element | undefined, read: () => Promise<Value>) {
  try {
    return await read()
  } catch (error) {
    if (input) markFault(input)
    throw error
  }
}

/**
 * A numeral, or a quotient of two, with all its digits; any other expression as far as a double goes. Rejects with a
 * sentence about `name`, such as "la tasa".
 */
async function readDecimalField(
  ctx: Engines,
  text: string,
  name: string,
  { sign, empty = '' }: Demands = {},
  typed = text,
): Promise<DecimalNumber> {
  const written = text.trim() || empty
  if (!written) throw new Error(`Falta ${name}.`)
  const value =
    parseNumeral(written) ?? parseQuotient(written) ?? (await evaluate(ctx, withoutGroups(written)))
  if (!value?.isFinite()) throw new Error(`Revisa ${name}: «${typed.trim()}» no es un número válido.`)
  if (sign && (sign === 'positive' ? value.lte(0) : value.lt(0))) throw new Error(signRefusal(name, sign))
  return value
}

/** Money is no 10% without what it is a part of. */
function checkWhole(written: string, name: string) {
  const [share] = /^[\d.,]+\s*%$/.exec(written.trim()) ?? []
  if (share) throw new Error(`Revisa ${name}: ¿${share} de qué? Escribe la cantidad, o 2000·${share}.`)
}

/** Its verb and adjective agree with the article of `name`. */
function signRefusal(name: string, sign: Demands['sign']) {
  const ending = /^l(as?|os) /.exec(name)?.[1] ?? 'o'
  const plural = ending.endsWith('s') ? 'n' : ''
  const demand = sign === 'positive' ? `debe${plural} ser positiv` : `no puede${plural} ser negativ`
  return `${capitalized(name)} ${demand}${ending}.`
}

function parseQuotient(text: string) {
  const [above, below, ...more] = text.split('/').map(parseNumeral)
  return below && !more.length ? above?.div(below) : undefined
}

async function evaluate(ctx: Engines, text: string) {
  // "20 00" is a slip of the finger, not a product.
  if (/\d\s+\d/.test(text)) return undefined
  // 5e is half of 5e3: no letter has a value here, but the e of e^0,05.
  const letters = magnitudesAmong(text)
  const formula = await nxCompile(ctx, text, letters).catch(() => undefined)
  return formula && decimal(formula(...letters.map(() => Number.NaN))).toSignificantDigits(15)
}
