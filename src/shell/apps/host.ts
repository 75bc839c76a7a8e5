import { messageOf } from '../../engines/text/wording.ts'
import type { MathField } from '../formula/caret.ts'
import type { KeyEvent } from '../keys/model.ts'
import { Pages } from '../pages.ts'
import { goOnWriting } from '../records/half-written.ts'
import { reloadInApp } from '../reloading.ts'
import { updateSettings } from '../settings.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h, hideElement } from '../ui/dom.ts'
import { createStepsBack } from '../undo/steps-back.ts'
import { isBeingWritten } from '../writing/entering.ts'
import { createWriting, type Writing } from '../writing/writing.ts'
import type { AppContext, AppHandle, AppModule, AppPlugin } from './contract.ts'
import { isFailedDownload } from './downloads.ts'
import { type OwnAngles, ownAnglesIn, UNIT_ASKED_HERE } from './own-angles.ts'
import { placeIn } from './place.ts'
import type { AppRegistry } from './registry.ts'

interface MountedApp {
  el: HTMLElement
  handle: AppHandle | undefined
  writing: Writing
  destroy(): void
}

export interface AppHostParts {
  registry: AppRegistry
  context: AppContext
  /** Puts an app's element on the screen, under the overlays. */
  insert(el: HTMLElement): void
  home: { el: HTMLElement; dropTyped(): void }
  showName(name: string): void
  /** Says what angles are in where the user is now; nothing, where they follow the switch. */
  showAngles(own?: OwnAngles): void
  /** While something covers the screen, an app that appears takes no focus. */
  isCovered(): boolean
}

/**
 * The apps on the screen. Each is loaded and mounted when it is first opened and stays, hidden, for the life of the
 * page; one whose loading failed is tried again at its next opening.
 */
