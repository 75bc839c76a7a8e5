/*
 * Drives the list editor through its keys and commands, and checks the lists, the messages and the
 * notes on how numbers were read. Each test gets its own state and editor from edited, which puts
 * arrays in the place of the toasts and of the view. Much of it turns on numbers like 1.234, whose
 * point may mark decimals or thousands: what else was typed or pasted decides, and the decision
 * can change cells written earlier.
 */
import { expect, test } from 'vitest'
import { shownPair, statsSchema } from '../state.ts'
import type { StatsApi } from '../tab.ts'
import { createListEditor, type ReadingNote } from './editor.ts'

/**
 * Without a saved state the editor starts on the example data. `notes` gets an entry whenever the
 * lists change, undefined when there is no doubt about a reading.
 */
function edited(saved?: object, notes: (ReadingNote | undefined)[] = []) {
  const state = statsSchema.restore(saved)
  const told: string[] = []
  const ctx = { toast: (text: string) => told.push(text) }
  const api = { state, persist() {}, ctx } as unknown as StatsApi
  const editor = createListEditor(api, { lists: (note) => notes.push(note), cursor() {} })
  /** Characters, and the keys that do something by their names. */
  const press = (...keys: string[]) => {
    for (const key of keys) {
      // The sign key has a name of two characters but writes text, so it must not pass for an
      // action.
      const isAction = key.length > 1 && key !== '+-'
      editor.handleKey({
        id: key,
        action: isAction ? key : undefined,
        ascii: isAction ? undefined : key,
      } as never)
    }
  }
  return { state, told, editor, press }
}

test('what is no number stays to be corrected; the first value drops the example', () => {
  const { state, told, editor, press } = edited()
  // Enter commits before it moves. 18/0 gives NaN, so commit returns false and the cursor stays in
  // row 0 with its entry.
  press('1', '8', '/', '0', 'enter')
  expect([told.pop(), editor.cursor.entry, editor.cursor.r]).toEqual([
    '«18/0» no es un número válido.',
    '18/0',
    0,
  ])
  // Two deletions turn 18/0 into 18, which Enter writes. The arrow commits too, so -2,5 needs no
  // Enter.
  press('del', 'del', 'enter', '+-', '2', ',', '5', 'down')
  expect(state.lists.L1).toEqual([18, -2.5])
  expect([state.lists.L2, state.example]).toEqual([[], false])
  // The refusal was popped above. What is left is the message that the example data were removed.
  expect(told).toHaveLength(1)
})

test('numbers like 1.234 are read by all that was typed into the lists, whichever came first', () => {
  const notes: (ReadingNote | undefined)[] = []
  for (const [texts, read] of [
    [
      ['2,5', '1.234'],
      [2.5, 1234],
    ],
    [
      ['1.234', '2,5'],
      [1234, 2.5],
    ],
    [
      ['2.5', '1.234'],
      [2.5, 1.234],
    ],
    [
      ['1.234', '1.5'],
      [1.234, 1.5],
    ],
  ] as const) {
    const { state, press } = edited({ lists: {} }, notes)
    // In the second case 1.234 is written before anything shows a decimal mark. The comma of 2,5
    // then makes commit go back over the doubtful cells, and the first becomes 1234.
    for (const text of texts) press(...text, 'enter')
    expect(state.lists.L1).toEqual(read)
    // The last note belongs to the editor of this case. Objecting turns the reading round, so 1234
    // becomes 1.234 and the reverse.
    notes.pop()!.object()
    expect(state.lists.L1).toContain(read.includes(1234 as never) ? 1.234 : 1234)
  }
})

