import {
  beginEdition,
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
 * belonged to it goes. Frequencies that are written over as well belong to the new list.
 */
export function createOverwriting(data: DataLists) {
  /** The new lists so far. After a step back, they no longer stand there. */
  const written = new Map<ListName, Cell[]>()
  /** By frequencies, the list that has lost them. */
  const lost = new Map<ListName, ListName>()

  /** How many numbers the new list has so far; 0 where none is written over the last one. */
  function rowsOf(name: ListName) {
    const cells = written.get(name) ?? []
    return cells.every((cell, row) => cell === data.lists[name][row]) ? cells.length : 0
  }
  /** A list has changed, and so many of its numbers are those of a new one: all, maybe, or it is empty. */
  function settle(name: ListName, rows: number) {
    const cells = data.lists[name]
    trimList(cells)
    written.set(name, cells.slice(0, rows))
    if (rows < cells.length) return
    written.delete(name)
    if (!cells.length) return replaceList(data, name, [])
    if (rows === 1) beginEdition(data, name)
    const weights = frequenciesOf(data, name)
    dropBelongings(data, name)
    if (weights && rowsOf(weights)) data.frequencies[name] = weights
    else if (weights) lost.set(weights, name)
  }

  return {
    /** Where some of the last list is left below the new one. A single number may be a correction. */
    unfinished: () =>
      STATS_LISTS.map((name) => [name, rowsOf(name)] as const)
        .filter(([name, rows]) => rows > 1 && rows < data.lists[name].length)
        .map(([name, rows]) => ({ name, rows, left: data.lists[name].length - rows })),
    /** Writes a number, and says whether it is one of another list: who mends one begins none. */
    write(name: ListName, row: number, value: Cell, isMended: boolean): boolean {
      const [before, { length }] = [rowsOf(name), data.lists[name]]
      const begins = row === 0 && !isMended
      const isNext = begins || (row === before && !isMended)
      if (!length) dropBelongings(data, name)
      setListCell(data.lists[name], row, value)
      const counted = begins && lost.get(name)
      if (counted) data.frequencies[counted] ||= name
      if (begins) lost.delete(name)
      const rows = row < before && !begins ? before : isNext && row < length ? row + 1 : 0
      // From the second number on, what is written elsewhere is meant for the new list, also while some of the last one is left.
      if (!length || (rows === 2 && before === 1)) beginEdition(data, name)
      settle(name, rows)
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
      written.clear()
      lost.clear()
    },
  }
}
