/**
 * Has the browser keep the whole program, the embedded Python too, for use without a connection. What has come already is
 * not fetched again when it is called once more. `onReady` is called when the first copy is whole; `onBroken` when the
 * download of one has ended halfway; `onUpdate` when a new version is whole, with the function that changes to it;
 * `onReplaced` when another tab has changed to it, after which this page's own files are gone.
 */
export async function keepOffline({
  onReady,
  onBroken,
  onUpdate,
  onReplaced,
}: {
  onReady: () => void
  onBroken: () => void
  onUpdate: (reload: () => void) => void
  onReplaced: () => void
}): Promise<void> {
  const { serviceWorker } = navigator
  let { controller } = serviceWorker
  let isAsked = false
  serviceWorker.oncontrollerchange = () => {
    if (isAsked) location.reload()
    else if (controller) onReplaced()
    else onReady()
    controller = serviceWorker.controller
  }
  if (controller) await caches.delete('tavelo-python') // a second copy of the embedded Python, which nothing reads
  const registration = await serviceWorker.register('./sw.js')

  function follow() {
    const { installing, waiting, active } = registration
    if (installing)
      installing.onstatechange = () => (installing.state === 'redundant' ? onBroken() : follow())
    if (!waiting || !active) return // the very first one is no update
    onUpdate(() => {
      isAsked = true
      if (registration.waiting) registration.waiting.postMessage({ type: 'SKIP_WAITING' })
      else location.reload()
    })
  }
  registration.onupdatefound = follow
  follow()
  if (navigator.onLine) await registration.update()
}
