/*
 * Builds the modal dialogs of the app: a list to pick from, a text prompt and a confirmation. Each
 * wraps its content in DialogFrame, which appends the layer to the host at once, and returns that
 * layer with an `onKey` through which the opener passes the keys. None of them removes itself:
 * they only call `onClose`, and the opener takes the layer away.
 */
import { labelled, textButton, textInput } from '../../../kit/frames/controls.ts'
import { applyKeyToTextInput } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconClose, iconElement } from '../../../shell/ui/icons.ts'
import type { BlockKind } from '../program/blocks.ts'
import { BLOCK_KINDS } from '../program/kinds.ts'

/** While it is open it gets every key. Whoever opened it closes it, by removing `el`. */
export interface Dialog {
  el: HTMLElement
  onKey(key: KeyEvent): unknown
}

/** A card over the whole app, appended to `host`. */
export function DialogFrame(
  host: HTMLElement,
  title: string,
  body: HTMLElement | HTMLElement[],
  onClose: () => void,
  foot?: HTMLElement[],
): HTMLElement {
  const close = Object.assign(iconButton(iconClose, 'Cerrar (esc)'), { onclick: () => onClose() })
  const card = h(
    '.alg-card',
    {},
    h('header', {}, h('h2', {}, title), close),
    h('.alg-card-body', {}, body),
    foot && h('footer', {}, foot),
  )
  const layer = h(
    '.alg-dialog',
    { role: 'dialog', 'aria-modal': 'true', 'aria-label': title, tabindex: -1 },
    card,
  )
  // A drag that starts in the card, as when selecting text, and ends on the backdrop also produces
  // a click on the layer; remembering where the press began keeps it from closing the dialog.
  let isPressedOutside = false
  layer.onpointerdown = ({ target }) => {
    isPressedOutside = target === layer
  }
  // Closing at the press would hand a finger's click to whatever lies underneath.
  layer.onclick = ({ target }) => target === layer && isPressedOutside && onClose()
  host.append(layer)
  layer.focus({ preventScroll: true })
  return layer
}

interface ListItem {
  label: string
  /** Gives the entry the colour and the icon of a block. */
  kind?: BlockKind
  disabled?: boolean
  current?: boolean
  /** A second line. */
  sub?: string
  /** The keys that do the same. */
  hint?: string
}

export interface ListOptions {
  title: string
  items: ListItem[]
  /**
   * The list does not call `onClose` after a pick.
   */
  onPick(index: number): void
  onClose(): void
  /**
   * Also called for the entry that is active when the list opens.
   */
  onFocus?(index: number): void
}

export function ListDialog(
  host: HTMLElement,
  { title, items, onPick, onClose, onFocus }: ListOptions,
): Dialog {
  const entries = items.map(({ label, kind, disabled, current, sub, hint }, index) =>
    h(
      'li.alg-entry',
      {
        role: 'option',
        tabindex: -1,
        'aria-disabled': disabled && 'true',
        style: kind && { '--tone': `var(${BLOCK_KINDS[kind].color})` },
        onclick: () => pick(index),
        // Without the check against `active`, each small move within an entry would focus it and
        // call `onFocus` again.
        onpointermove: (event: PointerEvent) =>
          event.pointerType === 'mouse' && index !== active && activate(index),
      },
      h(index < 9 ? 'kbd' : 'span', {}, index < 9 && index + 1),
      kind && iconElement(BLOCK_KINDS[kind].icono, { size: 16 }),
      h('span.alg-entry-text', {}, current ? `● ${label}` : label, sub && h('small', {}, sub)),
      hint && h('small', {}, hint),
    ),
  )
  const el = DialogFrame(host, title, h('ul', { role: 'listbox', 'aria-label': title }, entries), onClose)
  let active = 0
  // findIndex gives −1 when nothing is current, which becomes the first entry. `items` must not be
  // empty, as `activate` looks up an entry at once.
  activate(
    Math.max(
      0,
      items.findIndex(({ current }) => current),
    ),
  )

  function activate(index: number) {
    entries[active]!.ariaSelected = 'false'
    // Wraps at both ends: with 5 items, −1 becomes 4 and 5 becomes 0.
    active = (index + items.length) % items.length
    const entry = entries[active]!
    entry.ariaSelected = 'true'
    entry.focus({ preventScroll: true })
    entry.scrollIntoView({ block: 'nearest' })
    onFocus?.(active)
  }

  function pick(index: number) {
    // A disabled entry takes the focus but is not picked, whether by click, enter or digit.
    if (items[index]!.disabled) activate(index)
    else onPick(index)
  }

  return {
    el,
    // A digit without alpha picks directly, 3 being index 2; one beyond the list does nothing.
    onKey({ id, action, alpha }) {
      if (action === 'up') activate(active - 1)
      else if (action === 'down' || action === 'tab') activate(active + 1)
      else if (action === 'enter' || action === 'right') pick(active)
      else if (action === 'esc' || action === 'menu' || action === 'left' || action === 'del') onClose()
      else if (!alpha && /^[1-9]$/.test(id) && Number(id) <= items.length) pick(Number(id) - 1)
    },
  }
}

