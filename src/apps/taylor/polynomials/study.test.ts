/*
 * Drives a study the way the view does, by writing a function and typing or moving the centre,
 * then reads the outcome from the study and from the tab state `t`. The study changes that same
 * `t` in place, so both are made anew before each test.
 */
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
  // Every text contains the empty string, so a case without a problem needs the exact comparison.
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
  // 0.5 lies within [−1, 1], so nothing moves; 2 lies outside, and the ends become 2 − 1 and 2 +
  // 1.
  study.moveTo(0.5)
  expect(t.interval).toEqual([-1, 1])
  study.moveTo(2)
  expect(t.interval).toEqual([1, 3])
  // An end that was typed stays.
  Object.assign(t, { interval: [0, 3], typedEnds: [true, false] })
  // Only the end that was not typed follows: 5 + 1 = 6.
  study.moveTo(5)
  expect(t.interval).toEqual([0, 6])
})

test('a typed centre stays exact until it is dragged away; no number changes nothing', () => {
  study.typeCentre('pi/2')
  expect([t.a, study.centreText()]).toEqual([Math.PI / 2, 'pi/2'])
  expect(study.typeCentre('x')).toBe(false)
  expect(study.centreText()).toBe('pi/2')
  // A move without a text drops the typed one, and the centre is written from its number again.
  study.moveTo(1.57)
  expect(study.centreText()).toBe('1.57')
})

test('an interval with a point where f has no derivatives stays, and is given no bound', () => {
  // The centre 1 lies inside, so typing it leaves the interval alone; ln x is undefined at the end
  // 0, which rules out the bound.
  Object.assign(t.interval, [0, 2])
  study.write('ln x')
  study.typeCentre('1')
  expect(t.interval).toEqual([0, 2])
  expect(study.remainders()[t.N]!.lagrange).toBeNull()
})
