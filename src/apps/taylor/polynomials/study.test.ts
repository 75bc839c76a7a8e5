import { beforeEach, expect, test } from 'vitest'
import { taylorTabSchema } from '../state.ts'
import { createStudy } from './study.ts'

let t = taylorTabSchema.defaults()
let study = createStudy(t)
beforeEach(() => {
  t = taylorTabSchema.defaults()
  study = createStudy(t)
})

test.each([
  ['ln x', '0', 'f no tiene polinomio de Taylor de grado 5 en a = 0'],
  ['sqrt(-1 - x^2)', '0', 'no da números reales'],
  ['ln x', '1', ''],
  ['abs(x)', '0,5', ''],
  // The corner is at the centre itself.
  ['abs(x - pi/2)', 'pi/2', 'en a = pi/2'],
])('%s at %s: what stands in the way of a polynomial is said', (expr, a, problem) => {
  study.write(expr)
  expect(study.typeCentre(a)).toBe(true)
  if (problem) expect(study.problem).toContain(problem)
  else expect(study.problem).toBe('')
})

test('a text that is no function leaves no series of the one before it', () => {
  study.write('sin x')
  expect(study.model).not.toBeNull()
  study.write('sin(x')
  study.write('x +')
  expect(study.model).toBeNull()
  expect(study.problem).not.toBe('')
})

test('the interval follows a centre that leaves it, and only then', () => {
  study.moveTo(0.5)
  expect(t.interval).toEqual([-1, 1])
  study.moveTo(2)
  expect(t.interval).toEqual([1, 3])
})

test('the interval around one typed centre is around the next, but not one that somebody wrote', () => {
  study.typeCentre('1')
  expect(t.interval).toEqual([0, 2])
  study.write('e^x')
  study.typeCentre('0')
  expect(t.interval).toEqual([-1, 1])
  Object.assign(t.interval, [0, 0.5])
  study.typeCentre('0.1')
  expect(t.interval).toEqual([0, 0.5])
})

test('a typed centre stays exact until it is dragged away; no number changes nothing', () => {
  study.typeCentre('pi/2')
  expect([t.a, study.centreText()]).toEqual([Math.PI / 2, 'pi/2'])
  expect(study.typeCentre('x')).toBe(false)
  expect(study.centreText()).toBe('pi/2')
  study.moveTo(1.57)
  expect(study.centreText()).toBe('1.57')
})

test.each([
  ['ln x', '1', [0.5, 1.5]],
  ['1/(1 - x)', '0', [-0.5, 0.5]],
  // Its root has a vertical tangent at the end of [−1, 1].
  ['sqrt(1 + x)', '0', [-0.5, 0.5]],
  ['abs(x)', '0,3', [0.1, 0.5]],
  ['1/(1 + x^2)', '0', [-1, 1]],
])('%s at %s: the error is bounded on an interval where f has its derivatives', (expr, a, interval) => {
  study.write(expr)
  study.typeCentre(a)
  study.adaptInterval()
  expect(t.interval).toEqual(interval)
  expect(study.remainders()[t.N]!.lagrange).not.toBeNull()
})

test('an interval that was written for this function stays, and is given no bound that does not hold', () => {
  study.write('ln x')
  study.typeCentre('1')
  study.adaptInterval()
  Object.assign(t.interval, [0, 2])
  expect(study.adaptInterval()).toBe(false)
  expect(t.interval).toEqual([0, 2])
  expect(study.remainders()[t.N]!.lagrange).toBeNull()
})
