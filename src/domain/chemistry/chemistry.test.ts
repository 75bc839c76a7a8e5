import { expect, test } from 'vitest'
import { parseChemFormula, prettyFormula } from './formula.ts'
import { idealGas, PRESSURE_UNITS, VOLUME_UNITS } from './ideal-gas.ts'
import { molarMass } from './molar-mass.ts'
import { readOptional } from './numbers.ts'
import { solutionPH } from './ph.ts'
import { dilution, prepareSolution, solutionFromMass } from './solutions.ts'

test.each([
  ['H2SO4', 'H₂SO₄', 98.072],
  ['CuSO4*5H2O', 'CuSO₄·5H₂O', 249.677],
  ['CuSO4.5H2O', 'CuSO₄·5H₂O', 249.677],
  ['CuSO4 5H2O', 'CuSO₄·5H₂O', 249.677],
  ['2 H2O', '2H₂O', 36.03],
  ['K4[Fe(CN)6]', 'K₄[Fe(CN)₆]', 368.346],
  ['C12H22O11 (s)', 'C₁₂H₂₂O₁₁', 342.297],
  ['AgCl(s) ↓', 'AgCl', 143.318],
  ['SO4^2-', 'SO₄²⁻', 96.056],
  ['SO4 2-', 'SO₄²⁻', 96.056],
  ['SO42-', 'SO₄²⁻', 96.056],
  ['Fe3+', 'Fe³⁺', 55.845],
  ['Fe⁺³', 'Fe³⁺', 55.845],
  ['NH4+', 'NH₄⁺', 18.039],
  ['CH3-CH2-OH', 'CH₃CH₂OH', 46.069],
  ['Co', 'Co', 58.933],
  ['CO', 'CO', 28.01],
  ['C9H20', 'C₉H₂₀', 128.259],
])('%s is shown as %s, which is read back', (typed, shown, mass) => {
  expect(prettyFormula(typed)).toBe(shown)
  expect(molarMass(typed).masa).toBeCloseTo(mass, 3)
  expect(parseChemFormula(shown)).toEqual(parseChemFormula(typed))
})

test.each([
  ['Na0H', 'letra O'],
  ['C02', 'letra O'],
  ['CaSO4·0.5H2O', 'letra O'],
  ['H2 2', 'el carácter « »'],
  ['O2-', 'se escriben con ^'],
  ['FeSCN2+', 'se escriben con ^'],
  ['H20', 'la letra O'],
  ['CuSO4 5H20', 'la letra O'],
  ['Cuo', 'mayúscula: «o» en «Cuo»'],
  ['Xy2', '«X» no es el símbolo'],
  ['Ca(OH', 'Falta cerrar un paréntesis con «)»'],
  ['(OH]', 'Sobra un «]»'],
  ['H2O·', 'punto del hidrato'],
  ['()', 'no tiene ningún elemento'],
  ['e-', 'El electrón'],
  ['(H99999999)999999999', 'demasiado grande'],
])('%s has no molar mass', (typed, message) => expect(() => molarMass(typed)).toThrow(message))

test('brackets without end are refused before they are read', () => {
  expect(() => molarMass('('.repeat(20_000))).toThrow('500 caracteres')
})

test('numbers are read as they are typed and as they are shown', () => {
  for (const text of ['−1,8e-5', '-1,8x10^-5', '-1.8×10⁻⁵', '-1.8*10^(-5)'])
    expect(readOptional(text, 'Ka')).toBe(-1.8e-5)
  for (const text of ['0x10', '1,2,3', '1e999', '2 3'])
    expect(() => readOptional(text, 'Ka')).toThrow('no es un número')
  expect(() => readOptional('4g', 'Masa')).toThrow('Masa: «4g»')
})

