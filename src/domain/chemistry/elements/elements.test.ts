import { expect, test } from 'vitest'
import { typicalIon } from '../typical-ion.ts'
import { electronConfiguration, electronsPerShell, orbitalBoxes, valenceElectrons } from './configuration.ts'
import { ELEMENTS, elementBySymbol, gridPosition } from './elements.ts'
import { IsotopeTable, NATURAL_ISOTOPE_COUNTS } from './isotopes.ts'
import { formatElementProperty, heatStep, propertyRange } from './properties.ts'
import { findElement, searchElements } from './search.ts'

const element = (symbol: string) => elementBySymbol(symbol)!
const sum = (terms: number[]) => terms.reduce((total, term) => total + term, 0)

test('every element has its own cell, Z electrons, and isotopes that agree with its mass', () => {
  expect(new Set(ELEMENTS.map(({ z }) => JSON.stringify(gridPosition(z)))).size).toBe(118)
  for (const { z, simbolo, masa, masaEsIsotopo } of ELEMENTS) {
    expect(sum(electronsPerShell(z)), simbolo).toBe(z)
    const isotopes = IsotopeTable[z - 1]!
    const total = sum(isotopes.map(([, abundance]) => abundance ?? 0))
    if (masaEsIsotopo) expect([masa, total], simbolo).toEqual([isotopes[0]![0], 0])
    else if (NATURAL_ISOTOPE_COUNTS[z]) expect(total, simbolo).toBeLessThan(100)
    else {
      expect(total, simbolo).toBeCloseTo(100, 3)
      const mean = sum(isotopes.map(([massNumber, abundance]) => (massNumber * (abundance ?? 0)) / 100))
      expect(Math.abs(mean - masa), simbolo).toBeLessThan(0.11)
    }
  }
})

test.each([
  ['Ga', 302.9146],
  ['In', 429.7485],
  ['Sn', 505.078],
  ['Zn', 692.677],
  ['Al', 933.473],
  ['Ag', 1234.93],
  ['Au', 1337.33],
  ['Cu', 1357.77],
])('%s melts where the temperature scale of 1990 puts it', (symbol, kelvin) => {
  expect(element(symbol).fusion).toBeCloseTo(kelvin, 1)
})

test('the state at 25 °C agrees with the melting and boiling points', () => {
  for (const { simbolo, estado, fusion, ebullicion } of ELEMENTS.slice(0, 94)) {
    expect(estado, simbolo).toBe(ebullicion! < 298.15 ? 'gas' : fusion! < 298.15 ? 'líquido' : 'sólido')
  }
})

test.each([
  ['He', 1, 18, 's', 'noble', '1s²', 'no forma iones'],
  ['Na', 3, 1, 's', 'alcalino', '[Ne] 3s¹', 'Na⁺'],
  ['Al', 3, 13, 'p', 'postransicion', '[Ne] 3s² 3p¹', 'Al³⁺'],
  ['N', 2, 15, 'p', 'nometal', '[He] 2s² 2p³', 'N³⁻'],
  ['Ar', 3, 18, 'p', 'noble', '[Ne] 3s² 3p⁶', 'no forma iones'],
  ['Cr', 4, 6, 'd', 'transicion', '[Ar] 4s¹ 3d⁵', 'varios'],
  ['Pd', 5, 10, 'd', 'transicion', '[Kr] 4d¹⁰', 'varios'],
  ['Sn', 5, 14, 'p', 'postransicion', '[Kr] 5s² 4d¹⁰ 5p²', 'Sn²⁺ o Sn⁴⁺'],
  ['La', 6, null, 'f', 'lantanido', '[Xe] 6s² 5d¹', 'varios'],
  ['Hf', 6, 4, 'd', 'transicion', '[Xe] 6s² 4f¹⁴ 5d²', 'varios'],
  ['Tl', 6, 13, 'p', 'postransicion', '[Xe] 6s² 4f¹⁴ 5d¹⁰ 6p¹', 'Tl⁺ o Tl³⁺'],
  ['Po', 6, 16, 'p', 'metaloide', '[Xe] 6s² 4f¹⁴ 5d¹⁰ 6p⁴', 'comparte'],
  ['Am', 7, null, 'f', 'actinido', '[Rn] 7s² 5f⁷', 'varios'],
  ['Lr', 7, null, 'f', 'actinido', '[Rn] 7s² 5f¹⁴ 7p¹', 'varios'],
  ['Ts', 7, 17, 'p', 'halogeno', '[Rn] 7s² 5f¹⁴ 6d¹⁰ 7p⁵', '—'],
])('the place, configuration and ion of %s', (symbol, periodo, grupo, bloque, familia, corta, ion) => {
  expect(element(symbol)).toMatchObject({ periodo, grupo, bloque, familia })
  expect(electronConfiguration(element(symbol).z).corta).toBe(corta)
  expect(typicalIon(element(symbol)).txt).toContain(ion)
})

test('shells and orbitals follow the corrected configuration', () => {
  expect(electronConfiguration(46).madelung).toBe('[Kr] 5s² 4d⁸')
  expect([electronsPerShell(46), valenceElectrons(46)]).toEqual([[2, 8, 18, 18], 0])
  expect(orbitalBoxes(26).map(({ boxes }) => boxes)).toEqual([[2], [2, 1, 1, 1, 1]])
  expect(() => electronConfiguration(119)).toThrow('va de 1 a 118')
})

test.each(
  Object.entries({
    26: 'Fe',
    fe: 'Fe',
    CU: 'Cu',
    ca: 'Ca',
    OXIGENO: 'O',
    hierr: 'Fe',
    cinc: 'Zn',
    tungsteno: 'W',
  }),
)('«%s» is %s', (text, symbol) => expect(findElement(text).simbolo).toBe(symbol))

test('a text that names no single element is refused, and searched for', () => {
  expect(() => findElement('cal')).toThrow('puede ser calcio, californio.')
  expect(() => findElement('119')).toThrow('has escrito 119')
  expect(searchElements('c', 3).map(({ simbolo }) => simbolo)).toEqual(['C', 'Cl', 'Ca'])
  expect(searchElements(' ')).toEqual([])
})

test.each([
  ['Hg', 'fusion', '234.31 K (−38.84 °C)'],
  ['He', 'fusion', '—'],
  ['H', 'densidad', '8.99×10⁻⁵ g/cm³'],
  ['Cu', 'anio', 'hacia el 9000 a. C.'],
] as const)('%s, %s: %s', (symbol, key, text) =>
  expect(formatElementProperty(element(symbol), key)).toBe(text),
)

test('a colour scale starts where its property says, and may be logarithmic', () => {
  expect(
    [-9000, 1700, 1830, 2010, null].map((year) => heatStep(year, 'anio', propertyRange('anio'))),
  ).toEqual([0, 0, 3, 5, null])
  expect(heatStep(1, 'densidad', propertyRange('densidad'))).toBe(4)
})
