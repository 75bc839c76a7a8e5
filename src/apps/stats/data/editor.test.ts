import { expect, test } from 'vitest'
import { statsSchema } from '../state.ts'
import type { StatsApi } from '../tab.ts'
import { createListEditor, type ReadingNote } from './editor.ts'
import { listValues } from './lists.ts'

function edited(saved?: object, notes: (ReadingNote | undefined)[] = []) {
  const state = statsSchema.restore(saved)
  const told: string[] = []
  const ctx = { toast: (text: string) => told.push(text) }
  const api = { state, persist() {}, ctx } as unknown as StatsApi
  const editor = createListEditor(api, { lists: (note) => notes.push(note), cursor() {} })
  /** Characters, and the keys that do something by their names. */
  const press = (...keys: string[]) => {
    for (const key of keys) {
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
  press('1', '8', '/', '0', 'enter')
  expect([told.pop(), editor.cursor.entry, editor.cursor.r]).toEqual([
    '«18/0» no es un número válido.',
    '18/0',
    0,
  ])
  press('del', 'del', 'enter', '+-', '2', ',', '5', 'down')
  expect(state.lists.L1).toEqual([18, -2.5])
  expect([state.lists.L2, state.example]).toEqual([[], false])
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
    for (const text of texts) press(...text, 'enter')
    expect(state.lists.L1).toEqual(read)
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
  expect(pasteAndType('2,5\n3,1', '1.750')).toEqual([2.5, 3.1, 1750])
  expect(notes.at(-1)?.text).toBe('«1.750» se lee como 1750')
  editor.clearAll()
  editor.paste('2,5\n1.234')
  expect(notes.at(-1)?.text).toBe('«1.234» se lee como 1234')
  notes.at(-1)!.object()
  editor.moveTo(2, 0)
  press(...'1.750', 'enter')
  expect(state.lists.L1).toEqual([2.5, 1.234, 1.75])
  editor.clearAll()
  expect(pasteAndType('2.5\n3.1', '4,5', '1.750')).toEqual([2.5, 3.1, 4.5, 1750])
})

test('the point of a cell that is mended is no mark between thousands, but one that is typed anew is', () => {
  const { state, editor, press } = edited({ lists: {} })
  editor.paste('1,5\n2,25')
  editor.moveTo(1, 0)
  editor.reopen()
  press('5', 'enter')
  expect(state.lists.L1).toEqual([1.5, 2.255])
  editor.moveTo(0, 0)
  editor.reopen()
  press('del', 'del', ...'.255', 'enter')
  expect(state.lists.L1).toEqual([1255, 2.255])
})

test('what is written or pasted over a number like 1.234 stays as it is', () => {
  const { state, editor, press } = edited({ lists: {} })
  press(...'1.234', 'enter', 'up', ...'1234', 'enter')
  expect(state.lists.L1).toEqual([1234])
  press('up', ...'1.250', 'enter', 'up')
  editor.paste('1250\n1.310')
  editor.moveTo(2, 0)
  press('5', 'enter')
  expect(state.lists.L1).toEqual([1250, 1.31, 5])
})

test('a row that is written with Tab goes on below its first cell', () => {
  const { state, editor, press } = edited({ lists: {} })
  for (const row of ['12', '34']) {
    press(row[0]!)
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
  editor.sort(false)
  expect(state.lists).toMatchObject({ L1: [1, 2, 3], L2: [10, 20, 30, 99], L3: [1, 2] })
  expect(told.pop()).toBe('L2: sus filas se han movido con las de L1.')
  editor.moveTo(0, 2)
  editor.deleteRow()
  expect(told).toEqual([])
  editor.moveTo(0, 1)
  state.lists.L1.push(4)
  editor.deleteRow()
  expect(told.pop()).toContain('Solo se ha movido L2')
})

test('x and y are the columns that were pasted last, until somebody chooses others, whose data stay', () => {
  const { state, editor } = edited({ lists: {} })
  const pasteAt = (column: number, text: string) => {
    editor.moveTo(0, column)
    editor.paste(text)
    return `${state.reg.x} ${state.reg.y}, ${state.charts.x} ${state.charts.y}`
  }
  const people = 'Nombre\tPeso\tAltura\nAna\t60\t165\nEva\t70\t172\nLuis\t80\t181'
  expect(pasteAt(0, people)).toBe('L2 L3, L2 L3')
  expect(pasteAt(0, 'x\ty\n1\t2\n2\t4\n3\t7')).toBe('L1 L2, L1 L2')
  expect(pasteAt(3, '1\t2\n2\t4')).toBe('L4 L5, L4 L5')
  expect([pasteAt(0, '1\n2'), pasteAt(1, '3\n4'), pasteAt(2, '5\n6')]).toEqual([
    'L4 L5, L4 L5',
    'L1 L2, L1 L2',
    'L1 L2, L1 L2',
  ])
  Object.assign(state.reg, { y: 'L3', chosen: true })
  expect(pasteAt(3, '1\t2\n2\t4')).toBe('L1 L3, L4 L5')
  typeOver(editor, 0, '57')
  expect([state.reg.x, state.reg.y]).toEqual(['L1', 'L2'])
  Object.assign(state.reg, { model: 'power', isExample: true })
  editor.clearAll()
  expect(pasteAt(0, people)).toBe('L2 L3, L2 L3')
  expect(state.reg.model).toBe('linear')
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
  editor.moveTo(1, 1)
  change(editor)
  expect(state.lists.L2).toEqual(expected)
})

function typeOver(editor: ReturnType<typeof createListEditor>, column: number, digits: string) {
  editor.moveTo(0, column)
  for (const ascii of digits) {
    editor.handleKey({ ascii } as never)
    editor.handleKey({ action: 'enter' } as never)
  }
}

test.each<[string, (editor: ReturnType<typeof createListEditor>) => void, string[]]>([
  ['pasted without a title', (editor) => editor.paste('5\n6\n7'), []],
  ['pasted with one', (editor) => editor.paste('talla\n5\n6\n7'), ['talla']],
  ['filled with a sequence', (editor) => editor.fillSeq(1, 3, 1), []],
  ['typed over by hand', (editor) => typeOver(editor, 0, '567'), []],
  ['cleared', (editor) => editor.clearList(), []],
  [
    'emptied cell by cell',
    (editor) => {
      for (const r of [0, 1, 2]) {
        editor.moveTo(r, 0)
        editor.handleKey({ action: 'del' } as never)
      }
    },
    [],
  ],
])(
  'a list that is %s has neither the title nor the frequencies, classes and comparisons of the last one',
  (_, change, titles) => {
    const { state, editor } = edited({
      lists: { L1: [1, 2, 3], L2: [4, 4, 2] },
      titles: { L1: 'edad' },
      frequencies: { L1: 'L2' },
      classWidths: { L1: '5' },
      comparisons: { L1: 'L2' },
    })
    change(editor)
    const { frequencies, classWidths, comparisons } = state
    expect([Object.values(state.titles), frequencies, classWidths, comparisons]).toEqual([titles, {}, {}, {}])
  },
)

test.each([
  ['3\n1\n5', 'L2'],
  ['2,5\n3\n1', undefined],
  ['3\n1\n5\n2', undefined],
])('%j in the place of frequencies leaves %s as those', (text, frequencies) => {
  const { state, editor } = edited({ lists: { L1: [1, 2, 3], L2: [4, 4, 2] }, frequencies: { L1: 'L2' } })
  editor.moveTo(0, 1)
  editor.paste(text)
  expect(state.frequencies.L1).toBe(frequencies)
})

test('a table of values and frequencies that is typed over the last one has frequencies, too', () => {
  const { state, editor } = edited({ lists: { L1: [1, 2], L2: [4, 2] }, frequencies: { L1: 'L2' } })
  typeOver(editor, 0, '567')
  expect(state.frequencies).toEqual({})
  typeOver(editor, 1, '313')
  expect([state.frequencies, listValues(state, 'L1')]).toEqual([{ L1: 'L2' }, [5, 5, 5, 6, 7, 7, 7]])
})

test.each<[string, (editor: ReturnType<typeof createListEditor>) => void, string]>([
  ['a list typed at its left', (editor) => typeOver(editor, 0, '567'), 'L1'],
  [
    'one number typed there into an emptied list',
    (editor) => {
      editor.clearList()
      typeOver(editor, 0, '8')
    },
    'L1',
  ],
  ['a number corrected there', (editor) => typeOver(editor, 0, '5'), 'L2'],
  ['frequencies typed at its right', (editor) => typeOver(editor, 2, '567'), 'L2'],
])('the sample L2 after %s', (_, type, sample) => {
  const lists = { L1: [1, 2, 3], L2: [4, 5, 6], L3: [7, 8, 9] }
  const { state, editor } = edited({ lists, example: false, desc: { list: 'L2' } })
  type(editor)
  expect(state.desc.list).toBe(sample)
})

test('who corrects the first number of a new list is told of the rest all the same, and so is who begins the next one', () => {
  const notes: (ReadingNote | undefined)[] = []
  const lists = { L1: [1, 2, 3, 4, 5, 6] }
  const { state, editor, press } = edited({ lists, classWidths: { L1: '2' }, example: false }, notes)
  const write = (numbers: string) => typeOver(editor, 0, numbers)
  write('789')
  state.classWidths.L1 = '5'
  write('5')
  expect(notes.at(-1)?.text).toBe('L1 tiene 3 datos más, de antes')
  write('34')
  expect(notes.at(-1)?.text).toBe('L1 tiene 4 datos más, de antes')
  write('678')
  press('up', 'up', '9', 'enter')
  expect(notes.at(-1)?.text).toBe('L1 tiene 3 datos más, de antes')
  state.classWidths.L1 = '4'
  write('5')
  notes.at(-1)!.object()
  expect([state.lists.L1, state.classWidths.L1]).toEqual([[5, 9, 8], '4'])
})

test('who writes a shorter list over another is told what is left of that, and can remove it', () => {
  const notes: (ReadingNote | undefined)[] = []
  const { state, editor, press } = edited({ lists: { L1: [1, 2, 3, 4, 5] }, example: false }, notes)
  editor.moveTo(0, 0)
  press(...'12', 'enter')
  expect(notes.at(-1)).toBeUndefined()
  press(...'15', 'enter')
  const edition = state.editions.L1
  expect(edition).toBeGreaterThan(0)
  press(...'18', 'enter')
  expect(notes.at(-1)?.text).toBe('L1 tiene 2 datos más, de antes')
  // What was supposed of the new list or chosen for it in the meantime stays.
  state.frequencies.L1 = 'L2'
  const before = structuredClone({ ...state, cur: undefined })
  notes.at(-1)!.object()
  expect(notes.at(-1)).toBeUndefined()
  expect([state.lists.L1, state.editions.L1, state.frequencies.L1]).toEqual([[12, 15, 18], edition, 'L2'])
  // A step back and on.
  Object.assign(state, before, { cur: state.cur })
  editor.refresh()
  notes.at(-1)!.object()
  expect(state.lists.L1).toEqual([12, 15, 18])
  press(...'21', 'enter')
  expect(notes.at(-1)).toBeUndefined()
})
