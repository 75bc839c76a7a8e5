import type { KeyAction, KeyEvent } from '../../shell/keys/model.ts'
import { fireChoice, showCaret } from '../../shell/ui/text-field.ts'
import { cycleSelect, walkSelect } from '../keys.ts'
import { goTo, isReachable, walkPane } from './focus.ts'

/**
 * Lets the d-pad work every control of a pane, so that no tab needs a pointer. Up and down go from control to control,
 * a row of buttons counting as one, and scroll through what stands between. Left and right go along such a row, choosing
 * where one of its buttons is the pressed one, and through a list's choices. Enter presses the button that the d-pad
 * went to. False for a key that is none of these.
 */
export function applyDpad(pane: HTMLElement, { action }: KeyEvent): boolean {
  const active = document.activeElement as HTMLElement
  if (action === 'up' || action === 'down') {
    const direction = action === 'up' ? -1 : 1
    return moveByLine(active, direction) || walkPane(pane, stops(pane), direction)
  }
  if (!pane.contains(active)) return false
  if (action === 'enter') {
    if (active.matches('[data-waiting]')) {
      active.removeAttribute('data-waiting')
      fireChoice(active)
      return true
    }
    // A button that was tapped keeps the focus too, but Enter then means what it means anywhere else.
    if (!active.matches(`:is(${PRESSED_BY_ENTER})[data-walked]`)) return false
    active.click()
    return true
  }
  if (action !== 'left' && action !== 'right') return false
  const direction = action === 'left' ? -1 : 1
  if (active instanceof HTMLSelectElement) {
    // An example takes the place of what somebody has written: it waits for Enter.
    const isExample = active.matches('.example-list')
    active.toggleAttribute('data-waiting', isExample)
    if (isExample) walkSelect(active, direction)
    else cycleSelect(active, direction)
  } else if (active instanceof HTMLButtonElement) {
    const row = rowOf(active)
    const next = row.at((row.indexOf(active) + direction) % row.length)!
    goTo(next)
    if (next !== active && isChoice(row)) next.click()
  } else return false
  return true
}

/**
 * The `handleKey` of a tab whose arrows and Enter work its figure. They do so while no field is being written in and the
 * d-pad is not walking the controls. A shortcut that answers false leaves the key to the frame.
 */
export function shortcuts(
  figure: Element,
  keys: Partial<Record<KeyAction, () => unknown>>,
): (key: KeyEvent) => boolean {
  return ({ action }) => {
    const run = action && keys[action]
    const isTaken = document.activeElement?.matches(
      '[role=tabpanel] :is([type=text], [type=range], select, [data-walked])',
    )
    if (!run || isTaken) return false
    // What the key changes must be seen; but who has scrolled past the figure is reading what follows it.
    const pane = figure.closest('[role=tabpanel]')!
    if (action !== 'esc' && figure.getBoundingClientRect().bottom > pane.getBoundingClientRect().bottom) {
      figure.scrollIntoView({ block: 'nearest' })
    }
    return run() !== false
  }
}

const PRESSED_BY_ENTER = 'button, summary, [type=checkbox], [type=radio]'

/** The main button is no stop: Enter stands for it. Nor is the field of a slider, unless it is being written in. */
const CONTROLS =
  'input:not([tabindex="-1"]:not(:focus)), select, textarea, summary, button:not(.primary, [tabindex="-1"])'

/** Up and down inside a text of several lines; false where there is no further line. */
function moveByLine(field: Element, direction: 1 | -1): boolean {
  if (!(field instanceof HTMLTextAreaElement)) return false
  const lines = field.value.split('\n')
  const count = field.value.slice(0, field.selectionEnd).split('\n').length + direction
  if (count < 1 || count > lines.length) return false
  const end = lines.slice(0, count).join('\n').length
  field.setSelectionRange(end, end)
  showCaret(field)
  return true
}

function stops(pane: HTMLElement): HTMLElement[] {
  return [...pane.querySelectorAll<HTMLElement>(CONTROLS)].filter((control) => {
    if (!(control instanceof HTMLButtonElement)) return true
    const row = rowOf(control)
    const active = row.find((button) => button === document.activeElement)
    return control === (active ?? (isChoice(row) ? row.find(isPressed) : row[0]))
  })
}

function rowOf(button: HTMLButtonElement): HTMLButtonElement[] {
  return [...button.parentElement!.children].filter(
    (other): other is HTMLButtonElement =>
      other === button ||
      (other instanceof HTMLButtonElement && other.matches(CONTROLS) && isReachable(other)),
  )
}

const isPressed = (button: HTMLElement) => button.matches('[aria-pressed=true], [aria-selected=true]')

const isChoice = (row: HTMLElement[]) =>
  row[0]!.parentElement!.matches('[role=group], [role=tablist]') && row.filter(isPressed).length === 1
