import { addressOf, COLUMNS, ROWS } from '../language/address.ts'
import { type Analysis, newAnalysis } from './analysis.ts'
import type { Cells } from './workbook.ts'

/** The analysis with what tells later whether the table is still the same: how its first column begins, and the chosen ones. */
export function ofTheseCells(analysis: Analysis, cells: Cells): Analysis {
  const { chartX, chartYs, column, fitX, fitY } = analysis
  const first = Array.from({ length: COLUMNS }, (_, c) => c).find((c) => beginningOf(cells, c).length) ?? 0
  const columns = [first, ...chartX, ...chartYs, ...column, ...fitX, ...fitY]
  const beginnings = columns.map((c) => [c, beginningOf(cells, c).join('\n')])
  return { ...analysis, beginnings: Object.fromEntries(beginnings) }
}

/** What was chosen of the last table does not count for one that was written over it. */
export function stillMeant(analysis: Analysis, cells: Cells): Analysis {
  const isOver = Object.entries(analysis.beginnings).some(([column, texts]) => {
    const [before, now] = [texts.split('\n'), beginningOf(cells, Number(column))]
    return texts && now.length && !now.some((text) => before.includes(text))
  })
  return isOver ? newAnalysis() : analysis
}

/** Its title and its first readings: who corrects one of them leaves the others. */
function beginningOf(cells: Cells, column: number): string[] {
  const texts = []
  for (let row = 0; row < ROWS && texts.length < 3; row++) {
    const text = cells[addressOf(column, row)]
    if (text) texts.push(text)
  }
  return texts
}
