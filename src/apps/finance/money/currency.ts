import { type Guess, isDoubtful, settleNumerals } from '../../../engines/tree/number-marks.ts'
import type { DecimalNumber } from '../numbers/decimal.ts'
import { entriesOf, parseNumeral } from '../numbers/numerals.ts'

/** By code, in capitals: how much of each currency one unit of the base buys. */
export type CurrencyRates = Map<string, { rate: DecimalNumber; doubt?: Guess }>

/**
 * Entries such as `EUR 0,92` or `eur = 0.92`. Rates often have three decimals, so `4.100` is read as 4.1 unless the others show
 * that its point parts thousands: a guess.
 */
export function parseCurrencyRates(text: string): CurrencyRates {
  const entries = entriesOf(text).map((entry) => {
    const [, code, written = ''] = /^([^\s\d:=]+)[\s:=]*(.*)$/.exec(entry) ?? []
    return { entry, code, written }
  })
  const settle = settleNumerals(entries.map(({ written }) => written))
  return new Map(
    entries.map(({ entry, code, written }) => {
      const doubt = isDoubtful(written) ? settle(written) : undefined
      const rate = parseNumeral(doubt?.read ?? written)
      if (code && rate) return [code.toUpperCase(), { rate, doubt }]
      throw new Error(`La tasa «${entry}» no se entiende. Usa «código tasa», p. ej. «EUR 0.92».`)
    }),
  )
}

/** `commission` is the share of the converted amount that the bank keeps. */
export function convertCurrency(
  amount: DecimalNumber,
  from: string,
  to: string,
  rates: CurrencyRates,
  commission: DecimalNumber,
) {
  const rateOf = (code: string) => {
    const rate = rates.get(code)?.rate
    if (!rate) throw new Error(code ? `No hay tasa para ${code}.` : 'Falta el código de una moneda.')
    if (rate.lte(0)) throw new Error('Las tasas de cambio deben ser positivas.')
    return rate
  }
  const [fromRate, toRate] = [rateOf(from), rateOf(to)]
  if (commission.gt(1)) throw new Error('La comisión no puede pasar del 100 %.')
  const gross = amount.times(toRate).div(fromRate)
  const fee = gross.times(commission)
  return { value: gross.minus(fee), rate: toRate.div(fromRate), fee, fromRate, toRate }
}
