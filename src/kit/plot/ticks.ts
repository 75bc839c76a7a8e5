import { writeNumber } from '../../engines/text/write-number.ts'
import type { Viewport } from './viewport.ts'

/** Where the marks of an axis lie, in world units. */
export interface TickSpec {
  /** From one major mark to the next. */
  step: number
  minorStep: number
  /** Minor divisions of one major step. */
  minorCount: number
  majors: number[]
  /** Those between the majors only. */
  minors: number[]
  /** Whether the step is a multiple of π. */
  pi: boolean
}

/**
 * The marks between `min` and `max` at a step of 1, 2 or 5 times a power of ten (with `pi`, a simple part or multiple
 * of π) about `targetPx` pixels long. More than `maxCount` marks are none.
 */
export function makeTicks(
  min: number,
  max: number,
  pxPerUnit: number,
  { targetPx = 80, pi = false, maxCount = 2000 } = {},
): TickSpec {
  const wanted = targetPx / pxPerUnit
  const piStep = pi ? piStepFor(wanted) : undefined
  const { step, mantissa } = piStep ?? niceStep(wanted)
  const minorCount = piStep?.minorCount ?? minorCountFor(mantissa)
  const minorStep = step / minorCount
  return {
    step,
    minorStep,
    minorCount,
    majors: wholeMultiples(min, max, step, maxCount).map((k) => k * step),
    minors: wholeMultiples(min, max, minorStep, 5 * maxCount)
      .filter((k) => k % minorCount !== 0)
      .map((k) => k * minorStep),
    pi: piStep !== undefined,
  }
}

/** The marks of the y axis. A low graph may have room for no number but its 0, which tells no scale: it takes finer ones. */
export function upwardTicks(vp: Viewport, targetPx: number, letter = 'y'): TickSpec {
  const highest = letter ? 26 : 10
  const ticks = (part: number) => makeTicks(vp.ymin, vp.ymax, vp.sy, { targetPx: targetPx / part })
  const isTold = (value: number) =>
    value && vp.toScreenY(value) > highest && vp.toScreenY(value) < vp.height - 9
  // With one scale for both axes, the numbers of the other one tell it.
  const finer = vp.sx === vp.sy ? [] : [1, 2, 3].map(ticks)
  return finer.find(({ majors }) => majors.some(isTold)) ?? ticks(1)
}

/** The smallest 1, 2 or 5 times a power of ten that is not below the span. */
export function niceStep(span: number): { step: number; mantissa: 1 | 2 | 5; exp: number } {
  if (!(span > 0 && span < Number.POSITIVE_INFINITY)) return { step: 1, mantissa: 1, exp: 0 }
  const exp = Math.floor(Math.log10(span))
  const ratio = span / powerOfTen(exp)
  for (const mantissa of [1, 2, 5] as const) {
    if (ratio <= mantissa + 1e-9) return { step: mantissa * powerOfTen(exp), mantissa, exp }
  }
  return { step: powerOfTen(exp + 1), mantissa: 1, exp: exp + 1 }
}

function minorCountFor(mantissa: number): 4 | 5 {
  return mantissa === 2 ? 4 : 5
}

/** A number at the precision of its axis, with a true minus sign: −2.5, 1.5·10⁶, 10⁻⁵. */
export function formatTick(value: number, step?: number): string {
  if (!Number.isFinite(value)) return ''
  const size = Math.abs(value)
  if (size === 0 || (step && size < step / 2)) return '0'
  const exponent = Math.floor(Math.log10(size))
  const own = step ? 1 + exponent - Math.floor(Math.log10(step) + 1e-9) : 6
  const digits = exponent < 6 ? Math.max(own, exponent + 1) : own
  const { text } = writeNumber(value, { digits, full: [-4, 6] })
  return text.replace(/(?<!\d)1×/, '').replace('×', '·')
}

/** For a drawing whose other numbers have decimal commas. */
export const formatCommaTick = (value: number, step?: number): string =>
  formatTick(value, step).replace('.', ',')

/** A multiple of π as one writes it: π/2, −3π/4, 2π. What is none is written as a number. */
export function formatPiTick(value: number, step?: number): string {
  if (!Number.isFinite(value)) return ''
  const turns = value / Math.PI
  if (Math.abs(turns) < 1e-9) return '0'
  for (const denominator of [1, 2, 3, 4, 6, 12]) {
    const numerator = Math.round(Math.abs(turns * denominator))
    if (numerator === 0 || Math.abs(Math.abs(turns * denominator) - numerator) >= 1e-6) continue
    // The first denominator that fits is the smallest one, so the fraction is in its lowest terms.
    const over = denominator === 1 ? '' : `/${denominator}`
    return `${turns < 0 ? '−' : ''}${numerator === 1 ? '' : numerator}π${over}`
  }
  return formatTick(value, step)
}

/** A coordinate to half a pixel, at a zoom of `pxPerUnit`. */
export function formatAtScale(value: number, pxPerUnit: number): string {
  if (!Number.isFinite(value)) return '—'
  const half = 0.5 / Math.max(pxPerUnit, 1e-300)
  return Math.abs(value) < half ? '0' : formatTick(value, half)
}

/** A value of a function: to half a pixel, and to three digits at least. It is 0 only where `rounding` can explain it. */
export function formatValueAtScale(value: number, pxPerUnit: number, rounding: number): string {
  if (!Number.isFinite(value)) return '—'
  return formatTick(value, Math.max(rounding, Math.min(0.5 / pxPerUnit, Math.abs(value) / 100)))
}

/** The parts and multiples of π that serve as steps, with their minor divisions. */
const PI_STEPS = [
  [1 / 12, 2],
  [1 / 6, 2],
  [1 / 4, 3],
  [1 / 2, 4],
  [1, 4],
  [2, 4],
  [5, 5],
  [10, 5],
  [20, 4],
  [50, 5],
  [100, 5],
] as const

function piStepFor(wanted: number) {
  const row = PI_STEPS.find(([part]) => part * Math.PI >= wanted - 1e-12)
  if (!row || wanted < Math.PI / 24) return undefined
  return { step: row[0] * Math.PI, minorCount: row[1], mantissa: 1 }
}

/** Counted in whole numbers, and none where they are too large to be counted one by one. */
function wholeMultiples(min: number, max: number, step: number, limit: number): number[] {
  const first = Math.ceil(min / step - 1e-9)
  const last = Math.floor(max / step + 1e-9)
  const count = last - first + 1
  if (!(count > 0 && count <= limit && Math.abs(first) + count < 2 ** 52)) return []
  return Array.from({ length: count }, (_, i) => first + i || 0) // never −0
}

/** 10⁻³ is then exactly the double that is read from 0.001. */
const powerOfTen = (exponent: number) => (exponent >= 0 ? 10 ** exponent : 1 / 10 ** -exponent)
