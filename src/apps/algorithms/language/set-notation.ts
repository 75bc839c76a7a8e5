import { PRODUCT, SUM } from '../../../engines/tree/levels.ts'

export interface SetSign {
  sign: string
  /** The function that a formula with this sign is read as. */
  name: string
  latex: string
  /** 1 for relations; ∩ binds tightest. */
  precedence: 1 | 2 | 3
  python: string
}

const rows: [string, string, string, SetSign['precedence'], string][] = [
  ['∩', 'tvInter', '\\cap', 3, '&'],
  ['∪', 'tvUnion', '\\cup', 2, '|'],
  ['∖', 'tvMinus', '\\setminus', 2, '-'],
  ['△', 'tvSym', '\\triangle', 2, '^'],
  ['∈', 'tvIn', '\\in', 1, 'in'],
  ['∉', 'tvNotin', '\\notin', 1, 'not in'],
  ['⊂', 'tvProperSubset', '\\subset', 1, '<'],
  ['⊆', 'tvSubset', '\\subseteq', 1, '<='],
  ['⊃', 'tvProperSuperset', '\\supset', 1, '>'],
  ['⊇', 'tvSuperset', '\\supseteq', 1, '>='],
  ['⊈', 'tvNsubset', '\\nsubseteq', 1, '<='],
]

/** The operators and relations of sets, by the name of their function. */
export const SET_SIGNS: ReadonlyMap<string, SetSign> = new Map(
  rows.map(([sign, name, latex, precedence, python]) => [name, { sign, name, latex, precedence, python }]),
)

/** Their levels among the other signs of a formula. */
export const SET_LEVELS: ReadonlyMap<string, number> = new Map(
  rows.map(([sign, , , precedence]) => [sign, precedence === 1 ? 4 : precedence === 2 ? SUM : PRODUCT]),
)
