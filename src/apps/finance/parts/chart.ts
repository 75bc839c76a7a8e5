import { nxCanvasPlot, nxLegend } from '../../../kit/frames/numeric/numeric-frame.ts'
import type { PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

export interface Chart {
  box: [x0: number, x1: number, y0: number, y1: number]
  /** A colour is named as the theme's style property is: `plot-1`, `muted`. */
  legend: [colour: string, label: string][]
  paint: PlotPainter
}

/** A chart with its legend. Each new one is framed afresh; without any, the axes show `emptyBox`. */
export function createChartView(label: string, letters: [x: string, y: string], emptyBox: Chart['box']) {
  const { el, plot } = nxCanvasPlot(label, { letters })
  const legend = h('div')
  function show(chart: Chart = { box: emptyBox, legend: [], paint() {} }) {
    legend.replaceChildren(themeLegend(chart.legend))
    plot.resetUser()
    plot.fit(...chart.box)
    plot.draw(chart.paint)
  }
  return { parts: [el, legend], show }
}

export const themeLegend = (entries: Chart['legend']) =>
  nxLegend(entries.map(([colour, label]) => [`var(--${colour})`, label]))
