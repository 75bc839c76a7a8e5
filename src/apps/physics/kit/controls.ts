import { formatDecimal } from '../../../domain/physics/electricity/electric-values.ts'
import { clamp } from '../../../engines/numeric/clamp.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { tgCheckbox, tgSegmented, tgSelect, tgSlider, tgTextField } from '../../../kit/frames/tool-parts.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { reachOf } from '../../../kit/slider-value.ts'
import type { Fields, Named, Ranged, SettingsOf } from './fields.ts'

type KeysOf<Record, Value> = { [Key in keyof Record]: Record[Key] extends Value ? Key : never }[keyof Record]
type TextKey<F extends Fields> = KeysOf<SettingsOf<F>, string>
type NamedKey<F extends Fields> = KeysOf<F, { options: readonly Option[] }>
/** Without `options`, all of the field's. */
type ChoiceControl<F extends Fields, El> = (
  key: NamedKey<F>,
  label: string,
  onChange: () => void,
  options?: readonly Option[],
) => El
type Limits<F extends Fields> = {
  [Key in KeysOf<SettingsOf<F>, number>]?: () => readonly [least: number, most: number]
}
type Entry = { label: string; run(): void }

/** Controls that are tied to a field: each writes it and saves, and then calls its `onChange`. Build them once. */
export interface Controls<F extends Fields> {
  slider(
    key: KeysOf<F, Ranged>,
    label: string,
    onChange: () => void,
    format?: (value: number) => string,
    meant?: (shown: number) => number,
  ): HTMLLabelElement
  checkbox(key: KeysOf<SettingsOf<F>, boolean>, label: string, onChange: () => void): HTMLLabelElement
  segmented: ChoiceControl<F, HTMLElement>
  select: ChoiceControl<F, HTMLLabelElement>
  textField(
    key: TextKey<F>,
    label: string,
    onChange: () => void,
    options?: Parameters<typeof tgTextField>[3],
  ): HTMLLabelElement
  /** Writes fields as an example or a drag does, saves, and lets the controls show them. Calls no `onChange`. */
  assign(changes: Partial<SettingsOf<F>>): void
  /** For a menu or a row of examples: writes fields in the same way, and then calls `onChange`. */
  entry(label: string, changes: Partial<SettingsOf<F>>, onChange: () => void): Entry
  /** The entry of the menu that repeats the choices of a field. */
  choices(key: NamedKey<F>, label: string, onChange: () => void): { label: string; children: Entry[] }
  /**
   * Keeps numbers within limits that other fields set. What somebody has set comes back when it can; meanwhile its slider says
   * that this is the most, or the least. Of two that limit each other, the one that was set last stays.
   */
  limit(limits: Limits<F>): void
  /** The value of a limited number as somebody has set it. */
  wanted(key: keyof Limits<F>): number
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
  const limits: Limits<F> = {}
  const wanted: Partial<Record<keyof F, number>> = {}

  /** All the others follow, for a text may depend on another field. The control in use is left alone, unless it is limited. */
  function write(changes: object, source?: HTMLElement) {
    Object.assign(settings, changes)
    keepLimits(changes)
    persist()
    const isTaken = Object.entries(changes).every(([key, value]) => settings[key as keyof F] === value)
    for (const [el, follow] of followers) if (el !== source || !isTaken) follow()
    for (const follow of watchers) follow()
  }

  function keepLimits(changes: object) {
    const isSet = (key: string) => key in changes
    const keys = Object.keys(limits) as (keyof Limits<F> & string)[]
    for (const key of keys.toSorted((a, b) => Number(isSet(a)) - Number(isSet(b)))) {
      const value = settings[key] as number
      if (isSet(key)) wanted[key] = value
      Object.assign(settings, { [key]: clamp(wanted[key] ?? value, ...limits[key]!()) })
    }
  }

  function watch(follow: () => void) {
    watchers.push(follow)
    follow()
  }

  function bind<Value, El extends HTMLElement = HTMLLabelElement>(
    key: keyof F,
    onChange: () => void,
    make: (value: Value, changed: (value: Value) => void) => El & { set(value: Value, wanted?: Value): void },
  ): El {
    const control = make(settings[key] as Value, (value) => {
      write({ [key]: value }, control)
      onChange()
    })
    followers.set(control, () => control.set(settings[key] as Value, wanted[key] as Value))
    return control
  }

  const choicesOf = (key: keyof F) => (fields[key] as Named<string>).options
  const entry: Controls<F>['entry'] = (label, changes, onChange) => ({
    label,
    run() {
      write(changes)
      onChange()
    },
  })

  return {
    slider(key, label, onChange, format = (value) => formatDecimal(value, 6), meant) {
      const { min, max, step, reach } = fields[key] as Ranged
      const control = bind<number>(key, onChange, (value, changed) =>
        tgSlider(label, value, min, max, step, changed, format, meant, reach),
      )
      const field = control.querySelector('.tg-sval')!
      const reaches = reachOf.get(field)!
      const most = () => limits[key]?.()[1] ?? Number.POSITIVE_INFINITY
      reachOf.set(field, (number) => reaches(number) && (meant?.(number) ?? number) <= most())
      return control
    },
    checkbox: (key, label, onChange) =>
      bind<boolean>(key, onChange, (value, changed) => tgCheckbox(label, value, changed)),
    segmented: (key, label, onChange, options = choicesOf(key)) =>
      bind<string, HTMLElement>(key, onChange, (value, changed) =>
        tgSegmented<string>(label, options, value, changed),
      ),
    select: (key, label, onChange, options = choicesOf(key)) =>
      bind<string>(key, onChange, (value, changed) => tgSelect<string>(label, options, value, changed)),
    textField: (key, label, onChange, options) =>
      bind<string>(key, onChange, (value, changed) => tgTextField(label, value, changed, options)),
    assign: (changes) => write(changes),
    entry,
    choices: (key, label, onChange) =>
      optionsMenu(label, choicesOf(key), (value) => {
        write({ [key]: value })
        onChange()
      }),
    limit(added) {
      Object.assign(limits, added)
      for (const key of Object.keys(added) as (keyof F)[]) wanted[key] = settings[key] as number
      write({})
    },
    wanted: (key) => wanted[key]!,
    watch,
    showWhen(holds, el) {
      watch(() => el.toggleAttribute('hidden', !holds()))
      return el
    },
  }
}
