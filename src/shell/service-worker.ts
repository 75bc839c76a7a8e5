import { Workbox } from 'workbox-window'
import { keepFiles } from './kept-files.ts'

/**
 * Has the browser keep the whole program, the embedded Python too, for use without a connection.
 * `onReady` is called when the last file has arrived, and not again on later visits; `onUpdate` when a new version
 * waits, with the function that changes to it; `onReplaced` when another tab has changed to it, after which this
 * page's own files are gone.
 */
export async function keepOffline({
  onUpdate,
  onReplaced,
  onReady,
}: {
  onUpdate: (reload: () => void) => void
  onReplaced: () => void
  onReady: () => void
}): Promise<void> {
  const worker = new Workbox('./sw.js')
  const { serviceWorker } = navigator
  let { controller } = serviceWorker
  let isAsked = false
  serviceWorker.addEventListener('controllerchange', () => {
    if (isAsked) location.reload()
    else if (controller) onReplaced()
    controller = serviceWorker.controller
  })
  worker.addEventListener('waiting', async () => {
    // Some browsers take their time to activate the very first one: it waits for nobody, and is no update.
    const registration = await serviceWorker.getRegistration()
    if (!registration?.active || !registration.waiting) return
    onUpdate(async () => {
      isAsked = true
      if ((await serviceWorker.getRegistration())?.waiting) worker.messageSkipWaiting()
      else location.reload()
    })
  })
  await worker.register()
  await serviceWorker.ready
  if (!(await keepPython())) return
  await worker.controlling
  onReady()
}

/** True when some files of the embedded Python were missing. */
async function keepPython(): Promise<boolean> {
  const base = new URL('./python/', location.href)
  const manifest: { files: Record<string, { pieces: string[] }> } = await (
    await fetch(new URL('manifest.json', base))
  ).json()
  const names = Object.values(manifest.files).flatMap(({ pieces }) => pieces)
  return keepFiles(
    'tavelo-python',
    names.map((name) => new URL(name, base).href),
  )
}
