import type { Numbers } from '../lists.ts'
import type { FitResult } from './fit-model.ts'
import { quadraticForm } from './least-squares.ts'
import { parameterGradient } from './levenberg-marquardt.ts'

/** A quantity computed from a fit's parameters, with the standard error that follows from theirs and their correlation. */
export function propagateToDerived(
  fit: Pick<FitResult, 'values' | 'cov'>,
  g: (params: Numbers) => number,
): { value: number; sigma: number } {
  const gradient = parameterGradient((_, params) => g(params), 0, fit.values)
  const variance = fit.cov ? quadraticForm(fit.cov, gradient) : Number.NaN
  return { value: g(fit.values), sigma: Math.sqrt(Math.max(0, variance)) }
}
