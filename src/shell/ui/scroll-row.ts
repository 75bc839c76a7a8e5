import { ElementBuilder as h } from './dom.ts'
import { iconButton, iconNext, iconPrevious } from './icons.ts'

const DRAG_PX = 5
/** The row fades out over this length at an edge with more behind it (scrolling-rows.css). */
const FADE_PX = 60

/**
 * Lets a row of chips or tabs scroll sideways: by finger, wheel, drag and two buttons, titled `prev` and `next`, that
 * appear while there is more. The scroller takes the place where the row stood. `reveal` brings a child fully into view; a
 * child that is clicked or focused reveals itself.
 */
export function createScrollRow(
  row: HTMLElement,
  { prev = 'Opciones anteriores', next = 'Más opciones' }: { prev?: string; next?: string } = {},
): { el: HTMLElement; reveal(child: Element): void } {
  const buttons = {
    left: scrollButton(iconPrevious, prev, 'chip-nav chip-prev', -1),
    right: scrollButton(iconNext, next, 'chip-nav chip-next', 1),
  }
  let waiting: Element | null = null
  let drag: { from: number; scrolled: number; pointer: number; moved: boolean } | null = null

  function scrollButton(icon: typeof iconNext, title: string, className: string, direction: number) {
    const button = iconButton(icon, title, { className })
    button.tabIndex = -1
    button.hidden = true
    button.addEventListener('mousedown', (event) => event.preventDefault())
    button.addEventListener('click', () =>
      row.scrollBy({ left: direction * Math.max(60, 0.8 * row.clientWidth), behavior: behavior() }),
    )
    return button
  }

  function showEdges() {
    const more = hiddenSides(row)
    row.dataset.more = more
    buttons.left.hidden = !more.includes('left')
    buttons.right.hidden = !more.includes('right')
  }

  function reveal(child: Element) {
    if (child === row || !row.contains(child)) return
    if (!row.clientWidth) {
      waiting = child
      return
    }
    const { left, width } = child.getBoundingClientRect()
    const start = left - row.getBoundingClientRect().left + row.scrollLeft
    const offset = revealOffset(start, start + width, row.scrollLeft, row.clientWidth)
    if (offset !== null) row.scrollTo({ left: offset, behavior: behavior() })
    requestAnimationFrame(showEdges)
  }

  row.addEventListener('scroll', showEdges, { passive: true })
  new ResizeObserver(() => {
    showEdges()
    if (!waiting || !row.clientWidth) return
    const child = waiting
    waiting = null
    reveal(child)
  }).observe(row)
  new MutationObserver(() => requestAnimationFrame(showEdges)).observe(row, { childList: true })

  row.addEventListener('wheel', (event) => {
    const room = row.scrollWidth - row.clientWidth
    if (room <= 0 || Math.abs(event.deltaY) <= Math.abs(event.deltaX)) return
    event.preventDefault()
    row.scrollLeft = Math.min(room, Math.max(0, row.scrollLeft + event.deltaY))
  })

  row.addEventListener('pointerdown', (event) => {
    if (event.pointerType !== 'mouse' || event.button !== 0) return
    drag = { from: event.clientX, scrolled: row.scrollLeft, pointer: event.pointerId, moved: false }
  })
  row.addEventListener('pointermove', (event) => {
    // The button may have been released outside the row.
    if (!(event.buttons & 1)) drag = null
    if (!drag) return
    const by = event.clientX - drag.from
    if (!drag.moved) {
      if (Math.abs(by) < DRAG_PX) return
      drag.moved = true
      row.setPointerCapture(drag.pointer)
      row.classList.add('is-dragging')
    }
    row.scrollLeft = drag.scrolled - by
  })
  for (const type of ['pointerup', 'pointercancel'] as const) {
    row.addEventListener(type, () => {
      if (drag?.moved) swallowNextClick(row)
      drag = null
      row.classList.remove('is-dragging')
    })
  }

  for (const type of ['click', 'focusin']) {
    row.addEventListener(type, (event) => {
      const child = [...row.children].find((chip) => chip.contains(event.target as Node))
      if (!child || drag) return
      // A finger's click comes right behind the focus, and has to find the chip where it was.
      if (type === 'focusin') requestAnimationFrame(() => reveal(child))
      else reveal(child)
    })
  }

  row.classList.add('hscroll-row')
  const el = h('.hscroll')
  row.replaceWith(el)
  el.append(buttons.left, row, buttons.right)
  return { el, reveal }
}

/** On which sides there is more to see: "", "left", "right" or "left right". Two pixels are rounding. */
export function hiddenSides({ scrollLeft, scrollWidth, clientWidth }: Element): string {
  const [left, right] = [scrollLeft > 2, scrollWidth - clientWidth - scrollLeft > 2]
  return [left && 'left', right && 'right'].filter(Boolean).join(' ')
}

/** Where to scroll so that a child stands clear of both edges; null when it does already. */
function revealOffset(start: number, end: number, scrolled: number, width: number): number | null {
  if (start - FADE_PX < scrolled) return Math.max(0, start - FADE_PX)
  if (end + FADE_PX > scrolled + width) return Math.max(0, Math.min(start - FADE_PX, end + FADE_PX - width))
  return null
}

const behavior = () => (matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth')

/** The click that ends a drag must not press the chip under it. */
function swallowNextClick(row: HTMLElement) {
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  row.addEventListener('click', swallow, { capture: true, once: true })
  setTimeout(() => row.removeEventListener('click', swallow, { capture: true }))
}
