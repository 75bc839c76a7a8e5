/** A signal generator. Everything is a closed form in t, so it can be asked at any times in any order. */

const WAVEFORMS = ['seno', 'cuadrada', 'triangular', 'continua'] as const
export type Waveform = (typeof WAVEFORMS)[number]

export interface Signal {
  forma: Waveform
  /** The peak. */
  A: number
  f: number
  /** Of a constant signal, its whole value. */
  offset: number
  /** In degrees. */
  fase: number
  /** The standard deviation of its Gaussian noise. */
  ruido: number
}

export const periodOf = ({ forma, f }: Signal) => (forma === 'continua' ? Number.POSITIVE_INFINITY : 1 / f)

/** Infinite when all are constant. */
export const longestPeriod = (signals: Signal[]) =>
  Math.max(0, ...signals.map(periodOf).filter(Number.isFinite)) || Number.POSITIVE_INFINITY

export type SignalGenerator = ReturnType<typeof createSignalGenerator>

/** Noise is drawn `noiseRate` times a second, and joined by straight lines. A cycle starts where the wave rises. */
export function createSignalGenerator(
  signal: Signal,
  seed = 1,
  noiseRate = signal.forma === 'continua' ? 2000 : 80 * signal.f,
) {
  const { forma, A, f, offset, ruido } = signal
  const phase = (signal.fase / 360) % 1
  const [shape, slope] = SHAPES[forma]
  const cycle = (t: number) => f * t + phase - Math.floor(f * t + phase)
  const noise = (k: number) => ruido * seededGaussian(seed, k)
  const rise = (k: number) => noise(k + 1) - noise(k)
  /** The first time after t at which the count of half cycles, less `shift`, is whole. */
  const nextHalf = (t: number, shift: number) =>
    ((Math.floor(2 * (f * t + phase) - shift + 1e-7) + 1 + shift) / 2 - phase) / f
  return {
    v(t: number): number {
      const k = Math.floor(t * noiseRate)
      return offset + A * shape(cycle(t)) + (ruido && noise(k) + (t * noiseRate - k) * rise(k))
    },
    dv: (t: number) => A * f * slope(cycle(t)) + (ruido && rise(Math.floor(t * noiseRate)) * noiseRate),
    /** The next jump or corner after t. */
    nextBreak(t: number): number {
      const ofWave =
        forma === 'cuadrada'
          ? nextHalf(t, 0)
          : forma === 'triangular'
            ? nextHalf(t, 0.5)
            : Number.POSITIVE_INFINITY
      return ruido ? Math.min(ofWave, (Math.floor(t * noiseRate + 1e-6) + 1) / noiseRate) : ofWave
    },
    /** The start of a cycle at or after t. */
    trigger: (t: number) => (forma === 'continua' ? t : (Math.ceil(f * t + phase - 1e-7) - phase) / f),
  }
}

/** A standard normal number that depends on nothing but the seed and the index (Box and Muller). */
export const seededGaussian = (seed: number, k: number) =>
  Math.sqrt(-2 * Math.log(Math.max(1e-12, seededUniform(seed, 2 * k)))) *
  Math.cos(2 * Math.PI * seededUniform(seed, 2 * k + 1))

function seededUniform(seed: number, index: number): number {
  let n = ((Math.imul(seed, 625341585) ^ Math.imul(index, 2654435761)) + 1831565813) | 0
  n = Math.imul(n ^ (n >>> 15), n | 1)
  n ^= n + Math.imul(n ^ (n >>> 7), n | 61)
  return ((n ^ (n >>> 14)) >>> 0) / 2 ** 32
}

/** Each wave of height 1 over one cycle, and its slope. */
const SHAPES: Record<Waveform, [(p: number) => number, (p: number) => number]> = {
  seno: [(p) => Math.sin(2 * Math.PI * p), (p) => 2 * Math.PI * Math.cos(2 * Math.PI * p)],
  cuadrada: [(p) => (p < 0.5 ? 1 : -1), () => 0],
  triangular: [
    (p) => (p < 0.25 ? 4 * p : p < 0.75 ? 2 - 4 * p : 4 * p - 4),
    (p) => (p < 0.25 || p >= 0.75 ? 4 : -4),
  ],
  continua: [() => 0, () => 0],
}
