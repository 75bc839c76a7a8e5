/*
 * Builds the controls for the fields of a procedure that apply to the current values. Controls
 * write into the shared values object and then call edit, saying whether the set of fields may
 * have changed. Each one is also told what the opening line of the answer should say of it,
 * through functions that read the values and the answer when they are called.
 */
import type { Option } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { type DataLists, namedLists, sizedLists } from '../data/lists.ts'
import { boundInput, boundSelect, listChips, listOptions, sampleOptions } from '../parts/controls.ts'
import { countsTable } from './counts-table.ts'
import type { FieldSpec, Values } from './procedures/fields.ts'

/** A field has been edited; `isShaping` where other ones may be asked for now. */
export type OnEdit = (key: string, isShaping: boolean) => void

/** What the controls tell of in the line with which the answer begins. */
export interface Answer {
  /** The lists as it counts them. */
  counted(): DataLists
  isRefused(): boolean
}

/** The controls of the fields that are shown with these values, which they write. */
export function fieldControls(
  fields: Record<string, FieldSpec>,
  values: Values,
  data: DataLists,
  answer: Answer,
  edit: OnEdit,
): HTMLElement[] {
  function control(key: string, { kind, label, def, opts = [], rows, isPaired, empty }: FieldSpec) {
    const edited = () => edit(key, false)
    const reshaped = () => edit(key, true)
    const select = (options: readonly Option[]) => boundSelect(label, values, key, options, reshaped)
    switch (kind) {
      case 'sel':
        // Every option is tried on each field's condition. If the results differ, the choice may
        // show or hide fields, so the form has to be reshaped; otherwise a plain edit is enough.
        return boundSelect(label, values, key, opts, isShaping(key, opts) ? reshaped : edited)
      case 'list':
        return select(isPaired || def === '' ? listOptions(data, def === '') : sampleOptions(data))
      case 'lists':
        return listChips(label, data, values, key, edited)
      case 'table':
        return countsTable(label, values[key] as string[][], { edited, reshaped })
      default:
        return boundInput(label, values, key, edited, {
          placeholder: empty ?? String(def),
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
  // A field without a condition yields undefined here and stays; only an explicit false removes
  // it.
  return Object.entries(fields)
    .filter(([, { when }]) => when?.(values) !== false)
    .map(([key, field]) => {
      const { kind, label, def, said = label, isShown, empty = String(def) } = field
      const el = control(key, field)
      // An empty said keeps the control out of the opening line, whereas a missing one falls back
      // to the label.
      if (!said) return unsaid(el)
      if (kind === 'table') return saidAs(el, { name: said, value: () => sizeOf(values[key] as string[][]) })
      const text = () => String(values[key]).trim()
      // Sizes come from the lists as the answer counted them, which can differ from the raw data
      // offered in the selector.
      if (kind === 'list' || kind === 'lists')
        return saidAs(el, { name: said, value: () => sizedLists(answer.counted(), namedLists(text())) })
      // Undefined leaves the text as it stands. A blank field gives what it counts as, and one
      // marked isShown gives nothing, unless the answer was refused.
      const value = () => {
        if (answer.isRefused()) return undefined
        return isShown ? '' : text() ? undefined : empty
      }
      return saidAs(el, { ...(said !== label && { name: said }), value })
    })
}

/**
 * Rows come first: two rows of three counts give 2×3. The table must have at least one row.
 */
const sizeOf = (table: string[][]) => `${table.length}×${table[0]!.length}`
