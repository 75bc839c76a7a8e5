/*
 * Shows the graph's height map on a canvas of its own whenever the mode is 'contour'. The list,
 * slider and settings events all lead to one draw, which hides or shows the canvas, makes the plot
 * once, frames the box if it is a new one, and then paints.
 */
import { createFieldPlot, type FieldPlot } from '../../../kit/plot/field/field-plot.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Graph3dController } from '../controller.ts'
import { readPalette } from '../scene/palette.ts'
import { sliderValues } from '../state.ts'

/** A surface z = f(x, y) from above, in colours and level curves. It is made when it is first shown. */
export function createContourMap(graph: Graph3dController) {
  const { settings } = graph.state
  const canvas = h('canvas.g3d-canvas', {
    tabindex: 0,
    role: 'img',
    'aria-label': 'Mapa de contorno',
    hidden: true,
  })
  let plot: FieldPlot | undefined
  let framedBox: unknown
  let { stops } = readPalette()

  function reset() {
    framedBox = settings.box
    plot?.setView(settings.box)
  }

  function draw() {
    canvas.hidden = settings.mode !== 'contour'
    if (canvas.hidden) return
    plot ??= createFieldPlot(canvas, { equal: true })
    // Boxes are compared as objects, not by their numbers: a redraw for a slider leaves the view
    // as it was zoomed.
    if (framedBox !== settings.box) reset()
    const shown = graph.heightMap()
    if (!shown) return plot.draw([])
    // The slider values are a fresh copy, so f is bound again at each draw.
    const f = shown.f.bind(sliderValues(graph.state))
    plot.draw([
      { type: 'heat', f, cmap: shown.item.cmap === 'uniforme' ? 'tema' : shown.item.cmap, stops },
      { type: 'contours', f, count: 12, css: '--plot-axis', labels: true },
    ])
  }

  graph.on(['list', 'sliders', 'settings'], draw)
  return {
    canvas,
    reset,
    zoom: (factor: number) => plot?.zoom(factor),
    // Needs a draw in contour mode beforehand, which is what makes the plot.
    snapshot: () => plot!.toDataURL(),
    refreshColors() {
      stops = readPalette().stops
      draw()
    },
  }
}
