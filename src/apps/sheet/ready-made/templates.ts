/*
 * Turns the description of each lab practical into a book with a data sheet and a sheet of
 * instructions. `bookOf` lays out the headings and twelve rows whose input cells are blank, and
 * wraps the formulas in two guards: those of a row stay empty until its inputs are typed, and
 * those of the results show a message while they fail. The results read whole columns of rows, so
 * they depend on unfinished rows giving an empty text.
 */
import type { Analysis } from '../book/analysis.ts'
import type { PreparedBook } from '../book/editor.ts'
import type { Cells } from '../book/workbook.ts'
import { columnName } from '../language/address.ts'
import { cellsFromRows, charted, type OfferedBook, sheetWith, tableWithResults } from './examples.ts'

/** A practical: an empty table for its readings, what follows from each row, and what follows from all. */
interface Practical {
  id: string
  name: string
  instructions: string[]
  /** The titles of the columns that the student fills in. */
  inputs: string[]
  /** Titles and formulas; "#" stands for the row. */
  derived: [title: string, formula: string][]
  /**
   * Without the leading "=", which the guard adds, as it does for `derived`.
   */
  results: [title: string, formula: string][]
  analysis: Analysis
}

/**
 * Both the rows that are made and the ranges of the results follow from this number. Row 1 has the
 * headings, so `all('E')` is E2:E13.
 */
const READINGS = 12
const all = (column: string) => `${column}2:${column}${READINGS + 1}`

/** The slope with its standard uncertainty, u(m) = |m|·√((1/r² − 1)/(n − 2)). */
function slope(y: string, x: string): string {
  const points = `${all(y)};${all(x)}`
  // The factor 1 ± … carries the relative uncertainty, which the product turns into that of the
  // slope. A slope of 20 with r² = 0.99 from five readings gives √(0.0101/3) ≈ 0.058, so 20 ± 1.2.
  // With two readings n − 2 is zero, so an uncertainty takes at least three.
  return `PENDIENTE(${points})*(1 ± RAIZ((1/COEFICIENTE.R2(${points})-1)/(CONTAR(${all(y)})-2)))`
}

const rSquared = (y: string, x: string) => `COEFICIENTE.R2(${all(y)};${all(x)})`

/** The mean with the scatter of the readings, besides the uncertainties that they were typed with. */
const mean = (column: string) => `PROMEDIO(${all(column)}) ± INCERT.A(${all(column)})`

/**
 * Letters in the formulas follow from the number of columns. The pendulum has inputs in A and B
 * and derived values in C to E, so its results are in H, and g in H2 reads the slope from H3. A
 * new column, or another order of the results, means changing these letters and the indices given
 * to `charted`.
 */
