import { act } from '../actions.ts'
import type { BlockEditor } from '../editor.ts'
import type { ActionName } from '../part-actions.ts'

/** Clicks on the rows of the program, and the focus leaving a field for another part of `root`. */
export function followPointer(editor: BlockEditor, root: HTMLElement): void {
  const { tree, fe } = editor
  const isInField = (target: EventTarget | null) => fe.host.contains(target as Node)

  // The field keeps the focus until the click: ending it at the press would move the rows under the pointer.
  root.addEventListener('mousedown', (event) => {
    if (editor.editing && !editor.dialog && !isInField(event.target)) event.preventDefault()
  })
  tree.el.addEventListener('click', ({ target, clientX, clientY }) => {
    const datum = (name: string) =>
      (target as Element).closest(`[data-${name}]`)?.getAttribute(`data-${name}`)
    const [key, field, action] = ['stop', 'field', 'action'].map(datum)
    const shown = (target as Element).closest('[data-field]')?.getBoundingClientRect()
    if (isInField(target) || !editor.finishEdit() || !key) return
    tree.focus()
    editor.select(key)
    if (shown) {
      const { left, top, width, height } = shown
      editor.startEdit(key, Number(field), new DOMRectReadOnly(clientX - left, clientY - top, width, height))
    } else if (action) act(editor, action as ActionName)
  })
  // The catalog and the other panels of the device take the focus too, and then write into the field.
  fe.host.addEventListener('focusout', ({ relatedTarget }) => {
    const to = relatedTarget as Element | null
    if (!root.contains(to) || isInField(to) || to!.closest('.alg-dialog, .alg-palette')) return
    if (!editor.finishEdit()) editor.cancelEdit()
  })
}
