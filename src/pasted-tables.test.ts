import { expect, test } from 'vitest'
import { BlockClipboard } from './apps/sheet/book/clipboard.ts'
import { numericColumns } from './apps/sheet/book/columns.ts'
import { BookEditor } from './apps/sheet/book/editor.ts'
import { writeValues } from './apps/sheet/book/exchange.ts'
import { schema } from './apps/sheet/state.ts'
import { listsText, pasteColumns } from './apps/stats/data/list-text.ts'
import { STATS_LISTS } from './apps/stats/data/lists.ts'
import { statsSchema } from './apps/stats/state.ts'

/** What spreadsheets, banks, sensors and web pages put on the clipboard, with the numbers that it holds, by columns. */
const TABLES: [name: string, text: string, columns: number[][]][] = [
  [
    'a class list from a spreadsheet in Spanish',
    'Alumno\tParcial\tFinal\r\nGil Paz, Ana\t7,5\t8\r\nRos, Luis\tNP\t6,25\r\nSanz, Eva\t9,1\t\r\n',
    [
      [7.5, 9.1],
      [8, 6.25],
    ],
  ],
  ['one column of it', 'Parcial\r\n7,5\r\nNP\r\n\r\n9,1\r\n10\r\n', [[7.5, 9.1, 10]]],
  [
    'a class list as CSV in English',
    '\uFEFFAlumno,Parcial,Final\n"Gil Paz, Ana",7.5,8\n"Ros, Luis",NP,6.25\n"Sanz, Eva",9.1,\n',
    [
      [7.5, 9.1],
      [8, 6.25],
    ],
  ],
  [
    'a bank statement in Spanish, with the report that heads it',
    'Movimientos de la cuenta;;;\nFecha;Concepto;Importe;Saldo\n02/05;Nómina;1.850,00 €;2.125,40 €\n11/05;"Luz; mayo";-64,95 €;2.060,45 €\n12/05;Cajero;-60 €;2.000,45 €\n',
    [
      [1850, -64.95, -60],
      [2125.4, 2060.45, 2000.45],
    ],
  ],
  [
    'a bank statement in English',
    'Date,Description,Amount,Balance\n2024-05-02,Salary,"1,850.00","2,125.40"\n2024-05-11,"Power, May",-64.95,"2,060.45"\n',
    [
      [1850, -64.95],
      [2125.4, 2060.45],
    ],
  ],
  [
    'whole amounts, whose points only part thousands',
    'Provincia\tHabitantes\nSoria\t88.747\nTeruel\t134.545\nMadrid\t6.871.903\n',
    [[88747, 134545, 6871903]],
  ],
  [
    'a laboratory table with units',
    't (s)\tT\tL\n0,5\t21,5 °C\t12,5 cm\n1\t22 °C\t0,13 m\n1,5\t-\t13,4 cm\n',
    [
      [0.5, 1, 1.5],
      [21.5, 22],
      [12.5, 13, 13.4],
    ],
  ],
  [
    'a balance sheet, whose losses stand in brackets',
    'Concepto\tImporte\nVentas\t1.250,50 €\nDevoluciones\t(120,75 €)\nGastos\t(1.300,00)\n',
    [[1250.5, -120.75, -1300]],
  ],
  [
    'the lines of a sensor, with blanks between the numbers',
    't (s)   v (m/s)\n0.00    9.812\n0.25    9.793\n0.50   12.250\n',
    [
      [0, 0.25, 0.5],
      [9.812, 9.793, 12.25],
    ],
  ],
]

/** As a spreadsheet in Spanish reads a pasted text: 4.625 is four thousand there. */
const readInSpanish = (text: string) =>
  text.split('\n').map((line) =>
    line.split('\t').map((field) => {
      if (!/^-?(?:\d{1,3}(?:\.\d{3})+|\d+)(?:,\d+)?(?:e[-+]?\d+)?$/i.test(field)) return field
      return Number(field.replaceAll('.', '').replace(',', '.'))
    }),
  )

/** The numbers of a table's columns, without those that have none. */
const numbersOf = (rows: unknown[][]) =>
  rows[0]!
    .map((_, i) => rows.map((row) => row[i]).filter((field) => typeof field === 'number'))
    .filter((column) => column.length)

test.each(TABLES)('%s goes through the sheet', (_, text, columns) => {
  const editor = new BookEditor(schema.defaults(), () => {})
  new BlockClipboard(editor).pasteTable(text, { c: 0, r: 0 })
  const read = numericColumns(editor.sheet.values).map(({ readings }) =>
    [...readings.values()].map(({ value }) => Number(value.toPrecision(12))),
  )
  expect(read).toEqual(columns)
  const hasUnits = text.includes('cm')
  if (!hasUnits) expect(numbersOf(readInSpanish(writeValues(editor.sheet, true)))).toEqual(columns)
})

test.each(TABLES)('%s goes through the lists', (_, text, columns) => {
  const data = statsSchema.defaults()
  pasteColumns(data, text, { r: 0, c: 0 })
  const filled = STATS_LISTS.filter((name) => data.lists[name].length)
  const read = filled.map((name) => data.lists[name].filter((cell) => cell !== null))
  expect(read.map((list) => list.map((x) => Number(x.toPrecision(12))))).toEqual(columns)
  expect(numbersOf(readInSpanish(listsText(data, filled)))).toEqual(read)
})
