/** Where the arrows of a real keyboard point. */
export const DIRECTIONS: Record<string, [dx: number, dy: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/** Makes the keypad one stop of the Tab key; inside it, the arrows go from key to key, Home and End to its ends. */
export function setupKeypadFocus(keypad: HTMLElement): void {
  const keys = [...keypad.querySelectorAll('button')]
  const makeStop = (stop: Element) => {
    for (const key of keys) key.tabIndex = key === stop ? 0 : -1
  }
  makeStop(keypad.querySelector('[data-id="7"]') ?? keys[0]!)

  keypad.addEventListener('focusin', (event) => makeStop(event.target as Element))
  keypad.addEventListener('keydown', (event) => {
    const from = (event.target as Element).closest('button')
    if (!from || event.ctrlKey || event.metaKey || event.altKey) return
    const shown = keys.filter((key) => key.offsetParent)
    const direction = DIRECTIONS[event.key]
    const next = direction
      ? nearestInDirection(from, shown, direction)
      : { Home: shown[0], End: shown.at(-1) }[event.key]
    if (direction || next) event.preventDefault()
    next?.focus()
  })
}

/** What lies straight ahead wins over what is nearer but off to the side. */
export function nearestInDirection<T extends Element>(
  from: Element,
  keys: readonly T[],
  [dx, dy]: [number, number],
): T | undefined {
  const start = centre(from)
  let nearest: T | undefined
  let best = Number.POSITIVE_INFINITY
  for (const key of keys) {
    const { x, y } = centre(key)
    const ahead = (x - start.x) * dx + (y - start.y) * dy
    const aside = Math.abs((x - start.x) * dy) + Math.abs((y - start.y) * dx)
    const score = ahead + 2.5 * aside
    if (key === from || ahead <= 4 || score >= best) continue
    best = score
    nearest = key
  }
  return nearest
}

function centre(element: Element) {
  const { x, y, width, height } = element.getBoundingClientRect()
  return { x: x + width / 2, y: y + height / 2 }
}
