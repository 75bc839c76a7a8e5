import { fireChoice, isTextField, type TextField } from '../ui/text-field.ts'
import { isSlider } from '../writing/slider.ts'

/** What a field held before something was written in it, and after. */
export interface Rewriting {
  was: string
  is: string
  /** How many signs of both stand behind the place where it was written. */
  behind: number
}

/** It names its field or choice as its user does: it is found again when its app has been mounted anew, and holds none back. */
export interface Rewritten extends Rewriting {
  name: string
  /** Its place among those on show that are called the same. */
  at: number
}

/** What a step was made with. */
export interface Written {
  /** The field or the choice that was used; none, where it was a button or a drawing. */
  control?: Rewritten
  /** What its app has set with it. */
  followers: Rewritten[]
  /** The app has refused the text: nothing of it is in the record. */
  isRefused?: boolean
}

/** None when the control is not on show. */
export function rewritten(control: HTMLElement, root: ParentNode, texts: Rewriting): Rewritten[] {
  const name = nameOf(control)
  const at = controlsNamed(name, root).indexOf(control)
  return at < 0 ? [] : [{ name, at, ...texts }]
}

export const findControl = (root: ParentNode, { name, at }: Rewritten): HTMLElement | undefined =>
  controlsNamed(name, root)[at]

/** What holds a text, or the number that a slider stands for. */
export const isPlainField = (element: unknown): element is TextField =>
  isTextField(element) || isSlider(element)

/** The list to choose from, the box to tick, or the buttons of which some are pressed, that an element belongs to. */
export function choiceAt(element: Element): HTMLElement | undefined {
  const control = element.closest('label')?.control ?? element
  if (control instanceof HTMLSelectElement || isTick(control)) return control
  const button = element.closest<HTMLElement>('[aria-pressed]') ?? undefined
  return button?.closest<HTMLElement>('[role=group]') ?? button
}

/** What a field holds, or how a choice stands. */
export function contentOf(control: HTMLElement): string {
  if (isTick(control)) return String(control.checked)
  if (control instanceof HTMLSelectElement || isPlainField(control)) return control.value
  return buttonsOf(control)
    .map(({ ariaPressed }) => ariaPressed)
    .join()
}

/** What all controls in an app hold, but for those that an animation moves. */
export const contentsIn = (root: ParentNode) =>
  new Map(controlsIn(root, ':not([data-played] *)').map((control) => [control, contentOf(control)]))

export const isChanged = (control: HTMLElement, was: Map<HTMLElement, string>): boolean =>
  contentOf(control) !== was.get(control)

/** Makes a choice as a person would. */
export function choose(choice: HTMLElement, value: string): void {
  if (choice instanceof HTMLSelectElement) {
    choice.value = value
    fireChoice(choice)
  } else if (isTick(choice)) choice.click()
  else {
    const wanted = value.split(',')
    const others = buttonsOf(choice).filter(({ ariaPressed }, at) => wanted[at] && ariaPressed !== wanted[at])
    // One that takes the place of another releases it.
    const next = others.find(({ ariaPressed }) => ariaPressed !== 'true') ?? others[0]
    next?.click()
  }
}

const isTick = (element: Element): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.type === 'checkbox'

const buttonsOf = (choice: HTMLElement) =>
  choice.ariaPressed ? [choice] : [...choice.querySelectorAll<HTMLElement>('[aria-pressed]')]

/** What its user calls it. */
export const nameOf = (control: HTMLElement): string =>
  control.ariaLabel ?? (control as HTMLInputElement).labels?.[0]?.textContent ?? control.title

const CONTROLS = ':is(input, textarea, select, [role=group], [aria-pressed])'
const controlsIn = (root: ParentNode, which = '') => [...root.querySelectorAll<HTMLElement>(CONTROLS + which)]

const controlsNamed = (name: string, root: ParentNode) =>
  controlsIn(root).filter((control) => nameOf(control) === name && control.checkVisibility())
