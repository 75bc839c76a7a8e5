/** Transforms of up to two million points. They pause now and then: run them with `runInSlices` or `runAtOnce`. */

export interface DftResult {
  re: Float64Array
  im: Float64Array
  algo: 'radix-2' | 'Bluestein'
}

const isPowerOfTwo = (n: number) => n >= 1 && (n & (n - 1)) === 0
export const nextPowerOfTwo = (n: number) => (n <= 1 ? 1 : 2 ** (32 - Math.clz32(n - 1)))

/** Xₖ = Σ xₙ e^(−2πi·kn/N) of a real signal, for any N. */
export function* discreteFourierTransform(x: Float64Array): Generator<void, DftResult> {
  const N = x.length
  const [re, im] = [x.slice(), new Float64Array(N)]
  if (N <= 1 || isPowerOfTwo(N)) {
    if (N > 1) yield* fftRadix2(re, im, yield* twiddles(N))
    return { re, im, algo: 'radix-2' }
  }
  // Bluestein: kn = (k² + n² − (k − n)²)/2 turns the transform into a convolution with the chirp e^(iπk²/N).
  const M = nextPowerOfTwo(2 * N - 1)
  const [cos, sin] = yield* unitCircle(N, (k) => (Math.PI * ((k * k) % (2 * N))) / N)
  const [aRe, aIm, bRe, bIm] = [
    new Float64Array(M),
    new Float64Array(M),
    new Float64Array(M),
    new Float64Array(M),
  ]
  yield* inChunks(N, (from, to) => {
    for (let k = from; k < to; k++) {
      aRe[k] = x[k]! * cos[k]!
      aIm[k] = -x[k]! * sin[k]!
      bRe[k] = bRe[(M - k) % M] = cos[k]!
      bIm[k] = bIm[(M - k) % M] = sin[k]!
    }
  })
  const turns = yield* twiddles(M)
  yield* fftRadix2(aRe, aIm, turns)
  yield* fftRadix2(bRe, bIm, turns)
  yield* inChunks(M, (from, to) => {
    for (let k = from; k < to; k++) {
      const real = aRe[k]! * bRe[k]! - aIm[k]! * bIm[k]!
      aIm[k] = aRe[k]! * bIm[k]! + aIm[k]! * bRe[k]!
      aRe[k] = real
    }
  })
  // With the real and imaginary parts exchanged, the transform is its own inverse.
  yield* fftRadix2(aIm, aRe, turns)
  yield* inChunks(N, (from, to) => {
    for (let k = from; k < to; k++) {
      re[k] = (aRe[k]! * cos[k]! + aIm[k]! * sin[k]!) / M
      im[k] = (aIm[k]! * cos[k]! - aRe[k]! * sin[k]!) / M
    }
  })
  return { re, im, algo: 'Bluestein' }
}

/** In place, and unscaled. */
function* fftRadix2(re: Float64Array, im: Float64Array, [cos, sin]: Points): Generator<void, void> {
  const N = re.length
  if (!isPowerOfTwo(N)) throw new Error('fftRadix2: N debe ser potencia de 2')
  let mirrored = 0
  yield* inChunks(N, (from, to) => {
    for (let i = Math.max(1, from); i < to; i++) {
      let bit = N >> 1
      for (; mirrored & bit; bit >>= 1) mirrored ^= bit
      mirrored |= bit
      if (i < mirrored) {
        swap(re, i, mirrored)
        swap(im, i, mirrored)
      }
    }
  })
  for (let half = 1; half < N; half *= 2) {
    yield* inChunks(N / 2, (from, to) => {
      for (let butterfly = from; butterfly < to; butterfly++) {
        const k = half + (butterfly & (half - 1))
        const low = 2 * butterfly - (k - half)
        const high = low + half
        const tRe = cos[k]! * re[high]! - sin[k]! * im[high]!
        const tIm = cos[k]! * im[high]! + sin[k]! * re[high]!
        re[high] = re[low]! - tRe
        im[high] = im[low]! - tIm
        re[low]! += tRe
        im[low]! += tIm
      }
    })
  }
}

/** Does `work` on the indices from 0 to `count`, some at a time. */
export function* inChunks(
  count: number,
  work: (from: number, to: number) => void,
  size = 16_384,
): Generator<void, void> {
  for (let from = 0; from < count; from += size) {
    work(from, Math.min(count, from + size))
    yield
  }
}

type Points = [cos: Float64Array, sin: Float64Array]

/** The factors of every stage in one table: e^(−iπk/half) stands at half + k. */
const twiddles = (N: number) => unitCircle(N, (at) => Math.PI * (1 - at / (1 << (31 - Math.clz32(at)))))

/** Each point from its own angle: a recurrence would gather error along a million steps. */
function* unitCircle(count: number, angle: (k: number) => number): Generator<void, Points> {
  const [cos, sin] = [new Float64Array(count), new Float64Array(count)]
  yield* inChunks(count, (from, to) => {
    for (let k = from; k < to; k++) {
      const turn = angle(k)
      cos[k] = Math.cos(turn)
      sin[k] = Math.sin(turn)
    }
  })
  return [cos, sin]
}

function swap(list: Float64Array, i: number, j: number) {
  const kept = list[i]!
  list[i] = list[j]!
  list[j] = kept
}
