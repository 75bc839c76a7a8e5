/*
 * Lays out one field plot for each entry of a table of sample figures, covering heat maps,
 * contours, regions, implicit curves, curves, arrows and points. The entry's key becomes the
 * canvas label, by which a figure can be found, and its layers are drawn once when mounting.
 */
import { createFieldPlot } from '../../src/kit/plot/field/field-plot.ts'
import type { FieldLayer } from '../../src/kit/plot/field/layers.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/**
 * Zero along both diagonals, with peaks of 6/e ≈ 2.21 at x = ±√6 on the x axis and equal troughs
 * on the y axis.
 */
const saddle = (x: number, y: number) => (x * x - y * y) * Math.exp(-(x * x + y * y) / 6)

/**
 * Some functions are awkward on purpose of their shape: y − 1/x changes sign across x = 0 without
 * a zero there, and the levels of y/x are lines that all meet at the origin.
 */
const figures: Record<string, FieldLayer[]> = {
  'Mapa de alturas': [
    { type: 'heat', f: saddle, cmap: 'viridis' },
    { type: 'contours', f: saddle, css: '--ink' },
  ],
  'Curvas y región': [
    { type: 'region', inside: (x, y) => x * x + y * y < 4 && y > x * x - 1, css: '--plot-3' },
    { type: 'implicit', f: (x, y) => x * x + y * y - 4, css: '--plot-1' },
    { type: 'implicit', f: (x, y) => x * x - 1 - y, css: '--plot-2', dash: [7, 5] },
    { type: 'implicit', f: (x, y) => y - 1 / x, css: '--plot-4', width: 1.6 },
    { type: 'curve', pts: [[-2.5, -2], [-1.5, -2.5], null, [0.5, -2], [2.5, -2.5]], css: '--plot-5' },
    { type: 'arrow', from: [1, 1], to: [2.2, 1.8], css: '--plot-6', label: '∇f' },
    {
      type: 'points',
      pts: [
        { x: 0, y: -1, label: 'V(0, −1)' },
        { x: 2.8, y: 0.6, label: 'borde', css: '--plot-4' },
      ],
    },
  ],
  'Niveles con polo': [
    { type: 'contours', f: (x, y) => y / x, levels: [-2, -1, -0.5, 0, 0.5, 1, 2], cmap: 'coolwarm' },
  ],
}

/** Functions of two variables. */
export default {
  mount(host) {
    const view = h('output', { 'aria-label': 'Vista' })
    const plots = Object.entries(figures).map(([label, layers]) => {
      const canvas = h('canvas', { role: 'img', 'aria-label': label })
      const plot = createFieldPlot(canvas, {
        equal: true,
        // All figures write to the same output, so it holds the edges of whichever reported last:
        // left and right, then the two of y.
        onView: ({ x, y }) => view.replaceChildren([...x, ...y].map((edge) => edge.toPrecision(4)).join(' ')),
      })
      plot.draw(layers)
      return h('figure.plot', { style: { 'margin-block': '12px' } }, canvas)
    })
    host.append(h('.nx-pane', {}, h('div', {}, ...plots, view)))
  },
} satisfies AppModule
