/*
 * Simulates the circuits with ideal op-amps and with the preset ones, and compares the results
 * with figures found by other means: textbook formulas, another solver or much finer steps.
 * `simulate` lays a `Setting` over the defaults of the table, runs the experiment and returns both
 * runs with the extremes of `vo`, as `wanted` for the ideal one and `got` for the real one. A
 * table of cases covers the default circuits; the later tests change signals, parts or window to
 * reach one effect each.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { longestPeriod, type Signal } from '../electricity/signal.ts'
import {
  activeInputs,
  type ConfigId,
  OpAmpConfigTable,
  OpAmpModelPresets,
  type Values,
} from './configurations.ts'
import { SATURATED, SLEWING } from './runs.ts'
import { createOpAmpSimulator, type Experiment, extremesOf, SAMPLES } from './simulator.ts'

interface Setting {
  other?: boolean
  values?: Partial<Values>
  /**
   * Matched by position to the active inputs; a field left out keeps its default.
   */
  signals?: Partial<Signal>[]
  model?: keyof typeof OpAmpModelPresets
  /**
   * In seconds. By default it covers two of the longest period among the signals.
   */
  window?: number
  real?: boolean
}

/**
 * `options` go to the simulator itself, for instance a finer `tol`.
 */
function simulate(id: ConfigId, { other = false, model = '741', ...setting }: Setting = {}, options = {}) {
  const { params, inputs } = OpAmpConfigTable[id]
  // Builds new objects, so the signals that the table shares between circuits stay as they are.
  const signals = activeInputs({ id, other }).map((name, k) => ({
    ...inputs[name]!,
    ...setting.signals?.[k],
  }))
  // The presets have no Vsat and give SR in V/µs, so the model below adds rails at 13.5 V and
  // turns 0.5 into 5e5 V/s.
  const { A0, GBW, SR } = OpAmpModelPresets[model]
  const experiment: Experiment = {
    id,
    other,
    signals,
    values: { ...params, ...setting.values } as Values,
    opamp: { A0, GBW, SR: SR * 1e6, Vsat: 13.5 },
    real: setting.real ?? true,
    window: setting.window ?? 2 * longestPeriod(signals),
  }
  const simulator = createOpAmpSimulator(experiment, options)
  const { ideal, real } = runAtOnce(simulator.next())
  // Without a real run, `got` falls back on the ideal one. The `!` marks do not check anything:
  // `wanted` can still be undefined, as with an open load.
  return {
    simulator,
    ideal,
    real: real!,
    wanted: extremesOf(ideal.traces.vo!)!,
    got: extremesOf((real ?? ideal).traces.vo!)!,
  }
}

const constant = (offset: number) => ({ forma: 'continua', offset }) as const

/**
 * kT/e at 27 °C, written out so that the expected values do not lean on the code under test.
 */
const VT = 0.025865
/**
 * Each row has the id, the form, the maximum and the minimum. With three inputs `sumador` peaks
 * where the sine is √3/2, not 1, because the square of triple frequency changes sign there. The
 * integrator's triangle reaches Rf/R = 100 times tanh(T / 4RfC) = tanh(0.025), about 2.5 V. For
 * `howland` the output is a current: 1 V / 10 kΩ = 1e-4 A.
 */
const IDEAL: [ConfigId, boolean, number, number][] = [
  ['inversor', false, 4.7, -4.7],
  ['noinversor', false, 3.2, -3.2],
  ['seguidor', false, 2, -2],
  ['sumador', false, -1, -3],
  ['sumador', true, -1.5 + Math.sqrt(3) / 2, -2.5 - Math.sqrt(3) / 2],
  ['restador', false, 2.2, -2.2],
  ['instrumentacion', false, 4.2, -4.2],
  ['integrador', false, 100 * Math.tanh(0.025), -100 * Math.tanh(0.025)],
  ['comparador', false, 13.5, -13.5],
  ['schmitt', false, 13.5, -13.5],
  ['transimpedancia', false, -0.5, -2.5],
  ['howland', false, 1e-4, -1e-4],
  ['howland', true, 1e-4, -1e-4],
  ['log', false, -VT * Math.log(0.05e8), -VT * Math.log(4.95e8)],
  ['antilog', false, -1e-8 * Math.exp(0.38 / VT), -1e-8 * Math.exp(0.52 / VT)],
  ['rectificador', false, 1, 0],
  ['rectificador', true, 1, 0],
]

