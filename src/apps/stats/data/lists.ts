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
  /** By list, when other data came into it last: the later, the greater. */
  editions: Record<string, number>
  /** The edition that began the last problem. */
  problem: number
  /**
   * By list, how many numbers were written over the first ones of a longer one, and what belonged to that. `isAgain` when the first of
   * them has just been written once more.
   */
  begun: Record<string, { rows: number; old: Record<string, string>; isAgain: boolean }>
  /** The lists still hold the example data, which the user's first value replaces. */
  example: boolean
}

/** Browsers cannot scroll through a much higher table. */
export const MAX_ROWS = 500_000

export function exampleDataset(): Omit<DataLists, 'editions' | 'problem'> {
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
    begun: {},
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

const BELONGINGS = [
  'titles',
  'frequencies',
  'classWidths',
  'predictions',
  'derivations',
  'comparisons',
] as const

/** Its title, what was chosen for it, and what was asked of it. */
export const belongingsOf = (data: DataLists, name: ListName): Record<string, string> =>
  Object.fromEntries(BELONGINGS.map((key) => [key, data[key][name] ?? '']))

/** What belonged to the last data of a list goes, and not what has taken its place since. */
export function dropBelongings(data: DataLists, name: ListName, old = belongingsOf(data, name)): void {
  for (const key of BELONGINGS) if ((data[key][name] ?? '') === old[key]) delete data[key][name]
}

/** Those whose last problem has not been answered in this visit. */
const unanswered = new WeakSet<DataLists>()

/**
 * Other data come into a list. The first ones after an answer begin the next problem, unless they take the place of what was left there
 * of an earlier one.
 */
export function beginEdition(data: DataLists, name: ListName, wasEmpty = false): void {
  const edition = 1 + Math.max(0, ...Object.values(data.editions))
  if (!unanswered.has(data) && (wasEmpty || (data.editions[name] ?? 0) >= data.problem)) {
    data.problem = edition
    unanswered.add(data)
  }
  data.editions[name] = edition
}

export const noteAnswer = (data: DataLists): void => void unanswered.delete(data)

/** Of lists that are used together, names those of an earlier problem beside the new ones: «Con L2 de antes.» */
export function olderLists(data: DataLists, names: readonly ListName[]): string {
  const used = names.filter((name) => hasData(data.lists[name]))
  const old = used.filter((name) => (data.editions[name] ?? 0) < data.problem)
  return old.length && old.length < used.length ? `Con ${listed(old)} de antes.` : ''
}

/**
 * Gives a list other data. What belonged to the old ones goes with them; and where they were the frequencies of another list, the
 * new ones are so only if they can be.
 */
export function replaceList(data: DataLists, name: ListName, cells: Cell[], title = ''): void {
  trimList(cells)
  const wasEmpty = !hasData(data.lists[name])
  data.lists[name] = cells
  beginEdition(data, name, wasEmpty)
  dropBelongings(data, name)
  delete data.begun[name]
  if (title) data.titles[name] = title
  const areCounts = cells.every((cell) => Number.isInteger(cell) && cell! >= 0)
  for (const counted of STATS_LISTS) {
    const fits = areCounts && hasData(cells) && cells.length === data.lists[counted].length
    if (data.frequencies[counted] === name && !fits) delete data.frequencies[counted]
  }
}

export function removeRow(data: DataLists, name: ListName, row: number): void {
  const [cells, begun] = [data.lists[name], data.begun[name]]
  cells.splice(row, 1)
  trimList(cells)
  if (begun && row < begun.rows) begun.rows--
  if (begun && begun.rows >= cells.length) delete data.begun[name]
  if (!cells.length) replaceList(data, name, [])
}

export function emptyLists(data: DataLists): void {
  for (const name of STATS_LISTS) replaceList(data, name, [])
  data.example = false
}

/** Empties the lists if they hold the example; true when they did. */
export function dropExampleData(data: DataLists): boolean {
  if (!data.example) return false
  emptyLists(data)
  return true
}

/** The rows to show: there is always an empty one below the longest list. */
export const rowCount = ({ lists }: DataLists) =>
  Math.min(MAX_ROWS, Math.max(30, ...STATS_LISTS.map((name) => lists[name].length + 1)))

export const hasData = (list: readonly Cell[]) => list.some((cell) => cell !== null)

/** Whether there are data that the user would miss. */
export const holdsOwnData = ({ lists, example }: DataLists) =>
  !example && STATS_LISTS.some((name) => hasData(lists[name]))

/** Those lists, or when one of them is empty the first with data: whoever has just typed some wants to see those. */
export function listsToShow({ lists }: DataLists, names: readonly ListName[]): readonly ListName[] {
  const filled = STATS_LISTS.filter((name) => hasData(lists[name]))
  const areThere = names.every((name) => filled.includes(name))
  return areThere || filled.length < names.length ? names : filled.slice(0, names.length)
}

export const listToShow = (data: DataLists, name: ListName): ListName => listsToShow(data, [name])[0]!

/**
 * The lists that are compared until somebody marks others: all with data, but for frequencies and what is older than the first of
 * them, as a third group of the last table.
 */
export function comparedLists({ lists, frequencies, editions, example }: DataLists): ListName[] {
  const filled = STATS_LISTS.slice(0, example ? 2 : undefined).filter(
    (name) => hasData(lists[name]) && !Object.values(frequencies).includes(name),
  )
  const age = (name?: ListName) => (name && editions[name]) ?? 0
  const table = filled.filter((name) => age(name) >= age(filled[0]))
  return table.length > 1 ? table : filled
}

/** The cells of a list; one without a number is refused. */
export function filledList({ lists }: DataLists, name: ListName): Cell[] {
  if (hasData(lists[name])) return lists[name]
  throw new StatsError(`La lista ${name} está vacía. Escribe o pega datos en la pestaña Datos.`)
}

/** Where rows of several lists go together, those that hold only some of their data do not count: this says how many. */
export function incompleteRows({ lists }: DataLists, names: readonly ListName[]): string {
  const together = names.map((name) => lists[name]).filter(hasData)
  const longest = Math.max(0, ...together.map(({ length }) => length))
  const begun = Array.from({ length: longest }, (_, row) =>
    together.some((cells) => (cells[row] ?? null) !== null),
  )
  const count = begun.filter(Boolean).length - completeRows(together).length
  return count ? `Sin contar ${counted(count, 'fila incompleta', 'filas incompletas')}.` : ''
}

/** The list of a list's frequencies, if somebody chose one. */
export const frequenciesOf = ({ frequencies }: DataLists, name: ListName) =>
  STATS_LISTS.find((other) => other === frequencies[name])

/** The numbers of a list as a sample: each as often as its frequency says; a row without one counts 0 times. */
export function listValues(data: DataLists, name: ListName): Numbers {
  const [cells, weights] = [filledList(data, name), frequenciesOf(data, name)]
  if (!weights) return finiteNumbers(cells)
  // Empty cells stay in, with weight 0, so that a refused frequency is named by its true row.
  const values = expandFrequencies(
    cells.map((cell) => cell ?? 0),
    cells.map((cell, row) => (cell === null ? 0 : (data.lists[weights][row] ?? 0))),
  )
  requireCount(values, 1, 'el resumen')
  return values
}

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
