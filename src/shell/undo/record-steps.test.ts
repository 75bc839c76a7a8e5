import { expect, test } from 'vitest'
import type { Roles } from '../records/roles.ts'
import { type Direction, RecordSteps } from './record-steps.ts'

type Fields = Record<string, unknown>

const ROLES: Roles = {
  fields: {
    tab: { is: 'place' },
    view: { is: 'view' },
    a: { fields: { style: { is: 'view' } } },
    history: { is: 'answer' },
    ans: { is: 'answer' },
  },
}

/** A record whose owner changes it, and takes changes back. */
function begin(record: Fields) {
  const steps = new RecordSteps(() => ROLES)
  let now = record
  steps.adopt(now)
  const travel = (direction: Direction) => {
    now = (steps.travel(direction)?.record as Fields) ?? now
    return now
  }
  return {
    change(fields: Fields) {
      now = { ...now, ...fields }
      return steps.note(now)
    },
    /** Its app writes what follows from a step back. */
    follow(fields: Fields) {
      now = { ...now, ...fields }
      steps.adopt(now)
    },
    find(fields: Fields) {
      now = { ...now, ...fields }
      steps.complete(now)
    },
    undo: () => travel('undo'),
    redo: () => travel('redo'),
  }
}

test('changes are taken back one by one, each seen where it was made, and made again', () => {
  const { change, undo, redo } = begin({ tab: 'a', a: { f: 'x', g: ['1', '2'] }, b: '5' })
  change({ a: { f: 'x^2', g: ['1', '2'] } })
  change({ a: { f: 'x^2', g: ['1'] } })
  change({ tab: 'b' })
  change({ b: '' })
  change({ tab: 'c' })
  expect(undo()).toEqual({ tab: 'b', a: { f: 'x^2', g: ['1'] }, b: '5' })
  expect(undo()).toEqual({ tab: 'a', a: { f: 'x^2', g: ['1', '2'] }, b: '5' })
  expect(undo()).toEqual({ tab: 'a', a: { f: 'x', g: ['1', '2'] }, b: '5' })
  expect(undo()).toBe(undo())
  redo()
  expect(redo()).toEqual({ tab: 'a', a: { f: 'x^2', g: ['1'] }, b: '5' })
  change({ b: '6' })
  expect(redo()).toMatchObject({ b: '6' })
})

test.each<[string, Fields, Fields, boolean]>([
  ['another tab', { tab: 'a' }, { tab: 'b' }, false],
  ['a moved view', { view: { cx: 0 } }, { view: { cx: 1 } }, false],
  ['a grid that is shown', { a: { style: { grid: true } } }, { a: { style: { grid: false } } }, false],
  ['a part that its tab brings when it first opens', { a: {} }, { a: { f: 'x' } }, false],
  ['the first entry of a dictionary', { titles: {} }, { titles: { L1: 'x' } }, true],
  ['a table for one more figure', { a: { of: {} } }, { a: { of: { circle: '3' } } }, true],
  ['an answer', { history: [{ id: 1 }], ans: '2' }, { history: [{ id: 1 }, { id: 2 }], ans: '3' }, false],
  ['a letter that got a value', { history: [], vars: {} }, { history: [{ id: 1 }], vars: { a: '3' } }, true],
  ['an answer that pushes out the oldest', { history: ['1', '2'] }, { history: ['2', '3'] }, false],
  ['a deleted answer', { history: [{ id: 1 }, { id: 2 }] }, { history: [{ id: 2 }] }, true],
])('%s is a step: %o → %o', (_, before, after, isStep) => {
  expect(begin(before).change(after)).toBe(isStep)
})

test('deleted answers come back among those that have been given since', () => {
  const [one, two, three] = [{ id: 1 }, { id: 2 }, { id: 3 }]
  const { change, undo, redo } = begin({ history: [one, two], ans: '2' })
  change({ history: [two] })
  change({ history: [two, three], ans: '3' })
  expect(undo()).toEqual({ history: [one, two, three], ans: '3' })
  expect(redo()).toEqual({ history: [two, three], ans: '3' })
})

test('what leads back is a step too, unless it follows from one that was taken back', () => {
  const { change, follow, undo, redo } = begin({ f: 'x', sum: '1' })
  change({ f: 'y' })
  change({ f: 'x' })
  expect(undo()).toEqual({ f: 'y', sum: '1' })
  redo()
  change({ sum: '2' })
  change({ f: 'z' })
  undo()
  change({ sum: '1' })
  expect(undo()).toEqual({ f: 'x', sum: '2' })
  follow({ sum: '1' })
  expect(undo()).toEqual({ f: 'y', sum: '1' })
})

test('what an app found out from a step, and wrote over a text, comes and goes with it', () => {
  const { change, find, undo, redo } = begin({ kind: 'a', F: '1', P: '1' })
  change({ P: '3' })
  find({ F: '4' })
  change({ F: '2' })
  change({ kind: 'b' })
  find({ F: '5' })
  expect(undo()).toEqual({ kind: 'a', F: '2', P: '3' })
  find({ F: '2' })
  expect(undo()).toEqual({ kind: 'a', F: '4', P: '3' })
  expect(undo()).toEqual({ kind: 'a', F: '1', P: '1' })
  for (const F of ['4', '2', '5']) expect(redo()).toMatchObject({ F })
})

test('a typed value that is computed over comes back by itself, and one that was only emptied goes with its step', () => {
  const { change, find, undo } = begin({ F: '1', P: '1' })
  change({ F: '7' })
  find({ F: '4' })
  expect(undo()).toEqual({ F: '7', P: '1' })
  expect(undo()).toEqual({ F: '1', P: '1' })
  change({ F: '', P: '2' })
  find({ F: '8' })
  expect(undo()).toEqual({ F: '1', P: '1' })
})

test('a step that was taken back and is made again goes back with what it was written with last', () => {
  const steps = new RecordSteps(() => ROLES)
  const write = (b: string, is: string) =>
    steps.note({ b }, () => [{ control: { name: 'b', at: 0, was: '1', is, behind: 0 }, followers: [] }])
  steps.adopt({ b: '1' })
  write('0.97', '1.2')
  steps.travel('undo')
  write('0.97', '3')
  expect(steps.travel('undo')?.written.control?.is).toBe('3')
})
