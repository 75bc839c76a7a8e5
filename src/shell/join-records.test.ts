/*
 * Checks how two edited copies of one record are joined, first for lists of entries and then for
 * plain fields. Short strings stand for the lists, so that order, additions and deletions can be
 * read at a glance.
 */
import { expect, test } from 'vitest'
import { joinRecords } from './join-records.ts'

/**
 * Each letter becomes an entry with that id: "ab" is a list of two.
 */
const entries = (text: string) => [...text].map((id) => ({ id }))
const order = (list: unknown) =>
  (list as { id: string; text?: string }[]).map(({ id, text = '' }) => id + text).join('')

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

test('an entry that was changed is kept, also when the other window deleted it', () => {
  const base = { list: entries('abc') }
  const changed = { list: [{ id: 'a' }, { id: 'b', text: '=1' }, { id: 'c' }] }
  // The deletion loses on either side, and the entry returns to its place before c.
  expect(order(joinRecords(base, changed, { list: entries('ac') }).list)).toBe('ab=1c')
  expect(order(joinRecords(base, { list: entries('ac') }, changed).list)).toBe('ab=1c')
})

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
  // In the second case only theirs set the unit, yet ours wins: joined field by field, the answer
  // 4 would get the unit m.
  const base = { angle: 'rad', theme: 'b', ans: '1', unit: null }
  expect(joinRecords(base, { ...base, ...theirs }, { ...base, ...ours })).toEqual({ ...base, ...joined })
})
