import { readDatum } from '../../../domain/tables/datum.ts'
import { type Doubt, type ReadTable, readTable, type TableFormat } from '../../../domain/tables/read-table.ts'
import { runningList } from '../../../domain/tables/running-list.ts'
import {
  addressOf,
  isInSheet,
  type Place,
  placesIn,
  type Rectangle,
  rectangleBetween,
  withinSheet,
} from '../language/address.ts'
import { fillBlock, placeGrid } from './blocks.ts'
import type { BookEditor } from './editor.ts'
import { cellText, writeValues } from './exchange.ts'
import { type Cells, findSheet } from './workbook.ts'

/** Where a paste ended, how many of its texts found no room, and what it left open. */
export interface Pasted {
  corner: Place
  leftOut: number
  doubt?: Doubt | undefined
}

export interface PasteOptions extends TableFormat {
  isFile?: boolean
  /** The last cell of the chosen block. */
  last?: Place
}

/** Other programs get the values of a copied block. When that very text comes back, its formulas are pasted. */
export class BlockClipboard {
  private held: {
    text: string
    cells: Cells
    block: Rectangle
    /** The sheet that it was cut from. */
    cut?: string
  } | null = null

  constructor(private readonly editor: BookEditor) {}

  /** The text of the block that is held. */
  get text(): string | undefined {
    return this.held?.text
  }

  /** Gives the text for the system's clipboard. */
  copy(block: Rectangle, isCut: boolean, decimalComma = false): string {
    const { sheet } = this.editor
    const text = writeValues(sheet, decimalComma, block)
    this.held = {
      text,
      cells: { ...sheet.cells },
      block,
      cut: isCut ? sheet.name : undefined,
    }
    return text
  }

  /** Into the block between two cells, which it fills where it fits there several times. */
  paste(text: string, first: Place, last = first): Pasted {
    if (this.held?.text !== text.replaceAll('\r', '')) return this.pasteTable(text, first, { last })
    const { cells, block, cut } = this.held
    const [right, down] = [first.c - block.c1, first.r - block.r1]
    const places = [...placesIn(block)]
    const leftOut = places.filter(
      ({ c, r }) => !isInSheet(c + right, r + down) && cells[addressOf(c, r)],
    ).length
    const { sheets } = this.editor.book
    const sheet = cut === undefined ? -1 : findSheet(sheets, cut)
    // Where the block has changed since it was cut, it is only copied.
    const isThere = places.every(
      ({ c, r }) => sheets[sheet]?.cells[addressOf(c, r)] === cells[addressOf(c, r)],
    )
    if (sheet < 0 || !isThere) {
      const { changes, corner } = fillBlock(cells, block, first, last)
      this.editor.changeCells('Pegar', changes)
      return { corner, leftOut }
    }
    const end = withinSheet({ c: block.c2 + right, r: block.r2 + down })
    this.editor.move({ ...block, c2: end.c - right, r2: end.r - down, sheet }, first)
    this.held = null
    return { corner: end, leftOut }
  }

  pasteTable(text: string, first: Place, { last = first, isFile, ...format }: PasteOptions = {}): Pasted {
    // The signs in =SI(A1>0;"sí";"no") part no cells.
    const written = isFile ? text : text.replace(/^=[^\t\r\n]*$/gm, inQuotes)
    const { rows, doubt } = readRunningList(written, format) ?? readTable(written, { ...format, isFile })
    const table = rows.map((row) => row.map(cellText))
    const { changes, leftOut } = placeGrid(table, first.c, first.r)
    const width = Math.max(1, ...table.map((row) => row.length))
    const end = { c: first.c + width - 1, r: first.r + Math.max(0, table.length - 1) }
    const filled = fillBlock(changes, rectangleBetween(first, end), first, last)
    const isBlock = last.c > first.c || last.r > first.r
    this.editor.changeCells(isFile ? 'Importar CSV' : 'Pegar', isBlock ? filled.changes : changes)
    return { corner: filled.corner, leftOut, doubt }
  }
}

const inQuotes = (field: string) => `"${field.replaceAll('"', '""')}"`

/** One row: its title, if it has one, and its numbers. */
function readRunningList(text: string, format: TableFormat): ReadTable | undefined {
  const listed = text.includes('\t') ? undefined : runningList(text)
  const { rows, doubt } = readTable(listed?.data ?? '', format)
  const fields = rows.flat()
  if (!listed || fields.length < 2 || fields.some((field) => readDatum(field) === null)) return undefined
  return { rows: [[...(listed.title ? [listed.title] : []), ...fields]], doubt }
}
