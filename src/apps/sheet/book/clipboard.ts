import { readDatum } from '../../../domain/tables/datum.ts'
import { type Doubt, type ReadTable, readTable, type TableFormat } from '../../../domain/tables/read-table.ts'
import { runningList } from '../../../domain/tables/running-list.ts'
import {
  addressOf,
  isInSheet,
  type Place,
  placesIn,
  type Rectangle,
  withinSheet,
} from '../language/address.ts'
import { type ChangeSet, copyBlock, placeGrid } from './blocks.ts'
import type { BookEditor } from './editor.ts'
import { cellText, writeValues } from './exchange.ts'
import type { Cells } from './workbook.ts'

/** Where a paste ended, how many of its texts found no room, and what it left open. */
export interface Pasted {
  corner: Place
  leftOut: number
  doubt?: Doubt | undefined
}

/** Other programs get the values of a copied block. When that very text comes back, its formulas are pasted. */
export class BlockClipboard {
  private held: {
    text: string
    cells: Cells
    block: Rectangle
    cut?: { sheet: number; revision: number }
  } | null = null

  constructor(private readonly editor: BookEditor) {}

  /** The text of the block that is held. */
  get text(): string | undefined {
    return this.held?.text
  }

  /** Gives the text for the system's clipboard. */
  copy(block: Rectangle, isCut: boolean, decimalComma = false): string {
    const { sheet, book, revision } = this.editor
    const text = writeValues(sheet, decimalComma, block)
    this.held = {
      text,
      cells: { ...sheet.cells },
      block,
      cut: isCut ? { sheet: book.active, revision } : undefined,
    }
    return text
  }

  paste(text: string, at: Place): Pasted {
    if (this.held?.text !== text.replaceAll('\r', '')) return this.pasteTable(text, at)
    const { cells, block, cut } = this.held
    const [right, down] = [at.c - block.c1, at.r - block.r1]
    const taken: ChangeSet = {}
    let leftOut = 0
    for (const { c, r } of placesIn(block)) {
      if (isInSheet(c + right, r + down)) taken[addressOf(c, r)] = ''
      else if (cells[addressOf(c, r)]) leftOut++
    }
    // After any other change the block may no longer be where it was cut: it is then only copied.
    const isMove = cut?.revision === this.editor.revision
    const copies = copyBlock(cells, block, at.c, at.r)
    this.editor.changeCells('Pegar', copies, isMove ? { sheet: cut.sheet, changes: taken } : undefined)
    if (isMove) this.held = null
    return { corner: withinSheet({ c: block.c2 + right, r: block.r2 + down }), leftOut }
  }

  pasteTable(text: string, { c, r }: Place, format: TableFormat & { isFile?: boolean } = {}): Pasted {
    const { rows, doubt } = readRunningList(text, format) ?? readTable(text, format)
    const table = rows.map((row) => row.map(cellText))
    const { changes, leftOut } = placeGrid(table, c, r)
    this.editor.changeCells(format.isFile ? 'Importar CSV' : 'Pegar', changes)
    const width = Math.max(1, ...table.map((row) => row.length))
    return { corner: withinSheet({ c: c + width - 1, r: r + Math.max(0, table.length - 1) }), leftOut, doubt }
  }
}

/** One row: its title, if it has one, and its numbers. */
function readRunningList(text: string, format: TableFormat): ReadTable | undefined {
  const listed = text.includes('\t') ? undefined : runningList(text)
  const { rows, doubt } = readTable(listed?.data ?? '', format)
  const fields = rows.flat()
  if (!listed || fields.length < 2 || fields.some((field) => readDatum(field) === null)) return undefined
  return { rows: [[...(listed.title ? [listed.title] : []), ...fields]], doubt }
}
