import { fire, showValue } from '../../shell/ui/text-field.ts'
import { follow, isFollower, isTravelling } from '../../shell/undo/typing.ts'
import { controlOf, type FieldOrList, type FormField } from './form-field.ts'

/**
 * Of these fields only so many are given, as three data of a triangle: those that were written last count, and one more empties the
 * oldest. An example's go first. What the form doesn't show doesn't count; the lists among them are choices that show other ones, and
 * what they show again is older than what stood there.
 */
export function onlyLatest(most: number | (() => number), ...given: readonly FormField[]): void {
  const controls = given.map(controlOf)
  const choices = controls.filter((control) => control instanceof HTMLSelectElement)
  const fields = controls.filter((control) => control instanceof HTMLInputElement)
  let written: HTMLInputElement[] = []
  let untold: HTMLInputElement[] = []
  const isGiven = ({ value, dataset }: HTMLInputElement) => value.trim() !== '' && dataset.found === undefined

  /** Writes in the others while one is being written in, and tells of them when that does: it is all one step. */
  function makeRoom(writer: FieldOrList) {
    // The way back writes them by itself.
    if (isTravelling) return
    const shown = fields.filter((field) => field.isConnected && isGiven(field))
    for (const field of surplusOf(shown, written, typeof most === 'number' ? most : most())) {
      gone.set(field, { text: field.value, writer })
      follow(writer, field, () => {
        showValue(field, '')
        fire(field, 'input')
      })
      untold.push(field)
    }
  }
  function tell(writer: FieldOrList) {
    const emptied = untold
    untold = []
    for (const field of emptied) follow(writer, field, () => fire(field, 'change'))
  }

  for (const field of fields) {
    const write = () => {
      // What comes back is as old as it was. An empty one that its form fills in later was written by nobody.
      if (!isTravelling)
        written = [...written.filter((one) => one !== field), ...(isGiven(field) ? [field] : [])]
      makeRoom(field)
    }
    // Before the form itself hears it, which may compute at once.
    field.addEventListener('input', write, true)
    field.addEventListener(
      'change',
      () => {
        makeRoom(field)
        tell(field)
      },
      true,
    )
    field.addEventListener('focusout', () => tell(field))
  }
  for (const choice of choices) {
    const noteHidden = () => {
      const all = byAge(fields.filter(isGiven), written)
      written = [...all.filter((field) => !field.isConnected), ...all.filter((field) => field.isConnected)]
    }
    choice.addEventListener('change', noteHidden, true)
    // Once the form has heard it, and shows other fields.
    choice.addEventListener('change', () => {
      makeRoom(choice)
      tell(choice)
    })
  }
}

/** Those of the given ones that no longer count. `written` are in the order in which they were. */
export function surplusOf<Given>(given: readonly Given[], written: readonly Given[], most: number): Given[] {
  return byAge(given, written).slice(0, Math.max(0, given.length - most))
}

/** The oldest first. */
const byAge = <Given>(given: readonly Given[], written: readonly Given[]): Given[] => [
  ...given.filter((one) => !written.includes(one)).reverse(),
  ...written.filter((one) => given.includes(one)),
]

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
