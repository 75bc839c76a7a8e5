/*
 * Small books, given as cell texts by address, are put through copying, pasting, moving, undoing
 * and exporting, and the resulting texts are compared whole, so a stray write to another cell
 * fails too. Most cases open an editor and a clipboard over the same book, since a paste acts on
 * whichever sheet the editor has active at that moment. Steps inside a test build on each other:
 * the clipboard keeps its held block and the editor its undo list from one call to the next. Pure
 * functions on blocks and books are called directly, without an editor.
 */
import { expect, test } from 'vitest'
import { placeOf, rectangleBetween } from '../language/address.ts'
import { schema } from '../state.ts'
import { fillSeries } from './blocks.ts'
import { BlockClipboard } from './clipboard.ts'
import { chartedColumns, numericColumns } from './columns.ts'
import { BookEditor } from './editor.ts'
import { writeCsv, writeFormulas } from './exchange.ts'
import { type Cells, renameSheetInBook, shiftBookStructure, uniqueSheetName } from './workbook.ts'

/**
 * Names go by position, Hoja1, Hoja2 and so on, which is what references such as Hoja1!A2 in the
 * cases rely on.
 */
const sheetsOf = (...contents: Cells[]) => contents.map((cells, i) => ({ name: `Hoja${i + 1}`, cells }))

function open(...contents: Cells[]) {
  const editor = new BookEditor(schema.restore({ book: { sheets: sheetsOf(...contents) } }), () => {})
  // Copies, because changeCells writes into the sheet's own cells object; a result taken earlier
  // would otherwise change with the next step.
  const cells = () => editor.book.sheets.map((sheet) => ({ ...sheet.cells }))
  return { editor, clipboard: new BlockClipboard(editor), cells }
}

/**
 * Rectangles count from zero and include both corners: column 0, rows 0 to 1.
 */
const A1_A2 = { c1: 0, r1: 0, c2: 0, r2: 1 }

test('a cut block leaves its own sheet, in one step, and once', () => {
  const start = [{ A1: '2', A2: '=A1*2' }, { A1: 'mío' }] as Cells[]
  const { editor, clipboard, cells } = open(...start)
  const text = clipboard.copy(A1_A2, true)
  editor.activate(1)
  // The text equals the held one and Hoja1 still has the cells as they were cut, so this becomes
  // one move, recorded as a single step.
  clipboard.paste(text, { c: 2, r: 0 })
  expect(cells()).toEqual([{}, { A1: 'mío', C1: '2', C2: '=C1*2' }])
  editor.undo()
  expect(cells()).toEqual(start)
  // The move let go of the held block and undoing doesn't bring it back, so the same text is now
  // read as a plain table: A2 arrives as its value 4, not as a formula.
  clipboard.paste(text, { c: 2, r: 0 })
  expect(cells()[1]).toEqual({ A1: 'mío', C1: '2', C2: '4' })
})

test('a cut loses nothing that was written since, nor what finds no room', () => {
  const { editor, clipboard, cells } = open({ A1: '1', A2: '2' })
  const text = clipboard.copy(A1_A2, true)
  editor.changeCells('Escribir', { A1: '9' })
  // A1 no longer matches what was held, so the paste falls back to copying: the old 1 goes to B1
  // and the newer 9 stays.
  clipboard.paste(text, { c: 1, r: 0 })
  expect(cells()).toEqual([{ A1: '9', A2: '2', B1: '1', B2: '2' }])
  // Row index 999 is the last row. A1 fits there, A2 would need index 1000, so the moved block is
  // cut short to A1 and A2 stays where it was.
  expect(clipboard.paste(clipboard.copy(A1_A2, true), { c: 0, r: 999 }).leftOut).toBe(1)
  expect(cells()).toEqual([{ A1000: '9', A2: '2', B1: '1', B2: '2' }])
  // Column 24 is Y, so 1 and 2 fit in Y and Z. Of the three fields past the edge the empty one
  // isn't counted, which leaves 2; the corner is held back to Z.
  expect(clipboard.paste('1\t2\t3\t\t5\r\n', { c: 24, r: 0 })).toEqual({
    corner: { c: 25, r: 0 },
    leftOut: 2,
  })
})

