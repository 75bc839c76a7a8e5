import { expandFrequencies } from '../../../domain/statistics/descriptive/summary.ts'
import { completeRows, finiteNumbers, type Numbers, requireCount } from '../../../domain/statistics/lists.ts'
import { StatsError } from '../../../domain/statistics/stats-error.ts'
import { listed } from '../../../engines/text/values-told.ts'
import { counted } from '../../../engines/text/wording.ts'

/** The six lists that every tab works on. */

export const STATS_LISTS = ['L1', 'L2', 'L3', 'L4', 'L5', 'L6'] as const
export type ListName = (typeof STATS_LISTS)[number]

/** Null is an empty cell. */
export type Cell = number | null

export interface DataLists {
  lists: Record<ListName, Cell[]>
  titles: Record<string, string>
  /** By list, the one that says how often each of its values counts. */
  frequencies: Record<string, string>
  /** By list, what somebody wrote for the width of its classes. */
  classWidths: Record<string, string>
  /** By list of x, where somebody wants a prediction. */
  predictions: Record<string, string>
  /** By list of x, what somebody computes from the parameters of its fit. */
  derivations: Record<string, string>
  /** By list, those whose boxes are drawn beside its own, as "L2,L3". */
  comparisons: Record<string, string>
  /** The lists still hold the example data, which the user's first value replaces. */
  example: boolean
}

/** Browsers cannot scroll through a much higher table. */
export const MAX_ROWS = 500_000

export function exampleDataset(): DataLists {
  return {
    lists: {
      L1: [1, 2, 2.5, 3, 4, 4.5, 5, 6, 6.5, 7, 8, 9],
      L2: [2.1, 2.6, 2.9, 3, 3.4, 3.3, 3.8, 4, 4.1, 4.4, 4.6, 4.9],
      L3: [
        152, 158, 160, 161, 163, 164, 165, 165, 166, 168, 169, 170, 171, 172, 172, 174, 175, 177, 180, 186,
      ],
      L4: [3, 6, 1, 4, 4, 2, 5, 6, 6, 3, 1, 2, 4, 5, 6, 3, 2, 4, 1, 6],
      L5: [],
      L6: [],
    },
    titles: { L1: 'horas', L2: 'nota', L3: 'estatura', L4: 'dado' },
    frequencies: {},
    classWidths: {},
    predictions: {},
    derivations: {},
    comparisons: {},
    example: true,
  }
}

export function setListCell(list: Cell[], index: number, value: Cell): void {
  while (list.length < index) list.push(null)
  list[index] = value
  trimList(list)
}

/** Drops the empty cells at the end. */
export function trimList(list: Cell[]): void {
  while (list.at(-1) === null) list.pop()
}

/** Gives a list other data, with their title. */
export function replaceList(data: DataLists, name: ListName, cells: Cell[], title = ''): void {
  trimList(cells)
  data.lists[name] = cells
  if (title) data.titles[name] = title
  else delete data.titles[name]
}

export function removeRow(data: DataLists, name: ListName, row: number): void {
  const cells = data.lists[name]
  cells.splice(row, 1)
  trimList(cells)
  if (!cells.length) replaceList(data, name, [])
}

/** The rows to show: there is always an empty one below the longest list. */
export const rowCount = ({ lists }: DataLists) =>
  Math.min(MAX_ROWS, Math.max(30, ...STATS_LISTS.map((name) => lists[name].length + 1)))

export const hasData = (list: readonly Cell[]) => list.some((cell) => cell !== null)

/** Whether there are data that the user would miss. */
export const holdsOwnData = ({ lists, example }: DataLists) =>
  !example && STATS_LISTS.some((name) => hasData(lists[name]))

/** The list that somebody chose, or else the one at that place among those with data. */
export function shownList({ lists }: DataLists, chosen: ListName | '', place = 0): ListName {
  const filled = STATS_LISTS.filter((name) => hasData(lists[name]))
  return chosen || [...new Set([...filled, ...STATS_LISTS])][place]!
}

/** The lists that are compared until somebody marks others: all with data, but for frequencies. */
export const comparedLists = ({ lists, frequencies, example }: DataLists): ListName[] =>
  STATS_LISTS.slice(0, example ? 2 : undefined).filter(
    (name) => hasData(lists[name]) && !Object.values(frequencies).includes(name),
  )

