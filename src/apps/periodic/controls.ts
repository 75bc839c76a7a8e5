import { ELEMENT_PROPERTIES } from '../../domain/chemistry/elements/properties.ts'
import { boundControls, choiceList, type Option, type TextKey, textInput } from '../../kit/frames/controls.ts'
import { cycleFocus, scrollPane } from '../../kit/frames/focus.ts'
import { tgExamples } from '../../kit/frames/tool-parts.ts'
import { fire, isTextField } from '../../kit/keys.ts'
import type { MenuItem } from '../../kit/menu.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { type IconNode, iconButton } from '../../shell/ui/icons.ts'
import { selectOldValue } from '../../shell/writing/field.ts'

/** Makes controls that show the fields of a record, write into it, and then call `onChange`. */
export function bindControls<State extends object>(record: State, onChange: () => void) {
  type Key = TextKey<State>
  const { bind, sync } = boundControls<State, Key>(record)
  const text = (key: Key, label: string, placeholder = label, inputmode = 'text') =>
    bind(key, textInput(label, '', { class: 'pt-in', placeholder, inputmode }), onChange)
  return {
    /** Shows what was set in the record. */
    sync,
    text,
    number: (key: Key, label: string, placeholder = label) => text(key, label, placeholder, 'decimal'),
    select: (key: Key, label: string, options: readonly Option[]) =>
      bind(key, choiceList(label, options), onChange),
  }
}

/** A control, or a number with its unit, under a caption. */
export function periodicField(
  caption: string,
  control: HTMLElement | HTMLElement[],
  width?: 'short' | 'wide' | 'full',
): HTMLLabelElement {
  const isPair = Array.isArray(control)
  return h(
    'label.labelled',
    { dataset: { width: isPair ? 'pair' : (width ?? '') } },
    h('span', {}, caption),
    isPair ? h('.pt-pair', {}, control) : control,
  )
}

export const controlBar = (...fields: HTMLElement[]) => h('.pt-bar', {}, fields)

/** Shows the fields that belong to a choice at the end of a bar, in the place of the last one's. Each keeps what it holds. */
export function fieldsOfChoice(bar: HTMLElement): (fields: readonly HTMLElement[]) => void {
  let shown: readonly HTMLElement[] = []
  return (fields) => {
    // Whoever is writing in one of them goes on.
    if (fields.length && fields.every(({ parentElement }) => parentElement === bar)) return
    for (const field of shown) field.remove()
    bar.append(...fields)
    shown = fields
  }
}

export const iconAction = (icon: IconNode, title: string, onclick: () => void) =>
  Object.assign(iconButton(icon, title), { onclick })

export const plainOptions = (values: readonly string[]) => values.map((value): Option => [value, value])

export const PROPERTY_OPTIONS = ELEMENT_PROPERTIES.map(
  ({ k, rot, uni }): Option => [k, uni ? `${rot} (${uni})` : rot],
)

/** Sets a control as if the user had. */
export function setControl(control: HTMLInputElement | HTMLSelectElement, value: string): void {
  control.value = value
  fire(control, control instanceof HTMLSelectElement ? 'change' : 'input')
}

/** A submenu with the choices of a list. */
export const choicesEntry = (label: string, select: HTMLSelectElement): MenuItem => ({
  label,
  children: [...select.options].map(({ value, text }) => ({
    label: text,
    run: () => setControl(select, value),
  })),
})

/** Chips that put their text, or another, into a field. */
export const suggestionChips = (input: HTMLInputElement, chips: readonly Option[], name?: string) =>
  tgExamples(
    chips.map(([text, label]) => ({ label, run: () => setControl(input, text) })),
    name,
  )

/** The up and down keys as a direction, and 0 for any other. */
export const verticalStep = ({ action }: KeyEvent) => (action === 'up' ? -1 : action === 'down' ? 1 : 0)

/** Scrolls with up and down; false for any other key. */
export function scrollByKey(pane: HTMLElement, key: KeyEvent): boolean {
  const step = verticalStep(key)
  if (step) scrollPane(pane, step)
  return step !== 0
}

/** Left and right go from control to control, out of a text field once the caret is at that end. False when they did not. */
export function walkSideways(controls: readonly HTMLElement[], { action }: KeyEvent): boolean {
  if (action !== 'left' && action !== 'right') return false
  const left = document.activeElement
  if (
    isTextField(left) &&
    (action === 'left' ? left.selectionStart : left.value.length - left.selectionEnd!)
  ) {
    return false
  }
  // With the focus elsewhere, the first control is the one that the keys work.
  if (!controls.includes(left as HTMLElement)) controls[0]!.focus()
  cycleFocus(controls, action === 'left' ? -1 : 1)
  if (isTextField(document.activeElement)) selectOldValue(document.activeElement)
  return true
}
