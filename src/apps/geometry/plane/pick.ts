/*
 * Counts the lattice points on and inside a simple polygon, and sets Pick's area against the
 * shoelace area. `pickAnalysis` validates the vertices, then sweeps the columns from left to
 * right; `latticeColumn` gives one column's inner and boundary runs. The returned `column` keeps
 * the sides, so a caller can ask for the same runs again.
 */
import type { Point } from '../../../domain/geometry/points.ts'
import type { StepRecord } from '../../../engines/engine.ts'
import { gcd } from '../../../engines/exact/divisors.ts'
import { demand } from '../measures.ts'
import { crossesItself, type Side, shoelaceArea, sidesOf } from './polygon.ts'

/** No coordinate of a lattice polygon is larger: every column is visited. */
export const LATTICE_REACH = 10_000

export const isLatticePoint = (point: Point) =>
  point.every((value) => Number.isInteger(value) && Math.abs(value) <= LATTICE_REACH)

/** Lattice points of one column, both ends included. */
export type Run = readonly [bottom: number, top: number]

export type PickResult = ReturnType<typeof pickAnalysis>

/** Pick's theorem on a polygon. The inner points are counted, not taken from the formula that they are to confirm. */
export function pickAnalysis(vertices: readonly Point[]) {
  demand(vertices.length >= 3, 'Marca al menos 3 vértices.')
  demand(vertices.every(isLatticePoint), 'Los vértices deben ser puntos de red (coordenadas enteras).')
  demand(!crossesItself(vertices), 'El polígono se corta a sí mismo: Pick solo vale para polígonos simples.')
  const shoelace = shoelaceArea(vertices)
  demand(shoelace.area, 'El polígono no tiene área.')

  const sides = sidesOf(vertices)
  const spans = sides.map(([p, q]) => [Math.abs(q[0] - p[0]), Math.abs(q[1] - p[1])] as const)
  // The gcd counts a side's lattice points without one of its ends, so the sum has each vertex
  // once.
  const perSide = spans.map(([dx, dy]) => gcd(dx, dy))
  const B = perSide.reduce((sum, count) => sum + count)
  const xs = vertices.map(([x]) => x)
  let I = 0
  // The last column is skipped: nothing of the polygon lies to its right, so it has no inner
  // points.
  for (let x = Math.min(...xs), last = Math.max(...xs); x < last; x++) {
    for (const [bottom, top] of latticeColumn(sides, x).interior) I += top - bottom + 1
  }
  const area = I + B / 2 - 1
  const agrees = area === shoelace.area
  const steps: StepRecord[] = [
    {
      title: 'Puntos del borde (MCD en cada lado)',
      latex: `\\begin{aligned}B &= ${spans.map(([dx, dy], i) => `${i && i % 2 === 0 ? '\\\\ &\\quad' : ''}${i ? '+' : ''}\\gcd(${dx},${dy})`).join('')}\\\\ &= ${perSide.join('+')} = ${B}\\end{aligned}`,
      why: 'Un lado de (x₁,y₁) a (x₂,y₂) pasa por mcd(|Δx|,|Δy|) + 1 puntos de red; al sumar, cada vértice se cuenta una vez.',
    },
    { title: 'Puntos interiores (contados)', latex: `I = ${I}` },
    { title: 'Fórmula de Pick', latex: `A = I + \\frac{B}{2} - 1 = ${I} + \\frac{${B}}{2} - 1 = ${area}` },
    {
      title: 'Verificación con la fórmula del zapato',
      latex: shoelace.latex,
      why: agrees ? 'Coinciden ✓' : 'No coinciden: revisa el polígono.',
    },
  ]
  return { I, B, area, agrees, steps, column: (x: number) => latticeColumn(sides, x) }
}

function latticeColumn(sides: readonly Side[], x: number) {
  const boundary: Run[] = []
  /** Where the sides cross the column on their way to the right of it. */
  const crossings: number[] = []
  for (const [p, q] of sides) {
    if ((p[0] - x) * (q[0] - x) > 0) continue
    if (p[0] === q[0]) {
      boundary.push([Math.min(p[1], q[1]), Math.max(p[1], q[1])])
      continue
    }
    const y = p[1] + ((x - p[0]) * (q[1] - p[1])) / (q[0] - p[0])
    if (Number.isInteger(y)) boundary.push([y, y])
    // A side counts only where it goes on to the right. Two sides that meet at a vertex therefore
    // do not upset the pairing of crossings below.
    if (Math.max(p[0], q[0]) > x) crossings.push(y)
  }
  crossings.sort((one, other) => one - other)
  boundary.sort((one, other) => one[0] - other[0])
  const interior: Run[] = []
  for (let i = 0; i < crossings.length; i += 2) {
    let bottom = Math.floor(crossings[i]!) + 1
    const top = Math.ceil(crossings[i + 1]!) - 1
    // Cuts boundary points out of the open gap between two crossings. With crossings 0 and 6 and a
    // boundary run from 2 to 4, the gap 1 to 5 leaves the runs [1, 1] and [5, 5]. Taking the
    // maximum copes with runs that overlap.
    for (const [from, to] of boundary) {
      if (from > top) break
      if (from > bottom) interior.push([bottom, from - 1])
      bottom = Math.max(bottom, to + 1)
    }
    if (bottom <= top) interior.push([bottom, top])
  }
  return { interior, boundary }
}
