import { expect, test } from 'vitest'
import { NAMED_DIMENSIONS } from '../dimensions.ts'
import { unitDisplayName, unitFamilyOfDimension } from './families.ts'
import { searchUnits } from './search.ts'

test.each([
  ['m', 'm'],
  ['MeV', 'MeV'],
  ['kilom', 'km'],
  ['ohm', 'Ω'],
  ['libra', 'lb'],
])('the first unit for "%s" is %s', (query, first) => {
  expect(searchUnits(query)[0]?.show).toBe(first)
})

test('a magnitude finds its units, with or without the accent', () => {
  expect(searchUnits('presion', 99).map(({ show }) => show)).toEqual(
    expect.arrayContaining(['Pa', 'atm', 'psi']),
  )
  expect(searchUnits('Presión', 99)).toEqual(searchUnits('presion', 99))
})

test('letter case decides only the order, and no unit comes twice', () => {
  expect(
    searchUnits('mev')
      .map(({ show }) => show)
      .slice(0, 2)
      .toSorted(),
  ).toEqual(['MeV', 'meV'])
  const shown = searchUnits('micro', 40).map(({ show }) => show)
  expect(shown).toHaveLength(new Set(shown).size)
  expect(searchUnits('m', 6)).toHaveLength(6)
  expect(searchUnits('  ')).toEqual([])
})

test('families of dimensions that several share', () => {
  const family = (dim: keyof typeof NAMED_DIMENSIONS) => unitFamilyOfDimension(NAMED_DIMENSIONS[dim])?.name
  expect([family('angVel'), family('freq'), family('energy'), family('Th'), family('solid')]).toEqual([
    'Velocidad angular',
    'Frecuencia',
    'Energía y trabajo',
    'Temperatura',
    'Ángulo',
  ])
})

test('names of units', () => {
  expect(['km', 'µg', 'kg/m^3', 'kph', 'foo'].map(unitDisplayName)).toEqual([
    'kilómetro',
    'microgramo',
    'kg/m³',
    'km/h',
    'foo',
  ])
})
