import type { Numbers } from '../../../domain/statistics/lists.ts'
import { compareModels, type ModelComparison } from '../../../domain/statistics/regression/compare-models.ts'
import { fitModel } from '../../../domain/statistics/regression/fit-model.ts'
import type { FitOptions } from '../../../domain/statistics/regression/solve-model.ts'
import { StatsError } from '../../../domain/statistics/stats-error.ts'

export interface FitRequest extends FitOptions {
  x: Numbers
  y: Numbers
  model: string
  /** All the models, in the place of that one. */
  compare: boolean
}

/** The fits that were asked for, the best first; there is at least one. */
export function fitPoints({ x, y, model, compare, ...options }: FitRequest): ModelComparison {
  if (!compare) return { ranked: [fitModel(model, x, y, options)], failed: [] }
  const comparison = compareModels(x, y, options)
  if (!comparison.ranked.length) throw new StatsError(comparison.failed[0]!.error)
  return comparison
}
