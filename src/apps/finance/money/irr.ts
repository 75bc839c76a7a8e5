/** The rates at which a list of flows, one for each period from 0 on, is worth nothing. */
import {
  type DecimalNumber,
  decimal,
  mapWithPauses,
  ONE,
  sum,
  withoutNoise,
  ZERO,
} from '../numbers/decimal.ts'
import { findRoot } from '../numbers/root-finder.ts'

type Flows = readonly DecimalNumber[]

export interface IrrResult {
  /** Ascending. */
  rates: DecimalNumber[]
  signChanges: number
  warning: string
}

/** By Horner's rule: a power for each term would take a hundred times as long. */
export function npvDecimal(rate: DecimalNumber, flows: Flows): DecimalNumber {
  const discount = ONE.div(rate.plus(1))
  return flows.reduceRight((value, flow) => value.times(discount).plus(flow), ZERO)
}

export function npvNumber(rate: number, flows: readonly number[]): number {
  const discount = 1 / (1 + rate)
  let value = 0
  for (let t = flows.length - 1; t >= 0; t--) value = value * discount + flows[t]!
  return value
}

export function* findIrr(flows: Flows): Generator<void, IrrResult> {
  if (flows.length < 2) throw new Error('Se necesitan al menos dos flujos.')
  const signs = flows.filter((flow) => !flow.isZero()).map((flow) => flow.isNeg())
  const signChanges = signs.filter((sign, at) => at && sign !== signs[at - 1]).length
  if (!signChanges)
    return { rates: [], signChanges, warning: 'Todos los flujos tienen el mismo signo: no existe TIR.' }

  const found = signChanges > 1 ? yield* rootsAtTurns(flows) : []
  // With one change of sign there is exactly one rate, however far out.
  for (const { root } of yield* crossings(flows, signChanges > 1 ? GRID : WIDE_GRID)) found.push(root)
  const rates = found
    .filter((rate, at) => found.findIndex((other) => other.minus(rate).abs().lt(1e-9)) === at)
    .sort((a, b) => a.cmp(b))
  return { rates, signChanges, warning: warningFor(signChanges, rates.length) }
}

const series = (count: number, at: (k: number) => number) => Array.from({ length: count }, (_, k) => at(k))

/** From −99 % to 1000 %. */
const GRID = [...series(1990, (k) => (k - 990) / 1000), ...series(232, (k) => 1.01 ** k), 10]
const WIDE_GRID = [...series(13, (k) => 10 ** (k - 15) - 1), ...GRID, ...series(100, (k) => 20 * 2 ** k)]

const rootBetween = (flows: Flows, lo: DecimalNumber, hi: DecimalNumber) =>
  findRoot((rate) => npvDecimal(rate, flows), { guess: lo.plus(hi).div(2), lo, hi, scan: [lo, hi] })

/** Where the value changes its sign: looked for in doubles, then refined in decimals between `lo` and `hi`. */
function* crossings(flows: Flows, grid: readonly number[]) {
  const size = sum(flows.map((flow) => flow.abs()))
  const scaled = yield* mapWithPauses(flows, (flow) => flow.div(size).toNumber())
  const forwards = scaled.slice(scaled.findIndex(Boolean), scaled.findLastIndex(Boolean) + 1)
  const backwards = forwards.toReversed()
  // At a negative rate the present value may overflow; the final value has its sign and does not.
  const signs = yield* mapWithPauses(grid, (rate) =>
    Math.sign(rate < 0 ? npvNumber(1 / (1 + rate) - 1, backwards) : npvNumber(rate, forwards)),
  )
  const found = []
  for (let at = 1; at < grid.length; at++) {
    if (signs[at - 1] === signs[at]) continue
    // A little wider, for a root on the grid whose sign the doubles got wrong.
    const widened = (rate: number, by: number) => decimal(rate).plus(by * (1 + rate))
    const [lo, hi] = [widened(grid[at - 1]!, -1e-9), widened(grid[at]!, 1e-9)]
    const root = (yield* rootBetween(flows, lo, hi))?.x
    if (root) found.push({ root, lo, hi })
  }
  return found
}

/** Where the value turns it may touch zero, or cross it twice between two rates of the grid. */
function* rootsAtTurns(flows: Flows) {
  const slopes = flows.map((flow, t) => flow.times(t))
  const sizes = flows.map((flow) => flow.abs())
  const roots: DecimalNumber[] = []
  for (const { root: turn, lo, hi } of yield* crossings(slopes, GRID)) {
    if (withoutNoise(npvDecimal(turn, flows), npvDecimal(turn, sizes)).isZero()) {
      roots.push(turn)
      continue
    }
    for (const root of [yield* rootBetween(flows, lo, turn), yield* rootBetween(flows, turn, hi)]) {
      if (root) roots.push(root.x)
    }
  }
  return roots
}

function warningFor(changes: number, found: number): string {
  return [
    changes > 1 &&
      `Los flujos cambian de signo ${changes} veces: por la regla de Descartes puede haber hasta ${changes} TIR (o ${changes} menos un número par).`,
    found > 1 &&
      `Se encontraron ${found}; la TIR no es un criterio fiable aquí: usa el VPN o la TIR modificada.`,
    found === 0 && 'No se encontró ninguna TIR entre −99 % y 1000 %.',
  ]
    .filter(Boolean)
    .join(' ')
}
