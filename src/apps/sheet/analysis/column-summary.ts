import { percentile } from '../../../domain/statistics/descriptive/quartiles.ts'
import { extent, listSum, type Numbers, sampleSummary } from '../../../domain/statistics/lists.ts'
import { studentFactor } from '../functions/laboratory.ts'

/** Repeated readings of one thing, at least one. `u` is the standard uncertainty of their mean and `U` that at 95 %. */
export function columnSummary(readings: Numbers) {
  const { n, mean, sd: s } = sampleSummary(readings)
  const [min, max] = extent(readings)
  const [u, t] = [s / Math.sqrt(n), studentFactor(n - 1)]
  return { n, sum: listSum(readings), mean, median: percentile(readings, 50), s, u, t, U: t * u, min, max }
}
