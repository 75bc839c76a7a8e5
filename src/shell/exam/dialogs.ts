/*
 * Builds the two exam dialogs: one gathers locks, hidden apps and an optional PIN and starts the
 * exam, the other ends it and shows the latest log entries. Both read their fields when the button
 * is used, hand the values to the exam controller and restart the app once it has agreed. Refusals
 * and errors stay in the open dialog as an alert. The helpers at the end build the rows and fields
 * that they share.
 */
import '../../styles/panels.css'
import { messageOf } from '../../engines/text/wording.ts'
import { appRegistry } from '../apps/registry.ts'
import type { OverlayHandle, OverlayStack } from '../overlays.ts'
import { translate } from '../texts.ts'
import { focusWithRing, ElementBuilder as h } from '../ui/dom.ts'
import { EXAM_LOCKS, examBlockReason, normalizeExamConfig } from './config.ts'
import { type ExamLogEntry, examController as exam, formatElapsed } from './controller.ts'
import { examSince, restartApp } from './mode.ts'

/**
 * The dialog shows fewer entries than the controller keeps, which is up to 100.
 */
const SHOWN_LOG_ENTRIES = 8

/** The dialog in which a teacher chooses what to lock, sets a PIN if wanted, and starts the exam. */
export function openExamSetup(overlays: OverlayStack): OverlayHandle {
  const overlay = overlays.open({ title: translate('exam.title'), className: 'ov-exam' })
  // Normalizing an empty object yields the default locks: everything on except `units`.
  const defaults = normalizeExamConfig({})
  // Each lock carries its own checkbox, so that the rows and the config are made from the same
  // list and can't drift apart.
  const locks = EXAM_LOCKS.map((lock) => ({ ...lock, box: checkbox(defaults[lock.id]) }))
  const apps = appRegistry.list().map((plugin) => ({ plugin, box: checkbox(false) }))
  const preview = h('p.note', { role: 'status' })
  const pin = pinField(8, translate('exam.pinPh'))
  const repeat = pinField(8)
  const alert = h('p.error', { role: 'alert', hidden: true })

  // Reads the boxes anew at each call, so the preview and the start see what is ticked at that
  // moment.
  const config = () =>
    normalizeExamConfig({
      ...Object.fromEntries(locks.map(({ id, box }) => [id, box.checked])),
      apps: apps.filter(({ box }) => box.checked).map(({ plugin }) => plugin.id),
    })

  // Lists what the whole choice hides, not just the apps ticked by name: with the `cas` lock on,
  // an app that requires `cas` appears here although its own box is empty.
  function refreshPreview() {
    const hidden = apps.filter(({ plugin }) => examBlockReason(config(), plugin))
    const list = hidden.map(({ plugin }) => plugin.name.es).join(', ')
    preview.textContent = list ? translate('exam.hidden', { list }) : translate('exam.hiddenNone')
  }

  function refuse(text: string, field: HTMLElement) {
    showAlert(alert, text)
    field.focus()
  }

  async function start() {
    const typed = pin.value.trim()
    // A blank PIN passes and starts an exam without one. Otherwise it takes four to eight digits:
    // 1234 passes, 123 and 12a4 are refused.
    if (typed && !/^\d{4,8}$/.test(typed)) return refuse(translate('exam.pinShort'), pin)
    // Compared even when the first field is blank, so a PIN typed only into the second is refused
    // instead of being dropped.
    if (typed !== repeat.value.trim()) return refuse(translate('exam.pinMismatch'), repeat)
    try {
      // The restart waits until the exam has been stored, because the controller leaves a pending
      // step for the next page start. If storing or hashing throws, the page stays and the reason
      // is shown.
      if (await exam.start(config(), typed)) restartApp()
    } catch (error) {
      showAlert(alert, storageProblem(error))
    }
  }

  // `change` bubbles, so one listener on the body serves the boxes of both lists.
  overlay.body.addEventListener('change', refreshPreview)
  onEnter(repeat, start)
  overlay.body.append(
    h('p', {}, translate('exam.intro')),
    section(
      translate('exam.locks'),
      locks.map(({ box, label, detail }) =>
        h('label.set-row', {}, box, h('span', {}, label, h('small.note', {}, detail))),
      ),
    ),
    h(
      'details.fold.exam-apps',
      {},
      h('summary', {}, translate('exam.apps')),
      apps.map(({ box, plugin }) => h('label.set-row', {}, box, plugin.name.es)),
    ),
    preview,
    h(
      'section.set-section',
      {},
      h('label.set-row', {}, translate('exam.pin'), pin),
      h('label.set-row', {}, translate('exam.pinRepeat'), repeat),
    ),
  )
  // Outside of what scrolls: the button is always in reach, and so is the reason why it refuses.
  overlay.el.append(
    h(
      'footer.ov-foot',
      {},
      alert,
      h('button.btn.primary', { type: 'button', onclick: start }, translate('exam.start')),
    ),
  )
  // No `change` has happened yet; without this call the preview would be empty although the
  // default locks already hide apps.
  refreshPreview()
  focusWithRing(locks[0]!.box, { preventScroll: true })
  return overlay
}

