/*
 * Plots one of four relations of the plate capacitor and lets its present point be dragged where
 * the horizontal axis is a setting. `show` turns a state into a chart in SI units, and `place`
 * divides by the factors of the axes to get the units shown. A drag goes the other way: the
 * position is turned back into SI, handed to `change`, and comes back through `show` with a new
 * state. The chart is then new, but the axes stay as they were until a `show` outside a drag.
 */
import { plateCapacitance } from '../../../../domain/physics/electricity/capacitors.ts'
import { axisScale } from '../../../../domain/physics/electricity/electric-values.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPath } from '../../../../kit/plot/tool-plane.ts'
import { snapTo } from '../../kit/fields.ts'
import { drawGlowPoint } from '../../kit/painters/bodies.ts'
import { drawCaptions } from '../../kit/painters/captions.ts'
import { type Point, toScreen } from '../../kit/painters/lines.ts'
import { polyline } from '../../kit/stage/pen.ts'
import { type Tone, toneColor } from '../../kit/tones.ts'
import { type CapacitorsLab, FIELDS, type PlateState, type Settings } from './settings.ts'

/** One quantity of the plate capacitor against another. Its present point is dragged to move the slab or the plate. */
export function createPlateGraph(
  lab: CapacitorsLab,
  first: PlateState,
  change: (changes: Partial<Settings>) => void,
) {
  let chart = CHARTS[lab.settings.graf](first)
  /** Kept during a drag, so that neither the view nor its units move under the finger. */
  let axes = chart
  // Up only while `onDrag` runs `change`, which calls `show` before it returns; that is how `show`
  // knows where the new state comes from.
  let isDragged = false
  // The plane is given this very array, so `show` must rewrite it in place; a new array would not
  // reach the plane.
  const letters: [string, string] = ['', '']
  // It divides by `axes`, not by the chart's own axes: during a drag the new points must be drawn
  // in the units still on display. On the fraction axis 0.5 / 0.01 gives 50 %.
  const place = ([x, y]: Point): [number, number] => [x / axes.x.f, y / axes.y.f]

  const plane = lab.plane({
    label: 'Gráfica del condensador',
    style: lab.settings.gstyle,
    letters,
    equal: false,
    margin: 0.1,
    bounds: () => [0, axes.x.reach / axes.x.f, 0, axes.y.reach / axes.y.f],
    draw(ctx, vp, colors, { width, labels }) {
      const [x, y] = place(chart.now)
      // Only the V–Q chart has nothing to drag. There the triangle under the line up to the
      // present point has the area ½QV, the stored energy.
      if (!chart.dragged)
        drawPath(ctx, vp, polyline(0, 0, x, y, x, 0), { fill: withAlpha(colors.accent, 0.18) })
      for (const { points, tone } of chart.curves) {
        const other = { width: 1.4, dash: tone === 'muted' ? [5, 4] : [] }
        drawPath(ctx, vp, points.map(place), {
          stroke: toneColor(colors, tone),
          ...(tone === 'accent' ? { width } : other),
        })
      }
      drawPath(ctx, vp, polyline(x, 0, x, y, 0, y), { stroke: colors.muted, width: 1, dash: [3, 3] })
      drawGlowPoint(ctx, ...toScreen(vp, [x, y]), colors.accent, colors, 6)
      drawCaptions(
        { ctx, vp, colors, labels },
        chart.names.map(({ text, at, tone = 'accent' }) => {
          const [px, py] = toScreen(vp, place(at))
          return { text, at: [px + 6, py - 9], color: toneColor(colors, tone) }
        }),
      )
    },
    // Within 18 px of the present point it gives the setting to be moved, and null elsewhere.
    hit(px, py, vp) {
      const [x, y] = toScreen(vp, place(chart.now))
      return Math.hypot(px - x, py - y) <= 18 ? chart.dragged : null
    },
    // Only the horizontal position counts, since the height follows from the new state. 50 on the
    // % axis becomes 50 × 0.01 = 0.5 before it is snapped to the field.
    onDrag(key, x) {
      isDragged = true
      change({ [key]: snapTo(FIELDS[key], x * axes.x.f) })
      isDragged = false
    },
  })
  plane.el.classList.add('cap-graph')

  return {
    el: plane.el,
    show(state: PlateState) {
      chart = CHARTS[lab.settings.graf](state)
      if (isDragged) return
      axes = chart
      letters.splice(0, 2, ...[axes.x, axes.y].map(({ name, u }) => `${name} (${u})`))
      plane.fit()
    },
  }
}

