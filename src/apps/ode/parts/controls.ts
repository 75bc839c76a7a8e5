/** Controls that write one section of the saved state, and the readers of what they hold. */

import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { enclosed } from '../../../engines/text/brackets.ts'
import { splitTopLevel } from '../../../engines/text/command-bridge.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { markFault } from '../../../kit/frames/answer.ts'
import { choiceList, type TextKey } from '../../../kit/frames/controls.ts'
import { tgCheckbox, tgError, tgTextField } from '../../../kit/frames/tool-parts.ts'
import type { MenuItem, Submenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Point } from '../analysis/tracers.ts'

export type Field = ReturnType<typeof odeTextField>

/** A field and its readers, which mark it and throw the sentence to show when its text will not do. */
function odeTextField(
  caption: string,
  text: string,
  { size = 'wide', placeholder, onInput, onChange }: FieldOptions & { onInput?(text: string): void },
) {
  const el = tgTextField(caption, text, (typed) => onInput?.(typed), {
    wide: size === 'wide',
    placeholder,
    live: true,
  })
  if (size !== 'wide') el.classList.add(`ode-${size}`)
  const input = el.querySelector('input')!
  input.addEventListener('change', () => onChange?.())
  function refuse(sentence: string): never {
    markFault(el)
    throw new Error(sentence)
  }
  const numberIn = (typed: string, name: string) =>
    readNumber(typed) ??
    refuse(typed.trim() ? `${name}: «${typed.trim()}» no es un número válido.` : `Falta ${name}.`)
  return {
    el,
    input,
    refuse,
    focus: () => input.focus(),
    formula(variables: string[], typed = input.value): Formula {
      const formula = readFormula(typed, variables)
      return formula.ok ? formula : refuse(formula.error)
    },
    number: (name: string) => numberIn(input.value, name),
    /** Between semicolons, commas are decimal. */
    numbers(name: string): number[] {
      const list = enclosed(input.value.trim()) ?? input.value
      const pieces = splitTopLevel(list, list.includes(';') ? ';' : ',').filter((piece) => piece.trim())
      return pieces.map((piece) => numberIn(piece, name))
    },
  }
}

interface FieldOptions {
  size?: 'wide' | 'half' | 'narrow'
  placeholder?: string
  /** An edit has ended. */
  onChange?(): void
}

type FlagKey<Section> = { [Key in keyof Section]: Section[Key] extends boolean ? Key : never }[keyof Section]

export function controlsFor<Section extends object>(section: Section, persist: () => void) {
  const fields: [TextKey<Section>, Field][] = []
  function write(key: keyof Section, value: unknown) {
    Object.assign(section, { [key]: value })
    persist()
  }
  return {
    text(caption: string, key: TextKey<Section>, options: FieldOptions = {}): Field {
      const field = odeTextField(caption, section[key] as string, {
        ...options,
        onInput: (text) => write(key, text),
      })
      fields.push([key, field])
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
      for (const [key, { el }] of fields) el.set(section[key] as string)
      persist()
    },
  }
}

/** The examples of a menu as a list. It stays on the one chosen while it has the focus, so that the arrows can go through them all. */
export function examplesSelect({ children }: Submenu): HTMLSelectElement {
  const names = ['Ejemplos…', ...children.map(({ label }) => label)]
  const options = names.map((name) => [name, name] as const)
  const select = choiceList('Ejemplos', options, undefined, { class: 'ode-half' })
  const reset = () => Object.assign(select, { selectedIndex: 0 })
  select.addEventListener('blur', reset)
  select.addEventListener('change', () => {
    children[select.selectedIndex - 1]?.run()
    if (document.activeElement !== select) reset()
  })
  return select
}

export const focusMenu = (focusInput: () => void, plane: { focus(): void }): MenuItem[] => [
  { label: 'Escribir en el primer campo', run: focusInput },
  { label: 'Mover el plano', run: plane.focus },
]

/** A tap on the plane, for the keypad. */
export function pointField(onPoint: (point: Point) => void): HTMLElement {
  const problem = h('div')
  const field = odeTextField('Trazar por el punto (x, y)', '', {
    size: 'half',
    placeholder: '1, 0.5',
    onChange: add,
  })
  function add() {
    problem.replaceChildren()
    if (!field.input.value.trim()) return
    try {
      const point = field.numbers('coordenada')
      if (point.length !== 2) field.refuse('Un punto lleva dos coordenadas: x, y.')
      field.el.set('')
      onPoint(point as Point)
    } catch (error) {
      problem.append(tgError((error as Error).message))
    }
  }
  return h('.ode-half', {}, field.el, problem)
}
