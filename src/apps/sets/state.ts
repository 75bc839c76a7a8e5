/*
 * Defines the state of the app with its starting values, the types derived from it and the symbols
 * offered as keys.
 */
import type { LoadableTab } from '../../kit/frames/kit/example-app.ts'
import type { KitTabContext } from '../../kit/frames/kit/kit-form.ts'
import * as saved from '../../kit/frames/schema.ts'
import { FUNCTION_EXAMPLES, INTERVAL_EXAMPLES, OPERATION_EXAMPLES, RELATION_EXAMPLES } from './examples.ts'

/** The example of the Venn tab. */
export const VENN_EXPRESSION = '(A ∪ B) ∩ Cᶜ'

/**
 * The spreads bring in whole examples, names and values together: the first gives defs and expr. A
 * field dropped from those examples would vanish from SetsState too.
 */
export const setsSchema = saved.record({
  tab: saved.place('ops'),
  ...OPERATION_EXAMPLES['Complemento de una unión'],
  lawL: 'A − (B ∪ C)',
  lawR: '(A − B) ∩ (A − C)',
  cards: '|A|=20, |B|=15, |A∩B|=5',
  vennExpr: VENN_EXPRESSION,
  vennSets: '',
  vennMode: saved.choice(['elements', 'count', 'none']),
  ...INTERVAL_EXAMPLES['Intersección y un punto'],
  ...RELATION_EXAMPLES['Divisores de 12'],
  ...FUNCTION_EXAMPLES['Una biyección'],
})
export type SetsState = saved.StateOf<typeof setsSchema>

export type SetsTabContext = KitTabContext<SetsState>

export type SetsTab = LoadableTab<SetsState>

/**
 * Spreading a string goes by code points, so 𝒫 in the list below stays one key although it takes
 * two UTF-16 units.
 */
export const SET_OPERATORS = [...'∪∩−Δᶜ∅']
/** What the keypad lacks comes first. */
export const SET_KEYS = [...'{}↵', ...SET_OPERATORS, ...'×𝒫∈∉⊆⊂|>']
