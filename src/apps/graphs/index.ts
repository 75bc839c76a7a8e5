import './style.css'
import { createKitFrame, type KitFrame } from '../../kit/frames/kit/kit-frame.ts'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import { isTextField } from '../../kit/keys.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { graphsSchema, type TabContext } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createDataTab } from './tabs/data.ts'
import { createGraphTab } from './tabs/graph.ts'
import { createIsomorphismTab } from './tabs/isomorphism.ts'
import { createPertTab } from './tabs/pert.ts'

export default {
  mount(host, ctx) {
    const { state, persist, flush } = createSavedState(ctx.store, 'graphs', graphsSchema)
    const context: TabContext = {
      state,
      persist,
      ctx,
      symbolTarget: () => frame.target(),
      expectAnswer: () => frame.expectAnswer(),
    }
    const graphTab = createGraphTab(context)
    const frame: KitFrame = createKitFrame(host, {
      ctx,
      state,
      persist,
      cls: 'gr',
      tabs: [
        ['algo', TAB_NAMES.algo, graphTab],
        ['data', TAB_NAMES.data, createDataTab(context, graphTab)],
        ['pert', TAB_NAMES.pert, createPertTab(context)],
        ['iso', TAB_NAMES.iso, createIsomorphismTab(context)],
      ],
    })

    /** Outside a text field, which undoes its own typing, Ctrl+Z is the device's undo key. */
    function undoByKeyboard(event: KeyboardEvent) {
      if (event.key !== 'z' || !(event.ctrlKey || event.metaKey) || isTextField(event.target)) return
      if (!host.getClientRects().length || document.querySelector('.overlay')) return
      if (frame.handle.onKey({ id: 'undo', action: 'undo', shift: false, alpha: false }))
        event.preventDefault()
    }
    document.addEventListener('keydown', undoByKeyboard)

    return {
      ...frame.handle,
      unmount() {
        document.removeEventListener('keydown', undoByKeyboard)
        frame.handle.unmount()
        flush()
      },
    }
  },
} satisfies AppModule
