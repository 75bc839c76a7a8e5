import { asTyped, casValueToPlain } from '../../../engines/text/command-bridge.ts'
import { inAngleUnit } from '../../../engines/text/hand-over.ts'
import { asOneValue } from '../../../engines/text/one-value.ts'
import { withPlainMatrices } from '../../../engines/text/own-numbers.ts'
import { withSpanishTruth } from '../../../engines/text/wording.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { type CopiedValue, copyToClipboard, forgetCopied } from '../../../shell/ui/clipboard.ts'
import { valueOfAnswer, withoutSetOfOne } from '../line/reuse.ts'
import type { EntryAction } from './cell.ts'
import { type CasEntry, entryPlotText } from './entries.ts'
import type { Notebook } from './notebook.ts'

/** What the buttons of an entry do. */
export function createEntryActions({ bus, toast }: Pick<AppContext, 'bus' | 'toast'>, notebook: Notebook) {
  async function copy(text: string, notice: string, value?: CopiedValue) {
    if (await copyToClipboard(text, value)) toast(notice, 'ok')
    else toast('No se pudo copiar.', 'error')
  }

  return (action: EntryAction, entry: CasEntry) => {
    const { result } = entry
    const text = result?.ok ? result.text : ''
    switch (action) {
      case 'cancel':
        return notebook.cancel(entry)
      case 'delete':
        return notebook.remove(entry)
      case 'steps':
        return notebook.toggleSteps(entry)
      case 'copy-input':
        // A line of plain text stands there as it was typed.
        return copy(entry.input, 'Texto copiado').then(() => entry.srcLatex ?? forgetCopied())
      case 'copy-latex':
        return copy(result?.ok ? result.latex || text : '', 'LaTeX copiado')
      case 'copy-text': {
        const names = notebook.definitions().map(({ name }) => name)
        const shown = withSpanishTruth(withPlainMatrices(asTyped(withoutSetOfOne(text))))
        return copy(shown, 'Texto copiado', valueOfAnswer(entry, names))
      }
      case 'reuse-input':
        return notebook.reuse({ entry, part: 'input' })
      case 'reuse-result':
        return notebook.reuse({ entry, part: 'result' })
      case 'plot': {
        const expr = entryPlotText(entry, notebook.definitions())
        if (expr === null) return toast('Esta función no se puede graficar.', 'error')
        bus.emit('expr:plot', { expr })
        return bus.emit('app:open', { id: 'graph2d' })
      }
      case 'calculator': {
        const precise = (result?.ok && result.precise) || text
        const meant = inAngleUnit(precise, entry.angle ?? 'rad', currentSettings().angle)
        bus.emit('calc:insert', { text: asOneValue(casValueToPlain(meant) ?? meant) })
        return bus.emit('app:open', { id: 'calculator' })
      }
    }
  }
}
