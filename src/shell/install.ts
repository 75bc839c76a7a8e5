/** The browser's offer to install the page as an app; only some browsers make it. */
interface InstallPromptEvent extends Event {
  prompt(): Promise<unknown>
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>
}

/** What the desktop and the phone wrapper leave in the page, and what some phones tell of a page on the home screen. */
type HostWindow = Window & {
  TAVELO_ESCRITORIO?: { esEscritorio?: boolean }
  Capacitor?: { isNativePlatform?(): boolean }
  navigator: { standalone?: boolean }
}

const running = runsAsApp(window)
let offer: InstallPromptEvent | undefined

/** Whether the program can be installed, is, or runs as an app of its own instead of in a browser's tab. */
export const installState = {
  /** Fixed when the page loads. */
  running,
  installed: running,
  /** True while the browser offers to install. */
  get available(): boolean {
    return offer !== undefined
  },
  /** Shows the browser's question, which can be asked once for each offer. */
  async prompt(): Promise<void> {
    const asked = offer
    offer = undefined
    try {
      await asked?.prompt()
      await asked?.userChoice
    } catch {
      // A question that cannot be shown counts as a no.
    }
  },
}

/** Keeps the browser's offer for the settings panel. Called once, at start, or the offer is missed. */
export function watchInstallOffers(): void {
  addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault()
    offer = event as InstallPromptEvent
  })
  addEventListener('appinstalled', () => {
    installState.installed = true
    offer = undefined
  })
}

function runsAsApp(host: HostWindow): boolean {
  try {
    return (
      host.TAVELO_ESCRITORIO?.esEscritorio === true ||
      host.Capacitor?.isNativePlatform?.() === true ||
      host.navigator.standalone === true ||
      matchMedia('(display-mode: standalone)').matches
    )
  } catch {
    return false
  }
}
