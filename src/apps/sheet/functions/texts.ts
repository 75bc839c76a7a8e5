import { roundAt } from '../../../domain/statistics/uncertainty/round-uncertainty.ts'
import { toText } from '../values/format.ts'
import { fail, joinTexts } from '../values/value.ts'
import { flatten, numberOf, takes, takesAny, textOf } from './arguments.ts'

export const TEXTS = {
  CONCATENAR: takesAny((args) => joinTexts(flatten(args).map(textOf))),
  TEXTO: takes(1, 2, ([x, format = null]) => {
    const number = numberOf(x)
    if (format === null) return toText(number)
    const decimals = /\.(.*)/s.exec(textOf(format))?.[1]?.length ?? 0
    if (decimals > 100) fail('#VALOR!', 'TEXTO escribe como mucho 100 decimales.')
    return roundAt(number, -decimals).toFixed(decimals)
  }),
  LARGO: takes(1, 1, ([x]) => [...textOf(x)].length),
  MAYUSC: takes(1, 1, ([x]) => textOf(x).toUpperCase()),
  MINUSC: takes(1, 1, ([x]) => textOf(x).toLowerCase()),
}
