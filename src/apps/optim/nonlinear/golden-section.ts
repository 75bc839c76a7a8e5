import type { Sense } from '../linear/model.ts'

export type GoldenRow = Record<'k' | 'a' | 'b' | 'x1' | 'x2' | 'f1' | 'f2' | 'width', number>

export interface GoldenResult {
  x: number
  fx: number
  rows: GoldenRow[]
  converged: boolean
  reason: string
}

/** Narrows [a, b] round an extreme of f, with one new value of f in each iteration. */
export function goldenSectionSearch(
  f: (x: number) => number,
  a: number,
  b: number,
  { tol = 1e-6, maxIter = 200, sense = 'min' }: { tol?: number; maxIter?: number; sense?: Sense } = {},
): GoldenResult {
  const rows: GoldenRow[] = []
  function end(converged: boolean, reason: string) {
    const x = (a + b) / 2
    return { x, fx: f(x), rows, converged, reason }
  }
  if (a > b) return end(false, 'El intervalo necesita a ≤ b.')
  let [x1, x2] = [b - RATIO * (b - a), a + RATIO * (b - a)]
  let [f1, f2] = [f(x1), f(x2)]
  for (let k = 0; k < maxIter; k++) {
    rows.push({ k, a, b, x1, x2, f1, f2, width: b - a })
    if (!Number.isFinite(f1 + f2)) return end(false, 'f no está definida en todo el intervalo.')
    if (b - a < tol) break
    if (sense === 'max' ? f1 > f2 : f1 < f2) {
      ;[b, x2, f2] = [x2, x1, f1]
      x1 = b - RATIO * (b - a)
      f1 = f(x1)
    } else {
      ;[a, x1, f1] = [x1, x2, f2]
      x2 = a + RATIO * (b - a)
      f2 = f(x2)
    }
  }
  if (!(b - a < tol)) return end(false, `Máximo de iteraciones, con tolerancia ${tol}.`)
  if (!Number.isFinite(f((a + b) / 2)) || keepsChanging(rows)) {
    return end(false, 'Los valores de f no se estabilizan: parece haber una asíntota o un salto.')
  }
  return end(true, `b − a < ${tol}`)
}

/** A point of [a, b] where f is clearly better than `value`, if a scan meets one: f is then not unimodal. */
export function findBetterPoint(f: (x: number) => number, { rows, fx }: GoldenResult, sense: Sense) {
  const [first, last] = [rows[0]!, rows.at(-1)!]
  const gain = (x: number) => (sense === 'max' ? f(x) - fx : fx - f(x))
  const outside = Array.from({ length: 201 }, (_, i) => first.a + (first.width * i) / 200).filter(
    (x) => Math.abs(x - last.a) > 2 * last.width && gain(x) > 1e-6 * sizeOf(first) + 4 * spreadOf(last),
  )
  return outside.sort((p, q) => gain(q) - gain(p))[0]
}

/** The width of the interval in which the values of f became equal within their rounding; from there on chance decided. */
export function blindWidth({ rows }: GoldenResult): number {
  const first = rows.findLastIndex((row) => spreadOf(row) > Number.EPSILON * sizeOf(row)) + 1
  // A few ties at the end are no more than a symmetric f gives.
  return rows.length - first > 5 ? rows[first]!.width : 0
}

const RATIO = (Math.sqrt(5) - 1) / 2

const sizeOf = ({ f1, f2 }: GoldenRow) => Math.abs(f1) + Math.abs(f2)
const spreadOf = ({ f1, f2 }: GoldenRow) => Math.abs(f1 - f2)

/** Ten iterations make the interval 120 times smaller; near a pole the values of f do not follow. */
function keepsChanging(rows: GoldenRow[]): boolean {
  if (rows.length < 14) return false
  const [before, now] = [rows.slice(-14, -10), rows.slice(-4)].map((some) => Math.max(...some.map(spreadOf)))
  return now! > 0.3 * before! && now! > 1e-6 * sizeOf(rows[0]!)
}
