import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { createPlotCanvas } from './plot-canvas.ts'

/** A plot on its sheet of paper, as high as the room allows. Two of them go into one `.plot-pair`. */
export function createPlotBox(label: string) {
  const canvas = h('canvas', { role: 'img', 'aria-label': label })
  return { el: h('figure.plot', {}, canvas), canvas, plot: createPlotCanvas(canvas) }
}
