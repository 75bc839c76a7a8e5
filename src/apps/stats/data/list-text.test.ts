/*
 * Checks the way from text to lists and back: single cells, pasted tables, the report of a paste
 * and the exported CSV file. pasteColumns changes the state it is given, so the tests build a new
 * one with dataWith and then look at its lists, its titles or the report. The last test covers
 * number sequences.
 */
import { expect, test } from 'vitest'
import { statsSchema } from '../state.ts'
import { buildListsCsv, parseCellNumber, pasteColumns } from './list-text.ts'
import { arithmeticSequence, type DataLists } from './lists.ts'

/**
 * With no lists given, all six are empty and there is no example data.
 */
const dataWith = (lists: Partial<DataLists['lists']> = {}, titles = {}) =>
  statsSchema.restore({ lists, titles })
const TOP = { r: 0, c: 0 }

test.each<readonly [string, number | null]>([
  ['1.234,5', 1234.5],
  ['2,5', 2.5],
  ['3/4', 0.75],
  ['1,5/0,5', 3],
  ['−2', -2],
  ['1e3', 1000],
  ['  ', null],
  ...['2/0', 'abc', '1,2,3', '1e999', '0x10', '-'].map((text) => [text, Number.NaN] as const),
])('the cell «%s» is %s', (text, value) => {
  // toBe compares with Object.is, so NaN equals NaN here and differs from the null of a blank
  // cell.
  expect(parseCellNumber(text)).toBe(value)
})

// Some rows depend on their neighbours. 1,5 – 2 and 2 – 2,5 join at 2, so they are classes and
// become 1.75 and 2.25. In 3-4 over 1-2 the second starts 3 below the end of the first, so both
// stay text and L1 gets no data. In the column that starts with 12 cm, 0,135 m is converted to the
// first unit and enters as 13.5.
test.each([
  ['a;b\n1,5;2\n3;4', [1.5, 3], [2, 4], { L1: 'a', L2: 'b' }],
  ['1,5\n2,5', [1.5, 2.5], [9], {}],
  ['7, 8,5, 6', [7, 8.5, 6], [9], {}],
  ['1,5,2', [1, 5, 2], [9], {}],
  ['Notas: 7; 8,5;\n6 y 9', [7, 8.5, 6, 9], [9], { L1: 'Notas' }],
  ['Grupo 1 = {7; 8,5; 6}.', [7, 8.5, 6], [9], { L1: 'Grupo 1' }],
  ['Ana;7;\nEva;6;8', [], [7, 6], {}],
  ['1\t5\t2', [1, 5, 2], [9], {}],
  ['Nota\n7,5\nNP\n6,25', [7.5, null, 6.25], [9], { L1: 'Nota' }],
  ['Acta\n\nAlumno\tNota\nAna\t7,5', [], [7.5], { L1: 'Alumno', L2: 'Nota' }],
  ['T\tL\n23,5 °C\t12 cm\n-\t0,135 m', [23.5], [12, 13.5], { L1: 'T (°C)', L2: 'L (cm)' }],
  ['9,81 ± 0,02 m/s^2\n9,79 m/s^2', [9.81, 9.79], [9], { L1: '(m/s²)' }],
  ['Tiempo (s)\n1\n2', [1, 2], [9], { L1: 'Tiempo (s)' }],
  ['Edad\tfi\n[10, 20)\t3\n[20, 30)\t5\nTotal\t8', [15, 25], [3, 5, 8], { L1: 'Edad', L2: 'fi' }],
  ['1,5 – 2\t3\n2 – 2,5\t5', [1.75, 2.25], [3, 5], {}],
  ['3-4\t7\n1-2\t8', [], [7, 8], {}],
  ['1 2\n3 4', [1, 3], [2, 4], {}],
  ['# registro\n1\t10\n\n#N/A\t30\n4\t40\n', [1, null, null, 4], [10, null, 30, 40], {}],
  ['#N/A\t10\n2\t20', [null, 2], [10, 20], {}],
  ['1;2\nx;y\n3;4', [1, null, 3], [2, null, 4], {}],
  ['Ana\t7,5\nLuis\t8\nEva\t6', [], [7.5, 8, 6], {}],
  ['Alumno,Nota\nAna,"7,5"\nLuis,8', [], [7.5, 8], { L1: 'Alumno', L2: 'Nota' }],
  // Tables that lie on their side
  ['x: 1, 2, 3\ny: 2, 4', [1, 2, 3], [2, 4], { L1: 'x', L2: 'y' }],
  ['I (A)\t0,1\t0,2\t0,3\nV (V)\t1,2\t2,3\t3', [0.1, 0.2, 0.3], [1.2, 2.3, 3], { L1: 'I (A)', L2: 'V (V)' }],
  ['x1 1 2 3\nx2 2 4 6', [1, 2, 3], [2, 4, 6], { L1: 'x1', L2: 'x2' }],
  ['Ana\t7\t8\nEva\t6\t9', [], [7, 6], {}],
])('pasting %j', (text, L1, L2, titles) => {
  // The old L1 is longer than what is pasted, so any rest of it would show. The 9 in L2 must
  // outlive a paste of one column.
  const data = dataWith({ L1: [7, 7, 7, 7, 7], L2: [9] })
  pasteColumns(data, text, TOP)
  expect([data.lists.L1, data.lists.L2, { ...data.titles }]).toEqual([L1, L2, titles])
})

test('a text without numbers changes nothing, not even the example', () => {
  const data = statsSchema.defaults()
  // Null has to come before the example is dropped, or the comparison with the defaults would
  // fail.
  expect(pasteColumns(data, 'hola', TOP)).toBeNull()
  expect(data).toEqual(statsSchema.defaults())
})

