import { createPlotBox } from '../../../kit/plot/plot-box.ts'
import { attachPanZoom } from '../../../kit/plot/plot-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { TaylorTabState } from '../state.ts'
import { fitAround, isCentreSeen, isOnCentre, paintError, paintPolynomials } from './plots.ts'
import { rounded, type Study } from './study.ts'

interface Listeners {
  /** The drawing has another view. */
  onView(): void
  onDrag(a: number): void
  onDrop(): void
}

/** f with its polynomials, and under them their error along the same axis. The centre can be dragged. */
export function createTaylorFigure(study: Study, t: TaylorTabState, { onView, onDrag, onDrop }: Listeners) {
  const main = createPlotBox('Función y polinomios de Taylor')
  const errors = createPlotBox('Error absoluto')
  const { vp } = main.plot
  vp.assign(t.view)
  const detach = attachPanZoom(main.canvas, vp, {
    redraw,
    onHandle: (px, py) => study.model !== null && isOnCentre(study.model, vp, px, py),
    onHandleMove(px) {
      main.canvas.style.cursor = 'ew-resize'
      onDrag(rounded(vp.toWorldX(px), 2))
    },
    onHandleEnd() {
      main.canvas.style.cursor = ''
      onDrop()
    },
  })
  // The error plot takes its view from the main one, which a new size may have changed.
  const sizes = new ResizeObserver(() => study.model && redraw())
  sizes.observe(main.canvas)

  function redraw() {
    const { model } = study
    if (model) {
      main.plot.draw(paintPolynomials(model, t))
      paintError(model, t, errors.plot, vp)
      t.view = vp.toJSON()
    } else for (const { plot } of [main, errors]) plot.draw(() => {})
    onView()
  }

  return {
    el: h('.plot-pair', {}, main.el, errors.el),
    redraw,
    fit: () => study.model && fitAround(main.plot, study.model),
    showsCentre: () => !study.model || isCentreSeen(study.model, vp),
    destroy() {
      detach()
      sizes.disconnect()
    },
  }
}
