import { exactAndDecimalLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { lengthReader, unitEndings } from '../../../domain/geometry/lengths.ts'
import { settleFields } from '../../../engines/tree/number-marks.ts'
import type { Typesetter } from '../../../kit/frames/output.ts'
import { tgLatex, tgLatexTable, tgSection, tgTextField } from '../../../kit/frames/tool-frame.ts'
import { noteAmountField } from '../../../shell/writing/field.ts'
import { type Worked, workedLatex } from '../formulas.ts'
import { demand, type Measures, type Param, readMeasure } from '../measures.ts'

/** For each entry of a catalogue, the texts of its measures. */
type TypedMeasures = Record<string, Record<string, string>>

export const measureFields = (
  typed: TypedMeasures,
  id: string,
  params: readonly Param[],
  onChange: () => void,
) =>
  params.map(([key, label, initial]) => {
    const field = tgTextField(
      label,
      typed[id]?.[key] ?? initial,
      (text) => {
        typed[id] = { ...typed[id], [key]: text }
        onChange()
      },
      { w: '64px' },
    )
    noteAmountField(field.querySelector('input')!)
    return field
  })

/** The measures of a figure, read by one another. */
function settled(typed: TypedMeasures, id: string, params: readonly Param[]) {
  const initial = Object.fromEntries(params.map(([key, , value]) => [key, String(value)]))
  return settleFields({ ...initial, ...typed[id] }, initial)
}

/** How numbers such as 1.500 were read. */
export const measureNotes = (typed: TypedMeasures, id: string, params: readonly Param[]) =>
  settled(typed, id, params).notes

/** What follows lengths, areas and volumes where the measures have their units: « cm²». */
export const unitsOf = (typed: TypedMeasures, id: string, params: readonly Param[]) =>
  unitEndings(params.map(([key]) => typed[id]?.[key] ?? ''))

/** Throws the sentence that names the text that is no number. */
export function readMeasures(typed: TypedMeasures, id: string, params: readonly Param[]): Measures {
  const readLength = lengthReader()
  const { fields } = settled(typed, id, params)
  return Object.fromEntries(
    params.map(([key, label]) => {
      const text = fields[key]!
      const value = readMeasure(key, text, readLength)
      demand(text.trim(), `Falta «${label}».`)
      demand(
        value !== null,
        `No entiendo «${text}» en «${label}». Escribe un número, por ejemplo 7,5 o 15/2.`,
      )
      return [key, value]
    }),
  )
}

export const workedSection = (ctx: Typesetter, title: string, symbol: string, worked: Worked) =>
  tgSection(title, tgLatex(ctx, workedLatex(symbol, worked), true))

export const extraSection = (ctx: Typesetter, values: Record<string, number>) =>
  tgSection(
    'Otros elementos',
    tgLatexTable(
      ctx,
      Object.entries(values).map(([label, value]) => [label, exactAndDecimalLatex(value)]),
    ),
  )
