import * as saved from '../../kit/frames/schema.ts'
import { analysis } from './book/analysis.ts'
import { emptyBook, type Workbook } from './book/workbook.ts'
import { COLUMNS, placeOf, ROWS } from './language/address.ts'

export const MAX_SHEETS = 100
export const LONGEST_SHEET_NAME = 60
/** No cell can be longer than the largest file that is imported. */
export const MAX_FILE_MEGABYTES = 5

const sheets = saved.list(
  {
    name: saved.text('Hoja', 2 * LONGEST_SHEET_NAME),
    cells: saved.dictionary(saved.text('', MAX_FILE_MEGABYTES * 1e6), COLUMNS * ROWS),
    analysis: saved.optional(analysis),
  },
  MAX_SHEETS,
)

const workbook = saved.record({ sheets, active: saved.view(saved.whole(0, 0, MAX_SHEETS)) })

/** At least one sheet, with texts at real addresses only, and the active one among them. */
function restoreBook(stored: unknown): Workbook | undefined {
  const found = workbook.salvage(stored)
  if (!found?.sheets.length) return undefined
  for (const { cells } of found.sheets) {
    for (const address in cells) if (!cells[address] || !placeOf(address)) delete cells[address]
  }
  return { sheets: found.sheets, active: found.sheets[found.active] ? found.active : 0 }
}

export const schema = saved
  .record({
    tab: saved.place('hoja'),
    sheet: {
      sel: saved.view({ c: saved.whole(0, 0, COLUMNS - 1), r: saved.whole(0, 0, ROWS - 1) }),
      decimalComma: false,
    },
    book: new saved.Schema(emptyBook, restoreBook, false, workbook.roles),
    chart: {
      style: saved.choice(['both', 'points', 'lines']),
      plane: { width: saved.between(2, 1, 5), labels: true, grid: true },
    },
  })
  .after(withAnalysis)

/** Once, the columns of the chart and of the statistics were those of whichever sheet was open. */
function withAnalysis({ book, stats, ...rest }: Record<string, unknown>): unknown {
  const { sheets } = (book ?? {}) as { sheets?: unknown }
  if (!stats || !Array.isArray(sheets)) return { ...rest, book }
  const { x, ys, fit: chartFit } = (rest.chart ?? {}) as Record<string, unknown>
  const { col, x: fitX, y: fitY, fit } = stats as Record<string, unknown>
  const analysis = { chartX: [x], chartYs: ys, chartFit, column: [col], fitX: [fitX], fitY: [fitY], fit }
  return { ...rest, book: { ...(book as object), sheets: sheets.map((sheet) => ({ analysis, ...sheet })) } }
}

export type SheetAppState = saved.StateOf<typeof schema>
