import { fire, showValue } from '../../shell/ui/text-field.ts'
import { follow, isFollower, isTravelling } from '../../shell/undo/typing.ts'
import { controlOf, type FieldOrList, type FormField } from './form-field.ts'

/**
 * Of these fields only so many are given, as three data of a triangle: those that were written last count, and one more empties the
 * oldest. An example's go first.
 */
export function onlyLatest(most: number | (() => number), ...given: readonly FormField[]): void {
  const fields = given.map(controlOf)
  let written: FieldOrList[] = []
  const isGiven = ({ value, dataset }: FieldOrList) => value.trim() !== '' && dataset.found === undefined
  for (const field of fields) {
    const note = () => {
      // What comes back is as old as it was. An empty one that its form fills in later was written by nobody.
      if (!isTravelling)
        written = [...written.filter((one) => one !== field), ...(isGiven(field) ? [field] : [])]
    }
    field.addEventListener('input', note, true)
    writeAlong(field, () =>
      surplusOf(fields.filter(isGiven), written, typeof most === 'number' ? most : most()).map((old) => [
        old,
        '',
      ]),
    )
  }
}

/** Those of the given ones that no longer count. `written` are in the order in which they were. */
export function surplusOf<Given>(given: readonly Given[], written: readonly Given[], most: number): Given[] {
  const old = given.filter((one) => !written.includes(one)).reverse()
  const inOrder = [...old, ...written.filter((one) => given.includes(one))]
  return inOrder.slice(0, Math.max(0, inOrder.length - most))
}

/**
 * An owner may give a field another meaning, as Ka is Kb under «base débil»: what it holds goes with the old one, and is back with
 * that. `meaning` tells which one it has now, or '' where it has none: that changes nothing. What is returned is for a form that has
 * put another value there by itself, with its meaning.
 */
export function emptyWithMeaning(
  field: FormField,
  meaning: () => string,
  ...owners: readonly FormField[]
): () => void {
  const control = controlOf(field)
  const texts = new Map<string, string>()
  let known = meaning()
  for (const owner of owners.map(controlOf))
    writeAlong(owner, () => {
      const [last, now] = [known, meaning() || known]
      known = now
      // What was written before it had any is meant for the first.
      if (!last || now === last) return []
      texts.set(last, control.value)
      return [[control, texts.get(now) ?? '']]
    })
  return () => {
    known = meaning()
  }
}

/** What those fields held that no longer counts. What was found may stand there. */
export const goneTexts = (fields: readonly FieldOrList[]): (readonly [field: FieldOrList, text: string])[] =>
  fields.flatMap((field) => {
    const text = gone.get(field)?.text
    return text ? [[field, text] as const] : []
  })

/** For a form that now computes what stood in a field, and writes that there. */
export const noLongerCounts = (field: FormField): void =>
  void gone.set(controlOf(field), { text: controlOf(field).value })

/** It is said until an answer has been asked for and something else is written: a problem's values come one by one. */
export function forgetGoneTexts({ target }: Event): void {
  if (isFollower) return
  for (const [field, { writer }] of gone)
    if (field === target || ((isAsked || isTravelling) && writer !== target)) gone.delete(field)
  isAsked = false
}

/** To be told of Enter and of a button that computes. */
export const noteQuestion = (): void => {
  isAsked = true
}
let isAsked = true

const gone = new Map<FieldOrList, { text: string; writer?: FieldOrList }>()

/** Writes texts into other fields while one is being written in, and tells of them when that does: it is all one step. */
function writeAlong(writer: FieldOrList, textsFor: () => (readonly [field: FieldOrList, text: string])[]) {
  const untold = new Set<FieldOrList>()
  function write() {
    // The way back writes them by itself.
    if (isTravelling) return
    for (const [control, text] of textsFor()) {
      const field = control as HTMLInputElement
      if (field.value === text) continue
      gone.set(field, { text: text ? '' : field.value, writer })
      follow(writer, field, () => {
        showValue(field, text)
        fire(field, 'input')
      })
      untold.add(field)
    }
  }
  function tell() {
    for (const field of untold) follow(writer, field as HTMLInputElement, () => fire(field, 'change'))
    untold.clear()
  }
  // Before the form itself hears it, which may compute at once. A choice is one step with its `change`.
  if (!(writer instanceof HTMLSelectElement)) writer.addEventListener('input', write, true)
  writer.addEventListener(
    'change',
    () => {
      write()
      tell()
    },
    true,
  )
  writer.addEventListener('focusout', tell)
}
