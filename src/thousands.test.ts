import { expect, test } from 'vitest'
import { operations } from './apps/calculator/operations/catalog.ts'
import { readField } from './apps/calculator/operations/fields.ts'
import type { FormSpec } from './apps/calculator/operations/operation.ts'
import { parseAmount } from './apps/finance/numbers/numerals.ts'
import { createReader } from './apps/finance/parts/reader.ts'
import { parseCellNumber } from './apps/stats/data/list-text.ts'
import { readValue as readConversion } from './apps/units/conversion.ts'
import { readOptional } from './domain/chemistry/numbers.ts'
import { readCountInteger } from './domain/counting/inputs.ts'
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