export function createAppHost({ registry, context, insert, home, isCovered, ...parts }: AppHostParts) {
  const { store } = context
  const places = new Map<string, HTMLElement>()
  const modules = new Map<string, AppModule>()
  /** In which record somebody is writing while news of another window wait for him to finish. */
  const begun = new Map<string, object | undefined>()
  let current: string | null = null

  const pages = new Pages<MountedApp>({
    build: mount,
    wait: (id) => places.get(id)!.append(loadingNote()),
    fail(id, error) {
      console.error(`[shell] no se pudo abrir "${id}":`, error)
      places.get(id)!.replaceChildren(failureNote(registry.get(id)!, error))
    },
    show(app) {
      tellAngles()
      call(app, 'onShow')
      if (!isCovered()) focusMathField(app.el)
    },
    hide: (app) => call(app, 'onHide'),
  })
  pages.see(true)
  const stepsBack = createStepsBack({ context, pages, current: () => current, whenThere })

  async function mount(id: string): Promise<MountedApp> {
    const { name, load } = registry.get(id)!
    const el = h('section.app-host', { dataset: { app: id }, 'aria-label': name.es })
    places.get(id)?.remove()
    places.set(id, el)
    insert(el)
    // Waiting for a module that is there already would leave the screen empty for a moment.
    const app = await (modules.get(id) ?? load().then((module) => module.default))
    modules.set(id, app)
    el.replaceChildren()
    const mounted = store.reading(id, () => app.mount(el, context))
    // Before it takes what other apps have sent, which may replace what is there.
    stepsBack.adopt(id)
    const handle = (await mounted) || undefined
    return {
      el,
      handle,
      writing: handle?.writing ?? createWriting(el),
      destroy() {
        handle?.unmount?.()
        el.remove()
      },
    }
  }

  /** Opens an app as it was left, or at the tab with this label. */
  function openApp(id: string, tab?: string): void {
    showApp(id)
    // Keys that are pressed while it loads are meant for that tab.
    if (tab && current === id) whenThere((place) => tabNamed(tab, place)?.click())
  }

  function whenThere(act: (place: HTMLElement) => void) {
    const run = () => act(places.get(current!)!)
    if (!deferToTab(run)) run()
  }

  /** Puts something off until the open app and its open tab have loaded; false when they have already. */
  function deferToTab(act: () => void): boolean {
    const waitForTab = () => Boolean(open()?.handle?.defer?.(act))
    return pages.defer(() => waitForTab() || act()) || waitForTab()
  }

  function showApp(id: string) {
    const plugin = registry.get(id)
    if (!plugin || id === current) return
    const name = plugin.name.es
    const reason = registry.blockReason(id)
    if (reason) return context.toast(translate('shell.blocked', { name, reason }), 'error')

    leaveCurrent()
    home.dropTyped()
    hideElement(home.el)
    current = id
    showPlace(name)
    updateSettings({ lastApp: id })
    const place = places.get(id)
    if (place) place.hidden = false
    pages.select(id)
    whenThere((place) => goOnWriting(id, place))
  }

  function showHome(): void {
    leaveCurrent()
    current = null
    home.el.hidden = false
    showPlace(translate('shell.home'))
    updateSettings({ lastApp: null })
  }

  function leaveCurrent() {
    if (!current) return
    const place = places.get(current)!
    // What was being written there counts as written: what comes from another app meanwhile is another step.
    if (place.contains(document.activeElement)) (document.activeElement as HTMLElement).blur()
    stepsBack.settle()
    hideElement(place)
    pages.close()
  }

  function showPlace(name: string) {
    parts.showName(name)
    tellAngles()
  }

  function tellAngles() {
    const open = places.get(current ?? '')
    const pane = open?.querySelector<HTMLElement>('[role="tabpanel"][data-tab]:not([hidden])')
    parts.showAngles(ownAnglesIn(registry.get(current ?? '')?.angles, pane?.dataset.tab))
  }
  context.bus.on('app:tab', tellAngles)
  context.bus.on('app:angles', ({ unit }) => parts.showAngles({ ...UNIT_ASKED_HERE, unit }))

  /**
   * Another window has changed the app's record. If the open app has to be mounted anew, it waits for its user to turn to it,
   * and to finish what he is writing or choosing there. False as long as it waits.
   */
  function takeOver(id: string, isBack: boolean): boolean {
    const isOpen = id === current
    const handle = pages.get(id)?.handle
    if (pages.isComing(id) || (isOpen && handle?.isWriting?.())) return false
    if (handle?.takeOver) {
      store.takeOver(id)
      store.reading(id, () => handle.takeOver!())
      stepsBack.forget(id)
      stepsBack.adopt(id)
      return true
    }
    if (isOpen && isUnfinished()) begun.set(id, stepsBack.present(id))
    else if (!handle?.isBusy?.() && (!isOpen || isBack)) return renew(id, isOpen)
    return false
  }

  function renew(id: string, isOpen: boolean): boolean {
    const goBack = isOpen && placeIn(places.get(id)!)
    stepsBack.forget(id)
    pages.discard(id)
    store.takeOver(id, begun.get(id))
    begun.delete(id)
    if (goBack) {
      pages.select(id)
      // What he has just asked for would be gone, and so would the answer that he has come back to.
      whenThere(() => open()?.handle?.answerAgain?.())
      whenThere(goBack)
    }
    return true
  }

  function isUnfinished(): boolean {
    const app = open()
    if (!app) return false
    const choices = [...app.el.querySelectorAll('[role="menu"], [role="dialog"]')]
    return (
      isBeingWritten(app.el) ||
      Boolean(app.handle?.isWriting?.()) ||
      choices.some((el) => el.checkVisibility())
    )
  }

  const open = () => (current ? pages.get(current) : undefined)
  return {
    openApp,
    showHome,
    takeOver,
    isUnfinished,
    settle: stepsBack.settle,
    travel: stepsBack.travel,
    /** The id of the open app; null at home. */
    current: () => current,
    handle: () => open()?.handle,
    writing: () => open()?.writing,
    /** Puts a key off until the open app has loaded, and has the answer that the key is about; false when it may act now. */
    defer(key: KeyEvent, act: () => void): boolean {
      const id = current
      const actHere = () => id === current && act()
      return pages.defer(act) || Boolean(open()?.handle?.awaitAnswer?.(key, actHere))
    },
    deferToTab,
    /** Lets the open app measure its room again, once the change has reached the page. */
    remeasure() {
      requestAnimationFrame(() => call(open(), 'onShow'))
    },
  }
}

/** An app that stumbles over its own showing or hiding must not take the others with it. */
function call(app: MountedApp | undefined, hook: 'onShow' | 'onHide') {
  try {
    app?.handle?.[hook]?.()
  } catch (error) {
    console.error(`[shell] ${hook} de "${app?.el.dataset.app}" falló:`, error)
  }
}

const tabNamed = (name: string, root: ParentNode) =>
  [...root.querySelectorAll<HTMLElement>('[role="tab"]')].find(({ textContent }) => textContent === name)

export type AppHost = ReturnType<typeof createAppHost>

/** A field that was hidden just as it asked for the focus believes that it has it, and would not ask again. */
function focusMathField(root: ParentNode) {
  const field = root.querySelector<MathField>('math-field:not([role="tabpanel"][hidden] *)')
  if (field?.hasFocus()) field.shadowRoot?.querySelector<HTMLElement>('[part="keyboard-sink"]')?.focus()
  else field?.focus()
}

const loadingNote = () => h('p.app-note', { role: 'status' }, h('span.busy', {}, translate('shell.loading')))

function failureNote({ id, name: { es: name } }: AppPlugin, error: unknown) {
  const isDownload = isFailedDownload(error)
  const text = isDownload
    ? translate('shell.downloadError', { name })
    : translate('shell.openError', { name, error: messageOf(error) })
  const attributes = { type: 'button', onclick: () => reloadInApp(id) }
  const button = isDownload && h('button.btn.primary', attributes, translate('shell.reload'))
  return h('.app-note', { role: 'alert' }, h('p', {}, text), button)
}
