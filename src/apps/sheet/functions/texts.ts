import { roundAt } from '../../../domain/statistics/uncertainty/round-uncertainty.ts'
import { toText } from '../values/format.ts'
import { fail, joinTexts } from '../values/value.ts'
import { flatten, numberOf, takes, takesAny, textOf } from './arguments.ts'

export const TEXTS = {
  CONCATENAR: takesAny((args) => joinTexts(flatten(args).map(textOf))),
  TEXTO: takes(1, 2, ([x, format = null]) => {
    const number = numberOf(x)
    return format === null ? toText(number) : formatted(number, textOf(format))
  }),
  LARGO: takes(1, 1, ([x]) => [...textOf(x)].length),
  MAYUSC: takes(1, 1, ([x]) => textOf(x).toUpperCase()),
  MINUSC: takes(1, 1, ([x]) => textOf(x).toLowerCase()),
}

/** "0.00" has two decimals, "#.##0,0#" groups of thousands and one or two, "0 %" a percentage; what else there is stays. */
function formatted(x: number, format: string): string {
  const [pattern = ''] = /[#0][#0.,]*/.exec(format) ?? []
  const [, mark = '', places = ''] = /([.,])(?!##0$)([#0]*)$/.exec(pattern) ?? []
  const whole = pattern.slice(0, pattern.length - mark.length - places.length)
  if (places.length > 100) fail('#VALOR!', 'TEXTO escribe como mucho 100 decimales.')

  const size = roundAt(Math.abs(format.includes('%') ? 100 * x : x), -places.length)
  const [digits = '', decimals = ''] = size.toFixed(places.length).split('.')
  const least = places.replace(/#+$/, '').length
  const shown = decimals.slice(0, Math.max(least, decimals.replace(/0+$/, '').length))
  const padded = digits.padStart(whole.replace(/[^0]/g, '').length, '0')
  const groups = /[.,]/.exec(whole)?.[0] ?? ''
  const written = padded.replace(/(?<=\d)(?=(?:\d{3})+$)/g, groups) + (shown && mark + shown)
  return (x < 0 && size ? '-' : '') + (pattern ? format.replace(pattern, written) : written)
}
