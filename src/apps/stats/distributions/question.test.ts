import { expect, test } from 'vitest'
import { statsSchema } from '../state.ts'
import { createQuestion } from './question.ts'

test('bounds change with their distribution until somebody types them', () => {
  const { dist } = statsSchema.defaults()
  const question = createQuestion(dist)
  const { values } = question.prepare()
  const after = (change: () => void) => {
    change()
    if (dist.id === 'normal') question.follow(values)
    return [dist.a, dist.b]
  }
  expect(after(() => (values.mu = '100'))).toEqual(['98.04', '101.96'])
  expect(after(() => (values.sigma = '-'))).toEqual(['98.04', '101.96'])
  question.typed.add('a')
  dist.a = '80'
  expect(after(() => (values.sigma = '15'))).toEqual(['80', '129.4'])
  expect(after(() => question.choose('binomial', []))).toEqual(['0', '2'])
  expect(after(() => question.choose('normal', []))).toEqual(['80', '129.4'])
  expect(after(() => question.choose('binomial', ['a']))).toEqual(['80', '2'])
})

test('a continuous variable is not asked for one value, nor a distribution without its parameters', () => {
  const { dist } = statsSchema.restore({ lists: {}, dist: { id: 'binomial', mode: 'eq', params: { t: {} } } })
  const question = createQuestion(dist)
  expect(question.prepare().modes.map(([mode]) => mode)).toContain('eq')
  dist.id = 't'
  const { modes, values } = question.prepare()
  expect(modes.map(([mode]) => mode)).not.toContain('eq')
  expect([dist.mode, values]).toEqual(['le', { nu: expect.any(String) }])
})
