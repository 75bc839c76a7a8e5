/** What a filter does in time, in closed form from its partial fractions. */
import { bisect } from '../../../../../domain/physics/bisect.ts'
import { type ComplexNumber, complex, ONE } from '../../../../../engines/complex/number.ts'
import { tidy } from '../numbers.ts'
import { type FilterZpk, findSummit, isLossless, responseAt, TURN } from './transfer.ts'

export type ResponseKind = 'escalon' | 'impulso'

export interface TimeResponse {
  at(t: number): number
  /**
   * Points that follow the curve between two times: `count` even ones, more at the start where the fastest pole acts,
   * and the crests of an oscillation, however many cycles lie between two of them.
   */
  trace(from: number, to: number, count: number): [t: number, y: number][]
  /** The weight of δ(t), which `at` leaves out. */
  delta: number
  /** Nearly repeated poles were moved a millionth apart. */
  tocados: boolean
}

export function timeResponse(zpk: FilterZpk, kind: ResponseKind): TimeResponse {
  const { terms, d, tocados } = partialFractions(zpk)
  const isStep = kind === 'escalon'
  const final = isStep ? responseAt(zpk, 0).re : 0
  const modes = terms.map(({ p, r }) => ({ p, c: isStep ? r.div(p) : r }))
  const shortest = 0.03 / Math.max(...zpk.p.map((pole) => pole.abs()))

  /** The value, and the phase and the rate in rad/s of the part that oscillates. */
  function stateAt(t: number) {
    let [y, re, im, slopeRe, slopeIm] = [final, 0, 0, 0, 0]
    for (const { p, c } of modes) {
      const size = Math.exp(p.re * t)
      const cos = size * Math.cos(p.im * t)
      const sin = size * Math.sin(p.im * t)
      const x = c.re * cos - c.im * sin
      const v = c.re * sin + c.im * cos
      y += x
      if (!p.im) continue
      re += x
      im += v
      slopeRe += p.re * x - p.im * v
      slopeIm += p.re * v + p.im * x
    }
    return {
      y,
      phase: Math.atan2(slopeIm, slopeRe),
      rate: (re * slopeIm - im * slopeRe) / (re * re + im * im),
    }
  }
  const at = (t: number) => (t < 0 ? 0 : stateAt(t).y)

  function trace(from: number, to: number, count: number) {
    const points: [number, number][] = []
    for (let t = Math.max(0, from); t < to; ) {
      const next = Math.min(to, t + Math.min((to - from) / count, Math.max(shortest, 0.02 * t)))
      const { y, phase, rate } = stateAt(t)
      points.push([t, y])
      // The slope vanishes when its phase is a right angle.
      const first = t + ((1.5 * Math.PI - phase) % Math.PI) / rate
      for (const crest of [first, first + Math.PI / rate])
        if (crest > t && crest < next) points.push([crest, at(crest)])
      t = next
    }
    points.push([to, at(to)])
    return points
  }
  return { at, trace, delta: isStep ? 0 : d, tocados }
}

/** Long enough for the slowest pole to settle; without losses, a dozen cycles. */
export const defaultStepSpan = ({ p }: FilterZpk): number =>
  Math.max(...p.map(({ re, im }) => (re ? -10 / re : (12 * TURN) / Math.abs(im))))

export interface StepMetrics {
  final: number
  /** The value of largest size, and its time. */
  pico: number
  tPico: number
  /** In per cent. This and `subida` are null where direct current is not in the passband. */
  sobrepico: number | null
  /** When it first reaches 10 % and 90 % of its final value. */
  subida: { t10: number; t90: number } | null
  /** 2 % of the final value, or else of the peak, and the time from which it stays that near. */
  tolerance: number
  tEst: number | null
  /** The span that was looked at. */
  T: number
}

