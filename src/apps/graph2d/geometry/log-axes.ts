import { formatTick, type TickSpec } from '../../../kit/plot/ticks.ts'

/** How the plane's real coordinates lie in the view: as they are, or as their logarithms. */
export interface LogAxes {
  active: boolean
  lx: boolean
  ly: boolean
  key: string
  /** Real to view; not finite for what is not positive on a logarithmic axis. */
  fx(x: number): number
  fy(y: number): number
  /** View to real. */
  ix(u: number): number
  iy(v: number): number
}

export function logAxes({ logX: lx, logY: ly }: { logX: boolean; logY: boolean }): LogAxes {
  return {
    active: lx || ly,
    lx,
    ly,
    key: `${lx}|${ly}`,
    fx: lx ? Math.log10 : same,
    fy: ly ? Math.log10 : same,
    ix: lx ? tenTo : same,
    iy: ly ? tenTo : same,
  }
}

/** Pixels per real unit at a value, on an axis that has `scale` pixels per unit of the view. */
export const scaleAt = (value: number, scale: number, isLog: boolean) =>
  isLog ? scale / (value * Math.LN10) : scale

/** The marks of an axis whose coordinate is the exponent of ten: the 1-2-5 series, as far as there is room. */
export function logTicks(min: number, max: number, pxPerDecade: number): TickSpec {
  const [first, last] = [Math.floor(min) - 1, Math.ceil(max) + 1]
  const decades = last - first < 400 ? Array.from({ length: last - first + 1 }, (_, k) => first + k) : []
  const isShown = (place: number) => place >= min && place <= max
  const spec = { step: 1, minorCount: 1, pi: false }
  const series = SERIES.find(({ room }) => pxPerDecade >= room)
  if (!series) {
    const every = [1, 2, 5, 10, 20, 50, 100].find((m) => m * pxPerDecade >= 34) ?? 200
    const shown = decades.filter(isShown)
    return {
      ...spec,
      minorStep: 1,
      majors: shown.filter((k) => k % every === 0),
      minors: shown.filter((k) => k % every),
    }
  }
  const at = (digits: number[]) =>
    decades.flatMap((k) => digits.map((digit) => k + Math.log10(digit))).filter(isShown)
  return { ...spec, minorStep: series.minorStep, majors: at(series.majors), minors: at(series.minors) }
}

export const formatLogTick = (exponent: number) => formatTick(Number(tenTo(exponent).toPrecision(1)))

const same = (value: number) => value
const tenTo = (exponent: number) => 10 ** exponent

const SERIES = [
  { room: 150, majors: [1, 2, 5], minors: [3, 4, 6, 7, 8, 9], minorStep: Math.log10(10 / 9) },
  { room: 110, majors: [1], minors: [2, 3, 4, 5, 6, 7, 8, 9], minorStep: Math.log10(10 / 9) },
  { room: 34, majors: [1], minors: [2, 5], minorStep: Math.log10(2) },
]
