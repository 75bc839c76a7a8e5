import { type ClassTable, frequencyClasses } from '../../../domain/statistics/descriptive/frequency-tables.ts'
import { expandFrequencies } from '../../../domain/statistics/descriptive/summary.ts'
import { type Numbers, requireCount } from '../../../domain/statistics/lists.ts'
import { typedNumber } from '../../../domain/statistics/readers.ts'
import { type DataLists, filledList, listValues } from '../data/lists.ts'
import { boundInput, boundSelect, listOptions } from '../parts/controls.ts'
import { num } from '../parts/texts.ts'
import { CLASS_RULES, QUARTILE_METHODS, type StatsState } from '../state.ts'

/** One list with its frequencies and its classes, as the descriptive tab and the charts both take it. */

export type SampleSettings = Omit<StatsState['desc'], 'grouped'>

/** Each value as often as its frequency says; a row without one counts 0 times. */
export function weightedValues(data: DataLists, { list, freq }: SampleSettings): Numbers {
  if (!freq) return listValues(data, list)
  // Empty cells stay in, with weight 0, so that a refused frequency is named by its true row.
  const cells = filledList(data, list)
  const values = expandFrequencies(
    cells.map((cell) => cell ?? 0),
    cells.map((cell, row) => (cell === null ? 0 : (data.lists[freq][row] ?? 0))),
  )
  requireCount(values, 1, 'el resumen')
  return values
}

export function classesOf(values: Numbers, { rule, width }: SampleSettings): ClassTable {
  const typed = typedNumber(width)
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

export function sampleControls(data: DataLists, settings: SampleSettings, onChange: () => void) {
  const weights = listOptions(data, true)
  return {
    list: boundSelect('Datos', settings, 'list', listOptions(data), onChange, 'Lista de datos'),
    freq: boundSelect('Frecuencias', settings, 'freq', weights, onChange, 'Lista de frecuencias'),
    method: boundSelect('Cuartiles', settings, 'method', QUARTILE_METHODS, onChange, 'Método de cuartiles'),
    rule: boundSelect('Regla', settings, 'rule', CLASS_RULES, onChange, 'Regla de intervalos'),
    width: boundInput('Ancho', settings, 'width', onChange, {
      name: 'Ancho de clase',
      placeholder: 'auto',
      title: 'Ancho de clase (vacío = regla)',
      whenDone: true,
    }),
  }
}
