/** Samples of a function, taken ever closer wherever it is not yet plain what it does between two of them. */
import { unequalCuts } from './panels.ts'
import { type Probe, plainestIn, type Span } from './probe.ts'

export interface Sample {
  x: number
  y: number
  /** Set where sampling could not make the function plain: the distance from which to look at this point. */
  knot?: number
}

/**
 * The samples from left to right. They end before the last place when `most` values did not suffice. A cell between two places
 * where more than `patience` of them went into what is next to nothing counts as blurred.
 */
export function survey(probe: Probe, places: number[], most: number, patience = most): Sample[] {
  const sample = (x: number): Sample => ({ x, y: probe.at(x) })
  const samples = [sample(places[0]!)]
  // Steps lengthen only gradually: three samples of a fast wave can lie on a line by chance.
  let stride = probe.cell / 64
  let [cell, lastStraw]: [Span, number] = [[0, 0], most]

  /** Adds what lies between two samples, and the second. */
  function cross(p: Sample, q: Sample, depth = 0, bendBefore = 0): void {
    if (probe.evaluations > most) return
    if (probe.evaluations > lastStraw && probe.isTiny(p.y) && probe.isTiny(q.y)) {
      probe.blurs.push(cell)
      lastStraw = most
    }
    const isMixed = Number.isNaN(p.y) !== Number.isNaN(q.y)
    if (q.x - p.x <= probe.finest(p.x)) {
      stride = probe.finest(q.x)
      if (isMixed || !Number.isNaN(q.y)) q.knot ??= 128 * probe.finest(q.x)
      samples.push(q)
    } else if (isMixed) crossBorder(p, q)
    else {
      const m = sample(p.x + SPLIT * (q.x - p.x))
      const n = sample(p.x + CHECK * (q.x - p.x))
      const off = ({ x, y }: Sample) => Math.abs(y - p.y - ((x - p.x) / (q.x - p.x)) * (q.y - p.y))
      const bend = Math.max(off(m), off(n))
      const isRounding = () => depth % 3 === 0 && bend >= 0 && [p, q].every(({ x }) => probe.isNoise(bend, x))
      if (q.x - p.x <= 3 * stride && (isPlain(p, m, q, bend, bendBefore) || isRounding())) {
        stride = Math.max(q.x - p.x, probe.finest(q.x))
        samples.push(m, q)
      } else {
        cross(p, m, depth + 1, bend)
        cross(m, q, depth + 1, bend)
      }
    }
  }

  /** Between a sample with a value and one without. */
  function crossBorder(p: Sample, q: Sample): void {
    const [inside, outside] = Number.isNaN(p.y) ? [q, p] : [p, q]
    const side = Math.sign(inside.x - outside.x)
    let [good, bad] = [inside.x, outside.x]
    if (Number.isNaN(probe.at(bad + side * probe.finest(bad)))) {
      for (let k = 0; k < 90; k++) {
        const x = good + (bad - good) / 2
        if (x === good || x === bad) break
        if (Number.isNaN(probe.at(x))) bad = x
        else good = x
      }
      const reach = probe.finest(good) / 64
      const plain = sample(plainestIn(good - reach, good + reach, good))
      const border = plain.x > p.x && plain.x < q.x ? plain : good === inside.x ? inside : sample(good)
      border.knot = 128 * probe.finest(border.x)
      if (side > 0) samples.push(border)
      if (border !== inside) cross(...((side > 0 ? [border, q] : [p, border]) as [Sample, Sample]), 1)
      if (side < 0) samples.push(q)
      return
    }
    // A missing point is approached only until the values settle: any nearer, 0/0 is all cancellation.
    const way = [inside]
    const step = (back: number) => Math.abs(way.at(-back)!.y - way.at(-back - 1)!.y)
    const isSettled = () =>
      way.length > 2 &&
      Math.max(step(1), step(2)) <= (step(1) <= 0.8 * step(2) ? 2e-3 : 1e-5) * Math.abs(inside.y)
    let distance = Math.abs(good - bad)
    while (distance > 256 * probe.finest(bad) && !isSettled()) {
      distance /= 2
      const next = sample(bad + side * distance)
      if (Number.isNaN(next.y)) break
      way.push(next)
    }
    outside.knot = Math.max(outside.knot ?? 0, distance)
    if (side > 0) way.reverse()
    if (side > 0) samples.push(way[0]!)
    for (let k = 1; k < way.length; k++) cross(way[k - 1]!, way[k]!, 1)
    if (side < 0) samples.push(q)
  }

  let last = samples[0]!
  for (const x of places.slice(1)) {
    const next = sample(x)
    ;[cell, lastStraw] = [[last.x, x], probe.evaluations + patience]
    cross(last, next)
    last = next
  }
  return samples
}

/** Off the middle, where a function that is odd about it would pass for straight. */
const SPLIT = 0.4619
/** A second look: with a cusp in the cell, one sample may still fall on the chord. */
const CHECK = 0.7817

function isPlain(p: Sample, m: Sample, q: Sample, bend: number, bendBefore: number): boolean {
  if (Number.isNaN(p.y)) return Number.isNaN(m.y)
  const rise = Math.abs(q.y - p.y)
  // What straightens as fast as a parabola does is smooth. Anything else may be a small jump, or chance.
  const isSmooth = bend < bendBefore / 3 && bend > bendBefore / 6
  if (Math.sign(p.y) !== Math.sign(q.y)) return bend <= (isSmooth ? 0.02 : 0.002) * rise
  const height = Math.min(Math.abs(p.y), Math.abs(m.y), Math.abs(q.y))
  // A corner on the axis can hide just inside a cell's end: the bend must be small beside the height too.
  return (
    bend <= Math.min((isSmooth ? 0.1 : 0.02) * rise, height / 4) || bend <= (isSmooth ? 1e-2 : 1e-6) * height
  )
}

/** Unequal steps, and the round numbers: only a sample right on it shows the hole of (x² − 1)/(x − 1). */
export function firstPlaces(lo: number, hi: number, count: number): number[] {
  const exponent = Math.ceil(Math.log10(((hi - lo) * 4) / count))
  const unit = 10 ** exponent
  const first = Math.ceil(lo / unit)
  const round = Array.from({ length: count / 4 + 1 }, (_, k) => Number(`${first + k}e${exponent}`))
  const offRound = (x: number) => Math.abs(x - Math.round(x / unit) * unit) > (hi - lo) / count / 4
  const inner = [...round, ...unequalCuts(lo, hi, count).filter(offRound)].filter((x) => x > lo && x < hi)
  return [...new Set([lo, ...inner, hi])].sort((one, other) => one - other)
}
