/** Finite unions of intervals and points. */

/** A number or an infinity, with the text that it was typed as. */
export interface Endpoint {
  v: number
  s: string
}

/** `loC` and `hiC` say that an end is closed. A point has both ends equal and closed. */
interface IntervalPiece {
  lo: Endpoint
  hi: Endpoint
  loC: boolean
  hiC: boolean
}

/** The connected pieces of a set, from left to right. */
export type RealSet = readonly IntervalPiece[]

export const MINUS_INFINITY: Endpoint = { v: Number.NEGATIVE_INFINITY, s: '−∞' }
export const INFINITY: Endpoint = { v: Number.POSITIVE_INFINITY, s: '∞' }
export const REAL_LINE: RealSet = [{ lo: MINUS_INFINITY, hi: INFINITY, loC: false, hiC: false }]

export const realSetUnion = (a: RealSet, b: RealSet) => combine(a, b, (inA, inB) => inA || inB)
export const realSetIntersection = (a: RealSet, b: RealSet) => combine(a, b, (inA, inB) => inA && inB)
export const realSetDifference = (a: RealSet, b: RealSet) => combine(a, b, (inA, inB) => inA && !inB)
export const realSetComplement = (a: RealSet) => realSetDifference(REAL_LINE, a)

/** The set of any pieces, also empty or overlapping ones. An infinite end comes out open. */
export const normalizeRealSet = (pieces: RealSet) => realSetUnion(pieces, [])

export const realSetLength = (set: RealSet) => set.reduce((sum, { lo, hi }) => sum + (hi.v - lo.v), 0)

/** −1, 0 or 1. Ends that differ only by rounding, as 1/√2 and √2/2 do, are one point. */
export function compareEnds({ v: a }: Endpoint, { v: b }: Endpoint): number {
  // Strictly less: between −∞ and ∞ the gap and the tolerance are both infinite.
  return a === b || Math.abs(a - b) < 1e-14 * Math.min(Math.abs(a), Math.abs(b)) ? 0 : Math.sign(a - b)
}

/** The distinct finite ends of the sets, in order. */
export function finiteEnds(...sets: RealSet[]): Endpoint[] {
  const ends = sets
    .flat()
    .flatMap(({ lo, hi }) => [lo, hi])
    .filter(({ v }) => Number.isFinite(v))
    .sort(compareEnds)
  return ends.filter((end, at) => !at || compareEnds(ends[at - 1]!, end))
}

/** {−5} ∪ (1, 3] */
export function formatRealSet(set: RealSet): string {
  const texts = set.map(({ lo, hi, loC, hiC }) =>
    lo === hi ? `{${lo.s}}` : `${loC ? '[' : '('}${lo.s}, ${hi.s}${hiC ? ']' : ')'}`,
  )
  return texts.join(' ∪ ').replaceAll('} ∪ {', ', ').replace('(−∞, ∞)', 'ℝ') || '∅'
}

/** x = −5 ∨ 1 < x ≤ 3 */
export function formatRealSetAsInequalities(set: RealSet): string {
  const texts = set.map(({ lo, hi, loC, hiC }) => {
    if (lo === hi) return `x = ${lo.s}`
    if (hi === INFINITY) return lo === MINUS_INFINITY ? 'x ∈ ℝ' : `x ${loC ? '≥' : '>'} ${lo.s}`
    return `${lo === MINUS_INFINITY ? '' : `${lo.s} ${loC ? '≤' : '<'} `}x ${hiC ? '≤' : '<'} ${hi.s}`
  })
  return texts.join(' ∨ ') || 'ninguna x (∅)'
}

/** The ends of both sets cut the line into points and gaps, each of which lies in a set whole or not at all. */
function combine(a: RealSet, b: RealSet, keeps: (inA: boolean, inB: boolean) => boolean): RealSet {
  const ends = [MINUS_INFINITY, ...finiteEnds(a, b), INFINITY]
  const has = (set: RealSet, from: Endpoint, to: Endpoint) =>
    set.some(({ lo, hi, loC, hiC }) => {
      const [left, right] = [compareEnds(lo, from), compareEnds(to, hi)]
      return from === to ? left < Number(loC) && right < Number(hiC) : left <= 0 && right <= 0
    })
  const pieces: IntervalPiece[] = []
  let growing: IntervalPiece | undefined
  for (let step = 1; step < 2 * ends.length - 2; step++) {
    const [lo, hi] = [ends[step >> 1]!, ends[(step + 1) >> 1]!]
    if (!keeps(has(a, lo, hi), has(b, lo, hi))) growing = undefined
    else if (growing) Object.assign(growing, { hi, hiC: lo === hi })
    else {
      growing = { lo, hi, loC: lo === hi, hiC: lo === hi }
      pieces.push(growing)
    }
  }
  return pieces
}
