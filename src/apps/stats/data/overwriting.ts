import {
  beginEdition,
  belongingsOf,
  type Cell,
  type DataLists,
  dropBelongings,
  frequenciesOf,
  type ListName,
  replaceList,
  STATS_LISTS,
  setListCell,
  trimList,
} from './lists.ts'

/**
 * Notices who writes another list over the last one, number by number from the first one on. Once nothing is left of that, what
 * belonged to it goes. What was chosen since, and frequencies that are written over as well, belong to the new list.
 */
export function createOverwriting(data: DataLists) {
  /** By frequencies, the list that has lost them. */
  const lost = new Map<ListName, ListName>()

  /** How many numbers the new list has so far; 0 where none is written over the last one. */
  const rowsOf = (name: ListName) => data.begun[name]?.rows ?? 0

  /** A list has changed, and so many of its numbers are those of a new one: all, maybe, or it is empty. */
  function settle(name: ListName, rows: number, old = data.begun[name]?.old ?? belongingsOf(data, name)) {
    const cells = data.lists[name]
    trimList(cells)
    delete data.begun[name]
    if (rows < cells.length) {
      if (rows) data.begun[name] = { rows, old, isAgain: false }
      return
    }
    if (!cells.length) return replaceList(data, name, [])
    if (rows === 1) beginEdition(data, name)
    const weights = frequenciesOf(data, name)
    dropBelongings(data, name, old)
    if (!weights || data.frequencies[name]) return
    if (rowsOf(weights)) data.frequencies[name] = weights
    else lost.set(weights, name)
  }

  return {
    /** Where some of the last list is left below the new one. A single number may be a correction. */
    unfinished: () =>
      STATS_LISTS.map((name) => [name, rowsOf(name)] as const)
        .filter(([, rows]) => rows > 1)
        .map(([name, rows]) => ({ name, rows, left: data.lists[name].length - rows })),
    /** Writes a number, and says whether it is one of another list: who mends one begins none. */
    write(name: ListName, row: number, value: Cell, isMended: boolean): boolean {
      const { length } = data.lists[name]
      const first = row === 0 && !isMended
      /** A first number over that of a new list corrects it, unless a second one follows: then the next list has begun. */
      const isAgain = data.begun[name]?.isAgain && row === 1 && !isMended
      const before = isAgain ? 1 : rowsOf(name)
      const isCorrection = row < before && !(first && before === 1)
      const isNext = first || (row === before && !isMended)
      if (!length) dropBelongings(data, name)
      const old = isAgain || (first && !isCorrection) ? belongingsOf(data, name) : undefined
      setListCell(data.lists[name], row, value)
      const counted = first && lost.get(name)
      if (counted) data.frequencies[counted] ||= name
      if (first) lost.delete(name)
      const rows = isCorrection ? before : isNext && row < length ? row + 1 : 0
      // From the second number on, what is written elsewhere is meant for the new list, also while some of the last one is left.
      if (!length || (rows === 2 && before === 1)) beginEdition(data, name, !length)
      settle(name, rows, old)
      if (first && isCorrection) data.begun[name]!.isAgain = true
      return !length || rows > 1
    },
    /** Rows are removed, sorted or emptied. */
    rewrite(name: ListName, cells: Cell[]) {
      const rows = rowsOf(name)
      data.lists[name] = cells
      settle(name, rows)
    },
    /** Lists have been replaced as a whole. */
    forget() {
      data.begun = {}
      lost.clear()
    },
  }
}