test.each(IDEAL)(
  '%s (%s): the ideal extremes are the textbook ones, and every op-amp comes close',
  (id, other, max, min) => {
    for (const model of Object.keys(OpAmpModelPresets) as Setting['model'][]) {
      const { wanted, got, real } = simulate(id, { other, model })
      // The larger of the two deviations, relative to the larger extreme, so that an expected
      // minimum of 0 is not divided by.
      const miss = (found: typeof got) =>
        Math.max(Math.abs(found.max - max), Math.abs(found.min - min)) /
        Math.max(Math.abs(max), Math.abs(min))
      // The full number of samples shows that the sweep was not cut short.
      expect(real.moments).toHaveLength(SAMPLES)
      expect(miss(wanted)).toBeLessThan(0.003)
      expect(miss(got), model).toBeLessThan(0.12)
      // Where the textbook does not vouch for it, far finer steps must.
      if (miss(got) < 0.005) continue
      // A real op-amp may stray by up to 12 %. If finer steps stray equally, within 0.01, the gap
      // belongs to the op-amp and not to the step size.
      const finer = simulate(id, { other, model }, { tol: 1e-5, fineness: 2000 }).got
      expect(Math.abs(miss(got) - miss(finer)), model).toBeLessThan(0.01)
    }
  },
)

// Worked by hand: a 741 climbs 5e5 V/s × 5 µs = 2.5 V in half a period at 100 kHz, hence ±1.25 V
// for the square. With R2 = 1e8 the ideal output is −1 V, but a loop gain of about 2e5 / 1e5 = 2
// leaves 2/3 of it. The comparator gives 1e-5 V × 2e5 = 2 V, and the pure integrator 1 / (2π · 1e3
// · 1e-4) = 1.5915 V.
test.each<[string, ConfigId, Setting, number, number]>([
  ['the slew rate makes a triangle', 'inversor', { signals: [{ f: 1e5 }] }, 1.21, -1.21],
  [
    'a slow loop has settled',
    'inversor',
    { values: { R2: 1e6 }, signals: [{ A: 0.01, f: 2e4 }] },
    0.499,
    -0.499,
  ],
  [
    'a quick square makes a centred one',
    'inversor',
    { signals: [{ forma: 'cuadrada', f: 1e5 }] },
    1.25,
    -1.25,
  ],
  [
    'a constant input shows the finite gain',
    'inversor',
    { values: { R2: 1e8 }, signals: [constant(1e-5)], window: 0.01 },
    -2 / 3,
    -2 / 3,
  ],
  ['a comparator has a finite gain too', 'comparador', { signals: [constant(0.50001)], window: 0.01 }, 2, 2],
  // By SciPy's LSODA.
  ['the exponential is left behind', 'antilog', {}, -0.024, -4.868],
  ['a quick rectifier does not spike', 'rectificador', { model: 'TL081', signals: [{ f: 50 }] }, 1, -0.005],
  [
    'a pure integrator stays centred',
    'integrador',
    { values: { Rf: Number.POSITIVE_INFINITY }, signals: [{ forma: 'seno' }] },
    1.5915,
    -1.5915,
  ],
])('%s', (_, id, setting, max, min) => {
  // A precision of 1.7 digits allows a difference of 10^-1.7 / 2, about 0.01 V.
  expect(simulate(id, setting).got).toEqual({ max: expect.closeTo(max, 1.7), min: expect.closeTo(min, 1.7) })
})

test('the real derivator rings, and the ideal one gives impulses for a square', () => {
  const { got, simulator } = simulate('derivador')
  // The triangle rises at 2000 V/s and RC is 1 ms, so an ideal output would stay at ±2 V; the rest
  // of the 7.78 V is ringing.
  expect([got.max, simulator.isSettled()]).toEqual([expect.closeTo(7.78, 1), true])
  const { ideal } = simulate('derivador', { signals: [{ forma: 'cuadrada' }], real: false })
  expect([...ideal.traces.vo!.hi]).toContain(Number.POSITIVE_INFINITY)
})

