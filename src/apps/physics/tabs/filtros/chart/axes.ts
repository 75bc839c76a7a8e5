import {
  formatDecimal,
  formatEngineering,
} from '../../../../../domain/physics/electricity/electric-values.ts'
import { makeTicks } from '../../../../../kit/plot/ticks.ts'
import type { Axis, ChartSpec } from './spec.ts'

/** What is in view of the x axis, whose own range runs from 0 to 1. */
export type Stretch = readonly [from: number, to: number]
export const WHOLE: Stretch = [0, 1]

/** Zoomed in by `factor` about a part of itself, and moved on by `shift` times its width; always within bounds. */
export function zoomed([from, to]: Stretch, about: number, factor: number, shift = 0): Stretch {
  const width = Math.max(1e-5, Math.min(3, (to - from) / factor))
  const start = Math.max(-1, Math.min(2 - width, from + about * (to - from - width) + shift * width))
  return [start, start + width]
}

/** The value at a part of the stretch. */
export function valueAt({ min, max, log }: ChartSpec['x'], [from, to]: Stretch, part: number): number {
  const along = from + part * (to - from)
  return log ? min * (max / min) ** along : min + along * (max - min)
}

/** On the lowest phones the curve needs the rows of the axes' names. */
export const hasAxisNames = ({ height }: { height: number }): boolean => height >= 130

export function plotArea(size: { width: number; height: number }, spec?: ChartSpec) {
  const [left, top, below] = hasAxisNames(size) ? [44, 20, 34] : [44, 7, 19]
  return { left, top, width: size.width - left - (spec?.y2 ? 34 : 12), height: size.height - top - below }
}

export interface Ticks {
  majors: number[]
  minors: number[]
  /** Those that get a number. */
  labelled: number[]
  format(value: number): string
}

export function linearTicks(
  { min, max, unit = 1 }: Omit<Axis, 'titulo'>,
  px: number,
  targetPx: number,
): Ticks {
  const { majors, minors } = makeTicks(min, max, px / (max - min), { targetPx })
  return { majors, minors, labelled: majors, format: (value) => formatDecimal(value / unit, 8) }
}

export function logTicks(min: number, max: number, px: number): Ticks {
  const format = (f: number) => formatEngineering(f, '', 8).replace(' ', '')
  const span = Math.log10(max / min)
  if (span < 0.4) return { ...linearTicks({ min, max }, px, 60), format }
  const first = Math.floor(Math.log10(min) + 1e-9)
  const decades = Array.from({ length: Math.ceil(span) + 2 }, (_, at) => 10 ** (first + at))
  const inView = (values: number[]) => values.filter((f) => f >= min * (1 - 1e-9) && f <= max * (1 + 1e-9))
  const multiples = (...digits: number[]) =>
    inView(decades.flatMap((decade) => digits.map((digit) => digit * decade)))
  const stride = Math.ceil((span * 40) / px)
  const majors = inView(decades.filter((_, at) => at % stride === 0))
  return {
    majors,
    minors: stride > 2 ? multiples(1) : multiples(1, 2, 3, 4, 5, 6, 7, 8, 9),
    labelled: span * 110 < px ? multiples(1, 2, 5) : majors,
    format,
  }
}

export function phaseTicks({ min, max }: Axis, px: number): Ticks {
  const step = [15, 30, 45, 90, 180, 360].find((degrees) => ((max - min) / degrees) * 22 <= px) ?? 720
  const first = Math.ceil(min / step)
  const majors = Array.from({ length: Math.floor(max / step) - first + 1 }, (_, at) => (first + at) * step)
  return { majors, minors: [], labelled: majors, format: (value) => `${formatDecimal(value)}°` }
}
