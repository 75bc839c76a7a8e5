import type { AppContext, AppHandle } from '../apps/contract.ts'
import { placeIn } from '../apps/place.ts'
import type { Pages } from '../pages.ts'
import { isTextField } from '../ui/text-field.ts'
import { isSlider } from '../writing/slider.ts'
import { type Direction, RecordSteps } from './record-steps.ts'
import {
  forgetSent,
  forgetTyping,
  holdTyping,
  isFollower,
  isTravelling,
  openTabOfTyping,
  returnTo,
  rewriteIn,
  travelTyping,
  writtenIn,
} from './typing.ts'

export interface StepsBackParts {
  context: Pick<AppContext, 'store' | 'bus'>
  pages: Pages<{ el: HTMLElement; handle: AppHandle | undefined; destroy(): void }>
  /** The id of the open app; null at home. */
  current(): string | null
  /** Does something in the open app as soon as it and its open tab have loaded. */
  whenThere(act: (place: HTMLElement) => void): void
}

/**
 * Takes back what somebody has done in the open app, step by step, and makes it again. What is still being typed goes first;
 * a step before that is a change of the app's record.
 */
export function createStepsBack({ context: { store, bus }, pages, current, whenThere }: StepsBackParts) {
  const steps = new Map<string, RecordSteps>()
  /** Nobody has done anything since the last step back. */
  let hasSteppedBack = false

  const open = () => pages.get(current() ?? '')

  function recordOf(id: string): object {
    store.gather()
    return store.get(id, {})
  }

  /** Takes an app's record as the app has just read it: that is no step. */
  function adopt(id: string): void {
    if (!steps.has(id)) steps.set(id, new RecordSteps(() => store.rolesOf(id)))
    steps.get(id)!.adopt(recordOf(id))
  }

  /** What the user has changed in the open app until now is a step of its own. Called before each thing that is done there. */
  function settle(): void {
    const app = open()
    if (!app || isTravelling || isAreaUnread()) return
    const [made, record] = [steps.get(current()!)!, recordOf(current()!)]
    if (app.handle?.hasOwnSteps && made.changeTo(record)) forgetSent()
    // After a step back, and where an editor has steps of its own, what has changed is no new one.
    if (app.handle?.hasOwnSteps || hasSteppedBack) made.adopt(record)
    else if (made.note(record, () => writtenIn(app.el))) forgetTyping()
  }
  bus.on('app:found', ({ write }) => {
    settle()
    write(hasSteppedBack)
    steps.get(current()!)?.[hasSteppedBack ? 'adopt' : 'complete'](recordOf(current()!))
  })
  bus.on('app:played', ({ repeat }) => repeat(steps.get(current()!)!.present!))
  function goOn(event: Event) {
    // A click that was a press before is nothing new.
    if (!hasSteppedBack || isTravelling || (event as UIEvent).detail) return
    settle()
    hasSteppedBack = false
  }
  // At the window: the device's own keys go no further. What is dictated or pasted from a menu comes without any of them.
  for (const type of ['pointerdown', 'keydown', 'click', 'input'])
    addEventListener(type, goOn, { capture: true, passive: true })
  for (const type of ['pointerdown', 'click', 'keydown', 'change']) {
    document.addEventListener(
      type,
      (event) => {
        const target = event.target as Element
        if (isFollower || (target !== document.body && !target.closest('.app-host'))) return
        // What is being typed is one step, with what its app makes of it in the end; so is a slider that is moved on.
        const isTyping = isTextField(type === 'pointerdown' ? document.activeElement : target)
        const isMoving = type !== 'pointerdown' && isSlider(target)
        // These put another text, or none, into a line that is sent.
        const isReplaced =
          target.matches('[data-draft]') &&
          /^(?:ArrowUp|ArrowDown|Escape)$/.test((event as KeyboardEvent).key)
        if (isReplaced || (!isTyping && !isMoving)) settle()
        // Whoever turns to another window goes on afterwards.
        if (type === 'change' && !isMoving && document.hasFocus()) setTimeout(settle)
      },
      { capture: true, passive: true },
    )
  }

  /** Takes back the last step in the open app, or makes it again; false when there is none. */
  function travel(direction: Direction): boolean {
    const id = current()!
    const app = open()
    if (!app || app.handle?.isBusy?.()) return false
    settle()
    if (app.handle?.hasOwnSteps) return Boolean(travelTyping(direction))
    hasSteppedBack = true
    if (direction === 'redo' && openTabOfTyping()) {
      whenThere(() => travel(direction))
      return true
    }
    const made = steps.get(id)!
    const typed = travelTyping(direction, made.latest)
    if (typed?.isDone) app.handle?.answerAgain?.()
    if (typed) return true
    const step = made.travel(direction)
    if (!step) return false
    if (direction === 'undo') holdTyping()
    const { record, written } = step
    const goBack = placeIn(app.el)
    // Its field takes that back by itself, unless more has come of it. What a button has computed would stand beside other values.
    const follows = written.control || app.handle?.isLive?.()
    const isWritten = Boolean(follows) && rewriteIn(app.el, written, direction)
    if (written.isRefused && !isWritten) return travel(direction)
    const answer = () => isWritten && open()?.handle?.answerAgain?.()
    answer()
    if (isWritten && !made.changeTo(recordOf(id))) made.adopt(recordOf(id))
    else if (app.handle?.takeOver) {
      store.set(id, record)
      app.handle.takeOver()
    } else {
      pages.discard(id)
      store.set(id, record)
      pages.select(id)
      whenThere(answer)
    }
    whenThere((place) => goBack(place, () => returnTo(place, written.control)))
    return true
  }

  return {
    adopt,
    /** Another window has changed the app's record: what was done before cannot be taken back in it. */
    forget: (id: string) => void steps.delete(id),
    /** The app's record as it was when what is being done there now began. */
    present: (id: string) => steps.get(id)?.present,
    settle,
    travel,
  }
}

/** Lines that are saved as they are typed, and are one step once they are computed with. */
const isAreaUnread = () => Boolean(document.activeElement?.matches('textarea[data-edited]'))
