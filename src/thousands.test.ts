import { expect, test } from 'vitest'
import { operations } from './apps/calculator/operations/catalog.ts'
import { readField } from './apps/calculator/operations/fields.ts'
import type { FormSpec } from './apps/calculator/operations/operation.ts'
import { parseCurrencyRates } from './apps/finance/money/currency.ts'
import { parseAmount } from './apps/finance/numbers/numerals.ts'
import { createReader } from './apps/finance/parts/reader.ts'
import { FIGURES } from './apps/geometry/plane/figures.ts'
import { readMeasures } from './apps/geometry/screen/measure-fields.ts'
import { inOwnMarks, readGridPaste } from './apps/matrices/library/editing.ts'
import { loadMatrixOperand } from './apps/matrices/library/operand.ts'
import { evaluateFormula, type Formula, readFormula as readSheetFormula } from './apps/sheet/book/formula.ts'
import { formulaRemarks } from './apps/sheet/book/remarks.ts'
import { parseCellNumber } from './apps/stats/data/list-text.ts'
import { findProcedure } from './apps/stats/inference/procedures/catalog.ts'
import type { Values } from './apps/stats/inference/procedures/fields.ts'
import { readValue as readConversion, valueIn, withTypedUnits } from './apps/units/conversion.ts'
import { evaluateLine } from './apps/units/line.ts'
import { unitsSchema } from './apps/units/state.ts'
import { readOptional } from './domain/chemistry/numbers.ts'
import { readCountInteger } from './domain/counting/inputs.ts'
import { parseConicEquation } from './domain/geometry/conic-equation.ts'
import { parseElectricValue } from './domain/physics/electricity/typed-values.ts'
import { typedNumber, typedWhole } from './domain/statistics/readers.ts'
import NumericEngine from './engines/numeric/engine.ts'
import { readNumber, readWhole } from './engines/typed/numbers.ts'
import { nxReadInt, nxReadNumber } from './kit/frames/numeric/numeric-readers.ts'
import { readValue as readLaboratory } from './kit/written-value.ts'
import { EngineManager } from './shell/apps/engines.ts'

/** One mark before three digits is read by what the field asks for, never by the digits. */
const TEXTS = ['2,500', '1.250', '12.345', '12.340', '1.234,50', '10 000', '1.234.567']
const MEASURES = [2.5, 1.25, 12.345, 12.34, 1234.5, 10000, 1234567]
const MONEY = [2500, 1250, 12345, 12340, 1234.5, 10000, 1234567]

const engines = new EngineManager({ emit() {} }, { numeric: async () => ({ default: NumericEngine }) })

/** A field of Operaciones. */
const operation = (id: string, key: string) => (text: string) => {
  const { fields } = operations.find((operation) => 'id' in operation && operation.id === id) as FormSpec
  return Number(readField(key, fields[key]!, { [key]: text.replaceAll(' ', '\\,') }).text)
}
const finance = (kind: 'amount' | 'quotation' | 'percent' | 'number') => (text: string) =>
  createReader({ engines }, { field: text }, {})
    [kind]('field', 'el dato')
    .then((value) => value.times(kind === 'percent' ? 100 : 1).toNumber())

const FIELDS: Record<string, [read: (text: string) => unknown, expected: number[]]> = {
  'most fields': [readNumber, MEASURES],
  'forms of the numeric apps': [(text) => nxReadNumber({ engines }, text, 'x'), MEASURES],
  'Unidades, Convertir': [readConversion, MEASURES],
  Química: [(text) => readOptional(text, 'Masa'), MEASURES],
  Física: [(text) => readLaboratory(text, 'kg'), MEASURES],
  'Física, circuits': [parseElectricValue, MEASURES],
  'Estadística, fields': [typedNumber, MEASURES],
  'Estadística, lists': [parseCellNumber, MEASURES],
  'Operaciones, a quantity': [operation('percent', 'c'), MEASURES],
  'Operaciones, money': [operation('loan', 'c'), MONEY],
  'Finanzas, money': [finance('amount'), MONEY],
  'Finanzas, extra payments': [(text) => parseAmount(text)?.toNumber(), MONEY],
  'Finanzas, the price of a bond': [finance('quotation'), MEASURES],
  'Finanzas, rates': [finance('percent'), MEASURES],
  'Finanzas, times': [finance('number'), MEASURES],
}
test.each(Object.entries(FIELDS))('%s', async (_, [read, expected]) => {
  const values = await Promise.all(TEXTS.map((text) => read(text)))
  expect(values).toEqual(expected.map((value) => expect.closeTo(value, 9)))
})

test('fields for whole numbers', async () => {
  for (const [at, text] of TEXTS.entries()) {
    const value = MONEY[at]!
    if (!Number.isInteger(value)) continue
    expect([readWhole(text), typedWhole(text), operation('loan', 'n')(text)]).toEqual([value, value, value])
    expect(await nxReadInt({ engines }, text, 'n', 1, 1e7)).toBe(value)
    if (value <= 12345) expect(readCountInteger(text, 'n', { max: 20_000n })).toBe(BigInt(value))
  }
})

