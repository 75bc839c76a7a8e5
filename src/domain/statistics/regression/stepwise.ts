/*
 * Searches for the subset of predictors with the lowest AIC, starting from the full model. The
 * incomplete rows are dropped once, before the search, so every candidate is scored on the same
 * rows and the AIC values can be compared. Each round scores all models one predictor away and
 * moves to the best of them; the winner is then refitted in full.
 */
import { listSum, type Numbers, sumOfSquares } from '../lists.ts'
import { StatsError } from '../stats-error.ts'
import {
  aicOf,
  completeData,
  type MultipleRegressionOptions,
  type MultipleRegressionResult,
  multipleRegression,
  olsFit,
  predictorNames,
} from './multiple-regression.ts'

export interface StepwiseResult {
  steps: {
    action: string
    aic: number
    /** The predictors in the model after the step. */
    vars: string[]
  }[]
  /** Null when no predictor is left. */
  final: MultipleRegressionResult | null
  vars: string[]
}

/** Starts with every predictor, and removes or adds one as long as Akaike's criterion falls. */
export function stepwiseAic(
  response: readonly unknown[],
  predictors: readonly (readonly unknown[])[],
  options: MultipleRegressionOptions = {},
): StepwiseResult {
  const k = predictors.length
  const names = predictorNames(k, options.names)
  const { y, columns } = completeData(response, predictors)
  if (y.length < k + 2) {
    throw new StatsError(
      `Hacen falta al menos ${k + 2} filas completas para el modelo completo; hay ${y.length}.`,
    )
  }
  // Models are lists of column indices; names are looked up just for the report.
  const namesOf = (model: Numbers) => model.map((j) => names[j]!)

  let model = columns.map((_, j) => j)
  let aic = aicOfModel(y, columns, model)
  const steps = [{ action: 'Modelo inicial (completo)', aic, vars: namesOf(model) }]
  // Each accepted step lowers the AIC, so no model can come back; the cap, 16 rounds for 3
  // predictors, is a second guard.
  for (let round = 0; round < 4 * k + 4; round++) {
    const removals = model.map((j) => ({ action: `− ${names[j]}`, next: model.filter((i) => i !== j) }))
    const additions = columns.flatMap((_, j) =>
      model.includes(j) ? [] : [{ action: `+ ${names[j]}`, next: [...model, j].sort((a, b) => a - b) }],
    )
    const candidates = [...removals, ...additions].map((candidate) => ({
      ...candidate,
      aic: aicOfModel(y, columns, candidate.next),
    }))
    if (!candidates.length) break
    const best = candidates.reduce((least, candidate) => (candidate.aic < least.aic ? candidate : least))
    // The margin keeps rounding differences from counting as progress. From a starting AIC of
    // Infinity, any finite candidate passes.
    if (!(best.aic < aic - 1e-10)) break
    model = best.next
    aic = best.aic
    steps.push({ action: best.action, aic, vars: namesOf(model) })
  }

  const vars = namesOf(model)
  const chosen = model.map((j) => columns[j]!)
  return {
    steps,
    final: chosen.length ? multipleRegression(y, chosen, { ...options, names: vars }) : null,
    vars,
  }
}

function aicOfModel(y: Numbers, columns: readonly Numbers[], model: Numbers): number {
  // Of models that explain everything, rounding noise must not choose.
  const noise = 1e-24 * listSum(y, (value) => value * value)
  try {
    const chosen = model.map((j) => columns[j]!)
    const sse = chosen.length ? olsFit(y, chosen).sse : sumOfSquares(y)
    return aicOf(y.length, Math.max(sse, noise), model.length + 1)
  } catch (error) {
    // A model that cannot be fitted scores Infinity, so it loses to every finite one instead of
    // ending the search.
    if (error instanceof StatsError) return Infinity
    throw error
  }
}
