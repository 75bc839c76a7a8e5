import { withGreekSigns } from '../../../engines/tree/names.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import type { AxesLayout } from '../../../kit/plot/painters/axes.ts'
import { createSurface } from '../../../kit/plot/surface.ts'
import { createOwnView } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { attachGraphGestures } from '../control/gestures.ts'
import { type GraphSession, sceneOf, statusOf, tap } from '../control/session.ts'
import { drawGraphFrame } from '../drawing/frame.ts'
import { cssColor } from '../objects/style.ts'

/** The canvas, and the status bar over its lower edge: under it, the graph would jump whenever the bar appears. */
export function createPlane(session: GraphSession) {
  const { graph, tracer, view } = session
  const canvas = h('canvas.g2d-canvas', {
    tabindex: 0,
    role: 'img',
    'aria-label': 'Gráfica. Flechas: mover; + y −: zoom; Enter: trazar.',
  })
  const statusBar = createStatusBar()
  let layout: AxesLayout | undefined

  // A first view is the standard one at whatever size, until it is moved.
  const ownView = createOwnView(graph.vp)
  if (!graph.state.view) ownView.show(() => graph.vp.assign(graph.standardView()))

  const surface = createSurface(canvas, graph.vp, paint, { onResize: ownView.showAgain })

  function paint(ctx: CanvasRenderingContext2D) {
    const isDone = graph.advanceGeometry()
    const colors = surface.colors()
    layout = drawGraphFrame(ctx, graph.vp, sceneOf(session, colors.series), colors)
    statusBar.show(statusOf(session))
    statusBar.el.toggleAttribute('data-raised', layout.xBand[1] > graph.vp.height - 24)
    canvas.ariaBusy = String(!isDone || graph.fast)
    if (!isDone) surface.redraw()
  }

  attachGraphGestures(canvas, {
    vp: graph.vp,
    getLayout: () => layout,
    pinchesAxis: () => graph.settings.pinchAxis,
    onViewChange() {
      view.cancel()
      graph.viewMoved()
    },
    onTap: (at) => tap(session, at),
    onHover(at) {
      tracer.setHover(at)
      return graph.settings.mode === 'move' ? 'grab' : tracer.hover ? 'pointer' : 'crosshair'
    },
  })
  graph.on(['list', 'settings', 'curves', 'view', 'markers'], surface.redraw)
  return { canvas, status: statusBar.el, surface }
}

function createStatusBar() {
  const [dot, name, x, y, message] = [h('i.g2d-dot'), h('b'), h('span'), h('span'), h('span.g2d-message')]
  const el = h('.g2d-status', { role: 'status', hidden: true }, dot, name, x, y, message)
  let shown = ''

  function show(status: ReturnType<typeof statusOf>) {
    if (shown === JSON.stringify(status)) return
    shown = JSON.stringify(status)
    el.hidden = !status
    if (!status) return
    dot.hidden = !status.color
    dot.style.setProperty('--color', cssColor(status.color ?? ''))
    name.replaceChildren(...writtenMath(withGreekSigns(status.label)))
    x.textContent = status.x ? `x = ${status.x}` : ''
    y.textContent = status.y ? `y = ${status.y}` : ''
    message.textContent = status.msg
  }
  return { el, show }
}