const PRACTICALS: Practical[] = [
  {
    id: 'pendulo',
    name: 'Péndulo simple (g)',
    instructions: [
      'Mide la longitud L desde el punto de suspensión hasta el centro de la bola.',
      'Suéltala desde menos de 10° y cronometra 10 oscilaciones completas.',
      'Repite con al menos tres longitudes. Como T² = (4π²/g)·L, la pendiente de T² frente a L da g.',
    ],
    inputs: ['L (m)', 't₁₀ (s)'],
    derived: [
      ['L', 'MAGNITUD(A#;"m")'],
      ['T', 'MAGNITUD(B#;"s")/10'],
      ['T²', 'D#^2'],
    ],
    results: [
      ['g', 'CONVERTIR(4*PI()^2/H3;"m/s^2")'],
      ['pendiente', slope('E', 'C')],
      ['R²', rSquared('E', 'C')],
    ],
    analysis: charted(2, [4], 'lineal'),
  },
  {
    id: 'hooke',
    name: 'Ley de Hooke (k de un muelle)',
    instructions: [
      'Cuelga el muelle y anota dónde queda su extremo sin carga.',
      'Añade masas y mide el alargamiento desde ese punto, sin llegar a deformarlo.',
      'Usa al menos tres masas. Como F = k·x, la pendiente de F frente a x es k.',
    ],
    inputs: ['masa (g)', 'alargamiento (cm)'],
    derived: [
      ['x', 'CONVERTIR(B#;"cm";"m")'],
      ['F = m·g', 'MAGNITUD(A#;"g")*MAGNITUD(g;"m/s^2")'],
    ],
    results: [
      ['k', `CONVERTIR(${slope('D', 'C')};"N/m")`],
      ['F en x = 0', `INTERSECCION(${all('D')};${all('C')})`],
      ['R²', rSquared('D', 'C')],
    ],
    analysis: charted(2, [3], 'lineal'),
  },
  {
    id: 'ohm',
    name: 'Ley de Ohm (resistencia)',
    instructions: [
      'Conecta el amperímetro en serie con la resistencia y el voltímetro en paralelo.',
      'Sube la tensión por pasos y anota V e I, sin dejar que la resistencia se caliente.',
      'Toma al menos tres pares. Como V = R·I, la pendiente de V frente a I es R.',
    ],
    inputs: ['V (V)', 'I (mA)'],
    derived: [
      ['I', 'CONVERTIR(B#;"mA";"A")'],
      ['V', 'MAGNITUD(A#;"V")'],
      ['V/I', 'SI(C#=0;"";D#/C#)'],
    ],
    results: [
      ['R (pendiente)', slope('D', 'C')],
      ['R (media)', mean('E')],
      ['R²', rSquared('D', 'C')],
    ],
    analysis: charted(2, [3], 'lineal'),
  },
  {
    id: 'densidad',
    name: 'Densidad de un sólido',
    instructions: [
      'Pesa en seco varias piezas del mismo material.',
      'Sumerge cada una en una probeta: su volumen es lo que sube el agua (1 mL = 1 cm³).',
      'Usa al menos tres piezas. La densidad es la media de m/V, y también la pendiente de m frente a V.',
    ],
    inputs: ['masa (g)', 'volumen (cm³)'],
    derived: [
      ['V', 'MAGNITUD(B#;"cm^3")'],
      ['m', 'MAGNITUD(A#;"g")'],
      ['m/V', 'CONVERTIR(D#/C#;"g/cm^3")'],
    ],
    results: [
      ['ρ (media)', mean('E')],
      ['ρ (pendiente)', `CONVERTIR(${slope('D', 'C')};"g/cm^3")`],
      ['ρ (media) en el SI', 'CONVERTIR(H2;"kg/m^3")'],
    ],
    analysis: charted(2, [3], 'lineal'),
  },
  {
    id: 'calorimetria',
    name: 'Calorimetría (calor específico)',
    instructions: [
      'Pesa el agua del calorímetro y mide su temperatura. Si conoces el equivalente en agua del calorímetro, súmalo a esa masa.',
      'Calienta el metal en agua hirviendo, anota su temperatura y pásalo deprisa al calorímetro.',
      'Agita y anota la temperatura final. Repite al menos dos veces.',
      'El calor Q que gana el agua, con 4.186 J/(g·K), es el que cede el metal: c = Q/(m·ΔT).',
    ],
    inputs: ['agua (g)', 'T agua (°C)', 'metal (g)', 'T metal (°C)', 'T final (°C)'],
    derived: [
      ['Q', 'MAGNITUD(A#;"g")*MAGNITUD(4.186;"J/(g*K)")*(MAGNITUD(E#;"°C")-MAGNITUD(B#;"°C"))'],
      ['m·ΔT', 'CONVERTIR(MAGNITUD(C#;"g")*(MAGNITUD(D#;"°C")-MAGNITUD(E#;"°C"));"kg*K")'],
      ['c', 'CONVERTIR(F#/G#;"J/(kg*K)")'],
    ],
    results: [['c del metal', mean('H')]],
    analysis: charted(6, [5], 'lineal'),
  },
  {
    id: 'snell',
    name: 'Ley de Snell (índice de refracción)',
    instructions: [
      'Dirige el rayo, desde el aire, al centro de la cara plana de un semidisco.',
      'Mide los ángulos de incidencia θ₁ y de refracción θ₂ desde la normal.',
      'Usa al menos tres ángulos. Como sen θ₁ = n·sen θ₂, la pendiente es el índice n.',
    ],
    inputs: ['θ₁ (°)', 'θ₂ (°)'],
    derived: [
      ['sen θ₂', 'SENO(MAGNITUD(B#;"°"))'],
      ['sen θ₁', 'SENO(MAGNITUD(A#;"°"))'],
    ],
    results: [
      ['n', slope('D', 'C')],
      ['ángulo límite', 'CONVERTIR(ASENO(1/G2);"rad";"°")'],
      ['R²', rSquared('D', 'C')],
    ],
    analysis: charted(2, [3], 'lineal'),
  },
]