export function stepMetrics(zpk: FilterZpk, passesDc: boolean): StepMetrics {
  const { at, trace } = timeResponse(zpk, 'escalon')
  const [T, final] = [defaultStepSpan(zpk), responseAt(zpk, 0).re]
  const points = trace(0, T, 1500)
  const timeOf = (index: number) => points[Math.max(0, Math.min(points.length - 1, index))]![0]

  const top = points.reduce(
    (best, [, y], k) => (Math.abs(y) > Math.abs(points[best]![1]) * (1 + 1e-12) ? k : best),
    0,
  )
  const summit = findSummit((t) => Math.abs(at(t)), timeOf(top - 1), timeOf(top + 1))
  const tPico = Math.abs(at(summit)) > Math.abs(points[top]![1]) ? summit : timeOf(top)
  const pico = at(tPico)

  function reaches(part: number) {
    const first = points.findIndex(([, y]) => y / final >= part)
    return bisect((t) => at(t) / final >= part, timeOf(first - 1), timeOf(first))
  }
  const tolerance = 0.02 * Math.abs(passesDc ? final : pico)
  const isNear = (y: number) => Math.abs(y - final) <= tolerance
  /** Many cycles may lie between two points, so it looks closer where the last one is out. */
  function settlingTime(among: typeof points, closer: number): number | null {
    const last = among.findLastIndex(([, y]) => !isNear(y))
    if (last < 0) return among[0]![0]
    if (last === among.length - 1) return null
    const [from, next, later] = [0, 1, 4].map((ahead) => (among[last + ahead] ?? among.at(-1)!)[0]) as [
      number,
      number,
      number,
    ]
    return closer
      ? settlingTime(trace(from, later, 60), closer - 1)
      : bisect((t) => isNear(at(t)), from, next)
  }
  return {
    final,
    pico,
    tPico,
    sobrepico: passesDc ? Math.max(0, 100 * tidy(pico / final - 1)) : null,
    subida: passesDc ? { t10: reaches(0.1), t90: reaches(0.9) } : null,
    tolerance,
    tEst: isLossless(zpk) ? null : settlingTime(points, 2),
    T,
  }
}

/** The filter at rest, to be fed one sample every `h` seconds. Exact for an input that is straight between samples. */
export function filterSignal(zpk: FilterZpk, h: number): (input: number) => number {
  const { terms, d } = partialFractions(zpk)
  const modes = terms.map(({ p, r }) => {
    const x = p.scale(h)
    const decay = x.exp()
    // (eˣ − 1 − x)/x² and (eˣ − 1)/x
    const ramp =
      x.abs() < 1e-3
        ? complex(1 / 2)
            .add(x.scale(1 / 6))
            .add(x.mul(x).scale(1 / 24))
        : decay.sub(ONE).sub(x).div(x.mul(x))
    const held = ONE.add(x.mul(ramp))
    return { decay, ofLast: r.mul(held.sub(ramp)).scale(h), ofNew: r.mul(ramp).scale(h), re: 0, im: 0 }
  })
  let last = Number.NaN
  return (input) => {
    let output = d * input
    if (!Number.isNaN(last)) {
      for (const mode of modes) {
        const { decay, ofLast, ofNew, re, im } = mode
        mode.re = decay.re * re - decay.im * im + ofLast.re * last + ofNew.re * input
        mode.im = decay.re * im + decay.im * re + ofLast.im * last + ofNew.im * input
        output += mode.re
      }
    }
    last = input
    return output
  }
}

/** H(s) = d + Σ r/(s − p). Of a pair only the upper pole is listed, with twice its residue: the real part is their sum. */
function partialFractions({ z, p: given, k }: FilterZpk) {
  const poles: ComplexNumber[] = []
  // Measured against the damping: the poles of a narrow band are close together and yet well apart.
  const isCrowded = (pole: ComplexNumber) => poles.some((other) => other.sub(pole).abs() < -5e-7 * pole.re)
  let tocados = false
  for (let pole of given.filter(({ im }) => im >= 0)) {
    for (; isCrowded(pole); tocados = true) pole = complex(pole.re * (1 + 1e-6), pole.im)
    poles.push(pole)
  }
  const all = [...poles, ...poles.filter(({ im }) => im).map((pole) => pole.conj())]
  const terms = poles.map((p) => {
    const r = all.reduce(
      (value, other, at) => {
        const raised = z[at] ? value.mul(p.sub(z[at])) : value
        return other === p ? raised : raised.div(p.sub(other))
      },
      complex(p.im ? 2 * k : k),
    )
    return { p, r }
  })
  return { terms, d: z.length === given.length ? k : 0, tocados }
}
