import '../styles/graphs.css'
import type { KeyEvent } from '../shell/keys/model.ts'
import { focusWithRing, ElementBuilder as h } from '../shell/ui/dom.ts'
import { type IconNode, iconButton, iconClose } from '../shell/ui/icons.ts'
import { moveCaret } from '../shell/ui/text-field.ts'
import { noteOwnText } from '../shell/writing/examples.ts'
import { continueField, enterField, isLeftForPanel } from '../shell/writing/field.ts'
import { applyDpad } from './frames/d-pad.ts'
import type { TextField } from './keys.ts'

/** The few elements that the views of both graphing apps are made of. */

export function toolButton(icon: IconNode, title: string, onclick: () => unknown): HTMLButtonElement {
  return Object.assign(iconButton(icon, title), { onclick })
}

export function retitle(button: HTMLElement, title: string, pressed?: boolean) {
  button.title = button.ariaLabel = title
  if (pressed !== undefined) button.ariaPressed = String(pressed)
}

/** A line of text that no browser corrects. Enter goes to `onEnter` and no further. */
export function textField(label: string, onEnter: () => void, attributes = {}): HTMLInputElement {
  return h('input.field', {
    'aria-label': label,
    spellcheck: 'false',
    autocomplete: 'off',
    autocapitalize: 'off',
    autocorrect: 'off',
    onkeydown(event: KeyboardEvent) {
      if (event.key !== 'Enter' || event.isComposing) return
      event.preventDefault()
      event.stopPropagation()
      onEnter()
    },
    ...attributes,
  })
}

/** Changes a field unless the user is writing in it. */
export function refill(field: HTMLInputElement, text: string) {
  if (document.activeElement !== field) field.value = text
}

export function dialogHead(title: string, subtitle: string, closeTitle: string, close: () => void) {
  return h(
    'header',
    {},
    h('div', {}, h('h2', {}, title), h('p.note', {}, subtitle)),
    toolButton(iconClose, closeTitle, close),
  )
}

/**
 * Puts a field in the place of the button that shows a line, with the caret where that was clicked. `onEnd` is called once:
 * with the new line after Enter or leaving the field, with null after Escape or when nothing has changed.
 */
export function editInPlace(
  source: HTMLElement,
  label: string,
  line: string,
  onEnd: (text: string | null) => void,
  click?: MouseEvent,
) {
  const place = click && document.caretPositionFromPoint?.(click.clientX, click.clientY)
  let isOver = false
  function end(keeps: boolean) {
    if (isOver) return
    isOver = true
    const [text, hadFocus] = [field.value.trim(), document.activeElement === field]
    field.replaceWith(source)
    if (hadFocus) focusWithRing(source)
    onEnd(keeps && text && text !== line ? text : null)
  }
  const field = textField(label, () => end(true), { value: line, 'data-holds': 'lines' })
  field.addEventListener('blur', (event) => isLeftForPanel(event) || queueMicrotask(() => end(true)))
  field.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    end(false)
  })
  source.replaceWith(field)
  // Whoever has opened a line to change it edits it, even if it came from the gallery.
  noteOwnText(line)
  // A key clicks too, at no place.
  if (!click?.detail) return enterField(field)
  continueField(field)
  if (place?.offsetNode.parentNode === source) moveCaret(field, place.offset)
}

/** Up from the entry line leads into the list, and the d-pad then walks its lines and sliders until `esc` calls `leave`. */
export function walkList(
  panel: { el: HTMLElement; input: HTMLElement },
  key: KeyEvent,
  leave: () => void,
): boolean {
  const active = document.activeElement!
  const isWalking =
    active === panel.input
      ? key.action === 'up' && !!panel.el.querySelector('.graph-line')
      : panel.el.contains(active) && active.matches('[data-walked], input')
  if (!isWalking) return false
  if (key.action === 'esc') leave()
  else if (!applyDpad(panel.el, key)) return false
  // The line that had the focus has been deleted.
  if (document.activeElement === document.body) panel.input.focus()
  return true
}

/** Writing the same again would be read out again. */
export function setText(element: HTMLElement, text: string) {
  if (element.textContent !== text) element.textContent = text
}

/**
 * What a key writes into a line. Keys stay the things that they are: a then sin is no arcsine, and 2 then e no power of ten.
 * The value of `ans` is the device's to write.
 */
export function keypadText(
  { action, ascii, latex }: KeyEvent,
  { value, selectionStart }: TextField,
): string | undefined {
  if (action === 'ans') return undefined
  const before = value[(selectionStart ?? value.length) - 1] ?? ''
  const isWord = /^(?:[a-z]\w+\(|mod)$/i.test(ascii ?? '') && /[a-z]/i.test(before)
  const isEuler = /^e($|\^)/.test(latex ?? '') && /\d/.test(before)
  return isWord || isEuler ? ` ${ascii}` : ascii
}
