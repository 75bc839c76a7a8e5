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

/** What `make` gives for each item, with a pause after every `most` of them. */
export function* mapInTurns<Item, Made>(
  items: readonly Item[],
  make: (item: Item, index: number) => Made,
  most = 1,
): Generator<void, Made[]> {
  const made: Made[] = []
  for (const [index, item] of items.entries()) {
    made.push(make(item, index))
    if (made.length % most === 0) yield
  }
  return made
}

const SLICE_MS = 12
