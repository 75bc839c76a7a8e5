type OfX = (x: number) => number

/** Makes a function give up when the time is over. */
export type Timed = (f: OfX) => OfX

/**
 * Runs a computation that cannot pause; null when a function that it has `timed` is too slow for the page. A cheap
 * function is never stopped: the methods bound their own work, and a busy device must give the same answers.
 */
export function withinTime<Result>(compute: (timed: Timed) => Result, ms = 120): Result | null {
  const deadline = performance.now() + ms
  try {
    return compute((f) => {
      let [calls, isCheap] = [0, false]
      return (x) => {
        if (!isCheap && ++calls % 16 === 0 && performance.now() > deadline) {
          isCheap = [1, 2, 3].some(() => isQuick(f, x))
          if (!isCheap) throw TIME_IS_OVER
        }
        return f(x)
      }
    })
  } catch (thrown) {
    if (thrown === TIME_IS_OVER) return null
    throw thrown
  }
}

export const TOO_COSTLY = 'El cálculo es demasiado costoso con esta expresión.'

const TIME_IS_OVER = Symbol()

/** Five hundred values in a millisecond. */
function isQuick(f: OfX, x: number): boolean {
  const end = performance.now() + 1
  for (let call = 0; call < 500; call++) {
    f(x)
    if (call % 10 === 0 && performance.now() > end) return false
  }
  return true
}
