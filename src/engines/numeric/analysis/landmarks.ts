import { mergeBlurredPoles, untieKnots } from './breaks.ts'
import { Probe, type Span } from './probe.ts'
import type { Landmarks } from './search.ts'
import { firstPlaces, survey } from './survey.ts'
import { findZeros, mergeBlurredRoots } from './zeros.ts'

export interface LandmarkOptions {
  /** The other side of an equation f = g. Zero is then judged against both sides, and both must have a value. */
  minus?: (x: number) => number
  /** How many samples to start from. */
  samples?: number
  /** When these are spent, what was found from the left is given as not `complete`. */
  maxEvaluations?: number
}

/** Roots, poles, jumps and edges of the domain between a and b. Zero is judged against the rounding at that very place. */
export function findLandmarks(
  f: (x: number) => number,
  a: number,
  b: number,
  options: LandmarkOptions = {},
): Landmarks {
  const maxEvaluations = options.maxEvaluations ?? 400_000
  const { found } = search(f, a, b, { ...options, maxEvaluations })
  if (found.complete) return found
  // Beside the threefold root of (1 − cos x)·sin x are stairs of rounding that no search climbs to the end.
  const { found: blurred, probe } = search(f, a, b, { ...options, maxEvaluations: maxEvaluations / 5 }, 600)
  const hidesOneRoot = ([from, to]: Span) => {
    const roots = blurred.roots.filter((x) => x >= from && x <= to)
    return roots.length === 1 && isMultipleRoot(probe!, roots[0]!)
  }
  return blurred.complete && probe!.blurs.every(hidesOneRoot) ? blurred : found
}

/** Whether the function leaves x as (x − r)² or (x − r)³ leave their root, seen from farther out than rounding reaches. */
function isMultipleRoot(probe: Probe, x: number): boolean {
  return [-1, 1].every((side) => {
    const [near, middle, far] = [16, 8, 4].map((part) => Math.abs(probe.at(x + (side * probe.cell) / part)))
    const [order, farther] = [Math.log2(middle! / near!), Math.log2(far! / middle!)]
    return order > 1.9 && Math.abs(order - Math.round(order)) < 0.02 && Math.abs(order - farther) < 0.02
  })
}

function search(
  f: (x: number) => number,
  a: number,
  b: number,
  { minus, samples = 2000, maxEvaluations }: LandmarkOptions & { maxEvaluations: number },
  patience?: number,
): { found: Landmarks; probe?: Probe } {
  const [lo, hi] = [Math.min(a, b), Math.max(a, b)]
  const found: Landmarks = {
    roots: [],
    poles: [],
    jumps: [],
    holes: [],
    edges: [],
    zeroSpans: [],
    zeroThroughout: false,
    complete: false,
  }
  if (!(lo < hi && Number.isFinite(hi - lo))) return { found }
  const places = firstPlaces(lo, hi, samples)
  const probe = new Probe(f, minus, places)
  const surveyed = survey(probe, places, maxEvaluations * 0.7, patience)
  found.complete = surveyed.at(-1)!.x === hi
  const shared = { probe, found, lo, hi, faint: Math.max(1e-290, 1e-14 * probe.typical) }
  findZeros(shared, untieKnots(shared, surveyed))
  mergeBlurredPoles(shared, surveyed)
  // Whatever towers in an identity is the rounding of 0/0.
  if (found.zeroThroughout) Object.assign(found, { poles: [], jumps: [] })
  const roots = [...new Set(found.roots)]
    .filter((x) => !found.zeroSpans.some(([from, to]) => Math.max(from - x, x - to) <= 1e-6 * Math.abs(x)))
    .sort((one, other) => one - other)
  const holes = [...new Set(found.holes)].sort((one, other) => one - other)
  return { found: { ...found, roots: mergeBlurredRoots(probe, roots), holes }, probe }
}
