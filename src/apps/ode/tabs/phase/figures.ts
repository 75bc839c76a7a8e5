import { finiteRange } from '../../../../kit/plot/painters/data.ts'
import { drawDot, drawPath } from '../../../../kit/plot/painters/plane.ts'
import { contoursOf } from '../../analysis/levels.ts'
import type { EquilibriumClass, Jacobian } from '../../analysis/linearization.ts'
import { type PlaneFunction, type Point, traceOrbit, widenBox } from '../../analysis/tracers.ts'
import { colorOf, drawDirections, drawRing, type Figure, type Legend } from '../../parts/figure.ts'
import type { OdeState } from '../../state.ts'

export type Equilibrium = EquilibriumClass & { point: Point; jacobian: Jacobian }

export interface System {
  f: PlaneFunction
  g: PlaneFunction
  equilibria: Equilibrium[]
  onCurves: Point[]
  /** An equilibrium outside the window. */
  beyond?: Point
}

const INKS = { 'asintóticamente estable': 'good', inestable: 'bad', indeterminada: 'warn' } as const

export function phaseFigure(state: OdeState['phase'], { f, g, equilibria, onCurves }: System): Figure {
  const legend: Legend = []
  if (state.showNull) legend.push([2, 'nulclina x′ = 0'], [4, 'nulclina y′ = 0'])
  if (state.seeds.length) legend.push([0, 'trayectoria (t > 0; a trazos t < 0)'])
  if (equilibria.length || onCurves.length) {
    legend.push(['good', 'equilibrio estable'], ['bad', 'inestable'], ['warn', 'centro / no hiperbólico'])
  }
  return {
    bounds: state.box,
    legend,
    under(ctx, vp, colors) {
      if (state.showField)
        drawDirections(ctx, vp, colorOf(colors, 'muted', 0.6), (x, y) => [f(x, y), g(x, y)], 2)
    },
    *curves(window) {
      for (const [side, ink] of state.showNull
        ? ([
            [f, 2],
            [g, 4],
          ] as const)
        : []) {
        yield { lines: contoursOf(side, widenBox(window, 0.2))(0), ink, dash: [7, 4] }
      }
      const options = {
        ds: Math.max(window[1] - window[0], window[3] - window[2]) / 400,
        tMax: 200,
        box: widenBox(window),
      }
      for (const seed of state.seeds) {
        const forwards = untilClosed(traceOrbit(f, g, seed, options), options.ds)
        yield { lines: [forwards.points], ink: 0, width: 2.1 }
        if (forwards.isClosed) continue
        yield {
          lines: [traceOrbit(f, g, seed, { ...options, dir: -1 })],
          ink: 0,
          alpha: 0.55,
          width: 1.6,
          dash: [4, 3],
        }
      }
    },
    over(ctx, vp, colors) {
      for (const seed of state.seeds) drawDot(ctx, vp, seed, colorOf(colors, 0), 3.2)
      for (const point of onCurves) drawDot(ctx, vp, point, colors.warn, 2.5)
      const reach = 0.18 * Math.max(vp.xmax - vp.xmin, vp.ymax - vp.ymin)
      for (const { point, type, eig, stability } of equilibria) {
        const directions = state.showEig && (type === 'silla' || type === 'nodo') ? eig.vectors : []
        for (const [k, [u, v]] of directions.entries()) {
          const ends = [-reach, reach].map((by): Point => [point[0] + by * u, point[1] + by * v])
          drawPath(ctx, vp, ends, {
            stroke: eig.values[k]!.re < 0 ? colors.good : colors.bad,
            width: 1.6,
            dash: [2, 3],
          })
        }
        const color = colors[INKS[stability]]
        drawRing(ctx, vp, point, color, 4.5, stability === 'inestable' ? colors.bg : color)
      }
    },
  }
}

/** An orbit that passes through its start again, lap after lap, is drawn once: its laps would only weigh on every frame. */
function untilClosed(points: number[][], ds: number) {
  const [x0 = 0, y0 = 0] = points[0]!
  const returns: number[] = []
  let isAway = false
  let isTrue = true
  for (let n = 1; n < points.length; n++) {
    const [[ax = 0, ay = 0], [bx = 0, by = 0]] = [points[n - 1]!, points[n]!]
    const distance = Math.hypot(bx - x0, by - y0)
    if (distance > 3 * ds) isAway = true
    else if (isAway && distance <= ds) {
      isAway = false
      returns.push(n)
      isTrue &&=
        Math.abs((bx - ax) * (y0 - ay) - (by - ay) * (x0 - ax)) < 0.2 * ds * Math.hypot(bx - ax, by - ay)
    }
  }
  const [first = 0, last = 0] = [returns[0], returns.at(-1)]
  const isClosed = isTrue && returns.length > 1 && points.length - last <= first + 3
  return { points: isClosed ? [...points.slice(0, first + 1), points[0]!] : points, isClosed }
}

/** x(t) and y(t) from a point. */
export function timeFigure({ f, g }: System, seed?: Point): Figure {
  if (!seed) return { bounds: [0, 10, -1, 1], legend: [] }
  const orbit = traceOrbit(f, g, seed, { ds: 0.01, tMax: 40, maxSteps: 8000 })
  const [low, high] = finiteRange(orbit.flatMap((point) => point.slice(0, 2)))
  return {
    bounds: widenBox([0, orbit.at(-1)![2] || 10, low, high], 0.06),
    legend: [
      [0, 'x(t)'],
      [1, 'y(t)'],
    ],
    curves: () => [0, 1].map((ink) => ({ ink, lines: [orbit.map((point) => [point[2], point[ink]!])] })),
  }
}
