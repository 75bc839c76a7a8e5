import { readClipboard } from '../../../kit/copied-table.ts'
import { chooseTextFile, downloadText } from '../../../kit/download.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { BlockClipboard, type Pasted, type PasteOptions } from '../book/clipboard.ts'
import { writeCsv, writeFormulas, writeValues } from '../book/exchange.ts'
import type { Place } from '../language/address.ts'
import { MAX_FILE_MEGABYTES } from '../state.ts'
import type { Commands, GridParts } from './commands.ts'

const LONG_DATUM = /[^\s,;]{10001}/

export type Transfers = ReturnType<typeof createTransfers>

/** What goes through the clipboard or through a file. */
export function createTransfers(
  { api, editor, selection, bar, redraw, tell }: GridParts,
  commands: Commands,
) {
  const { toast, announce } = api.ctx
  const clipboard = new BlockClipboard(editor)
  /** The last block did not reach the system's clipboard, which then holds something older. */
  let isOnlyHere = false

  /** Whoever copies from cell to cell need not hear it each time. */
  let isMarkTold = false

  /** A spreadsheet in Spanish takes 4.625 for four thousand. */
  const markNote = (text: string) =>
    /\d\.\d/.test(text) && !api.state.sheet.decimalComma
      ? ' con punto decimal. Para un Excel en español, elige antes «Mostrar decimales con coma» en el menú.'
      : ''

  const isEmpty = () => !Object.keys(editor.sheet.cells).length

  /** Whoever meant the other reading of a table has it read again. */
  function showPasted({ corner, leftOut, doubt }: Pasted, text: string, first: Place, options: PasteOptions) {
    redraw()
    selection.moveTo(corner, first)
    if (leftOut)
      toast(`No cabe todo: ${leftOut} celda(s) quedaron fuera de la hoja, que acaba en Z1000.`, 'error')
    if (!doubt) return
    const run = () => {
      editor.undo()
      const other = { ...options, ...doubt.other }
      showPasted(clipboard.pasteTable(text, first, other), text, first, other)
    }
    tell(doubt.text, { label: doubt.objection, run })
  }

  function pasteText(text: string) {
    const { c1, r1, c2, r2 } = selection.block
    const [first, last] = [
      { c: c1, r: r1 },
      { c: c2, r: r2 },
    ]
    // It would hold the page whenever the cell is shown.
    if (LONG_DATUM.test(text)) toast('Un dato de más de 10 000 signos no cabe en una celda.', 'error')
    else if (bar.isEditing()) bar.type(text.trim().replace(/\s+/g, ' '))
    else if (text || text === clipboard.text)
      showPasted(clipboard.paste(text, first, last), text, first, { last })
    else toast('No hay datos que pegar.', 'error')
  }

  async function copySheet(text: string, done: string) {
    if (isEmpty()) toast('La hoja está vacía.', 'error')
    else if (await copyToClipboard(text)) toast(done, 'ok')
    else toast('No se pudo copiar.', 'error')
  }

  return {
    async copy(isCut = false) {
      announce(`${isCut ? 'Cortado' : 'Copiado'}: ${selection.name}`)
      const text = clipboard.copy(selection.block, isCut, api.state.sheet.decimalComma)
      const note = markNote(text)
      if (note && !isMarkTold) toast(`Copiado${note}`)
      isMarkTold ||= note !== ''
      isOnlyHere = !(await copyToClipboard(text))
    },
    pasteText,
    /** The text of the cells that were copied here. */
    held: () => clipboard.text,
    async paste() {
      const read = isOnlyHere ? undefined : await readClipboard(clipboard.text).catch(() => undefined)
      const text = read ?? clipboard.text
      if (text === undefined)
        toast('Sin permiso para leer el portapapeles: usa Ctrl+V sobre la hoja.', 'error')
      else pasteText(text)
    },
    copyValues() {
      const text = writeValues(editor.sheet, api.state.sheet.decimalComma)
      const note = markNote(text)
      return copySheet(text, note ? `Hoja copiada${note}` : 'Hoja copiada: pégala en Excel o Sheets.')
    },
    copyFormulas: () =>
      copySheet(writeFormulas(editor.sheet, api.state.sheet.decimalComma), 'Fórmulas copiadas.'),

    exportCsv() {
      if (isEmpty()) return toast('No hay datos que exportar.', 'error')
      downloadText(writeCsv(editor.sheet), 'hoja-tavelo.csv')
      toast('hoja-tavelo.csv exportado (separador «;», coma decimal: se abre directo en Excel).', 'ok')
    },

    /** Into the active sheet when it is empty, else into a new one named after the file. */
    async importCsv() {
      const file = await chooseTextFile('.csv,.tsv,.txt,text/csv,text/plain', MAX_FILE_MEGABYTES).catch(
        (error: Error) => toast(error.message, 'error'),
      )
      if (!file) return
      if (!file.text.trim()) return toast('El archivo está vacío.', 'error')
      bar.commit()
      if (!isEmpty() && !commands.addSheet(file.name.replace(/\.[^.]*$/, '').trim() || undefined)) return
      const [at, options] = [{ c: 0, r: 0 }, { isFile: true }]
      showPasted(clipboard.pasteTable(file.text, at, options), file.text, at, options)
      toast(`Importado ${file.name} en la hoja «${editor.sheet.name}».`, 'ok')
    },
  }
}
