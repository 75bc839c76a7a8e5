import '../../styles/kit.css'
import { type Attributes, type Child, type Children, ElementBuilder as h } from '../../shell/ui/dom.ts'
import { fire, showValue } from '../../shell/ui/text-field.ts'
import { isTextField } from '../keys.ts'
import { markFault } from './answer.ts'
import type { Option } from './options.ts'
import { writtenMath } from './written-math.ts'

export type { Child, Children } from '../../shell/ui/dom.ts'
export { type Option, optionsOf } from './options.ts'

/** The fields of a state record that a text input can write. */
export type TextKey<State> = {
  [Key in keyof State]-?: State[Key] extends string | undefined ? Key : never
}[keyof State] &
  string

/** Hands the text of a field to a reader. */
export type ReadField<State> = <Value>(key: TextKey<State>, reader: (text: string) => Value) => Value

/**
 * Sees to it that the text fields inside `root` tell of each edit once. After Enter has told of one, browsers tell of it again
 * when the field is left; and of none, when it then holds what it did before Enter. The answer knows whether a field holds an
 * edit that nobody has been told of.
 */
export function tellEditsOnce(root: HTMLElement): (field: Element) => boolean {
  const edited = new WeakSet<EventTarget>()
  const told = new WeakMap<EventTarget, string>()
  root.addEventListener('input', ({ target }) => edited.add(target!), true)
  root.addEventListener(
    'change',
    (event) => {
      const { target, isTrusted } = event
      if (isTextField(target)) {
        if (isTrusted && !edited.has(target)) event.stopImmediatePropagation()
        told.set(target, target.value)
      }
      edited.delete(target!)
    },
    true,
  )
  root.addEventListener(
    'focusout',
    ({ target }) => {
      if (!isTextField(target) || !edited.has(target)) return
      if (told.has(target) && told.get(target) !== target.value) fire(target, 'change')
    },
    true,
  )
  return (field) => edited.has(field)
}

/** A control whose value its owner can change too; `set` tells nobody. */
export type Settable<Value, El = HTMLLabelElement> = El & { set(value: Value): void }

/** What keeps the browser from improving on mathematics. */
const PLAIN_TEXT = { autocomplete: 'off', autocapitalize: 'off', spellcheck: 'false' }

/**
 * One family of controls serves every app. The common style classes dress them; a frame adds names of its own (`tg-in`,
 * `lgk-field`), by which its keys and its tests find them.
 */
export type Dress = 'tg' | 'nx' | 'lgk'

export function dressed<El extends Element>(element: El, ...names: string[]): El {
  element.classList.add(...names)
  return element
}

/** A control under its label. Of x = 2 in a field that is called x, the 2 is taken. */
export function labelled(label: Child, control: Children, dress?: Dress): HTMLLabelElement {
  const name = h('span', { class: dress && `${dress}-lab` }, label)
  const el = h('label.labelled', { class: dress && `${dress}-field` }, name, control)
  const take = ({ target }: Event) => {
    const value = isTextField(target) && valueNamed(name.textContent, target.value)
    if (!value) return
    showValue(target as HTMLInputElement, value)
    // In this order it belongs to what was typed, and is no step of its own.
    for (const type of ['beforeinput', 'input'] as const) fire(target as HTMLInputElement, type)
  }
  el.addEventListener('change', take, true)
  return el
}

/**
 * What a text such as a₁ = 5 gives the field with that name, which ends its label: «lado a», «en x =», «R (Ω)». Not y = 2x for
 * a relation «en x, y», nor 2 = x + y for «Recta 2»: those are equations.
 */
