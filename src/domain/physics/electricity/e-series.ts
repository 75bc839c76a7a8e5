/*
 * Builds the preferred-value series of one decade and finds the member nearest to a given value,
 * scaled to that value's decade.
 */
import { demand, isPositive } from '../checks.ts'

const E24 = [
  1, 1.1, 1.2, 1.3, 1.5, 1.6, 1.8, 2, 2.2, 2.4, 2.7, 3, 3.3, 3.6, 3.9, 4.3, 4.7, 5.1, 5.6, 6.2, 6.8, 7.5, 8.2,
  9.1,
]
/**
 * Follows the formula 10^(k/96) to two decimals: k = 1 gives 1.02.
 */
const E96 = Array.from({ length: 96 }, (_, at) => Number((10 ** (at / 96)).toFixed(2)))
const every = (values: number[], nth: number) => values.filter((_, at) => at % nth === 0)

/** The preferred values of one decade, by IEC 60063. */
export const ESeriesTable = { E6: every(E24, 4), E12: every(E24, 2), E24, E48: every(E96, 2), E96 }
export type ESeries = keyof typeof ESeriesTable

/** The nearest value that is made, by ratio. */
export function nearestESeriesValue(value: number, series: ESeries = 'E24'): number {
  demand(isPositive(value), 'El valor debe ser un número positivo.')
  const decade = Math.floor(Math.log10(value))
  const distance = (candidate: number) => Math.abs(Math.log(candidate / value))
  // The 10 opens the next decade, so that 9.9 goes to 10 and not to 9.1. On a tie the smaller
  // value stays.
  return [...ESeriesTable[series], 10]
    .map((digits) => Number(`${digits}e${decade}`))
    .reduce((best, candidate) => (distance(candidate) < distance(best) ? candidate : best))
}
