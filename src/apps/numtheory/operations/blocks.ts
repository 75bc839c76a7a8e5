/** What an answer is made of here: written in the worker, down to the last digit of its numbers. */
import { digitCount } from '../../../domain/counting/numbers.ts'
import {
  type Block,
  group,
  heading,
  type Inline,
  list,
  note,
  pairs,
  paragraphOf,
  table as plainTable,
  present,
} from '../../../kit/frames/kit/blocks.ts'
import type { SieveRecord } from '../arithmetic/sieves.ts'
import { formatBig, formatInFull, say } from '../arithmetic/writing.ts'

export {
  type Block,
  badge,
  card,
  type Inline,
  note,
  type Parts,
  paragraph,
  present,
  warning,
} from '../../../kit/frames/kit/blocks.ts'

/** What only this app draws. */
export type Own =
  | { sieve: SieveRecord }
  /** A button that hands values to another operation of the tab. */
  | { label: string; op: string; values: Record<string, string> }

type Value = Inline | bigint

export const large = paragraphOf('nt-big')
export const code = paragraphOf('nt-code')
export const own = (own: Own): Block => ({ type: 'own', own })

export const styled = (value: string | bigint, cls: string): Inline => ({
  text: typeof value === 'string' ? value : formatBig(value),
  cls,
})

export function bigNumberBlock(value: bigint, label = ''): Block {
  const length = digitCount(value)
  const about = present([label, length > 15 && say`${length} cifras`]).join(' · ')
  return group('', about && note(about), large(formatInFull(value)))
}

/** Its numbers are results, and are written in full. */
export const keyValueList = (...rows: ([label: string, value: Value] | false)[]): Block =>
  pairs(
    rows.filter((row) => !!row).map(([label, value]) => [label, inline(value, formatInFull)]),
    'nt-pairs',
  )

export const table = (
  headers: string[],
  rows: Value[][],
  { highlighted, cls }: { highlighted?: number; cls?: string } = {},
): Block =>
  plainTable(
    headers,
    rows.map((cells) => cells.map((cell) => inline(cell, formatBig))),
    { cls, rowClasses: rows.map((_, at) => at === highlighted && 'is-hl') },
  )

export const stepList = (lines: string[], title = 'Pasos') =>
  lines.length > 0 && group('', heading(title), list(lines, 'nt-steps', true))

/** Says that a table was cut, if it was. */
export const cutNote = (shown: number, total: number | bigint, things = 'filas') =>
  shown < total && note(say`Se muestran las primeras ${shown} ${things} de ${total}.`)

export const listed = (items: readonly (bigint | number | string)[], format = formatBig): string =>
  items.map((item) => (typeof item === 'string' ? item : format(item))).join(', ') || '—'

const inline = (value: Value, format: typeof formatBig): Inline =>
  typeof value === 'bigint' || typeof value === 'number' ? format(value) : value
