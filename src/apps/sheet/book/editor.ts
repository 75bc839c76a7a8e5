import { type Place, placeOf, type Rectangle } from '../language/address.ts'
import type { Axis } from '../language/references.ts'
import { LONGEST_SHEET_NAME, MAX_SHEETS, type SheetAppState } from '../state.ts'
import { type Analysis, newAnalysis } from './analysis.ts'
import type { ChangeSet } from './blocks.ts'
import { chartedColumns, numericColumns } from './columns.ts'
import { evaluateWorkbook, type FormulaCache, type SheetResults } from './evaluate.ts'
import type { ComputedSheet } from './exchange.ts'
import { type Area, moveBlock } from './move.ts'
import {
  findSheet,
  renameSheetInBook,
  type SheetRecord,
  shiftBookStructure,
  uniqueSheetName,
  type Workbook,
} from './workbook.ts'

/** A book that is ready to be opened. */
export interface PreparedBook {
  book: Workbook
  /** Where the writing begins, when not in A1. */
  start?: Place
}

/** What has been undone or redone; of a change of cells, also the first of them. */
export interface Reverted {
  label: string
  place?: Place | null
}

interface Step extends Reverted {
  apply(): void
  revert(): void
}

const UNDO_LIMIT = 100

/** Every change of the book goes through here: it is saved, can be undone, and is computed once for all who ask. */
export class BookEditor {
  /** Grows with every change. */
  revision = 0
  private readonly done: Step[] = []
  private readonly undone: Step[] = []
  private readonly formulas: FormulaCache = new Map()
  private results: SheetResults[] | null = null

  constructor(
    private readonly state: SheetAppState,
    private readonly persist: () => void,
  ) {}

  get book(): Workbook {
    return this.state.book
  }

  /** The active sheet. */
  get sheet(): ComputedSheet {
    const { sheets, active } = this.book
    this.results ??= evaluateWorkbook(sheets, this.formulas)
    return { ...sheets[active]!, values: this.results[active]! }
  }

  /** What is shown of the active sheet. */
  get analysis(): Analysis {
    return this.book.sheets[this.book.active]!.analysis ?? newAnalysis()
  }

  analyse(change: Partial<Analysis>): void {
    this.book.sheets[this.book.active]!.analysis = { ...this.analysis, ...change }
    this.persist()
  }

  activate(index: number): void {
    this.book.active = index
    this.persist()
  }

  /** Writes cells of the active sheet. */
  changeCells(label: string, changes: ChangeSet): void {
    const { sheets, active } = this.book
    const edits = Object.entries(changes)
      .map(([address, after]) => ({ address, before: sheets[active]!.cells[address] ?? '', after }))
      .filter(({ before, after }) => before !== after)
    if (!edits.length) return
    const place = placeOf(edits[0]!.address)
    const write = (side: 'before' | 'after') => {
      this.book.active = active
      const { cells } = this.book.sheets[active]!
      for (const edit of edits) {
        if (edit[side]) cells[edit.address] = edit[side]
        else delete cells[edit.address]
      }
    }
    this.take({ label, place, apply: () => write('after'), revert: () => write('before') })
  }

  /** Puts another book in its place. It may share sheets with this one: steps are undone in their order. */
  changeBook(label: string, book: Workbook, place?: Place): void {
    const before = { ...this.book }
    const put = (side: Workbook) => {
      this.state.book = { ...side }
    }
    this.take({ label, place, apply: () => put(book), revert: () => put(before) })
  }

  private changeSheets(label: string, sheets: SheetRecord[], active = this.book.active): void {
    this.changeBook(label, { sheets, active })
  }

  /** A new last sheet, which becomes the active one. The refusals of these throw the sentence to show. */
  addSheet(label: string, base?: string, contents: Omit<SheetRecord, 'name'> = { cells: {} }): void {
    const { sheets } = this.book
    if (sheets.length >= MAX_SHEETS) throw new Error(`Un libro tiene como mucho ${MAX_SHEETS} hojas.`)
    const name = uniqueSheetName(sheets, base?.slice(0, LONGEST_SHEET_NAME))
    this.changeSheets(label, [...sheets, { ...contents, name }], sheets.length)
  }

  renameSheet(name: string): void {
    const { sheets, active } = this.book
    if (!name || name.length > LONGEST_SHEET_NAME)
      throw new Error(`El nombre de una hoja lleva de 1 a ${LONGEST_SHEET_NAME} caracteres.`)
    if (![-1, active].includes(findSheet(sheets, name))) throw new Error(`Ya hay una hoja llamada «${name}».`)
    this.changeSheets('Renombrar hoja', renameSheetInBook(sheets, active, name))
  }

  /** It begins anew, also in what was chosen of its columns. */
  emptySheet(): void {
    const { sheets, active } = this.book
    this.changeSheets('Vaciar la hoja', sheets.with(active, { name: sheets[active]!.name, cells: {} }))
  }

  /** The only sheet of a book is emptied instead. */
  deleteSheet(): void {
    const { sheets, active } = this.book
    if (sheets.length === 1) this.emptySheet()
    else this.changeSheets('Eliminar hoja', sheets.toSpliced(active, 1), Math.max(0, active - 1))
  }

  /** Inserts (1) or deletes (−1) as many rows or columns as a block has, at its start. Gives their number in words. */
  shift(axis: Axis, sign: 1 | -1, block: Rectangle): string {
    const [at, count] = [block[`${axis}1`], block[`${axis}2`] - block[`${axis}1`] + 1]
    const label = `${count} ${axis === 'r' ? 'fila' : 'columna'}${count > 1 ? 's' : ''}`
    const sheets = shiftBookStructure(
      this.withDrawn(this.book.active),
      this.book.active,
      axis,
      at,
      sign * count,
    )
    const edge = axis === 'r' ? 'la fila 1000' : 'la columna Z'
    if (!sheets) throw new Error(`No se puede insertar ${label}: habría celdas que pasarían de ${edge}.`)
    this.changeSheets(`${sign > 0 ? 'Insertar' : 'Eliminar'} ${label}`, sheets)
    return label
  }

  /** Moves a block, from whichever sheet, to a place in the active one. */
  move(from: Area, to: Place): void {
    const { active } = this.book
    const drawn = to.c === from.c1 ? this.book.sheets : this.withDrawn(from.sheet)
    const moved = moveBlock(drawn, from, { ...to, sheet: active })
    this.changeBook('Pegar', { sheets: moved, active }, to)
  }

  /** The sheets, before columns of one get other places: what its chart draws stays drawn, as if it had been chosen. */
  private withDrawn(index: number): SheetRecord[] {
    const { sheets } = this.book
    this.results ??= evaluateWorkbook(sheets, this.formulas)
    const columns = numericColumns(this.results[index]!)
    if (columns.length < 2) return sheets
    const { analysis = newAnalysis(), ...sheet } = sheets[index]!
    const { x, ys } = chartedColumns(columns, analysis)
    return sheets.with(index, { ...sheet, analysis: { ...analysis, chartX: [x.index], chartYs: ys } })
  }

  undo = (): Reverted | undefined => this.pass(this.done, this.undone, 'revert')
  redo = (): Reverted | undefined => this.pass(this.undone, this.done, 'apply')

  private take(step: Step) {
    this.undone.length = 0
    this.pass([step], this.done, 'apply')
    if (this.done.length > UNDO_LIMIT) this.done.shift()
  }

  private pass(from: Step[], to: Step[], way: 'apply' | 'revert') {
    const step = from.pop()
    if (!step) return undefined
    step[way]()
    to.push(step)
    this.revision++
    this.results = null
    this.persist()
    return step
  }
}