/** The cells of a list; one without a number is refused. */
export function filledList({ lists }: DataLists, name: ListName): Cell[] {
  if (hasData(lists[name])) return lists[name]
  throw new StatsError(`La lista ${name} está vacía. Escribe o pega datos en la pestaña Datos.`)
}

/**
 * The lists as an answer counts them that takes these together: one of them is data there, and no frequencies of another; and where
 * their rows go together, none has any. `remarks` say so, which one stands there twice, and how many rows hold only some of their data
 * and don't count.
 */
export function countTogether<Data extends DataLists>(
  data: Data,
  names: readonly ListName[],
  isPaired = false,
) {
  const frequencies: DataLists['frequencies'] = {}
  const remarks = names
    .filter((name, at) => names.indexOf(name) < at)
    .map((name) => `${name} se compara consigo misma.`)
  for (const name of names) {
    const weights = frequenciesOf(data, name)
    if (weights && (isPaired || names.includes(weights)))
      remarks.push(`${weights} no cuenta aquí como frecuencias de ${name}.`)
    else if (weights) frequencies[name] = weights
  }
  const rows = isPaired ? [names] : Object.entries(frequencies)
  return {
    data: { ...data, frequencies },
    remarks: [...remarks, ...rows.flatMap((names) => incompleteRows(data, names as ListName[]) ?? [])],
  }
}

function incompleteRows({ lists }: DataLists, names: readonly ListName[]): string | undefined {
  const filled = [...new Set(names)].filter((name) => hasData(lists[name]))
  const together = filled.map((name) => lists[name])
  const longest = Math.max(0, ...together.map(({ length }) => length))
  const begun = Array.from({ length: longest }, (_, row) =>
    together.some((cells) => (cells[row] ?? null) !== null),
  )
  const count = begun.filter(Boolean).length - completeRows(together).length
  return count
    ? `Sin contar ${counted(count, 'fila incompleta', 'filas incompletas')} de ${listed(filled)}.`
    : undefined
}

/** The list of a list's frequencies, if somebody chose one. */
export const frequenciesOf = ({ frequencies }: DataLists, name: ListName) =>
  STATS_LISTS.find((other) => other === frequencies[name])

/** The numbers of a list as a sample: each as often as its frequency says; a row without one counts 0 times. */
export function listValues(data: DataLists, name: ListName): Numbers {
  const [cells, weights] = [filledList(data, name), frequenciesOf(data, name)]
  if (!weights) return finiteNumbers(cells)
  if (!hasData(data.lists[weights]))
    throw new StatsError(`${weights}, la lista de frecuencias de ${name}, está vacía.`)
  // Empty cells stay in, with weight 0, so that a refused frequency is named by its true row.
  const values = expandFrequencies(
    cells.map((cell) => cell ?? 0),
    cells.map((cell, row) => (cell === null ? 0 : (data.lists[weights][row] ?? 0))),
  )
  requireCount(values, 1, 'el resumen')
  return values
}

/** "L1, 8 datos", with its frequencies "L1, 8 datos (frec. L2, 8 datos)" */
export function sizedList(data: DataLists, name: ListName): string {
  const weights = frequenciesOf(data, name)
  const size = `${name}, ${counted(finiteNumbers(data.lists[name]).length, 'dato')}`
  return weights ? `${size} (frec. ${sizedList({ ...data, frequencies: {} }, weights)})` : size
}

export const sizedLists = (data: DataLists, names: readonly ListName[]) =>
  names.map((name) => sizedList(data, name)).join('; ')

export const listLabel = ({ titles }: DataLists, name: ListName) =>
  titles[name] ? `${name} · ${titles[name]}` : name

/** The lists that a text such as "L1,L3" names, in their order. */
export const namedLists = (names: string) => STATS_LISTS.filter((name) => names.split(',').includes(name))

/** Null when it is none, or has more than 100 000 steps. */
export function arithmeticSequence(start: number, end: number, step: number): number[] | null {
  const steps = (end - start) / step
  if (!(step > 0 && steps >= 0 && steps <= 100_000)) return null
  return Array.from({ length: Math.floor(steps + 1e-9) + 1 }, (_, k) =>
    Number((start + k * step).toPrecision(12)),
  )
}
