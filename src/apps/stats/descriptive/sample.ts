import { type ClassTable, frequencyClasses } from '../../../domain/statistics/descriptive/frequency-tables.ts'
import type { Numbers } from '../../../domain/statistics/lists.ts'
import { typedNumber } from '../../../domain/statistics/readers.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { type ListName, sizedList } from '../data/lists.ts'
import { boundInput, boundSelect, listOptions } from '../parts/controls.ts'
import { num } from '../parts/texts.ts'
import { CLASS_RULES, QUARTILE_METHODS, type StatsState, shownSample } from '../state.ts'

/** One list with its frequencies and its classes, as the descriptive tab and the charts both take it. */

export function classesOf(values: Numbers, state: StatsState): ClassTable {
  const typed = typedNumber(state.classWidths[shownSample(state)] ?? '')
  const { rule } = state.desc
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

/** `onList` is told of another list, which may have other frequencies. What falls into classes is said beside them. */
export function sampleControls(state: StatsState, onChange: () => void, onList: () => void) {
  const { desc: settings, frequencies, classWidths } = state
  const shown = { list: shownSample(state) }
  const choose = () => {
    settings.list = shown.list
    onList()
  }
  const sized = (name?: string) => (name ? sizedList({ ...state, frequencies: {} }, name as ListName) : '')
  const weights = boundSelect(
    'Frecuencias',
    frequencies,
    shown.list,
    listOptions(state, true),
    onChange,
    'Lista de frecuencias',
  )
  return {
    list: saidAs(boundSelect('Datos', shown, 'list', listOptions(state), choose, 'Lista de datos'), {
      value: () => sized(shown.list),
    }),
    freq: saidAs(weights, { value: () => sized(frequencies[shown.list]) }),
    method: saidAs(
      boundSelect('Cuartiles', settings, 'method', QUARTILE_METHODS, onChange, 'Método de cuartiles'),
      // Without what explains it: «TI-84 / Casio (mitades)».
      { value: () => QUARTILE_METHODS.find(([id]) => id === settings.method)![1].replace(/ \(.*/, '') },
    ),
    rule: unsaid(boundSelect('Regla', settings, 'rule', CLASS_RULES, onChange, 'Regla de intervalos')),
    width: unsaid(
      boundInput('Ancho', classWidths, shown.list, onChange, {
        name: 'Ancho de clase',
        placeholder: 'auto',
        title: 'Ancho de clase (vacío = regla)',
        whenDone: true,
      }),
    ),
  }
}