test('a total that goes in with the data is named', () => {
  const told = (text: string) => pasteColumns(dataWith(), text, TOP)?.text
  // Only the last three rows below the heading are searched for a total. The word in the heading
  // itself, as in the second text, does not count.
  expect(told('Mes\tTotal\nEne\t10\nFeb\t20\nTotal año\t30')).toContain('la fila «Total año» cuenta')
  expect(told('Mes\tTotal\nEne\t10\nFeb\t20')).not.toContain('cuenta')
})

test('a column of names is told of, by its title or its first name', () => {
  const told = (text: string) => pasteColumns(dataWith(), text, TOP)?.text
  expect(told('Alumno\tNota\nAna\t7\nLuis\t8')).toContain('solo guardan números: «Alumno» queda sin datos')
  // Without a heading the column is named by its first text, with an ellipsis.
  expect(told('7\tAna\n8\tLuis')).toContain('«Ana…»')
  // A blank field is no text, so a column with a gap is not taken for one of names.
  expect(told('7\t1\n8\t')).not.toContain('solo guardan números')
})

test('a paste tells what stayed and what did not fit', () => {
  const data = dataWith({ L5: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10] })
  // The paste starts in row 3 of L5. Two of its three columns fit, since L6 is the last list. L5
  // has ten values, of which three stay above and five below the two new ones. The x is the cell
  // that stayed empty.
  expect(pasteColumns(data, '0;1;2\n0;x;2', { r: 3, c: 4 })).toMatchObject({
    kind: 'info',
    text: 'Pegado: 2 columna(s), 2 fila(s); 1 celda(s) no numéricas quedaron vacías; debajo siguen 5 valor(es) anteriores; 1 columna(s) no cupieron después de L6.',
  })
  // L6 was empty, so three empty cells are put above its 1 to keep that in row 3. The x leaves
  // nothing behind at the end.
  expect([data.lists.L5, data.lists.L6]).toEqual([
    [1, 2, 3, 0, 0, 6, 7, 8, 9, 10],
    [null, null, null, 1],
  ])
})

test('a paste tells which of its lists still count as frequencies', () => {
  const data = dataWith({ L1: [1, 2], L2: [3, 4], L3: [5] })
  // L4 counts for L3, but nothing is pasted into it, so the report names only L2.
  data.frequencies = { L1: 'L2', L3: 'L4' }
  expect(pasteColumns(data, '5;1\n7;2', TOP)?.text).toBe(
    'Pegado: 2 columna(s), 2 fila(s); reemplaza la lista; L2 sigue contando como frecuencias de L1.',
  )
  // Now only L1 is filled, and it is not the frequencies of another list.
  expect(pasteColumns(data, '5\n7', TOP)?.text).not.toContain('frecuencias')
})

test('a number that can be read in two ways is named, unless the others show that it is a decimal', () => {
  const doubtOf = (text: string) => pasteColumns(dataWith(), text, TOP)?.doubt?.text
  // With nothing to decide it, the point is read as decimal and the doubt is reported. A comma
  // elsewhere makes it 1250, still with a doubt; 3.5 settles it.
  expect(doubtOf('1.250\n3')).toBe('«1.250» se lee como 1.25')
  expect(doubtOf('1.250\n3,5')).toBe('«1.250» se lee como 1250')
  expect(doubtOf('1.250\n3.5')).toBeUndefined()
})

test('the exported file is what a Spanish spreadsheet reads, and runs no title as a formula', () => {
  // The empty L2 is left out, and L1 goes by its name for want of a title. Gaps and the shorter L3
  // give empty fields. The apostrophe keeps the title from being run as a formula.
  expect(buildListsCsv(dataWith({ L1: [1.5, null, -3], L3: [2] }, { L3: '=A1' }))).toBe(
    "\uFEFFL1;'=A1\r\n1,5;2\r\n;\r\n-3;",
  )
  expect(buildListsCsv(dataWith())).toBe('')
})

// These titles hold a separator, quotes, a leading minus or a leading #, each of which could be
// misread on the way back. The untitled list is exported as L1, a heading that must not return as
// its title.
test.each([{ L1: 'a;b' }, { L1: '-x, "y"' }, { L1: '# de hijos' }, {}])(
  'one column with the title %j comes back unchanged',
  (titles) => {
    // The gaps show that rows keep their places, the first one included; the tiny number and the
    // third show that no digits are lost.
    const [data, read] = [dataWith({ L1: [null, 1.5, null, -2.25e-9, 1 / 3] }, titles), dataWith()]
    pasteColumns(read, buildListsCsv(data), TOP, { isFile: true })
    expect([read.lists, read.titles]).toEqual([data.lists, data.titles])
  },
)

test('a title that is a number does not come back as a datum', () => {
  const read = dataWith()
  // The heading goes out as L1 (2024), which is no number and so is read as a title.
  pasteColumns(read, buildListsCsv(dataWith({ L1: [1.5] }, { L1: '2024' })), TOP, { isFile: true })
  expect(read.lists.L1).toEqual([1.5])
})

test('a sequence reaches its end, and an endless one is refused', () => {
  // Adding 0.1 in floating point gives 0.30000000000000004, so exact equality also demands clean
  // terms.
  expect(arithmeticSequence(0, 0.3, 0.1)).toEqual([0, 0.1, 0.2, 0.3])
  // This would give 200 001 terms, more than the 100 000 that the editor's message allows.
  expect(arithmeticSequence(1, 200_001, 1)).toBeNull()
})
