/*
 * Draws the graph of a gas process and lets its final point be dragged. gasPlot picks the axes
 * from the law, sets the bounds and leaves the curves to drawIsotherms or drawLines, whose
 * captions it returns with those of the two states. The process is in SI units; values pass
 * through `units` to be placed, and a drag passes back through toSI to setFinal.
 */
import { type GasState, setsVolume } from '../../../../domain/physics/heat/ideal-gas.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import { drawGlowPoint } from '../../kit/painters/bodies.ts'
import type { Caption } from '../../kit/painters/captions.ts'
import { type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { polyline, sample } from '../../kit/stage/pen.ts'
import { graphOf, type Plot } from '../../kit/stage/point-graph.ts'
import { gasTemperatureColor } from './cylinder.ts'
import type { Process } from './process.ts'

/** The process in its plane: among isotherms, or on its line through absolute zero. Its final point can be dragged. */
export function gasPlot(process: Process, setFinal: (variable: 'V' | 'T', value: number) => void): Plot {
  const { law, s1, s2, ranges, units } = process
  const [across, up] = setsVolume(law)
    ? (['V', 'P'] as const)
    : (['T', law === 'charles' ? 'V' : 'P'] as const)
  const place = (state: GasState): Point => [units[across].of(state[across]), units[up].of(state[up])]
  // The axis starts at zero in SI units, which on a Celsius axis is −273.15 and not 0.
  const [left, right] = [units[across].of(0), units[across].of(ranges[across][1])]
  // Room for the highest pressure in reach: that of the smallest volume on the hotter of the two
  // isotherms. With a range from V₁/4 and T₂ = T₁ this is 4 P₁, and 4.2 P₁ with the headroom.
  const top = units[up].of(
    across === 'V'
      ? (1.05 * s1.P * s1.V * Math.max(1, s2.T / s1.T)) / ranges.V[0]
      : (1.12 * s1[up] * ranges.T[1]) / s1.T,
  )
  const margin = 0.06 * (right - left)
  return {
    axes: [`${across} (${units[across].symbol})`, `${up} (${units[up].symbol})`],
    bounds: [left - margin, right + margin, -0.07 * top, top],
    curves: [],
    point: place(s2),
    // Only the horizontal position counts; the other coordinate follows from the law.
    onDrag: (x) => setFinal(across, units[across].toSI(x)),
    draw(sheet, width) {
      const { ctx, vp, colors } = sheet
      const captions =
        across === 'V' ? drawIsotherms(sheet, process, width) : drawLines(sheet, process, up, width)
      drawDot(ctx, vp, place(s1), colors.muted, 6.5)
      // The smaller disc in the background colour turns the one beneath it into a ring, so it has
      // to come second.
      drawDot(ctx, vp, place(s1), colors.bg, 4.3)
      const name = (text: string, state: GasState, color: string): Caption => ({
        text,
        at: toScreen(vp, place(state)),
        side: [1, -1],
        gap: 9,
        color,
      })
      return [name('2', s2, colors.accent), name('1', s1, colors.muted), ...captions]
    },
  }
}

function drawIsotherms(
  { ctx, vp, colors }: Sheet,
  { law, s1, s2, units }: Process,
  width: number,
): Caption[] {
  const [V1, V2] = [units.V.of(s1.V), units.V.of(s2.V)]
  // P·V in the units shown. An isotherm at `times` T₁ is then the curve P = times · product / V.
  const product = units.P.of(s1.P) * V1
  const captions: Caption[] = []
  // Under Boyle's law the area below the curve is the work. It is left out when the volumes agree
  // to one part in 10⁹, as there is no area to fill.
  if (law === 'boyle' && Math.abs(V2 - V1) > 1e-9 * V1) {
    drawPath(ctx, vp, [[V1, 0], ...graphOf((V) => product / V, V1, V2), [V2, 0]], {
      fill: withAlpha(colors.accent, 0.13),
    })
    // The middle volume, at half the height of the curve. From 10 L to 15 L with a product of 10
    // the curve is at 0.8 there and the letter at 10 / 25 = 0.4.
    const [x, y] = toScreen(vp, [(V1 + V2) / 2, product / (V1 + V2)])
    captions.push({ text: 'W', at: [x - 5, y + 4], color: colors.accent, isFixed: true })
  }
  const final = { times: s2.T / s1.T, name: 'T₂ = ', color: colors.series[1]!, width: width + 0.3 }
  const isotherms = [2, 1.5, 1, 0.75, 0.5].map((times) =>
    times === 1
      ? { times, name: 'T₁ = ', color: colors.accent, width: width + 0.6 }
      : { times, name: '', color: gasTemperatureColor(times * s1.T, 0.8), width: 1.1 },
  )
  // First in the list, T₂ gets the top row of temperatures, and its curve is drawn beneath the
  // others.
  if (law === 'general') isotherms.unshift(final)
  const legend = (row: number, text: string, color: string) =>
    captions.push({
      text,
      at: [vp.width - 8, 16 + 15 * row * colors.textScale],
      color,
      align: 'right',
      isFixed: true,
    })
  legend(0, 'Isotermas', colors.muted)
  // In a low view only those of the process are told: the others would lie on the curves.
  const isLow = vp.height < 180 * colors.textScale
  let row = 0
  for (const { times, name, color, width } of isotherms) {
    if (name || !isLow) legend(++row, name + units.T.text(times * s1.T, name ? undefined : 3), color)
    // From just above the view, and closer together where it is steep.
    const from = Math.max(vp.xmin, (times * product) / (1.5 * vp.ymax))
    // The left bound is below zero, where a hyperbola has no use, and a curve that starts beyond
    // the right edge is nowhere in view.
    if (!(from > 0 && from < vp.xmax)) continue
    const curve = sample(120, (s) => {
      const V = from * (vp.xmax / from) ** s
      return [V, (times * product) / V]
    })
    drawPath(ctx, vp, curve, { stroke: color, width })
  }
  return captions
}

function drawLines(
  { ctx, vp, colors }: Sheet,
  { s1, ranges, units }: Process,
  up: 'P' | 'V',
  width: number,
): Caption[] {
  const at = (T: number, times = 1): Point => [units.T.of(T), (units[up].of(s1[up]) * times * T) / s1.T]
  // The line runs 10% past the range, beyond the 6% margin of the view, so it does not stop short
  // of the edge.
  const [low, high] = [ranges.T[0], 1.1 * ranges.T[1]]
  drawPath(ctx, vp, polyline(...at(0), ...at(low)), { stroke: colors.accent, width, dash: [7, 6] })
  drawPath(ctx, vp, polyline(...at(low), ...at(high)), { stroke: colors.accent, width: width + 0.6 })
  const [x0, y0] = toScreen(vp, at(0))
  drawGlowPoint(ctx, x0, y0, colors.bad, colors, 5.5)
  const held = up === 'V' ? 'P' : 'V'
  // At the same temperature, twice the held quantity halves the slope and half of it doubles the
  // slope. The steeper line is labelled further left, as it soon leaves the view.
  const comparisons = [
    [0.5, `${held} = 2${held}₁`, 0.85 * high],
    [2, `${held} = ${held}₁/2`, 0.42 * high],
  ] as const
  return [
    { text: `cero absoluto: ${units.T.text(0, 5)}`, at: [x0 + 6, y0 - 12], color: colors.bad },
    ...comparisons.map(([times, text, T]): Caption => {
      drawPath(ctx, vp, [at(0), at(high, times)], { stroke: withAlpha(colors.muted, 0.5), width: 1.1 })
      const [x, y] = toScreen(vp, at(T, times))
      return { text, at: [x - 4, y - 6], color: colors.muted, align: 'right' }
    }),
  ]
}
