/*
 * Filters the materials by family and words, then sorts them by name or by a property. Query and
 * searched text are normalized alike, so accents and capitals do not matter.
 */
import { type MaterialRecord, MaterialsTable } from '../../../../domain/physics/materials.ts'
import { hasWords, normalizeSearchText } from '../../../../domain/quantities/search-text.ts'
import type { SettingsOf } from '../../kit/fields.ts'
import type { FIELDS } from './settings.ts'

type Query = Pick<SettingsOf<typeof FIELDS>, 'mq' | 'mcat' | 'sort' | 'dir'>

/** The materials that were asked for, in order. Those without the sorted property come last, whichever the direction. */
export function listMaterials({ mq, mcat, sort, dir }: Query): MaterialRecord[] {
  const needle = normalizeSearchText(mq)
  return MaterialsTable.filter(
    ({ name, formula, cat }) =>
      (!mcat || cat === mcat) && hasWords(normalizeSearchText(`${name} ${formula}`), needle),
  ).sort((first, second) => {
    if (sort === 'name') return dir * SPANISH.compare(first.name, second.name)
    const [a, b] = [first[sort], second[sort]]
    // The direction multiplies just the numeric difference. With a null and b = 100 the result is
    // 1 − 0 = 1 in both directions, so a goes last; two nulls tie.
    return a === null || b === null ? Number(a === null) - Number(b === null) : dir * (a - b)
  })
}

const SPANISH = new Intl.Collator('es')
