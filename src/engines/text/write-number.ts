import { toSuperscript } from '../tree/scripts.ts'

/** `fix` has so many decimals; `sci` and `eng` always a power of ten, which is one of 3, 6, 9 … in `eng`. */
export type Notation = 'auto' | 'fix' | 'sci' | 'eng'

/** How a number is written. Whatever shows one chooses among these; without any it has ten digits. */
export interface NumberStyle {
  /** Significant digits, without idle zeros; decimals in the notation `fix`. */
  digits?: number
  /** Digits after the point instead, zeros and all: for a reading that keeps its width while it changes. */
  decimals?: number
  /** The same without idle zeros. A small number keeps four digits all the same: only 0 passes for 0. */
  atMost?: number
  notation?: Notation
  /** The powers of ten from which, and below which, a number is written in full. */
  full?: readonly [from: number, below: number]
  /** A decimal comma. */
  comma?: boolean
}

export interface WrittenNumber {
  /** For people: −1.5×10⁻⁷, ∞, or a dash for what is no number. */
  text: string
  latex: string
  /** For fields and programs, which read it back: -1.5e-7. */
  typed: string
}

/** A number of any kind and size, or a numeral such as "-1.25e7". */
export type Writable = string | bigint | { toExponential(): string }

/** The one writer of numbers. A bare count means so many digits. It rounds halves away from zero, on the decimal digits: what a person does on paper. */
export function writeNumber(x: Writable, how: NumberStyle | number = {}): WrittenNumber {
  const style = typeof how === 'number' ? { digits: how } : how
  const numeral = typeof x === 'string' || typeof x === 'bigint' ? String(x) : x.toExponential()
  if (numeral.includes('NaN')) return { text: '—', latex: '\\text{—}', typed: 'NaN' }
  const sign = numeral.startsWith('-') ? '-' : ''
  if (numeral.includes('Infinity'))
    return { text: sign ? '−∞' : '∞', latex: `${sign}\\infty`, typed: `${sign}Infinity` }

  const number = readDecimal(numeral)
  const { atMost, notation = 'auto', comma = false } = style
  const fixed = style.decimals ?? (notation === 'fix' ? style.digits : undefined)
  const decimals = fixed ?? (atMost === undefined ? undefined : Math.max(atMost, ownDecimals(number)))
  // A double holds no more than 17.
  const most = typeof x === 'number' ? 17 : 1000
  const count = clamp(style.digits ?? Math.max(4, atMost ?? 10), notation === 'eng' ? 3 : 1, most)
  const kept = decimals === undefined ? count : number.exponent + 1 + clamp(decimals, 0, 20)
  const rounded = roundTo(number, kept)
  const isScientific = notation === 'sci' || notation === 'eng'
  const below = fixed !== undefined ? 21 : atMost !== undefined ? 9 : Math.min(count, 21)
  const full = style.full ?? [fixed === undefined ? -6 : -400, below]
  if (!isScientific && number.exponent >= full[0] && rounded.exponent < full[1]) {
    return withSigns(sign, positional(rounded, fixed), 0, comma)
  }
  const { digits, exponent } = roundTo(number, count)
  const power = notation === 'eng' ? 3 * Math.floor(exponent / 3) : exponent
  return withSigns(sign, positional({ digits, exponent: exponent - power }), power, comma)
}

/**
 * The digits that show a result as a book has it. What ends within six of them is shown whole, 15,625 Ω and not 15,63, and
 * nothing is rounded before the point: the zero of 49030, for 49033, would pass for a digit.
 */
export function digitsFor(value: number, digits: number): number {
  const [mantissa = '', power] = Number(value.toPrecision(12)).toExponential().split('e')
  const [own, whole] = [mantissa.replace(/\D/g, '').length, Number(power) + 1]
  return Math.max(digits, whole <= 6 ? whole : 0, digits >= 4 && own <= 6 ? own : 0)
}

/** The LaTeX of a number that is put into a formula: in brackets when it is negative or has a power of ten. */
export const asOperand = (latex: string): string => (/^-|\\times/.test(latex) ? `(${latex})` : latex)

/** Whether the digits shown are all that the number has, but for the noise of doubles: then "=" stands before them, else "≈". */
export const isShownWhole = (x: number, how: NumberStyle | number): boolean =>
  !(Math.abs(Number(writeNumber(x, how).typed) - x) > 1e-13 * Math.abs(x))

/** "a = 7", and "a ≈ 9.2198" where digits are missing. */
export const namedText = (name: string, x: number, atMost = 4): string =>
  `${name} ${isShownWhole(x, { atMost }) ? '= ' : ''}${valueText(x, atMost)}`

/** For the cell of a table, where no "=" is needed: "7", "≈ 9.2198". */
export const valueText = (x: number, atMost = 4): string =>
  `${isShownWhole(x, { atMost }) ? '' : '≈ '}${writeNumber(x, { atMost }).text}`

/** The decimals that show four digits of a small number. */
const ownDecimals = ({ exponent }: Decimal) => (exponent < -2 ? 3 - exponent : 0)

/** Digits with the point after the first one, times ten to the exponent. */
interface Decimal {
  digits: string
  exponent: number
}

function readDecimal(numeral: string): Decimal {
  const [, whole = '', rest = '', exponent = '0'] = /(\d*)\.?(\d*)(?:e(.+))?$/.exec(numeral) ?? []
  const first = (whole + rest).search(/[1-9]/)
  if (first < 0) return { digits: '0', exponent: 0 }
  return {
    digits: (whole + rest).slice(first).replace(/0+$/, ''),
    exponent: Number(exponent) + whole.length - 1 - first,
  }
}

function roundTo({ digits, exponent }: Decimal, count: number): Decimal {
  if (digits.length <= count) return { digits, exponent }
  const kept = count < 0 ? 0n : BigInt(digits.slice(0, count)) + (digits[count]! >= '5' ? 1n : 0n)
  if (kept === 0n) return { digits: '0', exponent: 0 }
  const text = String(kept)
  return { digits: text.replace(/0+$/, ''), exponent: exponent + text.length - count }
}

/** With as many zeros at the end as `decimals` ask for. */
function positional({ digits, exponent }: Decimal, decimals = 0): string {
  const all = exponent < 0 ? '0'.repeat(-exponent) + digits : digits.padEnd(exponent + 1, '0')
  const point = Math.max(exponent, 0) + 1
  const rest = all.slice(point).padEnd(clamp(decimals, 0, 20), '0')
  return all.slice(0, point) + (rest && `.${rest}`)
}

function withSigns(minus: string, digits: string, power: number, comma: boolean): WrittenNumber {
  const sign = /[1-9]/.test(digits) ? minus : ''
  return {
    text: `${sign && '−'}${comma ? digits.replace('.', ',') : digits}${power ? `×10${toSuperscript(power)}` : ''}`,
    latex: `${sign}${comma ? digits.replace('.', '{,}') : digits}${power ? `\\times10^{${power}}` : ''}`,
    typed: `${sign}${digits}${power ? `e${power}` : ''}`,
  }
}

const clamp = (count: number, least: number, most: number) =>
  Math.min(most, Math.max(least, Math.round(count) || 0))
