import type { TgApi } from '../../../kit/frames/tool-frame.ts'
import { type ChangeSet, clearBlock, fillDown, fillSeries } from '../book/blocks.ts'
import type { BookEditor, PreparedBook, Reverted } from '../book/editor.ts'
import {
  findSheet,
  renameSheetInBook,
  type SheetRecord,
  shiftBookStructure,
  uniqueSheetName,
} from '../book/workbook.ts'
import type { Axis } from '../language/references.ts'
import { LONGEST_SHEET_NAME, MAX_SHEETS, type SheetAppState } from '../state.ts'
import type { FormulaBar } from './formula-bar.ts'
import type { Question } from './question.ts'
import type { Selection } from './selection.ts'

/** What the commands of the grid work on. */
export interface GridParts {
  api: TgApi<SheetAppState>
  editor: BookEditor
  selection: Selection
  bar: FormulaBar
  question: Question
  /** Shows the book as it is now. */
  redraw(): void
}

export type Commands = ReturnType<typeof createCommands>

/** What keys, buttons and the menu do to cells, rows, columns and sheets. Each leaves the grid up to date. */
export function createCommands({ api, editor, selection, bar, question, redraw }: GridParts) {
  const { toast, announce } = api.ctx
  const activeSheet = () => editor.book.sheets[editor.book.active]!

  function changeCells(label: string, changes: ChangeSet) {
    editor.changeCells(label, changes)
    redraw()
  }

  function changeSheets(label: string, sheets: SheetRecord[], active = editor.book.active) {
    editor.changeBook(label, { book: { sheets, active } })
    redraw()
  }

  function showReverted(step: Reverted | undefined, verb: string): boolean {
    if (!step) return false
    redraw()
    if (step.place) selection.moveTo(step.place)
    announce(`${verb}: ${step.label}`)
    return true
  }

  /** False when the book is full. */
  function addSheet(label: string, base?: string, cells = {}): boolean {
    const { sheets } = editor.book
    if (sheets.length >= MAX_SHEETS) {
      toast(`Un libro tiene como mucho ${MAX_SHEETS} hojas.`, 'error')
      return false
    }
    const name = uniqueSheetName(sheets, base?.slice(0, LONGEST_SHEET_NAME))
    changeSheets(label, [...sheets, { name, cells }], sheets.length)
    selection.moveTo({ c: 0, r: 0 })
    return true
  }

  function rename(name: string) {
    const { sheets, active } = editor.book
    if (!name || name.length > LONGEST_SHEET_NAME) {
      toast(`El nombre de una hoja lleva de 1 a ${LONGEST_SHEET_NAME} caracteres.`, 'error')
    } else if (![-1, active].includes(findSheet(sheets, name)))
      toast(`Ya hay una hoja llamada «${name}».`, 'error')
    else changeSheets('Renombrar hoja', renameSheetInBook(sheets, active, name))
  }

  function emptySheet() {
    changeCells(
      'Vaciar la hoja',
      Object.fromEntries(Object.keys(activeSheet().cells).map((address) => [address, ''])),
    )
  }

  return {
    undo: () => showReverted(editor.undo(), 'Deshecho'),
    redo: () => showReverted(editor.redo(), 'Rehecho'),
    write: (address: string, text: string) => changeCells(`Escribir en ${address}`, { [address]: text }),
    clear: () => changeCells('Borrar bloque', clearBlock(selection.block)),
    fillDown: () => changeCells('Rellenar hacia abajo', fillDown(activeSheet().cells, selection.block)),
    fillSeries: () => changeCells('Serie', fillSeries(activeSheet().cells, selection.block)),

    toggleDecimalComma() {
      api.state.sheet.decimalComma = !api.state.sheet.decimalComma
      api.persist()
      redraw()
    },

    /** Inserts (1) or deletes (−1) as many rows or columns as are selected. */
    shift(axis: Axis, sign: 1 | -1) {
      const { block } = selection
      const [at, count] = [block[`${axis}1`], block[`${axis}2`] - block[`${axis}1`] + 1]
      const label = `${count} ${axis === 'r' ? 'fila' : 'columna'}${count > 1 ? 's' : ''}`
      const sheets = shiftBookStructure(editor.book.sheets, editor.book.active, axis, at, sign * count)
      if (!sheets) {
        const edge = axis === 'r' ? 'la fila 1000' : 'la columna Z'
        return toast(`No se puede insertar ${label}: habría celdas que pasarían de ${edge}.`, 'error')
      }
      changeSheets(`${sign > 0 ? 'Insertar' : 'Eliminar'} ${label}`, sheets)
      toast(
        `${sign > 0 ? 'Insertadas' : 'Eliminadas'}: ${label}. Las fórmulas se corrigieron (↶ deshace).`,
        'ok',
      )
    },

    chooseSheet(index: number) {
      if (index === editor.book.active) return
      editor.activate(index)
      redraw()
      selection.moveTo({ c: 0, r: 0 })
    },
    addSheet: (base?: string) => addSheet('Nueva hoja', base),
    duplicateSheet: () => addSheet('Duplicar hoja', activeSheet().name, { ...activeSheet().cells }),
    renameSheet() {
      bar.edit({ entry: { name: 'Nombre', text: activeSheet().name, commit: rename } })
      bar.input.select()
    },
    emptySheet,
    deleteSheet() {
      const { sheets, active } = editor.book
      if (sheets.length === 1) return emptySheet()
      const { name, cells } = activeSheet()
      const remove = () => changeSheets('Eliminar hoja', sheets.toSpliced(active, 1), Math.max(0, active - 1))
      if (!Object.keys(cells).length) return remove()
      const text = `¿Eliminar la hoja «${name}»? (↶ deshace). Las fórmulas que la usan quedarán en #REF!.`
      question.ask(text, 'Eliminar', remove)
    },

    load(name: string, prepared: PreparedBook) {
      editor.changeBook(`Abrir ${name}`, prepared)
      redraw()
      selection.moveTo(prepared.start ?? { c: 0, r: 0 })
      toast(`Abierto: ${name} (↶ deshace).`, 'ok')
    },
  }
}