// A side of the chosen block that is a multiple of the table's is filled with copies; otherwise
// the table goes there once, whole. Three rows on a block of two therefore reach B4, past the
// chosen cells, while their single column still repeats in C. Formula lines must stay one cell
// each despite their semicolons and commas.
test.each([
  ['=A1*2', { B2: '=A1*2', B3: '=A2*2', C2: '=B1*2', C3: '=B2*2' }],
  ['7\n8', { B2: '7', B3: '8', C2: '7', C3: '8' }],
  ['1\n2\n3', { B2: '1', B3: '2', B4: '3', C2: '1', C3: '2', C4: '3' }],
  [
    '=SI(A1>0;"sí";"no")\r\n=SUMA(1,5;A1)',
    { B2: '=SI(A1>0;"sí";"no")', B3: '=SUMA(1,5;A1)', C2: '=SI(B1>0;"sí";"no")', C3: '=SUMA(1,5;B1)' },
  ],
])('%j, pasted on B2:C3, fills the block', (text, expected) => {
  const { clipboard, cells } = open({})
  clipboard.paste(text, { c: 1, r: 1 }, { c: 2, r: 2 })
  expect(cells()).toEqual([expected])
})

test('a copied formula fills a block, and a cut one moves once', () => {
  const { clipboard, cells } = open({ A1: '=B$1' })
  const [formula, first, last] = [
    { c1: 0, r1: 0, c2: 0, r2: 0 },
    { c: 2, r: 0 },
    { c: 2, r: 2 },
  ]
  // Two columns to the right turns B into D, while $1 holds the row in all three copies.
  clipboard.paste(clipboard.copy(formula, false), first, last)
  expect(cells()).toEqual([{ A1: '=B$1', C1: '=D$1', C2: '=D$1', C3: '=D$1' }])
  // A cut block goes to the first cell only, whatever the size of the chosen block, and its
  // formula goes on reading B1 in place of being shifted.
  clipboard.paste(clipboard.copy(formula, true), { c: 4, r: 0 }, { c: 4, r: 2 })
  expect(cells()).toEqual([{ C1: '=D$1', C2: '=D$1', C3: '=D$1', E1: '=B$1' }])
})

const COLUMN = { A1: '1', A2: '2', A3: '4' }

// Each case gives the cut block, the target, the cells before and the cells after. From A1:A3 to
// D5 is three columns right and four rows down, so $A$1:A3 becomes $D$5:D7 and A2 becomes D6:
// references marked with $ follow a move too, unlike in a copy.
test.each<[string, string, Cells, Cells]>([
  ['A4', 'C4', { ...COLUMN, A4: '=SUMA(A1:A3)' }, { ...COLUMN, C4: '=SUMA(A1:A3)' }],
  [
    'A1:A3',
    'D5',
    { ...COLUMN, B1: '=SUMA($A$1:A3)-A2', B2: '=SUMA(A1:A9)', B3: '=SUMA(A:A)' },
    { D5: '1', D6: '2', D7: '4', B1: '=SUMA($D$5:D7)-D6', B2: '=SUMA(D5:D13)', B3: '=SUMA(D:D)' },
  ],
  [
    'A1:B3',
    'A2',
    { ...COLUMN, B1: '=A1+C1', B3: '=SUMA(A1:A3)' },
    { A2: '1', A3: '2', A4: '4', B2: '=A2+C1', B4: '=SUMA(A2:A4)' },
  ],
  ['A3', 'A5', { ...COLUMN, B1: '=SUMA(A3:A1)' }, { A1: '1', A2: '2', A5: '4', B1: '=SUMA(A5:A1)' }],
  ['A3', 'B1', { A3: '4', C5: '=SUMA(A1:A9)' }, { B1: '4', C5: '=SUMA(B1:B7)' }],
  // What is put aside counts no longer, and no total counts itself.
  ['A3', 'C3', { ...COLUMN, B1: '=SUMA(A1:A3)' }, { A1: '1', A2: '2', C3: '4', B1: '=SUMA(A1:A3)' }],
  ['A3', 'A5', { ...COLUMN, A4: '=SUMA(A1:A3)' }, { A1: '1', A2: '2', A5: '4', A4: '=SUMA(A1:A3)' }],
  ['A1', 'A2', { ...COLUMN, A4: '=SUMA(A1:A3)' }, { A2: '1', A3: '4', A4: '=SUMA(A1:A3)' }],
  ['A3:A4', 'A2', { ...COLUMN, A4: '=SUMA(A1:A3)' }, { A1: '1', A2: '4', A3: '=SUMA(A1:A2)' }],
  ['A1', 'A2', { A1: '1', A2: '5', C1: '=SUMA(A1:A2)' }, { A2: '1', C1: '=SUMA(A1:A2)' }],
  ['A1', 'A5', { ...COLUMN, B1: '=SUMA(A1:A3)' }, { A2: '2', A3: '4', A5: '1', B1: '=SUMA(A2:A5)' }],
])('%s, cut to %s, is read where it went', (block, to, start, expected) => {
  const { editor, clipboard, cells } = open(start)
  // A lone address such as A4 splits into one part, and the block is then that single cell.
  const [first, last = first] = block.split(':').map((address) => placeOf(address)!)
  clipboard.paste(clipboard.copy(rectangleBetween(first!, last!), true), placeOf(to)!)
  expect(cells()).toEqual([expected])
  // Undoing puts the former sheet records back, so this also fails if the move wrote into them
  // instead of making new ones.
  editor.undo()
  expect(cells()).toEqual([start])
})

