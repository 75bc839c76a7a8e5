import type { ModelComparison } from '../../../domain/statistics/regression/compare-models.ts'
import type { FitData } from '../../../domain/statistics/regression/fit-model.ts'
import { type FitRequest, fitPoints } from './fitting.ts'

export type WorkerAnswer = { ranked: FitData[]; failed: ModelComparison['failed'] } | { error: string }

/** Only the best fit is drawn point by point: copying the lists of the others would hold up the page. */
const NO_POINTS = { x: [], y: [], fitted: [], residuals: [], stdResiduals: [], leverage: [], outliers: [] }

self.onmessage = ({ data }: MessageEvent<FitRequest>) => self.postMessage(answerTo(data))

function answerTo(request: FitRequest): WorkerAnswer {
  try {
    const { ranked, failed } = fitPoints(request)
    return {
      ranked: ranked.map(({ f, predict, ...fit }, rank) => (rank ? { ...fit, ...NO_POINTS } : fit)),
      failed,
    }
  } catch (error) {
    return { error: (error as Error).message }
  }
}
