import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type IconNode, iconButton, iconClose } from '../../../shell/ui/icons.ts'

/** The few elements that all the views are made of. */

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
