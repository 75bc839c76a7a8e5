import { remainderNotes } from '../../../domain/logic/first-order/syntax.ts'
import { formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import { settleItems } from '../../../engines/text/items.ts'
import { note, paragraphOf } from '../../../kit/frames/kit/blocks.ts'
import type { Answer } from '../../../kit/frames/kit/kit-form.ts'
import type { SetsState } from '../state.ts'

export type SetsAnswer = Answer<SetsState>

/** The values in braces, cut with "…" where the text would pass `most` characters. */
export function setText(values: readonly SetValue[], most = 800): string {
  const text = `{${values.slice(0, most).map(formatSetValue).join(', ')}}`
  return !values.length ? '∅' : text.length > most ? `${text.slice(0, most)}…` : text
}

/** How the numbers and remainders of these texts were read. */
export const numeralsOf = (...texts: string[]) =>
  [...new Set(texts.flatMap((text) => [...settleItems(text).notes, ...remainderNotes(text)]))].map((text) =>
    note(text),
  )

export const large = paragraphOf('st-large')
