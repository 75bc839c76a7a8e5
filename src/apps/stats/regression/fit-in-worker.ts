/*
 * Starts a module worker for each request and settles one promise from its answer, its failure or
 * the abort signal. Whichever comes first, the worker is terminated.
 */
import type { ModelComparison } from '../../../domain/statistics/regression/compare-models.ts'
import { withCurve } from '../../../domain/statistics/regression/fit-model.ts'
import { StatsError } from '../../../domain/statistics/stats-error.ts'
import type { FitRequest } from './fitting.ts'
import type { WorkerAnswer } from './worker.ts'

/** `fitPoints` on a thread of its own, which the signal ends: comparing the models of a long list takes seconds. */
export function fitInWorker(request: FitRequest, signal: AbortSignal): Promise<ModelComparison> {
  const worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' })
  return new Promise<ModelComparison>((resolve, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason))
    worker.onerror = () => reject(new Error('No se pudo calcular el ajuste.'))
    worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) => {
      // An error arrives as plain data and becomes a `StatsError` again here. Functions cannot be
      // posted between threads, so `withCurve` gives each fit its own back.
      if ('error' in data) reject(new StatsError(data.error))
      else resolve({ ranked: data.ranked.map(withCurve), failed: data.failed })
    }
    worker.postMessage(request)
  }).finally(() => worker.terminate())
}
