import { expect, test } from 'vitest'
import { emptyLists, incompleteRows, noteAnswer, olderLists, replaceList } from '../data/lists.ts'
import { statsSchema } from '../state.ts'
import { enteredValues } from './entered.ts'
import { findProcedure } from './procedures/catalog.ts'
import { pairedNames } from './procedures/fields.ts'

function entered(saved: object) {
  const state = statsSchema.restore(saved)
  const of = (id: string) => enteredValues(state, findProcedure(id))
  return { state, of, write: (id: string, values: object) => of(id).keep({ ...of(id).values, ...values }) }
}

test('what was set for the data of a list does not count for the next ones in it, but a level does', () => {
  const { state, of, write } = entered({
    lists: { L1: [8, 12, 10, 6], L2: [0.1, 0.4, 0.3, 0.2] },
    example: false,
  })
  write('gof', { mode: 'freq', probs: 'L2', ddof: '1', alpha: '0,01' })
  expect(of('gof').values).toMatchObject({ obs: 'L1', probs: 'L2', ddof: '1' })
  replaceList(state, 'L1', [20, 30, 25])
  expect(of('gof').values).toMatchObject({ obs: 'L1', probs: '', ddof: '', alpha: '0,01' })
})

test('a sample is the one that Descriptiva shows, until somebody chooses another and no newer data come', () => {
  const { state, of, write } = entered({ lists: { L1: [1, 2], L2: [3, 4], L3: [5, 7] }, example: false })
  state.desc.list = 'L1'
  const sample = () => [of('t1').values.L, of('gum-serie').values.x, of('gof').values.obs]
  expect(sample()).toEqual(['L1', 'L1', 'L1'])
  write('t1', { L: 'L3' })
  expect(sample()).toEqual(['L3', 'L1', 'L1'])
  replaceList(state, 'L1', [8, 9])
  expect(sample()).toEqual(['L1', 'L1', 'L1'])
})

test('the third group of the last table is none of a new one with two', () => {
  const { state, of } = entered({ lists: {}, example: false })
  for (const name of ['L1', 'L2', 'L3'] as const) replaceList(state, name, [4, 7, 9])
  expect(of('anova1').values.groups).toBe('L1,L2,L3')
  replaceList(state, 'L1', [8, 9])
  expect(of('anova1').values.groups).toBe('L1,L2,L3')
  replaceList(state, 'L2', [7, 9])
  expect(of('anova1').values.groups).toBe('L1,L2')
})

test('the mean and deviation supposed of the data in a list are none of the next ones', () => {
  const { state, of, write } = entered({})
  expect(of('z1').values).toMatchObject({ L: 'L3', mu0: '165', sigma: '8' })
  replaceList(state, 'L3', [50, 52, 49])
  expect(of('z1').values).toMatchObject({ L: 'L3', mu0: '', sigma: '' })
  write('z1', { mu0: '50', sigma: '2' })
  expect(of('z1').values).toMatchObject({ mu0: '50', sigma: '2' })
})

test('the summary of one sample is not that of data that are written later', () => {
  const { state, of, write } = entered({ lists: { L1: [1, 2], L2: [3, 4] }, example: false })
  write('t2', { src1: 'sum', src2: 'sum', delta0: '1' })
  write('t1', { src: 'sum', mu0: '50' })
  expect(of('t1').values).toMatchObject({ src: 'sum', mu0: '50' })
  replaceList(state, 'L1', [5, 7, 8])
  expect(of('t1').values).toMatchObject({ src: 'list', L: 'L1', mu0: '' })
  expect(of('t2').values).toMatchObject({ src1: 'list', src2: 'sum', delta0: '' })
  write('t1', { src: 'sum' })
  expect(of('t1').values.src).toBe('sum')
})

test('the summary of a second sample stays beside the first own list', () => {
  const { state, of, write } = entered({})
  write('ci-diff', { src2: 'sum', n2: '28', m2: '97', s2: '9' })
  emptyLists(state)
  replaceList(state, 'L1', [99, 104, 101])
  expect(of('ci-diff').values).toMatchObject({ src1: 'list', L1: 'L1', src2: 'sum', m2: '97' })
  expect(of('ci-diff').isEarlier).toBe(true)
  write('ci-diff', { m2: '98' })
  expect(of('ci-diff').isEarlier).toBe(false)
})

