import { expect, test } from 'vitest'
import type { OdeApi, OdeState } from '../../state.ts'
import { odeSchema } from '../../state.ts'
import { TOPICS } from './topics.ts'

test.each<[Partial<OdeState['special']>, field: string, sentence: string]>([
  [{ mode: 'bessel', nmax: '9' }, 'nmax', 'n debe estar entre 0 y 8.'],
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
