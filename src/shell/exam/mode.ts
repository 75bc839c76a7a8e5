import type { EngineManager } from '../apps/engines.ts'
import type { AppRegistry } from '../apps/registry.ts'
import { createStorageAccess } from '../records/storage.ts'
import { store } from '../records/store.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { examController as exam, formatElapsed } from './controller.ts'
import { installNetworkBlock } from './network.ts'
import { EXAM_KEY, readExamState } from './transition.ts'

/** Makes a running exam's locks hold. Call it after the apps are registered and before the shell is built. */
export function applyExamPolicy(registry: AppRegistry, engines: EngineManager): void {
  registry.setPolicy(exam.appBlockReason)
  engines.setBlocked(exam.isEngineBlocked)
  if (!exam.allowsNetwork()) installNetworkBlock()
}

/** Saves what is pending and starts the page again, which is when an exam's data change hands. */
export function restartApp(): void {
  store.isSwapped = () => false
  store.flush()
  store.freeze()
  location.reload()
}

/**
 * Follows an exam that another tab starts or ends: this one stops saving at once, since its data belong to the other
 * side, and starts again when the data have changed hands.
 */
export function followExamOfOtherTabs(): void {
  const storage = createStorageAccess()
  const known = storage.get(EXAM_KEY)
  // A tab that was asleep may want to save before it hears of the exam.
  store.isSwapped = () => storage.get(EXAM_KEY) !== known
  window.addEventListener('storage', ({ key, newValue }) => {
    // Outside an exam, an emptied storage takes nothing from what is open.
    if (key !== EXAM_KEY && !(key === null && exam.isActive())) return
    store.freeze()
    if (!newValue || !readExamState({ get: () => newValue })?.pending) location.reload()
  })
}

/** The line that tells how long the exam has run. */
export function examSince(): string {
  const began = new Date(exam.startedAt() ?? Date.now())
  const time = began.toLocaleTimeString('es', { hour: '2-digit', minute: '2-digit' })
  return translate('exam.since', { time, elapsed: formatElapsed(exam.elapsedMs()) })
}

/** Shows on the device that an exam is running: a light beside the logo and a badge with the time. */
export function createExamIndicator(device: HTMLElement, slot: HTMLElement): void {
  if (!exam.isActive()) return
  device.dataset.exam = 'on'
  const label = translate('exam.led')
  device
    .querySelector('.dev-logo')
    ?.after(h('span.exam-led', { role: 'img', 'aria-label': label, title: label }))
  const elapsed = h('span.mono')
  const badge = h('span.sb-exam', {}, translate('exam.badge'), ' ', elapsed)
  slot.append(badge)
  const refresh = () => {
    elapsed.textContent = formatElapsed(exam.elapsedMs())
    badge.title = examSince()
  }
  refresh()
  setInterval(refresh, 1000)
}
