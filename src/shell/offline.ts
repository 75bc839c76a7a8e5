import { engineManager } from './apps/engines.ts'
import { renewPage } from './records/saving.ts'
import { translate } from './texts.ts'
import { ElementBuilder as h } from './ui/dom.ts'
import { toast } from './ui/toast.ts'

/** Shows in the status bar that there is no connection, and keeps the program ready for that. */
export function setUpOffline(slot: HTMLElement): void {
  const hint = translate('shell.offline')
  const badge = h('span.sb-offline', { role: 'status', title: hint }, translate('shell.offlineShort'))
  slot.append(badge)
  const refresh = async () => {
    badge.hidden = navigator.onLine
    badge.hidden = await isOnline()
  }
  refresh()
  addEventListener('online', refresh)
  addEventListener('focus', refresh)
  addEventListener('offline', () => {
    refresh()
    toast(hint)
  })
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  addEventListener('load', keepCopy)
  addEventListener('online', keepCopy)
}

/** Some browsers take a page that was loaded from its copy for one with a connection: then the site is asked. */
async function isOnline(): Promise<boolean> {
  if (!navigator.onLine || !navigator.serviceWorker?.controller) return navigator.onLine
  return fetch('./', { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  )
}

/** A browser ends each download of a copy after some minutes. */
let pauseMs = 60_000

/** Without a copy for later, the program works as long as there is a connection. */
async function keepCopy() {
  try {
    // On the first visit somebody may be waiting for the algebra engine, which is half of everything: that comes first.
    if (!navigator.serviceWorker.controller) {
      await new Promise((resolve) => (window.requestIdleCallback ?? setTimeout)(resolve))
      await engineManager.preload('cas')
    }
    const { keepOffline } = await import('./service-worker.ts')
    await keepOffline({
      onReady: () => toast(translate('pwa.offlineReady'), 'ok'),
      onBroken() {
        setTimeout(keepCopy, pauseMs)
        pauseMs *= 2
      },
      onUpdate: showUpdateNotice,
      onReplaced: renewPage,
    })
  } catch (error) {
    console.warn('[shell] sin copia para usar sin conexión:', error)
  }
}

let notice: HTMLElement | undefined

/** Offers a new version, once; the user decides when the page starts again. Covers the device's tools, not its keys. */
function showUpdateNotice(reload: () => void) {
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
    h('span', {}, `${translate('pwa.update')} —`),
    accept,
    h('button.btn.icon.ghost', dismiss, '×'),
  )
  document.querySelector('.dev-brand')?.append(notice)
}
