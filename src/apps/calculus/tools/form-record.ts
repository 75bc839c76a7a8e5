import type { CurveRole } from '../../../engines/engine.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import * as saved from '../../../kit/frames/schema.ts'
import type { FieldWidth } from './controls.ts'
import type { FieldReader } from './reading.ts'

export type Values<Key extends string> = Record<Key, string>

export type CalcToolField<Key extends string = string> = {
  key: Key
  label: string
  /** It is shown only while the choices, by their keys, are such. Its value is empty otherwise. */
  when?(choices: Values<string>): boolean
  /** It is optional, and this holds while it is empty; see `optional`. Of a needed one with '' the answer says what it holds. */
  empty?: string
  /** What it holds belongs to what stands in these; see `belongsTo`. */
  of?: readonly NoInfer<Key>[]
} & (
  | {
      def?: string
      w: FieldWidth
      /** Without one, the text goes to the engine as typed. */
      read?: FieldReader
      /** It holds a differential equation. */
      primes?: true
    }
  | {
      /** The first is the default. */
      options: readonly Option[]
    }
)

/** Fields that say where a function is looked at. */
const PLACES = new Set(['point', 'lower', 'upper', 'a', 'b', 'px', 'py'])

interface Form {
  id: string
  fields: readonly CalcToolField[]
  toggles?: readonly (readonly [role: CurveRole, caption: string])[]
}

/** The texts of a form, kept in the saved state. */
export function createFormRecord({ id, fields, toggles = [] }: Form, store: Record<string, unknown>) {
  const schema = saved.record(
    Object.fromEntries([
      ...fields.map((field) => [
        field.key,
        'options' in field ? saved.choice(field.options.map(([id]) => id)) : (field.def ?? ''),
      ]),
      ...toggles.map(([role]) => [`show_${role}`, saved.view(false)]),
    ]) as Values<string>,
  )
  const state = schema.restoreIn(store, id)
  /** What the form was filled with. */
  let example = schema.defaults()
  /** What somebody has written since. */
  const own = new Set<string>()
  /** Its places are accepted for another function. */
  let isAccepted = false
  const isShown = ({ when }: CalcToolField) => when?.(state) !== false
  const hasOwnFunction = () =>
    fields.some(
      (field) => 'w' in field && field.w === 'f' && !state[field.key]!.includes(example[field.key]!),
    )

  return {
    state,
    isShown,
    /** Fills the form with an example. What that leaves out at the end goes back to its default. */
    load(values: readonly string[]) {
      const defaults = schema.defaults()
      for (const [at, { key }] of fields.entries()) state[key] = values[at] ?? defaults[key]!
      example = { ...state }
      own.clear()
      isAccepted = false
    },
    /** Tells that somebody writes in a field, be it what stood there. */
    noteWriting: (key: string) => own.add(key),
    /** What the readers make of the texts, and what is said of their numbers; nothing when one of them refuses its own. */
    read(refuse: (message: string, at: number, notes: string[]) => void) {
      const shown = Object.fromEntries(
        fields.filter((field) => 'w' in field && isShown(field)).map(({ key }) => [key, state[key]]),
      )
      const { settled, notes } = readTogether(shown, [schema.defaults(), example])
      const values: Values<string> = {}
      for (const [at, field] of fields.entries()) {
        const text = (settled[field.key] ?? state[field.key]!).trim()
        try {
          values[field.key] = !isShown(field) ? '' : 'read' in field ? field.read!(text, field.label) : text
        } catch (error) {
          refuse((error as Error).message, at, notes)
          return undefined
        }
      }
      return { values, notes }
    },
    /**
     * An example's point seldom suits the function that was written over its own, and its answer would look right. Enter
     * in the field `at` goes to such a point first, and accepts it there. Gives its field, or −1.
     */
    placeToConfirm(at: number): number {
      if (isAccepted || !hasOwnFunction() || at < 0) return -1
      const isLeft = ({ key }: CalcToolField) =>
        PLACES.has(key) && state[key] !== '' && state[key] === example[key] && !own.has(key)
      const next = fields.findIndex((field, i) => i > at && isShown(field) && isLeft(field))
      isAccepted = next < 0
      return next
    },
  }
}
