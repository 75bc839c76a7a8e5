/**
 * Where an uncertainty comes from: a weighted sum of independent sources, to first order. It is kept as the steps that
 * made it and multiplied out only when it is asked for, so that a mean of a thousand measures can enter a thousand
 * formulas without being copied into each. Null is no uncertainty.
 */
export type Contributions = Step | null

interface Step {
  /** A step is younger than all that it is made of. */
  readonly born: number
  readonly source?: { id: string; size: number }
  readonly terms: readonly { k: number; of: Step }[]
}

let steps = 0

/** An uncertainty of its own, in SI units. */
export function sourceContribution(id: string, size: number): Contributions {
  return size ? { born: steps++, source: { id, size }, terms: [] } : null
}

/** k₁·a + k₂·b; in a propagation, the coefficients are the partial derivatives. */
export function combineContributions(
  a: Contributions,
  k1: number,
  b: Contributions = null,
  k2 = 0,
): Contributions {
  if (!a && !b) return null
  const terms = a ? [{ k: k1, of: a }] : []
  if (b) terms.push({ k: k2, of: b })
  return { born: steps++, terms }
}

/** The signed contribution of each source. One that enters twice is added up, and left out when it cancels. */
export function contributionsBySource(root: Contributions): Map<string, number> {
  const sizes = new Map<string, number>()
  if (!root) return sizes
  const weights = new Map([[root, { sum: 1, gross: 1 }]])
  for (const { terms } of weights.keys()) {
    for (const { of } of terms) if (!weights.has(of)) weights.set(of, { sum: 0, gross: 0 })
  }
  for (const [{ source, terms }, { sum, gross }] of [...weights].sort(([a], [b]) => b.born - a.born)) {
    if (Number.isFinite(sum) && Math.abs(sum) <= 1e-14 * gross) continue
    if (source) sizes.set(source.id, sum * source.size)
    for (const { k, of } of terms) {
      const weight = weights.get(of)!
      weight.sum += sum * k
      weight.gross += Math.abs(sum * k)
    }
  }
  return sizes
}
