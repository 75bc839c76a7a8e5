/*
 * Checks that tables survive being written as delimited text and read again, and that remarks and
 * formula-like cells are handled on the way.
 */
import { expect, test } from 'vitest'
import {
  BYTE_ORDER_MARK,
  guardText,
  plainLines,
  unguardText,
  withoutRemarks,
  writeDelimitedText,
} from './delimited-text.ts'
import { readTable } from './read-table.ts'

test('remarks go, and missing data keep their rows', () => {
  expect(withoutRemarks('# sensor 1, 2\n1;2\n // pausa\n#N/A;3\n#¡DIV/0!;4')).toBe('1;2\n#N/A;3\n#¡DIV/0!;4')
})

test('a file has decimal commas, and quotes only where they are needed', () => {
  const rows = [
    ['a;b', 'v1.5', 'di "x"'],
    ['1.5', '', '-2.5e-7'],
  ]
  expect(writeDelimitedText(rows, { delim: ';', decimalComma: true, lineBreak: '\r\n' })).toBe(
    '"a;b";v1.5;"di ""x"""\r\n1,5;;-2,5e-7',
  )
})

// Cells that are easily misread: delimiters or commas inside text, blank rows, a heading that
// begins like a remark, and values with ±.
test.each([
  [[['a;b'], ['1.5'], [''], ['2.5'], ['3.5'], ['4.5']]],
  [[['1.5'], ['2.5e-7']]],
  [[['masa, kg'], ['1.5'], ['n/d']]],
  [[['x,y'], ['7.5'], ['8.5']]],
  [[['12 15'], ['13 16']]],
  [[['# hijos'], ['1']]],
  [[['9,81 ± 0,02 m', '1,5 ± 0,1 s']]],
])('a written table reads back unchanged: %j', (rows) => {
  // Reading back follows a fixed order: plain lines, remarks removed, then the table.
  for (const delim of [';', '\t'] as const) {
    const text = BYTE_ORDER_MARK + writeDelimitedText(rows, { delim, decimalComma: true })
    expect(readTable(withoutRemarks(plainLines(text)), { isFile: true }).rows).toEqual(rows)
  }
})

// A quote already before a formula sign gets a second one, so that unguarding restores the first;
// 'a needs none.
test.each([
  ['=1+1', "'=1+1"],
  ['@x', "'@x"],
  ["'-a", "''-a"],
  ["'a", "'a"],
])('the text %s is no formula in a file', (text, guarded) => {
  expect(guardText(text)).toBe(guarded)
  expect(unguardText(guarded)).toBe(text)
})
