/*
 * Compares the closed-form motion of a spring with a step-by-step Runge–Kutta integration of the
 * same equation, in each regime and at resonance. The other tests take the classification, heavy
 * damping and the energy balance to cases where rounding would show.
 */
import { expect, test } from 'vitest'
import { stepRk4 } from '../../ode/runge-kutta.ts'
import { criticalDamping, makeSpringModel, naturalResponse, type Spring } from './oscillator.ts'

/**
 * Here ω₀ = √(18/2) = 3 and the critical damping is 2·√(18·2) = 12, so above w = 3 resonates and b
 * = 12 is critical.
 */
const FREE: Spring = { m: 2, k: 18, b: 0, x0: 0.3, v0: -1, F0: 0, w: 0 }

test.each<[string, Partial<Spring>]>([
  ['libre', {}],
  ['sub', { b: 3, F0: 2, w: 5 }],
  ['critico', { b: 12 }],
  ['sobre', { b: 12.0000001 }],
  ['sobre', { b: 50, F0: 4, w: 1 }],
  ['libre', { F0: 2, w: 3 }],
])('the closed form follows the equation: %s %o', (regime, changes) => {
  const { m, k, b, x0, v0, F0, w } = { ...FREE, ...changes }
  const model = makeSpringModel({ ...FREE, ...changes })
  const field = (t: number, [x = 0, v = 0]: readonly number[]) => [
    v,
    (F0 * Math.cos(w * t) - k * x - b * v) / m,
  ]
  let state = [x0, v0]
  for (let i = 0; i < 3000; i++) state = stepRk4(field, i / 1000, state, 1 / 1000)
  expect(model.datos.regime).toBe(regime)
  expect(model.estado(3).x).toBeCloseTo(state[0]!, 9)
  expect(model.estado(3).v).toBeCloseTo(state[1]!, 9)
})

test('the critical damping is classed so for every mass and spring of the sliders', () => {
  for (let tenths = 1; tenths <= 50; tenths++) {
    for (let k = 1; k <= 100; k++) {
      const m = tenths / 10
      expect(makeSpringModel({ ...FREE, m, k, b: criticalDamping(m, k) }).datos.regime).toBe('critico')
    }
  }
})

test('far beyond critical damping, the creep keeps its digits', () => {
  // The slow rate is about 10⁹/10¹² = 10⁻³ per second, so 1000 s leave a factor of e⁻¹.
  const [x, v] = naturalResponse(5e11, Math.sqrt(1e9), 1, 0, 1000)
  expect(x).toBeCloseTo(Math.exp(-1), 12)
  expect(v * 1000).toBeCloseTo(-Math.exp(-1), 12)
})

test.each([
  [50, 0.466],
  [0, 0],
])('with b = %d, a second of driving dissipates %d J', (b, joules) => {
  const model = makeSpringModel({ m: 0.1, k: 10, b, x0: 0, v0: 3, F0: 1, w: 10 })
  let work = 0
  // The rule in trabajo suits short spans, so the second is added up in 240 pieces.
  for (let i = 0; i < 240; i++) work += model.trabajo(i / 240, (i + 1) / 240)
  expect(model.energia(1, work).dis).toBeCloseTo(joules, b ? 3 : 20)
})
