import type { KeyEvent } from './keys/model.ts'
import { translate } from './texts.ts'
import { focusWithRing, ElementBuilder as h } from './ui/dom.ts'
import { iconButton, iconClose } from './ui/icons.ts'
import { editText, fireChoice, isTextField } from './ui/text-field.ts'
import { travelTyping } from './undo/typing.ts'
import { insertionOf } from './writing/insertion.ts'
import { putIn } from './writing/room.ts'
import { isSlider, stepSlider } from './writing/slider.ts'

export interface OverlayOptions {
  title: string
  className?: string
  onClose?: () => void
  /** Sees every key first; true when it has handled it. */
  onKey?: (key: KeyEvent) => boolean
}

export interface OverlayHandle {
  el: HTMLElement
  body: HTMLElement
  close(): void
}

interface Entry {
  el: HTMLElement
  closeButton: HTMLElement
  options: OverlayOptions
  /** What had the focus before, and gets it back. */
  focused: Element | null
}

const FOCUSABLE = 'button, input, select, textarea, summary, a[href], [tabindex]'
/** Keys that have no plain text of their own still type when their LaTeX is one of these characters. */
const TYPED_LATEX = /^[\p{L}\d_.,+\-=]$/u

let count = 0

/**
 * The panels that lie over the home screen and the apps. While one is open it receives every key, so that fields,
 * switches and lists can be used from the emulated keypad alone.
 */
export class OverlayStack {
  private readonly entries: Entry[] = []

  /** `onOpen` tells the shell that what lies below has been covered. */
  constructor(
    private readonly container: HTMLElement,
    private readonly onOpen: () => void = () => {},
  ) {}

  open(options: OverlayOptions): OverlayHandle {
    const titleId = `ov-title-${++count}`
    const closeButton = iconButton(iconClose, translate('overlay.close'), {
      className: 'btn icon ghost ov-close',
    })
    const body = h('.ov-body')
    const el = h(
      'section.overlay',
      { role: 'dialog', 'aria-modal': 'true', 'aria-labelledby': titleId },
      h('header.ov-head', {}, h('h2', { id: titleId }, options.title), closeButton),
      body,
    )
    if (options.className) el.classList.add(...options.className.split(' '))
    const entry: Entry = { el, closeButton, options, focused: document.activeElement }
    const close = () => this.close(entry)
    closeButton.addEventListener('click', close)
    el.addEventListener('keydown', (event) => {
      if (event.key !== 'Tab') return
      event.preventDefault()
      event.stopPropagation()
      cycleFocus(el, event.shiftKey ? -1 : 1)
    })
    this.container.append(el)
    this.entries.push(entry)
    this.onOpen()
    return { el, body, close }
  }

  isOpen(): boolean {
    return this.entries.length > 0
  }

  closeTop(): void {
    this.entries.at(-1)?.closeButton.click()
  }

  closeAll(): void {
    while (this.entries.length) {
      const top = this.entries.at(-1)!
      this.closeTop()
      // A listener may have kept the click to itself.
      this.close(top)
    }
  }

  /** False only when no overlay is open: nothing that is pressed reaches what lies below. */
  handleKey(key: KeyEvent): boolean {
    const top = this.entries.at(-1)
    if (!top) return false
    if ((key.action === 'undo' || key.action === 'redo') && travelTyping(key.action)) return true
    if (top.options.onKey?.(key)) return true
    const focused = top.el.contains(document.activeElement) ? document.activeElement : null
    if (isSlider(focused) && key.action !== 'up' && key.action !== 'down' && stepSlider(focused, key))
      return true
    const field = isTextField(focused) ? focused : null
    switch (key.action) {
      case 'esc':
        this.closeTop()
        break
      case 'up':
        cycleFocus(top.el, -1)
        break
      case 'down':
      case 'tab':
        cycleFocus(top.el, 1)
        break
      case 'redo':
        // Shift and tab: back to the previous one.
        if (key.id === 'tab') cycleFocus(top.el, -1)
        break
      case 'left':
      case 'right':
        if (!field || !editText(field, key)) moveAside(top.el, focused, key.action === 'left' ? -1 : 1)
        break
      case 'enter':
        if (field)
          field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
        else if (focused instanceof HTMLElement) focused.click()
        break
      case 'del':
      case 'clear':
        if (field) editText(field, key)
        break
      case undefined: {
        const text = key.ascii ?? (TYPED_LATEX.test(key.latex ?? '') ? key.latex : undefined)
        if (field && text) putIn(field, insertionOf(key, text))
      }
    }
    return true
  }

  private close(entry: Entry) {
    const index = this.entries.indexOf(entry)
    if (index < 0) return
    this.entries.splice(index, 1)
    entry.el.remove()
    entry.options.onClose?.()
    const top = this.entries.at(-1)
    const next = top ? focusables(top.el)[0] : entry.focused
    // Not at once: whoever closes a panel may be about to leave the app below, and a formula that is hidden right
    // after asking for the focus never asks again.
    queueMicrotask(() => {
      const isFree = document.activeElement === document.body
      if (isFree && next instanceof HTMLElement && next.checkVisibility()) next.focus()
    })
  }
}

function focusables(root: HTMLElement): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (element) => element.tabIndex >= 0 && !element.matches(':disabled') && element.checkVisibility(),
  )
}

/** Gives the focus to the next control inside `root`, or to the previous one, round and round. */
export function cycleFocus(root: HTMLElement, by: 1 | -1): void {
  const all = focusables(root)
  const at = all.indexOf(document.activeElement as HTMLElement)
  const next = at < 0 ? all.at(by > 0 ? 0 : -1) : all[(at + by + all.length) % all.length]
  if (!next) return
  focusWithRing(next, { preventScroll: true })
  ;(next.closest('label') ?? next).scrollIntoView({ block: 'nearest' })
}

/** Left and right go through the choices of a list, and otherwise from control to control. */
function moveAside(root: HTMLElement, focused: Element | null, by: 1 | -1) {
  if (focused instanceof HTMLSelectElement) {
    const next = focused.selectedIndex + by
    if (next < 0 || next >= focused.options.length) return
    focused.selectedIndex = next
    fireChoice(focused)
  } else cycleFocus(root, by)
}
