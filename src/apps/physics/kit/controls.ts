import { formatDecimal } from '../../../domain/physics/electricity/electric-values.ts'
import type { Option, Settable } from '../../../kit/frames/controls.ts'
import { between, type Schema, type Shape, type StateOf } from '../../../kit/frames/schema.ts'
import { tgCheckbox, tgSegmented, tgSelect, tgSlider, tgTextField } from '../../../kit/frames/tool-parts.ts'

/** What a tab saves: the fields of `saved.record`, with `ranged` for those that a slider sets. */
export type Fields = { readonly [field: string]: Shape }
export type SettingsOf<F extends Fields> = { -readonly [Key in keyof F]: StateOf<F[Key]> }

export type Ranged = Schema<number> & { min: number; max: number; step: number }

/** A number with its range said once, for the check of what was saved and for its slider. */
export const ranged = (initial: number, min: number, max: number, step: number): Ranged =>
  Object.assign(between(initial, min, max), { min, max, step })

/** The nearest value that the slider of a field can take: for what is dragged in a scene. */
export function snapTo({ min, max, step }: Ranged, value: number): number {
  return Math.min(max, Math.max(min, Number((Math.round(value / step) * step).toPrecision(12))))
}

type KeysOf<Record, Value> = { [Key in keyof Record]: Record[Key] extends Value ? Key : never }[keyof Record]
type TextKey<F extends Fields> = KeysOf<SettingsOf<F>, string>
type Choices<F extends Fields, Key extends keyof F> = readonly Option<SettingsOf<F>[Key] & string>[]

/** Controls that are tied to a field: each writes it and saves, and then calls its `onChange`. Build them once. */
export interface Controls<F extends Fields> {
  slider(
    key: KeysOf<F, Ranged>,
    label: string,
    onChange: () => void,
    format?: (value: number) => string,
  ): HTMLElement
  checkbox(key: KeysOf<SettingsOf<F>, boolean>, label: string, onChange: () => void): HTMLElement
  segmented<Key extends TextKey<F>>(
    key: Key,
    label: string,
    options: Choices<F, Key>,
    onChange: () => void,
  ): HTMLElement
  select<Key extends TextKey<F>>(
    key: Key,
    label: string,
    options: Choices<F, Key>,
    onChange: () => void,
  ): HTMLElement
  textField(
    key: TextKey<F>,
    label: string,
    onChange: () => void,
    options?: Parameters<typeof tgTextField>[3],
  ): HTMLElement
  /** Writes fields as an example or a drag does, saves, and lets the controls show them. Calls no `onChange`. */
  assign(changes: Partial<SettingsOf<F>>): void
  /** Calls `follow` now and after every change: for a control of the tab's own that must keep up with the fields. */
  watch(follow: () => void): void
  /** Shows an element only while the condition holds. */
  showWhen<El extends HTMLElement>(holds: () => boolean, el: El): El
}

/** A tab gets these from its `Lab`; one with records inside its record binds each of them here. */
export function bindControls<F extends Fields>(
  fields: F,
  settings: SettingsOf<F>,
  persist: () => void,
): Controls<F> {
  const followers = new Map<HTMLElement, () => void>()
  const watchers: (() => void)[] = []

  /** All the others follow, for a text may depend on another field. The control in use is left alone. */
  function write(changes: object, source?: HTMLElement) {
    Object.assign(settings, changes)
    persist()
    for (const [el, follow] of followers) if (el !== source) follow()
    for (const follow of watchers) follow()
  }

  function watch(follow: () => void) {
    watchers.push(follow)
    follow()
  }

  function bind<Value>(
    key: keyof F,
    onChange: () => void,
    make: (value: Value, changed: (value: Value) => void) => Settable<Value, HTMLElement>,
  ): HTMLElement {
    const control = make(settings[key] as Value, (value) => {
      write({ [key]: value }, control)
      onChange()
    })
    followers.set(control, () => control.set(settings[key] as Value))
    return control
  }

  return {
    slider(key, label, onChange, format = (value) => formatDecimal(value, 6)) {
      const { min, max, step } = fields[key] as Ranged
      return bind<number>(key, onChange, (value, changed) =>
        tgSlider(label, value, min, max, step, changed, format),
      )
    },
    checkbox: (key, label, onChange) =>
      bind<boolean>(key, onChange, (value, changed) => tgCheckbox(label, value, changed)),
    segmented: (key, label, options, onChange) =>
      bind<string>(key, onChange, (value, changed) => tgSegmented<string>(label, options, value, changed)),
    select: (key, label, options, onChange) =>
      bind<string>(key, onChange, (value, changed) => tgSelect<string>(label, options, value, changed)),
    textField: (key, label, onChange, options) =>
      bind<string>(key, onChange, (value, changed) => tgTextField(label, value, changed, options)),
    assign: (changes) => write(changes),
    watch,
    showWhen(holds, el) {
      watch(() => el.toggleAttribute('hidden', !holds()))
      return el
    },
  }
}
