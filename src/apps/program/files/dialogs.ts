import { applyKeyToTextInput } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { announceText } from '../../../shell/ui/announce.ts'
import { focusWithRing, ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconClose } from '../../../shell/ui/icons.ts'

/** A list or a question over the app. Its owner places `el`, calls `focus` and hands it every key. */
export interface Dialog {
  el: HTMLElement
  focus(): void
  onKey(key: KeyEvent): void
}

/** An entry without `run` is a heading between the others. */
export interface ListItem {
  label: string
  sub?: string
  current?: boolean
  run?(): unknown
}

interface Frame {
  title: string
  /** Called before whatever was picked or accepted. */
  onClose(): void
}

export function ProgramListOverlay({ items, ...frame }: Frame & { items: ListItem[] }): Dialog {
  const choices = items.filter((item) => item.run)
  const rows = choices.map(({ label, sub, current }, at) =>
    h(
      'li.g2d-menu-item',
      { role: 'menuitem', onclick: () => pick(at) },
      h(at < 9 ? 'span.g2d-menu-num' : 'span.py-no-number', {}, at < 9 && at + 1),
      h('span', {}, current && '● ', label),
      sub && h('small.g2d-menu-sub', {}, sub),
    ),
  )
  const entries = items.map(
    (item) => rows[choices.indexOf(item)] ?? h('li.py-separator', { role: 'presentation' }, item.label),
  )
  const list = h('ol.g2d-menu-list', { role: 'menu', tabindex: -1, 'aria-label': frame.title }, entries)
  let active = Math.max(
    0,
    choices.findIndex((item) => item.current),
  )

  function move(by: number) {
    rows[active]!.removeAttribute('aria-current')
    active = (active + by + rows.length) % rows.length
    rows[active]!.setAttribute('aria-current', 'true')
    rows[active]!.scrollIntoView({ block: 'nearest' })
    announceText(choices[active]!.label)
  }

  function pick(at: number) {
    if (!choices[at]) return
    frame.onClose()
    choices[at].run!()
  }

  return {
    el: ProgramOverlay(frame, list),
    focus() {
      list.focus()
      move(0)
    },
    onKey({ id, action = id }) {
      if (action === 'up') move(-1)
      else if (action === 'down' || action === 'tab') move(1)
      else if (action === 'enter' || action === 'right') pick(active)
      else if (['esc', 'menu', 'left', 'del'].includes(action)) frame.onClose()
      else if (/^[1-9]$/.test(id)) pick(Number(id) - 1)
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
