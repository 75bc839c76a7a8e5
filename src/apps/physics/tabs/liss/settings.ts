import type { LissajousModel } from '../../../../domain/physics/waves/lissajous.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { ranged, type SettingsOf } from '../../kit/fields.ts'

const isMultiplier = (value: number | null): value is number => value !== null && value > 0 && value <= 20

/** The slider offers whole numbers; any other is typed. */
const multiplier = (initial: number) =>
  Object.assign(saved.between(initial, 0, 20).where(isMultiplier), { min: 1, max: 9, step: 1 })

export const FIELDS = {
  A: ranged(3, 0.5, 4, 0.1),
  B: ranged(3, 0.5, 4, 0.1),
  a: multiplier(3),
  b: multiplier(2),
  /** The ratio as it was last typed, where its numbers alone would read otherwise. */
  razon: saved.text('', 200),
  delta: ranged(0, 0, 360, 1),
  deriva: false,
  vDeriva: ranged(15, 1, 90, 1),
  /** The persistence in seconds; the largest stands for ever. */
  tau: ranged(1.5, 0.2, 6, 0.1),
  completa: true,
  tang: true,
  comps: true,
}

export type LissajousState = SettingsOf<typeof FIELDS>

export const modelOf = ({ A, B, a, b }: LissajousState, degrees: number): LissajousModel => ({
  ...{ A, B, a, b },
  delta: (degrees * Math.PI) / 180,
  omega: Math.PI,
})

/** "3:4", "1,5:2", "√2:1"; a lone number is that to 1. */
export function readRatio(text: string): { a: number; b: number } | null {
  const [a = null, b = 1, ...more] = text.split(':').map((term) => readNumber(term))
  return !more.length && isMultiplier(a) && isMultiplier(b) ? { a, b } : null
}

/** Each side as it was typed, while it still has that value: "√2" written out in digits would be a fraction. */
export function ratioText({ a, b, razon }: LissajousState): string {
  const typed = razon.split(':')
  if (typed.length === 1 && b === 1 && readNumber(razon) === a) return razon
  return [a, b].map((value, at) => (readNumber(typed[at] ?? '') === value ? typed[at] : value)).join(':')
}

export const LissajousPresets: readonly [string, { a: number; b: number; delta: number; igual?: true }][] = [
  ['Recta 1:1', { a: 1, b: 1, delta: 0 }],
  ['Elipse 1:1', { a: 1, b: 1, delta: 45 }],
  ['Circunferencia', { a: 1, b: 1, delta: 90, igual: true }],
  ['Ocho 1:2', { a: 1, b: 2, delta: 0 }],
  ['Parábola 1:2', { a: 1, b: 2, delta: 45 }],
  ['Nudo 3:2', { a: 3, b: 2, delta: 0 }],
  ['Red 3:4', { a: 3, b: 4, delta: 90 }],
  ['Malla 5:4', { a: 5, b: 4, delta: 0 }],
]
