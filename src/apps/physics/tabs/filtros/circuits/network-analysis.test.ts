/*
 * Runs whole networks from their settings to the analysis and compares the figures with values
 * known from theory. Two more tests read the sentences built from an analysis, so that the words
 * agree with the numbers.
 */
import { expect, test } from 'vitest'
import { record } from '../../../../../kit/frames/schema.ts'
import { type BasicNetworkState, NETWORK_FIELDS } from '../settings.ts'
import { basicNetworkSteps } from '../steps/network.ts'
import { analyzeBasicNetwork } from './network-analysis.ts'

const analyze = (state: Partial<BasicNetworkState>) =>
  analyzeBasicNetwork(record(NETWORK_FIELDS).restore(state))
/**
 * Closer than half a unit of the last digit: 0.005 for two digits, 0.5 for none.
 */
const near = (value: number, digits = 2) => expect.closeTo(value, digits)

// In the first row −6.02 dB is a halving by two equal resistances of 1 kΩ, and 318.31 Hz is 1/(2π
// · 500 Ω · 1 µF), with both in parallel.
test.each<[Partial<BasicNetworkState>, object]>([
  [{ red: 'rcLP', C: '1uF', RL: '1k' }, { mk: { g0: near(-6.02), f3: [near(318.31)] } }],
  [
    { red: 'lcLP', L: '100mH', C: '1u', RL: 'Sin carga' },
    { basico: { sinPerdidas: true, Q: Infinity }, med: { tEst: null, sobrepico: near(100, 6) } },
  ],
  [
    { red: 'lcHP' },
    {
      f: {
        z: [
          { re: 0, im: 0 },
          { re: 0, im: 0 },
        ],
      },
    },
  ],
  // Q = 3162: the overshoot is e^(−π/2Q), and the ringing dies as e^(−t/2RC).
  [
    { red: 'lcLP', L: '1m', C: '1u', RL: '100k' },
    { basico: { pico: { dB: near(70) } }, med: { sobrepico: near(99.95), tEst: near(0.2 * Math.log(50)) } },
  ],
  [
    { red: 'rlcBP', R: '1', L: '10m', C: '10n' },
    { mk: { g0: near(0, 6), f3: [near(15907.54), near(15923.45)] } },
  ],
  [{ red: 'rlcBP', R: '10k', L: '1m', C: '1u' }, { mk: { f3: [near(15.92), near(1591565, 0)] } }],
  // A double pole: the step is 2ω₀t·e^(−ω₀t).
  [
    { red: 'rlcBP', R: '2k', L: '10m', C: '10n' },
    { f: { p: [{ im: 0 }, { im: 0 }] }, med: { pico: near(2 / Math.E, 5) } },
  ],
  [
    { red: 'rlcBR', Rs: '50' },
    { f: { z: [{ re: 0 }, { re: 0 }], p: { length: 2 } }, basico: { sinPerdidas: false } },
  ],
  [{ red: 'piLP', L: '20m', C: '1u', Rs: '100', RL: '100' }, { basico: { Q: near(1, 9), pico: null } }],
  // Three real poles: nothing resonates, and it is not a first-order network either.
  [
    { red: 'tLP', L: '1m', C: '1u', Rs: '1k', RL: '2k' },
    { f: { p: [{ im: 0 }, { im: 0 }, { im: 0 }] }, basico: { Q: null }, avisos: [] },
  ],
  [
    { red: 'twinT', RL: '1k' },
    { mk: { g0: near(-9.54) }, basico: { gHigh: near(0), pico: null } },
  ],
])('%o', (state, expected) => {
  // Only the fields named in a row are compared, but arrays must agree in length: `avisos: []`
  // asks for no warning at all.
  expect(analyze(state)).toMatchObject(expected)
})

test('what is said of a peak is true', () => {
  const damped = analyze({ red: 'piLP', L: '10m', C: '1u', Rs: '1k', RL: '10' })
  // The peak stands far above a passband of 10/1010, yet stays below the input, and the text must
  // say so.
  expect(damped.avisos[0]!.texto).toMatch(/^Pico de resonancia.*\|H\| = 0,0[45]/)
  // Butterworth values, with L = 2 · 100 Ω/(10⁴ rad/s): Q is 1, but the response has no peak.
  const flat = analyze({ red: 'piLP', L: '20m', C: '1u', Rs: '100', RL: '100' })
  expect(JSON.stringify(basicNetworkSteps(flat))).not.toContain('hay pico de resonancia')
})

test('the edges of a narrow band are told apart', () => {
  const steps = basicNetworkSteps(analyze({ red: 'rlcBP', R: '1', L: '10m', C: '10n' }))
  // The edges are 16 Hz apart near 15.9 kHz, so three figures would print them alike.
  expect(steps.at(-1)!.why).toContain('15,9075 kHz y 15,9235 kHz (B = 15,92 Hz)')
})
