/*
 * Joins the discrete and continuous tables into one list and finds a distribution in it by id.
 */
import { ContinuousDistributionTable } from './continuous.ts'
import { DiscreteDistributionTable } from './discrete.ts'
import type { DistributionSpec } from './distribution.ts'

/** Every distribution, the discrete ones first: the order of selectors. */
export const distributionList: readonly DistributionSpec[] = [
  ...Object.values(DiscreteDistributionTable),
  ...Object.values(ContinuousDistributionTable),
]

/**
 * An unknown id throws, so callers never receive undefined.
 */
export function getDistribution(id: string): DistributionSpec {
  const found = distributionList.find((spec) => spec.id === id)
  if (!found) throw new Error(`No hay ninguna distribución «${id}».`)
  return found
}