test('what is cut to another sheet reads and is read across', () => {
  const { editor, clipboard, cells } = open(
    { A1: '1', A2: '=A1+B1', B1: '5', B2: '=A1' },
    { A1: '=Hoja1!A2' },
  )
  const text = clipboard.copy(A1_A2, true)
  editor.activate(1)
  // Only the cut cells in their own sheet are compared with the held ones, so writing in the
  // target sheet doesn't turn the move into a copy.
  editor.changeCells('Escribir', { C1: 'título' })
  clipboard.paste(text, { c: 2, r: 1 })
  // A1 moved along with the formula and needs no sheet name, as C2; B1 stayed behind and becomes
  // Hoja1!B1. In the other direction, =Hoja1!A2 now finds its cell in its own sheet, as C3.
  expect(cells()).toEqual([
    { B1: '5', B2: '=Hoja2!C2' },
    { A1: '=C3', C1: 'título', C2: '1', C3: '=C2+Hoja1!B1' },
  ])
})

test('a hundred steps can be undone, and a new one ends the redoing', () => {
  const { editor, cells } = open({})
  // One step more than the limit of 100: the oldest is dropped, so undoing everything ends at 1
  // and not at an empty sheet.
  for (let n = 1; n <= 101; n++) editor.changeCells('Escribir', { A1: `${n}` })
  while (editor.undo());
  expect(cells()).toEqual([{ A1: '1' }])
  editor.changeCells('Escribir', { A1: 'x' })
  expect(editor.redo()).toBeUndefined()
})

test('random numbers stay until the book changes', () => {
  const { editor } = open({ A1: '=ALEATORIO()' }, {})
  const drawn = () => editor.sheet.values.get('A1')!.value
  const first = drawn()
  // Switching sheets keeps the computed results; only a step that is taken, undone or redone
  // discards them, even when it writes a cell the formula doesn't read.
  editor.activate(1)
  editor.activate(0)
  expect(drawn()).toBe(first)
  editor.changeCells('Escribir', { B1: '1' })
  expect(drawn()).not.toBe(first)
})

