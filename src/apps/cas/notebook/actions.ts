import { casTextToPlain, withNamedLogarithms } from '../../../engines/text/command-bridge.ts'
import { inAngleUnit } from '../../../engines/text/hand-over.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import type { EntryAction } from './cell.ts'
import { type CasEntry, entryPlotText } from './entries.ts'
import type { createRunner } from './runner.ts'
import type { NotebookState } from './state.ts'
import type { createNotebookView, Selection } from './view.ts'

interface EntryActionParts {
  context: Pick<AppContext, 'bus' | 'toast'>
  state: NotebookState
  view: ReturnType<typeof createNotebookView>
  runner: ReturnType<typeof createRunner>
  save(): void
  reuse(selection: Selection): void
  onRemove(entry: CasEntry): void
}

/** What the buttons of an entry do. */
export function createEntryActions({
  context,
  state,
  view,
  runner,
  save,
  reuse,
  onRemove,
}: EntryActionParts) {
  const { bus, toast } = context

  function act(action: EntryAction, entry: CasEntry) {
    const { result } = entry
    const text = result?.ok ? result.text : ''
    switch (action) {
      case 'cancel':
        return runner.cancel(entry)
      case 'delete':
        if (entry.status !== 'done') runner.cancel(entry)
        state.entries = state.entries.filter((other) => other !== entry)
        onRemove(entry)
        view.render(state.entries)
        return save()
      case 'steps':
        entry.open = !entry.open
        view.update(entry)
        if (entry.open) view.revealSteps(entry)
        return save()
      case 'copy-latex':
        return copy(result?.ok ? result.latex || text : '', 'LaTeX copiado')
      case 'copy-text':
        return copy(withNamedLogarithms(text), 'Texto copiado')
      case 'reuse-input':
        return reuse({ entry, part: 'input' })
      case 'reuse-result':
        return reuse({ entry, part: 'result' })
      case 'plot': {
        const expr = entryPlotText(entry, state.definitions)
        if (expr === null) return toast('Esta función no se puede graficar.', 'error')
        bus.emit('expr:plot', { expr })
        return bus.emit('app:open', { id: 'graph2d' })
      }
      case 'calculator': {
        const meant = inAngleUnit(text, entry.angle ?? 'rad', currentSettings().angle)
        bus.emit('calc:insert', { text: casTextToPlain(meant) ?? meant })
        return bus.emit('app:open', { id: 'calculator' })
      }
    }
  }

  async function copy(text: string, notice: string) {
    if (await copyToClipboard(text)) toast(notice, 'ok')
    else toast('No se pudo copiar.', 'error')
  }

  return act
}
