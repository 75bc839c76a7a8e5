import type { TgApi } from '../../../kit/frames/tool-frame.ts'
import { type ChangeSet, clearBlock, fillDown, fillSeries } from '../book/blocks.ts'
import type { BookEditor, PreparedBook, Reverted } from '../book/editor.ts'
import type { Axis } from '../language/references.ts'
import type { SheetAppState } from '../state.ts'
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
  /** Says something under the cells until another cell is looked at, and what puts it right for who objects. */
  tell(text: string, objection?: { label: string; run(): void }): void
}

export type Commands = ReturnType<typeof createCommands>

/** What keys, buttons and the menu do to cells, rows, columns and sheets. Each leaves the grid up to date. */
export function createCommands({ api, editor, selection, bar, question, redraw }: GridParts) {
  const { toast, announce } = api.ctx
  const activeSheet = () => editor.book.sheets[editor.book.active]!

  /** False, with the reason told, where the book does not allow the change. */
  function change(edit: () => void): boolean {
    try {
      edit()
    } catch (error) {
      toast((error as Error).message, 'error')
      return false
    }
    redraw()
    return true
  }

  const write = (label: string, cells: ChangeSet) => change(() => editor.changeCells(label, cells))

  function showReverted(step: Reverted | undefined, verb: string): boolean {
    if (!step) return false
    redraw()
    if (step.place) selection.moveTo(step.place)
    announce(`${verb}: ${step.label}`)
    return true
  }

  const addSheet = (...sheet: Parameters<BookEditor['addSheet']>): boolean =>
    change(() => {
      editor.addSheet(...sheet)
      selection.moveTo({ c: 0, r: 0 })
    })

  return {
    undo: () => showReverted(editor.undo(), 'Deshecho'),
    redo: () => showReverted(editor.redo(), 'Rehecho'),
    change: write,
    write: (address: string, text: string) => write(`Escribir en ${address}`, { [address]: text }),
    clear: () => write('Borrar bloque', clearBlock(selection.block)),
    fillDown: () => write('Rellenar hacia abajo', fillDown(activeSheet().cells, selection.block)),
    fillSeries: () => write('Serie', fillSeries(activeSheet().cells, selection.block)),

    toggleDecimalComma() {
      api.state.sheet.decimalComma = !api.state.sheet.decimalComma
      api.persist()
      redraw()
    },

    /** Inserts (1) or deletes (−1) as many rows or columns as are selected. */
    shift: (axis: Axis, sign: 1 | -1) =>
      change(() => {
        const label = editor.shift(axis, sign, selection.block)
        const done = sign > 0 ? 'Insertadas' : 'Eliminadas'
        toast(`${done}: ${label}. Las fórmulas se corrigieron (↶ deshace).`, 'ok')
      }),

    chooseSheet(index: number) {
      if (index === editor.book.active) return
      editor.activate(index)
      redraw()
      selection.moveTo({ c: 0, r: 0 })
    },
    addSheet: (base?: string) => addSheet('Nueva hoja', base),
    duplicateSheet: () => addSheet('Duplicar hoja', activeSheet().name, structuredClone(activeSheet())),
    renameSheet() {
      const commit = (name: string) => change(() => editor.renameSheet(name))
      bar.edit({ entry: { name: 'Nombre', text: activeSheet().name, commit } })
      bar.input.select()
    },
    emptySheet: () => change(() => editor.emptySheet()),
    deleteSheet() {
      const { name, cells } = activeSheet()
      const remove = () => change(() => editor.deleteSheet())
      if (editor.book.sheets.length === 1 || !Object.keys(cells).length) return remove()
      const text = `¿Eliminar la hoja «${name}»? (↶ deshace). Las fórmulas que la usan quedarán en #REF!.`
      question.ask(text, 'Eliminar', remove)
    },

    load(name: string, { book, start = { c: 0, r: 0 } }: PreparedBook) {
      editor.changeBook(`Abrir ${name}`, book)
      redraw()
      selection.moveTo(start)
      toast(`Abierto: ${name} (↶ deshace).`, 'ok')
    },
  }
}
