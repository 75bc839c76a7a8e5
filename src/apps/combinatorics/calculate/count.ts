import { countByType, countTypeById } from '../../../domain/counting/count-types.ts'
import { readRepetitions } from '../../../domain/counting/inputs.ts'
import { type CaseListing, listCases } from '../../../domain/counting/listing.ts'
import { itemsOf } from '../elements.ts'
import type { CombinatoricsContext } from '../state.ts'
import { lettersThatCount, repetitionsOf } from './counting.ts'

/**
 * The count that the form asks for, and the work that finds its first cases. Throws the sentence that says why there is
 * no count.
 */
export function countAndList(state: CombinatoricsContext['state']) {
  const { params, items } = countTypeById(state.type)!
  const count = countByType(state.type, state)
  const hasRepetitions = items && params.includes('reps')
  const letters = hasRepetitions ? lettersThatCount(state) : []
  const word = hasRepetitions && !letters.length && state.word.trim()
  const elements = letters.length ? letters : items ? state.selected : []
  const repetitions = hasRepetitions && elements.length ? readRepetitions(state.reps).length : elements.length
  if (repetitions !== elements.length) {
    throw new Error(
      `Has elegido ${elements.length} elementos pero escribiste ${repetitions} repeticiones: deben coincidir (una por elemento).`,
    )
  }
  const own = items && params.includes('n') && state.category === 'custom' ? itemsOf(state).length : 0
  const remark = word
    ? `«${word}» no cuenta: sus repeticiones son ${repetitionsOf(word)}.`
    : own > 0 && own < Number(state.n) && `Tus ${own} elementos no cuentan: n es ${state.n}.`
  function* listing(): Generator<void, CaseListing> {
    // Where there is nothing to find, the search for it could be long.
    if (count.value === 0n)
      return { shape: 'tuple', cases: [], truncated: false, note: 'No hay ningún caso.' }
    try {
      return yield* listCases(state.type, state, elements, state.limit)
    } catch (error) {
      return { shape: 'tuple', cases: [], truncated: false, note: (error as Error).message }
    }
  }
  return { count, listing: listing(), remark }
}
