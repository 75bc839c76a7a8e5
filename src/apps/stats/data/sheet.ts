/*
 * Joins a list editor and a grid into the object that the data tab works with. The editor redraws
 * the grid through two callbacks, and the grid sends moves back through `editor.moveTo`. Paste and
 * copy are heard on the whole document, so the handlers first check that the grid is meant, and
 * they stay attached until `destroy` runs.
 */
import { pastedText } from '../../../kit/copied-table.ts'
import { isTextField } from '../../../kit/keys.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import type { StatsApi } from '../tab.ts'
import { createListEditor } from './editor.ts'
import { createListGrid } from './grid.ts'
import { listsText } from './list-text.ts'
import { hasData, type ListName, STATS_LISTS } from './lists.ts'

export type StatsSheet = ReturnType<typeof StatsSheet>

/** The data tab. */
export function StatsSheet(api: StatsApi) {
  // Both callbacks read `view`, which is assigned only below: called while the editor is still
  // being created, they would throw.
  const editor = createListEditor(api, {
    lists: (note) => view.render(note),
    cursor: () => view.showCursor(),
  })
  const view = createListGrid(api.state, editor.cursor, editor.moveTo)

  // Browsers send these to where the selection is, which need not be the grid that has the focus.
  const isForGrid = ({ target }: Event) =>
    view.grid.clientHeight > 0 && !isTextField(target) && !document.querySelector('.overlay')
  function onPaste(event: ClipboardEvent) {
    const text = isForGrid(event) && pastedText(event.clipboardData)
    // Without text the event is left to the browser.
    if (!text) return
    event.preventDefault()
    editor.paste(text)
  }
  /** What is selected by Ctrl+A is all lists. */
  function onCopy(event: ClipboardEvent) {
    const selection = getSelection()
    const isAll = selection?.containsNode(view.grid)
    // A selection that leaves out part of the grid keeps the browser's own copy; with nothing
    // selected, the editor's current list is copied.
    if (!isForGrid(event) || (String(selection) && !isAll)) return
    event.preventDefault()
    void copy(isAll ? STATS_LISTS : undefined)
  }
  document.addEventListener('paste', onPaste)
  document.addEventListener('copy', onCopy)

  /** With decimal commas, as spreadsheets in Spanish and this app read them. */
  async function copy(names: readonly ListName[] = [editor.list()]) {
    // What is still being typed goes into the list first; if it is not accepted, nothing is
    // copied.
    if (!editor.commit()) return
    const filled = names.filter((name) => hasData(api.state.lists[name]))
    const { toast } = api.ctx
    if (!filled.length) toast('No hay datos que copiar.', 'error')
    else if (await copyToClipboard(listsText(api.state, filled)))
      toast(`Copiado: ${filled.join(', ')}, con coma decimal.`, 'ok')
    else toast('No se pudo copiar.', 'error')
  }

  view.grid.addEventListener('dblclick', ({ target }) => {
    if ((target as Element).matches('.is-active')) editor.reopen()
  })

  return {
    ...editor,
    copy,
    el: view.el,
    render() {
      editor.refresh()
      view.grid.focus({ preventScroll: true })
    },
    onHide: editor.leave,
    destroy() {
      // Needs the same function objects that were added, or the listeners would outlive the tab.
      document.removeEventListener('paste', onPaste)
      document.removeEventListener('copy', onCopy)
    },
  }
}