function valueNamed(label: string, text: string): string | undefined {
  const plain = (name = '') => name.normalize('NFKC').replace('_', '')
  const [, name] = /(?:^|[^,\s] )(\S+?) *[=→]?(?: *\(.*)?$/s.exec(label) ?? []
  const [, typed, value] = /^\s*(\d*\p{L}[^\s=→]*)\s*[=→]\s*([-−+√π\d.,([{][^=→]*)$/u.exec(text) ?? []
  return plain(typed) === plain(name) ? value : undefined
}

/** A line of text, or with `rows` an area. `name` is the accessible one, where no label stands around it. */
export function textInput(
  name: string | null,
  value: unknown,
  attributes: Attributes = {},
): HTMLInputElement {
  const given = { 'aria-label': name, ...PLAIN_TEXT, ...attributes }
  const input = attributes.rows ? h('textarea.field', given) : h('input.field', { type: 'text', ...given })
  // As a property, not as an attribute: the caret then stands at the end.
  return Object.assign(input as HTMLInputElement, { value: String(value ?? '') })
}

/** A list to choose from. */
export const choiceList = (
  name: string | null,
  options: readonly Option[],
  current?: string,
  attributes: Attributes = {},
): HTMLSelectElement =>
  h('select.field', { 'aria-label': name, ...attributes }, optionElements(options, current))

/** The options of a list, the current one chosen. */
export function optionElements(options: readonly Option[], current?: string): HTMLOptionElement[] {
  return options.map(([value, label]) => h('option', { value, selected: value === current }, label))
}

/** Gives a list its options, if they are not those that it has, and its choice. */
export function showOptions(
  select: HTMLSelectElement,
  options: readonly Option[],
  value = select.value,
): void {
  const shown = [...select.options].map(({ value, text }) => [value, text])
  if (String(shown) !== String(options)) select.replaceChildren(...optionElements(options))
  select.value = value
}

/** A click turns what was seen, also where it ends the edit of a field that ticks this box or unticks it. */
export function checkBox(
  label: string,
  ticked: boolean,
  onChange: (ticked: boolean) => void,
): Settable<boolean> {
  const input = h('input', { type: 'checkbox', checked: ticked })
  const el = h('label.check', {}, input, h('span', {}, writtenMath(label)))
  let seen: boolean | undefined
  el.addEventListener('pointerdown', () => (seen = input.checked))
  el.addEventListener('keydown', () => (seen = undefined))
  input.addEventListener('change', () => {
    if (seen !== undefined) input.checked = !seen
    seen = undefined
    onChange(input.checked)
  })
  return Object.assign(el, { set: (checked: boolean) => void Object.assign(input, { checked }) })
}

/** A button with a text, or with an icon before it. */
export const textButton = (
  label: Children,
  run: () => unknown,
  { primary, ...attributes }: Attributes & { primary?: boolean } = {},
): HTMLButtonElement =>
  h(
    primary ? 'button.btn.primary' : 'button.btn',
    { type: 'button', onclick: () => run(), ...attributes },
    label,
  )

/** Buttons of which one is pressed, and the style classes of their group and of each. */
export function segmentedControl<Value extends string>(
  label: string,
  options: readonly Option<Value>[],
  current: Value,
  onChange: (value: Value) => void,
  [group, button]: readonly [group: string, button?: string] = ['segmented'],
): Settable<Value, HTMLElement> {
  const buttons = options.map(([value, name]) => {
    const onclick = () => {
      set(value)
      onChange(value)
    }
    return h('button', { type: 'button', class: button, onclick }, name)
  })
  function set(chosen: Value) {
    for (const [at, [value]] of options.entries()) buttons[at]!.ariaPressed = String(value === chosen)
  }
  set(current)
  return Object.assign(h('div', { class: group, role: 'group', 'aria-label': label }, ...buttons), { set })
}

export const heading = (text: string): HTMLElement => h('h3.heading', {}, text)

/** A section that its title opens and closes. */
export const fold = (title: string, open: boolean, ...children: Children[]): HTMLDetailsElement =>
  h('details.fold', { open }, h('summary', {}, title), ...children)

export type Control = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

/** Controls that show the texts of `state` and write into it what is typed or chosen there. */
export function boundControls<State extends object, Key extends TextKey<State>>(state: State) {
  const inputs = {} as Record<Key, Control>
  const show = (key: Key) => showValue(inputs[key], (state[key] as string | undefined) ?? '')
  return {
    inputs,
    /** `onWrite` is told of every letter, and of every choice. */
    bind<El extends Control>(key: Key, control: El, onWrite?: () => void): El {
      inputs[key] = control
      show(key)
      const told = control instanceof HTMLSelectElement ? 'change' : 'input'
      // A choice stands in the state before its `change`, at which the form may show its state anew.
      for (const type of new Set(['input', told])) {
        control.addEventListener(type, () => {
          state[key] = control.value as State[Key]
          if (type === told) onWrite?.()
        })
      }
      return control
    },
    /** Hands a field's text to a reader, and marks the field when that fails. */
    read<Value>(key: Key, reader: (text: string) => Value): Value {
      const fail = (error: unknown): never => {
        if (inputs[key]) markFault(inputs[key])
        throw error
      }
      try {
        const value = reader(state[key] as string)
        return value instanceof Promise ? (value.catch(fail) as Value) : value
      } catch (error) {
        return fail(error)
      }
    },
    /** Shows values that were set in the state. */
    sync: () => (Object.keys(inputs) as Key[]).forEach(show),
  }
}
