/*
 * Builds the example books of the menu and holds the layout helpers that the lab templates use
 * too. Rows of texts become cells keyed by address: the table begins in A1 and the results stand
 * in a block to its right. `prepare` joins those cells with the chart settings into a book of one
 * sheet. The formulas are plain texts with fixed addresses, so a column or a reading added to a
 * table calls for new addresses in the results.
 */
import { type Analysis, newAnalysis } from '../book/analysis.ts'
import type { PreparedBook } from '../book/editor.ts'
import type { Cells, SheetRecord } from '../book/workbook.ts'
import { addressOf } from '../language/address.ts'

/** A book that the menu offers. */
export interface OfferedBook {
  id: string
  name: string
  /** Anew each time: the book is written in once it is open. */
  prepare(): PreparedBook
}

/** Rows of texts from the first row down, beginning in a column. */
export function cellsFromRows(rows: readonly (readonly string[])[], column = 0): Cells {
  // An empty text makes no cell, so it only holds its place in the row. From column 5, the rows
  // ['Resultado'] and ['R²', '=…'] fill F1, F2 and G2.
  return Object.fromEntries(
    rows.flatMap((row, r) => row.flatMap((text, c) => (text ? [[addressOf(column + c, r), text]] : []))),
  )
}

/** The results stand to the right of the table, past one empty column. */
export function tableWithResults(table: readonly string[][], results: readonly (readonly string[])[]): Cells {
  const beside = results.length ? [['Resultado'], ...results] : []
  // The width is that of the heading row, so the table needs one, and no row may be longer. Four
  // headings fill A to D, E stays empty, the titles go to F and the formulas to G; "Resultado"
  // takes row 1, so the first result is in G2.
  return { ...cellsFromRows(table), ...cellsFromRows(beside, table[0]!.length + 1) }
}

/** The columns that are worth plotting. */
export const charted = (x: number, ys: number[], chartFit: Analysis['chartFit']): Analysis => ({
  ...newAnalysis(),
  chartX: [x],
  chartYs: ys,
  chartFit,
})

export const sheetWith = (name: string, cells: Cells, analysis: Analysis): SheetRecord => ({
  name,
  cells,
  analysis,
})

function example(
  id: string,
  name: string,
  analysis: Analysis,
  table: string[][],
  results: string[][] = [],
): OfferedBook {
  // A function, so that each `prepare` makes a new cells object and what is typed into one book
  // does not reach the next.
  const sheet = () => sheetWith('Hoja1', tableWithResults(table, results), analysis)
  return { id, name, prepare: () => ({ book: { sheets: [sheet()], active: 0 } }) }
}

/** A row for each of the readings, from row 2 on. */
const rowsOf = (readings: string, row: (reading: string, n: number) => string[]) =>
  readings.split(' ').map((reading, i) => row(reading, i + 2))

/**
 * The columns given to `charted` count from 0: `charted(0, [3], …)` plots D against A. Ranges end
 * at the last reading, as in D2:D6 for the five of the pendulum.
 */
export const SHEET_EXAMPLES: readonly OfferedBook[] = [
  example(
    'pendulo',
    'Péndulo simple: g a partir de T² frente a L',
    charted(0, [3], 'lineal'),
    [
      ['L (m)', 't₁₀ (s)', 'T (s)', 'T² (s²)'],
      ...rowsOf('8.95 12.71 15.58 17.93 20.11', (t, n) => [
        ((n - 1) / 5).toFixed(2),
        t,
        `=B${n}/10`,
        `=C${n}^2`,
      ]),
    ],
    [
      ['pendiente (s²/m)', '=PENDIENTE(D2:D6;A2:A6)'],
      ['g = 4π²/pendiente', '=4*PI()^2/G2'],
      ['R²', '=COEFICIENTE.R2(D2:D6;A2:A6)'],
      ['error frente a 9.80665', '=ABS(G3-g)/g'],
    ],
  ),
  example('caida', 'Caída libre: altura frente al tiempo', charted(0, [1, 2], 'cuadratica'), [
    ['t (s)', 'y (m)', 'teórica ½gt² (m)', 'diferencia (m)'],
    ...rowsOf('0 0.051 0.194 0.443 0.781 1.229 1.762', (y, n) => [
      `${(n - 2) / 10}`,
      y,
      `=g*A${n}^2/2`,
      `=B${n}-C${n}`,
    ]),
  ]),
  example(
    'ohm',
    'Ley de Ohm: resistencia por la pendiente',
    charted(2, [0], 'lineal'),
    [
      ['V (V)', 'I (mA)', 'I (A)', 'R = V/I (Ω)'],
      ...rowsOf('10.2 20.1 30.5 39.8 50.3 60.1', (i, n) => [`${n - 1}.0`, i, `=B${n}/1000`, `=A${n}/C${n}`]),
    ],
    [
      ['R promedio (Ω)', '=PROMEDIO(D2:D7)'],
      ['R por pendiente (Ω)', '=PENDIENTE(A2:A7;C2:C7)'],
      ['R²', '=COEFICIENTE.R2(A2:A7;C2:C7)'],
    ],
  ),
  example(
    'medidas',
    'Medidas repetidas: media ± incertidumbre (95 %)',
    charted(0, [1], 'ninguno'),
    [
      ['medida', 'T (s)'],
      ...rowsOf('2.03 1.98 2.01 2.05 1.99 2.02 2.00 1.97 2.04 2.01', (t, n) => [`${n - 1}`, t]),
    ],
    [
      ['n', '=CONTAR(B2:B11)'],
      ['media', '=PROMEDIO(B2:B11)'],
      ['s (desviación)', '=DESVEST(B2:B11)'],
      ['u = s/√n', '=INCERT.A(B2:B11)'],
      ['t (95 %, n−1)', '=T.STUDENT95(E2-1)'],
      ['U = t·u', '=E6*E5'],
      ['resultado', '=TEXTO(E3;"0.000")&" ± "&TEXTO(E7;"0.000")&" s"'],
      ['incertidumbre relativa', '=E7/E3'],
    ],
  ),
  example('funcion', 'Tabla de valores: sen x y cos x', charted(0, [1, 2], 'ninguno'), [
    ['x (rad)', 'sen x', 'cos x', 'sen²+cos²'],
    ...['0', '=PI()/8', ...Array.from({ length: 15 }, (_, i) => `=A${i + 3}+PI()/8`)].map((x, i) => {
      // The first two x take rows 2 and 3, so the first generated formula, `=A3+PI()/8`, stands in
      // row 4 and adds to the row above it. The last is in row 18, sixteen steps from 0, which is
      // 2π.
      const n = i + 2
      return [x, `=SENO(A${n})`, `=COS(A${n})`, `=B${n}^2+C${n}^2`]
    }),
  ]),
]
