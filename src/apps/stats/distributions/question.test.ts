/*
 * Checks that changing the distribution alters what is asked but not what was stored.
 */
import { expect, test } from 'vitest'
import { statsSchema } from '../state.ts'
import { modesFor, questionOf } from './question.ts'

test('what was asked stays with another distribution, but a continuous variable is not asked for one value', () => {
  const { dist } = statsSchema.restore({ lists: {}, dist: { id: 'binomial', mode: 'eq' } })
  expect(questionOf(dist)).toMatchObject({ mode: 'eq', a: '0', b: '2' })
  Object.assign(dist, { id: 'normal', a: '7' })
  expect(questionOf(dist)).toMatchObject({ mode: 'le', a: '7', b: '1.96' })
  expect(modesFor('normal').map(([mode]) => mode)).not.toContain('eq')
  // The stored mode is still eq, since questionOf returned le in a copy; b was never stored, so it
  // follows the distribution.
  dist.id = 'binomial'
  expect(questionOf(dist)).toMatchObject({ mode: 'eq', a: '7', b: '2' })
})
