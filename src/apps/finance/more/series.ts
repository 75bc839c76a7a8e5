import { optionsOf } from '../../../kit/frames/controls.ts'
/** What annuities and gradients share: when their payments fall. */
import type { Series } from '../money/annuities.ts'
import type { DecimalNumber } from '../numbers/decimal.ts'
import { latexOperand } from '../numbers/format.ts'
import { paymentFlows, type Timeline } from '../parts/diagram.ts'
import type { Reader } from '../parts/reader.ts'

export const TIMINGS = { vencida: 'Vencidos', anticipada: 'Anticipados' }

export const SERIES_FIELDS = {
  type: { key: 'type', label: 'Pagos', type: 'select', options: optionsOf(TIMINGS) },
  i: { key: 'i', label: 'Tasa por periodo (%)', type: 'number', said: 'Tasa' },
  n: { key: 'n', label: 'Número de pagos n', type: 'number', size: 'narrow', said: 'n' },
  k: {
    key: 'k',
    label: 'Diferimiento k',
    type: 'number',
    size: 'narrow',
    title: 'Periodos de gracia antes de la anualidad',
    empty: '0',
    said: 'k',
  },
} as const

export const readCount = (read: Pick<Reader<'n'>, 'whole'>) =>
  read.whole('n', 'El número de pagos', 1, 100_000)

export const readDeferral = (read: Pick<Reader<'k'>, 'whole'>) =>
  read.whole('k', 'El diferimiento', 0, 10_000, '0')

/** `amount` gives each payment by its index, from 0. */
export function seriesTimeline(
  { n, type, deferral }: Series,
  amount: (index: number) => DecimalNumber,
  label?: string,
): Timeline {
  return {
    flows: paymentFlows(deferral + (type === 'vencida' ? 1 : 0), n, amount, label),
    last: n + deferral,
  }
}

/** The factors for payments in advance and for a deferral, with letters and with values; empty where there is neither. */
export function shiftLatex({ i, type, deferral }: Series) {
  const factors = (rate: string, k: string | number) =>
    (type === 'anticipada' ? `(1+${rate})` : '') + (deferral ? `(1+${rate})^{-${k}}` : '')
  return { letters: factors('i', 'k'), values: factors(latexOperand(i, 8), deferral) }
}
