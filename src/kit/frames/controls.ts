import '../../styles/kit.css'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { isTextField } from '../keys.ts'

export type Child = Node | string | number | boolean | null | undefined
/** What the builders take: lists are flattened, absent and false entries left out. */
export type Children = Child | Child[]

/** The fields of a state record that a text input can write. */
export type TextKey<State> = {
  [Key in keyof State]-?: State[Key] extends string | undefined ? Key : never
}[keyof State] &
  string

/** A choice: what is stored, and what is shown. */
export type Option<Value extends string = string> = readonly [value: Value, label: string]

/** The choices of a list, from the labels of their values. */
export const optionsOf = <Value extends string, Label = string>(labels: Record<Value, Label>) =>
  Object.entries(labels) as [Value, Label][]

/**
 * Sees to it that the text fields inside `root` tell of each edit once: browsers tell of one again when the field is left,
 * after Enter has told of it. The answer knows whether a field holds an edit that nobody has been told of.
 */
export function tellEditsOnce(root: HTMLElement): (field: Element) => boolean {
  const edited = new WeakSet<EventTarget>()
  root.addEventListener('input', ({ target }) => edited.add(target!), true)
  root.addEventListener(
    'change',
    (event) => {
      const repeated = event.isTrusted && isTextField(event.target) && !edited.has(event.target)
      if (repeated) event.stopImmediatePropagation()
      edited.delete(event.target!)
    },
    true,
  )
  return (field) => edited.has(field)
}

/** A control whose value its owner can change too; `set` tells nobody. */
export type Settable<Value, El = HTMLLabelElement> = El & { set(value: Value): void }

/** Buttons of which one is pressed. */
export function segmentedControl<Value extends string>(
  { group, button }: { group: string; button: string },
  label: string,
  options: readonly Option<Value>[],
  current: Value,
  onChange: (value: Value) => void,
): Settable<Value, HTMLElement> {
  const buttons = options.map(([value, name]) => {
    const onclick = () => {
      set(value)
      onChange(value)
    }
    return h(`button.${button}`, { type: 'button', onclick }, name)
  })
  function set(chosen: Value) {
    for (const [at, [value]] of options.entries()) buttons[at]!.ariaPressed = String(value === chosen)
  }
  set(current)
  return Object.assign(h(`div.${group}`, { role: 'group', 'aria-label': label }, ...buttons), { set })
}

/** The options of a list, the current one chosen. */
export function optionElements(options: readonly Option[], current?: string): HTMLOptionElement[] {
  return options.map(([value, label]) => h('option', { value, selected: value === current }, label))
}

/** What keeps the browser from improving on mathematics. */
export const PLAIN_TEXT = { autocomplete: 'off', autocapitalize: 'off', spellcheck: 'false' }
