/*
 * Copies a text to the clipboard and tells in a toast whether that worked.
 */
import type { AppContext } from '../../../shell/apps/contract.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'

export async function copyAndTell(ctx: AppContext, text: string): Promise<void> {
  if (await copyToClipboard(text)) ctx.toast('Copiado', 'ok')
  else ctx.toast('No se pudo copiar.', 'error')
}
