import { isOnButton, type PlayerWindow } from './header.ts'

const DRAG_PIXELS = 8
const SWIPE_PIXELS = 60
const DOUBLE_TAP_MS = 300
const SINGLE_TAP_MS = 260

export type Corner = `${'arriba' | 'abajo'} ${'izq' | 'der'}`

/**
 * Lets the small player be carried by its header or its picture to another corner, and a swipe on the header change
 * its size. The answer tells whether the last press was such a move.
 */
export function watchMoves(
  panel: HTMLElement,
  header: HTMLElement,
  scene: HTMLElement,
  { mode, setMode }: PlayerWindow,
  onCorner: (corner: Corner) => void,
): () => boolean {
  let start: { x: number; y: number } | undefined
  let isDrag = false

  function snapToCorner() {
    const { x, y, width, height } = panel.getBoundingClientRect()
    const row = y + height / 2 < innerHeight / 2 ? 'arriba' : 'abajo'
    onCorner(`${row} ${x + width / 2 < innerWidth / 2 ? 'izq' : 'der'}`)
  }

  for (const handle of [header, scene]) {
    handle.addEventListener('pointerdown', (event) => {
      if (event.button !== 0 || !event.isPrimary || isOnButton(event)) return
      start = { x: event.clientX, y: event.clientY }
      isDrag = false
      handle.setPointerCapture(event.pointerId)
    })
    handle.addEventListener('pointermove', (event) => {
      if (!start || !event.isPrimary) return
      const [dx, dy] = [event.clientX - start.x, event.clientY - start.y]
      isDrag ||= Math.hypot(dx, dy) > DRAG_PIXELS
      if (isDrag && mode() !== 'grande') panel.style.translate = `${dx}px ${dy}px`
    })
    for (const type of ['pointerup', 'pointercancel'] as const) {
      handle.addEventListener(type, (event) => {
        if (!start || !event.isPrimary) return
        const swipe = handle === header && type === 'pointerup' ? event.clientY - start.y : 0
        start = undefined
        if (mode() === 'grande' && swipe > SWIPE_PIXELS) setMode('mini')
        else if (mode() === 'mini' && swipe < -SWIPE_PIXELS) setMode('grande')
        else if (mode() !== 'grande' && isDrag) snapToCorner()
        panel.style.translate = ''
      })
    }
  }
  return () => isDrag
}

/** Tells single taps on the picture from double ones, which skip when they fall on its left or right third. */
export function createTapReader(onTap: () => void, skipBy: (seconds: number) => void) {
  let last = -Infinity
  let pending: ReturnType<typeof setTimeout> | undefined
  return {
    read({ target, offsetX, timeStamp }: MouseEvent) {
      const isSecond = timeStamp - last < DOUBLE_TAP_MS
      last = timeStamp
      clearTimeout(pending)
      // In the picture's own direction, which is the screen's height when it lies on its side.
      const place = offsetX / (target as Element).clientWidth
      if (!isSecond) pending = setTimeout(onTap, SINGLE_TAP_MS)
      else if (place < 0.33) skipBy(-10)
      else if (place > 0.67) skipBy(10)
    },
    cancel: () => clearTimeout(pending),
  }
}
