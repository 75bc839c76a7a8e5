import { chooseTextFile, downloadText } from '../../../kit/download.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { BlockClipboard, type Pasted } from '../book/clipboard.ts'
import { writeCsv, writeFormulas, writeValues } from '../book/exchange.ts'
import { MAX_FILE_MEGABYTES } from '../state.ts'
import type { Commands, GridParts } from './commands.ts'

export type Transfers = ReturnType<typeof createTransfers>

/** What goes through the clipboard or through a file. */
export function createTransfers({ api, editor, selection, bar, redraw }: GridParts, commands: Commands) {
  const { toast, announce } = api.ctx
  const clipboard = new BlockClipboard(editor)
  /** The last block did not reach the system's clipboard, which then holds something older. */
  let isOnlyHere = false

  const isEmpty = () => !Object.keys(editor.sheet.cells).length

  function showPasted({ corner, leftOut }: Pasted) {
    redraw()
    selection.moveTo(corner, selection.active)
    if (leftOut)
      toast(`No cabe todo: ${leftOut} celda(s) quedaron fuera de la hoja, que acaba en Z1000.`, 'error')
  }

  function pasteText(text: string) {
    if (bar.isEditing()) bar.type(text.trim().replace(/\s+/g, ' '))
    else if (text || text === clipboard.text) showPasted(clipboard.paste(text, selection.active))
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
      isOnlyHere = !(await copyToClipboard(clipboard.copy(selection.block, isCut)))
    },
    pasteText,
    async paste() {
      const read = isOnlyHere ? undefined : await navigator.clipboard?.readText?.().catch(() => undefined)
      const text = read ?? clipboard.text
      if (text === undefined)
        toast('Sin permiso para leer el portapapeles: usa Ctrl+V sobre la hoja.', 'error')
      else pasteText(text)
    },
    copyValues: () => copySheet(writeValues(editor.sheet), 'Hoja copiada: pégala en Excel o Sheets.'),
    copyFormulas: () => copySheet(writeFormulas(editor.sheet), 'Fórmulas copiadas.'),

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
      const origin = { c: 0, r: 0 }
      const { leftOut } = clipboard.pasteTable(file.text, origin, { file: true })
      selection.moveTo(origin)
      showPasted({ corner: origin, leftOut })
      if (!leftOut) toast(`Importado ${file.name} en la hoja «${editor.sheet.name}».`, 'ok')
    },
  }
}