test.each([
  [1, 10],
  [100, 1],
  [0, 0.1],
])('a derivator with Rs = %d does not ring on a sine of %d Hz', (Rs, f) => {
  const { wanted, got } = simulate('derivador', { values: { Rs }, signals: [{ forma: 'seno', f }] })
  // Divided by 2πf·RC, with RC = 1 ms, the peak should be 1 at any of these frequencies.
  for (const { max } of [wanted, got]) expect(max / (2 * Math.PI * f * 1e-3)).toBeCloseTo(1, 3)
})

test('an ideal rectifier does not leak', () => {
  // The half-wave form inverts, so a positive input must give exactly zero, with no tolerance for
  // a diode's leakage.
  const { wanted } = simulate('rectificador', { signals: [constant(1)], window: 0.01, real: false })
  expect(wanted).toEqual({ max: 0, min: 0 })
})

test('limits are flagged, inside the circuit too', () => {
  // A 4.7 V sine at 100 kHz needs about 3e6 V/s, six times what the 741 can do. At the default 1
  // kHz it needs a hundredth of that.
  expect([...simulate('inversor', { signals: [{ f: 1e5 }] }).real.lim]).toContain(SLEWING)
  expect(Math.max(...simulate('inversor').real.lim)).toBe(0)
  // The inner outputs would be 10.5 + 0.5 · R/RG = 15.5 V and 5 V. The first is beyond the 13.5 V
  // rail, although the final output just looks constant.
  const inner = simulate('instrumentacion', { signals: [constant(10), constant(10.5)], window: 0.01 })
  expect([inner.ideal.peak, inner.real.lim[0], inner.got.max]).toEqual([
    expect.closeTo(15.5),
    SATURATED,
    expect.closeTo(inner.got.min),
  ])
  // With the floating load open no current can flow: the ideal circuit has no extremes, and the
  // real op-amp rests on its rail.
  const open = simulate('howland', { other: true, values: { RL: Number.POSITIVE_INFINITY } })
  expect([open.wanted, open.got, open.real.peak]).toEqual([undefined, { max: 0, min: 0 }, 13.5])
})

test('a constant input ramps an empty integrator, and equal inputs cancel exactly', () => {
  const { ideal, got } = simulate('integrador', {
    signals: [{ forma: 'continua', offset: 1 }],
    window: 0.002,
  })
  // The window is 0.2 of Rf·C = 10 ms, which gives about −18.1 V. The ideal output passes the
  // rail; the real one stops at −13.5 V.
  expect(ideal.traces.vo!.value.at(-1)).toBeCloseTo(-100 * (1 - Math.exp(-0.2)), 5)
  expect(got).toEqual({ max: expect.closeTo(0), min: -13.5 })
  // V2 takes V1's waveform and amplitude and already shares its offset and frequency, so both
  // inputs are the same.
  expect(simulate('restador', { signals: [{}, { forma: 'seno', A: 1 }] }).wanted).toEqual({ max: 0, min: 0 })
})

test('hysteresis ignores the noise that a plain comparator follows', () => {
  const { ideal, real } = simulate('schmitt')
  // Two periods with two switches in each make four; further crossings could come from nothing but
  // the noise.
  expect([ideal.crossings.vo, real.crossings.vo]).toEqual([4, 4])
  expect(ideal.crossings.comp).toBeGreaterThan(6)
})

test('a quick input is a band, and too much work ends the sweep early', () => {
  const { lo, hi } = simulate('sumador', {
    signals: [{ f: 50 }, { forma: 'seno', A: 1, f: 14e3, offset: 0 }],
    window: 0.05,
    real: false,
  }).ideal.traces.vo!
  // The band is as wide as the quick sine from peak to peak, 2 V, since its gain is 1.
  expect(hi[300]! - lo[300]!).toBeCloseTo(2, 1)
  // Two periods of the 1 Hz input hold 20 000 periods of the square, with a jump at each half.
  const { moments } = simulate('sumador', { signals: [{ f: 1 }, { forma: 'cuadrada', A: 1, f: 1e4 }] }).real
  expect(moments.length).toBeLessThan(SAMPLES)
  expect(moments.length, 'the way to the trigger leaves work for the sweep').toBeGreaterThan(10)
})
