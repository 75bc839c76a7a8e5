import { validateDistParams } from '../../../domain/statistics/distributions/distribution.ts'
import { getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { settleFields } from '../../../engines/tree/number-marks.ts'
import { PROBABILITY_TYPES, type StatsState } from '../state.ts'

type Settings = StatsState['dist']

export const BOUNDS = ['a', 'b'] as const
export type Bound = (typeof BOUNDS)[number]

/** Keeps what is asked in step with its distribution: bounds that nobody typed change with it. */
export function createQuestion(settings: Settings) {
  const typed = new Set<Bound>()
  const asked = new Map<Settings['id'], Record<Bound, string>>()
  let first = firstBounds(settings)
  return {
    typed,
    /** Bounds belong to their distribution, and come back with it; `kept` are typed for the next one. */
    choose(id: Settings['id'], kept: readonly Bound[]) {
      asked.set(settings.id, { a: settings.a, b: settings.b })
      settings.id = id
      first = firstBounds(settings) ?? first
      const next = asked.get(id) ?? first
      for (const key of BOUNDS) {
        if (kept.includes(key)) continue
        typed.delete(key)
        if (next) settings[key] = next[key]
      }
    },
    /** A parameter is another. */
    follow(values: Record<string, string>) {
      settings.params[settings.id] = values
      const next = firstBounds(settings)
      if (!next) return
      for (const key of BOUNDS)
        if (!typed.has(key) && settings[key] === first?.[key]) settings[key] = next[key]
      first = next
    },
    /** Gives the parameters that nobody typed their first values, and the kinds of question that there are. */
    prepare() {
      first = firstBounds(settings) ?? first
      const distribution = getDistribution(settings.id)
      const values = { ...settings.params[settings.id] }
      for (const { key, value } of distribution.params) values[key] ??= String(value)
      const isDiscrete = distribution.kind === 'discrete'
      if (!isDiscrete && settings.mode === 'eq') settings.mode = 'le'
      return {
        distribution,
        values,
        modes: PROBABILITY_TYPES.filter(([mode]) => isDiscrete || mode !== 'eq'),
      }
    },
  }
}

/** The bounds that a question begins with: of a normal distribution its middle 95 %, of a count a few. */
export function firstBounds({ id, params }: Settings): Record<Bound, string> | undefined {
  if (id !== 'normal') {
    const counts = id !== 'multinomial' && getDistribution(id).kind === 'discrete'
    return counts ? { a: '0', b: '2' } : { a: '-1.96', b: '1.96' }
  }
  try {
    const { fields } = settleFields(params[id] ?? { mu: '0', sigma: '1' })
    const { mu, sigma } = validateDistParams(getDistribution(id), fields)
    const at = (z: number) => writeNumber(mu! + z * sigma!, 12).typed
    return { a: at(-1.96), b: at(1.96) }
  } catch {
    return
  }
}