/** Its points are in SI units. */
interface Chart {
  x: Axis
  y: Axis
  now: Point
  /**
   * The setting that the x axis stands for; left out where neither axis is one.
   */
  dragged?: 'f' | 'd'
  curves: { points: Point[]; tone: Tone }[]
  names: { text: string; at: Point; tone?: Tone }[]
}

type Axis = ReturnType<typeof axis>
/**
 * `reach` is the upper end in SI units; the factor `f` and the unit `u` for display come from
 * `axisScale`.
 */
const axis = (name: string, unit: string, reach: number) => ({ name, reach, ...axisScale(reach, unit) })
const FRACTION: Axis = { name: 'f', reach: 1, f: 0.01, u: '%' }

/**
 * 160 equal steps with both ends included, enough for the bent curves to look smooth.
 */
function curve({ min, max }: { min: number; max: number }, y: (x: number) => number, tone: Tone = 'accent') {
  const xs = Array.from({ length: 161 }, (_, at) => min + ((max - min) * at) / 160)
  return { points: xs.map((x): Point => [x, y(x)]), tone }
}

const CHARTS: Record<Settings['graf'], (state: PlateState) => Chart> = {
  // C grows linearly with f, so two points make the whole line. With κ = 4 it runs from C₀ to 4C₀,
  // under an axis that ends at 4.48C₀.
  Cf: ({ C0, k, f, C }) => ({
    x: FRACTION,
    y: axis('C', 'F', 1.12 * k * C0),
    now: [f, C],
    dragged: 'f',
    curves: [
      {
        points: polyline(0, C0, 1, k * C0),
        tone: 'accent',
      },
    ],
    names: [
      { text: 'C₀', at: [0, C0] },
      { text: 'κC₀', at: [0.93, k * C0] },
    ],
  }),
  // C is largest at the smallest separation, so that value sets the height of the axis. The muted
  // curve is the same capacitor without its slab; at f = 0 the two coincide.
  Cd(state) {
    const at = (f: number) => (d: number) => plateCapacitance({ ...state, f, d })
    return {
      x: axis('d', 'm', FIELDS.d.max),
      y: axis('C', 'F', at(state.f)(FIELDS.d.min)),
      now: [state.d, state.C],
      dragged: 'd',
      curves: [curve(FIELDS.d, at(0), 'muted'), curve(FIELDS.d, at(state.f))],
      names: [],
    }
  },
  // Magnitudes, so that a negative voltage is drawn in the same quadrant. An uncharged capacitor
  // would give axes of no length, hence the small values to fall back on.
  VQ(state) {
    const [Q, V] = [Math.abs(state.Q), Math.abs(state.V)]
    return {
      x: axis('Q', 'C', 1.35 * Q || 1e-12),
      y: axis('V', 'V', 1.35 * V || 1),
      now: [Q, V],
      curves: [
        {
          points: polyline(0, 0, 1.3 * Q, 1.3 * V),
          tone: 'accent',
        },
      ],
      names: [{ text: 'U = ½QV', at: [0.55 * Q, 0.12 * V] }],
    }
  },
  // Energy against f at fixed V and at fixed Q. The first rises with C and the second falls, so
  // their greatest values are at f = 1 and f = 0, and these set the axis. As Q = CV, the two cross
  // at the present f. The accent marks the mode in force.
  Uf(state) {
    const C = (f: number) => plateCapacitance({ ...state, f })
    const connected = (f: number) => (C(f) * state.V ** 2) / 2
    const isolated = (f: number) => state.Q ** 2 / (2 * C(f))
    const tone = (modo: string): Tone => (modo === state.modo ? 'accent' : 'plot-2')
    return {
      x: FRACTION,
      y: axis('U', 'J', 1.1 * Math.max(connected(1), isolated(0)) || 1e-12),
      now: [state.f, state.U],
      dragged: 'f',
      curves: [curve(FIELDS.f, connected, tone('V')), curve(FIELDS.f, isolated, tone('Q'))],
      names: [
        { text: 'pila conectada', at: [0.62, connected(1)], tone: tone('V') },
        { text: 'aislado', at: [0.1, isolated(0.1)], tone: tone('Q') },
      ],
    }
  },
}
