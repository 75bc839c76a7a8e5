/** What an answer is made of: plain records, which a test or a worker holds as well as the page that draws them. */

export type Tone = 'info' | 'ok' | 'warn' | 'bad'

/** A piece of a line, or a cell. */
export type Inline =
  | string
  | number
  | { badge: string; tone: Tone }
  | { text: string; cls: string; title?: string }
  | { latex: string }

/** Lists are flattened, and what a condition leaves out is left out. */
export type Parts<Part> = readonly (Part | Parts<Part> | '' | false | null | undefined)[]

export type Row = readonly Inline[]
type RowClasses = readonly (string | false | undefined)[]

export type Block =
  | { type: 'card'; title: string | null; blocks: Block[] }
  | { type: 'group'; cls: string; blocks: Block[] }
  | { type: 'heading'; text: string }
  | { type: 'paragraph'; cls: string; parts: Inline[] }
  | { type: 'list'; isNumbered: boolean; cls: string; items: (Inline | Row)[] }
  | { type: 'pairs'; cls: string; rows: Row[] }
  /** Some rows have a style class. */
  | { type: 'table'; headers: Row; rows: Row[]; cls?: string; caption?: string; rowClasses?: RowClasses }
  /** What it holds is asked for when it is first opened. */
  | { type: 'fold'; title: string; isOpen: boolean; blocks(): Parts<Block> }
  /** What only its app can draw: the drawing itself, or from a worker what is to be drawn. */
  | { type: 'own'; own: unknown }

export const present = <Part>(parts: Parts<Part>): Part[] =>
  parts.flatMap((part) => (Array.isArray(part) ? present(part) : part || part === 0 ? [part as Part] : []))

export const card = (title: string | null, ...blocks: Parts<Block>): Block => ({
  type: 'card',
  title,
  blocks: present(blocks),
})

export const group = (cls: string, ...blocks: Parts<Block>): Block => ({
  type: 'group',
  cls,
  blocks: present(blocks),
})

export const heading = (text: string): Block => ({ type: 'heading', text })

export const paragraphOf =
  (cls: string) =>
  (...parts: Parts<Inline>): Block => ({ type: 'paragraph', cls, parts: present(parts) })
export const paragraph = paragraphOf('')
export const code = paragraphOf('lgk-code')
export const note = paragraphOf('note')
export const warning = paragraphOf('warning')

export const badge = (text: string | number, tone: Tone = 'info'): Inline => ({ badge: `${text}`, tone })

export const strong = (text: string): Inline => ({ text, cls: 'lgk-strong' })

/** A claim or its denial in a badge, and the reason. */
export const verdict = (
  holds: boolean,
  [yes, no]: readonly [string, string],
  why = '',
  denial: Tone = 'bad',
) => paragraph(badge(holds ? yes : no, holds ? 'ok' : denial), ` ${why}`)

export const list = (items: (Inline | Row)[], cls = 'lgk-list', isNumbered = false): Block => ({
  type: 'list',
  isNumbered,
  cls,
  items,
})

export const pairs = (rows: Row[], cls = 'lgk-terms'): Block => ({ type: 'pairs', cls, rows })

export const table = (
  headers: Row,
  rows: Row[],
  options: { cls?: string; caption?: string; rowClasses?: RowClasses } = {},
): Block => ({ type: 'table', headers, rows, ...options })

export const fold = (title: string, blocks: () => Parts<Block>, isOpen = false): Block => ({
  type: 'fold',
  title,
  isOpen,
  blocks,
})

export const drawing = (own: () => Element): Block => ({ type: 'own', own })
