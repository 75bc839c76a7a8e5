/** Called in every frame with the seconds since the last one, for as long as it answers true. */
export type Ticker = (dt: number) => boolean

/** Runs frames only while something moves or has changed. */
export function createFrameLoop(draw: () => void) {
  const tickers = new Set<Ticker>()
  let [frame, isDue, isPaused] = [0, false, true]
  let before: number | undefined

  function run(now: number) {
    const dt = before === undefined ? 0.016 : Math.min(0.1, (now - before) / 1000)
    for (const ticker of tickers) if (!ticker(dt)) tickers.delete(ticker)
    const mustDraw = isDue
    ;[frame, isDue, before] = [0, false, tickers.size ? now : undefined]
    schedule()
    if (mustDraw) draw()
  }

  function schedule() {
    if (!isPaused && (isDue || tickers.size)) frame ||= requestAnimationFrame(run)
  }

  return {
    request() {
      isDue = true
      schedule()
    },
    /** The answer takes it away again. */
    addTicker(ticker: Ticker): () => void {
      tickers.add(ticker)
      schedule()
      return () => void tickers.delete(ticker)
    },
    isPaused: () => isPaused,
    /** It begins paused. What is asked for meanwhile waits. */
    setPaused(paused: boolean) {
      cancelAnimationFrame(frame)
      ;[frame, isPaused, before] = [0, paused, undefined]
      schedule()
    },
  }
}
