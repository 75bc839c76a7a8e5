import { applyKeyToTextInput } from '../../../kit/keys.ts'
import { createNumberedList, type NumberedEntry } from '../../../kit/numbered-list.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { focusWithRing, ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconClose } from '../../../shell/ui/icons.ts'

/** A list or a question over the app. Its owner places `el`, calls `focus` and hands it every key. */
export interface Dialog {
  el: HTMLElement
  focus(): void
  onKey(key: KeyEvent): void
}

export interface ListItem extends NumberedEntry {
  run(): unknown
}

interface Frame {
  title: string
  /** Called before whatever was picked or accepted. */
  onClose(): void
}

/** `start` is the place of the entry that is current at first. */
export function ProgramListOverlay({
  items,
  start = 0,
  ...frame
}: Frame & { items: ListItem[]; start?: number }): Dialog {
  const list = createNumberedList<ListItem>({
    pastNine: '',
    pick({ run }) {
      frame.onClose()
      run()
    },
  })
  list.el.ariaLabel = frame.title
  return {
    el: ProgramOverlay(frame, list.el),
    focus() {
      list.el.focus()
      list.show(items, start)
    },
    onKey(key) {
      const { action = key.id } = key
      if (action === 'tab') list.handleKey({ id: 'down', action: 'down' })
      else if (action === 'right') list.handleKey({ id: 'enter', action: 'enter' })
      else if (['esc', 'menu', 'left', 'del'].includes(action)) frame.onClose()
      else list.handleKey(key)
    },
  }
}

export function ProgramPrompt({
  label,
  value,
  onAccept,
  ...frame
}: Frame & { label: string; value: string; onAccept(text: string): void }): Dialog {
  const field = h('input.field', {
    value,
    inputmode: 'text',
    maxlength: 100,
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
  })
  field.onkeydown = (event) => {
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    accept()
  }

  function accept() {
    const text = field.value.trim()
    if (!text) return
    frame.onClose()
    onAccept(text)
  }

  const body = h('label.labelled', {}, h('span', {}, label), field)
  return {
    el: question(frame, body, h('button.btn.primary', { type: 'button', onclick: accept }, 'Aceptar')),
    focus() {
      field.focus()
      field.setSelectionRange(0, value.replace(/\.py$/i, '').length)
    },
    onKey(key) {
      if (key.action === 'esc') frame.onClose()
      else if (key.action === 'enter') accept()
      else if (key.action !== 'ans') applyKeyToTextInput(field, key)
    },
  }
}

export function ProgramConfirm({
  message,
  accept,
  onAccept,
  ...frame
}: Frame & { message: string; accept: string; onAccept(): void }): Dialog {
  const button = h('button.btn.primary', { type: 'button' }, accept)
  button.onclick = () => {
    frame.onClose()
    onAccept()
  }
  return {
    el: question(frame, h('p', {}, message), button),
    focus: () => focusWithRing(button),
    onKey({ action }) {
      if (action === 'enter') button.click()
      else if (action === 'esc' || action === 'del') frame.onClose()
    },
  }
}

function question(frame: Frame, body: HTMLElement, accept: HTMLElement): HTMLElement {
  const cancel = h('button.btn', { type: 'button', onclick: frame.onClose }, 'Cancelar')
  return ProgramOverlay(frame, h('.py-question', {}, body, h('.row', {}, cancel, accept)))
}

function ProgramOverlay({ title, onClose }: Frame, body: HTMLElement): HTMLElement {
  const close = iconButton(iconClose, 'Cerrar (Esc)')
  close.onclick = onClose
  const box = h(
    '.g2d-menu',
    { role: 'dialog', 'aria-modal': 'true', 'aria-label': title },
    h('.g2d-menu-title', {}, title, close),
    body,
  )
  const backdrop = h('.py-backdrop', {}, box)
  backdrop.onclick = ({ target }) => target === backdrop && onClose()
  return backdrop
}
