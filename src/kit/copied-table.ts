import { readDatum } from '../domain/tables/datum.ts'
import { writeDelimitedText } from '../domain/tables/delimited-text.ts'
import { splitTopLevel } from '../engines/text/brackets.ts'
import { valueShown } from '../engines/text/shown-value.ts'
import { readNumber } from '../engines/typed/numbers.ts'
import { copiedValue, isOwnCopy } from '../shell/ui/clipboard.ts'

/**
 * What was copied, for apps that take tables: a table of a web page or a spreadsheet, else the plain text, and a matrix in rows. What
 * the app itself holds comes as it is.
 */
export const pastedText = (data: DataTransfer | null, held?: string): string =>
  inRows(data?.getData('text/plain') ?? '', tableText(data?.getData('text/html') ?? ''), held)

/** The same of the clipboard as it is now. Rejects where the page may not read it. */
export async function readClipboard(held?: string): Promise<string> {
  const items = (await navigator.clipboard.read?.()) ?? []
  const html = items.find(({ types }) => types.includes('text/html'))
  const table = html && tableText(await (await html.getType('text/html')).text())
  return inRows(await navigator.clipboard.readText(), table, held)
}

function inRows(plain: string, table: string | undefined, held?: string): string {
  const text = table ?? copiedValue(plain) ?? plain
  if (held === plain.replaceAll('\r', '')) return text
  const matrix = MATRIX.exec(text.trim())?.[1]
  const rows = matrix?.split(/\]\s*,\s*\[/).map((row) => splitTopLevel(row).map(asDatum).join('\t'))
  const written = rows?.join('\n') ?? resultIn(text, isOwnCopy(plain))
  // One mark before three digits is never doubtful in what this program has written.
  return isOwnCopy(plain) ? written.replace(/(?<![\w.,])\d{1,3}[.,]\d{3}(?![\w.,])/g, '$&0') : written
}

/** 1/6 ≈ 0.1667 is a number; =A1+2 belongs to a cell. */
function resultIn(text: string, isAnswer: boolean): string {
  const value = text.startsWith('=') ? text : valueShown(text, { isAnswer, isValue: true })
  return value === text ? text : asDatum(value)
}

/** [[1, 2], [3, 4]], as answers write it. */
const MATRIX = /^(?:Matrix\()?\[\s*\[([^[\]]*(?:\]\s*,\s*\[[^[\]]*)*)\]\s*\]\)?$/

/** A cell takes √2 as its value. */
function asDatum(entry: string): string {
  const text = entry.trim()
  return readDatum(text) === null ? String(readNumber(text) ?? text) : text
}

/** Of plain text, a cell with lines of its own would tear its row apart. */
function tableText(html: string): string | undefined {
  if (!/<table/i.test(html)) return undefined
  const page = new DOMParser().parseFromString(html, 'text/html')
  const rows = [...page.querySelectorAll('table:not(table table)')].flatMap(rowsOf)
  return rows.some((row) => row.length > 1) || rows.length > 1 ? writeDelimitedText(rows) : undefined
}

function rowsOf(table: Element): string[][] {
  const rows: string[][] = []
  const lines = [...(table as HTMLTableElement).rows]
  for (const [i, line] of lines.entries()) {
    rows[i] ??= []
    const row = rows[i]
    let at = 0
    for (const cell of line.cells) {
      while (row[at] !== undefined) at++
      // Only the first of the places that a cell covers has its text.
      for (let r = i; r < Math.min(lines.length, i + cell.rowSpan); r++) {
        rows[r] ??= []
        for (let c = 0; c < cell.colSpan; c++) rows[r]![at + c] = r === i && c === 0 ? fieldOf(cell) : ''
      }
      at += cell.colSpan
    }
  }
  return rows.map((row) => Array.from(row, (field) => field ?? ''))
}

/** As it is shown; of a number, what the spreadsheet says that it is. */
function fieldOf(cell: HTMLTableCellElement): string {
  for (const part of cell.querySelectorAll('[hidden], [style*="display:none"], sup')) {
    if (part.matches('sup') && /^[-+−]?\d+$/.test(part.textContent)) part.prepend('^')
    else part.remove()
  }
  for (const part of cell.querySelectorAll('br, p, div, li')) part.before(' ')
  const shown = cell.textContent.replace(/[ \t\r\n]+/g, ' ').trim()
  const exact = toldValue(cell)
  return exact !== undefined && /^[-+−]?[\d.,\s]+$/.test(shown) && readDatum(shown) !== null
    ? String(exact)
    : shown
}

/** Each spreadsheet has its own way to tell the value of a cell. */
function toldValue(cell: Element): number | undefined {
  const told =
    cell.getAttribute('sdval') ?? cell.getAttribute('x:num') ?? cell.getAttribute('data-sheets-value')
  const digits = /^\{"1":3,"3":([^,}]+)\}$/.exec(told ?? '')?.[1] ?? told
  const value = digits ? Number(digits) : Number.NaN
  return Number.isFinite(value) ? value : undefined
}
