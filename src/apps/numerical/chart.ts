import { optionsOf } from '../../kit/frames/controls.ts'
import { nxCanvasPlot, nxLegend, nxSegmented } from '../../kit/frames/numeric/numeric-frame.ts'
import {
  drawFunction,
  drawPoints,
  drawPolyline,
  finiteRange,
  robustRange,
  wholeRange,
} from '../../kit/plot/auto-fit-canvas.ts'
import type { ThemeColors } from '../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../kit/plot/viewport.ts'
import { createSliderValue } from '../../kit/slider-value.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import type { RealFunction } from './real-function.ts'

export interface Chart {
  box: [x0: number, x1: number, y0: number, y1: number]
  legend: [ink: Ink, label: string][]
  /** With so many iterations, a slider chooses how many of them are `shown`. */
  iterations?: number
  paint(pen: Pen, shown: number): void
}

/** One of the theme's six colours for curves, from 1 on, or one of its colours by name. */
export type Ink = number | 'muted' | 'equals'

export type Pen = ReturnType<typeof createPen>

/** `record.show` keeps the reader's choice between a chart and its convergence. */
export function createChartView(label: string, record: { show?: 'fn' | 'conv' }, persist: () => void) {
  const { el, plot } = nxCanvasPlot(label)
  const [legend, substitute] = [h('div'), h('.num-out.num-steps')]
  const slider = h('input.tg-range', {
    type: 'range',
    min: 0,
    'aria-label': 'Iteraciones mostradas en la gráfica',
  })
  const count = createSliderValue(slider, { format: String })
  const replay = h('label.num-replay', {}, 'Iteraciones dibujadas:', slider, count.el)
  const options = optionsOf({ fn: 'Función', conv: 'Convergencia' })
  const kinds = nxSegmented(options, record.show ?? 'fn', choose, 'Tipo de gráfica')
  let charts: { fn: Chart; conv?: () => Chart } = { fn: EMPTY }
  let chart = EMPTY

  function choose(kind: 'fn' | 'conv') {
    record.show = kind
    persist()
    showWhole()
  }
  function showWhole() {
    chart = (record.show === 'conv' && charts.conv?.()) || charts.fn
    kinds.set(record.show ?? 'fn')
    replay.hidden = chart.iterations === undefined
    slider.max = String(chart.iterations ?? 0)
    // Enter in its field computes anew, too: what was typed there holds.
    if (count.el !== document.activeElement) slider.value = slider.max
    legend.replaceChildren(nxLegend(chart.legend.map(([ink, name]) => [cssColour(ink), name])))
    plot.resetUser()
    plot.fit(...chart.box)
    draw()
  }
  function draw() {
    count.show(slider.valueAsNumber)
    plot.draw((...canvas) => chart.paint(createPen(...canvas), slider.valueAsNumber))
  }
  slider.addEventListener('input', draw)

  function show(figure: Chart | HTMLElement = EMPTY, convergence?: () => Chart) {
    const isChart = !(figure instanceof HTMLElement)
    charts = { fn: isChart ? figure : EMPTY, conv: convergence }
    substitute.replaceChildren(isChart ? '' : figure)
    el.hidden = legend.hidden = !isChart
    substitute.hidden = isChart
    kinds.hidden = !convergence
    showWhole()
  }
  kinds.hidden = replay.hidden = substitute.hidden = true
  return { parts: [kinds, el, replay, legend, substitute], show }
}

export function convergenceChart(errors: number[]): Chart {
  const logs = errors.map((error) => Math.log10(Math.max(error, 1e-17)))
  const [lowest, highest] = finiteRange(logs)
  const numbers = logs.map((_, i) => i + 1)
  return {
    box: [0, Math.max(2, logs.length + 0.5), Math.min(lowest, -1) - 0.5, Math.max(highest, 0) + 0.5],
    legend: [
      [
        1,
        'log₁₀ |error| frente a la iteración n (recta = convergencia lineal; curva cada vez más empinada = superlineal)',
      ],
    ],
    paint(pen) {
      pen.path(numbers, logs, 1)
      pen.dots(numbers, logs, 1, 3.5)
    },
  }
}

/** The box that shows f from x0 to x1 with the x axis, and f whole between the places that the drawing is about. */
export function boxWithAxis(f: RealFunction, x0: number, x1: number, places: number[] = []): Chart['box'] {
  const whole = places.length ? wholeRange(f, ...finiteRange(places)) : []
  return [x0, x1, ...finiteRange([0, ...robustRange(f, x0, x1), ...whole])]
}

const EMPTY: Chart = { box: [-5, 5, -5, 5], legend: [], paint() {} }

/** More dots than these are a smear, and more corners than these a slow frame. */
const MOST = { dots: 300, corners: 5000 }

const cssColour = (ink: Ink) =>
  typeof ink === 'number' ? `var(--plot-${((ink - 1) % 6) + 1})` : `var(--${ink})`

function createPen(ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors) {
  const colour = (ink: Ink) => (typeof ink === 'number' ? colors.series[(ink - 1) % 6]! : colors[ink])
  return {
    ctx,
    vp,
    colors,
    curve(f: RealFunction, ink: Ink, width = 2.2, dash?: number[], domain?: [number, number]) {
      drawFunction(ctx, vp, f, colour(ink), width, domain, dash)
    },
    path(xs: number[], ys: number[], ink: Ink, width = 1.8, dash: number[] = []) {
      // An odd stride keeps both sides of a zigzag.
      const stride = Math.ceil(xs.length / MOST.corners) | 1
      const corners = Array.from({ length: Math.ceil(xs.length / stride) }, (_, i) => i * stride)
      const thin = (values: number[]) => [...corners, values.length - 1].map((i) => values[i]!)
      ctx.setLineDash(dash)
      drawPolyline(ctx, vp, thin(xs), thin(ys), colour(ink), width)
      ctx.setLineDash([])
    },
    dots(xs: number[], ys: number[], ink: Ink, radius = 4) {
      if (xs.length <= MOST.dots) drawPoints(ctx, vp, xs, ys, colour(ink), radius)
    },
    /** Fills between the x axis and the path through the points. */
    area(xs: number[], ys: number[], ink: Ink) {
      ctx.beginPath()
      ctx.moveTo(vp.toScreenX(xs[0]!), vp.toScreenY(0))
      for (const [i, x] of xs.entries()) {
        ctx.lineTo(vp.toScreenX(x), Math.max(-1e4, Math.min(1e4, vp.toScreenY(ys[i]!))))
      }
      ctx.lineTo(vp.toScreenX(xs.at(-1)!), vp.toScreenY(0))
      ctx.fillStyle = colour(ink)
      ctx.globalAlpha = 0.22
      ctx.fill()
      ctx.globalAlpha = 1
    },
  }
}