/** The dialog that ends a running exam and shows what has been noted of it. */
export function openExamExit(overlays: OverlayStack): OverlayHandle {
  const overlay = overlays.open({ title: translate('exam.exitTitle'), className: 'ov-exam' })
  // Null when the exam was started without a PIN; then no field is shown, and leaving the exam
  // needs just the button.
  const pin = exam.hasPin() ? pinField(12) : null
  const alert = h('p.error', { role: 'alert', hidden: true })
  const log = h('ul.exam-log')

  // Takes the last entries and turns them round, newest first. With 20 in the log, the dialog
  // shows the 20th down to the 13th.
  const refreshLog = () => {
    const latest = exam.log().slice(-SHOWN_LOG_ENTRIES).reverse()
    log.replaceChildren(...(latest.length ? latest.map(logLine) : [h('li', {}, translate('exam.logEmpty'))]))
  }

  async function exit() {
    try {
      const result = await exam.stop(pin?.value)
      if (result.ok) return restartApp()
      showAlert(alert, result.reason)
      // A wrong PIN has just been recorded by `stop`, so the list is drawn again to show it.
      refreshLog()
      if (pin) {
        // Emptied and focused for the next try.
        pin.value = ''
        pin.focus()
      }
    } catch (error) {
      showAlert(alert, storageProblem(error))
    }
  }

  if (pin) onEnter(pin, exit)
  const leave = h('button.btn.danger', { type: 'button', onclick: exit }, translate('exam.exit'))
  refreshLog()
  overlay.body.append(
    h('p.note', {}, examSince()),
    pin
      ? h('label.set-row', {}, translate('exam.exitPin'), pin)
      : h('p.note', {}, translate('exam.exitNoPin')),
    alert,
    leave,
    section(translate('exam.log'), [log]),
  )
  // The focus goes to the PIN if one is needed, otherwise to the button that ends the exam.
  const first = pin ?? leave
  focusWithRing(first)
  return overlay
}

function logLine(entry: ExamLogEntry) {
  // The last branch stands for `pin-incorrecto`, the one type left. A new entry type would land
  // there too, so it needs a branch of its own. A duration of 3,909,000 ms is shown as 1:05:09.
  const what =
    entry.type === 'inicio'
      ? translate('exam.logStart')
      : entry.type === 'fin'
        ? translate('exam.logEnd', { duration: formatElapsed(entry.durationMs) })
        : translate('exam.logBadPin')
  return h('li', {}, h('span.mono', {}, new Date(entry.at).toLocaleString('es')), ' · ', what)
}

function section(title: string, children: HTMLElement[]) {
  return h('section.set-section', {}, h('h3', {}, title), children)
}

function checkbox(checked: boolean) {
  return h('input.switch', { type: 'checkbox', checked })
}

/**
 * `inputmode` merely suggests a number pad and doesn't keep letters out, which is why `start`
 * tests the digits itself.
 */
function pinField(maxlength: number, placeholder?: string) {
  const attributes = { type: 'password', inputmode: 'numeric', autocomplete: 'off', maxlength, placeholder }
  return h('input.field', attributes)
}

/**
 * `act` isn't awaited, so a handler passed here has to deal with its own errors, as `start` and
 * `exit` do.
 */
function onEnter(field: HTMLElement, act: () => void) {
  field.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter') return
    event.preventDefault()
    act()
  })
}

function showAlert(alert: HTMLElement, text: string) {
  // Made visible before the text is set, so that the change happens in an alert that screen
  // readers can already perceive.
  alert.hidden = false
  alert.textContent = text
}

/** The storage's own sentences are Spanish; the browser's errors (a full storage) are not. */
function storageProblem(error: unknown) {
  if (error instanceof DOMException) {
    return 'No hay espacio para guardar el cambio. Borra historial o datos que no necesites y vuelve a intentarlo.'
  }
  return messageOf(error)
}
