/** Work of which only the newest request counts: an answer belongs to the input that asked for it. */
export interface Latest {
  /**
   * Cancels the run before it and starts `work`. What that gives goes to `show` and what it throws to `fail`, unless
   * it has been cancelled by then. Long work hands the signal on: `(signal) => runInSlices(search(n), signal)`.
   */
  run<Result>(
    work: (signal: AbortSignal) => Result | Promise<Result>,
    show: (result: Result) => void,
    fail: (error: Error) => void,
  ): Promise<void>
  /** For when the input has changed, and for a tab's `onHide`. */
  cancel(): void
}

export function createLatest(): Latest {
  let current: AbortController | undefined
  const cancel = () => current?.abort()
  return {
    cancel,
    async run(work, show, fail) {
      cancel()
      current = new AbortController()
      const { signal } = current
      try {
        const result = await work(signal)
        if (!signal.aborted) show(result)
      } catch (error) {
        if (!signal.aborted) fail(error instanceof Error ? error : new Error(String(error)))
      }
    },
  }
}
