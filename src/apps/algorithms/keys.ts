import type { TabbedScreen } from '../../kit/frames/tabbed-screen.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import type { BlockEditor } from './editor/editor.ts'
import { startTyping } from './editor/input/block-keys.ts'
import { runEdited } from './editor/running.ts'
import type { AlgorithmsTab } from './tabs/tab.ts'

export interface KeySetting {
  editor: BlockEditor
  screen: TabbedScreen<AlgorithmsTab>
  isOnProgram(): boolean
}

/** A key goes to what lies on top: a dialog, the menu, the open field, the tab. */
export function routeKey(key: KeyEvent, { editor, screen, isOnProgram }: KeySetting): boolean {
  const { action, shift } = key
  const focused = document.activeElement!
  if (editor.dialog) {
    // What was typed in its fields comes back as in any other.
    if (action === 'undo' || action === 'redo') return false
    editor.dialog.onKey(key)
  } else if (screen.menu.isOpen()) screen.menu.handleKey(key)
  else if (shift && (action === 'enter' || key.id === 'enter')) runEdited(editor)
  else if (action === 'enter' && focused.matches('.alg :is(button, .flow-node):focus-visible')) {
    focused.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  } else if (editor.editing) return screen.page()!.onKey!(key)
  else if (isOnProgram() && action === 'var') screen.select('trace')
  else if (!isOnProgram() && action === 'tab') screen.step(shift ? -1 : 1)
  else return screen.handleKey(key) || (screen.page()?.onKey?.(key) ?? false)
  return true
}

/** What a real keyboard has besides the keys that the shell passes on. True when the press is taken. */
export function routePress(event: KeyboardEvent, setting: KeySetting): boolean {
  const { editor, screen, isOnProgram } = setting
  const { key, shiftKey: shift } = event
  // AltGr, which types [ and { on a Spanish keyboard, may come as Ctrl and Alt.
  const isCommand = event.metaKey || (event.ctrlKey && !event.altKey)
  const isFree = !editor.dialog && !screen.menu.isOpen()
  if (key === 'F5' || (key === 'Enter' && (isCommand || (shift && isFree)))) {
    if (isFree) runEdited(editor)
    return isFree || key === 'F5'
  }
  if ((event.target as Element).closest('math-field, input, textarea, select')) return false
  if (isCommand) return false
  if (key === 'Delete') return routeKey({ id: 'del', action: 'del', shift, alpha: false }, setting)
  if (key.length > 1 || (key === ' ' && !editor.editing) || (event.altKey && !event.ctrlKey)) return false
  if (!isFree || !isOnProgram()) return routeKey({ id: key, ascii: key, shift: false, alpha: false }, setting)
  if (editor.editing || startTyping(editor)) editor.fe.type(key)
  return true
}
