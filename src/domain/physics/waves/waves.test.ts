/*
 * Checks the Doppler and interference functions against values that can be worked out by hand. The
 * Doppler tests go from the sounds heard at one instant to the spacing of the fronts, which must
 * agree with the analysis. The interference tests go from counting orders to tracing their lines,
 * cutting them with a screen and sampling the whole field.
 */
import { expect, test } from 'vitest'
import {
  analyzeDoppler,
  findUnshiftedArrival,
  listHeardSounds,
  listWavefronts,
  measureFrontSpacing,
} from './doppler.ts'
import {
  composeInstantField,
  countInterferenceLines,
  locateScreenFringes,
  readInterferencePoint,
  sampleInterferenceField,
  screenIntensityProfile,
  traceInterferenceLines,
} from './interference.ts'

const SOURCE = { f: 100, v: 300, desde: -1000 }

// At the instant 0, a sound emitted at te has travelled −300 · te. In the Mach cone, with the
// source at 600 · te and the listener at −90, both −0.3 (from −180, 90 away) and −0.1 (from −60,
// 30 away) fit, so two sounds are heard at once.
test.each([
  ['ahead of a slow source', { us: 100, xo0: 50, yo: 0, uo: -30 }, [165], [-0.25]],
  ['behind it', { us: -100, xo0: 40, yo: 0, uo: 0 }, [75], [-0.1]],
  ['inside a Mach cone', { us: 600, xo0: -90, yo: 0, uo: 0 }, [100, 100 / 3], [-0.3, -0.1]],
  ['beside the path, inside the cone', { us: 500, xo0: -200, yo: 0.0001, uo: 0 }, [150, 37.5], [-1, -0.25]],
  ['outside the cone', { us: 600, xo0: -90, yo: 60, uo: 0 }, [], []],
  ['behind the barrier', { us: 300, xo0: -300, yo: 300, uo: 0 }, [100], [-1]],
  ['ahead of the barrier', { us: 300, xo0: 10, yo: 5, uo: 0 }, [], []],
  ['before the first sound', { us: 0, xo0: 600, yo: 0, uo: 0, desde: -1 }, [], []],
])('what is heard %s', (_where, setup, frequencies, emissions) => {
  expect(listHeardSounds({ ...SOURCE, ...setup }, 0)).toEqual(
    frequencies.map((f, at) => ({ f: expect.closeTo(f, 6), te: expect.closeTo(emissions[at]!, 6) })),
  )
})

test('the sound from the nearest point of the path is not shifted', () => {
  const pass = { ...SOURCE, us: 120, xs0: -200, xo0: 40, d: 30 }
  const [heard] = listHeardSounds({ ...pass, yo: 30, uo: 0 }, findUnshiftedArrival(pass)!.t)
  expect(heard!.f).toBeCloseTo(100, 9)
})

test.each([
  [-100, 2, 150, null],
  [300, null, Infinity, expect.closeTo(Math.PI / 2)],
  [600, null, NaN, expect.closeTo(Math.PI / 6)],
])('the fronts of a source at %d m/s lie as the analysis says', (us, ahead, delante, cono) => {
  // The spacing behind is (v + |us|)/f, here (300 + |us|)/100.
  const behind = 3 + Math.abs(us) / 100
  expect(analyzeDoppler({ ...SOURCE, us, uo: 0 })).toMatchObject({ lambdaDelante: ahead, delante, cono })
  const { lista } = listWavefronts({ ...SOURCE, us, t: 0.503, rMax: 50 })
  expect(measureFrontSpacing(lista, us * 0.503, us)).toEqual({
    delante: ahead && expect.closeTo(ahead, 9),
    detras: expect.closeTo(behind, 9),
  })
})

test('thinning keeps the newest front', () => {
  const { lista, paso } = listWavefronts({ f: 100, v: 300, us: 0, t: 2.99, max: 120 })
  // Counting back from 299 by threes gives a hundred numbers, down to 2.
  expect([paso, lista.length, lista.at(-1)!.n]).toEqual([3, 100, 299])
})

test.each([
  [{ a: 4, lam: 2 }, [-1, 0, 1], [-1.5, -0.5, 0.5, 1.5]],
  [{ a: 3, lam: 2, fase: Math.PI }, [0, 1], [-0.5, 0.5, 1.5]],
])('the orders of %o, with one on the axis', (sources, qVentrales, qNodales) => {
  // With a = 4 and lam = 2 the order ±2 is reached only on the line through the sources, so it is
  // left out of the lists and shows up as `ejeVentral`.
  expect(countInterferenceLines(sources)).toMatchObject({
    qVentrales,
    qNodales,
    ejeVentral: true,
    ejeNodal: false,
  })
})

test('every point of a traced line has its order', () => {
  const setup = { f1: [-1, -2], f2: [1, 2.5], lam: 1.5, fase: 1 } as const
  const lines = traceInterferenceLines(setup, { x0: -10, x1: 20, y0: -9, y1: 9 })
  // The sources are √(2² + 4.5²) ≈ 4.92 apart, or 3.28 wavelengths, and the phase shifts the
  // orders by 1/2π ≈ 0.16. That leaves room for seven whole orders and six half ones.
  expect(lines).toHaveLength(13)
  for (const { q, tramos } of lines) {
    for (const [x, y] of tramos[0]!) expect(readInterferencePoint(setup, x, y).q).toBeCloseTo(q, 9)
  }
})

test('fringes lie where the hyperbolas cut the screen, and are its maxima', () => {
  const setup = { f1: [0, -5], f2: [0, 5], lam: 2 } as const
  const fringes = locateScreenFringes(setup, 40, -20, 20)
  expect(fringes.map(({ m, y, yAprox, valida }) => [m, y, yAprox, valida])).toEqual(
    [-2, -1, 0, 1, 2].map((m) => [
      m,
      expect.closeTo(m * Math.sqrt(1 + 1600 / (25 - m * m)), 9),
      8 * m,
      m * m < 4,
    ]),
  )
  const peak = [fringes[3]!.y]
  expect([true, false].map((coherent) => screenIntensityProfile(setup, 40, peak, coherent)[0])).toEqual([
    2, 1,
  ])
})

test('the sampled surface is the sum of two outgoing waves, top row first', () => {
  const setup = { f1: [0, 0], f2: [3, 0], lam: 7 } as const
  const heights = new Float32Array(2)
  composeInstantField(
    sampleInterferenceField(setup, { nx: 1, ny: 2, x0: 2, x1: 4, y0: -2, y1: 6 }),
    [1, 2],
    heights,
  )
  // The upper of the two cells has its centre at (3, 4), 5 from the first source and 4 from the
  // second.
  const k = (2 * Math.PI) / 7
  expect(heights[0]).toBeCloseTo(Math.cos(1 - 5 * k) + Math.cos(2 - 4 * k), 6)
})
