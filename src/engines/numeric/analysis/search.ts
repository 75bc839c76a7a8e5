import type { Probe } from './probe.ts'

/** Where a function vanishes or breaks on a closed interval. Each list is in order and holds no point twice. */
export interface Landmarks {
  /** Crossing or touching, also at an edge of the domain; never a point without a value, nor one of `zeroSpans`. */
  roots: number[]
  /** Where it is unbounded, on one side at least: 1/x and ln x at 0. */
  poles: number[]
  jumps: number[]
  /** Single points without a value where both sides agree. Only those at round numbers and at roots can be seen. */
  holes: number[]
  /** Where a stretch without values begins or ends. An edge may be a root or a pole too. */
  edges: number[]
  /** Stretches on which it is zero. Whether an end belongs to its stretch, the function's value there says. */
  zeroSpans: [number, number][]
  /** It is zero wherever it has a value: an identity. */
  zeroThroughout: boolean
  /** False when there may be more: the function is too wild for the work allowed, or too faint for doubles. */
  complete: boolean
}

/** What the stages of one search share. */
export interface Search {
  probe: Probe
  found: Landmarks
  lo: number
  hi: number
  /** A step smaller than this may be the last digit of terms that cancelled, as in 1 − tanh x far out. */
  faint: number
}
