/*
 * Checks the motion of a block on a slope: its segments, its end, its energy balance and the
 * inputs that are refused. Each case changes a few fields of one base block, which starts at rest
 * at the top because `s0` defaults to `L`.
 */
import { expect, test } from 'vitest'
import { type InclineInput, solveIncline } from './incline.ts'

const degrees = (angle: number) => (angle * Math.PI) / 180
const solve = (changes: Partial<InclineInput>) =>
  solveIncline({ m: 2, th: degrees(30), mus: 0.5, muk: 0.3, L: 5, ...changes })
const smooth = { mus: 0, muk: 0 }

test('a block slides down as the textbook says', () => {
  const { tramos, final, estado } = solve({})
  expect(tramos).toMatchObject([{ a: expect.closeTo(-2.3563, 4), sentido: -1 }])
  expect(final).toEqual({ motivo: 'pie', t: expect.closeTo(2.06, 3), s: 0, v: expect.closeTo(-4.854, 3) })
  // Long after the end the state stays at the foot, with the heat 0.3 · 16.99 N · 5 m ≈ 25.49 J.
  expect(estado(99)).toMatchObject({ fin: true, s: 0, Q: expect.closeTo(25.49, 2) })
})

// The numbers are the direction of each segment: 1 up, −1 down, 0 at rest or already at the end
// towards which it is driven.
test.each<[string, Partial<InclineInput>, number[], string]>([
  ['level and smooth', { th: 0, ...smooth }, [0], 'reposo'],
  ['at the critical angle', { th: degrees(45), mus: 1, muk: 1 }, [0], 'reposo'],
  ['balanced by the hanging mass', { m2: 1, s0: 2, ...smooth }, [0], 'reposo'],
  ['the same, a billion times heavier', { m: 2e9, m2: 1e9, s0: 2, ...smooth }, [0], 'reposo'],
  ['a billion times lighter', { m: 2e-9 }, [-1], 'pie'],
  ['thrown up, comes back', { s0: 0, v0: 6 }, [1, -1], 'pie'],
  ['thrown up, stays', { th: degrees(20), s0: 0, v0: 6 }, [1, 0], 'reposo'],
  ['thrown down against the pulley', { s0: 3, v0: -2, m2: 3 }, [-1, 1], 'cima'],
  ['pulled at an angle', { s0: 1, F: 20, phi: degrees(20) }, [1], 'cima'],
  ['stops just at the top', { s0: 0, v0: Math.sqrt(9.81 * 5), ...smooth }, [1], 'cima'],
  ['pulled against the top', { m2: 5 }, [0], 'cima'],
])('%s: its segments, its end and its energy', (_, changes, directions, end) => {
  const { tramos, final, energia, q } = solve(changes)
  expect([tramos.map(({ sentido }) => sentido), final.motivo]).toEqual([directions, end])
  for (const t of [0.1, 0.7, 1.3, 60]) {
    const { E, Q, W, U } = energia(t)
    // Divided by the mass, as one tolerance has to serve blocks from 2e-9 to 2e9 kg.
    expect((E + Q - W - energia(0).E) / q.m).toBeCloseTo(0, 9)
    expect(U >= 0).toBe(true)
  }
})

test('friction that balances the weight leaves no acceleration', () => {
  const { tramos, tFin } = solve({ th: degrees(45), mus: 1, muk: 1, v0: -2 })
  // At a steady 2 m/s the 5 m take 2.5 s.
  expect([tramos[0]!.a, tFin]).toEqual([0, 2.5])
})

// In the first case the block would accelerate at 54.905 / 2 ≈ 27.5 m/s², faster than the hanging
// mass can fall.
test.each<[Partial<InclineInput>, string]>([
  [{ m: 1, m2: 1, F: 50, s0: 1, ...smooth }, 'La cuerda se afloja'],
  [{ m: 20, m2: 0.1, th: 0, mus: 1.5, muk: 1.5, v0: -3 }, 'La cuerda se afloja'],
  [{ F: 40, phi: degrees(30) }, '(F·sen φ = 20 N) supera a m·g·cos θ (16,99 N)'],
  [{ muk: 0.51 }, 'μₖ no puede ser mayor'],
  [{ v0: Number.NaN }, 'El dato «v0»'],
  [{ s0: 5.1 }, 'La posición inicial'],
])('%o is refused', (changes, message) => {
  expect(() => solve(changes)).toThrow(message)
})
