import { distance, midpoint, type Point } from '../../../domain/geometry/points.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { compileZFunction, evalComplexExpr } from '../../../kit/complex/compile.ts'
import { cleanSum } from '../../../kit/complex/functions.ts'
import { type ComplexFunction, valueAt } from './domain-coloring.ts'

export interface GridLine {
  /** Horizontal lines or circles are 0, vertical lines or rays 1. */
  family: number
  pts: Point[]
}

/** Nine lines of each family, over the square or the disc that reaches 2. */
export function gridFamilies(kind: 'cart' | 'polar'): GridLine[] {
  const [reach, lines, samples] = [2, 9, 160]
  const across = (t: number) => reach * (2 * t - 1)
  const polar = (r: number, turn: number): Point => [
    reach * r * Math.cos(2 * Math.PI * turn),
    reach * r * Math.sin(2 * Math.PI * turn),
  ]
  const families: ((k: number, t: number) => Point)[] =
    kind === 'cart'
      ? [(k, t) => [across(t), across(k / (lines - 1))], (k, t) => [across(k / (lines - 1)), across(t)]]
      : [(k, t) => polar((k + 1) / lines, t), (k, t) => polar(t, k / lines)]
  return Array.from({ length: lines }, (_, k) =>
    families.map((at, family) => ({
      family,
      pts: Array.from({ length: samples + 1 }, (_, s) => at(k, s / samples)),
    })),
  ).flat()
}

/**
 * The image of a line, in as many runs as it has pieces. A segment is halved while its image strays from the chord by
 * more than `tolerance`; where that never ends there is a cut or a pole, and the run breaks.
 */
export function mapPolylines(points: readonly Point[], f: ComplexFunction, tolerance: number): Point[][] {
  const runs: Point[][] = []
  let halvingsLeft = 1500
  const sample = (z: Point) => {
    const { re, im } = valueAt(f, ...z)
    return { z, w: Math.abs(re) <= 1e6 && Math.abs(im) <= 1e6 ? ([re, im] as const) : null }
  }
  type Sample = ReturnType<typeof sample>

  function join(from: Sample, to: Sample, depth: number) {
    if (!from.w && !to.w) return
    const middle = sample(midpoint(from.z, to.z))
    if (from.w && middle.w && to.w) {
      const stray = distance(middle.w, midpoint(from.w, to.w))
      if (stray <= Math.max(tolerance, 0.01 * distance(from.w, to.w))) {
        if (runs.at(-1)?.at(-1) !== from.w) runs.push([from.w])
        runs.at(-1)!.push(middle.w, to.w)
        return
      }
    }
    if (depth === 24 || halvingsLeft-- <= 0) return
    join(from, middle, depth + 1)
    join(middle, to, depth + 1)
  }

  const samples = points.map(sample)
  for (let i = 1; i < samples.length; i++) join(samples[i - 1]!, samples[i]!, 0)
  return runs
}

/** The image of a grid under f, for so many pixels per unit; it keeps the last one. */
export function createGridImage(grid: GridLine[], f: ComplexFunction) {
  let traced: { tolerance: number; lines: GridLine[] } | undefined
  return (pixelsPerUnit: number): GridLine[] => {
    // Under half a pixel, in steps, so that a pan and most zooms trace nothing.
    const tolerance = 2 ** Math.floor(Math.log2(0.5 / pixelsPerUnit))
    if (traced?.tolerance !== tolerance) {
      const image = ({ family, pts }: GridLine) =>
        mapPolylines(pts, f, tolerance).map((pts) => ({ family, pts }))
      traced = { tolerance, lines: grid.flatMap(image) }
    }
    return traced.lines
  }
}

/** (az + b)/(cz + d), from the texts of its coefficients. */
export function compileMobius(
  texts: Record<'a' | 'b' | 'c' | 'd', string>,
  angle: AngleUnit,
): ComplexFunction {
  const read = (text: string) => evalComplexExpr(text || '0', undefined, { angle })
  const [a, b, c, d] = [read(texts.a), read(texts.b), read(texts.c), read(texts.d)]
  const env = new Map(Object.entries({ a, b, c, d }))
  if (![...env.values()].every((z) => z.isFinite())) throw new Error('Valor no finito.')
  if (cleanSum(a.mul(d), b.mul(c).neg()).abs() === 0) throw new Error('Möbius degenerada: ad − bc = 0.')
  return compileZFunction('(a z + b)/(c z + d)', { env })
}
