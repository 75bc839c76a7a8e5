/** Nothing that was typed for the last problem counts in the next one. */

import { fire, showValue } from '../../shell/ui/text-field.ts'
import { follow, isTravelling } from '../../shell/undo/typing.ts'
import { isExample } from '../../shell/writing/examples.ts'
import { type Field, isField } from '../../shell/writing/field.ts'
import {
  isDoubtful,
  isOfThisProblem,
  isWrittenLast,
  isWrittenOver,
  noteDoubt,
} from '../../shell/writing/problem.ts'

/** A field or a list, or the label around it. */
export type FormField = Field | HTMLSelectElement | HTMLLabelElement

export const controlOf = (field: FormField): Field | HTMLSelectElement =>
  field instanceof HTMLLabelElement ? (field.control as HTMLInputElement) : field

/**
 * What a field holds belongs to what stands in others, its owners, as an interval to its function: it goes when another function
 * is written over that one, and comes back with the first one. It stays where a sign of that is corrected, or where it was written for
 * the same problem before. The form hears it as if it had been typed, together with the owner's text. What an app itself puts into a
 * form, as an example does, belongs together; it sets all of it.
 */
export function belongsTo<Belonging extends FormField>(
  belonging: Belonging,
  ...owners: readonly FormField[]
): Belonging {
  const field = controlOf(belonging) as HTMLInputElement
  const controls = owners.map(controlOf)
  const owned = () => JSON.stringify(controls.map(({ value }) => value))
  let known = { owned: '', text: '' }
  /** What stood there when the owner was begun, and what its new text has left of that. */
  let [standing, left] = ['', '']
  /** The owner's text is written anew, not corrected. */
  let isAnother = false
  let wasExample = false

  function look() {
    standing = left = field.value
    wasExample = isField(field) && isExample(field)
    if (standing) known = { owned: owned(), text: standing }
    // Something else was written since: what stood there is of an earlier problem.
    else if (!controls.some(isWrittenLast)) known = { owned: '', text: '' }
  }
  for (const owner of controls) {
    function begin() {
      look()
      isAnother = false
    }
    owner.addEventListener('focusin', begin)
    owner.addEventListener('beforeinput', () => {
      if (!isField(owner) || !isWrittenOver(owner)) return
      // After Enter, the next text is written over the last one.
      if (owner.value && !isAnother) look()
      isAnother = true
    })
    // Whatever is chosen in a list is another.
    const isOver = () => isAnother || !isField(owner)
    function fitting() {
      if (field.value !== left) standing = field.value
      // On the way to 1A stands a 1, to which base 16 need not belong.
      left = fits.get(field)?.(standing, wasExample) ? standing : emptyOf(field)
      return left
    }
    function text() {
      if (isOfThisProblem(field)) return field.value
      if (owned() === known.owned) return known.text
      return isOver() ? fitting() : field.value
    }
    writeAlong(owner, () => [[field, text()]], begin)
  }
  return belonging
}

/**
 * What belongs to another field stays there also with another text in that, as long as `holds` says that it can belong to it: base
 * 16 to 1A, but base 2 not to 45. An example's value may belong to the example alone.
 */
export function whileItFits<Belonging extends FormField>(
  belonging: Belonging,
  holds: (own: string, isExample: boolean) => boolean,
): Belonging {
  fits.set(controlOf(belonging), holds)
  return belonging
}

const fits = new WeakMap<Element, (own: string, isExample: boolean) => boolean>()

/** What went with its owner's text, or as one too many, though it may have been written for this problem. */
export const lost = new WeakMap<Element, string>()

/** A list says nothing with its first choice. */
const emptyOf = (field: HTMLInputElement | HTMLSelectElement) =>
  field instanceof HTMLSelectElement ? field.options[0]!.value : ''

/**
 * Of these fields only so many are given, as three data of a triangle: what is written last counts, and one more empties the
 * field that was written longest ago. An example's go first.
 */
export function onlyLatest(most: number | (() => number), ...given: readonly FormField[]): void {
  const fields = given.map(controlOf) as HTMLInputElement[]
  let written: HTMLInputElement[] = []
  const isGiven = ({ value }: HTMLInputElement) => value.trim() !== ''
  for (const field of fields) {
    const note = () => {
      // What comes back is as old as it was. An empty one that its form fills in later was written by nobody.
      if (!isTravelling)
        written = [...written.filter((one) => one !== field), ...(isGiven(field) ? [field] : [])]
    }
    field.addEventListener('input', note, true)
    writeAlong(field, () => {
      const surplus = surplusOf(fields.filter(isGiven), written, typeof most === 'number' ? most : most())
      const others = fields.filter((one) => one !== field && isOfThisProblem(one))
      if (surplus.some((old) => others.includes(old))) noteDoubt(others)
      return surplus.map((old) => [old, ''])
    })
  }
}

/** Those of the given ones that no longer count. `written` are in the order in which they were. */
export function surplusOf<Given>(given: readonly Given[], written: readonly Given[], most: number): Given[] {
  const old = given.filter((one) => !written.includes(one)).reverse()
  const inOrder = [...old, ...written.filter((one) => given.includes(one))]
  return inOrder.slice(0, Math.max(0, inOrder.length - most))
}

/** Those that are written in now, each because of the one before: what belongs to a field that follows them stays as it is there. */
const writers = new Set<HTMLElement>()

/**
 * Writes texts into other fields while one is being written in, and tells of them when that does: it is all one step. The way back
 * writes them by itself. `told` is called when the writer's text holds.
 */
function writeAlong(
  writer: HTMLElement,
  textsFor: () => (readonly [field: HTMLInputElement, text: string])[],
  told?: () => void,
) {
  const untold = new Set<HTMLInputElement>()
  function asWriter(act: () => void) {
    writers.add(writer)
    act()
    writers.delete(writer)
  }
  function write() {
    if (isTravelling) return told?.()
    asWriter(() => {
      for (const [field, text] of textsFor()) {
        if (field.value === text || writers.has(field)) continue
        if (isDoubtful(field)) lost.set(field, field.value)
        else lost.delete(field)
        follow(writer, field, () => {
          showValue(field, text)
          fire(field, 'input')
        })
        untold.add(field)
      }
    })
  }
  function tell() {
    asWriter(() => {
      for (const field of untold) {
        untold.delete(field)
        follow(writer, field, () => fire(field, 'change'))
      }
    })
  }
  // Before the form itself hears it, which may compute at once. A choice is one step with its `change`.
  if (!(writer instanceof HTMLSelectElement)) writer.addEventListener('input', write, true)
  writer.addEventListener(
    'change',
    () => {
      write()
      tell()
      told?.()
    },
    true,
  )
  writer.addEventListener('focusout', tell)
}
