import { roundAt } from '../../../domain/statistics/uncertainty/round-uncertainty.ts'
import { toText } from '../values/format.ts'
import { fail, joinTexts } from '../values/value.ts'
import { flatten, numberOf, takes, takesAny, textOf } from './arguments.ts'

export const TEXTS = {
  CONCATENAR: takesAny((args) => joinTexts(flatten(args).map(textOf))),
  TEXTO: takes(1, 2, ([x, format = null]) => {
    const number = numberOf(x)
    if (format === null) return toText(number)
    // "#.##0" has groups of thousands, and no decimals.
    const [, mark = '.', { length: decimals } = ''] =
      /([.,])(?!##0\D*$)([0#]*)[^.,\d#]*$/.exec(textOf(format)) ?? []
    if (decimals > 100) fail('#VALOR!', 'TEXTO escribe como mucho 100 decimales.')
    return roundAt(number, -decimals).toFixed(decimals).replace('.', mark)
  }),
  LARGO: takes(1, 1, ([x]) => [...textOf(x)].length),
  MAYUSC: takes(1, 1, ([x]) => textOf(x).toUpperCase()),
  MINUSC: takes(1, 1, ([x]) => textOf(x).toLowerCase()),
}
