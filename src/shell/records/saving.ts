import type { AppHost } from '../apps/host.ts'
import { appToResume, reloadInApp } from '../reloading.ts'
import { takeOverSettings } from '../settings.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { fire, isTextField } from '../ui/text-field.ts'
import { toast } from '../ui/toast.ts'
import { isMathField } from '../writing/field.ts'
import { dropDrafts } from './drafts.ts'
import { dropHalfWritten, keepHalfWritten } from './half-written.ts'
import { createStorageAccess, removePrefixedKeys } from './storage.ts'
import { STORAGE_PREFIX, type StoreNews, store } from './store.ts'

const TROUBLES = {
  unsaved:
    'No se pudo guardar: el almacenamiento está lleno o bloqueado. Exporta lo que quieras conservar y borra historial o datos que no necesites.',
  unreadable: 'Había datos guardados que están dañados y no se pueden leer: esa parte empieza en blanco.',
}

/** Tells other windows that everything is erased by the user's will, and not to be saved again. */
const ERASED_KEY = 'tavelo-erased'

const unsavedBadge = h(
  'button.sb-unsaved',
  { type: 'button', title: TROUBLES.unsaved, hidden: true, onclick: () => toast(TROUBLES.unsaved, 'error') },
  'SIN GUARDAR',
)

/** Saves everything when the user leaves the page, and tells what could not be saved or read. Call it before anything reads the store. */
export function watchSaving(): void {
  store.onNews = (news: StoreNews) => {
    if (news !== 'unreadable') unsavedBadge.hidden = news === 'saved'
    // The settings are read before there is a screen to show it on.
    if (news !== 'saved') queueMicrotask(() => toast(TROUBLES[news], 'error'))
  }
  const leave = () => store.flush()
  addEventListener('pagehide', () => {
    if (store.frozen) {
      dropDrafts()
      return dropHalfWritten()
    }
    // Whoever loads the page anew has left the field that he was writing in, too.
    const field = document.activeElement
    if (isTextField(field) && field.dataset.draft !== 'kept') {
      field.blur()
      // Some mark what they refuse only when all have heard of it.
      queueMicrotask(() => keepHalfWritten(field))
    }
    // A formula field tells of the last key a moment after it.
    if (isMathField(field)) fire(field, 'input')
    leave()
  })
  addEventListener('blur', leave)
  // Going to the background is the last moment that phones grant.
  // The apps hear of it first, and take what is being written.
  addEventListener('visibilitychange', () => document.hidden && leave())
}

/**
 * Shows what other windows save: at once where that disturbs nobody, and in the open app when its user turns to it.
 * Opens the app that was open when the page was loaded anew. `slot` is where the status bar says that work is unsaved.
 */
export function followOtherWindows(apps: AppHost, slot: HTMLElement): void {
  openApps = apps
  slot.append(unsavedBadge)
  let isWaiting = false
  function follow(isBack: boolean) {
    isWaiting = false
    for (const key of store.changedElsewhere()) {
      if (key === 'settings') takeOverSettings()
      else if (!apps.takeOver(key, isBack)) isWaiting = true
    }
  }
  // After the app has made of it what it does. What plays would stop: it goes on until its user comes back another time.
  const isAtWork = () => apps.isUnfinished() || apps.handle()?.isLive?.()
  const goOn = () => setTimeout(() => isWaiting && !isAtWork() && follow(true))
  const comeBack = () => isRenewalDue || follow(true)
  window.addEventListener('storage', (event) => {
    if (event.key === ERASED_KEY) {
      store.freeze()
      return location.reload()
    }
    store.hear(event)
    follow(false)
  })
  addEventListener('focus', comeBack)
  for (const type of ['keyup', 'click']) document.addEventListener(type, goOn)
  document.addEventListener('visibilitychange', () => document.hidden || comeBack())
  // Of two windows side by side, one is looked at before it has the focus.
  document.documentElement.addEventListener('pointerenter', comeBack)
  const id = appToResume()
  if (id) apps.openApp(id)
}

/** Erases all that is saved, and what other windows hold of it. The page has to be loaded anew after it. */
export function eraseEverywhere(): void {
  store.freeze()
  const storage = createStorageAccess()
  // First, or they would take the empty storage for an accident.
  try {
    storage.set(ERASED_KEY, Date.now())
  } catch {
    // A storage without room for this is to be emptied all the more.
  }
  removePrefixedKeys(storage, STORAGE_PREFIX)
}

let isRenewalDue = false
let openApps: AppHost | undefined

/** Loads this page anew, in the same app, as soon as the user turns to it and nothing runs or is unsaved: its program is of yesterday. */
export function renewPage(): void {
  if (isRenewalDue) return
  isRenewalDue = true
  const intercept = (event: Event) => {
    if (openApps?.handle()?.isBusy?.() || store.isUnsaved()) return
    event.preventDefault()
    event.stopImmediatePropagation()
    reloadInApp(openApps?.current())
  }
  for (const type of ['pointerover', 'pointerdown', 'keydown']) addEventListener(type, intercept, true)
}
