import { expect, test } from 'vitest'
import { OPERATION_IDS, type OperationId, operandNames } from '../operations/table.ts'
import { schema } from '../state.ts'
import { VectorObjectModel } from './model.ts'

/** Lines that are written, names of vectors that are selected, and operations, each with what it is about. */
test.each([
  ['sum: u, v | v = (1, 1) | diff: u, v'],
  ['v = (1, 1) | diff: u, v | norm: v'],
  ['v = (1, 1) | u = (1, 2) | angle: u, v | norm: u'],
  ['w = (1, 1) | norm: w | triple: u, v, w'],
  ['a = (1, 0) | b = (3, 4) | proj: a, b | norm: b | dep: a, b | b = (1, 1) | dep: a, b | dot: a, b'],
  ['a = (1, 0) | b = (3, 4) | norm: b | select a | norm: a | angle: a, b'],
  // What is written in one chooses no other.
  ['w = (1, 1) | select u w | sum: u, w | v = (5, 5) | dot: u, w | triple: u, v, w | v = (6, 5) | dot: u, w'],
  [
    'a = (1, 0) | b = (3, 4) | c = (1, 1) | dep: a, b, c | b = (1, 1) | a = (2, 2) | dep: a, b, c | sum: a, b',
  ],
  ['a = (1, 0) | b = (3, 4) | sum: a, b | u = (1, 1) | v = (2, 2) | dep: a, b | sum: a, b'],
  [
    'a = (1, 0, 1) | b = (3, 4, 0) | dot: a, b | c = (0, 0, 1) | triple: a, b, c | v = (1, 1) | angle: a, b | triple: a, b, c',
  ],
  // None stands for a missing one, and none of the plane beside one of space.
  ['triple: u, v, '],
  ['w = (1, 2, 2) | sum: w, '],
  // In the order in which they are chosen.
  ['w = (1, 1) | select v u | diff: v, u | triple: u, v, w | diff: v, u | u = (5, 5) | diff: v, u'],
  ['select v u | diff: v, u | u = (5, 5) | v = (7, 7) | diff: v, u'],
  // A chosen one stays, and the others follow what is made last.
  [
    'dot: u, v | choose a v | choose b u | dot: v, u | t = (1, 1) | dot: v, u | diff: v, u | triple: u, v, t | sum: v, u',
  ],
  ['dot: u, v | choose b u | dot: u, u | t = (1, 1) | s = (1, 2) | dot: s, u | norm: s | dot: s, u'],
  ['norm: u | choose a v | norm: v | t = (1, 1) | norm: v | select t | norm: t'],
  ['select v u | diff: v, u | t = (1, 1) | diff: v, u | select t | dot: v, u'],
])('%s', (story) => {
  const model = new VectorObjectModel(
    schema.defaults(),
    () => {},
    () => 'deg',
    () => {},
  )
  const { state } = model
  const told = story.split(' | ').map((step) => {
    const [id] = step.split(':')
    if (step.startsWith('select')) {
      const names = step.split(' ').slice(1)
      model.select(names.map((name) => state.items.find((item) => item.name === name)!.id))
    } else if (step.startsWith('choose')) {
      const [, field, name] = step.split(' ') as [string, 'a' | 'b', string]
      state.op[field] = name
      model.chooseOperand(field)
    } else if (OPERATION_IDS.includes(id as OperationId)) {
      state.op.id = id as OperationId
      model.findOperands()
      return `${id}: ${operandNames(state.op).join(', ')}`
    } else model.command(step)
    return step
  })
  expect(told.join(' | ')).toBe(story)
})
