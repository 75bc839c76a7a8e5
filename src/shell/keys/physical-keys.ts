import type { AppHost } from '../apps/host.ts'
import type { OverlayStack } from '../overlays.ts'
import type { Panels } from '../panels/openers.ts'
import { moveCaret } from '../ui/text-field.ts'
import { isJustTapped } from '../writing/entering.ts'
import { isMathField } from '../writing/field.ts'
import { moveInFraction } from '../writing/fraction.ts'
import type { KeyAction, KeyEvent } from './model.ts'

export interface PhysicalKeyParts {
  apps: AppHost
  home: { onKey(key: KeyEvent): boolean }
  overlays: OverlayStack
  panels: Panels
  routeKey(key: KeyEvent): boolean
}

const ACTIONS: Partial<Record<string, KeyAction>> = {
  Enter: 'enter',
  Escape: 'esc',
  ArrowUp: 'up',
  ArrowDown: 'down',
  Tab: 'tab',
}
/** A formula field moves its own caret and deletes by itself. */
const ACTIONS_OUTSIDE_FORMULAS: typeof ACTIONS = { ArrowLeft: 'left', ArrowRight: 'right', Backspace: 'del' }

/** Parts of the page with a keyboard behaviour of their own. */
const OWN_KEYS = '.superkb, .dev-tools, .vt-raiz'
const OWN_UNDO = `${OWN_KEYS}, .cm-editor`
/** Rows of buttons that the arrows, Enter and Space work on once one of them has the focus. */
const OWN_MOVES = '.keypad, .kp-strip, .statusbar'
const MOVES = new Set(['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Enter', ' ', 'Home', 'End'])

function travelOf({ key, shiftKey }: KeyboardEvent): 'undo' | 'redo' | undefined {
  if (/^y$/i.test(key)) return 'redo'
  return /^z$/i.test(key) ? (shiftKey ? 'redo' : 'undo') : undefined
}

const TEXT_INPUT =
  'input:not([type="checkbox"], [type="radio"]), textarea, [contenteditable]:not([contenteditable="false"])'
const EDITABLE = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])'
const PRESSABLE = 'button, input[type="checkbox"], select, summary, a[href]'
/** What a list in an overlay leaves to the overlay, so that the keyboard and the keypad do the same. */
const TAKEN_FROM_SELECT = ['ArrowUp', 'ArrowDown', 'Escape', 'Tab']

/**
 * Turns the keys of a real keyboard into those of the device. It listens before anybody else, so it has to leave alone
 * whatever edits text or handles keys by itself.
 */
export function createPhysicalKeyHandler({ apps, home, overlays, panels, routeKey }: PhysicalKeyParts) {
  const isLeaving = watchLeaving()

  function moveToEdge(key: string) {
    const field = apps.writing()?.target()
    if (isMathField(field))
      field.executeCommand(key === 'Home' ? 'moveToMathfieldStart' : 'moveToMathfieldEnd')
    else if (field) moveCaret(field, key === 'Home' ? 0 : field.value.length)
  }

  return function handlePhysicalKey(event: KeyboardEvent): void {
    if (isLeaving(event) || event.defaultPrevented || event.isComposing) return
    // While the tutorial fills the page, its player has the keyboard.
    if (panels.isVideoBig()) return
    const take = () => {
      event.preventDefault()
      event.stopPropagation()
    }
    const { key } = event
    if (event.ctrlKey || event.metaKey) {
      const action = !event.altKey && travelOf(event)
      if (!action || (event.composedPath()[0] as Element).closest?.(OWN_UNDO)) return
      routeKey({ id: action, action, shift: false, alpha: false })
      take()
      return
    }
    if (key === 'F1') {
      event.preventDefault()
      routeKey({ id: 'help', action: 'help', shift: false, alpha: false })
      return
    }

    const target = event.target instanceof Element ? event.target : document.body
    const edited = ACTIONS[key] ?? ACTIONS_OUTSIDE_FORMULAS[key]
    if (!event.shiftKey && !event.altKey && moveInFraction(target, edited)) {
      take()
      return
    }
    if (target.closest(OWN_KEYS) || (target.closest(OWN_MOVES) && MOVES.has(key))) return

    const isCharacter = key.length === 1 && !event.altKey
    const typed: KeyEvent = { id: key, ascii: key, shift: false, alpha: false }
    const type = () => routeKey(typed)
    const edit = ACTIONS[key] ?? ACTIONS_OUTSIDE_FORMULAS[key]
    const act = (action?: KeyAction) =>
      Boolean(action && routeKey({ id: action, action, shift: event.shiftKey, alpha: false }))
    // Meant for the panel that is still opening, not for the line behind it.
    if ((isCharacter || edit) && panels.defer(() => (isCharacter ? type() : act(edit)))) {
      take()
      return
    }

    const goHome = event.altKey && key.toLowerCase() === 'h'
    const inOverlay = target.closest('.overlay')
    // The caret that these move is not there yet.
    if (/^(?:Home|End)$/.test(key) && !overlays.isOpen()) {
      const move = () => apps.defer(typed, move) || moveToEdge(key)
      if ((!target.matches(EDITABLE) && apps.deferToTab(move)) || apps.defer(typed, move)) {
        take()
        return
      }
    }
    if (!inOverlay && !overlays.isOpen() && apps.handle()?.handlesPhysicalKeys) {
      if (!goHome) return
      event.preventDefault()
      apps.showHome()
      return
    }

    const inFormula = target.closest('math-field')
    if (!inFormula && key !== 'Escape' && target.matches(inOverlay ? TEXT_INPUT : EDITABLE)) return
    if (inOverlay && target.matches('select') && !TAKEN_FROM_SELECT.includes(key)) return
    if (key === 'Enter' || key === ' ') {
      const pressed = target.closest(PRESSABLE)
      if (pressed && (inOverlay || !isJustTapped(pressed))) return
    }

    if (!apps.current() && !overlays.isOpen() && /^\d$/.test(key)) {
      if (home.onKey({ id: key, shift: false, alpha: false })) take()
      return
    }
    // An app that is still loading hears no keyboard yet: its first characters wait for it with the other keys. Later they
    // go where the keypad's do while no field has the focus, as in the moment before the first one gets it.
    if (isCharacter) {
      const isForApp = target === document.body && apps.current() && !overlays.isOpen()
      if (apps.defer(typed, type) || (isForApp && type())) {
        take()
        return
      }
    }
    // A formula hears these by itself, unless keys before them still wait.
    if (inFormula && ACTIONS_OUTSIDE_FORMULAS[key] && apps.defer(typed, () => act(edit))) {
      take()
      return
    }
    if (key === 'Tab' && event.shiftKey) return
    if (act(goHome ? 'home' : inFormula ? ACTIONS[key] : edit)) take()
  }
}

/**
 * Many tables and pictures have a use of their own for the tab key. After Esc it leads out of any of them, as it does out of
 * an editor of code: then nobody but the browser gets it.
 */
function watchLeaving(): (event: KeyboardEvent) => boolean {
  let hasEscaped = false
  return (event) => {
    const target = event.target as Element
    const isLeaving = hasEscaped && event.key === 'Tab' && !target.closest('.overlay, [role=dialog]')
    // Esc in a field takes back what was typed there.
    if (event.key !== 'Shift') hasEscaped = event.key === 'Escape' && !target.matches(EDITABLE)
    // Fields are told of it at the document, so that they know how they are entered.
    const stop = (event: Event) => event.stopPropagation()
    if (isLeaving) document.addEventListener('keydown', stop, { capture: true, once: true })
    return isLeaving
  }
}
