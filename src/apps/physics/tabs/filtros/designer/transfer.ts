/** A transfer function by its zeros and poles, and what it does at each frequency. Frequencies f are in Hz, ω in rad/s. */
import { bisect } from '../../../../../domain/physics/bisect.ts'
import { demand } from '../../../../../domain/physics/checks.ts'
import { type ComplexNumber, complex } from '../../../../../engines/complex/number.ts'
import type { Roots } from './polynomials.ts'

/** H(s) = k·Π(s − z)/Π(s − p), with no more zeros than poles. */
export interface FilterZpk {
  z: Roots
  p: Roots
  k: number
}

export type FrequencyRange = readonly [lowest: number, highest: number]

export const TURN = 2 * Math.PI
export const HALF_POWER_DB = -10 * Math.log10(2)

/** Zeros and poles take turns, so that sixteen of each do not overflow. */
export const evaluateTransfer = ({ z, p, k }: FilterZpk, s: ComplexNumber): ComplexNumber =>
  p.reduce((value, pole, at) => (z[at] ? value.mul(s.sub(z[at])) : value).div(s.sub(pole)), complex(k))

export const responseAt = (zpk: FilterZpk, f: number) => evaluateTransfer(zpk, complex(0, TURN * f))
export const decibels = (gain: number) => 20 * Math.log10(Math.abs(gain))

/** In dB. The charts ask for it thousands of times, so it builds no complex numbers. */
export function levelAt({ z, p, k }: FilterZpk, f: number): number {
  let gain = k
  for (let at = 0; at < p.length; at++) gain *= (z[at] ? distance(z[at]!, f) : 1) / distance(p[at]!, f)
  return decibels(gain)
}

/** In degrees, as the sum of the factors' angles: it jumps only at a root on the axis, and starts at 180° where H(0) < 0. */
export function unwrappedPhase({ z, p, k }: FilterZpk, f: number): number {
  const angle = ({ re, im }: ComplexNumber) => (re > 0 ? -1 : 1) * Math.atan2(TURN * f - im, Math.abs(re))
  const signs = z.filter(({ re }) => re > 0).length + Number(k < 0)
  return 180 * (signs % 2) + (360 / TURN) * (sum(z, angle) - sum(p, angle))
}

/** −dφ/dω, in seconds. */
export function groupDelay({ z, p }: FilterZpk, f: number): number {
  const delay = ({ re, im }: ComplexNumber) => re && -re / (re * re + (TURN * f - im) ** 2)
  return sum(p, delay) - sum(z, delay)
}

export const poleQuality = (pole: ComplexNumber) => pole.abs() / (2 * Math.abs(pole.re))
export const isLossless = ({ p }: FilterZpk) => p.some(({ re }) => re === 0)

/** The frequencies of the roots away from the origin. */
export const cornersOf = ({ z, p }: FilterZpk) =>
  [...z, ...p].map((root) => root.abs() / TURN).filter(Boolean)

export const logSpace = (fa: number, fb: number, n: number): number[] =>
  Array.from({ length: n }, (_, at) => fa * (fb / fa) ** (at / (n - 1)))

/** Two decades on each side of the reference and one past every corner, out to whole decades. */
export function decadesAround(reference: number, corners: readonly number[]): FrequencyRange {
  const [low, high] = [Math.min(reference / 10, ...corners) / 10, Math.max(reference * 10, ...corners) * 10]
  return [10 ** Math.floor(Math.log10(low) + 1e-9), 10 ** Math.ceil(Math.log10(high) - 1e-9)]
}

/**
 * Ten times as wide as the band, so that its shape shows, and three times as far as the farthest corner; at most a
 * decade on each side. The edges and corners lie about the centre.
 */
export function rangeAboutBand(
  centre: number,
  edges: readonly number[],
  corners: readonly number[],
): FrequencyRange {
  const reach = (frequencies: readonly number[]) =>
    Math.max(1, ...frequencies.map((f) => Math.max(f / centre, centre / f)))
  const ratio = Math.min(10, Math.max(reach(edges) ** 10, reach(corners) ** 3))
  return [centre / ratio, centre * ratio]
}

/** Ascending frequencies that miss nothing: they close in on each complex root, the more the nearer it is to the axis. */
export function frequencyGrid(filters: readonly FilterZpk[], [fa, fb]: FrequencyRange): number[] {
  const near = new Set<number>()
  for (const { re, im } of filters.flatMap(({ z, p }) => [...z, ...p])) {
    if (im <= 0) continue
    const [width, pace] = re ? [Math.abs(re), 0.2] : [1e-9 * im, 0.6]
    for (let step = 0, offset = 0; offset < 0.1 * im; offset = width * Math.sinh(pace * ++step))
      near.add((im - offset) / TURN).add((im + offset) / TURN)
  }
  return [...logSpace(fa, fb, 700), ...[...near].filter((f) => f > fa && f < fb)].sort((a, b) => a - b)
}

/** The curve over a grid, with more points where it bends: what comes to a point between two of the grid keeps its height. */
export function followBends(
  height: (f: number) => number,
  grid: readonly number[],
): [f: number, y: number][] {
  const curve: [f: number, y: number][] = []
  function halve([fa, ya]: [number, number], [fb, yb]: [number, number], times: number) {
    const f = Math.sqrt(fa * fb)
    const y = height(f)
    if (!times || !(Math.abs(2 * y - ya - yb) > 0.2)) return
    halve([fa, ya], [f, y], times - 1)
    curve.push([f, y])
    halve([f, y], [fb, yb], times - 1)
  }
  for (const f of grid) {
    const next: [number, number] = [f, height(f)]
    const last = curve.at(-1)
    if (last) halve(last, next, 16)
    curve.push(next)
  }
  return curve
}

/** Where the response passes through a level in dB, in ascending order. */
export function levelCrossings(zpk: FilterZpk, level: number, range: FrequencyRange): number[] {
  const grid = frequencyGrid([zpk], range)
  const isAbove = (f: number) => !(levelAt(zpk, f) < level)
  const above = grid.map(isAbove)
  return grid.flatMap((f, at) =>
    at && above[at] !== above[at - 1] ? bisect((x) => isAbove(x) === above[at], grid[at - 1]!, f) : [],
  )
}

/** Refuses what the views' doubles cannot carry. */
export function demandComputable(zpk: FilterZpk): void {
  const fits = (root: ComplexNumber) => root.abs() > 1e-15 && root.abs() < 1e18
  demand(
    zpk.p.every(fits) && zpk.z.every((zero) => zero.abs() === 0 || fits(zero)) && Number.isFinite(zpk.k),
    'Con esos valores el filtro no se puede calcular: sus frecuencias son demasiado grandes o demasiado pequeñas.',
  )
}

/** Where a function with one hump between the two ends is greatest. */
export function findSummit(height: (x: number) => number, from: number, to: number): number {
  for (let step = 0; step < 80; step++) {
    const third = (to - from) / 3
    if (height(from + third) < height(to - third)) from += third
    else to -= third
  }
  return (from + to) / 2
}

const distance = ({ re, im }: ComplexNumber, f: number) => Math.sqrt(re * re + (TURN * f - im) ** 2)

const sum = (roots: Roots, term: (root: ComplexNumber) => number) =>
  roots.reduce((total, root) => total + term(root), 0)
