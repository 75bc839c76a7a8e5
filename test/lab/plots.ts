/*
 * Draws one figure for each painter of plots: curves, waves, a logarithmic axis, data and polar
 * axes. `plane` ties a canvas, its viewport and a painter together, so that panning or zooming
 * redraws with the same painter and options. The three plots made with it are built once, when the
 * module loads, while `data` and `polar` build theirs at each mount. `mount` only gathers the
 * elements.
 */
import {
  createAutoFitPlotCanvas,
  drawPoints,
  drawPolyline,
  finiteRange,
} from '../../src/kit/plot/auto-fit-canvas.ts'
import { writeLabel } from '../../src/kit/plot/labels/labels.ts'
import { drawAxes } from '../../src/kit/plot/painters/axes.ts'
import { drawCurve } from '../../src/kit/plot/painters/curve.ts'
import { drawPolarGrid } from '../../src/kit/plot/painters/grid.ts'
import {
  attachPanZoom,
  createPlotCanvas,
  type PlotDrawOptions,
  type PlotPainter,
} from '../../src/kit/plot/plot-canvas.ts'
import { createSurface } from '../../src/kit/plot/surface.ts'
import { makeTicks } from '../../src/kit/plot/ticks.ts'
import { Viewport } from '../../src/kit/plot/viewport.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

const figure = (label: string) => {
  const canvas = h('canvas', { role: 'img', 'aria-label': label })
  return { canvas, el: h('figure.plot', { style: { 'margin-block': '12px' } }, canvas) }
}

/** A plot that is dragged and zoomed. */
function plane(
  label: string,
  box: [number, number, number, number],
  painter: PlotPainter,
  options: PlotDrawOptions = {},
) {
  const { canvas, el } = figure(label)
  const plot = createPlotCanvas(canvas)
  const draw = () => plot.draw(painter, options)
  // The gestures get the plot's own viewport, the one `fit` sets and the painter receives, so
  // `draw` needs no arguments to show the new view.
  attachPanZoom(canvas, plot.vp, { redraw: draw })
  plot.fit(...box, 0)
  draw()
  return el
}

/**
 * Each function tries the curve painter in its own way: the root exists only for x from −2 to 4,
 * the logarithm has no real values below 0, `floor` jumps at whole numbers, 1/(x − 4) has a pole
 * at 4, the ninth power is steep, and sin(x)/x gives NaN at exactly 0.
 */
const curves = plane('Curvas', [-4, 8, -3, 5], (ctx, vp, { series }) => {
  const functions = [
    (x: number) => Math.sqrt(9 - (x - 1) ** 2) - 2,
    Math.log,
    (x: number) => Math.floor(x) / 2,
    (x: number) => 1 / (x - 4),
    (x: number) => x ** 9 / 100,
    (x: number) => Math.sin(x) / x,
  ]
  for (const [i, f] of functions.entries()) drawCurve(ctx, vp, f, series[i]!)
})

const waves = plane(
  'Ondas',
  [-7, 7, -3, 3],
  (ctx, vp, { series }) => {
    drawCurve(ctx, vp, Math.sin, series[0]!, 2.5)
    drawCurve(ctx, vp, Math.cos, series[1]!, 2, { dash: [6, 4] })
    drawCurve(ctx, vp, Math.tan, series[2]!, 1.5)
  },
  { pi: true },
)

/**
 * The values fall from 0 at x = 0 to about −7.8 at x = 30, within the box from −9 to 1.
 */
const decay = plane(
  'Error',
  [0, 30, -9, 1],
  (ctx, vp, { series }) => drawCurve(ctx, vp, (x) => -x / 4 + Math.sin(x) / 3, series[3]!),
  { logY: true },
)

/** A chart of data, with a button that computes others. */
function data() {
  const { canvas, el } = figure('Datos')
  const chart = createAutoFitPlotCanvas(canvas)
  const view = h('output', { 'aria-label': 'Vista' })
  let size = 1
  function compute() {
    const xs = Array.from({ length: 24 }, (_, i) => i * size)
    // Both axes grow with `size`, so the shape stays the same and only the numbers change. The NaN
    // at index 9 tries a gap in the data; the range is taken with `finiteRange`, since a plain
    // minimum or maximum would turn into NaN too.
    const ys = xs.map((x, i) => (i === 9 ? Number.NaN : size * (Math.sin(i / 3) * 40 + x / size)))
    chart.fit(0, xs.at(-1)!, ...finiteRange(ys))
    chart.draw((ctx, vp, colors) => {
      drawPolyline(ctx, vp, xs, ys, colors.series[0]!)
      drawPoints(ctx, vp, xs, ys, colors.series[1]!, 4, colors.bg)
      writeLabel(ctx, { text: 'máximo', at: [vp.toScreenX(xs[5]!), vp.toScreenY(ys[5]!)], gap: 7 })
      // Written inside the painter, so the edges shown are those of the viewport just painted.
      view.textContent = [vp.xmin, vp.xmax, vp.ymin, vp.ymax].map((edge) => edge.toFixed(2)).join(' ')
    })
  }
  const next = () => {
    // Sizes run 1, 3, 9 and so on; `compute` then refits the chart, as the old window would no
    // longer suit the data.
    size *= 3
    compute()
  }
  compute()
  return h(
    'div',
    {},
    el,
    h('p.row', {}, h('button.btn', { type: 'button', onclick: next }, 'Otros datos'), view),
  )
}

function polar() {
  const { canvas, el } = figure('Polares')
  const vp = new Viewport({ sx: 48, sy: 48 })
  const surface = createSurface(canvas, vp, (ctx, colors) => {
    // Ticks are worked out at every paint from the current edges and scales; computed once
    // outside, they would stay behind after a drag or a zoom.
    const x = makeTicks(vp.xmin, vp.xmax, vp.sx)
    const y = makeTicks(vp.ymin, vp.ymax, vp.sy)
    drawPolarGrid(ctx, vp, x, colors, { degrees: vp.cx < 100 })
    drawAxes(ctx, vp, x, y, colors)
  })
  attachPanZoom(canvas, vp, { redraw: surface.redraw })
  return el
}

/** The painters of plots, each on a plane of its own. */
export default {
  mount(host) {
    host.append(h('.nx-pane', {}, h('div', {}, curves, waves, data(), polar(), decay)))
  },
} satisfies AppModule
