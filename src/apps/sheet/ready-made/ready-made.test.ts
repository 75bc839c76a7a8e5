/*
 * Opens the example books and the lab templates, evaluates them and compares one displayed result
 * and the number of plotted points with known ones. Both tests go through `open`, which also
 * requires that no cell of any sheet holds an error. A template is opened twice, blank and then
 * with readings.
 */
import { expect, test } from 'vitest'
import { columnPoints, numericColumns } from '../book/columns.ts'
import { evaluateWorkbook } from '../book/evaluate.ts'
import type { Cells } from '../book/workbook.ts'
import { formatCellValue } from '../values/format.ts'
import { isSheetError } from '../values/value.ts'
import { cellsFromRows, SHEET_EXAMPLES } from './examples.ts'
import { LAB_TEMPLATES } from './templates.ts'

function open(from: typeof SHEET_EXAMPLES, id: string, readings: Cells = {}) {
  const { book } = from.find((offered) => offered.id === id)!.prepare()
  // The readings go over the cells of the first sheet before it is evaluated; the headings and
  // formulas at other addresses stay.
  Object.assign(book.sheets[0]!.cells, readings)
  const results = evaluateWorkbook(book.sheets)
  expect(results.flatMap((sheet) => [...sheet].filter(([, { value }]) => isSheetError(value)))).toEqual([])
  const [values] = results
  const { chartX, chartYs } = book.sheets[0]!.analysis!
  // Columns are looked up by their index in the sheet, not by their position in the list. Only the
  // first y column is counted.
  const [xs, ys] = [chartX[0], chartYs[0]].map((c) =>
    numericColumns(values!).find(({ index }) => index === c),
  )
  return {
    shown: (address: string) => formatCellValue(values!.get(address)!.value, { sig: 5 }),
    texts: [...values!.values()].map(({ value }) => value),
    plotted: xs && ys ? columnPoints(xs, ys).length : 0,
  }
}

test.each([
  ['pendulo', 'G3', '9.7651', 5],
  ['caida', 'C8', '1.7652', 7],
  ['ohm', 'G2', '99.274', 6],
  ['medidas', 'E8', '2.010 ± 0.018 s', 10],
  ['funcion', 'A18', '6.2832', 17],
])('the example %s', (id, address, expected, points) => {
  const { shown, plotted } = open(SHEET_EXAMPLES, id)
  expect([shown(address), plotted]).toEqual([expected, points])
})

// The results are SciPy's.
test.each([
  ['pendulo', '0.2;8.95|40 cm;12,71|0.6;15.58|0.8;17.93|1;20.11', 'H2', '9.765 ± 0.039 m/s²'],
  ['hooke', '50;2|0.1 kg;4.1|150;59 mm', 'G2', '25.1 ± 1.1 N/m'],
  ['ohm', '0;0|1;10.2|2;20.1|3;30.5', 'H2', '98.61 ± 0.63 Ω'],
  ['densidad', '27;10|54.5;20 mL|80;30', 'H2', '2.697 ± 0.017 g/cm³'],
  ['calorimetria', '200;20;100;100;23.4|200;293.15 K;100;99 °C;23.5', 'K2', '379.9 ± 8.3 J/(kg·K)'],
  ['snell', '20;13|40°;25.5|60;35', 'G2', '1.500 ± 0.027'],
])('the template %s', (id, readings, address, expected) => {
  expect(open(LAB_TEMPLATES, id).shown(address)).toBe('— faltan datos —')
  const rows = readings.split('|').map((row) => row.split(';'))
  // The empty first row moves the readings down to row 2, below the headings: "0.2;8.95" fills A2
  // and B2.
  const { shown, texts, plotted } = open(LAB_TEMPLATES, id, cellsFromRows([[], ...rows]))
  // The rows left blank must not be plotted, so the points are as many as the readings.
  expect([shown(address), plotted]).toEqual([expected, rows.length])
  expect(texts).not.toContain('— faltan datos —')
})
