/** What the tab says and shows of a session, apart from the elements that it does so on. */
import { formatDecimal, formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { longestPeriod } from '../../../../domain/physics/electricity/signal.ts'
import { activeParams, OpAmpModelPresets, PARAMS } from '../../../../domain/physics/op-amp/configurations.ts'
import {
  type Experiment,
  extremesOf,
  SAMPLES,
  type SweepRecord,
} from '../../../../domain/physics/op-amp/simulator.ts'
import { formatReadings } from '../../kit/format.ts'
import type { ScopeData } from '../../kit/oscilloscope.ts'
import { type Channel, isVisible } from './channels.ts'
import type { SchematicFrame } from './schematic.ts'
import type { Session } from './session.ts'
import { KINDS, type Settings } from './settings.ts'
import { isComparator } from './warnings.ts'

/** The value of a channel where the beam is. */
function readChannel(session: Session, { key, unit }: Channel): string {
  const { record, k } = session.present()
  // A sample that does not exist becomes NaN rather than 0, so that it cannot pass for a
  // measurement.
  const value = record.traces[key]!.value[k] ?? Number.NaN
  // Less than a millionth of a division reads as 0: at 1 V/div, 0.3 µV of numerical residue is not
  // shown as a value. NaN fails the comparison and goes on to the formatter.
  return formatEngineering(Math.abs(value) < 1e-6 * session.scales[key]!.div ? 0 : value, unit, 3)
}

export function liveLine(session: Session): string {
  const { k, moment } = session.present()
  const { real, window, id } = session.experiment
  // `schmitt` reads its first op-amp and the other circuits their last. Without a moment the value
  // is NaN.
  const vd = moment?.vd.at(id === 'schmitt' ? 0 : -1) ?? Number.NaN
  // Dividing by SAMPLES − 1 makes the last sample fall exactly on the end of the window. Extra
  // channels are left out, and v₊ − v₋ is added for a real op-amp.
  return formatReadings(
    `t = ${formatEngineering((k * window) / (SAMPLES - 1), 's', 3)}`,
    ...session.channels
      .filter(({ isExtra }) => !isExtra)
      .map((channel) => `${channel.name} = ${readChannel(session, channel)}`),
    ...(real ? [`v₊ − v₋ = ${formatEngineering(Math.abs(vd) < 1e-12 ? 0 : vd, 'V', 2)}`] : []),
  )
}

/** On a phone, the schematic that shows these values is far above the answer. */
export const partsLine = ({ values, ...choice }: Experiment): string =>
  formatReadings(
    ...activeParams(choice).map((key) => {
      // The underscore marks a subscript in the schematic; plain text drops it.
      const [name, kind] = PARAMS[key]
      return `${name.replace('_', '')} = ${values[key] === Number.POSITIVE_INFINITY ? '∞' : formatEngineering(values[key], KINDS[kind][0])}`
    }),
  )

/** The output comes first: it has the left scale. */
export function scopeData(
  { experiment, channels, sweep, previous, scales }: Session,
  settings: Settings,
): ScopeData {
  const model = settings.modelo === 'propio' ? 'propio' : OpAmpModelPresets[settings.modelo].name
  // Filtering makes a new array, so sorting in place leaves the session's own order alone. The
  // sort is stable: behind `vo` the channels keep their order.
  const shown = channels
    .filter((channel) => isVisible(settings, channel))
    .sort((one, other) => Number(other.key === 'vo') - Number(one.key === 'vo'))
  // The real sweep is drawn when there is one, else the ideal. The ideal output then appears as a
  // ghost if the setting asks for it. The trigger is named in the header when the signals have a
  // finite period, which constant ones lack.
  return {
    tdiv: experiment.window / 10,
    header:
      (sweep.real ? `REAL · ${model}` : 'IDEAL') +
      (Number.isFinite(longestPeriod(experiment.signals)) ? ' · disparo CH1 ↑' : ''),
    channels: shown.map(({ key, ...channel }) => ({
      ...channel,
      scale: scales[key]!,
      trace: (sweep.real ?? sweep.ideal).traces[key]!,
      previous: (previous?.real ?? previous?.ideal)?.traces[key],
      ghost: key === 'vo' && sweep.real && settings.fantasma ? sweep.ideal.traces.vo : undefined,
      lim: key === 'vo' && !isComparator(experiment) ? sweep.real?.lim : undefined,
    })),
  }
}

/** What the schematic shows where the beam is, so many seconds after it was last drawn. */
export function schematicFrame(session: Session, settings: Settings, seconds: number): SchematicFrame {
  const { experiment, channels, largestCurrent } = session
  const { record, k, moment } = session.present()
  // Hidden channels get no reading, and the schematic hides a probe that has none.
  const visible = channels.filter((channel) => isVisible(settings, channel))
  return {
    // A missing moment or an unknown part gives NaN, which hides the current instead of showing it
    // at rest.
    shareOf: (part) => (moment?.i[part] ?? Number.NaN) / largestCurrent,
    seconds,
    lim: isComparator(experiment) ? 0 : (record.lim[k] ?? 0),
    readings: Object.fromEntries(visible.map((channel) => [channel.key, readChannel(session, channel)])),
  }
}

export function figuresOf({ experiment: { opamp, window }, channels, sweep }: Session) {
  const { name, unit } = channels.find(({ key }) => key === 'vo')!
  // Infinite samples are looked for separately in the bounds `lo` and `hi`, so an ideal output
  // without limit reads «∞» on the side where it occurs. Without extremes both ends are NaN.
  const range = ({ traces }: SweepRecord) => {
    const { lo, hi } = traces.vo!
    const { max = Number.NaN, min = Number.NaN } = extremesOf(traces.vo!) ?? {}
    const top = hi.includes(Number.POSITIVE_INFINITY) ? '∞' : formatEngineering(max, unit, 3)
    return `${top} · ${lo.includes(Number.NEGATIVE_INFINITY) ? '−∞' : formatEngineering(min, unit, 3)}`
  }
  // SR is held in V/s: 500000 is shown as 0.5 V/µs.
  const model = `${formatDecimal(opamp.A0)} · ${formatEngineering(opamp.GBW, 'Hz')} · ${formatDecimal(opamp.SR / 1e6)} V/µs`
  // The two rows about the real op-amp are false when just the ideal one was simulated, so the
  // caller has to skip them.
  return [
    ['Vsat = Vcc − caída', formatEngineering(opamp.Vsat, 'V')],
    [`${name} ideal: máx · mín`, range(sweep.ideal)],
    sweep.real ? ([`${name} real: máx · mín`, range(sweep.real)] as const) : false,
    sweep.real ? (['A₀ · GBW · SR', model] as const) : false,
    [
      'Base de tiempos',
      `${formatEngineering(window / 10, 's')}/div (ventana ${formatEngineering(window, 's')})`,
    ],
  ] as const
}