const HOW_TO_FILL = [
  'Escribe tus lecturas en las primeras columnas de la hoja Datos; el resto se calcula solo.',
  'Un número va en la unidad del encabezado. También puedes darle otra, y su incertidumbre: 25,0 ± 0,1 cm.',
  'El ± de los resultados es la incertidumbre estándar (68 %). El de una pendiente sale solo de la dispersión de los puntos.',
]

export const LAB_TEMPLATES: readonly OfferedBook[] = PRACTICALS.map((practical) => ({
  id: practical.id,
  name: practical.name,
  prepare: () => bookOf(practical),
}))

function bookOf({ name, instructions, inputs, derived, results, analysis }: Practical): PreparedBook {
  const columns = inputs.map((_, c) => columnName(c))
  // Each "#" becomes the row number, so "D#^2" reads "D4^2" in row 4; a body cannot use that sign
  // for anything else.
  const formulas = derived.map(([, body]) => guardedFormula(columns, (n) => body.replaceAll('#', `${n}`)))
  const table = [
    [...inputs, ...derived.map(([title]) => title)],
    ...templateRows(READINGS, columns, formulas),
  ]
  const guarded = results.map(([title, body]) => [title, missingDataGuard(body)])
  const paragraphs = [...instructions.map((step, i) => `${i + 1}) ${step}`), ...HOW_TO_FILL]
  const sheets = [
    sheetWith('Datos', tableWithResults(table, guarded), analysis),
    { name: 'Instrucciones', cells: sheetTextBlock(name, paragraphs.flatMap(linesOf)) },
  ]
  // Counted from 0, this is A2, the first cell to fill in on the data sheet.
  return { book: { sheets, active: 0 }, start: { c: 0, r: 1 } }
}

/**
 * The row is the number written in an address, counted from 1.
 */
type RowFormula = (row: number) => string

function templateRows(count: number, inputs: readonly string[], formulas: readonly RowFormula[]): string[][] {
  // The empty texts make no cells, but they keep the formulas in the columns after the inputs.
  return Array.from({ length: count }, (_, i) => [
    ...inputs.map(() => ''),
    ...formulas.map((of) => of(i + 2)),
  ])
}

/** Stays empty until every input of its row is there. */
function guardedFormula(inputs: readonly string[], body: RowFormula): RowFormula {
  // For inputs A and B, row 2 gives `=SI(O(A2="";B2="");"";…)`. It asks for all inputs even where
  // the body uses one, so the x and the y of a row appear together and the fits get whole pairs.
  return (row) => `=SI(O(${inputs.map((column) => `${column}${row}=""`).join(';')});"";${body(row)})`
}

/**
 * In a blank table the results have nothing to work on and fail; this text then stands in place of
 * the error.
 */
function missingDataGuard(body: string): string {
  return `=SI.ERROR(${body};"— faltan datos —")`
}

function sheetTextBlock(title: string, lines: readonly string[]): Cells {
  // One line to a row, all in column A. The empty text leaves row 2 blank, so the lines begin in
  // A3.
  return cellsFromRows([title, '', ...lines].map((line) => [line]))
}

/** Lines that fit a phone. The apostrophe keeps one that begins with "=" or with a measure a text. */
function linesOf(paragraph: string): string[] {
  // A line has up to 45 characters and ends before a space or at the end, so no word may be longer
  // than that. The test comes after the split, since a later line can begin with a digit too: the
  // second step of the pendulum breaks before "10 oscilaciones", and that line gets its
  // apostrophe.
  return paragraph.match(/\S.{0,44}(?=\s|$)/g)!.map((line) => (/^\p{L}/u.test(line) ? line : `'${line}`))
}
