import { clamp } from '../../engines/numeric/clamp.ts'
// Time here is a fraction of the chapter: `p` is now, and `k.b(beat, fraction)` gives the instants to compare it with.
import type { SceneCues } from '../chapter.ts'

export const vtClamp = (x: number, lo = 0, hi = 1): number => clamp(x, lo, hi)
export const vtLerp = (a: number, b: number, t: number): number => a + (b - a) * t

/** From 0 to 1, starting and ending at rest. */
export function vtEase(t: number): number {
  const x = vtClamp(t)
  return x * x * (3 - 2 * x)
}

/** 0 up to `t0`, 1 from `t1`, at an even pace between: for typing and counting. */
export function vtLinearRamp(p: number, t0: number, t1: number): number {
  return p >= t1 ? 1 : p <= t0 ? 0 : (p - t0) / (t1 - t0)
}

/** 0 up to `t0`, 1 from `t1`, eased: for whatever appears or moves. */
export const vtRamp = (p: number, t0: number, t1: number): number => vtEase(vtLinearRamp(p, t0, t1))

/** Up to 1 and back to 0 between `t0` and `t1`. */
const vtBump = (p: number, t0: number, t1: number): number =>
  vtEase(1 - Math.abs(2 * vtLinearRamp(p, t0, t1) - 1))

/** 1 from `t0` to `t1`, fading in before and out after. */
export const vtSpan = (p: number, t0: number, t1: number, fade = 0.008): number =>
  vtRamp(p, t0 - fade, t0) * (1 - vtRamp(p, t1, t1 + fade))

/** The opacity of what belongs to the beats from `first` to before `until`, or to the end. Neighbours never overlap. */
export function vtBeatWindow(p: number, k: SceneCues, first: number, until = k.beats): number {
  const fade = 0.25 / k.dur
  const gone = until < k.beats ? vtRamp(p, k.b(until) - fade, k.b(until)) : 0
  return vtRamp(p, k.b(first), k.b(first) + fade) * (1 - gone)
}

/** The `click` of a pointer: from 0 to 1 during `dur`, and −1 outside. */
const vtTapPulse = (p: number, t0: number, dur: number): number =>
  p >= t0 && p <= t0 + dur ? (p - t0) / dur : -1

/** About half a second of a chapter. */
const TAP = 0.014

/** The `click` of a pointer that taps at each of these times. */
export function vtTapAt(p: number, times: readonly number[]): number {
  return vtTapPulse(p, Math.max(...times.filter((time) => time <= p)), TAP)
}

/** The values between the two rows `[time, ...values]` around `p`, eased; before the first and after the last, theirs. */
export function vtKeyframes<Values extends number[]>(
  p: number,
  frames: readonly (readonly [number, ...Values])[],
): Values {
  const i = latestRow(p, frames)
  const [t0, ...from] = frames[i]!
  const [t1, ...to] = frames[i + 1] ?? frames[i]!
  return from.map((value, j) => vtLerp(value, to[j]!, vtRamp(p, t0, t1))) as Values
}

/** A value that changes in steps: `p` is how far the change from `prev` to `v` has come. */
export interface StepState<T> {
  v: T
  prev: T
  p: number
}

export function vtStepSchedule<T>(
  p: number,
  steps: readonly (readonly [time: number, value: T])[],
  transition = 0.01,
): StepState<T> {
  const i = latestRow(p, steps)
  const [time, v] = steps[i]!
  return i ? { v, prev: steps[i - 1]![1], p: vtLinearRamp(p, time, time + transition) } : { v, prev: v, p: 1 }
}

/** Where a pointer is that reaches each `[time, x, y]` at its time; with `glide`, it waits and moves only that long. */
export function vtPointerPath(
  p: number,
  path: readonly (readonly [time: number, x: number, y: number])[],
  glide = 1,
): [x: number, y: number] {
  const i = latestRow(p, path)
  const [t0, x0, y0] = path[i]!
  const [t1, x1, y1] = path[i + 1] ?? path[i]!
  const way = vtRamp(p, Math.max(t0, t1 - glide), t1)
  return [vtLerp(x0, x1, way), vtLerp(y0, y1, way)]
}

/** What has been typed of a text between `t0` and `t1`. */
export function vtTypedText(p: number, t0: number, t1: number, text: string): string {
  const letters = [...text]
  return letters.slice(0, Math.floor(letters.length * vtLinearRamp(p, t0, t1))).join('')
}

export type SceneTime = ReturnType<typeof sceneTime>

/** The functions above, told in beats and fractions of a beat: `t.ramp(2, 0.4, 0.5)` rises in the middle of beat 2. */
export function sceneTime(p: number, k: SceneCues) {
  return {
    p,
    k,
    /** Seconds into the chapter, for what blinks and pulses. */
    lt: p * k.dur,
    /** The beat that runs now. */
    beat: Array.from({ length: k.beats }, (_, i) => i).findLast((i) => p >= k.b(i)) ?? 0,
    /** An instant, for schedules and paths. */
    at: k.b,
    after: (beat: number, frac = 0) => p >= k.b(beat, frac),
    during: (beat: number, from: number, to: number) => p >= k.b(beat, from) && p < k.b(beat, to),
    ramp: (beat: number, from: number, to: number) => vtRamp(p, k.b(beat, from), k.b(beat, to)),
    /** A ramp told by its start and its length. */
    cue: (beat: number, from: number, span = 0.08) => vtRamp(p, k.b(beat, from), k.b(beat, from + span)),
    linear: (beat: number, from: number, to: number) => vtLinearRamp(p, k.b(beat, from), k.b(beat, to)),
    bump: (beat: number, from: number, to: number) => vtBump(p, k.b(beat, from), k.b(beat, to)),
    span: (beat: number, from: number, to: number) => vtSpan(p, k.b(beat, from), k.b(beat, to)),
    window: (first: number, until?: number) => vtBeatWindow(p, k, first, until),
    tap: (beat: number, frac: number) => vtTapPulse(p, k.b(beat, frac), TAP),
    typed: (beat: number, from: number, to: number, text: string) =>
      vtTypedText(p, k.b(beat, from), k.b(beat, to), text),
  }
}

function latestRow(p: number, rows: readonly (readonly [number, ...unknown[]])[]): number {
  return Math.max(
    0,
    rows.findLastIndex(([time]) => time <= p),
  )
}
