/*
 * Checks the three-way join of records: from a common base, the version of another window and our
 * own, it compares the result with one written out by hand. Small helpers turn short strings into
 * lists, grids and blocks, so that a case fits in a row of a table. The cases go from the order of
 * plain entries, through deletions and fields that belong together, to nested records with roles.
 * The order of the arguments matters, as ours wins where both have changed the same thing.
 */
import { expect, test } from 'vitest'
import { join } from './join.ts'
import type { Roles } from './roles.ts'

type Fields = Record<string, unknown>

/**
 * Without roles, join falls back to its empty default. The cast lets a test reach a field of the
 * unknown result.
 */
const joinRecords = (base: object, theirs: object, ours: object, roles?: Roles) =>
  join(base, theirs, ours, roles) as Fields

/**
 * One entry for each letter, with nothing but its id: such entries can be added, deleted or moved,
 * but not changed.
 */
const entries = (text: string) => [...text].map((id) => ({ id }))
/**
 * The way back to a string, with a text right after its id: b with '=1' reads 'b=1'.
 */
const order = (list: unknown) =>
  (list as { id: string; text?: string }[]).map(({ id, text = '' }) => id + text).join('')

// Their list is the start, and ours is walked from its end. In the third case that start is abc; b
// is found at 1, so x goes in there: axbc. In the last, d and then c go in at 2, which gives abcd.
test.each([
  ['ab', 'abc', 'abd', 'abcd'],
  ['ab', 'acb', 'abd', 'acbd'],
  ['ab', 'abc', 'axb', 'axbc'], // a line still at work keeps its place
  ['abc', 'bc', 'abcd', 'bcd'], // deleted there
  ['abc', 'abcd', 'ac', 'acd'], // deleted here
  ['', 'ab', 'cd', 'abcd'],
])('of the entries %s, one window made %s and the other %s: %s', (base, theirs, ours, joined) => {
  const [was, there, here] = [base, theirs, ours].map((text) => ({ list: entries(text) }))
  expect(order(joinRecords(was!, there!, here!).list)).toBe(joined)
})

// Both directions are tried because they take different paths: their changed entry passes the
// filter of their list, while ours is put back in before c, the entry that follows it.
test('an entry that was changed is kept, also when the other window deleted it', () => {
  const base = { list: entries('abc') }
  const changed = { list: [{ id: 'a' }, { id: 'b', text: '=1' }, { id: 'c' }] }
  expect(order(joinRecords(base, changed, { list: entries('ac') }).list)).toBe('ab=1c')
  expect(order(joinRecords(base, { list: entries('ac') }, changed).list)).toBe('ab=1c')
})

// In the second case our unit is still that of the base. Joined by itself it would become their
// 'm', and our answer 4 would get a unit that belongs to 3.
test.each([
  [
    'each changed another field',
    { angle: 'deg', theme: 'b' },
    { angle: 'rad', theme: 'a' },
    { angle: 'deg', theme: 'a' },
  ],
  [
    'both changed the answer, to which its unit belongs',
    { ans: '3', unit: 'm' },
    { ans: '4', unit: null },
    { ans: '4', unit: null },
  ],
])('fields: %s', (_, theirs, ours, joined) => {
  const base = { angle: 'rad', theme: 'b', ans: '1', unit: null }
  const roles = { together: [['ans', 'unit']] }
  expect(joinRecords(base, { ...base, ...theirs }, { ...base, ...ours }, roles)).toEqual({
    ...base,
    ...joined,
  })
})

const grid = (...rows: string[]) => ({ rows: rows.map((row) => [...row]) })
const block = (id: string, text: string, body: object[] = []) => ({ id, text, body })

