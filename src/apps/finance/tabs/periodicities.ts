import { belongsTo, whileItFits } from '../../../kit/frames/belonging.ts'
import type { Control } from '../../../kit/frames/controls.ts'
import { isDoubtful } from '../../../shell/writing/problem.ts'
import { parseNumeral } from '../numbers/numerals.ts'

/** By the periods in a year. */
export const PERIODICITIES = {
  '1': 'Anual',
  '2': 'Semestral',
  '3': 'Cuatrimestral',
  '4': 'Trimestral',
  '6': 'Bimestral',
  '12': 'Mensual',
  '24': 'Quincenal',
  '52': 'Semanal',
  '360': 'Diaria comercial',
  '365': 'Diaria',
}

/** In a list, the number is enough to tell the two daily ones apart. */
export const PERIODICITY_OPTIONS = Object.entries(PERIODICITIES).map(
  ([m, name]) => [m as keyof typeof PERIODICITIES, `${name.replace(' comercial', '')} (${m})`] as const,
)

/**
 * Exercises give no more than 10 % for less than half a year: 18 behind a rate per month is one per year. Who has chosen the kind since
 * the last answer may mean it.
 */
export function belongsToRate(kind: Control, rate: Control, m: Control): void {
  const isUsual = () => Number(m.value) <= 2 || !parseNumeral(rate.value)?.gt(10)
  belongsTo(
    whileItFits(kind, (own) => own !== 'periodica' || isDoubtful(kind) || isUsual()),
    rate,
  )
}
