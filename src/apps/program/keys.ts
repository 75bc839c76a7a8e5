import { isTextField, PHYSICAL_ACTIONS } from '../../kit/keys.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { copyToClipboard } from '../../shell/ui/clipboard.ts'
import { applyEditorKey } from './editor/keypad.ts'
import type { Workspace } from './workspace.ts'

/** A key of the device: for what lies on top, then for the app, the view beside the code, and last the editor. */
export function onDeviceKey(workspace: Workspace, key: KeyEvent): boolean {
  const { overlay, output, panes, menus, editor, flow } = workspace
  const { id, action, shift } = key
  // What is being written in a field takes back its own steps.
  if ((action === 'undo' || action === 'redo') && isTextField(document.activeElement)) return false
  if (overlay) overlay.onKey(key)
  // The menu has "Detener": it is the keypad's way out of a program that asks for ever.
  else if (action === 'menu') menus.openAppMenu()
  else if (output.awaitingInput()) {
    panes.show('console')
    output.onKey(key)
  } else if (shift && (id === 'enter' || action === 'enter')) workspace.runCurrentFile()
  else if (action === 'catalog') menus.openExamples()
  else if (action === 'tab') panes.showNext()
  else if (action !== 'esc' && panes.isSideInUse && (panes.tab === 'flow' ? flow.view : output).onKey(key))
    return true
  else if (action === 'undo' && menus.undoRemoval()) return true
  else if (action === 'copy') copy(workspace)
  else if (action === 'paste') paste(workspace)
  else {
    panes.show('code')
    return applyEditorKey(editor, key)
  }
  return true
}

/** A key of a real keyboard that neither the editor nor a field has used, while the app is in view. */
export function onPhysicalKey(workspace: Workspace, event: KeyboardEvent): void {
  const { overlay, panes } = workspace
  const { key, shiftKey: shift, ctrlKey, metaKey } = event
  const target = event.target as HTMLElement
  const isOurs = target === document.body ? !document.querySelector('.overlay') : panes.el.contains(target)
  if (event.defaultPrevented || event.isComposing || !isOurs || !panes.el.clientWidth) return

  const isTyping = isTextField(target) || target.matches('.py-code, select')
  if (key === 'F5' || (key === 'Enter' && (ctrlKey || metaKey || (shift && !isTyping)))) {
    event.preventDefault()
    workspace.runCurrentFile()
    return
  }
  const action = PHYSICAL_ACTIONS[key]
  const presses = key === 'Enter' && target.matches('button, summary')
  const isDeviceKey = overlay
    ? action || key.length === 1
    : panes.isSideInUse && (panes.tab === 'flow' ? /^(Arrow|[-+]$)/.test(key) : key === 'Enter')
  const staysNative =
    isTyping || presses || key === 'Tab' || ctrlKey || metaKey || event.altKey || !isDeviceKey
  if (key === 'Escape' ? target.matches('.py-code') : staysNative) return
  const stroke = { id: action ?? key, action, ascii: action ? undefined : key, shift, alpha: false }
  const side = panes.tab === 'flow' ? workspace.flow.view : workspace.output
  if (overlay || key === 'Escape' ? onDeviceKey(workspace, stroke) : side.onKey(stroke))
    event.preventDefault()
}

async function copy({ editor, context }: Workspace) {
  const text = editor.selectedText()
  if (text && (await copyToClipboard(text))) context.toast('Copiado', 'ok')
}

async function paste({ editor, panes, context }: Workspace) {
  panes.show('code')
  try {
    const text = await navigator.clipboard.readText()
    editor.view.dispatch(editor.view.state.replaceSelection(text), {
      userEvent: 'input.paste',
      scrollIntoView: true,
    })
  } catch {
    context.toast('Usa Ctrl+V para pegar.')
  }
}
