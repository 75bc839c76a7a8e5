import { applyDpad } from '../../kit/frames/d-pad.ts'
import type { TabbedScreen } from '../../kit/frames/tabbed-screen.ts'
import { applyKeyToFocusedField, focusedField } from '../../kit/keys.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import type { KeyHelp } from './key-help.ts'
import type { Zone } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import type { Stage } from './views/stage.ts'
import type { Panel, VectorsPanelContext } from './workspace.ts'

/** The keypad's two products both type `*` elsewhere. Here they differ. */
const PRODUCT_SIGNS: Partial<Record<string, string>> = { '\\times': '×', '\\cdot': '·' }

export const productText = ({ latex, ascii }: KeyEvent) => PRODUCT_SIGNS[latex ?? ''] ?? ascii

/** Hands each key, of the keypad or of a real keyboard, to the menu, a field, the drawing or the open panel. */
export function createKeyRouter(
  context: VectorsPanelContext,
  screen: TabbedScreen<Panel>,
  stage: Stage,
  keyHelp: KeyHelp,
) {
  const { model } = context
  const { root } = screen
  /** The arrows go from control to control, in place of what they do in the panel. */
  let isWalking = false

  function focusStage(on: boolean) {
    isWalking = false
    stage.setFocus(on)
  }

  function walk() {
    const wasWalking = isWalking
    focusStage(false)
    if (wasWalking) return leaveControl()
    isWalking = true
    applyDpad(screen.pane(), { id: 'down', action: 'down', shift: false, alpha: false })
  }

  function leaveControl() {
    if (root.contains(document.activeElement)) (document.activeElement as HTMLElement).blur()
  }

  function cycle(direction: 1 | -1) {
    const stops = [...(Object.keys(TAB_NAMES) as Zone[]), null]
    const at = stops.indexOf(stage.hasFocus() ? null : model.state.zone)
    const zone = stops.at((at + direction) % stops.length)
    leaveControl()
    focusStage(!zone)
    if (zone) context.setZone(zone)
  }

  function stepOut(): boolean {
    if (stage.stopDrawing()) return true
    if (!stage.hasFocus() && !isWalking) return false
    leaveControl()
    focusStage(false)
    return true
  }

  function onKey(key: KeyEvent): boolean {
    const { action } = key
    const panel = screen.page()
    if (keyHelp.handleKey(key) || screen.handleKey(key)) return true
    if (action === 'undo' || action === 'redo') return false
    if (action === 'var') walk()
    else if (panel?.navField?.(key)) return true
    else if (action === 'tab') cycle(key.shift ? -1 : 1)
    else if (!(isWalking && applyDpad(screen.pane(), key))) {
      const answer = key.ascii && focusedField(root) ? false : applyKeyToFocusedField(root, key)
      if (action === 'esc') return (answer && !isWalking) || stepOut()
      return answer ?? (stage.hasFocus() ? stage.view() : panel)?.key(key) ?? false
    }
    return true
  }

  root.addEventListener(
    'pointerdown',
    ({ target }) => !screen.menu.el.contains(target as Node) && focusStage(stage.el.contains(target as Node)),
    true,
  )

  return { onKey, walk }
}
