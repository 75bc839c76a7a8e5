import { logGamma } from '../functions/gamma.ts'
import { listSum, type Numbers } from '../lists.ts'
import { StatsError } from '../stats-error.ts'

/** The probability that categories with these probabilities turn up exactly so often. */
export function multinomialProbability(counts: Numbers, probabilities: Numbers): number {
  if (!counts.length || counts.length !== probabilities.length) {
    throw new StatsError('Hacen falta tantas probabilidades como conteos.')
  }
  if (!counts.every((count) => Number.isInteger(count) && count >= 0)) {
    throw new StatsError('Los conteos deben ser enteros no negativos.')
  }
  if (!probabilities.every((p) => p >= 0 && p <= 1)) {
    throw new StatsError('Cada probabilidad debe estar entre 0 y 1.')
  }
  const sum = listSum(probabilities)
  if (Math.abs(sum - 1) > 1e-9) throw new StatsError(`Las probabilidades deben sumar 1 (suman ${sum}).`)

  // A category that never turned up adds nothing, though its probability be 0.
  const terms = counts.map((k, i) => (k ? k * Math.log(probabilities[i]!) - logGamma(k + 1) : 0))
  return Math.exp(logGamma(listSum(counts) + 1) + listSum(terms))
}
