import { expect, test } from 'vitest'
import type { OdeApi, OdeState } from '../../state.ts'
import { odeSchema } from '../../state.ts'
import { settleSection, TOPICS } from './topics.ts'

test.each<[Partial<OdeState['special']>, field: string, sentence: string]>([
  [{ mode: 'qho', nmax: '-1' }, 'nmax', 'n debe estar entre 0 y 12.'],
  [{ mode: 'legendre', nmax: '' }, 'nmax', 'n debe estar entre 0 y 10.'],
  [{ mode: 'euler', a: '1', b: 'c' }, 'b', 'a y b deben ser números.'],
  [{ mode: 'well', z0: '0' }, 'z0', 'z₀ debe estar entre 0 y 200.'],
])('%o is refused at its field', (values, field, message) => {
  const state = odeSchema.defaults()
  Object.assign(state.special, values)
  const ask = () => TOPICS[state.special.mode].lesson({ state } as OdeApi, new AbortController().signal)
  expect(ask).toThrow(expect.objectContaining({ field, message }))
})

test('an n that the topic does not have counts as its highest, and this is said', () => {
  const special = { ...odeSchema.defaults().special, nmax: '9' }
  expect(settleSection({ ...special, mode: 'bessel' }).notes).toEqual(['Aquí n llega hasta 8.'])
  expect(settleSection({ ...special, mode: 'hermite' }).notes).toEqual([])
})

test('the numbers of a topic are read by one another, and not by those of another topic', () => {
  const special = { ...odeSchema.defaults().special, a: '1.200', b: '2,5', z0: '1.250' }
  expect(settleSection({ ...special, mode: 'euler' })).toMatchObject({
    a: '1200',
    b: '2,5',
    notes: [expect.stringContaining('1200')],
  })
  expect(settleSection({ ...special, mode: 'well' })).toMatchObject({ z0: '1.250' })
})
