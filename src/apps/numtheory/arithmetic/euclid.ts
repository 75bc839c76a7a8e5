import { absBig, modPos } from '../../../domain/whole-numbers/modular.ts'
import { gcdBig } from '../../../engines/exact/divisors.ts'
import { lcmBig } from './integers.ts'
import { operand, say, signed, Trace } from './writing.ts'

/** r = a·s + b·t. The first two rows, a and b themselves, have no quotient. */
interface EuclidRow {
  i: number
  q?: bigint
  r: bigint
  s: bigint
  t: bigint
}

const FIRST_ROWS = 95
const LAST_ROWS = 5

/**
 * a·s + b·t = gcd ≥ 0, with the table of remainders down to 0. Of a long table only the two ends are kept: all the
 * rows of two large numbers would not fit in memory.
 */
export function extendedEuclid(a: bigint, b: bigint) {
  let above: EuclidRow = { i: 0, r: a, s: 1n, t: 0n }
  let row: EuclidRow = { i: 1, r: b, s: 0n, t: 1n }
  const rows = [above, row]
  while (row.r) {
    const q = above.r / row.r
    const next = { i: row.i + 1, q, r: above.r - q * row.r, s: above.s - q * row.s, t: above.t - q * row.t }
    ;[above, row] = [row, next]
    keepEnds(rows, row)
  }
  const sign = above.r < 0n ? -1n : 1n
  return { gcd: sign * above.r, s: sign * above.s, t: sign * above.t, rows, count: row.i + 1 }
}

/** The divisions a = q·b + r of the two absolute values; of many, the first and the last ones. */
export function euclidTable(first: bigint, second: bigint) {
  const rows: { i: number; a: bigint; q: bigint; b: bigint; r: bigint }[] = []
  let [a, b] = [absBig(first), absBig(second)]
  let count = 0
  while (b) {
    const r = a % b
    keepEnds(rows, { i: count++, a, q: a / b, b, r })
    ;[a, b] = [b, r]
  }
  return { gcd: a, rows, count }
}

/** Null when a and m have a common factor. */
export function modInverse(a: bigint, m: bigint): bigint | null {
  const { gcd, s } = extendedEuclid(modPos(a, m), m)
  return gcd === 1n ? modPos(s, m) : null
}

export const bezoutText = (a: bigint, b: bigint, { gcd, s, t }: Record<'gcd' | 's' | 't', bigint>): string =>
  say`${a}·${operand(s)} ${signed(b)}·${operand(t)} = ${gcd}`

export const gcdOfList = (list: readonly bigint[]) => fold('mcd', gcdBig, list)
export const lcmOfList = (list: readonly bigint[]) => fold('mcm', lcmBig, list)

export interface Diophantine {
  solvable: boolean
  steps: string[]
  /** x = x0 + dx·k, y = y0 − dy·k. Absent when there is no solution, or every pair is one. */
  general?: Record<'x0' | 'y0' | 'dx' | 'dy', bigint>
  /** The first solutions with x, y ≥ 0, and how many there are; for positive a and b only. */
  positive?: { first: [x: bigint, y: bigint][]; count: bigint }
}

/** ax + by = c in whole numbers. */
export function solveDiophantine(a: bigint, b: bigint, c: bigint): Diophantine {
  if (!a && !b) {
    const step = c ? say`0x + 0y = ${c} no tiene solución.` : '0x + 0y = 0: cualquier par (x, y) es solución.'
    return { solvable: !c, steps: [step] }
  }
  const bezout = extendedEuclid(a, b)
  const { gcd, s, t } = bezout
  const steps = [say`mcd(${a}, ${b}) = ${gcd}`]
  if (c % gcd) {
    return { solvable: false, steps: [...steps, say`${gcd} no divide a ${c} ⇒ no hay soluciones enteras.`] }
  }
  const [k, dx, dy] = [c / gcd, b / gcd, a / gcd]
  const x0 = dx ? modPos(s * k, absBig(dx)) : s * k
  const y0 = b ? (c - a * x0) / b : t * k
  steps.push(
    `Bézout: ${bezoutText(a, b, bezout)}`,
    say`Multiplicando por c/d = ${k}: x₀ = ${s}·${operand(k)}, y₀ = ${t}·${operand(k)}`,
    ...(x0 === s * k
      ? []
      : [say`Sumando ${(x0 - s * k) / dx}·(${dx}, ${-dy}) se obtiene la de menor x ≥ 0.`]),
    say`Solución particular: x₀ = ${x0}, y₀ = ${y0}  (comprobación: ${a * x0 + b * y0} = ${c})`,
    say`Solución general: x = ${x0} ${signed(dx)}k,  y = ${y0} ${signed(-dy)}k,  k ∈ ℤ`,
  )
  const solved: Diophantine = { solvable: true, steps, general: { x0, y0, dx, dy } }
  if (dx > 0n && dy > 0n && y0 >= 0n) {
    const count = y0 / dy + 1n
    solved.positive = { count, first: [] }
    for (let j = 0n; j < count && j < 50n; j++) solved.positive.first.push([x0 + dx * j, y0 - dy * j])
  }
  return solved
}

function keepEnds<Row>(rows: Row[], row: Row) {
  if (rows.push(row) > FIRST_ROWS + LAST_ROWS) rows.splice(FIRST_ROWS, 1)
}

function fold(name: string, combine: (a: bigint, b: bigint) => bigint, list: readonly bigint[]) {
  const trace = new Trace()
  const value = list.reduce((soFar, next) => {
    const combined = combine(soFar, next)
    trace.add(() => say`${name}(${soFar}, ${next}) = ${combined}`)
    return combined
  })
  return { value: absBig(value), steps: trace.lines }
}
