import { mergeBlurredPoles, untieKnots } from './breaks.ts'
import { Probe } from './probe.ts'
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
  { minus, samples = 2000, maxEvaluations = 400_000 }: LandmarkOptions = {},
): Landmarks {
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
  if (!(lo < hi && Number.isFinite(hi - lo))) return found
  const places = firstPlaces(lo, hi, samples)
  const probe = new Probe(f, minus, places)
  const surveyed = survey(probe, places, maxEvaluations * 0.7)
  found.complete = surveyed.at(-1)!.x === hi
  const search = { probe, found, lo, hi, faint: Math.max(1e-290, 1e-14 * probe.typical) }
  findZeros(search, untieKnots(search, surveyed))
  mergeBlurredPoles(search, surveyed)
  // Whatever towers in an identity is the rounding of 0/0.
  if (found.zeroThroughout) Object.assign(found, { poles: [], jumps: [] })
  const roots = [...new Set(found.roots)]
    .filter((x) => !found.zeroSpans.some(([from, to]) => Math.max(from - x, x - to) <= 1e-6 * Math.abs(x)))
    .sort((one, other) => one - other)
  const holes = [...new Set(found.holes)].sort((one, other) => one - other)
  return { ...found, roots: mergeBlurredRoots(probe, roots), holes }
}
