export interface Solver<Request, Answer> {
  /** The signal ends the work itself, wherever it is. */
  solve(request: Request, signal: AbortSignal): Promise<Answer>
  dispose(): void
}

/** Computes on another thread, which `start` makes. A worker that has answered is kept for the next request. */
export function createSolver<Request, Answer>(start: () => Worker): Solver<Request, Answer> {
  let idle: Worker | undefined
  return {
    solve: (request, signal) =>
      new Promise((resolve, reject) => {
        const worker = idle ?? start()
        idle = undefined
        const end = (reason: Error) => {
          worker.onmessage = null
          worker.terminate()
          reject(reason)
        }
        signal.onabort = () => end(signal.reason)
        worker.onerror = () => end(new Error('No se pudo completar el cálculo.'))
        worker.onmessage = ({ data }: MessageEvent<Answer>) => {
          signal.onabort = null
          idle = worker
          resolve(data)
        }
        worker.postMessage(request)
      }),
    dispose: () => idle?.terminate(),
  }
}
