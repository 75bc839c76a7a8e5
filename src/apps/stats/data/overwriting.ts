import { type DataLists, dropBelongings, frequenciesOf, type ListName, replaceList } from './lists.ts'

/**
 * Notices who writes another list over the last one, number by number from the first one on. Once nothing is left of that, what
 * belonged to it goes. Frequencies that are written over as well belong to the new list.
 */
export function createOverwriting(data: DataLists) {
  const rows = new Map<ListName, number>()
  /** By frequencies, the list that has lost them. */
  const lost = new Map<ListName, ListName>()

  return {
    /** How many numbers the new list has so far; 0 where none is written over the last one. */
    rowsOf: (name: ListName) => rows.get(name) ?? 0,
    /** A number is about to be written. Who mends one begins no other list. */
    write(name: ListName, row: number, isMended: boolean) {
      const before = rows.get(name) ?? 0
      const begins = row === 0 && !isMended
      if (row < before && !begins) return
      const isNext = begins || (row === before && !isMended)
      rows.set(name, isNext && row < data.lists[name].length ? row + 1 : 0)
      const counted = begins && lost.get(name)
      if (counted) data.frequencies[counted] ||= name
      if (begins) lost.delete(name)
    },
    /** The numbers of a list have changed: it may be another one now, or empty. */
    settle(name: ListName) {
      const length = data.lists[name].length
      if ((rows.get(name) ?? 0) < length) return
      rows.delete(name)
      if (!length) return replaceList(data, name, [])
      const weights = frequenciesOf(data, name)
      dropBelongings(data, name)
      if (weights && rows.get(weights)) data.frequencies[name] = weights
      else if (weights) lost.set(weights, name)
    },
    /** Lists have been replaced as a whole. */
    forget() {
      rows.clear()
      lost.clear()
    },
  }
}
