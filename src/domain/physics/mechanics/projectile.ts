import { runAtOnce } from '../../../engines/slices.ts'
import { integrateAdaptive } from '../../ode/adaptive.ts'
import { type OdeField, stepRk4 } from '../../ode/runge-kutta.ts'
import { bisect } from '../bisect.ts'

export type DragLaw = 'none' | 'linear' | 'quad'

/** In SI units; the angle is in degrees above the horizontal. */
export interface ProjectileInput {
  v0: number
  deg: number
  h0: number
  g: number
  drag: DragLaw
  /** b/m in 1/s for linear drag, c/m in 1/m for quadratic. */
  k: number
}

export type ProjectileRun = ReturnType<typeof simulateProjectile>

/** A flight until it lands: its time T, range R and greatest height H, and rows [t, x, y, vx, vy] to draw it by. */
export function simulateProjectile({ v0, deg, h0, g, drag: asked, k }: ProjectileInput) {
  const isStopped = h0 === 0 && deg <= 0
  const drag = k > 0 && !isStopped ? asked : 'none'
  const angle = (deg * Math.PI) / 180
  const start: State = [0, h0, Math.abs(deg) === 90 ? 0 : v0 * Math.cos(angle), v0 * Math.sin(angle)]
  const { motion, T, apex } = FLIGHTS[drag](start, g, k)
  const [R, , vx, vy] = motion(T)
  const rows = Array.from({ length: ROWS }, (_, i): [t: number, ...State] => {
    // In air the path bends early, and ends in a long straight fall.
    const t = T * (i / ROWS) ** (drag === 'none' ? 1 : 2)
    return [t, ...motion(t)]
  })
  rows.push([T, R, 0, vx, vy])
  const pts = rows.map(([, x, y]) => [x, y] as const)
  return { g, drag, k, motion, rows, pts, T, R, H: motion(apex)[1], vImpact: Math.hypot(vx, vy) }
}

/** For 0 ≤ t ≤ T. */
export function projectileStateAt({ motion, drag, g, k }: ProjectileRun, t: number) {
  const [x, y, vx, vy] = motion(t)
  return { t, pos: [x, Math.max(0, y)], vel: [vx, vy], acc: acceleration(drag, g, k, vx, vy) } as const
}

const ROWS = 200

type State = readonly [x: number, y: number, vx: number, vy: number]

interface Flight {
  motion(t: number): State
  /** The times of the landing and of the highest point. */
  T: number
  apex: number
}

const FLIGHTS: Record<DragLaw, (start: State, g: number, k: number) => Flight> = {
  none: ([, h0, vx, vy], g) => ({
    motion: (t) => [vx * t, h0 + (vy - (g * t) / 2) * t, vx, vy - g * t],
    T: (vy + Math.sqrt(vy * vy + 2 * g * h0)) / g,
    apex: Math.max(0, vy / g),
  }),

  linear([, h0, vx, vy], g, k) {
    function motion(t: number): State {
      const [left, coasted] = [Math.exp(-k * t), -Math.expm1(-k * t) / k]
      const fallen = k * t < 1e-5 ? t * t * (1 / 2 - (k * t) / 6) : (t - coasted) / k
      return [vx * coasted, h0 + vy * coasted - g * fallen, vx * left, vy * left - g * coasted]
    }
    // It stays under the line that it tends to, which meets the ground at this time.
    return locateEvents(motion, (k * h0 + Math.abs(vy)) / g + 1 / k)
  },

  quad(start, g, k) {
    const field: OdeField = (_, [, , vx, vy]) => [vx!, vy!, ...acceleration('quad', g, k, vx!, vy!)]
    const inVacuum = FLIGHTS.none(start, g, 0).T
    const { t: times, y: states } = runAtOnce(
      integrateAdaptive(field, 0, start, 1e6 * inVacuum, {
        tol: 1e-11,
        h0: inVacuum / 200,
        hMax: inVacuum / 8,
        stop: (_, [, y]) => y! < 0,
      }),
    )
    function motion(t: number): State {
      const last = times.findLastIndex((time) => time <= t)
      const [x, y, vx, vy] = stepRk4(field, 0, states[last]!, t - times[last]!)
      return [x!, y!, vx!, vy!]
    }
    return locateEvents(motion, times.at(-1)!)
  },
}

function locateEvents(motion: Flight['motion'], underground: number): Flight {
  const apex = bisect((t) => motion(t)[3] <= 0, 0, underground)
  return { motion, apex, T: bisect((t) => motion(t)[1] <= 0, apex, underground) }
}

function acceleration(drag: DragLaw, g: number, k: number, vx: number, vy: number) {
  const rate = drag === 'quad' ? k * Math.sqrt(vx * vx + vy * vy) : drag === 'linear' ? k : 0
  return [-rate * vx, -g - rate * vy] as const
}
