/*
 * Checks the diffraction code against closed formulas, sums by brute force and worked figures for
 * real lamps. The cases that need a setup take one set of defaults and change a few fields, so the
 * expected numbers hang on those defaults: a/d is 40/200, and 600 lines per mm give a period of
 * 1666.67 nm.
 */
import { expect, test } from 'vitest'
import { besselJ } from '../../../engines/numeric/special-functions.ts'
import { airy, rayleighDip } from './factors.ts'
import { spectralLine } from './light.ts'
import { gratingOrder, isMissingOrder, namedOrder, resolvingPower } from './orders.ts'
import { continuumAt, createMeanLight, sampleIntensityCurve } from './profile.ts'
import { renderScreenImage } from './screen-image.ts'
import { type DiffractionSetup, lineIntensity, placeOfSine, youngPathDifference } from './setup.ts'

const setupOf = (changes: Partial<DiffractionSetup>) => ({
  ...({
    mode: 'grating',
    src: 'mono',
    nm: 600,
    nm2: 450,
    a: 40,
    b: 80,
    D: 40,
    d: 200,
    N: 5,
    L: 1.5,
  } as const),
  ...{ lpmm: 600, Nsp: 600, ms: 1, sep: 1, expo: 0, log: false, halo: true },
  ...changes,
})

test('the polynomial disc is that of the Bessel function', () => {
  // Starting at 0.05 avoids 0/0 in the formula, and the range crosses u = 3, where airy changes
  // polynomials.
  for (let u = 0.05; u < 60; u += 0.37) expect(airy(u)).toBeCloseTo(((2 * besselJ(1, u)) / u) ** 2, 6)
  expect([rayleighDip(1), rayleighDip(0.75), rayleighDip(0)]).toEqual([expect.closeTo(0.735, 3), null, null])
})

test('the orders of a grating reach its envelope, and the fifth is missing', () => {
  const setup = setupOf({})
  const peaks = [1, 2, 3, 5].map((m) => lineIntensity(setup, 600)(gratingOrder(setup, 600, m)!.x))
  expect(peaks).toEqual([0.875, 0.573, 0.255, 0].map((peak) => expect.closeTo(peak, 3)))
  expect([0, 4, 5, -10].map((m) => isMissingOrder(setup, m))).toEqual([false, false, true, true])
  expect(youngPathDifference(setup, 4.5)).toBeCloseTo(1, 4)
})

test.each([
  [-1e-4, 2e-4],
  [0.0014, 0.0016],
  [0.001, 0.0052],
])('a pixel from sine %d to %d holds the mean of the sharp peaks in it', (from, to) => {
  // Orders lie 600/400 000 = 0.0015 apart in sine, so the three ranges hold order 0, order 1, and
  // orders 1 to 3.
  const setup = setupOf({ N: 60, d: 400, a: 20 })
  const intensity = lineIntensity(setup, 600)
  let mean = 0
  for (let k = 0.5; k < 20_000; k++)
    mean += intensity(placeOfSine(setup, from + ((to - from) * k) / 20_000)) / 20_000
  expect(createMeanLight(setup)(spectralLine(600), from, to) / mean).toBeCloseTo(1, 1)
})

test('white light through a grating is a spectrum without gaps', () => {
  const setup = setupOf({ src: 'blanca', N: 60 })
  const { I } = sampleIntensityCurve(setup, 3.1, 5.4, 500)
  expect(Math.min(...I) / Math.max(...I)).toBeGreaterThan(0.4)
  const spectroscope = setupOf({ mode: 'spectro', src: 'blanca' })
  // 1666.67·sin 30° is 833.33 nm, of which only the half, 416.67, is visible: order 1 would need
  // 833 nm and order 3 278 nm.
  expect(continuumAt(spectroscope, 30).map(({ nm }) => nm)).toEqual([expect.closeTo(416.67, 1)])
  expect(renderScreenImage(spectroscope, { x0: 90, x1: 200, W: 50, H: 1 }).cols.flat().some(Boolean)).toBe(
    false,
  )
})

test('the graph of countless fringes is a band of few samples', () => {
  const curve = sampleIntensityCurve(setupOf({ mode: 'double', src: 'Hg', a: 5, d: 1000 }), -300, 300, 1200)
  // At most 1201 even steps and two image centres remain, as a band adds no samples for its peaks.
  expect([curve.isBand, curve.x.length < 1300]).toEqual([true, true])
})

test('a disc zoomed far from its centre costs no more, and is not dark', () => {
  const { rgba } = renderScreenImage(setupOf({ mode: 'rayleigh' }), { x0: 40, x1: 40 + 1e-6, W: 40, H: 21 })
  expect(rgba.every((value, at) => at % 4 !== 0 || value > 240)).toBe(true)
})

test('600 slits resolve the sodium doublet in order 2, not in order 1', () => {
  // The doublet needs 589.29/0.597 = 987, and 600 slits give 600 in order 1 and 1200 in order 2.
  const power = (ms: number) => resolvingPower(setupOf({ mode: 'spectro', src: 'Na', ms }))
  expect([power(1)?.isResolved, power(2)?.isResolved, power(1)?.needed]).toEqual([
    false,
    true,
    expect.closeTo(987.1, 1),
  ])
})

test('an order is named where the lamp has it, and only if it has', () => {
  // Order 3 of sodium would need a sine of 1.06. Hydrogen's 656.28 nm would need 1.18, but its
  // 486.13 nm line has 0.875, which is 61.05°.
  const angle = (src: 'Na' | 'H', m: number) => namedOrder(setupOf({ mode: 'spectro', src }), m)?.x
  expect([angle('Na', 2), angle('Na', 3), angle('H', 3)]).toEqual([
    expect.closeTo(44.975, 2),
    undefined,
    expect.closeTo(61.05, 1),
  ])
})

test('two white spectra that overlap at their ends make no false line', () => {
  // Order 1 ends at 27.9° and order 2 begins at 27.1°. Unfaded, their strengths 0.6 and 0.3 would
  // add up to 0.9 in between.
  const { I } = sampleIntensityCurve(setupOf({ mode: 'spectro', src: 'blanca' }), 26, 29, 60)
  expect(Math.max(...I)).toBeLessThan(0.4)
})
