import { expect, test } from 'vitest'
import type { AngleUnit } from '../engine.ts'
import NumericEngine from '../numeric/engine.ts'
import { inAngleUnit, withDefinitions } from './hand-over.ts'

async function computed(text: string, angle: AngleUnit = 'rad') {
  const result = await new NumericEngine().evaluate(text, { angle, mode: 'decimal' })
  return result.ok ? Number(result.store) : result.error
}

test.each<[string, AngleUnit, AngleUnit, number]>([
  ['2sen(10+20)^2', 'deg', 'rad', 0.5],
  ['1/arccos(1/2)', 'deg', 'rad', 1 / 60],
  ['cos(2*atan(1)+30)', 'deg', 'rad', -0.5],
  ['sin(10+20°)+sinh(0)', 'deg', 'rad', 0.5],
  ['asin(1/2)-20°', 'deg', 'rad', 10],
  ['100/(4+5)°+9e-1°^2+cos(180°)', 'grad', 'rad', 10],
  ['atan2(1, -1)^2', 'grad', 'deg', 22500],
  ['tan(pi/4)+asin(1)', 'rad', 'deg', 1 + Math.PI / 2],
])('%s in %s keeps its value in %s', async (text, from, to, value) => {
  expect(await computed(inAngleUnit(text, from, to), to)).toBeCloseTo(value, 10)
})

const DEFINITIONS = [
  { name: 'a', params: [], body: '-3' },
  { name: 'e2', params: [], body: '7' },
  { name: 'f', params: ['a', 'b'], body: 'a-b' },
  { name: 'g', params: ['b'], body: 'f(b, a)*a' },
  { name: 'h', params: ['a'], body: 'g(2a)+1e1' },
]

test.each([
  ['a^2+abs(a)+1e2', 112],
  ['2*f(5, 1+a)', 14],
  ['g(g(1))', 27],
  ['h(1)', -5], // the a of g is not the parameter of h
  ['2a', -6],
])('%s with its definitions written out is %d', async (text, value) => {
  expect(await computed(withDefinitions(text, DEFINITIONS))).toBe(value)
})

test('a definition that leads back to itself is written out once', () => {
  expect(withDefinitions('a', [{ name: 'a', params: [], body: 'a+1' }])).toBe('(a+1)')
})
