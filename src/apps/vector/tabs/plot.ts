/*
 * Shows a field on a plane with its controls, and keeps the sampled picture in step with the view.
 * Controls, menu and keys go through `change`, which updates the saved settings and tells the
 * plotted field; `show` is that field's callback, and ends in `resample`. Sampling runs in slices,
 * and its result replaces `picture` before the plane is redrawn. Until then the old picture is
 * painted in the new view, and a view at rest for REST_MS is sampled again.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { PlaneWidget } from '../../../kit/complex/plane.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { applyDpad } from '../../../kit/frames/d-pad.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type TgTab, tgCheckbox, tgFill, tgSelect, tgSlider } from '../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { PlotRequest } from '../fields/model.ts'
import { createPlottedField } from '../fields/plotted.ts'
import type { VectorTabContext } from '../state.ts'
import { warning } from './parts.ts'
import { type SlicePicture, sampleSlice } from './slice-picture.ts'

const PLANES = optionsOf({ xy: 'Plano xy (z = c)', xz: 'Plano xz (y = c)', yz: 'Plano yz (x = c)' })
/** A view that has not moved for so long is sampled anew. */
const REST_MS = 120

/** A field on a plane of space: arrows, streamlines and the colours of a scalar. */
export function createPlotTab(api: VectorTabContext): TgTab & { plot(request: PlotRequest): void } {
  // This is the saved state itself, not a copy: `change` writes into it, and the plotted field and
  // `sampleSlice` read the same object. It must be mutated, not replaced.
  const settings = api.state.plot
  const plotted = createPlottedField(api, settings, show)
  const sampling = createLatest()
  let picture: SlicePicture | undefined
  let sampledView = ''
  let rest: ReturnType<typeof setTimeout> | undefined

  const plane: PlaneWidget = PlaneWidget({
    label: 'Campo vectorial en el plano de corte',
    // The two characters of the plane's key name the axes in order: `xz` gives x across and z
    // upwards.
    letters: () => (plotted.isPlane ? ['x', 'y'] : [settings.plane[0]!, settings.plane[1]!]),
    drawUnder: (...canvas) => picture?.under(...canvas),
    draw(...canvas) {
      picture?.over(...canvas)
      // Each draw restarts the wait, so a drag with many redraws leads to one sampling after the
      // last of them. The redraw that follows a finished sampling finds the same view key and
      // starts nothing.
      clearTimeout(rest)
      if (sampledView !== viewKey()) rest = setTimeout(resample, REST_MS)
    },
  })
  const viewKey = () => [plane.vp.xmin, plane.vp.xmax, plane.vp.ymin, plane.vp.ymax].join()
  const title = h('p.note', { 'aria-live': 'polite' }, plotted.title)
  const warnings = h('div')
  const selector = unsaid(tgSelect('Plano de corte', PLANES, settings.plane, (plane) => change({ plane })))
  const moveTo = (c: number) => change({ c })
  const cut = unsaid(
    tgSlider('Corte c', settings.c, -5, 5, 0.1, moveTo, (c) => `c = ${writeNumber(c, 5).typed}`),
  )
  const cutRow = h('.vc-cut', {}, selector, cut)
  const stream = tgCheckbox('Líneas de corriente', settings.stream, (stream) => change({ stream }))
  const heat = tgCheckbox('Mapa de f', settings.heat, (heat) => change({ heat }))
  const density = unsaid(tgSlider('Densidad', settings.density, 8, 32, 1, (density) => change({ density })))
  density.querySelector('input')!.ariaLabel = 'Densidad de flechas'
  const arrows = tgCheckbox('Flechas', settings.arrows, (arrows) => change({ arrows }))
  const controls = h('.vc-controls', {}, cutRow, arrows, stream, heat, density)

  // The controls are set back from the settings because a change can also come from the menu or
  // the keys, where no control has moved.
  function change(changes: Partial<typeof settings>) {
    Object.assign(settings, changes)
    api.persist()
    selector.set(settings.plane)
    cut.set(settings.c)
    stream.set(settings.stream)
    plotted.cut()
  }

  function show(failure?: string) {
    title.textContent = plotted.title
    tgFill(warnings, plotted.warnings.map(warning))
    heat.hidden = !plotted.hasScalar
    cutRow.hidden = plotted.isPlane
    plane.el.toggleAttribute('data-outdated', !plotted.isCurrent)
    if (failure) api.ctx.toast(failure, 'error')
    resample()
  }

  function resample() {
    const field = plotted.sliceNow()
    if (!field) return plane.redraw()
    // Noted before the sampling starts, so that draws of the same view while it runs do not ask
    // for it again.
    sampledView = viewKey()
    plane.el.ariaBusy = 'true'
    sampling.run(
      (signal) => runInSlices(sampleSlice(field, plane.vp, settings), signal),
      (sampled) => {
        picture = sampled
        plane.el.ariaBusy = 'false'
        plane.redraw()
      },
      () => {},
    )
  }

  // Emptying the key matters as much as cancelling: a real key has commas in it, so the next draw
  // finds a difference and samples what was interrupted.
  function stop() {
    clearTimeout(rest)
    sampling.cancel()
    sampledView = ''
  }

  // Steps are counted in whole tenths so that rounding errors do not pile up: from 0.2, one step
  // up is Math.round(3) / 10 = 0.3, where 0.2 + 0.1 would give 0.30000000000000004.
  const moveCut = (by: number) => moveTo(Math.round(settings.c * 10 + by) / 10)
  const keys: Record<string, () => unknown> = {
    left: () => plane.pan(40, 0),
    right: () => plane.pan(-40, 0),
    up: () => moveCut(1),
    down: () => moveCut(-1),
    '+': () => plane.zoom(1.5),
    '-': () => plane.zoom(1 / 1.5),
    'zoom-in': () => plane.zoom(1.5),
    'zoom-out': () => plane.zoom(1 / 1.5),
    enter: () => applyDpad(controls, { id: 'down', action: 'down', shift: false, alpha: false }),
  }

  return {
    el: h('.vc-plot', {}, h('div', {}, title, warnings), plane.el, controls),
    plot: plotted.plot,
    render() {
      plane.resize()
      plotted.follow()
    },
    onHide: stop,
    handleKey({ action, ascii }) {
      // While the focus is inside the controls the plane takes no keys, so arrows there do not pan
      // it. The result tells the caller whether the key was used.
      const run = !controls.contains(document.activeElement) && keys[action ?? ascii ?? '']
      if (run) run()
      return Boolean(run)
    },
    menu: () => [
      optionsMenu(
        'Plano de corte',
        PLANES.map(([plane]) => [plane, plane] as const),
        (plane) => change({ plane }),
      ),
      {
        label: settings.stream ? 'Ocultar líneas de corriente' : 'Mostrar líneas de corriente',
        run: () => change({ stream: !settings.stream }),
      },
      { label: 'Vista estándar', run: plane.reset },
    ],
    destroy() {
      stop()
      plotted.cancel()
      plane.destroy()
    },
  }
}
