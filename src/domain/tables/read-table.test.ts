/*
 * Feeds short texts to `readTable` and compares the whole resulting table, flattened into one
 * string, with the expected one. The doubt that comes with a table is checked by its wording, or
 * by reading the text again with the format in `other`. Single fields go through `readDatum`, and
 * `runningList` gets very long lines under a time limit. Because `shown` trims the fields, blanks
 * around a field make no difference to these expectations.
 */
import { expect, test } from 'vitest'
import { readDatum } from './datum.ts'
import { readTable } from './read-table.ts'
import { runningList } from './running-list.ts'

/** Rows are written "a|b / c|d". */
const shown = (rows: readonly string[][]) =>
  rows.map((row) => row.map((field) => field.trim()).join('|')).join(' / ')

// In "1.250" beside "7,5" the comma is the sure decimal mark, so the point is dropped and the
// doubt tells of 1250. "9.812" beside "0.5" agrees with the sure mark as written, so it stays and
// raises no doubt.
test.each<[text: string, rows: string, told?: string]>([
  ['a;b\r\n1,5;2\r\n', 'a|b / 1.5|2'],
  ['a;b\t-1,5e3\t', 'a;b|-1.5e3|'],
  ['"a;""b""\nc"d,2', 'a;"b"\ncd|2'],
  ['\uFEFFL1\n1,5\n\n#N/A\n2,5', 'L1 / 1.5 /  / #N/A / 2.5'],
  ['', ''],
  // A comma separates where the lines agree on their number, and is else the decimal one.
  ['Nota\n7,5\nNP\n6,25', 'Nota / 7.5 / NP / 6.25'],
  ['12,50 €\n3,25 €\nsin pagar', '12,50 € / 3,25 € / sin pagar'],
  ['1,5\n2,5', '1.5 / 2.5'],
  ['a,b\n1,5', 'a|b / 1|5'],
  ['1,5,2', '1|5|2'],
  ['Peso, en kg\n7,5\n8,25', 'Peso, en kg / 7.5 / 8.25'],
  ['Pérez, Ana\nGil, Luis', 'Pérez, Ana / Gil, Luis'],
  ['Ana, 7,5\nLuis, 8,25', 'Ana|7.5 / Luis|8.25'],
  ['Alumno,Nota\nAna,7,5\nLuis,8,25\nEva,6', 'Alumno|Nota / Ana|7.5 / Luis|8.25 / Eva|6'],
  ['Ana,"7,5",8\nLuis,"8,25","1.234,50"', 'Ana|7.5|8 / Luis|8.25|1234.50'],
  [
    'Movimientos\nFecha,Importe,Saldo\n2024-05-02,-3.50,1250.00',
    'Movimientos / Fecha|Importe|Saldo / 2024-05-02|-3.50|1250.00',
  ],
  // Numbers may be set apart by blanks alone.
  ['t (s)  x (m)\n 1   2\n\n3 4\n', 't (s)|x (m) / 1|2 /  / 3|4'],
  ['1,5 2,5\n3 4,5', '1.5|2.5 / 3|4.5'],
  ['152 158 160\n161 163 164', '152|158|160 / 161|163|164'],
  ['10 000\n12 500', '10 000 / 12 500'],
  ['12\u00a0500,5\n13\u202f250', '12500.5 / 13250'],
  ['Tiempo (s)\n1\nsin dato\n2', 'Tiempo (s) / 1 / sin dato / 2'],
  // The sure numbers settle the others, which is told of thousands.
  ['1.250\t7,5\n-3.400\t0,125', '1250|7.5 / -3400|0.125', '«1.250» se lee como 1250'],
  ['"1,250",7.5', '1250|7.5', '«1,250» se lee como 1250'],
  ['1.375 kg\t2,5', '1375 kg|2.5', '«1.375» se lee como 1375'],
  ['9.812\t0.5', '9.812|0.5'],
  ['1.375\t3.250 €', '1375|3.250 €', '«1.375» se lee como 1375'],
  ['(1)\t7\n(2)\t8 (N)', '(1)|7 / (2)|8 (N)'],
  // Thousands in English.
  ['euros\n3,057.16\n374.49\n2,108.49', 'euros / 3057.16 / 374.49 / 2108.49'],
  ['2,325,352\n2,031,314\n526,631', '2325352 / 2031314 / 526631', '«526,631» se lee como 526631'],
  ['pob;pob\n1,251,203;1,661,326', 'pob|pob / 1251203|1661326'],
  ['152,158,160\n161,163,164', '152|158|160 / 161|163|164'],
  [
    'Madrid[1]\t3.332.035[2]\nSoria\t39.821 [a][3]',
    'Madrid[1]|3.332.035 / Soria|39821',
    '«39.821» se lee como 39821',
  ],
  ['3.75E-7,1474\n5.14e-6,1132', '3.75E-7|1474 / 5.14e-6|1132'],
  // Days and months are no quotients.
  ['02/05\t7\n12/11\t8', "'02/05|7 / '12/11|8"],
])('reading %j', (text, rows, told) => {
  const table = readTable(text)
  expect(shown(table.rows)).toBe(rows)
  // Where a case leaves out its third entry, `told` is undefined, so the case also demands that no
  // doubt is raised.
  expect(table.doubt?.text).toBe(told)
})