test.each([
  ['12 M', 'mol/L', 12],
  ['2·10^-3 M', 'mol/L', 0.002],
  ['1/2 L', 'L', 0.5],
  ['1,5 L', 'mL', 1500],
  ['2 atm', 'kPa', 202.65],
  ['27 °C', 'K', 300.15],
  ['250 mL', 'mol/L', 'Valor: el valor va en mol/L, no en mL.'],
  ['5 %', 'g', 'Valor: el valor va en g, no en %.'],
])('%s in %s', (typed, unit, expected) => {
  const read = () => readOptional(typed, 'Valor', unit)
  if (typeof expected === 'string') expect(read).toThrow(expected)
  else expect(read()).toBe(expected)
})

test.each([
  [{ tipo: 'acido-debil', C: 0.1, K: 1.8e-5 }, 2.875, 1.333],
  [{ tipo: 'base-debil', C: 0.1, pK: 4.75 }, 11.122, 1.325],
  [{ tipo: 'acido-debil', C: 1e-8, K: 1.8e-5 }, 6.978, 99.42],
  [{ tipo: 'acido-debil', C: 0.01, K: 1e10 }, 2, 100],
  [{ tipo: 'acido-debil', C: 0.1, K: 1e-13 }, 6.849, 0],
  [{ tipo: 'base-fuerte', C: 1e-8 }, 7.022, 0],
] as const)('the pH of %o', (solute, pH, ionised) => {
  const result = solutionPH(solute)
  expect(result.pH).toBeCloseTo(pH, 3)
  expect(result.ionizacion ?? 0).toBeCloseTo(ionised, 3)
})

test('with a constant and a pK, the first step says which was used', () => {
  expect(solutionPH({ tipo: 'acido-debil', C: 0.1, K: 1.8e-5, pK: 3 }).pasos[0]).toContain(
    'Se usa Ka = 1.8×10⁻⁵',
  )
})

test('solutions', () => {
  const brine = solutionFromMass({ formula: 'NaCl', gSoluto: 5.844, Vml: 250, densidad: 1.02 })
  expect([brine.molaridad, brine.molalidad, brine.pmm].map((x) => x!.toFixed(4))).toEqual([
    '0.4000',
    '0.4014',
    '2.2918',
  ])
  const acid = solutionFromMass({ formula: 'H2SO4', gSoluto: 49, gDisolvente: 51, densidad: 1.395 })
  expect(acid.molaridad).toBeCloseTo(6.97, 2)
  expect(() => solutionFromMass({ formula: 'NaCl', gSoluto: 100, Vml: 100, densidad: 1 })).toThrow(
    'pesar menos',
  )
  expect(() => solutionFromMass({ formula: 'NaCl', gSoluto: 1, Vml: 100, gDisolvente: 0 })).toThrow(
    'de disolvente',
  )
  expect(prepareSolution('NaOH', 0.1, 500).g).toBeCloseTo(1.9998, 4)
  expect(dilution({ C1: 2, V1: null, C2: 0.5, V2: 100 }).valor).toBe(25)
  expect(dilution({ C1: 0.1, V1: 3, C2: null, V2: 3 }).pasos.join()).not.toContain('Ojo')
})

test('a mole of gas at 0 °C and 1 atm, in every unit', () => {
  const gas = { P: 1, V: 22.413969545, n: 1, T: 273.15 }
  const near = (values: number[]) => values.map((value) => Number(value.toPrecision(5)))
  expect(near(PRESSURE_UNITS.map((uP) => idealGas({ ...gas, P: null, uP }).valor * 2))).toEqual([
    2, 202650, 202.65, 2.0265, 1520, 29.392,
  ])
  expect(near(VOLUME_UNITS.map((uV) => idealGas({ ...gas, V: null, uV, T: 0, uT: '°C' }).valor))).toEqual([
    22.414, 22414, 0.022414, 22414,
  ])
  expect(idealGas({ ...gas, n: null }).valor).toBeCloseTo(1, 8)
  expect(idealGas({ ...gas, n: 0.5, T: null, uT: '°C' }).valor).toBeCloseTo(273.15, 5)
  expect(() => idealGas({ ...gas, V: null, T: -300, uT: '°C' })).toThrow('mayor que 0 K')
  expect(() => idealGas({ ...gas, V: 0, P: null })).toThrow('El volumen tiene que ser positivo')
})
