import { type DataLists, STATS_LISTS } from './lists.ts'

const UNDO_LIMIT = 20

/** The lists as they were before each of the last changes. */
export class DataHistory {
  private readonly past: DataLists[] = []

  constructor(private readonly data: DataLists) {}

  /** To be called before a change. */
  keep(): void {
    const { lists, titles, frequencies, example } = this.data
    const copies = Object.fromEntries(STATS_LISTS.map((name) => [name, [...lists[name]]]))
    this.past.push({
      lists: copies as DataLists['lists'],
      titles: { ...titles },
      frequencies: { ...frequencies },
      example,
    })
    if (this.past.length > UNDO_LIMIT) this.past.shift()
  }

  /** False when there is nothing to undo. */
  undo(): boolean {
    const before = this.past.pop()
    if (before) Object.assign(this.data, before)
    return Boolean(before)
  }
}

/** What a command that replaces the user's own data says. */
export const UNDO_HINT = 'La tecla deshacer recupera tus datos.'
