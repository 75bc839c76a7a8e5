const REPEAT_AFTER_MS = 420
const REPEAT_EVERY_MS = 60
const LEAST_DOWN_MS = 90

/**
 * Makes a button work like a real key: it fires at the press, not at the release, gives way for long enough to be
 * seen, and leaves the focus and the caret where they are. A held key fires again and again when `repeats` is set.
 */
export function makeKey(
  button: HTMLButtonElement,
  fire: () => void,
  { onPress, repeats = false }: { onPress?: () => void; repeats?: boolean } = {},
): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let pressedAt = 0

  function repeat() {
    timer = setInterval(fire, REPEAT_EVERY_MS)
  }

  function release() {
    clearTimeout(timer)
    const left = pressedAt + LEAST_DOWN_MS - performance.now()
    if (left <= 0) return button.classList.remove('is-down')
    const press = pressedAt
    setTimeout(() => press === pressedAt && button.classList.remove('is-down'), left)
  }

  button.addEventListener('pointerdown', (event) => {
    if (event.button !== 0) return
    event.preventDefault()
    // A finger holds on to what it touched first; letting go makes the key notice when the finger slides off.
    if (button.hasPointerCapture(event.pointerId)) button.releasePointerCapture(event.pointerId)
    pressedAt = performance.now()
    button.classList.add('is-down')
    onPress?.()
    if (repeats) timer = setTimeout(repeat, REPEAT_AFTER_MS)
    fire()
  })
  for (const type of ['pointerup', 'pointerleave', 'pointercancel']) button.addEventListener(type, release)
  button.addEventListener('mousedown', (event) => event.preventDefault())
  button.addEventListener('contextmenu', (event) => event.preventDefault())
  button.addEventListener('click', (event) => {
    // Enter and Space on a focused key arrive as a click that no pointer made.
    if (event.detail === 0) fire()
  })
}
