import {
  createOpAmpSimulator,
  type Experiment,
  extremesOf,
  type Sweep,
} from '../../../../domain/physics/op-amp/simulator.ts'
import { runInSlices } from '../../../../engines/slices.ts'
import { computeScopeScale } from '../../kit/oscilloscope.ts'

export type Session = Awaited<ReturnType<typeof startSession>>

/** An experiment on the screen: its present sweep, the one before, and the scales that its first one set. */
export async function startSession(experiment: Experiment, signal: AbortSignal) {
  const simulator = createOpAmpSimulator(experiment)
  const first = await runInSlices(simulator.next(), signal)
  const { traces } = first.real ?? first.ideal
  const scales = Object.fromEntries(
    Object.entries(traces).map(([key, trace]) => {
      // What the ideal circuit asks for must not flatten the real trace.
      const most =
        first.real && experiment.id !== 'howland' ? 2 * experiment.opamp.Vsat : Number.POSITIVE_INFINITY
      const [own, wanted] = [extremesOf(trace), key === 'vo' ? extremesOf(first.ideal.traces.vo!) : undefined]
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
  let upcoming: Sweep | 'asked' | undefined
  const session = {
    experiment,
    simulator,
    scales,
    sweep: first,
    previous: undefined as Sweep | undefined,
    largestCurrent: largestCurrent(first),
    /** Has the next sweep recorded while this one is drawn. */
    prepare() {
      if (upcoming) return
      upcoming = 'asked'
      runInSlices(simulator.next(), signal).then(
        (sweep) => {
          upcoming = sweep
        },
        // Another experiment has taken this one's place.
        () => {},
      )
    },
    /** Goes on to the next sweep; false while that is not ready. */
    advance(): boolean {
      if (typeof upcoming !== 'object') return false
      Object.assign(session, {
        previous: session.sweep,
        sweep: upcoming,
        largestCurrent: largestCurrent(upcoming),
      })
      upcoming = undefined
      return true
    },
  }
  return session
}

function largestCurrent({ ideal, real }: Sweep): number {
  const currents = (real ?? ideal).moments.flatMap(({ i }) => Object.values(i)).filter(Number.isFinite)
  return currents.reduce((most, current) => Math.max(most, Math.abs(current)), 1e-30)
}
