import { tgRunButton, tgSlider } from '../../../kit/frames/tool-parts.ts'
import { formatFixed } from './format.ts'

export interface SimClockOptions {
  /** Advances the model; always by exactly `dt`. */
  step(dt: number): void
  /** Draws the state, once in each frame. */
  render(): void
  /** Writes the numbers that a person reads: ten times in a real second, and at a pause. */
  readouts?(): void
  /** It has started or paused, whoever asked for that. */
  onToggle?(running: boolean): void
  /** What the button says while paused. */
  playLabel?: string
  /** In seconds. */
  dt?: number
}

/** Runs a model in fixed steps, whatever the screen's rate. It starts paused. */
export interface SimClock {
  play(): void
  /** From inside `step` or `render`, the frame is still finished. */
  pause(): void
  toggle(): void
  /** While a cause holds it, a clock that plays rests, and then goes on. */
  hold(cause: unknown, holds: boolean): void
  /** False also while it rests. */
  running(): boolean
  playBtn: HTMLButtonElement
  speedSl: HTMLElement
  destroy(): void
}

export function createSimClock({
  step,
  render,
  readouts,
  onToggle,
  playLabel = 'Iniciar',
  dt = 1 / 240,
}: SimClockOptions): SimClock {
  /** What the user wants, or a tab for him. */
  let plays = false
  const causes = new Set<unknown>()
  let isRunning = false
  let speed = 1
  let request = 0
  let previous = 0
  let lastRead = 0
  /** Simulated time that is not stepped yet. */
  let due = 0

  function frame(now: number) {
    request = 0
    // A frame's stamp can lie before the moment of `play`.
    due += Math.min(LONGEST_FRAME_S, Math.max(0, now - previous) / 1000) * speed
    previous = now
    for (let steps = 0; due >= dt && steps < MOST_STEPS; steps++, due -= dt) step(dt)
    render()
    if (!isRunning || now - lastRead >= READOUT_MS) {
      lastRead = now
      readouts?.()
    }
    if (isRunning) request ||= requestAnimationFrame(frame)
  }

  function update() {
    const runs = plays && !causes.size
    if (runs === isRunning) return
    isRunning = runs
    cancelAnimationFrame(request)
    request = 0
    if (runs) {
      previous = performance.now()
      due = 0
      request = requestAnimationFrame(frame)
    } else readouts?.()
    onToggle?.(runs)
  }

  function setPlaying(next: boolean) {
    if (next !== plays) playBtn.set(next)
    plays = next
    update()
  }
  const pause = () => setPlaying(false)
  const toggle = () => setPlaying(!plays)
  const playBtn = tgRunButton(playLabel, toggle)
  const setSpeed = (factor: number) => {
    speed = factor
  }
  return {
    play: () => setPlaying(true),
    pause,
    toggle,
    hold(cause, holds) {
      causes[holds ? 'add' : 'delete'](cause)
      update()
    },
    running: () => isRunning,
    playBtn,
    speedSl: tgSlider('velocidad', 1, 0.1, 3, 0.1, setSpeed, (factor) => `${formatFixed(factor, 1)}×`),
    destroy: pause,
  }
}

/** After a freeze of the page, the model does not run to catch up. */
const LONGEST_FRAME_S = 0.1
const MOST_STEPS = 4000
const READOUT_MS = 100
