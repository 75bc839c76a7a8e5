import { MATERIAL_COLUMNS, MATERIAL_FAMILIES } from '../../../../domain/physics/materials.ts'
import { PHYSICAL_CONSTANTS } from '../../../../domain/quantities/constants.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { named } from '../../kit/fields.ts'

const CATEGORIES = [...new Set(PHYSICAL_CONSTANTS.map(({ category }) => category))]
const PROPERTIES = MATERIAL_COLUMNS.map(({ k }) => k)

const filterBy = (names: readonly string[]) =>
  named([{ id: '', name: 'Todas' }, ...names.map((name) => ({ id: name, name }))])

/** Both stay as they were set, perhaps long ago. */
export const nothingFound = (noun: string, group: string, text: string) =>
  `Ninguna ${noun}${group && ` de «${group}»`} coincide con «${text.trim()}».`

/** A field that filters its table as it is typed. */
export const SEARCH = { live: true, wide: true, inputmode: 'text' } as const

/** An empty filter lets everything through. */
export const FIELDS = {
  mode: named({ const: 'Constantes', mat: 'Materiales', more: 'Más tablas' }),
  q: saved.text('', 200),
  cat: filterBy(CATEGORIES),
  mq: saved.text('', 200),
  mcat: filterBy(MATERIAL_FAMILIES),
  cols: saved.list(saved.choice(PROPERTIES), PROPERTIES.length, ['rho', 'c', 'Tf', 'Te', 'E', 'n']),
  sort: saved.choice(['name', ...PROPERTIES]),
  dir: saved.choice([1, -1]),
}
