/*
 * Moves lists between the app's state and the clipboard or files. What comes in is handed as text
 * to the sheet's `paste`, and what goes out is built from the state; either way, failures end in a
 * toast.
 */
import { readClipboard } from '../../../kit/copied-table.ts'
import { chooseTextFile, downloadText } from '../../../kit/download.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { StatsApi } from '../tab.ts'
import { buildListsCsv } from './list-text.ts'
import type { StatsSheet } from './sheet.ts'

/** How lists come in and go out: the clipboard and files. */

export async function pasteFromClipboard(ctx: AppContext, showSheet: () => StatsSheet): Promise<void> {
  let text: string
  try {
    text = await readClipboard()
  } catch {
    return ctx.toast('Sin permiso para leer el portapapeles: usa Ctrl+V sobre la hoja.', 'error')
  }
  // Stands outside the `try`, so that an error in pasting is not reported as a missing permission.
  // The sheet is asked for only once there is text.
  showSheet().paste(text)
}

export async function importListsCsv(ctx: AppContext, showSheet: () => StatsSheet): Promise<void> {
  // A rejection becomes a toast, whose empty result then stands for `file` and ends the import.
  const file = await chooseTextFile('.csv,.txt,.tsv,text/csv,text/plain', 5).catch((error: Error) =>
    ctx.toast(error.message, 'error'),
  )
  if (file) showSheet().paste(file.text, { isFile: true })
}

export function exportListsCsv({ state, ctx }: StatsApi): void {
  const text = buildListsCsv(state)
  if (text) {
    downloadText(text, 'datos-tavelo.csv')
    ctx.toast('CSV exportado (separador «;», coma decimal).', 'ok')
  } else ctx.toast('No hay datos que exportar.', 'error')
}
