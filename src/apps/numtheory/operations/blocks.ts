/** What an answer is made of: plain records, written in the worker down to their last digit and drawn by the page. */
import { digitCount } from '../../../domain/counting/numbers.ts'
import type { SieveRecord } from '../arithmetic/sieves.ts'
import { formatBig, formatInFull, say } from '../arithmetic/writing.ts'

export type Inline =
  | string
  | { badge: string; kind: 'ok' | 'bad' | 'info' | 'warn' }
  | { text: string; cls: string; title?: string }

export type Block =
  | { type: 'card'; title: string; blocks: Block[] }
  | { type: 'paragraph'; style: 'plain' | 'large' | 'code' | 'note' | 'warning'; parts: Inline[] }
  | { type: 'number'; label: string; digits: string }
  | { type: 'pairs'; rows: [label: string, value: Inline][] }
  | { type: 'table'; headers: string[]; rows: Inline[][]; highlighted?: number; cls?: string }
  | { type: 'steps'; title: string; lines: string[] }
  | { type: 'sieve'; sieve: SieveRecord }
  /** A button that hands values to another operation of the tab. */
  | { type: 'handOver'; label: string; op: string; values: Record<string, string> }

/** A list in which a part may be left out by a condition. */
export type Parts<Part> = (Part | false | null | undefined)[]
type Value = Inline | bigint | number

export const present = <Part>(parts: Parts<Part>): Part[] => parts.filter(Boolean) as Part[]

export const card = (title: string, ...blocks: Parts<Block>): Block => ({
  type: 'card',
  title,
  blocks: present(blocks),
})

const paragraphOf =
  (style: (Block & { type: 'paragraph' })['style']) =>
  (...parts: Inline[]): Block => ({ type: 'paragraph', style, parts })
export const paragraph = paragraphOf('plain')
export const large = paragraphOf('large')
export const code = paragraphOf('code')
export const note = paragraphOf('note')
export const warning = paragraphOf('warning')

export const badge = (text: string, kind: 'ok' | 'bad' | 'info' | 'warn' = 'info'): Inline => ({
  badge: text,
  kind,
})

export const styled = (value: string | bigint, cls: string): Inline => ({
  text: typeof value === 'string' ? value : formatBig(value),
  cls,
})

export function bigNumberBlock(value: bigint, label = ''): Block {
  const length = digitCount(value)
  const labels = [label, length > 15 && say`${length} cifras`]
  return { type: 'number', label: present(labels).join(' · '), digits: formatInFull(value) }
}

/** Its numbers are results, and are written in full. */
export const keyValueList = (...rows: Parts<[label: string, value: Value]>): Block => ({
  type: 'pairs',
  rows: present(rows).map(([label, value]) => [label, inline(value, formatInFull)]),
})

export const table = (
  headers: string[],
  rows: Value[][],
  options: { highlighted?: number; cls?: string } = {},
): Block => ({
  type: 'table',
  headers,
  rows: rows.map((cells) => cells.map((cell) => inline(cell, formatBig))),
  ...options,
})

export const stepList = (lines: string[], title = 'Pasos'): Block | false =>
  lines.length > 0 && { type: 'steps', title, lines }

/** Says that a table was cut, if it was. */
export const cutNote = (shown: number, total: number | bigint, things = 'filas'): Block | false =>
  shown < total && note(say`Se muestran las primeras ${shown} ${things} de ${total}.`)

export const listed = (items: readonly (bigint | number | string)[], format = formatBig): string =>
  items.map((item) => (typeof item === 'string' ? item : format(item))).join(', ') || '—'

const inline = (value: Value, format: typeof formatBig): Inline =>
  typeof value === 'bigint' || typeof value === 'number' ? format(value) : value
