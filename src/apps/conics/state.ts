import * as saved from '../../kit/frames/schema.ts'
import { DEFAULT_SHOW } from '../../kit/plot/painters/conic.ts'
import { planeStyleSchema as style } from '../../kit/plot/plane-style.ts'

/** The largest coordinate of a point that is typed or dragged. */
export const FARTHEST = 1e9
/** The orbits that may be written: from the innermost planets of other stars to the comets that come but once. */
export const AXIS_REACH = [0.01, 1e5] as const
export const ECCENTRICITY_REACH = [0, 0.9999] as const
/** What may be written for a conic by its focus and directrix: the eccentricity, and how far they are apart. */
export const FOCAL_REACH = { e: [0, 100], p: [0.01, 1e5] } as const

const show = saved.view(DEFAULT_SHOW)
const coordinate = (value: number) => saved.between(value, -FARTHEST, FARTHEST)
const point = (x: number, y: number) => saved.tuple(coordinate(x), coordinate(y))

export const conicsSchema = saved.record({
  tab: saved.place('gen'),
  gen: { eq: 'x^2 + 4y^2 - 2x + 16y + 13 = 0', style, show },
  build: saved
    .record({
      type: saved.choice(['circle', 'ellipse', 'hyperbola', 'parabola'], 'ellipse'),
      mode: {
        circle: saved.choice<string>(['cr', '3p', 'dia']),
        ellipse: saved.choice<string>(['foci', 'cab']),
        hyperbola: saved.choice<string>(['cab', 'foci']),
        parabola: saved.choice<string>(['vf', 'fd', '3p']),
      },
      P: {
        C: point(1, 1),
        P1: point(-2, 3),
        P2: point(1, 0),
        P3: point(2, 3),
        A: point(-2, -1),
        B: point(4, 3),
        V: point(0, 0),
        F: point(0, 1),
        D1: point(-3, -1),
        D2: point(3, -1),
        F1: point(-3, 0),
        F2: point(3, 0),
      },
      r: '3',
      a: '4',
      b: '3',
      th: '0',
      // The 2a of an ellipse and of a hyperbola: what is typed is written into both, but no example of the same foci could be both.
      s: '10',
      d: '4',
      style,
      show,
    })
    .after(withDifference),
  locus: saved
    .record({
      mode: saved.choice(['garden', 'hyper', 'parab', 'ecc']),
      F1: point(-3, 0),
      F2: point(3, 0),
      a: saved.between(5, 0.1, 2 * FARTHEST),
      ha: saved.between(2, 0.1, 2 * FARTHEST),
      F: point(0, 1),
      D: point(0, -1),
      e: saved.between(0.6, ...FOCAL_REACH.e),
      p: saved.between(3, ...FOCAL_REACH.p),
      style,
    })
    // Once, only its height was known.
    .after(({ d, ...rest }) => (typeof d === 'number' ? { D: [Object(rest.F)[0] ?? 0, d], ...rest } : rest)),
  polar: {
    text: 'r = 6/(1 + 0.5 cos θ)',
    e: saved.between(0.5, 0, 1e12),
    p: saved.between(12, 1e-24, 1e24),
    trig: saved.choice(['cos', 'sin']),
    sign: saved.choice([1, -1]),
    circle: saved.between(0, 0, 1e12),
    th: saved.between(60, 0, 360),
    polarGrid: true,
    show: saved.view({ asym: true, def: true }),
    style,
  },
  cone: { alpha: saved.whole(30, 10, 75), beta: saved.whole(30, 0, 89), c: saved.between(1.3, -2, 2) },
  tan: {
    eq: 'x^2/9 + y^2/4 = 1',
    mode: saved.choice(['point', 'slope', 'reflect']),
    P: point(5, 2),
    m: saved.between(1, -FARTHEST, FARTHEST),
    rays: saved.whole(12, 2, 36),
    style,
  },
  pts: {
    mode: saved.choice(['five', 'cut']),
    pts: saved.tuple(point(-3, 0), point(-1, 2), point(3, 2), point(3, 0), point(0, -2)),
    e1: 'x^2 + y^2 = 25',
    e2: 'y = x + 1',
    style,
  },
  orbit: {
    a: saved.between(2, ...AXIS_REACH),
    e: saved.between(0.6, ...ECCENTRICITY_REACH),
    sectors: saved.whole(12, 4, 24),
    style,
  },
})

export type ConicsState = saved.StateOf<typeof conicsSchema>

/** Once, `s` was also that of the hyperbola, for which its example is too large unless the foci were moved. */
function withDifference(stored: Record<string, unknown>): unknown {
  const { s, P } = stored
  const { F1, F2 } = { F1: [-3, 0], F2: [3, 0], ...Object(P) }
  const apart = Math.hypot(F1?.[0] - F2?.[0], F1?.[1] - F2?.[1])
  return s !== undefined && (s !== '10' || apart > 10) ? { d: s, ...stored } : stored
}
