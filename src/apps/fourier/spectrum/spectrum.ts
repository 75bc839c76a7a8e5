import { readFormula } from '../../../engines/numeric/formula.ts'
import { type DftResult, discreteFourierTransform, inChunks } from './fft.ts'
import { type WindowId, windowWeights } from './windows.ts'

export const MOST_SAMPLES = 65_536

export interface Sampling {
  /** x(t). */
  expr: string
  fs: number
  N: number
  window: WindowId
  /** The transform is so many times as long as the signal; the rest is zeros. */
  pad: number
}

interface Spectrum {
  /** The one-sided amplitude at each of the M frequencies k·df: a cosine on a bin shows its own. */
  mag: Float64Array
  df: number
  algo: DftResult['algo']
  /** The window's weights. */
  w: Float64Array
}

export interface SampledSignal extends Sampling {
  x(t: number): number
  samples: Float64Array
  spectrum: Spectrum
  /** The largest first. */
  peaks: { frequency: number; amplitude: number }[]
  /** The two sides of Parseval's identity. */
  energy: { inTime: number; inFrequency: number }
}

/** Throws the sentence that says what is wrong with the input. */
export function* analyseSamples(sampling: Sampling): Generator<void, SampledSignal> {
  const { expr, fs, N, window, pad } = sampling
  if (!(fs > 0)) throw new Error('fs debe ser positiva.')
  if (!(N >= 2 && N <= MOST_SAMPLES)) throw new Error(`N debe estar entre 2 y ${MOST_SAMPLES}.`)
  const formula = readFormula(expr, ['t'])
  if (!formula.ok) throw new Error(formula.error)
  const at = (n: number) => {
    const value = formula.fn(n / fs)
    return Number.isFinite(value) ? value : 0
  }
  const samples = new Float64Array(N)
  yield* inChunks(
    N,
    (from, to) => {
      for (let n = from; n < to; n++) samples[n] = at(n)
    },
    1024,
  )
  // Samples that all fall on zeros of the signal are its rounding and nothing else.
  const between = Array.from({ length: 9 }, (_, i) =>
    Math.abs(at(Math.floor(((N - 1) * i) / 9) + 0.382)),
  ).sort((p, q) => p - q)[4]!
  if (samples.every((value) => Math.abs(value) < 1e-9 * between)) samples.fill(0)

  const bare = yield* windowedSpectrum(samples, fs, 'rect', 1)
  const unfilled = window === 'rect' ? bare : yield* windowedSpectrum(samples, fs, window, 1)
  const spectrum = pad === 1 ? unfilled : yield* windowedSpectrum(samples, fs, window, pad)
  const energy = {
    inTime: samples.reduce((sum, value) => sum + value ** 2, 0),
    inFrequency: N * bare.mag.reduce((sum, _, k) => sum + twoSided(bare, k) ** 2, 0),
  }
  yield
  return {
    ...sampling,
    x: formula.fn,
    samples,
    spectrum,
    peaks: findPeaks(unfilled, spectrum, window),
    energy,
  }
}

function* windowedSpectrum(
  x: Float64Array,
  fs: number,
  window: WindowId,
  pad: number,
): Generator<void, Spectrum> {
  const w = windowWeights(window, x.length)
  yield
  const gain = w.reduce((sum, weight) => sum + weight)
  const M = x.length * pad
  const mag = new Float64Array(M)
  mag.set(x.map((value, k) => value * w[k]!))
  const { re, im, algo } = yield* discreteFourierTransform(mag)
  yield* inChunks(M, (from, to) => {
    for (let k = from; k < to; k++) mag[k] = (sides(k, M) * Math.hypot(re[k]!, im[k]!)) / gain
  })
  return { mag, df: fs / M, algo, w }
}

/** Every frequency has a mirror image, but 0 and fs/2. */
const sides = (k: number, M: number) => (k === 0 || 2 * k === M ? 1 : 2)
const twoSided = ({ mag }: Spectrum, k: number) => mag[k]! / sides(k, mag.length)

/** Found without zero fill, where side lobes are no peaks, and then placed on the finer grid. */
function findPeaks(unfilled: Spectrum, filled: Spectrum, window: WindowId): SampledSignal['peaks'] {
  const N = unfilled.mag.length
  const pad = filled.mag.length / N
  const last = N >> 1
  const largest = unfilled.mag.reduce((most, value) => Math.max(most, value))
  const noise = 1e-9 * largest
  const peaks: SampledSignal['peaks'] = []
  for (let k = 1; k <= last; k++) {
    const [before, here, after] = [
      twoSided(unfilled, k - 1),
      twoSided(unfilled, k),
      twoSided(unfilled, (k + 1) % N),
    ]
    // Without a window the mean does not leak, and must not hide a tone on the first bin.
    const isFirstTone = k === 1 && window === 'rect' && after < noise
    if (
      !((isFirstTone || here > before + noise) && here >= after - noise && unfilled.mag[k]! > 0.05 * largest)
    )
      continue
    let best = k * pad
    // A tone that is on its bin stays there: between bins its mirror image would pull it aside.
    if (!isFirstTone && before > noise && Math.abs(before - after) > noise) {
      for (let j = (k - 0.5) * pad; pad > 1 && j <= (k + 0.5) * pad && 2 * j < N * pad; j++) {
        if (filled.mag[j]! > filled.mag[best]!) best = j
      }
    }
    peaks.push({ frequency: best * filled.df, amplitude: filled.mag[best]! })
  }
  return peaks.sort((p, q) => q.amplitude - p.amplitude)
}
