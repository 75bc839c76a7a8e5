import { Workbox } from 'workbox-window'

/** Must be the name that the service worker's rule for these files uses. */
const PYTHON_CACHE = 'tavelo-python'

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
  worker.addEventListener('waiting', () =>
    onUpdate(async () => {
      isAsked = true
      if ((await serviceWorker.getRegistration())?.waiting) worker.messageSkipWaiting()
      else location.reload()
    }),
  )
  await worker.register()
  await serviceWorker.ready
  if (!(await keepPython())) return
  await worker.controlling
  onReady()
}

/** Stores the files of the embedded Python that are missing, and drops older ones; true when some were missing. */
async function keepPython(): Promise<boolean> {
  const base = new URL('./python/', location.href)
  const manifest: { files: Record<string, { name: string }> } = await (
    await fetch(new URL('manifest.json', base))
  ).json()
  const wanted = new Set(Object.values(manifest.files).map(({ name }) => new URL(name, base).href))
  const cache = await caches.open(PYTHON_CACHE)
  const kept = new Set((await cache.keys()).map((request) => request.url))
  const missing = [...wanted].filter((address) => !kept.has(address))
  for (const address of missing) await cache.add(address)
  for (const address of kept) if (!wanted.has(address)) await cache.delete(address)
  return missing.length > 0
}
