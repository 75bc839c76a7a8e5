/*
 * Assembles the calculator's page: the parts of the screen, the keys and the body are made first,
 * then set as the saved settings say, put into the root and connected to the bus and the window.
 * The keypad, the key strip, the super keyboard, the physical keys and the bus are all given the
 * same way in, `routeKey`, which leads to one router. Several parts need one another in a circle,
 * so some receive functions that look up a later constant when they are called. The order of the
 * declarations therefore matters, and none of those functions may run too early.
 */
import type { AppContext } from './apps/contract.ts'
import { engineManager } from './apps/engines.ts'
import { createAppHost } from './apps/host.ts'
import { appRegistry } from './apps/registry.ts'
import { bus } from './bus.ts'
import { playKeyFeedback } from './device/feedback.ts'
import { createKeyStrip } from './device/key-strip.ts'
import { createKeypad } from './device/keypad.ts'
import { setupKeypadFocus } from './device/keypad-focus.ts'
import { createStatusBar } from './device/status-bar.ts'
import { watchTextZoom } from './device/text-zoom.ts'
import { createDeviceTools, KEYPAD_MODES, type KeypadMode } from './device/tools.ts'
import { watchDoubleClicks } from './double-clicks.ts'
import { examController } from './exam/controller.ts'
import { createExamIndicator } from './exam/mode.ts'
import { createHomeScreen } from './home/home.ts'
import { watchInstallOffers } from './install.ts'
import type { KeyEvent } from './keys/model.ts'
import { createPhysicalKeyHandler } from './keys/physical-keys.ts'
import { createKeyRouter } from './keys/router.ts'
import { setUpOffline } from './offline.ts'
import { OverlayStack } from './overlays.ts'
import { createPanels } from './panels/openers.ts'
import { followOtherWindows } from './records/saving.ts'
import { store } from './records/store.ts'
import { currentSettings, type Settings, updateSettings } from './settings.ts'
import { createSuperKeyboardHost } from './super-keyboard/host.ts'
import { translate } from './texts.ts'
import { announceText, watchScreenAnnouncements } from './ui/announce.ts'
import { ElementBuilder as h } from './ui/dom.ts'
import { renderLatex } from './ui/latex.ts'
import { toast } from './ui/toast.ts'
import { showArrival } from './ui/waiting.ts'
import { watchTyping } from './undo/typing.ts'
import { watchFieldEntering } from './writing/entering.ts'
import { watchPasting } from './writing/pasting.ts'
import { applyKeypadMode, setOsKeyboardPolicy, watchOsKeyboardPolicy } from './writing/phone-keyboard.ts'
import { watchSliders } from './writing/slider.ts'

