/*
 * Pins down how typed electrical quantities are read: which spellings give the same number, which
 * units a field refuses, and when a text is too ambiguous to accept. Single values come first,
 * then lists, where commas, dots and spaces may either separate items or belong to a number.
 * Refusals are matched by a fragment of their Spanish message, so rewording one can break a test.
 */
import { expect, test } from 'vitest'
import { type ElectricUnit, parseElectricList, parseElectricValue } from './typed-values.ts'

// Each row holds spellings, the value in the field's own unit, and that unit. A suffix scales the
// whole expression, so 5/2 k is 2500, while √4·1250 takes the root of 4 alone. Temperatures shift
// as well as scale: 300 K − 273.15 and (80.33 − 32)·5/9 both give 26.85.
test.each<[string[], number, ElectricUnit]>([
  [['4,7k', '4.7k', '4k7', '4K7', '4700', '4,7 kΩ', '4.7kohm', '4k7 Ω', '4700 ohmios'], 4700, 'Ω'],
  [['470R', '470 Ω'], 470, 'Ω'],
  [['4R7', '4,7'], 4.7, 'Ω'],
  [['R47', '.47'], 0.47, 'Ω'],
  [['2,2µF', '2.2uF', '2,2μ', '2u2', '2200nf'], 2.2e-6, 'F'],
  [['-3n', '−3e-9', '-3e-6mA'], -3e-9, 'A'],
  [['10/4', '5/2 Ω', '√6,25'], 2.5, 'Ω'],
  [['5/2 k', '5^2·100', '√4·1250', '2,5·10³', '5/2 kV', '2,5·10³ v'], 2500, 'V'],
  [['100 mH', '0,1h', '100m'], 0.1, 'H'],
  [['50 Hz', '0,05 khz'], 50, 'Hz'],
  [['27 °C', '27º'], 27, '°C'],
  [['0,5 V/µs', '0.5v/us'], 0.5, 'V/µs'],
  [['1m', '1 mm'], 0.001, 'm'],
  [['220 Volt', '0,22 kilovoltios', '2·110 voltios'], 220, 'V'],
  [['4k7 hercios', '4,7 kilohercios'], 4700, 'Hz'],
  [['10 fA', '0,01 pA'], 1e-14, 'A'],
  [['3 microfaradios', '3µ'], 3e-6, 'F'],
  [['1 Ah', '3600 culombios'], 3600, 'C'],
  [['13 V/µs', '13000 kV/s'], 13, 'V/µs'],
  [['26,85 grados', '26,85 grados Celsius', '300 K', '300K', '80,33 °F'], 26.85, '°C'],
])('%j are one value', (texts, value, unit) => {
  // The comparison has no tolerance, so a conversion that is off in the last binary digit fails.
  expect(texts.map((text) => parseElectricValue(text, unit))).toEqual(texts.map(() => value))
})

test.each<[string, ElectricUnit, string]>([
  ['60 W', 'Ω', 'W'],
  ['5/2 W', 'Ω', 'W'],
  ['2a', 'Ω', 'a'],
  ['45°', 'Ω', '°'],
  ['50 mH', 'F', 'mH'],
  ['5 kΩ', 'V', 'kΩ'],
  ['470R', 'V', 'R'],
  ['5 eV', 'V', 'eV'],
  ['2 cm', 'C', 'cm'],
  ['50 H', 'Hz', 'H'],
])('«%s» in a field of %s is refused', (text, unit, other) => {
  const message = `«${text}»: el valor va en ${unit}, no en ${other}.`
  expect(() => parseElectricValue(text, unit)).toThrow(message)
  // In a list the same message must follow the item's position, which counts from 1.
  expect(() => parseElectricList(`1; ${text}`, unit)).toThrow(`La 2.ª de la lista: ${message}`)
})

// No unit is passed here. The word constructor is a property that plain objects inherit, so a
// prefix table must not find it by an ordinary lookup.
test.each([
  ['1,0,5', 'no es un solo número'],
  ...['R', '4r7', '4k7k', ''].map((text) => [text, 'No entiendo']),
  ['10g', 'quisiste decir «G»'],
  ['4.7R', 'la R hace de coma'],
  ['5constructor', 'no es un prefijo.'],
  ['1e999', 'demasiado grande'],
])('«%s» is refused', (text, message) => {
  expect(() => parseElectricValue(text)).toThrow(message)
})

test.each<[string, ElectricUnit, string]>([
  ['230 V 50', 'V', 'No entiendo'],
  ['4,7 kΩ 5', 'Ω', 'No entiendo'],
  ['1 m 20', 'm', 'No entiendo'],
  ['20 °C·2', '°C', 'No entiendo'],
  ['100 PF', 'F', 'quisiste decir «p»'],
  ['1 mhz', 'Hz', 'no es un prefijo'],
])('«%s» in a field of %s is neither a product nor a petafarad', (text, unit, message) => {
  expect(() => parseElectricValue(text, unit)).toThrow(message)
})

test('a refusal quotes an item as it was typed', () => {
  expect(() => parseElectricList('1.500 W; 2,2k', 'Ω')).toThrow('«1.500 W»: el valor va en Ω, no en W.')
})

test('a list is never read in a way that was not meant', () => {
  expect(parseElectricList('100;; 2,2k, 4,7 k\n0,470µ; 1,2345')).toEqual([100, 2200, 4700, 4.7e-7, 1.2345])
  expect(['4,7k', '4,7; ', '100,220,330'].map((text) => parseElectricList(text))).toEqual([
    [4700],
    [4.7],
    [100, 220, 330],
  ])
  // A neighbour settles what the dot means: beside 2,2k the comma is the decimal sign and 1.500 is
  // 1500, but beside 2.2k the dot is and it is 1.5.
  expect(['1.500; 2,2k', '1.500; 2.2k'].map((text) => parseElectricList(text))).toEqual([
    [1500, 2200],
    [1.5, 2200],
  ])
  expect(['4,7k,10k', '10k,4,7k', '4k7,10k'].map((text) => parseElectricList(text))).toEqual([
    [4700, 10_000],
    [10_000, 4700],
    [4700, 10_000],
  ])
  // The plain 1 gives no hint about the comma, so the item is refused instead of guessed.
  expect(() => parseElectricList('1; 1,500')).toThrow('La 2.ª de la lista, «1,500», es ambigua: ¿1,5 o')
  expect(() => parseElectricList('4700,10000')).toThrow('¿4700,1 o los valores 4700 y 10000?')
  for (const text of ['100 220 330', '1k 470', '1 k 470'])
    expect(() => parseElectricList(text)).toThrow('un espacio entre dos números')
})
