import type { CurveRole } from '../../../engines/engine.ts'
import { anglesIn, askDegrees, looksLikeDegrees } from '../../../engines/tree/lost-degrees.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import * as saved from '../../../kit/frames/schema.ts'
import type { FieldWidth } from './controls.ts'
import { type FieldReader, letterNotes } from './reading.ts'

export type Values<Key extends string> = Record<Key, string>

export type CalcToolField<Key extends string = string> = {
  key: Key
  label: string
  /** It is shown only while the choices, by their keys, are such. Its value is empty otherwise. */
  when?(choices: Values<string>): boolean
} & (
  | {
      def?: string
      w: FieldWidth
      /** It is optional, and this holds while it is empty. */
      empty?: string
      /** Without one, the text goes to the engine as typed. */
      read?: FieldReader
      /** It holds a differential equation. */
      primes?: true
      /** It says how many, and not where. */
      counts?: true
    }
  | {
      /** The first is the default. */
      options: readonly Option[]
      /** The answer shows what was chosen. */
      said?: false
    }
)

interface Form {
  id: string
  fields: readonly CalcToolField[]
  toggles?: readonly (readonly [role: CurveRole, caption: string])[]
  /** Brings what an earlier version has saved to these fields. */
  renew?(saved: Record<string, unknown>): unknown
}

/** The texts of a form, kept in the saved state. */
export function createFormRecord(
  { id, fields, toggles = [], renew = (saved) => saved }: Form,
  store: Record<string, unknown>,
) {
  const schema = saved.record(
    Object.fromEntries([
      ...fields.map((field) => [
        field.key,
        'options' in field ? saved.choice(field.options.map(([id]) => id)) : (field.def ?? ''),
      ]),
      ...toggles.map(([role]) => [`show_${role}`, saved.view(false)]),
    ]) as Values<string>,
  )
  const state = schema.after(renew).restoreIn(store, id)
  /** What the form was filled with. */
  let example = schema.defaults()
  const isShown = ({ when }: CalcToolField) => when?.(state) !== false

  return {
    state,
    isShown,
    /** Fills the form with an example. What that leaves out at the end goes back to its default. */
    load(values: readonly string[]) {
      const defaults = schema.defaults()
      for (const [at, { key }] of fields.entries()) state[key] = values[at] ?? defaults[key]!
      example = { ...state }
    },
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
      // Of sen x, 90 may have lost its °.
      const isOfAngles = Object.values(values)
        .flatMap(anglesIn)
        .some((letter) => /^[xt]$/.test(letter))
      const doubtful = fields.findIndex(
        (field) =>
          'read' in field && field.w !== 'f' && !field.counts && looksLikeDegrees(shown[field.key] ?? ''),
      )
      if (isOfAngles && doubtful >= 0) {
        refuse(askDegrees(shown[fields[doubtful]!.key]!.trim()), doubtful, notes)
        return undefined
      }
      const letters = Object.entries(values).flatMap(([key, value]) => letterNotes(shown[key] ?? '', value))
      return { values, notes: [...notes, ...new Set(letters)] }
    },
  }
}
