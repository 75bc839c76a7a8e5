import { remainderNotes } from '../../../domain/logic/first-order/syntax.ts'
import { formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import { settleItems, splitItems } from '../../../engines/text/items.ts'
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
  [
    ...new Set([
      ...texts.flatMap((text) => [...settleItems(text).notes, ...remainderNotes(text)]),
      ...pairNotes(texts.join('\n')),
    ]),
  ].map((text) => note(text))

/** Beside decimal commas, as in [-1,5; 2,5] ∩ {0,5}, what stands in the braces could be one number. */
function pairNotes(text: string): string[] {
  const [pair, a, b] = /\{(?![-−]0,)([-−]?\d+),(\d\d?)\}/.exec(text) ?? []
  const hasDecimals = text
    .split(/[()[\]{}\n]/)
    .some((piece) => splitItems(piece).some((item) => /\d,\d/.test(item)))
  return pair && hasDecimals
    ? [`${pair} se lee como ${a} y ${b}. Para el número ${a},${b}, escribe {${a}.${b}}.`]
    : []
}

export const large = paragraphOf('st-large')
