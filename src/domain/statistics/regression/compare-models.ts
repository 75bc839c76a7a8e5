import { listSum } from '../lists.ts'
import { StatsError } from '../stats-error.ts'
import { type FitResult, fitModel } from './fit-model.ts'
import { RegressionModelTable } from './models.ts'
import type { FitOptions } from './solve-model.ts'

export interface ModelComparison {
  /** The best first. */
  ranked: FitResult[]
  failed: { name: string; error: string }[]
}

/** Fits every model and ranks them by Akaike's criterion. */
export function compareModels(
  xs: readonly unknown[],
  ys: readonly unknown[],
  options: FitOptions = {},
): ModelComparison {
  const ranked: FitResult[] = []
  const failed: ModelComparison['failed'] = []
  for (const { id, name } of Object.values(RegressionModelTable)) {
    try {
      ranked.push(fitModel(id, xs, ys, options))
    } catch (error) {
      if (!(error instanceof StatsError)) throw error
      failed.push({ name, error: error.message })
    }
  }
  return { ranked: ranked.sort((one, other) => rankOf(one) - rankOf(other)), failed }
}

/**
 * Among curves that pass through every point, rounding noise must not choose: they count as equally close, and the
 * fewest parameters win. A curve that had to pass through them proves nothing and comes last.
 */
function rankOf({ df, n, p, sse, y }: FitResult): number {
  if (df <= 0) return Number.MAX_VALUE
  const noise = 1e-24 * listSum(y, (value) => value * value) || Number.MIN_VALUE
  return n * Math.log(Math.max(sse, noise) / n) + 2 * p
}
