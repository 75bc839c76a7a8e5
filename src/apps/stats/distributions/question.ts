import { getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import { PROBABILITY_TYPES, type StatsState } from '../state.ts'

type Settings = StatsState['dist']

/** Where nobody wrote bounds, a question begins with these: the middle 95 % of a standard normal variable, or a few counts. */
export const firstBounds = ({ id }: Settings): Record<'a' | 'b', string> =>
  isDiscrete(id) ? { a: '0', b: '2' } : { a: '-1.96', b: '1.96' }

/** What is asked. A continuous variable is not asked for a single value. */
export function questionOf(settings: Settings) {
  const { a, b } = firstBounds(settings)
  const mode = modesFor(settings.id).some(([mode]) => mode === settings.mode) ? settings.mode : 'le'
  return { ...settings, a: settings.a ?? a, b: settings.b ?? b, mode }
}

export const modesFor = (id: Settings['id']) =>
  PROBABILITY_TYPES.filter(([mode]) => mode !== 'eq' || isDiscrete(id))

const isDiscrete = (id: Settings['id']) => id !== 'multinomial' && getDistribution(id).kind === 'discrete'
