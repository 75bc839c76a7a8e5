/*
 * Keeps two plots in step: the signal with its partial sum above, and the spectrum or the
 * epicycles below. `redraw` paints both from the signal held by `study` and the view state. The
 * animation shares `theta` and `frame` with it: `play` advances the angle, and a nonzero `frame`
 * means that it is running.
 */
import { createPlotBox } from '../../../kit/plot/plot-box.ts'
import { attachPanZoom } from '../../../kit/plot/plot-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { FourierSeriesState } from '../state.ts'
import { drawEpicycles } from './epicycles.ts'
import { drawSignal, drawSpectrum, fitSignal } from './plots.ts'
import type { Study } from './study.ts'

const TURN_MS = 6000

/** The signal with its partial sum, and under them the harmonics: as bars, or as epicycles that can turn. */
export function createFourierFigure(study: Study, state: FourierSeriesState) {
  const main = createPlotBox('Señal, suma parcial y armónicos')
  const lower = createPlotBox('Espectro o epiciclos')
  const destroy = attachPanZoom(main.canvas, main.plot.vp, { redraw })
  let theta = 0
  let frame = 0

  function redraw() {
    const { signal } = study
    if (!signal) return main.plot.draw(() => {})
    const { c } = signal
    // Angles past π belong to the left half of the period: θ = 1.5π puts the cursor at −L/2.
    const cursor = (theta / Math.PI - (theta > Math.PI ? 2 : 0)) * c.L
    drawSignal(main.plot, signal, state, frame ? cursor : null)
    if (state.view2 === 'epi') drawEpicycles(lower.plot, c, state.N, theta)
    else drawSpectrum(lower.plot, signal, state.N, state.view2)
  }

  return {
    el: h('.plot-pair', {}, main.el, lower.el),
    redraw,
    fit: () => study.signal && fitSignal(main.plot, study.signal),
    play() {
      let before: number | undefined
      frame = requestAnimationFrame(function turn(now) {
        // The first frame has no earlier time and adds nothing; after that 1500 ms make a quarter
        // turn, whatever the frame rate. The angle outlives `stop`, so `play` goes on from there.
        theta = (theta + (2 * Math.PI * (now - (before ?? now))) / TURN_MS) % (2 * Math.PI)
        before = now
        frame = requestAnimationFrame(turn)
        redraw()
      })
    },
    /** False when nothing was running. */
    stop(): boolean {
      if (!frame) return false
      cancelAnimationFrame(frame)
      // Cleared before the redraw, which then leaves out the cursor.
      frame = 0
      redraw()
      return true
    },
    destroy,
  }
}
