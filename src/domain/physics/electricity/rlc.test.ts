/*
 * Checks the series-circuit solvers against physics rather than stored curves. The transient
 * solutions are differentiated numerically and put back into the circuit equation, then compared
 * with the steady state once the natural response has died out. Resonance, damping and refusals
 * are checked on separate circuits.
 */
import { expect, test } from 'vitest'
import {
  analyzeRlcRegime,
  type RlcInput,
  rlcCurrentAmplitude,
  rlcResonance,
  solveRlcAc,
  solveRlcAcTransient,
  solveRlcDc,
} from './rlc.ts'

// With R = 10 and L = 0.1, α is 50; C = 1e-3 gives ω₀ = 100, below critical damping, and C = 4e-3
// gives exactly 50. R = 100 raises α to 500.
test.each<[string, RlcInput]>([
  ['rc', { kind: 'rc', R: 10, C: 1e-3 }],
  ['rl', { kind: 'rl', R: 10, L: 0.1 }],
  ['libre', { R: 0, L: 0.1, C: 1e-3 }],
  ['sub', { R: 10, L: 0.1, C: 1e-3 }],
  ['critico', { R: 10, L: 0.1, C: 4e-3 }],
  ['sobre', { R: 100, L: 0.1, C: 1e-3 }],
])("Kirchhoff's law holds along each solution: %s", (regime, circuit) => {
  // These defaults match the validated form of RC and RL, so one equation serves all kinds: q/∞ is
  // 0.
  const { R, L = 0, C = Infinity } = circuit
  const dc = solveRlcDc({ ...circuit, E: 12, q0: 0.002, i0: 0.5 })
  const ac = solveRlcAcTransient({ ...circuit, V0: 5, f: 50 })
  expect(dc.info.regime).toBe(regime)
  expect([dc.at(0).q, ac.at(0).q, ac.at(0).i]).toEqual([0.002, 0, 0].map((x) => expect.closeTo(x, 12)))
  // In an RC circuit the current follows from the charge and i0 is ignored: here (0.012 −
  // 0.002)/0.01 gives 1 A.
  if (L) expect(dc.at(0).i).toBeCloseTo(0.5, 12)

  for (const t of [0.001, 0.013, 0.07]) {
    for (const [{ at }, source] of [
      [dc, 12],
      [ac, 5 * Math.sin(100 * Math.PI * t)],
    ] as const) {
      const rate = (of: 'q' | 'i') => (at(t + 1e-7)[of] - at(t - 1e-7)[of]) / 2e-7
      expect(at(t).i).toBeCloseTo(rate('q'), 6)
      // The solver gets vL as what the other voltages leave over, so the slope of i is an
      // independent check.
      expect(at(t).vL).toBeCloseTo(L * rate('i'), 5)
      expect(L * rate('i') + R * at(t).i + at(t).q / C).toBeCloseTo(source, 5)
    }
  }
  // Without resistance the transient never fades, so there is no late time to compare.
  if (!R) return
  const late = 6 * ac.info.settle
  for (const [name, value] of Object.entries(ac.st.at(late))) {
    expect(ac.at(late)[name as 'v'], name).toBeCloseTo(value, 6)
  }
})

test('the steady state of a 3-4-5 impedance', () => {
  expect(solveRlcAc({ kind: 'rl', R: 3, L: 4, V0: 10, f: 1 / (2 * Math.PI) })).toMatchObject({
    I0: expect.closeTo(2),
    P: expect.closeTo(6),
    Qr: expect.closeTo(8),
    phi: expect.closeTo(0.9273, 4),
    caracter: 'inductivo',
  })
})

test.each([
  { R: 10, L: 0.1, C: 1e-3 },
  { R: 1e6, L: 1e-6, C: 1e-3 },
])('the current is 1/√2 of its peak at the half-power frequencies: %o', (circuit) => {
  const { f0, f1, f2, Q } = rlcResonance(circuit)!
  // Using R as the voltage makes the peak current 1.
  const share = (f: number) => rlcCurrentAmplitude(circuit, circuit.R, f)
  expect([f1, f0, f2].map(share)).toEqual([Math.SQRT1_2, 1, Math.SQRT1_2].map((x) => expect.closeTo(x, 10)))
  expect((Q * (f2 - f1)) / f0).toBeCloseTo(1, 10)
})

test('a heavily damped circuit has the time constant RC', () => {
  expect(analyzeRlcRegime({ R: 1e6, L: 1e-6, C: 1e-3 }).tau).toBeCloseTo(1000, 8)
})

test('what has no answer is refused', () => {
  const lossless = { R: 0, L: 1e-3, C: 1e-6 }
  // Reactances within a millionth of each other count as equal, so a rounded f0 still gives X = 0.
  expect(() => solveRlcAc({ ...lossless, V0: 1, f: rlcResonance(lossless)!.f0 })).toThrow('en resonancia')
  expect(() => solveRlcDc({ ...lossless, kind: 'rc' })).toThrow('En un circuito RC')
  expect(() => solveRlcDc({ R: 1, C: 1 })).toThrow('La inductancia')
  expect(rlcResonance({ kind: 'rl', R: 1, L: 1 })).toBeNull()
})
