/*
 * Writes a loan's schedule as semicolon-separated text, pausing between rows, so the caller must
 * run the generator to its end to receive it.
 */
import { mapWithPauses } from '../numbers/decimal.ts'
import { fixedText } from '../numbers/format.ts'
import { AMOUNTS, type AmortizationSchedule, type Amounts } from './amortization.ts'

/**
 * The four middle titles must keep the order of AMOUNTS.
 */
export const AMORT_HEADERS = ['Periodo', 'Cuota', 'Interés', 'Abono a capital', 'Abono extra', 'Saldo']

export function* amortizationCsv(
  { rows, totals }: AmortizationSchedule,
  decimals: number,
): Generator<void, string> {
  const write = (amounts: Amounts) => AMOUNTS.map((key) => fixedText(amounts[key], decimals)).join(';')
  const lines = yield* mapWithPauses(
    rows,
    (row) => `${row.k};${write(row)};${fixedText(row.balance, decimals)}`,
  )
  // The total row ends in an empty cell, since balances are not added up.
  return [AMORT_HEADERS.join(';'), ...lines, `Total;${write(totals)};`].join('\r\n')
}
