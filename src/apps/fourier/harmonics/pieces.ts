import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'

/** The whole series of period 2L, or that of the even or the odd extension of f from [0, L]. */
export type SeriesKind = 'full' | 'cos' | 'sin'

/** As it was typed; it holds on [a, b). */
export interface FourierPiece {
  expr: string
  a: string
  b: string
}

export interface CompiledPiece {
  formula: Formula
  a: number
  b: number
}

/** A piece, or part of one, in its place inside the interval of integration. */
export interface Stretch extends CompiledPiece {
  /** What is added to x before the formula gets it: whole periods. */
  shift: number
  /** 0 where the formula has no real value. */
  f(x: number): number
}

/** In order. Throws the sentence that says what is wrong with them. */
export function parsePieces(pieces: readonly FourierPiece[]): CompiledPiece[] {
  const compiled = pieces.map((piece, index) => {
    const fault = (text: string) => new Error(`Tramo ${index + 1}: ${text}`)
    const [a, b] = [piece.a, piece.b].map((text) => {
      const end = readNumber(text)
      if (end === null) throw fault(`el extremo «${text}» no es un número.`)
      return end
    }) as [number, number]
    if (!(b > a)) throw fault('el extremo derecho debe ser mayor que el izquierdo.')
    const formula = readFormula(piece.expr || '0')
    if (!formula.ok) throw fault(formula.error)
    if (![0.5, 0.3].some((part) => Number.isFinite(formula.fn(a + part * (b - a))))) {
      throw fault(`«${piece.expr}» no da valores reales.`)
    }
    return { formula, a, b }
  })
  compiled.sort((p, q) => p.a - q.a)
  if (compiled.some(({ a, b }, i) => i > 0 && a < compiled[i - 1]!.b - 1e-12 * (b - a))) {
    throw new Error('Los tramos se solapan.')
  }
  return compiled
}

/** The pieces laid into [−L, L] by whole periods; for a half-range series, cut to [0, L]. */
export function inOnePeriod(pieces: CompiledPiece[], L: number, kind: SeriesKind): Stretch[] {
  const [from, to] = [pieces[0]!.a, pieces.at(-1)!.b]
  if (kind === 'full' && to - from > 2 * L * (1 + 1e-12)) {
    throw new Error('Los tramos abarcan más de un periodo: acórtalos o aumenta L.')
  }
  const turns = Math.floor((from + L) / (2 * L))
  const shifts = kind === 'full' ? [2 * L * turns, 2 * L * (turns + 1)] : [0]
  const stretches = shifts
    .flatMap((shift) =>
      pieces.map(({ formula, a, b }) => ({
        formula,
        shift,
        a: Math.max(a - shift, kind === 'full' ? -L : 0),
        b: Math.min(b - shift, L),
        f(x: number) {
          const value = formula.fn(x + shift)
          return Number.isNaN(value) ? 0 : value
        },
      })),
    )
    .filter(({ a, b }) => b - a > 1e-12 * L)
  if (!stretches.length) throw new Error('Ningún tramo cae dentro de [0, L].')
  return stretches.sort((p, q) => p.a - q.a)
}

/** The signal on the whole line; 0 in the gaps between its pieces. */
export function periodicExtension(stretches: Stretch[], L: number, kind: SeriesKind): (x: number) => number {
  return (x) => {
    const base = x - 2 * L * Math.floor((x + L) / (2 * L))
    const at = kind === 'full' ? base : Math.abs(base)
    const value = stretches.findLast(({ a, b }) => at >= a - 1e-14 * L && at <= b + 1e-14 * L)?.f(at) ?? 0
    return kind === 'sin' ? Math.sign(base) * value : value
  }
}
