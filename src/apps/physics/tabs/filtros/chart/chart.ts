import { formatEngineering } from '../../../../../domain/physics/electricity/electric-values.ts'
import { clamp } from '../../../../../engines/numeric/clamp.ts'
import { attachGestures } from '../../../../../kit/plot/gestures.ts'
import { createSurface } from '../../../../../kit/plot/surface.ts'
import { Viewport } from '../../../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { setText } from '../../../kit/readouts.ts'
import { toneCss } from '../../../kit/tones.ts'
import { plotArea, type Stretch, valueAt, WHOLE, zoomed } from './axes.ts'
import { paintChart } from './painter.ts'
import type { ChartSpec } from './spec.ts'

/** The chart of every view. Its x axis pans and zooms; a double click or a new spec shows the whole again. */
export function createFilterChart(label: string, size: 'tall' | 'low', onDestroy: (end: () => void) => void) {
  const canvas = h('canvas.fl-lienzo', { role: 'img', 'aria-label': label })
  // Elements, so that following the pointer repaints nothing.
  const [cursor, reading] = [h('.fl-cursor'), h('.fl-lectura')]
  const readout = h('.fl-encima', { hidden: true, 'aria-hidden': 'true' }, cursor, reading)
  const title = h('p.fl-titulo')
  const el = h('.fl-carta', {}, title, h(`.plot.is-${size}`, {}, canvas, readout), legendOf())
  const view = new Viewport({ width: 300, height: 200 })
  let spec: ChartSpec | undefined
  let stretch = WHOLE
  const surface = createSurface(
    canvas,
    view,
    (ctx, colors) => spec && paintChart(ctx, colors, view, spec, stretch),
  )
  onDestroy(surface.dispose)

  const area = () => plotArea(view, spec)
  const partAt = (px: number) => clamp((px - area().left) / area().width, 0, 1)
  function move(to: Stretch) {
    stretch = to
    surface.redraw()
  }
  attachGestures(canvas, {
    pan: (dx) => move(zoomed(stretch, 0, 1, -dx / area().width)),
    zoom: (x, _, factor) => move(zoomed(stretch, partAt(x), factor)),
    leavesWheel: ({ ctrlKey }) => !ctrlKey,
  })

  function read({ offsetX }: PointerEvent) {
    if (!spec) return
    const { left, top, width, height } = area()
    const part = partAt(offsetX)
    const x = valueAt(spec.x, stretch, part)
    // A digit more for each tenfold zoom.
    const digits = 4 + Math.max(0, Math.floor(-Math.log10(stretch[1] - stretch[0])))
    const [name, unit] = spec.x.log ? ['f', 'Hz'] : ['t', 's']
    setText(reading, [`${name} = ${formatEngineering(x, unit, digits)}`, ...spec.lectura(x)].join('\n'))
    cursor.style.cssText = `top:${top}px;height:${height}px;translate:${left + part * width}px`
    reading.style.cssText = `top:${top + 4}px;${part < 0.5 ? `right:${view.width - left - width + 4}` : `left:${left + 4}`}px`
    readout.hidden = false
  }
  canvas.onpointerdown = canvas.onpointermove = read
  // What a finger has asked for stays when it is lifted.
  canvas.onpointerleave = ({ pointerType }) => (readout.hidden ||= pointerType !== 'touch')
  canvas.onpointercancel = () => (readout.hidden = true)
  canvas.ondblclick = () => move(WHOLE)

  return {
    el,
    /** Without a spec it is left empty. */
    pon(next?: ChartSpec) {
      spec = next
      readout.hidden = true
      // Written anew also where it is the same: what it was computed with may be other than before.
      title.textContent = spec?.titulo ?? ''
      const named = legendOf(spec)
      if (!named.isEqualNode(el.lastChild)) el.lastChild!.replaceWith(named)
      move(WHOLE)
    },
  }
}

function legendOf(spec?: ChartSpec): HTMLElement {
  const entries = spec?.capas.flatMap((layer) => {
    if (!('nombre' in layer && layer.nombre)) return []
    const line = `3px ${layer.trazos ? 'dashed' : 'solid'} ${toneCss(layer.tone)}`
    return h('span', {}, h('i', { style: { borderBlockStart: line } }), layer.nombre)
  })
  return h('.fl-leyenda', {}, entries)
}
