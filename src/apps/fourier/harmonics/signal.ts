import { type Integral, integrate } from '../../../engines/numeric/analysis/integral.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { detectJumps, findBreaks, isSteep, type JumpPoint } from './breaks.ts'
import { type FourierCoefficients, fourierCoefficients, sampleBetween } from './coefficients.ts'
import { type FourierPiece, inOnePeriod, parsePieces, periodicExtension, type SeriesKind } from './pieces.ts'

/** A periodic signal, with all that is known of it whatever the number of harmonics shown. */
export interface Signal {
  /** What it was made from. */
  source: { pieces: readonly FourierPiece[]; L: string; kind: SeriesKind }
  f(x: number): number
  c: FourierCoefficients
  /** In [−L, L], the largest first. */
  jumps: JumpPoint[]
  /** What it does apart from them. */
  regularity: 'smooth' | 'steep' | 'unbounded'
  /** The left side of Parseval's identity: +∞ when the integral of f² diverges, NaN when it could not be found. */
  energy: number
}

/** Throws the sentence that says why the pieces have no series. */
export function analyseSignal(source: Signal['source']): Signal {
  const { kind } = source
  const L = readNumber(source.L) ?? 0
  if (!(L > 0)) throw new Error('L debe ser positivo.')
  const stretches = inOnePeriod(parsePieces(source.pieces), L, kind).map((stretch) => ({
    ...stretch,
    ...findBreaks(stretch),
  }))
  const integralOf = (of: (y: number) => number, tol = 1e-10) =>
    sum(
      stretches.map(({ f, a, b, cuts }) =>
        valueOrInfinity(integrate((x) => of(f(x)), a, b, { breaks: cuts.slice(1, -1), tol })),
      ),
    )

  const mass = integralOf(Math.abs, 1e-5)
  if (mass === Infinity)
    throw new Error('La integral de |f| en un periodo diverge: f no tiene serie de Fourier.')
  const parts = stretches.map(({ f, cuts }) => sampleBetween(f, cuts, L, 1e-14 * mass))
  const samples = { xs: parts.flatMap(({ xs }) => xs), weighted: parts.flatMap(({ weighted }) => weighted) }
  // Two methods must agree on ∫f before the samples are trusted with the waves.
  const doubt = Math.abs(sum(samples.weighted) - integralOf((y) => y))
  if (!(doubt <= 1e-6 * mass))
    throw new Error('No se pueden calcular con fiabilidad los coeficientes de esta función.')

  const f = periodicExtension(stretches, L, kind)
  const size = mass / L
  const cuts = stretches.flatMap((stretch) => stretch.cuts)
  const candidates = [-L, 0, L, ...cuts, ...(kind === 'full' ? [] : cuts.map((x) => -x))]
  const hasPoles = stretches.some(({ poles }) => poles.length)
  return {
    source,
    f,
    c: fourierCoefficients(samples, L, kind, Math.max(1e-12 * mass, hasPoles ? 2 * doubt : 0)),
    jumps: detectJumps(f, candidates, L, size),
    regularity: hasPoles ? 'unbounded' : candidates.some((x) => isSteep(f, x, L, size)) ? 'steep' : 'smooth',
    energy: ((kind === 'full' ? 1 : 2) / L) * integralOf((y) => y * y),
  }
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
const valueOrInfinity = (integral: Integral) =>
  integral.kind === 'value' ? integral.value : integral.kind === 'diverges' ? Infinity : Number.NaN
