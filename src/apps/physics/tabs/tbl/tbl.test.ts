/*
 * Checks how the tables write their numbers and how the list of materials is searched and sorted.
 * The expected names and counts come from the real data, so adding a material can call for new
 * figures here.
 */
import { expect, test } from 'vitest'
import { MATERIAL_FAMILIES } from '../../../../domain/physics/materials.ts'
import { PHYSICAL_CONSTANTS } from '../../../../domain/quantities/constants.ts'
import { listMaterials } from './material-list.ts'
import { formatFullPrecision, formatSci } from './numbers.ts'

// The two borderline cases depend on rounding: 999999.7 to six digits is 1 000 000, which is no
// longer below the plain limit, so it is shown as a power of ten.
test.each([
  [6.62607015e-34, '6,626×10⁻³⁴'],
  [-1.23456789, '−1,23457'],
  [9.9999e-5, '1×10⁻⁴'],
  [999999.7, '1×10⁶'],
  [0, '0'],
  [null, '—'],
])('%d is shown as %s', (value, text) => {
  expect(formatSci(value)).toBe(text)
})

test('a copied constant loses no digit', () => {
  for (const { value } of PHYSICAL_CONSTANTS) expect(Number(formatFullPrecision(value))).toBe(value)
})

/**
 * Starts from an unfiltered query sorted by name, so a test names only what it changes.
 */
const names = (query: Partial<Parameters<typeof listMaterials>[0]>) =>
  listMaterials({ mq: '', mcat: '', sort: 'name', dir: 1, ...query }).map(({ name }) => name)

test('materials are found without accents and by family', () => {
  expect(names({ mq: 'VIDRIO' })).toEqual(['Lana de vidrio', 'Vidrio común', 'Vidrio Pyrex'])
  expect(names({ mq: 'niquel' })).toEqual(['Níquel'])
  expect(MATERIAL_FAMILIES.map((mcat) => names({ mcat }).length)).toEqual([19, 9, 9, 7, 5, 13])
})

test.each([
  [1, 'Helio'],
  [-1, 'Tungsteno'],
] as const)('by boiling point in direction %d, %s is first and those without one last', (dir, first) => {
  // Glass wool has no boiling point, so it closes the list in both directions.
  const sorted = names({ sort: 'Te', dir })
  expect([sorted[0], sorted.at(-1)]).toEqual([first, 'Lana de vidrio'])
})