test.each<Cells>([
  { A1: 'a;b', A2: '1.5', A4: '-0.30000000000000004', A5: '2.5e-7' },
  { A1: '1.5', A2: '2.5' },
  { A1: '-x', B1: "'=1+1", A2: '-9,81 ± 0,02 m/s^2', B2: "'007", A3: 'VERDADERO', B3: '@a, "b"' },
])('an exported sheet is imported unchanged: %j', (start) => {
  const csv = writeCsv(open(start).editor.sheet)
  // With the m flag this looks at the start of each line and after each semicolon. No field may
  // begin with =, @ or -x, quoted or not, and a negative number may not carry an apostrophe.
  expect(csv).not.toMatch(/(^|;)"?([=@]|-x|'-\d)/m)
  const { clipboard, cells } = open({})
  clipboard.pasteTable(csv, { c: 0, r: 0 }, { isFile: true })
  expect(cells()).toEqual([start])
})

test('formulas go out as a spreadsheet in Spanish reads them', () => {
  const { editor } = open({ A1: '2.5', B1: '=REDONDEAR(A1*1.21, 2)', C1: '=SUMA(A1; 0,5)+1.5−3·A1²' })
  // With a decimal comma, the commas between arguments have to become semicolons, or 1.21, 2 could
  // not be told apart; the signs −, · and ² become -, * and ^.
  expect(writeFormulas(editor.sheet, true)).toBe('2,5\t=REDONDEAR(A1*1,21; 2)\t=SUMA(A1; 0,5)+1,5-3*A1^2')
  expect(writeFormulas(editor.sheet, false)).toContain('=REDONDEAR(A1*1.21, 2)')
})

test('formulas in all sheets follow a deleted column and a new name', () => {
  const sheets = sheetsOf({ A1: '1', B1: '2', C1: '=B1+Hoja2!C1' }, { A1: '=hoja1!C1 + C1' })
  // Deletes column A of the first sheet. Hoja2!C1 and the second sheet's own C1 stay, as that
  // sheet didn't shift, while hoja1!C1 becomes B1 although its name is written in lower case.
  expect(shiftBookStructure(sheets, 0, 'c', 0, -1)).toEqual(
    sheetsOf({ A1: '2', B1: '=A1+Hoja2!C1' }, { A1: '=hoja1!B1 + C1' }),
  )
  expect(renameSheetInBook(sheets, 0, "It's 1")[1]!.cells.A1).toBe("='It''s 1'!C1 + C1")
  expect([uniqueSheetName(sheets), uniqueSheetName(sheets, 'hoja1')]).toEqual(['Hoja3', 'hoja1 (2)'])
})

test('an insertion that would push cells over the edge is refused', () => {
  expect(shiftBookStructure(sheetsOf({ A1000: '1' }), 0, 'r', 5, 1)).toBeNull()
  // Y is the last column but one, so two more columns before it would push it past Z. The null is
  // what the editor's shift turns into its refusal.
  expect(shiftBookStructure(sheetsOf({ Y1: '1' }), 0, 'c', 0, 2)).toBeNull()
})

test('a series goes on in round decimals, and other columns are filled down', () => {
  // The fourth term, −0.3 plus three times the difference, leaves a tiny remainder in floating
  // point that must come out as 0. B1 is no typed number, so column B is filled down.
  const filled = fillSeries({ A1: '-0,3', A2: '-0.2', B1: '=A1' }, { c1: 0, r1: 0, c2: 1, r2: 4 })
  expect(filled).toEqual({ A3: '-0.1', A4: '0', A5: '0.1', B2: '=A2', B3: '=A3', B4: '=A4', B5: '=A5' })
})

test('the chosen columns of a sheet go with their data', () => {
  const row = { A1: 'x', B1: 'y', C1: 'z', D1: 'w' }
  const { editor, clipboard } = open(row, row)
  const [column, insert, chosen] = [
    (c: number) => ({ c1: c, r1: 0, c2: c, r2: 0 }),
    (c: number, sign: 1 | -1) => editor.shift('c', sign, column(c)),
    () => [editor.analysis.chartX, editor.analysis.chartYs, editor.analysis.fit].join(' '),
  ]
  // These columns hold only words, so shifting and moving record no drawn columns of their own,
  // and what follows shows the explicit choice alone.
  editor.analyse({ chartX: [1], chartYs: [2, 3], fit: 'cubica' })
  const steps: [() => unknown, string][] = [
    [() => insert(2, 1), '1 3,4 cubica'],
    [() => insert(0, -1), '0 2,3 cubica'],
    [() => insert(0, -1), ' 1,2 cubica'],
    [() => clipboard.paste(clipboard.copy(column(2), true), { c: 5, r: 0 }), ' 1,5 cubica'],
    [() => editor.renameSheet('Datos'), ' 1,5 cubica'],
    [() => editor.addSheet('Nueva hoja'), '  lineal'],
    [() => editor.activate(0), ' 1,5 cubica'],
    [() => editor.emptySheet(), '  lineal'],
    [() => editor.undo(), ' 1,5 cubica'],
    [() => editor.activate(1), '  lineal'],
  ]
  for (const [step, expected] of steps) {
    step()
    expect(chosen(), String(step)).toBe(expected)
  }
})

test('what was chosen of a sheet stays, also while another table is written over the last one', () => {
  const { editor } = open({ A1: 't', A2: '1', A3: '2', B1: 'v', B2: '3', B3: '4', C1: 's', C2: '5', C3: '9' })
  editor.analyse({ column: [2], fit: 'cubica' })
  const { cells } = editor.sheet
  // Column C is empty for a moment here, and the choice of it must outlast that: changing cells
  // doesn't touch the analysis.
  editor.changeCells('Borrar bloque', Object.fromEntries(Object.keys(cells).map((address) => [address, ''])))
  editor.changeCells('Pegar', { A1: 'm', A2: '10', C2: '20' })
  expect(editor.analysis).toMatchObject({ column: [2], fit: 'cubica' })
})

test('what is drawn stays drawn beside a new column, also where nobody chose it', () => {
  const { editor, clipboard } = open({ A1: '1', A2: '2', B1: '3', B2: '5' })
  const drawn = () => {
    const { x, ys } = chartedColumns(numericColumns(editor.sheet.values), editor.analysis)
    return [x.index, ...ys]
  }
  // Nothing was chosen, so the shift first records columns 0 and 1 as drawn and then moves the 1
  // to 2. Without that, the new column B would be drawn as soon as it had numbers.
  editor.shift('c', 1, { c1: 1, r1: 0, c2: 1, r2: 0 })
  editor.changeCells('', { B1: '7', B2: '8' })
  expect(drawn()).toEqual([0, 2])
  clipboard.paste(clipboard.copy({ c1: 0, r1: 0, c2: 0, r2: 1 }, true), { c: 4, r: 0 })
  expect(drawn()).toEqual([4, 2])
  // Takes back the move, the written numbers and the insertion, and with them the recorded choice.
  for (const _ of [1, 2, 3]) editor.undo()
  expect(drawn()).toEqual([0, 1])
})

test('a column keeps its title below an inserted row', () => {
  const { editor } = open({ A1: 'T (s)', A2: '1', B1: '2', B2: 'x' })
  editor.shift('r', 1, { c1: 0, r1: 0, c2: 0, r2: 0 })
  // The title is the first cell with content, here one row lower. In B that is the number 2, so
  // the x below it is no title.
  expect(numericColumns(editor.sheet.values).map(({ label }) => label)).toEqual(['A · T (s)', 'B'])
})

test('a damaged book keeps what can be kept', () => {
  const book = { active: 3, sheets: [7, { name: 'a', cells: { A1: '1', A2: 5, AA1: 'x', A0: 'y' } }] }
  // Dropped are the 7 that is no sheet, the number 5 that is no text, and the addresses AA1 and A0
  // outside the sheet; active 3 falls back to 0.
  expect(schema.restore({ book }).book).toEqual({ active: 0, sheets: [{ name: 'a', cells: { A1: '1' } }] })
})

test('what a book does not allow is refused with its reason, and changes nothing', () => {
  const { editor, cells } = open({ A1000: '1' }, {})
  const block = { c1: 0, r1: 4, c2: 0, r2: 5 }
  expect(() => editor.shift('r', 1, block)).toThrow('2 filas: habría celdas que pasarían de la fila 1000')
  expect(() => editor.renameSheet('hoja2')).toThrow('Ya hay una hoja llamada')
  expect(() => editor.renameSheet('')).toThrow('de 1 a 60 caracteres')
  expect(editor.shift('r', -1, block)).toBe('2 filas')
  // Deleting two rows pulls A1000 up to A998, and nothing else differs, so the refused calls
  // before it left no trace.
  expect(cells()).toEqual([{ A998: '1' }, {}])
  while (editor.book.sheets.length < 100) editor.addSheet('Nueva hoja')
  expect(() => editor.addSheet('Nueva hoja')).toThrow('como mucho 100 hojas')
})

test('the last sheet is emptied in place of being deleted', () => {
  const { editor, cells } = open({ A1: '1' }, { B2: '2' })
  editor.activate(1)
  editor.deleteSheet()
  expect([editor.book.active, cells()]).toEqual([0, [{ A1: '1' }]])
  editor.deleteSheet()
  expect(cells()).toEqual([{}])
  // Two steps are taken back in reverse: first the emptying of the last sheet, then the deletion
  // of the other.
  editor.undo()
  editor.undo()
  expect(cells()).toEqual([{ A1: '1' }, { B2: '2' }])
})
