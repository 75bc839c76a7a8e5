import { expect, test } from 'vitest'
import { parseElectricList, parseElectricValue } from './typed-values.ts'

test.each([
  [['4,7k', '4.7k', '4k7', '4K7', '4700', '4,7 kΩ', '4.7kohm'], 4700],
  [['470R', '470 W'], 470],
  [['R47', '.47'], 0.47],
  [['2,2µF', '2.2uF', '2,2μ', '2u2', '2200nf'], 2.2e-6],
  [['-3n', '−3e-9', '-3e-6mA'], -3e-9],
  [['10/4', '5/2 Ω', '√6,25'], 2.5],
  [['5/2 k', '5^2·100', '√4·1250', '2,5·10³'], 2500],
])('%j are one value', (texts, value) => {
  expect(texts.map(parseElectricValue)).toEqual(texts.map(() => value))
})

test.each([
  ['1,0,5', 'no es un solo número'],
  ...['R', '4r7', '4k7k', ''].map((text) => [text, 'No entiendo']),
  ['10g', 'quisiste decir «G»'],
  ['2a', 'amperios'],
  ['4.7R', 'la R hace de coma'],
  ['5constructor', 'no es un prefijo.'],
  ['1e999', 'demasiado grande'],
])('«%s» is refused', (text, message) => {
  expect(() => parseElectricValue(text)).toThrow(message)
})

test('a list is never read in a way that was not meant', () => {
  expect(parseElectricList('100;; 2,2k, 4,7 k\n0,470µ; 1,2345')).toEqual([100, 2200, 4700, 4.7e-7, 1.2345])
  expect(['4,7k', '4,7; ', '100,220,330'].map(parseElectricList)).toEqual([[4700], [4.7], [100, 220, 330]])
  expect(['1.500; 2,2k', '1.500; 2.2k'].map(parseElectricList)).toEqual([
    [1500, 2200],
    [1.5, 2200],
  ])
  expect(['4,7k,10k', '10k,4,7k', '4k7,10k'].map(parseElectricList)).toEqual([
    [4700, 10_000],
    [10_000, 4700],
    [4700, 10_000],
  ])
  expect(() => parseElectricList('1; 1,500')).toThrow('La 2.ª de la lista, «1,500», es ambigua: ¿1,5 o')
  expect(() => parseElectricList('4700,10000')).toThrow('¿4700,1 o los valores 4700 y 10000?')
  for (const text of ['100 220 330', '1k 470', '1 k 470'])
    expect(() => parseElectricList(text)).toThrow('un espacio entre dos números')
})
