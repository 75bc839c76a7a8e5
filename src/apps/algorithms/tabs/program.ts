import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { BlockEditor } from '../editor/editor.ts'
import { blockKey } from '../editor/input/block-keys.ts'
import { editKey } from '../editor/input/field-keys.ts'
import type { AlgorithmsTab } from './tab.ts'

export function createProgramTab(
  editor: BlockEditor,
  crumbs: HTMLElement,
  openMenu: () => void,
): AlgorithmsTab {
  editor.fe.onKey = (action) => editKey(editor, { id: action, action, shift: false, alpha: false })
  return {
    el: h('.alg-program', {}, crumbs, editor.tree.el, editor.palette.el),
    onShow() {
      if (!editor.editing) editor.select()
    },
    // A field that cannot be read stays open for when the user comes back.
    onHide: () => editor.finishEdit(),
    onKey(key) {
      if (editor.editing) return editKey(editor, key)
      blockKey(editor, key, openMenu)
      return true
    },
  }
}