test('x and y are the first two lists again once those have other data', () => {
  const { state, of, write } = entered({ lists: { L1: [1, 2], L2: [3, 4], L3: [5, 7] }, example: false })
  write('tpaired', { y: 'L3', delta0: '4' })
  expect(of('tpaired').values).toMatchObject({ x: 'L1', y: 'L3', delta0: '4' })
  replaceList(state, 'L1', [8, 9])
  expect(of('tpaired').values).toMatchObject({ x: 'L1', y: 'L3', delta0: '' })
  replaceList(state, 'L2', [7, 9])
  expect(of('tpaired').values).toMatchObject({ x: 'L1', y: 'L2', delta0: '' })
})

test('the parameters of a reference distribution go with the data that were held against it', () => {
  const { state, of, write } = entered({ lists: { L1: [4, 7, 9] }, example: false })
  write('ks1', { dist: 'normal', mu: '8', sigma: '3' })
  replaceList(state, 'L1', [0.4, 0.7, 0.2])
  expect(of('ks1').values).toMatchObject({ dist: 'normal-est', mu: '', sigma: '' })
})

test('an optional list without data is none', () => {
  const { state, of, write } = entered({ lists: { L1: [5, 7, 9], L2: [4, 8, 8] }, example: false })
  write('sign', { x: 'L1', y: 'L2' })
  replaceList(state, 'L2', [])
  expect(of('sign').values).toMatchObject({ x: 'L1', y: '' })
})

test('a list of the last problem beside new ones is named, until it is written over, too', () => {
  const { state } = entered({ lists: {}, example: false })
  const older = () => olderLists(state, ['L1', 'L2', 'L3'])
  for (const name of ['L1', 'L2', 'L3'] as const) replaceList(state, name, [4, 7, 9])
  noteAnswer(state)
  expect(older()).toBe('')
  replaceList(state, 'L1', [8, 9])
  noteAnswer(state)
  expect(older()).toBe('Con L2 y L3 de antes.')
  expect(olderLists(statsSchema.restore(structuredClone(state)), ['L1', 'L2'])).toBe('Con L2 de antes.')
  replaceList(state, 'L2', [7, 9])
  expect(older()).toBe('Con L3 de antes.')
  noteAnswer(state)
  replaceList(state, 'L1', [5, 6])
  expect(older()).toBe('Con L2 y L3 de antes.')
})

test('groups that were marked among older lists give way to all that are there now', () => {
  const { state, of, write } = entered({ lists: { L1: [1, 2], L2: [3, 4], L3: [5, 7] }, example: false })
  write('anova1', { groups: 'L1,L2' })
  replaceList(state, 'L1', [8, 9])
  expect(of('anova1').values.groups).toBe('L1,L2')
  replaceList(state, 'L2', [6, 5])
  replaceList(state, 'L3', [4, 1])
  expect(of('anova1').values.groups).toBe('L1,L2,L3')
})

test('a predictor that was marked in the last table is none of a smaller new one', () => {
  const { state, of, write } = entered({
    lists: { L1: [1, 2], L2: [3, 4], L3: [5, 7], L4: [2, 9] },
    example: false,
  })
  write('mreg', { xs: 'L1,L3,L4' })
  replaceList(state, 'L1', [8, 9])
  expect(of('mreg').values.xs).toBe('L1,L3,L4')
  replaceList(state, 'L2', [6, 5])
  replaceList(state, 'L3', [4, 1])
  expect(of('mreg').values.xs).toBe('L1,L3')
  write('mreg', { xs: 'L1,L4' })
  expect(of('mreg').values.xs).toBe('L1,L4')
})

test.each([
  ['corr', {}, 'Sin contar 2 filas incompletas.'],
  ['mreg', {}, 'Sin contar 2 filas incompletas.'],
  ['wilcoxon', { y: 'L2' }, 'Sin contar 2 filas incompletas.'],
  ['wilcoxon', {}, ''],
  ['t2', {}, ''],
])('%s with %j says of rows without a partner: «%s»', (id, written, said) => {
  const { state, of } = entered({
    lists: { L1: [1, 2, 3, 4, 5], L2: [2, 4, null, 9] },
    inf: { v: { [id]: written } },
    example: false,
  })
  expect(incompleteRows(state, pairedNames(findProcedure(id).fields, of(id).values))).toBe(said)
})
