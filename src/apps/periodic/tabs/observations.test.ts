/*
 * Checks the remarks on bonds and shared places, with elements looked up by symbol.
 */
import { expect, test } from 'vitest'
import { findElement } from '../../../domain/chemistry/elements/search.ts'
import { observationsOn } from './observations.ts'

test.each([
  ['Na Cl', 'sería iónico'],
  ['Cu Mg', 'sería metálico'],
  ['H F', 'covalente muy polar'],
  ['F Pt', 'Entre 0,4 y 1,7'],
  ['Cs Xe', 'Un gas noble'],
  ['C H', 'covalente apolar'],
])('the bond of %s', (symbols, bond) => {
  // Step 0 is the ranking, and step 1 holds the verdict on the bond.
  expect(observationsOn(symbols.split(' ').map(findElement))[1]!.nota).toContain(bond)
})

test('two lanthanides share a period, and no group', () => {
  const texts = observationsOn(['La', 'Ce'].map(findElement)).map(({ txt }) => txt)
  // The first two steps are about bonding.
  expect(texts.slice(2)).toEqual(['Todos son del periodo 6'])
})
