import type { AppHandle } from '../apps/contract.ts'
import type { AppHost } from '../apps/host.ts'
import type { OverlayStack } from '../overlays.ts'
import type { Panels } from '../panels/openers.ts'
import type { SuperKeyboardHost } from '../super-keyboard/host.ts'
import { enterSliderField } from '../writing/slider.ts'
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
    if (overlays.isOpen()) return overlays.handleKey(key)
    const app = apps.current()
    if (!app) return home.onKey(key)
    if (apps.defer(() => routeKey(key))) return true
    if (!enterSliderField(key)) return true
    const handle = apps.handle()
    return appTakes(app, handle, key) || Boolean(apps.writing()?.type(key))
  }
}

function appTakes(id: string, handle: AppHandle | undefined, key: KeyEvent): boolean {
  try {
    if (handle?.onKey?.(key)) return true
    // Shift and tab means "redo"; to an app that has nothing to redo, it means the previous tab.
    const backwards = key.action === 'redo' && key.id === 'tab'
    return Boolean(backwards && handle?.onKey?.({ id: 'tab', action: 'tab', shift: true, alpha: false }))
  } catch (error) {
    console.error(`[shell] onKey de "${id}" falló:`, error)
    return false
  }
}
