/** Controls that write one section of the saved state. */

import { listItems } from '../../../engines/text/items.ts'
import { numeralNotes } from '../../../engines/tree/number-marks.ts'
import { dressed, type Settable, type TextKey } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { tgCheckbox, tgError, tgExampleList, tgNote, tgTextField } from '../../../kit/frames/tool-parts.ts'
import type { MenuItem, Submenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { enterField } from '../../../shell/writing/field.ts'
import type { Point } from '../analysis/tracers.ts'
import { Refusal, readerOf } from './reading.ts'

export type Field = Settable<string> & { control: HTMLInputElement }

interface FieldOptions {
  size?: 'wide' | 'half' | 'narrow'
  placeholder?: string
  /** What holds while it is empty: an answer then begins with it. */
  empty?: string
  /** An edit has ended. */
  onChange?(): void
}

type FlagKey<Section> = { [Key in keyof Section]: Section[Key] extends boolean ? Key : never }[keyof Section]

export type Controls = ReturnType<typeof controlsFor>

export function controlsFor<Section extends object>(section: Section, persist: () => void) {
  const fields = new Map<string, Field>()
  /** The texts that the answer on the screen belongs to. */
  let answered: Section = { ...section }
  function write(key: keyof Section, value: unknown) {
    Object.assign(section, { [key]: value })
    persist()
  }
  return {
    text(
      caption: string,
      key: TextKey<Section>,
      { size = 'wide', empty, placeholder = empty, onChange }: FieldOptions = {},
    ): Field {
      const take = (text: string) => {
        write(key, text)
        field.control.toggleAttribute('data-edited', text !== answered[key])
      }
      const options = { wide: size === 'wide', placeholder, live: true }
      const field = tgTextField(caption, section[key] as string, take, options) as Field
      saidAs(field, { empty })
      if (size !== 'wide') field.classList.add(`ode-${size}`)
      field.control.addEventListener('change', () => onChange?.())
      fields.set(key, field)
      return field
    },
    check: (label: string, key: FlagKey<Section>, onChange: () => void) =>
      tgCheckbox(label, section[key] as boolean, (ticked) => {
        write(key, ticked)
        onChange()
      }),
    /** Changes the section, and the text fields with it. */
    load(values: Partial<Section>) {
      Object.assign(section, values)
      for (const [key, field] of fields) field.set(section[key as TextKey<Section>] as string)
      persist()
    },
    /** An answer to what the fields say now is on its way. */
    settle() {
      answered = { ...section }
      for (const { control } of fields.values()) control.removeAttribute('data-edited')
    },
    /** The field that an error is about, if it is about one. */
    atFault: (error: Error) => (error instanceof Refusal ? fields.get(error.field) : undefined),
  }
}

export const examplesSelect = (menu: Submenu) => dressed(tgExampleList(menu), 'ode-half')

/** `first` gives the field that matters most. */
export const focusMenu = (first: () => Field | undefined, plane: { focus(): void }): MenuItem[] => [
  {
    label: 'Escribir en el primer campo',
    run() {
      const field = first()
      if (field) enterField(field.control)
    },
  },
  { label: 'Mover el plano', run: plane.focus },
]

/** A tap on the plane, for the keypad. */
export function pointField(onPoint: (point: Point) => void): HTMLElement {
  const typed = { point: '' }
  const read = readerOf(typed)
  const problem = h('div')
  const controls = controlsFor(typed, () => {})
  const field = controls.text('Trazar por el punto (x, y)', 'point', {
    size: 'half',
    placeholder: '1, 0.5',
    onChange: add,
  })
  function add() {
    problem.replaceChildren()
    if (!typed.point) return
    try {
      const point = read.numbers('point', 'coordenada')
      if (point.length !== 2) read.refuse('point', 'Un punto lleva dos coordenadas: x, y.')
      // The field is emptied, and the point may lie out of sight.
      problem.append(...numeralNotes(listItems(typed.point)).map(tgNote))
      controls.load({ point: '' })
      onPoint(point as Point)
    } catch (error) {
      problem.append(tgError((error as Error).message, field))
    }
  }
  return h('.ode-half', {}, field, problem)
}
