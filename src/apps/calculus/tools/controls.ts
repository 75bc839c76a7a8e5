import { readTogether } from '../../../engines/tree/one-writer.ts'
import type { Children, Settable } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { tgExamples, tgTable, tgTextField } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { letterNotes } from './reading.ts'
import type { CalcTabContext } from './tool.ts'

/** What was set in the fields of a record: by an example, or by a drag. */
const brought = new WeakMap<object, Record<string, string>>()

/**
 * The texts of a tool, with numbers such as 1.500 read by all that its user has written, and what to say of that. What was `given`
 * tells nothing; nor do counts, which are read by themselves. Its function `expr` is one of this variable.
 */
export function readTexts<Texts extends object>(record: Texts, given: object, variable = 'x') {
  const { settled, notes } = readTogether(record, [given, brought.get(record) ?? {}])
  const { expr = '' } = record as { expr?: string }
  return { settled, notes: [...notes, ...(variable === 'x' ? letterNotes(expr) : [])] }
}

/** For a formula, a short text and a very short one. */
export type FieldWidth = 'f' | 's' | 'xs'

/**
 * A field that keeps its text in `record[key]` at every keystroke; `set` writes both. `onEnter` runs at Enter and when
 * the field is left after a change.
 */
export function calcTextField<Key extends string>(
  { persist }: CalcTabContext,
  record: Record<NoInfer<Key>, string>,
  key: Key,
  label: string,
  w: FieldWidth,
  onEnter: () => void,
  /** What holds while it is empty. */
  placeholder = '',
): Settable<string> {
  const field = tgTextField(label, record[key], onEnter, { placeholder })
  // «sin punto» is nothing that an answer was computed with.
  if (/[\dπ]/.test(placeholder)) saidAs(field, { empty: placeholder })
  const write = field.set
  const keep = (text: string) => {
    record[key] = text
    persist()
  }
  field.dataset.width = w
  field.addEventListener('input', ({ target }) => keep((target as HTMLInputElement).value))
  return Object.assign(field, {
    set(text: string) {
      write(text)
      keep(text)
      brought.set(record, { ...brought.get(record), [key]: text })
    },
  })
}

/** Fields side by side, as far as there is room. */
export const calcFields = (...fields: Children[]): HTMLElement => h('.calc-fields', {}, ...fields)

/** A row of buttons, each of which loads an example; its answer then comes into view. */
export function calcExamples<Example extends { label: string }>(
  { expectAnswer }: CalcTabContext,
  examples: readonly Example[],
  load: (example: Example) => void,
): HTMLElement {
  return tgExamples(
    examples.map((example) => ({
      label: example.label,
      title: `Cargar ejemplo: ${example.label}`,
      run() {
        expectAnswer()
        load(example)
      },
    })),
  )
}

/** Writes an example's texts into the fields of the same names, and computes. */
export const fillWith =
  (fields: Record<string, Settable<string>>, run: () => void) =>
  (example: { [key: string]: string }): void => {
    for (const [key, field] of Object.entries(fields)) if (key in example) field.set(example[key]!)
    run()
  }

/** A table that scrolls sideways; a cell is a text or an element. */
export function calcTable(
  headers: Parameters<typeof tgTable>[0],
  rows: Parameters<typeof tgTable>[1],
  name: string,
): HTMLElement {
  const table = tgTable(headers, rows)
  table.firstElementChild!.ariaLabel = name
  return table
}
