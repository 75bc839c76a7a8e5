import * as saved from '../../../kit/frames/schema.ts'
import { addressOf, COLUMNS, placeOf, ROWS } from '../language/address.ts'

/** What was written anew in a sheet. */
export const overwritten = saved.record({
  /** By column, what stood in the rows that are written anew: one after the other, from the first reading on, and for which problem. */
  runs: saved.dictionary(
    { from: saved.whole(0, 0, ROWS - 1), was: saved.cells('', ROWS), problem: 0 },
    COLUMNS,
  ),
  problem: 1,
  /** Where something was written over a word, as over the name beside a reading. */
  words: saved.dictionary(true, COLUMNS * ROWS),
})
export type Overwritten = saved.StateOf<typeof overwritten>

/** The same in a sheet whose columns have other places now; `columnNow` gives null for one that is gone. */
export function followOverwritten(
  { runs, words, problem }: Overwritten,
  columnNow: (column: number) => number | null,
): Overwritten {
  const followed = Object.entries(runs).map(([column, run]) => [columnNow(Number(column)), run])
  const places = Object.keys(words).map((address) => placeOf(address)!)
  const moved = places.flatMap(({ c, r }) => {
    const now = columnNow(c)
    return now === null ? [] : [[addressOf(now, r), true]]
  })
  return {
    runs: Object.fromEntries(followed.filter(([column]) => column !== null)),
    words: Object.fromEntries(moved),
    problem,
  }
}
