import { isTextField } from '../../../kit/keys.ts'
import type { StatsApi } from '../tab.ts'
import { createListEditor } from './editor.ts'
import { createListGrid } from './grid.ts'

export type StatsSheet = ReturnType<typeof StatsSheet>

/** The data tab. */
export function StatsSheet(api: StatsApi) {
  const editor = createListEditor(api, {
    lists: () => view.render(),
    cursor: () => view.showCursor(),
  })
  const view = createListGrid(api.state, editor.cursor, editor.moveTo)

  // Browsers send a paste to where the selection is, which need not be the grid that has the focus.
  function onPaste(event: ClipboardEvent) {
    const text = event.clipboardData?.getData('text/plain')
    if (!text || !view.grid.clientHeight || isTextField(event.target) || document.querySelector('.overlay'))
      return
    event.preventDefault()
    editor.paste(text)
  }
  document.addEventListener('paste', onPaste)
  view.grid.addEventListener('dblclick', ({ target }) => {
    if ((target as Element).matches('.is-active')) editor.reopen()
  })

  return {
    ...editor,
    el: view.el,
    render() {
      editor.refresh()
      view.grid.focus({ preventScroll: true })
    },
    onHide: () => void editor.commit(),
    destroy: () => document.removeEventListener('paste', onPaste),
  }
}
