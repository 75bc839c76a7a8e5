import { translate } from './texts.ts'
import { ElementBuilder as h } from './ui/dom.ts'
import { toast } from './ui/toast.ts'

/** The browser's offer to install the page as an app; only some browsers make it. */
interface InstallPromptEvent extends Event {
  prompt(): Promise<unknown>
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>
}

interface HostWindow {
  /** Set by the desktop wrapper. */
  TAVELO_ESCRITORIO?: { esEscritorio?: boolean }
  /** Set by the native phone wrapper. */
  Capacitor?: { isNativePlatform?(): boolean }
  navigator?: { standalone?: boolean }
  matchMedia?(query: string): { matches: boolean }
}

/** Whether the program runs as an app of its own rather than in a browser's tab. */
export function isInstalledApp(host: HostWindow | undefined = globalThis.window as never): boolean {
  const checks = [
    () => host?.TAVELO_ESCRITORIO?.esEscritorio,
    () => host?.Capacitor?.isNativePlatform?.(),
    () => host?.navigator?.standalone === true,
    () => host?.matchMedia?.('(display-mode: standalone)').matches,
  ]
  return checks.some((check) => {
    try {
      return check() === true
    } catch {
      return false
    }
  })
}

class InstallState {
  /** Fixed when the page loads. */
  readonly running = isInstalledApp()
  installed = this.running
  private offer: InstallPromptEvent | undefined

  /** True while the browser offers to install. */
  get available(): boolean {
    return this.offer !== undefined
  }

  /** Shows the browser's question, which can be asked once for each offer; true when the user accepts. */
  async prompt(): Promise<boolean> {
    const offer = this.offer
    this.offer = undefined
    if (!offer) return false
    try {
      await offer.prompt()
      return (await offer.userChoice).outcome === 'accepted'
    } catch {
      return false
    }
  }

  watch(): void {
    addEventListener('beforeinstallprompt', (event) => {
      event.preventDefault()
      this.offer = event as InstallPromptEvent
    })
    addEventListener('appinstalled', () => {
      this.installed = true
      this.offer = undefined
    })
  }
}

export type { InstallState }
export const installState = new InstallState()

/** Follows the install offer and the connection, and keeps the program ready for use without one. */
export function setupInstallAndOffline(slot: HTMLElement): void {
  installState.watch()

  const hint = translate('shell.offline')
  const badge = h('span.sb-offline', { role: 'status', title: hint }, translate('shell.offlineShort'))
  slot.append(badge)
  const refresh = () => {
    badge.hidden = navigator.onLine
  }
  refresh()
  addEventListener('online', refresh)
  addEventListener('offline', () => {
    refresh()
    toast(hint)
  })

  if (import.meta.env.PROD && 'serviceWorker' in navigator) {
    import('./offline.ts').then(
      ({ keepOffline }) =>
        keepOffline({
          onUpdate: showUpdateNotice,
          onReady: () => toast(translate('pwa.offlineReady'), 'ok'),
        }),
      (error) => console.warn('[shell] sin copia para usar sin conexión:', error),
    )
  }
}

let notice: HTMLElement | undefined

/** Offers a new version, once; the user decides when the page starts again. */
export function showUpdateNotice(reload: () => void): void {
  if (notice?.isConnected) return
  const accept = h(
    'button.btn.primary',
    {
      type: 'button',
      onclick: () => {
        accept.disabled = true
        reload()
      },
    },
    translate('pwa.reload'),
  )
  const close = translate('overlay.close')
  const dismiss = { type: 'button', 'aria-label': close, title: close, onclick: () => notice?.remove() }
  notice = h(
    '.update-notice',
    { role: 'alert' },
    `${translate('pwa.update')} —`,
    accept,
    h('button.btn.icon.ghost', dismiss, '×'),
  )
  document.body.append(notice)
}