test('pasted numbers tell how typed ones are meant, as far as those do not', () => {
  const notes: (ReadingNote | undefined)[] = []
  const { state, editor, press } = edited({ lists: {} }, notes)
  const pasteAndType = (text: string, ...numbers: string[]) => {
    editor.moveTo(0, 0)
    editor.paste(text)
    editor.moveTo(2, 0)
    for (const number of numbers) press(...number, 'enter')
    return state.lists.L1
  }
  // 1.750 does not show its own mark, so the comma of the pasted table decides: the point parts
  // thousands.
  expect(pasteAndType('2,5\n3,1', '1.750')).toEqual([2.5, 3.1, 1750])
  expect(notes.at(-1)?.text).toBe('«1.750» se lee como 1750')
  editor.clearAll()
  editor.paste('2,5\n1.234')
  expect(notes.at(-1)?.text).toBe('«1.234» se lee como 1234')
  // The objection puts back the lists from before the paste and reads the same text again with the
  // other meaning. The point is then the decimal mark for what is typed next, and 1.750 becomes
  // 1.75.
  notes.at(-1)!.object()
  editor.moveTo(2, 0)
  press(...'1.750', 'enter')
  expect(state.lists.L1).toEqual([2.5, 1.234, 1.75])
  editor.clearAll()
  // The pasted table speaks for decimal points, but the typed 4,5 shows a comma. Once a typed
  // number shows its mark, the pasted one no longer counts, so 1.750 is 1750.
  expect(pasteAndType('2.5\n3.1', '4,5', '1.750')).toEqual([2.5, 3.1, 4.5, 1750])
})

test('the point of a cell that is mended is no mark between thousands, but one that is typed anew is', () => {
  const { state, editor, press } = edited({ lists: {} })
  editor.paste('1,5\n2,25')
  editor.moveTo(1, 0)
  editor.reopen()
  // The reopened cell offers 2.25 with the program's own point. The entry 2.255 is therefore kept
  // out of the typed numbers; by the pasted comma it would be 2255.
  press('5', 'enter')
  expect(state.lists.L1).toEqual([1.5, 2.255])
  editor.moveTo(0, 0)
  editor.reopen()
  // Two deletions take 1.5 down to 1. With its point gone the entry counts as typed by the user,
  // and 1.255 is read by the pasted comma as 1255.
  press('del', 'del', ...'.255', 'enter')
  expect(state.lists.L1).toEqual([1255, 2.255])
})

test('what is written or pasted over a number like 1.234 stays as it is', () => {
  const { state, editor, press } = edited({ lists: {} })
  // 1234 is also one of the two readings of 1.234, so the value alone cannot show that the cell
  // was overwritten. commit has to strike the cell from the doubtful ones, or it would be read
  // again as 1.234.
  press(...'1.234', 'enter', 'up', ...'1234', 'enter')
  expect(state.lists.L1).toEqual([1234])
  press('up', ...'1.250', 'enter', 'up')
  // A paste forgets all doubtful cells. Otherwise the 5 typed afterwards could turn the pasted
  // 1250 back into 1.25.
  editor.paste('1250\n1.310')
  editor.moveTo(2, 0)
  press('5', 'enter')
  expect(state.lists.L1).toEqual([1250, 1.31, 5])
})

test('a row that is written with Tab goes on below its first cell', () => {
  const { state, editor, press } = edited({ lists: {} })
  for (const row of ['12', '34']) {
    press(row[0]!)
    // nextCell remembers the column from which the row set out, and Enter returns there: after 1,
    // Tab, 2, Enter the 3 goes into L1.
    editor.nextCell(false)
    press(row[1]!, 'enter')
  }
  expect([state.lists.L1, state.lists.L2]).toEqual([
    [1, 3],
    [2, 4],
  ])
})

test('sorting keeps pairs together, and what tears them apart says so', () => {
  const lists = { L1: [3, 1, null, 2], L2: [30, 10, 99, 20], L3: [1, 2] }
  const { state, told, editor } = edited({ lists })
  // L2 has as many rows as L1 and moves with it; L3 has two and stays. The empty cell sorts last
  // with its 99 and is then trimmed from L1, which leaves three cells beside the four of L2.
  editor.sort(false)
  expect(state.lists).toMatchObject({ L1: [1, 2, 3], L2: [10, 20, 30, 99], L3: [1, 2] })
  expect(told.pop()).toBe('L2: sus filas se han movido con las de L1.')
  editor.moveTo(0, 2)
  editor.deleteRow()
  expect(told).toEqual([])
  editor.moveTo(0, 1)
  // With four cells again, L1 counts as a companion of L2. Deleting a row of L2 alone now breaks
  // the pairs, and the message must say so.
  state.lists.L1.push(4)
  editor.deleteRow()
  expect(told.pop()).toContain('Solo se ha movido L2')
})

