import { formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { kitBadge } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

export const SET_KEYS = [...'∪∩−Δᶜ∅×𝒫∈∉⊆⊂{}|>↵']

/** The values in braces, cut with "…" where the text would pass `most` characters. */
export function setText(values: readonly SetValue[], most = 800): string {
  const text = `{${values.slice(0, most).map(formatSetValue).join(', ')}}`
  return !values.length ? '∅' : text.length > most ? `${text.slice(0, most)}…` : text
}

export const large = (text: string) => h('p.st-large', {}, text)

/** A claim or its denial in a badge, and the reason. */
export const verdict = (
  holds: boolean,
  [yes, no]: [string, string],
  why = '',
  tone: 'bad' | 'warn' = 'bad',
) => h('p', {}, kitBadge(holds ? yes : no, holds ? 'ok' : tone), ` ${why}`)

export const terms = (rows: [term: string, value: Children][]) =>
  h(
    'dl.lgk-terms',
    {},
    rows.flatMap(([term, value]) => [h('dt', {}, term), h('dd', {}, value)]),
  )
