export type Stepping = ReturnType<typeof createStepping>

/** A walk through numbered steps, by hand or by a clock. Whoever owns it shows them. */
export function createStepping(on: {
  /** Also called without steps, when they have gone. */
  show(index: number, count: number): void
  playing(isPlaying: boolean): void
  /** The milliseconds of a step. */
  interval(): number
}) {
  let count = 0
  let index = 0
  let timer: ReturnType<typeof setInterval> | undefined

  function show(wanted: number) {
    index = Math.max(0, Math.min(count - 1, wanted))
    on.show(index, count)
  }

  function play() {
    clearInterval(timer)
    timer = setInterval(() => {
      show(index + 1)
      if (index === count - 1) stop()
    }, on.interval())
    on.playing(true)
  }

  function stop() {
    if (timer === undefined) return
    clearInterval(timer)
    timer = undefined
    on.playing(false)
  }

  function jump(wanted: number) {
    stop()
    show(wanted)
  }

  return {
    jump,
    next: () => jump(index + 1),
    prev: () => jump(index - 1),
    stop,
    /** Plays or pauses; from the last step it starts over. */
    toggle() {
      if (count < 2 || timer !== undefined) return stop()
      if (index === count - 1) show(0)
      play()
    },
    /** The interval has changed. */
    retime: () => timer !== undefined && play(),
    /** Stops, and shows the last of so many steps, or the first. */
    load(steps: number, fromStart = false) {
      count = steps
      jump(fromStart ? 0 : steps - 1)
    },
    has: () => count > 0,
    index: () => index,
  }
}