/** Builds the device into the page and connects its parts. Called once, when everything it reads is in place. */
export function createShell(root: HTMLElement): void {
  const context: AppContext = {
    store,
    bus,
    engines: engineManager,
    toast,
    renderLatex,
    announce: announceText,
  }
  // Must come before the first `get` of these keys: the store looks into the storage just for keys
  // it keeps, and holds on to whatever the first read gave. Blocked apps are listed here too.
  for (const { id } of appRegistry.list()) store.keep(id)
  const available = appRegistry.available()
  // Plugins are compared by identity, so this counts on `list` and `available` handing out the
  // same objects.
  const blockedIds = appRegistry
    .list()
    .filter((plugin) => !available.includes(plugin))
    .map(({ id }) => id)

  // The screen
  const statusBar = createStatusBar()
  // `apps` is declared further down, and it needs `home` itself. The arrow function reads it at
  // the time of the call; passing `apps.openApp` directly would throw here.
  const home = createHomeScreen(available, (id) => apps.openApp(id), toast, blockedIds)
  const screenBody = h('.screen-body', {}, home.el)
  const overlays = new OverlayStack(screenBody, home.dropTyped)
  const apps = createAppHost({
    registry: appRegistry,
    context,
    home,
    // Puts an app in front of the first overlay, so that overlays stay later in the document.
    // Without one the query gives null, and insertBefore then appends. `:scope >` is needed
    // because the reference node must be a direct child.
    insert: (el) => screenBody.insertBefore(el, screenBody.querySelector(':scope > .overlay')),
    showName: statusBar.setApp,
    showAngles: statusBar.setOwnAngles,
    isCovered: () => overlays.isOpen(),
  })

  // The keys
  const routeKey = (key: KeyEvent) => router(key)
  const keypad = createKeypad(routeKey, { onPress: playKeyFeedback, onModifiers: statusBar.setMods })
  setupKeypadFocus(keypad)
  const dock = h('.kp-dock', {}, keypad, createKeyStrip(routeKey, playKeyFeedback))
  const superKeyboard = createSuperKeyboardHost(dock, statusBar.skbBtn, routeKey)
  statusBar.skbBtn.addEventListener('click', superKeyboard.toggle)
  // The panels want `routeKey`, and the router wants the panels. `routeKey` solves this by looking
  // up `router` for each key, so no key may arrive before the next statement has run.
  const panels = createPanels({ apps, overlays, routeKey, setLayout, setKeypadMode, setOsKeyboard })
  const router = createKeyRouter({ apps, home, overlays, panels, superKeyboard })

  // The body
  const tools = createDeviceTools({
    setLayout,
    setKeypadMode,
    setOsKeyboard,
    openSettings: panels.openSettings,
    openManual: panels.openManual,
    // The arrow function keeps whatever arguments the caller passes from reaching openVideo.
    openVideo: () => panels.openVideo(),
  })
  const device = h(
    '.device',
    {},
    h(
      'header.dev-brand',
      {},
      h('span.dev-logo', {}, 'Tavelo'),
      h('span.dev-model', {}, 'CAS · Ω‑7'),
      tools.el,
    ),
    h(
      '.dev-bezel',
      {},
      h('main.screen', { 'aria-label': translate('shell.screen') }, statusBar.el, screenBody),
    ),
    dock,
    h('footer.dev-credit', {}, translate('settings.author')),
  )
  const stage = h('.stage', {}, device)

  // This and the two setters below are hoisted, which is why the panels and tools could be given
  // them above. They use `device`, `stage` and `tools`, though, so they must not be called before
  // those exist. With `save` false the mode is shown without being stored or announced.
  function setKeypadMode(mode: KeypadMode, save = true) {
    device.dataset.kp = mode
    document.documentElement.dataset.kp = mode
    tools.showKeypad(mode)
    applyKeypadMode()
    if (save) {
      updateSettings({ kp: mode })
      toast(KEYPAD_MODES.find(({ id }) => id === mode)!.notice)
    }
    // Comes last, since measuring before the new mode is on the page would find the old sizes.
    apps.remeasure()
  }

  function setLayout(layout: Settings['layout']) {
    stage.dataset.layout = layout
    tools.showLayout(layout)
    updateSettings({ layout })
    apps.remeasure()
  }

  function setOsKeyboard(flag: boolean, save = true) {
    setOsKeyboardPolicy(flag)
    tools.showOsKeyboard(flag)
    if (!save) return
    updateSettings({ osKeyboard: flag })
    toast(
      flag
        ? 'El teclado del celular vuelve a abrirse al tocar una fórmula.'
        : 'Teclado del celular desactivado en las fórmulas: escribe con el teclado de Tavelo.',
    )
  }

  // Each call of currentSettings builds a new object, so these stay the values of the start:
  // `lastApp` below is still the app of the last visit, whatever is saved in between.
  const { layout, kp, osKeyboard, lastApp } = currentSettings()
  // This setter has no `save` flag, so the start also writes the layout back as it was read.
  setLayout(layout)
  // `kp` is undefined until the user chooses a mode. The full keypad is then shown but not saved,
  // so that the choice stays open.
  setKeypadMode(kp ?? 'full', false)
  setOsKeyboard(osKeyboard, false)
  watchTextZoom(dock)
  root.append(stage)
  watchDoubleClicks()
  watchOsKeyboardPolicy(stage)
  watchTyping(apps.settle)
  watchFieldEntering()
  watchSliders()
  watchPasting()
  import('./ui/wide-content.ts').then(({ markWideContent }) => markWideContent())
  watchScreenAnnouncements(screenBody)

  createExamIndicator(device, statusBar.examSlot)
  watchInstallOffers()
  setUpOffline(statusBar.offlineSlot)
  statusBar.setCas('idle', examController.isEngineBlocked('cas'))
  bus.on('engine:status', ({ id, status, message, arrived }) => {
    if (id !== 'cas') return
    statusBar.setCas(status)
    showArrival(arrived)
    if (status === 'error') toast(translate('shell.cas.loadError', { error: message || '—' }), 'error')
  })
  bus.on('app:open', ({ id, tab }) => apps.openApp(id, tab))
  // Travelling is turned into a key without shift or alpha, so it takes the same path through the
  // router as a pressed one.
  bus.on('app:travel', ({ direction }) =>
    routeKey({ id: direction, action: direction, shift: false, alpha: false }),
  )
  // Capturing on the window lets this handler see a key before the elements of the page do.
  addEventListener('keydown', createPhysicalKeyHandler({ apps, home, overlays, panels, routeKey }), {
    capture: true,
  })

  followOtherWindows(apps, statusBar.savingSlot)
  // Without a last app, or with one the registry does not know, the first available app is taken.
  // There may be none at all, hence the check below.
  const likely = appRegistry.get(lastApp ?? '') ?? available[0]
  // This only loads ahead of need, so a failure is dropped silently.
  if (likely) whenIdle(() => likely.load().catch(() => {}))
}

/** What will soon be wanted is fetched when the first picture stands and nothing else is going on. */
function whenIdle(work: () => void) {
  // The load event comes once, so this has to be called while the page is still loading. Where
  // requestIdleCallback is missing, setTimeout without a delay takes its place.
  addEventListener('load', () => (window.requestIdleCallback ?? setTimeout)(work), { once: true })
}