test('x and y are the first columns with data, until somebody chooses others, which then stay', () => {
  const { state, editor } = edited()
  // Gives the names of the lists used as x and y, in that order.
  const pasteAt = (column: number, text: string) => {
    editor.moveTo(0, column)
    editor.paste(text)
    return Object.values(shownPair(state, state.reg)).join()
  }
  // The names leave L1 without data, so the pair starts at L2.
  expect(pasteAt(0, 'Nombre\tPeso\tAltura\nAna\t60\t165\nEva\t70\t172')).toBe('L2,L3')
  Object.assign(state.reg, { x: 'L3', y: 'L2' })
  // This paste fills only L1 and L2, so L3 keeps its heights and the chosen pair still has data.
  expect(pasteAt(0, 'x\ty\n1\t2\n2\t4\n3\t7')).toBe('L3,L2')
  editor.clearAll()
  expect(pasteAt(0, 'x\ty\n1\t2\n2\t4')).toBe('L1,L2')
})

test.each<[string, (editor: ReturnType<typeof createListEditor>) => void, (number | null)[]]>([
  ['sorting', (editor) => editor.sort(true), [9, 7, 5, 3]],
  ['an inserted row', (editor) => editor.insertRow(), [7, 0, 3, null, 9, 5]],
  ['a deleted row', (editor) => editor.deleteRow(), [7, null, 9, 5]],
  ['a sequence', (editor) => editor.fillSeq(1, 2, 0.5), [1, 1.5, 2]],
  ['an emptied cell', (editor) => editor.handleKey({ action: 'del' } as never), [7, null, null, 9, 5]],
  ['a cleared list', (editor) => editor.clearList(), []],
  ['all lists cleared', (editor) => editor.clearAll(), []],
  ['a paste', (editor) => editor.paste('1,5\n2'), [7, 1.5, 2, 9, 5]],
  ['a paste with a heading', (editor) => editor.paste('masa\n1,5\n2'), [1.5, 2]],
])('%s works on the list under the cursor', (_, change, expected) => {
  const { state, editor } = edited({ lists: { L2: [7, 3, null, 9, 5] } })
  // Row 1 of L2 holds the 3. A plain paste starts there and overwrites the 3 and the gap; one with
  // a heading starts at the first row and replaces the whole list.
  editor.moveTo(1, 1)
  change(editor)
  expect(state.lists.L2).toEqual(expected)
})

test.each<[string, (editor: ReturnType<typeof createListEditor>) => void, string[]]>([
  ['pasted without a title', (editor) => editor.paste('5\n6\n7'), []],
  ['pasted with one', (editor) => editor.paste('talla\n5\n6\n7'), ['talla']],
  ['filled with a sequence', (editor) => editor.fillSeq(1, 3, 1), []],
  ['typed over by hand', (editor) => typeOver(editor, '567'), ['edad']],
  ['cleared', (editor) => editor.clearList(), []],
])(
  'what was chosen for a list stays when it is %s, and its title goes only with its data',
  (_, change, titles) => {
    const chosen = { frequencies: { L1: 'L2' }, classWidths: { L1: '5' }, comparisons: { L1: 'L2' } }
    const lists = { L1: [1, 2, 3], L2: [4, 4, 2] }
    const { state, editor } = edited({ lists, titles: { L1: 'edad' }, ...chosen })
    change(editor)
    expect(state).toMatchObject(chosen)
    // A paste or a sequence replaces the list as a whole, and its old title with it. Typing writes
    // cell by cell, so the title stays even when no old value is left.
    expect(Object.values(state.titles)).toEqual(titles)
  },
)

/**
 * Each digit is committed by Enter, which moves down: 567 fills three rows.
 */
function typeOver(editor: ReturnType<typeof createListEditor>, digits: string) {
  editor.moveTo(0, 0)
  for (const ascii of digits) {
    editor.handleKey({ ascii } as never)
    editor.handleKey({ action: 'enter' } as never)
  }
}
