/**
 * Long computations that leave the page free. They are written as generators that pause now and then; a caller runs
 * one to its end at once, or in slices between which the page answers.
 */

export function runAtOnce<Result>(work: Generator<void, Result>): Result {
  for (;;) {
    const { done, value } = work.next()
    if (done) return value
  }
}

/** Rejects with the signal's reason when it is aborted. */
export async function runInSlices<Result>(
  work: Generator<void, Result>,
  signal?: AbortSignal,
): Promise<Result> {
  for (;;) {
    signal?.throwIfAborted()
    const end = performance.now() + SLICE_MS
    while (performance.now() < end) {
      const { done, value } = work.next()
      if (done) return value
    }
    await new Promise((resolve) => setTimeout(resolve))
  }
}

const SLICE_MS = 12
