import { formatEngineering, formatLive } from '../../../../domain/physics/electricity/electric-values.ts'
import { formatReadings } from '../../kit/format.ts'
import { acHeadline, acReadouts, acSteps } from './ac-results.ts'
import { dcHeadline, dcReadouts, dcSteps } from './dc-results.ts'
import { partsOf, type RlcScenario } from './scenario.ts'

/** The values at a time, and whether the transient is over by then. */
export function liveLine(run: RlcScenario, t: number): string {
  const values = run.at(t)
  const volts = (value: number) => formatLive(value, run.vmax, 'V')
  const [time, current] = [`t = ${formatEngineering(t, 's')}`, `i = ${formatLive(values.i, run.imax, 'A')}`]
  if (run.tipo === 'ac') {
    return (
      formatReadings(time, `v = ${volts(values.v)}`, current) + (t < run.over ? ' (con transitorio)' : '')
    )
  }
  const drops = partsOf(run).map(({ part }) => `v_${part} = ${volts(values[`v${part}`])}`)
  return formatReadings(t > run.over ? `${time} (régimen permanente)` : time, current, ...drops)
}

export function resultsOf(run?: RlcScenario) {
  if (!run) return { headline: '', rows: [], steps: [] }
  return run.tipo === 'dc'
    ? { headline: dcHeadline(run), rows: dcReadouts(run), steps: dcSteps(run) }
    : { headline: acHeadline(run), rows: acReadouts(run), steps: acSteps(run) }
}
