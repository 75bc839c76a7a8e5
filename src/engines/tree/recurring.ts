import { greatestCommonDivisor } from '../exact/divisors.ts'
import { FormulaError } from './formula-error.ts'

/** 0,161616… and 3,1415..., also with a bar or a hat over the digits that come again: 0,16̅ or 0,1̂6̂. */
export const ENDLESS =
  /(?<!\d,)(\d+)[.,](\d{1,60}) ?(?:\.{3}|…)(?!\d)|(\d+)[.,](\d{0,60}?)((?:\d[\u0302\u0304\u0305])+)/y

/** What is said of one: its fraction, where the digits show a period. */
export function endlessDecimal([written, whole, decimals = '', ...marked]: readonly string[]): FormulaError {
  const [, fixed, period] = marked[0]
    ? [written, marked[1], marked[2]!.replace(/\D/g, '')]
    : (/^(\d*?)(\d+?)\2+$/.exec(decimals) ?? [])
  if (period === undefined)
    return new FormulaError(
      `«${written}» no tiene fin: escribe sus cifras sin los puntos, o una fracción. 0.333… es 1/3.`,
    )
  const value = fractionOf((marked[0] ?? whole!) + fixed, fixed!.length, period)
  return new FormulaError(
    `«${written}» no tiene fin: escríbelo como fracción. Si se repite ${period}, es ${value}.`,
  )
}

/** 0,1(6) has its period in brackets, as some textbooks write it, or is a product. */
export function maybePeriod(number: string, period: string): FormulaError {
  const [whole, fixed] = number.split(/[.,]/) as [string, string]
  // 6.67430(15)×10^−11, as tables of constants tell how sure they are.
  if (fixed.length > 3)
    return new FormulaError(
      `En ${number}(${period}), los dígitos entre paréntesis pueden ser la incertidumbre: escribe solo ${number}. Para el producto, ${number}·${period}.`,
    )
  const value = fractionOf(whole + fixed, fixed.length, period)
  const product = `${fixed ? number : whole}·${period}`
  return new FormulaError(`¿${value}, con ${period} periódico, o ${product}? Escribe ${value} o ${product}.`)
}

/** The fraction of a number by its digits before the period, of which so many are decimals. */
function fractionOf(start: string, decimals: number, period: string): string {
  const top = BigInt(start + period) - BigInt(start)
  const bottom = BigInt('9'.repeat(period.length) + '0'.repeat(decimals))
  const common = greatestCommonDivisor(top, bottom)
  return `${top / common}${bottom === common ? '' : `/${bottom / common}`}`
}
