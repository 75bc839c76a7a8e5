import { MATERIAL_COLUMNS, MATERIAL_FAMILIES } from '../../../../domain/physics/materials.ts'
import { PHYSICAL_CONSTANTS } from '../../../../domain/quantities/constants.ts'
import * as saved from '../../../../kit/frames/schema.ts'

export const CATEGORIES = [...new Set(PHYSICAL_CONSTANTS.map(({ category }) => category))]
const PROPERTIES = MATERIAL_COLUMNS.map(({ k }) => k)

/** An empty filter lets everything through. */
export const FIELDS = {
  mode: saved.choice(['const', 'mat', 'more']),
  q: saved.text('', 200),
  cat: saved.choice(['', ...CATEGORIES]),
  mq: saved.text('', 200),
  mcat: saved.choice<string>(['', ...MATERIAL_FAMILIES]),
  cols: saved.list(saved.choice(PROPERTIES), PROPERTIES.length, ['rho', 'c', 'Tf', 'Te', 'E', 'n']),
  sort: saved.choice(['name', ...PROPERTIES]),
  dir: saved.choice([1, -1]),
}

export const filterOptions = (names: readonly string[]) => [
  ['', 'Todas'] as const,
  ...names.map((name) => [name, name] as const),
]
