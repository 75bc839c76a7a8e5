/*
 * Mounts the 3D graph app. The controller and the screen share one stage element, and keypad and
 * physical keys end in the same onKey. The graph is started once the screen is in the page, and
 * the bus is listened to after that. What mount returns lets the shell show, hide and leave the
 * app.
 */
import './style.css'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import { keypadText } from '../../kit/graph-parts.ts'
import { createPhysicalKeyHandler } from '../../kit/keys.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { createWriting } from '../../shell/writing/writing.ts'
import { Graph3dController } from './controller.ts'
import { createKeys } from './keys.ts'
import { graph3dSchema } from './state.ts'
import { createScreen } from './views/screen.ts'

export default {
  mount(host, { store, bus, toast }) {
    const stage = h('.g3d-stage')
    const undo = () => bus.emit('app:travel', { direction: 'undo' })
    const saved = createSavedState(store, 'graph3d', graph3dSchema)
    const graph = new Graph3dController(saved, stage, toast, undo)
    const screen = createScreen(graph, stage)
    const writing = createWriting(screen.el, { line: () => screen.panel.input, textOf: keypadText })
    const onKey = createKeys(graph, screen, writing)
    host.append(screen.el)
    graph.start()
    const leave = bus.on('expr:plot3d', (payload) => graph.receive(payload), { replay: true })

    // A function, so the menus are asked at each key and not once at mounting.
    const menus = { isOpen: () => screen.menu.isOpen() || screen.views.isOpen() }
    const onPhysicalKey = createPhysicalKeyHandler(screen.el, menus, onKey, { characters: true })
    screen.el.addEventListener('keydown', (event) => {
      // Tab walks the page as usual; on the picture it chooses among the objects.
      const isOwnTab = event.target instanceof HTMLCanvasElement && graph.state.items.length > 1
      // With one object or none there is nothing to step to, so Tab leaves the picture.
      if (event.key !== 'Tab' || isOwnTab) onPhysicalKey(event)
    })

    return {
      unmount: leave,
      takeOver: graph.takeOver,
      handlesPhysicalKeys: true,
      writing,
      onKey,
      onShow() {
        graph.stage.resize()
        graph.setShown(true)
      },
      onHide() {
        // onKey offers a key to the menu and the views first, so one left open would still come
        // before the scene.
        screen.menu.close()
        screen.views.close()
        graph.setShown(false)
      },
    }
  },
} satisfies AppModule
