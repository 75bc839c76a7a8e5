/**
 * Where an uncertainty comes from: a weighted sum of independent sources, to first order. It is kept as the steps that
 * made it and multiplied out only when it is asked for, so that a mean of a thousand measures can enter a thousand
 * formulas without being copied into each. Null is no uncertainty.
 */
export type Contributions = Step | null

/** A source, or k₁·a + k₂·b. */
class Step {
  // What `forEachSource` notes on its way; in a table of its own they would make it five times slower.
  /** The steps that are made of this one and have yet to pass their weight on. */
  waiting = 0
  weight = 0
  /** The weight as it would be if nothing cancelled. */
  gross = 0

  constructor(
    readonly source: { id: string; size: number } | null,
    readonly a: Contributions = null,
    readonly k1 = 0,
    readonly b: Contributions = null,
    readonly k2 = 0,
  ) {}
}

/** An uncertainty of its own, in SI units. */
export function sourceContribution(id: string, size: number): Contributions {
  return size ? new Step({ id, size }) : null
}

/** k₁·a + k₂·b; in a propagation, the coefficients are the partial derivatives. */
export function combineContributions(
  a: Contributions,
  k1: number,
  b: Contributions = null,
  k2 = 0,
): Contributions {
  return a || b ? new Step(null, a, k1, b, k2) : null
}

/** Tells the signed contribution of each source. One that enters twice is added up, and left out when it cancels. */
export function forEachSource(root: Contributions, visit: (id: string, contribution: number) => void): void {
  const stack: Step[] = []
  const reach = (step: Contributions) => {
    if (!step || step.waiting++) return
    step.weight = step.gross = 0
    stack.push(step)
  }
  reach(root)
  for (let step = stack.pop(); step; step = stack.pop()) {
    reach(step.a)
    reach(step.b)
  }

  const pass = (step: Contributions, weight: number) => {
    if (!step) return
    step.weight += weight
    step.gross += Math.abs(weight)
    if (--step.waiting === 0) stack.push(step)
  }
  pass(root, 1)
  for (let step = stack.pop(); step; step = stack.pop()) {
    const weight = Math.abs(step.weight) < 1e-14 * step.gross ? 0 : step.weight
    if (step.source && weight !== 0) visit(step.source.id, weight * step.source.size)
    pass(step.a, weight * step.k1)
    pass(step.b, weight * step.k2)
  }
}