// The second entry is the first reading, the third the one that the doubt offers. With 850 in the
// column, 1.375 is taken for thousands and becomes 1375; the other format makes the point decimal
// and keeps 1.375.
test.each([
  ['1.250\n1.300\n1.480', '1.250 / 1.300 / 1.480', '1250 / 1300 / 1480'],
  ['850\n1.375', '850 / 1375', '850 / 1.375'],
  ['9.812\n9.790', '9.812 / 9.790', '9812 / 9790'],
  ['1,250\n1,300', '1.250 / 1.300', '1250 / 1300'],
  ['2,479,643\n2,414,201', '2479643 / 2414201', '2|479|643 / 2|414|201'],
  [
    '1.250,50 €\n(120,75 €)\n(3)\n$(20.00)',
    '1.250,50 € / -120,75 € / -3 / -$20.00',
    '1.250,50 € / (120,75 €) / (3) / $(20.00)',
  ],
])('what %j leaves open is told, and read the other way on demand', (text, rows, others) => {
  const { doubt, ...table } = readTable(text)
  // A case without a doubt fails here, since `doubt!.other` then throws.
  expect([shown(table.rows), shown(readTable(text, doubt!.other).rows)]).toEqual([rows, others])
})

// Needs `isFile`: the same shape without it, "1,5" over "2,5" above, is one column with no doubt.
test('a file of "1,2" in every line may hold one column or two', () => {
  const { rows, doubt } = readTable('1,2\n3,4', { isFile: true })
  expect([shown(rows), shown(readTable('1,2\n3,4', doubt!.other).rows)]).toEqual(['1.2 / 3.4', '1|2 / 3|4'])
})

// Mark and currency both count: 1,459 € is 1.459, but $1,459 is 1459. Null stands for a field that
// is no number.
test.each([
  ['12,50 €', 12.5],
  ['€ 3,25', 3.25],
  ['1.250 €', 1250],
  ['1,459 €', 1.459],
  ['$1,459', 1459],
  ['US$ 1.250,00', 1250],
  ['-45,20\u00a0EUR', -45.2],
  ['€ -3,5', -3.5],
  ['45 %', 0.45],
  ["7'5", 7.5],
  ["12'500", 12500],
  ['3/4', 0.75],
  ['12/05', null],
  ['NP', null],
  ['3,5 €/kg', null],
])('the datum «%s» is %d', (text, value) => expect(readDatum(text)).toBe(value))

// The limit of 5000 ms is the whole check; no result is compared. Only «7 » gives two numbers or
// more, and so gets past the early return to the last replacements.
test.each(['7', '7 ', 'a', ' '])(
  'a long line of «%s» takes no time',
  (piece) => {
    // The closing "x" keeps the blanks inside the line, where `trim` cannot remove them.
    runningList(`1${piece.repeat(100_000)}x`)
  },
  5000,
)
