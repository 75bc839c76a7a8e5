/*
 * Exercises balancing, limiting reactants and unit conversion through their public functions, with
 * the parser and the null space reached only through `balanceEquation`. Refusals are matched by a
 * fragment of the Spanish message, so rewording a message can break a test.
 */
import { expect, test } from 'vitest'
import { balanceEquation } from './balance.ts'
import { convertAmount, type GivenAmount, limitingReagent } from './stoichiometry.ts'

// The rows vary the arrow, the spacing and the way charges are written. The typed 2, 1/2 and 7 of
// the second row are dropped, because that reaction already has a single solution.
test.each([
  ['KMnO4 + HCl -> KCl + MnCl2 + Cl2 + H2O', [2, 16, 2, 2, 5, 8]],
  ['MnO4^-+Fe^2++H^+=Mn^2++Fe^3++H2O', [1, 5, 8, 1, 5, 4]],
  ['2H2(g) + 1/2 O2 (g) => 7H2O(l)', [2, 1, 2]],
  ['Cu^2+(ac) + 2e- ⇌ Cu(s)', [1, 2, 1]],
  ['Cr2O7^2- + H^+ + e -> Cr^3+ + H2O', [1, 14, 6, 2, 7]],
  ['2 KMnO4 + 5H2O2 + H2SO4 -> K2SO4 + MnSO4 + O2 + H2O', [2, 5, 3, 1, 2, 5, 8]],
  ['CuSO4*5H2O → CuSO4 + H2O', [1, 1, 5]],
  ['C3H8 + O2 --> CO2 + H2O', [1, 5, 3, 4]],
  ['H^++OH^-->H2O', [1, 1, 1]],
  ['MnO4- + Fe2+ + H+ → Mn2+ + Fe3+ + H2O', [1, 5, 8, 1, 5, 4]],
  [
    'K4Fe(CN)6 + KMnO4 + H2SO4 = KHSO4 + Fe2(SO4)3 + MnSO4 + HNO3 + CO2 + H2O',
    [10, 122, 299, 162, 5, 122, 60, 60, 188],
  ],
])('%s is balanced, and so is what is shown of it', (equation, coefficients) => {
  const { coeficientes, texto } = balanceEquation(equation)
  expect(coeficientes).toEqual(coefficients)
  // What is shown must be readable as input again and must come out unchanged.
  expect(balanceEquation(texto).texto).toBe(texto)
})

test('the steps and the check of a balance', () => {
  expect(
    balanceEquation('C3H8 + O2 -> CO2 + H2O')
      .pasos.slice(1)
      .map(({ txt }) => txt),
  ).toEqual([
    'C: 3a −c = 0\nH: 8a −2d = 0\nO: 2b −2c −d = 0',
    expect.stringContaining('rango 3 y 4 incógnitas: queda 1 libre (d)'),
    'a = 1/4·d · b = 5/4·d · c = 3/4·d · d = d',
    'Se multiplica por 4: a = 1, b = 5, c = 3, d = 4',
  ])
  // The charge is the last row. On the left −1 + 5·2 + 8·1 = 17, and on the right 2 + 5·3 = 17.
  const { comprobacion } = balanceEquation('MnO4^- + Fe^2+ + H^+ -> Mn^2+ + Fe^3+ + H2O')
  expect(comprobacion.at(-1)).toEqual({ el: 'carga', izq: 17, der: 17 })
})

// The fourth row types just one coefficient, which fixes no ratio, so its two reactions stay
// mixed. The row with huge subscripts needs coefficients near 1e18, beyond the safe integers.
test.each([
  ['NaCl -> Na', 'El Cl aparece solo en los reactivos'],
  ['H2O -> H2O2', 'solución trivial'],
  ['H2 + O2 -> H2O2 + H2O', 'mezcla 2 reacciones'],
  ['KMnO4 + 5H2O2 + H2SO4 -> K2SO4 + MnSO4 + O2 + H2O', 'Hacen falta 2'],
  ['CO2 + O2 -> CO', 'al otro lado'],
  ['Na+ + O2- -> Na2O', 'Las cargas se escriben con ^'],
  ['Zn + Cu+2 -> Zn+2 + Cu', 'Las cargas se escriben con ^'],
  ['H2 + O2 -> 2', 'Faltan los productos'],
  ['H^+ + 0H^- -> H2', 'letra O'],
  ['H2 + O2', 'con una flecha'],
  ['H = H = H', 'más de una flecha'],
  ['H999999937 + O999999929 -> H999999893O999999883', 'demasiado grandes'],
  [`${'H+'.repeat(300)}H=H`, '500 caracteres'],
])('%s is refused', (equation, message) => expect(() => balanceEquation(equation)).toThrow(message))

const g = (valor: number): GivenAmount => ({ valor, unidad: 'g' })
const mol = (valor: number): GivenAmount => ({ valor, unidad: 'mol' })
const WATER = 'H2 + O2 -> H2O'

// The same proportions at very small and very large amounts must give the same answer, so
// comparisons cannot rest on a fixed tolerance. At scale 1, H2 has 1.984 / 2 = 0.992 and O2 has
// 0.500 / 1, so O2 runs out.
test.each([1, 1e-13, 1e9])('the limiting reactant and the yield, at a scale of %d', (scale) => {
  const { limitante, especies, rendimiento } = limitingReagent(WATER, [g(4 * scale), g(16 * scale)], {
    real: 9 * scale,
  })
  expect(limitante).toBe(1)
  expect(especies.map(({ gFinal }) => (gFinal / scale).toFixed(3))).toEqual(['1.984', '0.000', '18.016'])
  expect(rendimiento).toBeCloseTo(49.955, 2)
})

test('zero is limiting, blank is in excess, and a tie goes to the first', () => {
  // A weighed zero stops the reaction, so the yield is null even though a real mass was given.
  const none = limitingReagent(WATER, [g(4), g(0)], { real: 1 })
  expect([none.limitante, none.especies[2]!.gFinal, none.rendimiento]).toEqual([1, 0, null])
  expect(limitingReagent(WATER, [g(4), null]).especies[2]!.gFinal).toBeCloseTo(35.744, 3)
  expect(() => limitingReagent(WATER, [g(4), g(-1)])).toThrow('O₂ no puede ser negativa')
  // In floating point 0.3 / 3 falls just below 0.1, so a plain comparison would pick H2 and leave
  // a trace of N2.
  const tie = limitingReagent('N2 + H2 -> NH3', [mol(0.1), mol(0.3)])
  expect([tie.limitante, ...tie.especies.map(({ molFinal }) => molFinal)]).toEqual([0, 0, 0, 0.2])
})

test('grams, moles and particles', () => {
  // Scaled down because `toBeCloseTo` compares decimal places, not significant figures.
  expect(convertAmount('H2O', 36, 'g').part / 1e24).toBeCloseTo(1.2034, 4)
  expect(convertAmount('H2O', 6.02214076e23, 'part').g).toBeCloseTo(18.015, 9)
  // 1e300 mol would be about 6e323 particles, more than a number can hold.
  expect(() => convertAmount('H2O', 1e300, 'mol')).toThrow('se sale')
})
