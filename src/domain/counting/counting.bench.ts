/*
 * Benchmarks three heavy jobs: a large factorial, a large partition count and a listing with very
 * long cases.
 */
import { runAtOnce } from '../../engines/slices.ts'
import { countByType } from './count-types.ts'
import { listCases } from './listing.ts'

export default {
  '10000! with its steps': () => countByType('fact', { n: 10_000 }),
  'partitions of 10000': () => countByType('part', { n: 10_000 }),
  'listing of a million names': () => runAtOnce(listCases('VR', { n: 10, r: 100_000 })),
}
