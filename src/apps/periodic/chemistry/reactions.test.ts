/*
 * Checks that written amounts follow their reaction when the equation is retyped, and that records
 * saved in earlier shapes still give the right amounts. Both tables go through `shown`, which
 * restores a record with `periodicSchema`, asks `reactionOf` for the reaction and squeezes it into
 * one line to compare.
 */
import { expect, test } from 'vitest'
import { periodicSchema } from '../state.ts'
import { reactionOf } from './reactions.ts'

/** What the form shows for an equation, in short: «H2 28 g, N2 - > NH3* 30». */
function shown(record: object, equation?: string): string {
  const { estequiometria } = periodicSchema.restore({ quimica: { estequiometria: record } }).quimica
  const { reactivos, productos } = reactionOf(equation ?? estequiometria.eq, estequiometria.reacciones)
  // A blank amount leaves the bare formula, without its unit; among the products, the star marks
  // the one obtained.
  const amounts = reactivos.map(({ de, v, u }) => (v ? `${de} ${v} ${u}` : de))
  const masses = productos.map(({ de, g, obtenido }) => `${de}${obtenido ? '*' : ''}${g && ` ${g}`}`)
  return `${amounts.join(', ')} > ${masses.join(', ')}`
}

const ethanol = {
  reactivos: [
    { de: 'C2H6O', v: '46', u: 'g' },
    { de: 'O2', v: '2', u: 'mol' },
  ],
  productos: [
    { de: 'CO', g: '40', obtenido: true },
    { de: 'H2O', g: '', obtenido: false },
  ],
}

// In the second row H2O is found by name, and CO2, being new, takes over what was left by CO: its
// 40 and its star. In the fourth the reactants differ, so nothing carries over and the first
// product gets the star.
test.each([
  ['C2H6O + O2 -> CO + H2O', 'C2H6O 46 g, O2 2 mol > CO* 40, H2O'],
  ['3 O2 + C₂H₆O(l) = 3 H2O + 2 CO2', 'O2 2 mol, C2H6O 46 g > H2O, CO2* 40'],
  ['C2H6O + O2 -> H', 'C2H6O 46 g, O2 2 mol > H* 40'],
  ['C2H6 + O2 -> CO + H2O', 'C2H6, O2 > CO*, H2O'],
  ['O2 + H2 -> H2O', 'O2 16 g, H2 4 g > H2O*'],
])('amounts belong to a reaction, however it is written: %s', (equation, expected) => {
  const { reacciones } = periodicSchema.defaults().quimica.estequiometria
  expect(shown({ reacciones: [ethanol, ...reacciones] }, equation)).toBe(expected)
})

const grams = (v: string) => ({ v, u: 'g' })
/**
 * The example's own amounts, keyed in two ways. Unchanged, they must not count for another
 * reaction, which is why CH4 + O2 comes out blank below.
 */
const [byPlace, byFormula] = [
  { 0: grams('4'), 1: grams('16') },
  { H2: grams('4'), O2: grams('16') },
]
// With H2 changed to 6 g the amounts are no longer the example's, so they count for N2 + H2; its
// `prod` of H2O is no product there, and the first one, NH3, is taken.
test.each([
  [
    'by place',
    { eq: 'N2 + 3H2 -> NH3', datos: { 0: grams('28'), 1: { v: '3', u: 'mol' } }, prod: '0', real: '30' },
    'N2 28 g, H2 3 mol > NH3* 30',
  ],
  [
    'the second product',
    { eq: 'CH4 + O2 -> CO2 + H2O', datos: { 0: grams('8'), 1: grams('') }, prod: '1', real: '9' },
    'CH4 8 g, O2 > CO2, H2O* 9',
  ],
  [
    "an example's, by place",
    { eq: 'CH4 + O2 -> CO2 + H2O', datos: byPlace, prod: '0', real: '' },
    'CH4, O2 > CO2*, H2O',
  ],
  [
    'the example, by place',
    { eq: 'H2 + O2 -> H2O', datos: byPlace, prod: '0', real: '15' },
    'H2 4 g, O2 16 g > H2O* 15',
  ],
  [
    'by formula',
    {
      eq: 'N2 + H2 -> NH3',
      pedido: { datos: { ...byFormula, H2: grams('6'), N2: grams('28') }, prod: 'H2O', masas: { NH3: '30' } },
    },
    'N2 28 g, H2 6 g > NH3* 30',
  ],
  [
    "beside an example's",
    {
      eq: 'C3H8 + O2 -> CO2 + H2O',
      pedido: { datos: { ...byFormula, C3H8: grams('44') }, prod: 'H2O', masas: {} },
    },
    'C3H8 44 g, O2 > CO2, H2O*',
  ],
  [
    'no equation',
    { eq: 'H2 +', datos: byPlace, prod: '0', real: '' },
    'H2 4 g, O2 16 g > H2O*',
    'H2 + O2 -> H2O',
  ],
])('amounts of an earlier record: %s', (_, record, expected, equation?: string) => {
  expect(shown(record, equation)).toBe(expected)
})
