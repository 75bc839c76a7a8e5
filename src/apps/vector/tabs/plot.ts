import { runInSlices } from '../../../engines/slices.ts'
import { PlaneWidget } from '../../../kit/complex/plane.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { applyDpad } from '../../../kit/frames/d-pad.ts'
import { type TgTab, tgCheckbox, tgFill, tgSelect, tgSlider } from '../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { systemOf } from '../fields/model.ts'
import { PLANE_AXES, slicePlaneField } from '../fields/slice.ts'
import type { PlotRequest, VectorTabContext } from '../state.ts'
import { sendVectorOp, warning } from './parts.ts'
import { type SlicePicture, sampleSlice } from './slice-picture.ts'

const PLANES = optionsOf({ xy: 'Plano xy (z = c)', xz: 'Plano xz (y = c)', yz: 'Plano yz (x = c)' })
/** A view that has not moved for so long is sampled anew. */
const REST_MS = 120

/** A field on a plane of space: arrows, streamlines and the colours of a scalar. */
export function createPlotTab(api: VectorTabContext): TgTab & { plot(request: PlotRequest): void } {
  const settings = api.state.plot
  const [conversion, sampling] = [createLatest(), createLatest()]
  let plotted: { title: string; isPlane: boolean; slice: ReturnType<typeof slicePlaneField> } | undefined
  let picture: SlicePicture | undefined
  let sampledView = ''
  let rest: ReturnType<typeof setTimeout> | undefined

  const plane: PlaneWidget = PlaneWidget({
    label: 'Campo vectorial en el plano de corte',
    letters: () => (plotted?.isPlane ? ['x', 'y'] : [settings.plane[0]!, settings.plane[1]!]),
    drawUnder: (...canvas) => picture?.under(...canvas),
    draw(...canvas) {
      picture?.over(...canvas)
      clearTimeout(rest)
      if (sampledView !== viewKey()) rest = setTimeout(resample, REST_MS)
    },
  })
  const viewKey = () => [plane.vp.xmin, plane.vp.xmax, plane.vp.ymin, plane.vp.ymax].join()
  const title = h('p.note', { 'aria-live': 'polite' }, 'Pulsa «Graficar campo» en la pestaña Campo.')
  const warnings = h('div')
  const selector = tgSelect('Plano de corte', PLANES, settings.plane, (plane) => change({ plane }))
  const cut = tgSlider(
    'Valor del corte c',
    settings.c,
    -5,
    5,
    0.1,
    (c) => change({ c }),
    (c) => `c = ${c}`,
  )
  const cutRow = h('.vc-cut', {}, selector, cut)
  const stream = tgCheckbox('Líneas de corriente', settings.stream, (stream) => change({ stream }))
  const heat = tgCheckbox('Mapa de f', settings.heat, (heat) => change({ heat }))
  const density = tgSlider('Densidad', settings.density, 8, 32, 1, (density) => change({ density }))
  density.querySelector('input')!.ariaLabel = 'Densidad de flechas'
  const arrows = tgCheckbox('Flechas', settings.arrows, (arrows) => change({ arrows }))
  const controls = h('.vc-controls', {}, cutRow, arrows, stream, heat, density)
  const el = h('.vc-plot', {}, h('div', {}, title, warnings), plane.el, controls)

  function change(changes: Partial<typeof settings>) {
    Object.assign(settings, changes)
    api.persist()
    selector.set(settings.plane)
    cut.set(settings.c)
    stream.set(settings.stream)
    if (!plotted) return plane.redraw()
    const where = plotted.isPlane ? 'plano' : `corte ${'xyz'[PLANE_AXES[settings.plane][2]]} = c`
    title.textContent = `${plotted.title} — ${where} (componentes convertidas a cartesianas)`
    resample()
  }

  function resample() {
    if (!plotted) return
    const field = plotted.slice(plotted.isPlane ? 'xy' : settings.plane, settings.c)
    sampledView = viewKey()
    plane.el.ariaBusy = 'true'
    sampling.run(
      (signal) => runInSlices(sampleSlice(field, plane.vp, settings), signal),
      (sampled) => {
        picture = sampled
        plane.el.ariaBusy = 'false'
        plane.redraw()
      },
      fail,
    )
  }

  function fail({ message }: Error) {
    title.textContent = `No se puede graficar: ${message}`
    api.ctx.toast(title.textContent, 'error')
  }

  function plot({ title: name, kind, F }: PlotRequest) {
    const isPlane = systemOf(api.model).dims === 2
    title.textContent = `Preparando ${name}…`
    conversion.run(
      async (signal) => {
        const answer = await sendVectorOp(api, signal, 'cart', () => (F ? { kind, F } : { kind }))
        return { ...answer, slice: slicePlaneField(answer.data) }
      },
      ({ data, slice, warnings: texts }) => {
        plotted = { title: name, isPlane, slice }
        heat.hidden = !data.f
        cutRow.hidden = isPlane
        tgFill(warnings, texts.map(warning))
        change({})
      },
      fail,
    )
  }

  function stop() {
    clearTimeout(rest)
    sampling.cancel()
    sampledView = ''
  }

  const moveCut = (by: number) => change({ c: Math.round(settings.c * 10 + by) / 10 })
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
    el,
    plot,
    render: plane.resize,
    onHide: stop,
    handleKey({ action, ascii }) {
      const run = !controls.contains(document.activeElement) && keys[action ?? ascii ?? '']
      if (run) run()
      return Boolean(run)
    },
    menu: () => [
      {
        label: 'Plano de corte',
        children: PLANES.map(([plane]) => ({ label: plane, run: () => change({ plane }) })),
      },
      {
        label: settings.stream ? 'Ocultar líneas de corriente' : 'Mostrar líneas de corriente',
        run: () => change({ stream: !settings.stream }),
      },
      { label: 'Vista estándar', run: plane.reset },
    ],
    destroy() {
      stop()
      conversion.cancel()
      plane.destroy()
    },
  }
}
