import { messageOf } from '../../engines/text/wording.ts'
import type { MathField } from '../formula/caret.ts'
import { reloadInApp } from '../reloading.ts'
import { updateSettings } from '../settings.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h, hideElement } from '../ui/dom.ts'
import { createWriting, type Writing } from '../writing/writing.ts'
import type { AppContext, AppHandle } from './contract.ts'
import { isFailedDownload } from './downloads.ts'
import { type OwnAngles, ownAnglesIn, UNIT_ASKED_HERE } from './own-angles.ts'
import type { AppRegistry } from './registry.ts'

interface Host {
  el: HTMLElement
  handle?: AppHandle | undefined
  writing?: Writing
  failed?: true
  /** While the app loads: what is to be done when it is there. */
  waiting?: (() => void)[] | undefined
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
  const hosts = new Map<string, Host>()
  let current: string | null = null

  /** Opens an app as it was left, or at the tab with this label. */
  async function openApp(id: string, tab?: string): Promise<void> {
    const shown = showApp(id)
    const chooseTab = () => {
      const tabs = hosts.get(id)!.el.querySelectorAll<HTMLElement>('[role="tab"]')
      ;[...tabs].find(({ textContent }) => textContent === tab)?.click()
    }
    // Keys that are pressed meanwhile are meant for that tab.
    if (tab && current === id && !defer(chooseTab)) chooseTab()
    await shown
  }

  const defer = (act: () => void) => Boolean(current && hosts.get(current)?.waiting?.push(act))

  async function showApp(id: string): Promise<void> {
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

    if (hosts.get(id)?.failed) discard(id)
    let host = hosts.get(id)
    let early: (() => void)[] = []
    if (!host) {
      const el = h('section.app-host', { dataset: { app: id }, 'aria-label': name }, loadingNote())
      host = { el, waiting: [] }
      hosts.set(id, host)
      insert(el)
      try {
        const { default: app } = await plugin.load()
        el.replaceChildren()
        const handle = await app.mount(el, context)
        host.handle = handle && typeof handle === 'object' ? handle : undefined
        host.writing = host.handle?.writing ?? createWriting(el)
      } catch (error) {
        console.error(`[shell] no se pudo abrir "${id}":`, error)
        host.failed = true
        el.replaceChildren(failureNote(id, name, error))
      }
      early = host.waiting ?? []
      host.waiting = undefined
    }
    if (current !== id) return
    host.el.hidden = false
    tellAngles()
    call(id, 'onShow')
    if (!isCovered()) focusMathField(host.el)
    for (const act of early) act()
  }

  function showHome(): void {
    leaveCurrent()
    current = null
    home.el.hidden = false
    showPlace(translate('shell.home'))
    updateSettings({ lastApp: null })
  }

  function showPlace(name: string) {
    parts.showName(name)
    tellAngles()
  }

  function tellAngles() {
    const open = hosts.get(current ?? '')?.el
    const pane = open?.querySelector<HTMLElement>('[role="tabpanel"][data-tab]:not([hidden])')
    parts.showAngles(ownAnglesIn(registry.get(current ?? '')?.angles, pane?.dataset.tab))
  }
  context.bus.on('app:tab', tellAngles)
  context.bus.on('app:angles', ({ unit }) => parts.showAngles({ ...UNIT_ASKED_HERE, unit }))

  function leaveCurrent() {
    if (!current) return
    const host = hosts.get(current)
    if (host) hideElement(host.el)
    call(current, 'onHide')
  }

  /** An app that stumbles over its own showing or hiding must not take the others with it. */
  function call(id: string, hook: 'onShow' | 'onHide') {
    try {
      hosts.get(id)?.handle?.[hook]?.()
    } catch (error) {
      console.error(`[shell] ${hook} de "${id}" falló:`, error)
    }
  }

  function discard(id: string) {
    hosts.get(id)!.handle?.unmount?.()
    hosts.get(id)!.el.remove()
    hosts.delete(id)
  }

  /** Another window has changed the app's record: the open app waits for its user, if it has to be mounted anew. */
  function takeOver(id: string, isBack: boolean): void {
    const host = hosts.get(id)
    if (host?.waiting || host?.handle?.isBusy?.() || (id === current && !isBack && !host?.handle?.takeOver))
      return
    if (host?.handle?.takeOver) {
      store.takeOver(id)
      host.handle.takeOver()
      return
    }
    const restoreLine = host && id === current ? unfinishedLine(host.el) : undefined
    if (host) discard(id)
    store.takeOver(id)
    if (!restoreLine) return
    current = null
    showApp(id).then(() => restoreLine(hosts.get(id)!.el))
  }

  return {
    openApp,
    showHome,
    takeOver,
    /** The id of the open app; null at home. */
    current: () => current,
    handle: () => (current ? hosts.get(current)?.handle : undefined),
    /** Puts something off until the open app has loaded; false when it has already. */
    defer,
    writing: () => (current ? hosts.get(current)?.writing : undefined),
    /** Lets the open app measure its room again, once the change has reached the page. */
    remeasure() {
      requestAnimationFrame(() => current && call(current, 'onShow'))
    },
  }
}

export type AppHost = ReturnType<typeof createAppHost>

function findMathField(root: ParentNode): MathField | null {
  return root.querySelector<MathField>('math-field:not([role="tabpanel"][hidden] *)')
}

const LINES = 'math-field, input[type="text"], textarea'

/** What has been typed in the field in use and is part of no record yet: a function that writes it there again. */
function unfinishedLine(root: ParentNode): (root: ParentNode) => void {
  const linesOf = (root: ParentNode) => [...root.querySelectorAll<HTMLInputElement>(LINES)]
  const at = linesOf(root).indexOf(document.activeElement as HTMLInputElement)
  const text = linesOf(root)[at]?.value
  return (root) => {
    const line = linesOf(root)[at]
    if (!line || !text) return
    line.focus()
    if (line.value) return
    line.value = text
    line.dispatchEvent(new Event('input', { bubbles: true }))
  }
}

/** A field that was hidden just as it asked for the focus believes that it has it, and would not ask again. */
function focusMathField(root: ParentNode) {
  const field = findMathField(root)
  if (field?.hasFocus()) field.shadowRoot?.querySelector<HTMLElement>('[part="keyboard-sink"]')?.focus()
  else field?.focus()
}

const loadingNote = () => h('p.app-note', { role: 'status' }, h('span.busy', {}, translate('shell.loading')))

function failureNote(id: string, name: string, error: unknown) {
  const message = messageOf(error)
  if (!isFailedDownload(error)) {
    return h(
      '.app-note',
      { role: 'alert' },
      h('p', {}, translate('shell.openError', { name, error: message })),
    )
  }
  return h(
    '.app-note',
    { role: 'alert' },
    h('p', {}, translate('shell.downloadError', { name })),
    h('button.btn.primary', { type: 'button', onclick: () => reloadInApp(id) }, translate('shell.reload')),
  )
}
