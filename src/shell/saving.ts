import type { AppHost } from './apps/host.ts'
import { type StoreTrouble, store } from './store.ts'
import { toast } from './ui/toast.ts'

const TROUBLES = {
  unsaved:
    'No se pudo guardar: el almacenamiento está lleno o bloqueado. Exporta lo que quieras conservar y borra historial o datos que no necesites.',
  unreadable: 'Había datos guardados que están dañados y no se pueden leer: esa parte empieza en blanco.',
}

/** Kept for the tab alone: the app to come back to after `renewPage`. */
const RESUME_KEY = 'tavelo-resume'

/**
 * Saves everything when the user leaves the page, tells what could not be saved or read, and takes over what other
 * tabs have saved before the user goes on here. Call it before anything reads the store.
 */
export function watchSaving(): void {
  store.onTrouble = (trouble: StoreTrouble) => {
    if (trouble === 'outdated') renewPage()
    // The settings are read before there is a screen to show it on.
    else queueMicrotask(() => toast(TROUBLES[trouble], 'error'))
  }
  const leave = () => store.flush()
  const compare = () => store.isOutdated() && renewPage()
  const comeBack = () => (isRenewalDue || store.isOutdated()) && reload()
  addEventListener('pagehide', leave)
  addEventListener('blur', leave)
  addEventListener('storage', compare)
  addEventListener('focus', comeBack)
  // Going to the background is the last moment that phones grant.
  document.addEventListener('visibilitychange', () => (document.hidden ? leave() : comeBack()))
}

let isRenewalDue = false
let openApp: AppHost['current'] = () => null

/** Loads this page anew, in the same app, as soon as the user turns to it: its data or its program are of yesterday. */
export function renewPage(): void {
  if (isRenewalDue) return
  isRenewalDue = true
  const intercept = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    reload()
  }
  for (const type of ['pointerover', 'pointerdown', 'keydown']) addEventListener(type, intercept, true)
}

/** Opens the app that was open when the page was renewed. */
export function resumeApp(apps: AppHost): void {
  openApp = apps.current
  try {
    const id = sessionStorage.getItem(RESUME_KEY)
    sessionStorage.removeItem(RESUME_KEY)
    if (id) apps.openApp(id)
  } catch {
    // Without a storage, the page starts at home.
  }
}

let isReloading = false

function reload() {
  if (isReloading) return
  isReloading = true
  try {
    sessionStorage.setItem(RESUME_KEY, openApp() ?? '')
  } finally {
    location.reload()
  }
}
