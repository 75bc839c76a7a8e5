import type { Box, PointCharge } from './electrostatics.ts'

type Point = [x: number, y: number]

/** A line in the direction of the field, with the indices of the charges that it leaves and ends on. */
export interface FieldLine {
  pts: Point[]
  from: number | null
  to: number | null
}

export interface FieldLineOptions {
  box: Box
  /** Lines of the largest charge; the others get theirs in proportion. */
  perCharge?: number
  maxSteps?: number
  /** The longest step. */
  hMax?: number
}

/** One line after another, as they are asked for. */
export function* traceFieldLines(
  all: readonly PointCharge[],
  options: FieldLineOptions,
): Generator<FieldLine, void> {
  const { box, perCharge = 16, maxSteps = 2500 } = options
  const size = Math.max(box[1] - box[0], box[3] - box[2])
  if (!(size > 0)) return
  const charges = all.map((charge, index) => ({ ...charge, index })).filter(({ q }) => q !== 0)
  const [hMin, hMax] = [1e-7 * size, options.hMax ?? size / 160]
  const largest = charges.reduce((most, { q }) => Math.max(most, Math.abs(q)), 0)
  /** Lines start this far from their charge, and end when they come as near to another. */
  let reach = 0.02 * size
  for (const a of charges) {
    for (const b of charges) reach = Math.min(reach, 0.12 * Math.hypot(a.x - b.x, a.y - b.y) || reach)
  }

  function nearest([x, y]: Point) {
    let charge = charges[0]!
    let least = Infinity
    for (const other of charges) {
      const squared = (x - other.x) ** 2 + (y - other.y) ** 2
      if (squared >= least) continue
      charge = other
      least = squared
    }
    return { charge, distance: Math.sqrt(least) }
  }

  function trace(start: (typeof charges)[number], angle: number) {
    const sign = Math.sign(start.q)
    let point: Point = [start.x + reach * Math.cos(angle), start.y + reach * Math.sin(angle)]
    const pts: Point[] = [[start.x, start.y], point]
    let near = nearest(point)
    for (let steps = 0; steps < maxSteps; steps++) {
      const next = advance(charges, sign, point, Math.min(hMax, Math.max(hMin, 0.3 * near.distance)), hMin)
      if (!next) break
      point = next
      pts.push(point)
      near = nearest(point)
      const { charge, distance } = near
      if (charge !== start && distance < reach) {
        if (charge.q * sign > 0) break
        pts.push([charge.x, charge.y])
        return { pts, end: charge.index }
      }
      if (point[0] < box[0] || point[0] > box[1] || point[1] < box[2] || point[1] > box[3]) break
    }
    return { pts, end: null }
  }

  for (const charge of charges) {
    const count = Math.max(Math.min(4, perCharge), Math.round((perCharge * Math.abs(charge.q)) / largest))
    for (let at = 0; at < count; at++) {
      const { pts, end } = trace(charge, (2 * Math.PI * (at + 0.25)) / count)
      if (charge.q > 0) yield { pts, from: charge.index, to: end }
      // Those that come from a positive charge are drawn from there.
      else if (end === null) yield { pts: pts.reverse(), from: null, to: charge.index }
    }
  }
}

/** A Runge–Kutta step along the field, halved while it turns too sharply; null where the field has no direction. */
function advance(charges: readonly PointCharge[], sign: number, [x, y]: Point, step: number, hMin: number) {
  const k1 = direction(charges, sign, x, y)
  for (let tries = 0, h = step; tries < 10; tries++, h /= 2) {
    const k2 = direction(charges, sign, x + (h / 2) * k1[0], y + (h / 2) * k1[1])
    const k3 = direction(charges, sign, x + (h / 2) * k2[0], y + (h / 2) * k2[1])
    const k4 = direction(charges, sign, x + h * k3[0], y + h * k3[1])
    const turn = k1[0] * k4[0] + k1[1] * k4[1]
    if (Number.isNaN(turn)) return null
    if (turn < 0.995 && h > 2 * hMin) continue
    const along = (axis: 0 | 1) => (h / 6) * (k1[axis] + 2 * k2[axis] + 2 * k3[axis] + k4[axis])
    return [x + along(0), y + along(1)] as Point
  }
  return null
}

function direction(charges: readonly PointCharge[], sign: number, x: number, y: number): Point {
  let Ex = 0
  let Ey = 0
  for (const charge of charges) {
    const dx = x - charge.x
    const dy = y - charge.y
    const squared = dx * dx + dy * dy
    const share = charge.q / (squared * Math.sqrt(squared))
    Ex += share * dx
    Ey += share * dy
  }
  const length = sign * Math.sqrt(Ex * Ex + Ey * Ey)
  return [Ex / length, Ey / length]
}