// Values without ids are matched by their place in the base. Where one deletes the 2 and adds 5,
// our 9 goes in before the 4 it preceded: 1, 3, 9, 4, 5. With the examples 7, 8, 9 as common
// ground, our own 8 would pass for an unchanged example and be lost, so the base counts as empty
// there. In the matrix that would lose its shape, the rows would become 7 2 and 4, of unequal
// length, so ours is taken whole.
test.each<[string, object, object, object, object, Roles?]>([
  [
    'cells of a sheet',
    { sheets: [{ name: 'Hoja1', cells: { A1: '1', A2: '2' } }] },
    {
      sheets: [
        { name: 'Hoja1', cells: { A1: '1', A2: '2', B1: '3', B2: '4' } },
        { name: 'Hoja2', cells: {} },
      ],
    },
    { sheets: [{ name: 'Hoja1', cells: { A1: '1', A2: '=A1' } }] },
    {
      sheets: [
        { name: 'Hoja1', cells: { A1: '1', A2: '=A1', B1: '3', B2: '4' } },
        { name: 'Hoja2', cells: {} },
      ],
    },
  ],
  [
    'a block inside another, to which one was added',
    { list: [block('a', 'for', [block('b', 'S')])] },
    { list: [block('a', 'for', [block('b', 'S'), block('c', 'k')]), block('d', 'end')] },
    { list: [block('a', 'for', [block('b', 'S+1')])] },
    { list: [block('a', 'for', [block('b', 'S+1'), block('c', 'k')]), block('d', 'end')] },
  ],
  [
    'numbers that both add',
    { L1: [1, 2] },
    { L1: [1, 2, 3, 4, 5] },
    { L1: [1, 2, 9] },
    { L1: [1, 2, 3, 4, 5, 9] },
  ],
  [
    'a number that one deletes, and others',
    { L1: [1, 2, 3, 4] },
    { L1: [1, 3, 4, 5] },
    { L1: [1, 2, 3, 9, 4] },
    { L1: [1, 3, 9, 4, 5] },
  ],
  [
    'data in the place of examples',
    { example: true, L1: [7, 8, 9] },
    { example: false, L1: [1, 2, 3] },
    { example: false, L1: [8] },
    { example: false, L1: [1, 2, 3, 8] },
    { fields: { example: { is: 'example' } } },
  ],
  ['entries of a matrix', grid('000', '000'), grid('010', '001'), grid('500', '000'), grid('510', '001')],
  [
    'an entry beside a new column',
    grid('00', '00'),
    grid('001', '001'),
    grid('70', '00'),
    grid('701', '001'),
  ],
  [
    'a matrix that would lose its shape',
    grid('12', '34'),
    grid('2', '4'),
    grid('72', '34'),
    grid('72', '34'),
  ],
  [
    'lines of a program',
    { code: 'a\nb' },
    { code: 'a\nb\nc\nd' },
    { code: 'x\na\nb' },
    { code: 'x\na\nb\nc\nd' },
  ],
  [
    'two new things under one id',
    { items: [{ id: 'o1' }] },
    { items: [{ id: 'o1' }, { id: 'o2', src: 'y=1' }] },
    { items: [{ id: 'o1' }, { id: 'o2', src: 'y=2' }] },
    { items: [{ id: 'o1' }, { id: 'o2', src: 'y=1' }, { id: 'o2b', src: 'y=2' }] },
  ],
  [
    'an answer with its unit',
    { ans: { n: 1, unit: 's' } },
    { ans: { n: 2, unit: 'm' } },
    { ans: { n: 3, unit: 's' } },
    { ans: { n: 3, unit: 's' } },
    { fields: { ans: { is: 'answer' } } },
  ],
  [
    'a centre with the text that gave it',
    { t: { a: 0, typed: '', f: 'x' } },
    { t: { a: 1.57, typed: 'pi/2', f: 'sin x' } },
    { t: { a: 2, typed: '', f: 'x' } },
    { t: { a: 2, typed: '', f: 'sin x' } },
    { fields: { t: { together: [['a', 'typed']] } } },
  ],
])('what only one has changed stays: %s', (_, base, theirs, ours, joined, roles) => {
  // Rows without roles leave the last parameter undefined. In the answer case the role keeps 3
  // with its own 's'; joined by fields it would take their 'm'.
  expect(joinRecords(base, theirs, ours, roles)).toEqual(joined)
})
