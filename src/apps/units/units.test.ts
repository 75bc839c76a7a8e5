import { expect, test } from 'vitest'
import { findConstant, PHYSICAL_CONSTANTS } from '../../domain/quantities/constants.ts'
import { UNIT_FAMILIES } from '../../domain/quantities/units/families.ts'
import { evaluateUnits } from '../../domain/quantities/units-engine.ts'
import { constantText, findConstants, formatWithUncertainty } from './constants.ts'
import { conversionLine, convert, readValue } from './conversion.ts'
import { asFactor, evaluateLine, suggest } from './line.ts'

function si(line: string) {
  const result = evaluateUnits(line)
  if (result.kind !== 'value') throw new Error(`${line}: ${result.error}`)
  return result.quantity.si
}

test.each(['', '2 s', '2', '2 ', '2 s*', '2 m²', '(2 kg)'])(
  'every constant keeps its value after "%s"',
  (before) => {
    for (const constant of PHYSICAL_CONSTANTS) {
      const line = before + asFactor(constantText(constant, before), before)
      expect(si(line) / constant.value, line).toBeCloseTo(before ? 2 : 1, 12)
    }
  },
)

test('a suggested constant is that constant, and a suggested unit that unit', () => {
  const [constant, unit] = suggest('5e14 Hz*h').suggestions.filter(({ label }) => label === 'h')
  expect(si(`5e14 Hz*${constant!.text}`) / 3.313035075e-19).toBeCloseTo(1, 9)
  expect(unit!.text).toBe('h')
  expect(suggest('k_').suggestions[0]!.isConstant).toBe(true)
  expect(findConstants('R')[0]).toBe(findConstant('R'))
})

test.each(['1,5', '10 000', '1/2', '1+2', '-40', ''])(
  '"%s" means in Calcular what it means in Convertir, in every unit',
  (typed) => {
    for (const { units } of UNIT_FAMILIES) {
      for (const from of units) {
        const line = conversionLine(typed, from, from)
        expect(evaluateUnits(line), line).toMatchObject({
          display: { text: convert(readValue(typed || '1'), from, from).text },
        })
      }
    }
  },
)

test('a consumption is turned over, in Convertir and in the line that it sends', () => {
  expect(convert(20, 'km/L', 'L/km').text).toBe('0.05 L/km')
  expect(convert(0.05, 'L/km', 'mi/gal').value).toBeCloseTo((20 * 3.785411784) / 1.609344, 9)
  expect(evaluateUnits(conversionLine('12,5', 'km/L', 'L/km'))).toMatchObject({
    display: { text: '0.08 L/km' },
  })
  expect(() => convert(0, 'km/L', 'L/km')).toThrow('no tiene inverso')
})

test.each([
  ['sqrt(2*9,8 m/s^2*10 m)', '14 m/s'],
  ['sin(30)*9,8 N', '4.9 N'],
  ['0,5*max(1,2)', '1'],
  ['max(1,5, 2)', '2'],
  ['max(1,5 m; 2,5 m)', '2.5 m'],
  ['3/4 h + 10 min', '0.9166666667 h'],
  ['1 h 30 min → min', '90 min'],
  ['90 km/1 h 30 min', '60 km/h'],
  ['5 ft 11 in → cm', '180.34 cm'],
  ['2 h 1 min 30 s - 1 min 30 s', '2 h'],
  ['2 m 3 s', '6 m·s'],
  ['5 m3 → L', '5000 L'],
  ['2 kg*9,8 m/s2', '19.6 N'],
  ['2 sen 30° N', '1 N'],
  ['√(2,25 m²)', '1.5 m'],
  ['45°30′', '45.5°'],
  ['10 000 µm − 2,5·10⁻³ m', '7500 µm'],
  ['3 kg·(2 m/s)²/2 en J', '6 J'],
])('in degrees, %s is %s', (line, text) => {
  expect(evaluateLine(line, { ans: null, sig: 10, notation: 'auto' }, 'deg')[0]).toMatchObject({ text })
})

test.each(['3 m', 'x = 1', '1/0', '1,2,3', '10 00', 'c', '30°'])('"%s" is no value', (typed) => {
  expect(() => readValue(typed)).toThrow('El valor debe ser un número.')
})

test.each([
  [6.6743e-11, 1.5e-15, '6.67430(15)×10⁻¹¹'],
  [299792458, 0, '2.99792458×10⁸'],
  [-2.00231930436092, 3.6e-13, '−2.00231930436092(36)'],
  [10973731.568157, 1.2e-5, '1.0973731568157(12)×10⁷'],
  [1e-10, 1e-15, '1.000000(10)×10⁻¹⁰'],
  [0.5, 0, '0.5'],
])('%d ± %d', (value, uncertainty, text) => {
  expect(formatWithUncertainty(value, uncertainty)).toBe(text)
})

test('ans keeps its unit, and outlives an error and a check', () => {
  let ans: Parameters<typeof evaluateLine>[1]['ans'] = null
  const shown = ['72,0 km/h → m/s', '1 m + 1 s', 'F = m*a', 'ans*2'].map((line) => {
    const [entry, next] = evaluateLine(line, { ans, sig: 10, notation: 'auto' }, 'rad')
    ans = next
    return entry.kind === 'value' ? entry.text : entry.kind
  })
  expect(shown).toEqual(['20 m/s', 'error', 'check', '40 m/s'])
})
