import { type ClassTable, frequencyClasses } from '../../../domain/statistics/descriptive/frequency-tables.ts'
import type { Numbers } from '../../../domain/statistics/lists.ts'
import { typedNumber } from '../../../domain/statistics/readers.ts'
import { optional } from '../../../kit/frames/optional.ts'
import { boundInput, boundSelect, listOptions } from '../parts/controls.ts'
import { num } from '../parts/texts.ts'
import { CLASS_RULES, QUARTILE_METHODS, type StatsState } from '../state.ts'

/** One list with its frequencies and its classes, as the descriptive tab and the charts both take it. */

export function classesOf(values: Numbers, { desc, classWidths }: StatsState): ClassTable {
  const typed = typedNumber(classWidths[desc.list] ?? '')
  const { rule } = desc
  return frequencyClasses(values, { rule, width: Number.isFinite(typed) ? typed : undefined })
}

/** Six digits, or as many as tell the bounds and marks of the classes apart. */
export function classDigits({ rows, width }: ClassTable): number {
  const places = rows.flatMap(({ lower, value, upper }) => [lower, value, upper])
  let digits = 6
  while (digits < 15 && places.some((x) => Math.abs(Number(x.toPrecision(digits)) - x) > width / 1000))
    digits++
  return digits
}

export function classesText(classes: ClassTable): string {
  const rule = CLASS_RULES.find(([id]) => id === classes.rule)?.[1] ?? 'manual'
  const start = num(classes.start, classDigits(classes))
  return `${classes.k} clases de ancho ${num(classes.width)} (${rule}), desde ${start}. Intervalos [Lᵢ, Lᵢ₊₁), el último cerrado.`
}

/** `onList` is told of another list, which may have other frequencies. */
export function sampleControls(state: StatsState, onChange: () => void, onList: () => void) {
  const { desc: settings, frequencies, classWidths } = state
  const weights = listOptions(state, true)
  return {
    list: boundSelect('Datos', settings, 'list', listOptions(state), onList, 'Lista de datos'),
    freq: optional(
      boundSelect('Frecuencias', frequencies, settings.list, weights, onChange, 'Lista de frecuencias'),
      'ninguna',
    ),
    method: optional(
      boundSelect('Cuartiles', settings, 'method', QUARTILE_METHODS, onChange, 'Método de cuartiles'),
    ),
    rule: boundSelect('Regla', settings, 'rule', CLASS_RULES, onChange, 'Regla de intervalos'),
    width: boundInput('Ancho', classWidths, settings.list, onChange, {
      name: 'Ancho de clase',
      placeholder: 'auto',
      title: 'Ancho de clase (vacío = regla)',
      whenDone: true,
    }),
  }
}
