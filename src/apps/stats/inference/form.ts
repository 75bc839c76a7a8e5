import { belongsTo, controlOf, whileItFits } from '../../../kit/frames/belonging.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { needed } from '../../../kit/frames/needed.ts'
import { drawnInQuestion, optional } from '../../../kit/frames/optional.ts'
import { isOfThisProblem, isWrittenLast } from '../../../shell/writing/problem.ts'
import type { DataLists } from '../data/lists.ts'
import { boundInput, boundSelect, listChips, listOptions, sampleOptions } from '../parts/controls.ts'
import { countsTable, type FormListeners } from './counts-table.ts'
import type { FieldSpec, Values } from './procedures/fields.ts'

/** The controls of the fields that are shown with these values, which they write. Earlier ones are said where the answer begins. */
export function fieldControls(
  fields: Record<string, FieldSpec>,
  values: Values,
  data: DataLists,
  listeners: FormListeners,
  isEarlier: boolean,
): HTMLElement[] {
  const { edited, reshaped } = listeners
  function control(key: string, { kind, label, def, opts = [], rows, isPaired }: FieldSpec): HTMLElement {
    const select = (options: readonly Option[]) => boundSelect(label, values, key, options, reshaped)
    switch (kind) {
      case 'sel':
        return boundSelect(label, values, key, opts, isShaping(key, opts) ? reshaped : edited)
      case 'list':
        return select(isPaired || def === '' ? listOptions(data, def === '') : sampleOptions(data))
      case 'lists':
        return listChips(label, data, values, key, edited)
      case 'table':
        return countsTable(label, values[key] as string[][], listeners)
      default:
        return boundInput(label, values, key, edited, {
          placeholder: String(def),
          text: kind === 'text',
          rows,
        })
    }
  }
  /** Another choice asks for other fields. */
  const isShaping = (key: string, opts: readonly Option[]) =>
    Object.values(fields).some(
      ({ when }) => when && new Set(opts.map(([choice]) => when({ ...values, [key]: choice }))).size > 1,
    )
  const shown = Object.entries(fields).filter(([, { when }]) => when?.(values) !== false)
  const controls = new Map(shown.map(([key, field]) => [key, control(key, field) as HTMLLabelElement]))
  /** What a choice asks for was written for this problem: then so is the choice. */
  const isMeant = (key: string, { opts }: FieldSpec) =>
    shown.some(
      ([asked, { when }]) =>
        when?.({ ...values, [key]: opts![0]![0] }) === false &&
        isOfThisProblem(controlOf(controls.get(asked)!)),
    )
  for (const [key, field] of shown) {
    const { empty, of = [] } = field
    const owners = of.flatMap((owner) => controls.get(owner) ?? [])
    if (empty) optional(controls.get(key)!, empty)
    if (field.kind === 'sel') whileItFits(controls.get(key)!, () => isMeant(key, field))
    if (owners.length) belongsTo(controls.get(key)!, ...owners)
  }
  // What a choice asks for tells of the choice.
  const given = shown.filter(
    ([key, { kind, opts = [] }]) =>
      kind === 'num' || kind === 'text' || (kind === 'sel' && !isShaping(key, opts)),
  )
  const entries = needed(...given.map(([key]) => controls.get(key)!))
  // What is written in lines is listed in its answer.
  for (const [key, { rows }] of given) if (rows) drawnInQuestion.add(controlOf(controls.get(key)!))
  // Which of the others are said beside the answer is known once one is written.
  for (const entry of entries) entry.addEventListener('change', edited)
  // Another list may have other numbers than the last one. Where it was chosen is known once the form stands.
  queueMicrotask(() => {
    const isChosen = shown.some(
      ([key, { kind }]) => kind === 'list' && isWrittenLast(controlOf(controls.get(key)!)),
    )
    if (isChosen || isEarlier) for (const [key, { empty }] of given) if (!empty) optional(controls.get(key)!)
  })
  return [...controls.values()]
}
