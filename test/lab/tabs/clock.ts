/*
 * Turns a dot round a centre at a radius that can be set by slider or by dragging. Both ways end
 * in `setRadius`, which keeps the record, the slider and the saved state in step. The tick count
 * lives in the output's own text, and `draw` derives the angle from it. `render` starts the timer
 * and `onHide` stops it.
 */
import * as saved from '../../../src/kit/frames/schema.ts'
import { formAndFigure, type TgApi, type TgTab, tgSlider } from '../../../src/kit/frames/tool-frame.ts'
import { createToolPlane, drawDot } from '../../../src/kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../src/shell/ui/dom.ts'

const schema = saved.record({ radius: saved.between(2, 1, 4) })

/** A tab that loads when it is first shown, checks its own record, and runs only while it is seen. */
export function clockTab({ state, persist, rebuildTab }: TgApi<{ clock: unknown }>): TgTab {
  const own = schema.restoreIn(state, 'clock')
  const ticks = h('output', { 'aria-label': 'Tics' }, 0)
  let timer = 0

  function setRadius(radius: number) {
    // Rounds to a tenth and keeps the radius between 1 and 4: a drag to 5.27 gives 4, one to 2.34
    // gives 2.3.
    own.radius = Math.min(4, Math.max(1, Math.round(radius * 10) / 10))
    slider.set(own.radius)
    persist()
  }
  // The last two functions are inverses: a radius of 1.5 is shown as '150 cm', and 150 is read
  // back as 1.5.
  const slider = tgSlider(
    'Radio',
    own.radius,
    1,
    4,
    0.1,
    setRadius,
    (r) => `${Math.round(100 * r)} cm`,
    (cm) => cm / 100,
  )
  const plane = createToolPlane({
    label: 'Reloj',
    draw(ctx, vp, { series }) {
      // A tenth of a radian per tick makes about 63 ticks a turn.
      const angle = -Number(ticks.value) / 10
      drawDot(ctx, vp, [own.radius * Math.cos(angle), own.radius * Math.sin(angle)], series[0]!, 7)
    },
    // The centre can be grabbed within 12 pixels, measured on the screen so that zooming doesn't
    // change the reach.
    hit: (px, py, vp) =>
      Math.hypot(px - vp.toScreenX(0), py - vp.toScreenY(0)) < 12 ? { centre: true } : null,
    onDrag: (_, x, y) => setRadius(Math.hypot(x, y)),
  })
  function tick() {
    ticks.value = String(Number(ticks.value) + 1)
    plane.redraw()
  }
  function reset() {
    // `own` was taken from the old record, so the tab is rebuilt to read the new one.
    state.clock = {}
    rebuildTab()
  }

  return {
    el: formAndFigure({ form: [slider, ticks], figure: plane.el }),
    render() {
      // `||=` keeps a running timer when `render` is called again; a second interval would double
      // the speed and could not be stopped. `onHide` sets 0 so that the next `render` starts
      // afresh.
      timer ||= window.setInterval(tick, 100)
    },
    onHide() {
      clearInterval(timer)
      timer = 0
    },
    destroy: plane.destroy,
    menu: () => [{ label: 'Restablecer', run: reset }],
  }
}
