import {
  createOpAmpSimulator,
  type Experiment,
  extremesOf,
  SAMPLES,
  type Sweep,
} from '../../../../domain/physics/op-amp/simulator.ts'
import { runInSlices } from '../../../../engines/slices.ts'
import { computeScopeScale } from '../../kit/oscilloscope.ts'
import { channelsOf } from './channels.ts'

/** How long the beam takes across the screen. */
const SWEEP_SECONDS = 4

export type Session = Awaited<ReturnType<typeof startSession>>

/**
 * An experiment on the screen: its present sweep with the beam on it, the one before, and the scales that its first one
 * set. `isStill` shows whole sweeps.
 */
export async function startSession(experiment: Experiment, signal: AbortSignal, isStill: boolean) {
  const simulator = createOpAmpSimulator(experiment)
  const first = await runInSlices(simulator.next(), signal)
  /** The first sweep is there at once. */
  let progress = 1
  let upcoming: Sweep | 'asked' | undefined

  /** Has the next sweep recorded while this one is drawn. */
  function prepare() {
    if (upcoming) return
    upcoming = 'asked'
    runInSlices(simulator.next(), signal).then(
      (sweep) => {
        upcoming = sweep
      },
      // Another experiment has taken this one's place.
      () => {},
    )
  }

  const session = {
    experiment,
    channels: channelsOf(experiment),
    simulator,
    scales: scalesOf(experiment, first),
    sweep: first,
    previous: undefined as Sweep | undefined,
    largestCurrent: largestCurrent(first),
    /** How far it is across the screen, from 0 to 1. */
    beam: () => (isStill ? 1 : Math.min(1, progress)),
    /** The circuit where the beam is, and the number of that sample. */
    present() {
      const record = session.sweep.real ?? session.sweep.ideal
      const k = Math.max(0, Math.min(record.moments.length - 1, Math.round(session.beam() * (SAMPLES - 1))))
      return { record, k, moment: record.moments[k] }
    },
    /** Moves the beam; true when it begins the next sweep. While that is not ready, it waits at the end of this one. */
    step(dt: number): boolean {
      prepare()
      progress += dt / SWEEP_SECONDS
      if (progress < 1 || typeof upcoming !== 'object') return false
      session.previous = session.sweep
      session.sweep = upcoming
      session.largestCurrent = largestCurrent(upcoming)
      upcoming = undefined
      progress = 0
      return true
    },
  }
  return session
}

function scalesOf({ id, opamp }: Experiment, { ideal, real }: Sweep) {
  const { traces } = real ?? ideal
  return Object.fromEntries(
    Object.entries(traces).map(([key, trace]) => {
      // What the ideal circuit asks for must not flatten the real trace.
      const most = real && id !== 'howland' ? 2 * opamp.Vsat : Number.POSITIVE_INFINITY
      const [own, wanted] = [extremesOf(trace), key === 'vo' ? extremesOf(ideal.traces.vo!) : undefined]
      const values = [
        own?.min,
        own?.max,
        wanted && Math.max(-most, Math.min(most, wanted.min)),
        wanted && Math.max(-most, Math.min(most, wanted.max)),
      ].filter((value) => value !== undefined)
      const swing = Math.max(...[own, wanted].map((range) => (range ? range.max - range.min : 0)))
      return [key, computeScopeScale(Math.min(...values), Math.max(...values), swing)]
    }),
  )
}

function largestCurrent({ ideal, real }: Sweep): number {
  const currents = (real ?? ideal).moments.flatMap(({ i }) => Object.values(i)).filter(Number.isFinite)
  return currents.reduce((most, current) => Math.max(most, Math.abs(current)), 1e-30)
}
