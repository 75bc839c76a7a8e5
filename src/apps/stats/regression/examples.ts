import { extent } from '../../../domain/statistics/lists.ts'
import { seededRandom } from '../../../domain/statistics/sampling/seeded-random.ts'
import { EXAMPLE_LAWS } from './example-laws.ts'

export interface RegressionExample {
  /** The model, and `g` its degree. */
  m: string
  g?: number
  /** The name, and `t` the note that is shown on loading it. */
  n: string
  t: string
  x: number[]
  y: number[]
}

/** Simulated measurements: each law with an error of at most 1.5 %, the same at every start. */
export const REGRESSION_EXAMPLES: readonly RegressionExample[] = Object.entries(EXAMPLE_LAWS).flatMap(
  ([m, laws], group) =>
    laws.map(([n, x, law, t, g], i) => ({ m, g, n, t, x, y: measured(x.map(law), 100 * group + i + 1) })),
)

function measured(exact: number[], seed: number): number[] {
  const random = seededRandom(seed)
  const [low, high] = extent(exact)
  return exact.map((y) => {
    const size = Math.min(Math.abs(y), high - low)
    if (size < 1e-12 * (high - low)) return 0
    const error = 0.01 * size * (random() + random() + random() - 1.5)
    const place = 10 ** (Math.floor(Math.log10(size)) - 2)
    return Number((Math.round((y + error) / place) * place).toPrecision(10))
  })
}
