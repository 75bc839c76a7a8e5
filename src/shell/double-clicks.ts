const DOUBLE_TAP_MS = 500
const NEAR_PX = 24

const CONTROLS = 'button, a, input, select, textarea, label, summary, canvas, li, tr, [role], [tabindex]'

interface Press {
  id: number
  x: number
  y: number
  time: number
  /** What lay there, the innermost first. */
  path: EventTarget[]
  control: Element
  /** How many buttons have its name. */
  alike: number
  /** Other controls close by: a finger goes to the nearest. */
  around: Set<Element>
}

/**
 * A first click often moves things: buttons appear, a row goes, a dialog opens. What has come under the pointer by it takes
 * nothing of a second click that was under way, and a double click belongs to what it began on. Quick clicks on what stays
 * where it is all count, also when the first has built it anew, except where `data-once` says that it stands for the next thing
 * then: the bin of a row that is used again. Started once, by the shell.
 */
export function watchDoubleClicks(): void {
  let first: Press | undefined
  let press: Press | undefined
  let isMouse = false
  let isAstray = false

  const on = <Type extends keyof WindowEventMap>(
    type: Type,
    listener: (event: WindowEventMap[Type]) => void,
  ) => window.addEventListener(type, listener, true)

  function stop(event: Event) {
    event.stopImmediatePropagation()
    if (event.type !== 'pointerdown') event.preventDefault()
  }

  // With a key in between there is no double click, and a pinch, a scroll or a drag is no first click.
  on('keydown', () => {
    press = undefined
  })
  on('pointercancel', ({ isTrusted }) => {
    if (isTrusted) press = undefined
  })
  on('pointerup', ({ clientX, clientY }) => {
    if (press && Math.hypot(clientX - press.x, clientY - press.y) > NEAR_PX) press = undefined
  })
  on('pointerdown', (event) => {
    if (!event.isPrimary) {
      press = undefined
      return
    }
    if (!isAstray) first = press
    press = pressOf(event)
    isMouse = event.pointerType === 'mouse'
    isAstray = !isMouse && press.time - (first?.time ?? 0) < DOUBLE_TAP_MS && hasCome(press, first)
    if (isAstray) stop(event)
  })
  on('mousedown', (event) => {
    // A mouse counts its clicks itself, but only from here on: what the press has begun ends without effect.
    if (!isMouse || event.detail !== 2 || !press || !hasCome(press, first)) return
    isAstray = true
    const cancel = { bubbles: true, isPrimary: true, pointerId: press.id }
    event.target!.dispatchEvent(new PointerEvent('pointercancel', cancel))
  })
  for (const type of ['mousedown', 'pointerup', 'mouseup', 'click', 'dblclick'] as const) {
    on(type, (event) => {
      // Keys and programs click too.
      if (!isAstray || !event.isTrusted || (type === 'click' && !event.detail)) return
      stop(event)
      if (type === 'dblclick') first!.path[0]!.dispatchEvent(new MouseEvent(type, event))
    })
  }
}

function pressOf(event: PointerEvent): Press {
  const { pointerId: id, clientX: x, clientY: y, timeStamp: time } = event
  const around = new Set<Element>()
  for (let dx = -NEAR_PX; dx <= NEAR_PX; dx += NEAR_PX / 2) {
    for (let dy = -NEAR_PX; dy <= NEAR_PX; dy += NEAR_PX / 2) {
      const element = document.elementFromPoint(x + dx, y + dy)
      if (element) around.add(controlOf(element))
    }
  }
  const control = controlOf(event.target as Element)
  return { id, x, y, time, path: event.composedPath(), control, alike: alike(control), around }
}

const controlOf = (element: Element) => element.closest(CONTROLS) ?? element

/** What a button counts may stand in its text; its title stays. */
const nameOf = ({ ariaLabel, title, textContent }: HTMLElement) => ariaLabel || title || textContent

function alike(control: Element): number {
  if (!(control instanceof HTMLButtonElement)) return 0
  const name = nameOf(control)
  return [...document.querySelectorAll('button')].filter((other) => nameOf(other) === name).length
}

/** Whether the first click has put a button of the same name into the place of its own. When a row has gone, it is that of the next. */
const isBuiltAnew = ({ control, alike }: Press, first: Press) =>
  alike > 0 &&
  alike >= first.alike &&
  !first.control.isConnected &&
  nameOf(control as HTMLElement) === nameOf(first.control as HTMLElement)

/** Whether what is pressed now lies where the first click was made, and did not then. */
function hasCome(press: Press, first: Press | undefined): boolean {
  const { x, y, control } = press
  if (!first || Math.hypot(x - first.x, y - first.y) > NEAR_PX) return false
  if (first.path.includes(control) || isBuiltAnew(press, first)) return control.matches('[data-once]')
  // The parts of a drawing lie side by side, and small ones close together.
  const drawing = control.closest('svg')
  if (drawing && first.path.includes(drawing)) return false
  return !first.around.has(control) || control.contains(document.elementFromPoint(first.x, first.y))
}
