import './style.css'
import { withoutDoubt } from '../../engines/text/own-numbers.ts'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import { keypadText } from '../../kit/graph-parts.ts'
import { createPhysicalKeyHandler } from '../../kit/keys.ts'
import { createAppMenu } from '../../kit/menu.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import type { BusEvents } from '../../shell/bus.ts'
import { createWriting } from '../../shell/writing/writing.ts'
import { Graph2dController } from './control/controller.ts'
import { createSession } from './control/session.ts'
import { createKeys } from './keys.ts'
import { compileFormula } from './language/formula.ts'
import { formula } from './language/line.ts'
import { menuItems } from './menu.ts'
import type { PlotRuntime } from './objects/runtime.ts'
import { graph2dSchema } from './state.ts'
import { createGraphScreen } from './views/screen.ts'

export default {
  mount(host, { store, bus, toast }) {
    const graph = new Graph2dController(createSavedState(store, 'graph2d', graph2dSchema))
    const session = createSession(graph)
    const menu = createAppMenu(() => menuItems(session, screen))
    const screen = createGraphScreen(session, toast, menu.open)
    const writing = createWriting(screen.el, { line: () => screen.panel.input, textOf: keypadText })
    const onKey = createKeys(session, screen, menu, writing, toast)
    screen.el.append(menu.el)
    host.append(screen.el)
    graph.emit('list', 'sliders', 'settings')
    // The expression library builds its parser when it is first used: better now than at the first Enter.
    setTimeout(() => compileFormula(formula('x^2 + sin(x)'), ['x']), 50)

    const onPhysicalKey = createPhysicalKeyHandler(screen.el, menu, onKey, { characters: true })
    screen.el.addEventListener('keydown', (event) => {
      // Tab walks the page as usual, but on a small screen into the drawer and out of it.
      const isOwnTab =
        screen.isCompact() &&
        (event.target instanceof HTMLCanvasElement || event.target === screen.panel.input)
      if (event.key !== 'Tab' || (isOwnTab && !event.shiftKey)) onPhysicalKey(event)
    })

    /** Plots from other apps, for which a view can be chosen only once the app is seen. */
    let received: { rt: PlotRuntime; fit: BusEvents['expr:plot']['fit'] }[] = []
    let isShown = false
    function showReceived() {
      if (!isShown || !received.length) return
      screen.measure()
      const toFit = received.filter(({ fit }) => fit === true).map(({ rt }) => rt)
      const part = received.at(-1)!.fit
      if (toFit.length) session.view.zoomPreset('fit', toFit)
      else if (typeof part === 'object') session.view.showPart(part)
      else session.view.reveal(received.map(({ rt }) => rt))
      received = []
    }
    const leave = bus.on(
      'expr:plot',
      ({ expr, fit }) => {
        const { rt, error } = graph.addExpr(withoutDoubt(expr))
        if (error) toast(error, 'error')
        if (rt) received.push({ rt, fit })
        if (rt && screen.isCompact()) screen.showPanel(false)
        queueMicrotask(showReceived)
      },
      { replay: true },
    )

    return {
      unmount: leave,
      takeOver: graph.takeOver,
      handlesPhysicalKeys: true,
      writing,
      onKey,
      onShow() {
        isShown = true
        screen.measure()
        showReceived()
      },
      onHide() {
        isShown = false
        menu.close()
        graph.player.stopAll()
        session.point.stop()
      },
    }
  },
} satisfies AppModule
