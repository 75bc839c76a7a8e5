import { splitTable, writeDelimitedText } from './delimited-text.ts'
import { detectDelimiter } from './separators.ts'

/**
 * Exercises print their data in rows: `x: 1, 2, 3` over `y: 2, 4, 6`. Gives such a table with a column for each row, and any other text as it
 * is. Where no colon or equals sign follows the names, the table must be wider than high: else Ana, 7 and 8 over Eva, 6 and 9 would be one.
 */
export function withRowsAsColumns(text: string): string {
  const lines = text.trim().split('\n', MOST_ROWS + 1)
  if (lines.length < 2 || lines.length > MOST_ROWS) return text
  for (const after of AFTER_NAME) {
    const [names, data] = [0, 1].map((part) => lines.map((line) => line.split(after, 2)[part] ?? ''))
    if (!names!.every((name) => /^\s*\p{L}[^\t;]*$/u.test(name))) continue
    const lists = data!.map((list) => list.replace(/^\s*[{[(](.*)[}\])]\s*$/, '$1'))
    // A short one tells less: 6,9 may be one number.
    const longest = lists.reduce((one, other) => (other.length > one.length ? other : one))
    const rows = lists.map((list) => splitTable(list, detectDelimiter(longest))[0] ?? [])
    const width = Math.max(...rows.map((row) => row.length))
    const areData = rows.every(
      (row) => row.length > 1 && row.every((field) => /^\s*[-+−]?[.,]?\d/.test(field)),
    )
    if (!areData || (after !== AFTER_NAME[0] && width <= lines.length)) continue
    const columns = Array.from({ length: width }, (_, at) => rows.map((row) => row[at]?.trim() ?? ''))
    return writeDelimitedText([names!.map((name) => name.trim()), ...columns])
  }
  return text
}

const MOST_ROWS = 6

/** What parts the name of a row from its data. */
const AFTER_NAME = [/[:=](.*)/, /[\t;](.*)/, /\s+(?=[-+−]?[.,]?\d)(.*)/]
