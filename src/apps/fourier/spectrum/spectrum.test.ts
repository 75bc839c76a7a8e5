/*
 * Compares the fast transform with the plain sum that defines it, and checks the peaks and the
 * energy found in sampled expressions.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { discreteFourierTransform } from './fft.ts'
import { analyseSamples } from './spectrum.ts'
import type { WindowId } from './windows.ts'

// Powers of two take the radix-2 path, while 6, 100 and 40,000 take Bluestein's. The two largest
// also span several chunks of work.
test.each([1, 2, 6, 8, 100, 40_000, 65_536])('a transform of %d points is the sum that defines it', (N) => {
  const x = new Float64Array(N).map((_, n) => Math.sin(n * n + 1))
  const { re, im } = runAtOnce(discreteFourierTransform(x))
  // `1 % N` keeps the index valid for N = 1.
  for (const k of [0, 1 % N, Math.floor(N / 3), N - 1]) {
    const sum = (wave: (angle: number) => number) =>
      x.reduce((total, value, n) => total + value * wave((-2 * Math.PI * ((k * n) % N)) / N), 0)
    expect(re[k]).toBeCloseTo(sum(Math.cos), 9)
    expect(im[k]).toBeCloseTo(sum(Math.sin), 9)
  }
})

// At 64 Hz, 50 Hz folds to 64 − 50 = 14. A sine at 32 Hz is sampled only at its zeros and has no
// peak, unlike the cosine. Constants give none either.
test.each<[string, number, number, WindowId, number, number[][]]>([
  [
    'sin(2pi*5t) + 0,5cos(2pi*12t)',
    64,
    64,
    'rect',
    1,
    [
      [5, 1],
      [12, 0.5],
    ],
  ],
  ['10^(-9)*cos(2pi*5t)', 100, 100, 'hann', 4, [[5, 1e-9]]],
  ['sin(2pi*50t)', 64, 64, 'rect', 8, [[14, 1]]],
  ['cos(2pi*4t)', 9, 9, 'rect', 16, [[4, 1]]],
  ['cos(2pi*32t)', 64, 64, 'hann', 4, [[32, 1]]],
  ['sin(2pi*10.25t)', 64, 64, 'blackman', 4, [[10.25, 1]]],
  ['sin(2pi*32t)', 64, 64, 'rect', 1, []],
  ['1+sin(2pi*t)', 64, 64, 'rect', 4, [[1, 1]]],
  ['3', 64, 64, 'rect', 16, []],
  ['3', 64, 64, 'hann', 1, []],
  ['3', 2, 2, 'hann', 1, []],
])('the peaks of %s at %d Hz, N = %d, %s ×%d', (expr, fs, N, window, pad, expected) => {
  const { peaks, energy } = runAtOnce(analyseSamples({ expr, fs, N, window, pad }))
  // Three significant digits suit an amplitude of 1e-9 as well as 1; frequencies must match
  // exactly.
  expect(peaks.map(({ frequency, amplitude }) => [frequency, Number(amplitude.toPrecision(3))])).toEqual(
    expected,
  )
  expect(energy.inFrequency).toBeCloseTo(energy.inTime, 9)
})
