import type { AppHost } from '../apps/host.ts'
import { enterNextGap } from '../formula/caret.ts'
import type { OverlayStack } from '../overlays.ts'
import type { Panels } from '../panels/openers.ts'
import type { SuperKeyboardHost } from '../super-keyboard/host.ts'
import { translate } from '../texts.ts'
import { toast } from '../ui/toast.ts'
import { isField, isMathField, selectedIn } from '../writing/field.ts'
import { moveInFraction } from '../writing/fraction.ts'
import { enterSliderField, isSlider } from '../writing/slider.ts'
import type { KeyEvent } from './model.ts'

export interface RouterParts {
  apps: AppHost
  home: { onKey(key: KeyEvent): boolean; dropTyped(): void }
  overlays: OverlayStack
  panels: Panels
  superKeyboard: SuperKeyboardHost
}

/**
 * The one way that every key takes, whichever keyboard it comes from: the device itself, then what lies on top of the
 * screen, then the open app, and at last the field in use. The result tells whether anything took it.
 */
export function createKeyRouter({ apps, home, overlays, panels, superKeyboard }: RouterParts) {
  const device: Partial<Record<string, () => void>> = {
    superkb: superKeyboard.toggle,
    settings: panels.openSettings,
    catalog: () => panels.openCatalog(),
    help: panels.openContextHelp,
    home() {
      panels.leave()
      overlays.closeAll()
      apps.showHome()
    },
  }

  return function routeKey(key: KeyEvent): boolean {
    if (key.action === 'esc' && key.id === 'esc' && superKeyboard.isOpen()) {
      superKeyboard.close()
      return true
    }
    const act = key.action && device[key.action]
    if (act) {
      home.dropTyped()
      act()
      return true
    }
    // Without its first keys, a line would be another line.
    if (panels.defer(() => routeKey(key))) return true
    const field = document.activeElement
    if (key.action === 'tab' && isMathField(field) && enterNextGap(field)) return true
    if (!key.shift && moveInFraction(field, key.action)) return true
    if (overlays.isOpen()) return overlays.handleKey(key)
    const app = apps.current()
    if (!app) return home.onKey(key)
    if (apps.defer(key, () => routeKey(key))) return true
    if (!enterSliderField(key)) return true
    if (!isWriting(key)) apps.settle()
    const isForField = key.action === 'copy' && isField(field) && selectedIn(field)
    return (!isForField && appTakes(app, apps, key)) || Boolean(apps.writing()?.type(key))
  }
}

/** These belong to what is being written in a field, or move a slider on; elsewhere a deletion is a step of its own. */
function isWriting(key: KeyEvent): boolean {
  const active = document.activeElement
  const action = key.action ?? ''
  if (isField(active)) return /^(?:|undo|redo|del|clear|left|right|enter)$/.test(action)
  return (isSlider(active) ? /^(?:|undo|redo|left|right)$/ : /^(?:|undo|redo)$/).test(action)
}

function appTakes(id: string, apps: AppHost, key: KeyEvent): boolean {
  const { action } = key
  const ask = (key: KeyEvent) => Boolean(apps.handle()?.onKey?.(key))
  try {
    if (ask(key)) return true
    if (action !== 'undo' && action !== 'redo') return false
    if (apps.travel(action)) return true
    // Shift and tab means "redo"; where there is nothing to redo, it means the previous tab.
    if (key.id === 'tab') return ask({ id: 'tab', action: 'tab', shift: true, alpha: false })
    toast(translate(action === 'undo' ? 'shell.nothingToUndo' : 'shell.nothingToRedo'))
    return true
  } catch (error) {
    console.error(`[shell] onKey de "${id}" falló:`, error)
    return false
  }
}
