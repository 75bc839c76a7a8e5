/*
 * Checks that tables survive the way from text to rows and back. Reading cases let
 * `detectDelimiter` choose the separator and hand it to `parseDelimitedText`; writing cases
 * compare the exact text or send it through the whole reading path again.
 */
import { expect, test } from 'vitest'
import {
  BYTE_ORDER_MARK,
  detectDelimiter,
  guardText,
  parseDelimitedText,
  type TextOrigin,
  unguardText,
  withoutRemarks,
  writeDelimitedText,
} from './delimited-text.ts'

/** Rows are written "a|b / c|d". */
const read = (text: string, origin?: TextOrigin) =>
  parseDelimitedText(text, detectDelimiter(text, origin))
    .map((row) => row.join('|'))
    .join(' / ')

// The origin can change the answer: "1,5" over "2,5" is one column of decimals from the clipboard,
// but two columns from a file, where every line has equally many commas.
test.each<[string, TextOrigin, string]>([
  ['a;b\r\n1,5;2\r\n', {}, 'a|b / 1.5|2'],
  ['a,b\n1,5', {}, 'a|b / 1|5'],
  ['1,5,2', {}, '1|5|2'],
  ['a;b\t-1,5e3\t', {}, 'a;b|-1.5e3|'],
  ['"a;""b""\nc"d,2', {}, 'a;"b"\ncd|2'],
  ['1,5\n2,5', {}, '1.5 / 2.5'],
  ['1,5\n2,5', { file: true }, '1|5 / 2|5'],
  ['1,5\n2', { file: true }, '1.5 / 2'],
  ['\uFEFFL1\n1,5\n\n#N/A\n2,5', { file: true }, 'L1 / 1.5 /  / #N/A / 2.5'],
  ['9,81 ± 0,02 m/s^2', {}, '9,81 ± 0,02 m/s^2'],
  ['1 2\n3 4', {}, '1 2 / 3 4'],
  ['Tiempo (s)\n1\nsin dato\n2', { blanks: true }, 'Tiempo (s) / 1 / sin dato / 2'],
  ['t (s)  x (m)\n 1   2\n\n3 4\n', { blanks: true }, 't (s)|x (m) / 1|2 /  / 3|4'],
  ['1,5 2,5\n3 4,5', { blanks: true }, '1.5|2.5 / 3|4.5'],
  ['1, 2\n3, 4', { blanks: true }, '1| 2 / 3| 4'],
  ['Ana,"7,5",8\nLuis,"8,25","1.234,50"', { file: true }, 'Ana|7.5|8 / Luis|8.25|1234.50'],
  // The sure numbers settle the others.
  ['1.250\t7,5\n-3.400\t0,125', {}, '1250|7.5 / -3400|0.125'],
  ['"1,250",7.5', {}, '1250|7.5'],
  ['1,250;1,5', {}, '1.250|1.5'],
  ['1.250;3', {}, '1.250|3'],
  ['', {}, ''],
])('reading %j %o', (text, origin, rows) => {
  expect(read(text, origin)).toBe(rows)
})

test('remarks go, and missing data keep their rows', () => {
  expect(withoutRemarks('# sensor 1, 2\n1;2\n // pausa\n#N/A;3\n#¡DIV/0!;4')).toBe('1;2\n#N/A;3\n#¡DIV/0!;4')
})

test('a file has decimal commas, and quotes only where they are needed', () => {
  const rows = [
    ['a;b', 'v1.5', 'di "x"'],
    ['1.5', '', '-2.5e-7'],
  ]
  // Only a field that is a number as a whole gets the comma, so "v1.5" keeps its point.
  expect(writeDelimitedText(rows, { delim: ';', decimalComma: true, lineBreak: '\r\n' })).toBe(
    '"a;b";v1.5;"di ""x"""\r\n1,5;;-2,5e-7',
  )
})

test.each([
  [[['a;b'], ['1.5'], [''], ['2.5'], ['3.5'], ['4.5']]],
  [[['1.5'], ['2.5e-7']]],
  [[['masa, kg'], ['1.5'], ['n/d']]],
  [[['# hijos'], ['1']]],
  [[['9,81 ± 0,02 m', '1,5 ± 0,1 s']]],
])('a written file reads back unchanged: %j', (rows) => {
  // Remarks are removed before parsing, as for a real file, so the title "# hijos" survives only
  // because the writer puts it in quotes.
  const text = withoutRemarks(BYTE_ORDER_MARK + writeDelimitedText(rows, { delim: ';', decimalComma: true }))
  expect(parseDelimitedText(text, detectDelimiter(text, { file: true, blanks: true }))).toEqual(rows)
})

// "'-a" gets a second apostrophe; with one alone, `unguardText` would strip an apostrophe that
// belongs to the text.
test.each([
  ['=1+1', "'=1+1"],
  ['@x', "'@x"],
  ["'-a", "''-a"],
  ["'a", "'a"],
])('the text %s is no formula in a file', (text, guarded) => {
  expect(guardText(text)).toBe(guarded)
  expect(unguardText(guarded)).toBe(text)
})
