import { type CountTypeId, countTypeById } from '../../../domain/counting/count-types.ts'
import { parseRepetitions } from '../../../domain/counting/numbers.ts'
import { type Category, itemsOf } from '../elements.ts'
import type { CombinatoricsContext } from '../state.ts'

/** Each field's label, and the types that call it otherwise. */
const LABELS = {
  n: ['n', { boxes: 'n (objetos)', SUB: 'n (elementos)' }],
  r: ['r (se toman)', {}],
  alpha: ['α (arriba)', {}],
  k: ['k', { boxes: 'k (cajas)', S1: 'k (ciclos)', S2: 'k (bloques)', partk: 'k (partes)' }],
  reps: ['repeticiones a, b, …', { multi: 'k₁, k₂, … (grupos)' }],
  word: ['o una palabra', {}],
  factors: ['opciones por etapa', {}],
} satisfies Record<string, [string, Partial<Record<CountTypeId, string>>]>
export type FieldKey = keyof typeof LABELS

/** 1, 4, 4, 2 of MISSISSIPPI. */
export const repetitionsOf = (word: string) =>
  parseRepetitions(word)
    .map(({ count }) => count)
    .join(', ')

/** The letters of the word, while nobody has written other repetitions than theirs. */
export const lettersThatCount = ({ word, reps }: { word: string; reps: string }) =>
  `${repetitionsOf(word).match(/\d+/g)}` === `${reps.match(/\d+/g)}`
    ? parseRepetitions(word).map(({ element }) => element)
    : []

export type Counting = ReturnType<typeof createCounting>

/** What is counted: the fields of each type, and how the elements, n, the word and the repetitions follow each other. */
export function createCounting(state: CombinatoricsContext['state']) {
  const type = () => countTypeById(state.type)!
  const takesWord = () => state.type === 'PR' || state.type === 'PCR'
  const followsElements = () => type().items && type().params.includes('n') && state.selected.length > 0

  if (!state.chosen.length) state.chosen = state.selected

  /** In their category's order. */
  function show(items: string[]) {
    state.selected = itemsOf(state).filter((item) => items.includes(item))
    if (followsElements()) state.n = String(state.selected.length)
  }

  function select(items: string[]) {
    show(items)
    state.chosen = state.selected
  }

  /** How many elements the fields ask for. */
  const wanted = () =>
    type().params.includes('reps') ? (state.reps.match(/\d+/g) ?? []).length : Number(state.n)

  /** So many elements, the chosen ones first; none, when the category has too few, or 3.125 are wanted. */
  function suit() {
    const items = [...new Set([...state.chosen, ...itemsOf(state)])]
    const isPossible = Number.isInteger(wanted()) && wanted() <= items.length
    show(isPossible ? items.slice(0, wanted()) : [])
  }

  return {
    type,
    /** Then n is the number of the chosen elements. */
    followsElements,
    select,
    /** Drops the elements that their category no longer has. */
    refresh: () => show(state.selected),
    /** Nothing for a field that the type does without. */
    labelOf(key: FieldKey): string | undefined {
      const [usual, others] = LABELS[key]
      const isAsked = key === 'word' ? takesWord() : type().params.includes(key)
      return isAsked ? ((others as Record<string, string>)[state.type] ?? usual) : undefined
    },
    setType(id: CountTypeId) {
      state.type = id
      if (!(takesWord() && lettersThatCount(state).length)) suit()
    },
    /** The numbers in the fields stay; only whoever lists elements of his own says with them how many there are. */
    setCategory(category: Category) {
      state.category = category
      state.chosen = []
      if (category === 'custom') select(itemsOf(state))
      else suit()
    },
    /** Something was typed there. A word writes its repetitions. */
    written(key: FieldKey) {
      if (key === 'word' && state.word.trim()) state.reps = repetitionsOf(state.word)
      else if (key === 'n' || ((key === 'reps' || key === 'word') && state.reps.trim())) suit()
    },
  }
}