export interface PromptOptions {
  title: string
  label: string
  value: string
  /** Gives the reason why the text will not do, and the dialog shows it; otherwise it closes. */
  onAccept(text: string): string | null
  onClose(): void
}

export function PromptDialog(
  host: HTMLElement,
  { title, label, value, onAccept, onClose }: PromptOptions,
): Dialog {
  const input = textInput(null, value, { inputmode: 'text' })
  const error = h('p.alg-problem', { role: 'alert' })
  function accept() {
    // Null empties the paragraph, so the test below finds no text and the dialog closes; a reason
    // stays visible and keeps it open.
    error.textContent = onAccept(input.value.trim())
    if (!error.textContent) onClose()
  }
  input.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter') return
    event.preventDefault()
    // Keeps a key handler further up the page from taking the same Enter and accepting twice.
    event.stopPropagation()
    accept()
  })
  const foot = [button('Cancelar', onClose), button('Aceptar', accept, 'primary')]
  const el = DialogFrame(host, title, [labelled(label, input), error], onClose, foot)
  // Has to come after DialogFrame, which puts the focus on the layer.
  input.focus()
  input.select()
  return {
    el,
    onKey(key) {
      if (key.action === 'enter') accept()
      else if (key.action === 'esc') onClose()
      else applyKeyToTextInput(input, key)
    },
  }
}

export interface ConfirmOptions {
  title: string
  message: string
  accept?: string
  decline?: string
  danger?: boolean
  /** Called once the dialog has closed. */
  onAccept(): void
  onClose(): void
}

export function ConfirmDialog(
  host: HTMLElement,
  {
    title,
    message,
    accept = 'Aceptar',
    decline = 'Cancelar (esc)',
    danger,
    onAccept,
    onClose,
  }: ConfirmOptions,
): Dialog {
  const cancel = button(decline, onClose)
  const confirm = button(
    accept,
    () => {
      // Closes first, unlike PromptDialog, whose `onAccept` may refuse and so has to run before
      // closing.
      onClose()
      onAccept()
    },
    danger ? 'primary alg-danger' : 'primary',
  )
  const el = DialogFrame(host, title, h('p', {}, message), onClose, [cancel, confirm])
  confirm.focus()
  return {
    el,
    onKey({ action }) {
      // With the focus on the cancel button, enter falls through to the next branch and closes
      // without accepting.
      if (action === 'enter' && document.activeElement !== cancel) confirm.click()
      else if (action === 'enter' || action === 'esc' || action === 'del') onClose()
    },
  }
}

const button = (label: string, run: () => void, look = '') => textButton(label, run, { class: look })
