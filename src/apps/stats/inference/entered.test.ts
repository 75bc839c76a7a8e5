/*
 * Checks how the values of an inference form come from three sources: what somebody wrote, the
 * examples of the procedure, and the lists that hold data. It also covers how lists, frequencies
 * and pairs are counted together, and how older saved records load.
 */
import { expect, test } from 'vitest'
import { countTogether, type ListName, listValues, replaceList, sizedLists } from '../data/lists.ts'
import { dropExampleData, shownPair, shownSample, statsSchema } from '../state.ts'
import { enteredValues } from './entered.ts'
import { findProcedure } from './procedures/catalog.ts'

function entered(saved?: object) {
  const state = statsSchema.restore(saved)
  return { state, of: (id: string) => enteredValues(state, findProcedure(id)) }
}

test('what was written for a procedure stays while its lists get other data, and after the example data', () => {
  const { state, of } = entered()
  expect(of('t1')).toMatchObject({ L: 'L3', mu0: '165' })
  expect(of('anova1').groups).toBe('L1,L2')
  // Only these keys count as written; the others are worked out anew on each call and so follow
  // the data.
  state.inf.v = { t1: { mu0: '50' }, ks1: { dist: 'normal', mu: '8' } }
  dropExampleData(state)
  replaceList(state, 'L2', [5, 7, 8])
  expect(of('t1')).toMatchObject({ L: 'L2', mu0: '50' })
  replaceList(state, 'L1', [5, 7])
  // A list chosen by hand stays, even though it equals the first sample and L3 gets data next.
  state.inf.v.t2 = { L2: 'L1' }
  replaceList(state, 'L3', [8, 9])
  expect(of('t2')).toMatchObject({ L1: 'L1', L2: 'L1' })
  expect(of('ks1')).toMatchObject({ x: 'L1', dist: 'normal', mu: '8' })
  // The groups take all lists with data, as no other field of anova1 needs one. The regression has
  // a response list to fill, so its predictors start with just one.
  expect([of('anova1').groups, of('mreg').xs]).toEqual(['L1,L2,L3', 'L1'])
})

const lists = { L1: [5, 6, 7], L2: [2, 1, 3], L3: [1, 4], L4: [1, null, 2, 9] }

// Sizes count the values of a list, not the sum of its frequencies. In the fourth case, L1 and L4
// span four rows: the second lacks a value in L4 and the fourth one in L1, so two are incomplete
// although each list has 3 values.
test.each<[ListName[], object, boolean, string, string[]]>([
  [['L1'], { L1: 'L2' }, false, 'L1, 3 datos (frec. L2, 3 datos)', []],
  [
    ['L1'],
    { L1: 'L3' },
    false,
    'L1, 3 datos (frec. L3, 2 datos)',
    ['Sin contar 1 fila incompleta de L1 y L3.'],
  ],
  [
    ['L1', 'L2'],
    { L1: 'L2' },
    false,
    'L1, 3 datos; L2, 3 datos',
    ['L2 no cuenta aquí como frecuencias de L1.'],
  ],
  [
    ['L1', 'L4'],
    { L4: 'L3' },
    true,
    'L1, 3 datos; L4, 3 datos',
    ['L3 no cuenta aquí como frecuencias de L4.', 'Sin contar 2 filas incompletas de L1 y L4.'],
  ],
  [['L1', 'L1'], {}, true, 'L1, 3 datos; L1, 3 datos', ['L1 se compara consigo misma.']],
])('%j with the frequencies %j, in pairs: %s', (names, frequencies, isPaired, sizes, told) => {
  const { data, remarks } = countTogether(statsSchema.restore({ lists, frequencies }), names, isPaired)
  expect([sizedLists(data, names), remarks]).toEqual([sizes, told])
})

test('an empty list of frequencies is refused by its name', () => {
  const state = statsSchema.restore({ lists, frequencies: { L1: 'L5' } })
  expect(() => listValues(state, 'L1')).toThrow('L5, la lista de frecuencias de L1, está vacía.')
})

test('a record that also held what nobody had chosen still loads, and shows the lists with data', () => {
  const { state, of } = entered({
    lists: { L1: [1, 2], L3: [4, 5] },
    example: false,
    editions: { L1: 1 },
    desc: { list: 'L2' },
    reg: { x: 'L1', y: 'L2', chosen: false },
    dist: { id: 'binomial', a: '-1.96', b: '1.96' },
    inf: { v: { t1: { src: 'list', L: 'L4', mu0: '3' } }, editions: {} },
  })
  // The empty L2 gives way to L3, and the old bounds load as unset, which lets the binomial begin
  // with its own.
  expect([shownSample(state), shownPair(state, state.reg), state.dist.a]).toEqual([
    'L1',
    { x: 'L1', y: 'L3' },
    undefined,
  ])
  expect(of('t1')).toMatchObject({ L: 'L1', mu0: '3' })
})