test('one writer writes numbers in one way: 2,5 beside 1.234 makes it a thousand and some', async () => {
  const [weight] = evaluateLine('1.234 kg * 9,8 m/s^2', unitsSchema.defaults().calc, 'rad')
  expect(weight).toMatchObject({
    text: '12093.2 N',
    notes: [expect.stringContaining('«1.234» se lee como 1234')],
  })
  const formula = readSheetFormula('=2,5*1.345') as Formula
  expect(evaluateFormula(formula, { read: () => null, newSource: () => 0 } as never)).toBe(3362.5)
  expect(formula.numerals).toEqual([expect.stringContaining('como 1345')])
  const remarksOn = (A1: string) =>
    formulaRemarks({ name: 'H', cells: { A1, B1: '=A1*1.346' }, values: new Map() }, 'B1').map(
      ({ text }) => text,
    )
  expect([remarksOn('2,5'), remarksOn('2.5')]).toEqual([[expect.stringContaining('como 1.346')], []])
  expect(readGridPaste('45,5\t2.050,75\t1.200')?.cells).toEqual([['45.5', '2050.75', '1200']])

  const matrix = loadMatrixOperand({ A: { cells: [['1.250', '2,5', '≈3.125']] } }, 'A')
  expect(matrix.rows).toEqual([['1250', '5/2', '3.125']])
  expect(matrix.notes).toEqual([expect.stringContaining('«1.250» se lee como 1250')])
  const typed = [['1.234', '2,5']]
  const pasted = inOwnMarks([['4.5', '3/4']], '4.5\t3/4', typed)
  expect(loadMatrixOperand({ A: { cells: [...typed, ...pasted] } }, 'A').rows).toEqual([
    ['1234', '5/2'],
    ['9/2', '3/4'],
  ])
  expect(inOwnMarks([['2050.75', '1']], '2.050,75\t1', [['1.234']])).toEqual([['2050,75', '1']])
  expect(inOwnMarks([['4.5']], '4,5', [['1,234', '2.5']])).toEqual([['4.5']])
  const { params } = FIGURES.rectangulo
  const [base, height] = params.map(([key]) => key)
  const sides = { rectangulo: { [base!]: '1.250', [height!]: '2,5' } }
  expect(Object.values(readMeasures(sides, 'rectangulo', params))).toEqual([1250, 2.5])

  const answer = async (id: string, values: Values) =>
    findProcedure(id).run(values, { lists: {}, titles: {} } as never)
  const sample = { src: 'sum', n: '40', m: '1.845', s: '212,5', conf: '0.95' }
  expect(await answer('ci-mean-t', sample)).toMatchObject({ est: 1845, E: expect.closeTo(67.96, 2) })
  const tbl = [
    ['1.250', '980'],
    ['1.100', '1.340'],
  ]
  expect(await answer('chitable', { tbl, kind: 'independence', yates: 'no', alpha: '0.05' })).toMatchObject({
    stat: expect.closeTo(56.11, 2),
  })
  expect(parseCurrencyRates('USD 0,92\nCLP 1.045').get('CLP')!.rate.toNumber()).toBe(1045)
})

test.each([
  ['x^2 + 2,5y^2 = 1.234', { A: 2, C: 5, F: -2468 }],
  ['21.234,5x + 1.234y = 0', { D: 42469, E: 2468 }],
  ['1.125x^2 + 2.5y^2 = 1', { A: 9, C: 20, F: -8 }],
])('the sides of %s are read by one another', (text, q) => {
  expect(parseConicEquation(text, { allowLinear: true })).toMatchObject({ q })
})

test('the price of a bond is near its nominal value, and a list of rates has commas or not', async () => {
  const read = createReader({ engines }, { price: '1.050', rates: '3,1 % 8,4 %', more: '3,1, 8,4' }, {})
  const near = await read.amount('price', 'el valor')
  expect(Number(await read.quotation('price', 'el precio', { near }))).toBe(1050)
  for (const key of ['rates', 'more'] as const)
    expect((await read.rates(key, 'la tasa')).map(Number)).toEqual([0.031, 0.084])
})

test('a unit may be typed, and one of something else is refused by its name', () => {
  expect([readOptional('1,500 g', 'Masa', 'g'), readOptional('250 cm³', 'Volumen', 'mL')]).toEqual([1.5, 250])
  expect(() => readOptional('2 L', 'Masa', 'g')).toThrow('Masa: el valor va en g, no en L.')
  const state = { ...unitsSchema.defaults().convert, to: 'ft' }
  expect(withTypedUnits({ ...state, value: '90 km/h' })).toMatchObject({ value: '90', from: 'km/h' })
  const line = { value: '90 km/h a m/s' }
  expect(withTypedUnits({ ...state, ...line })).toMatchObject({ value: '90', from: 'km/h', to: 'm/s' })
  expect(valueIn({ ...state, value: '3,750 km' }, 'm')).toMatchObject({ value: 3750 })
  expect(['12 €', '1.200 €', '$12'].map(readConversion)).toEqual([12, 1200, 12])
})
