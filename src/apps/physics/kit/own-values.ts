import { fire, showValue } from '../../../shell/ui/text-field.ts'
import { follow, isFollower, isTravelling } from '../../../shell/undo/typing.ts'
import type { Controls } from './controls.ts'
import type { Fields, SettingsOf } from './fields.ts'

/**
 * What an example adds to the usual case belongs to it: with the second value that somebody types, it is again as one of `usual`
 * says. Who has typed one, or moves a slider, tries the example. `shown` gives the one that stands there; `left` is called
 * afterwards.
 */
export function leaveExample<F extends Fields>(
  lab: Pick<Controls<F>, 'assign' | 'watch'> & { settings: SettingsOf<F> },
  fields: { [Key in keyof F]?: HTMLElement },
  shown: () => Partial<SettingsOf<F>> | undefined,
  usual: readonly Partial<SettingsOf<F>>[],
  left: (isOfExample: (key: keyof F) => boolean) => void,
): void {
  const { settings } = lab
  const typed = new Set<keyof F>()
  let example: Partial<SettingsOf<F>> | undefined
  lab.watch(() => {
    const now = shown()
    if (!now) return
    example = now
    typed.clear()
  })
  for (const [key, field] of Object.entries(fields)) {
    whenTyped(field!, () => {
      typed.add(key)
      if (!example || typed.size < 2) return
      const before = { ...settings, ...example }
      example = undefined
      const isOfExample = (key: keyof F) => !typed.has(key) && settings[key] === before[key]
      const going = usual.filter((one) => Object.keys(one).every(isOfExample))
      lab.assign(Object.assign({}, ...going))
      left(isOfExample)
    })
  }
}

/** Whether the settings are those of an example. */
export const isShown = <Settings extends object>(settings: Settings, example: Partial<Settings>): boolean =>
  Object.entries(example).every(([key, value]) => settings[key as keyof Settings] === value)

/** Calls `take` with a field, or the one beside a slider, once it holds a value that somebody has typed. */
export function whenTyped(control: HTMLElement, take: (field: HTMLInputElement) => void): void {
  const field = valueField(control)
  let isTyped = false
  function hear() {
    // What is no plain number moves the slider later, or is refused.
    if (!isTyped || field.dataset.edited !== undefined) return
    isTyped = false
    take(field)
  }
  field.addEventListener('input', () => (isTyped = !isTravelling && !isFollower))
  field.addEventListener('change', hear)
  control.querySelector('[type=range]')?.addEventListener('input', hear)
}

/** Writes another value because of what was typed: a step back takes both. */
export function typeAlong(typed: HTMLElement, slider: HTMLElement, text: string): void {
  const field = valueField(slider)
  follow(typed, field, () => {
    showValue(field, text)
    fire(field, 'input')
    fire(field, 'change')
  })
}

const valueField = (control: HTMLElement) =>
  control.querySelector<HTMLInputElement>('.tg-sval, input:not([type=range])')!
