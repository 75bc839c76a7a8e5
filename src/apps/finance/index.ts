/*
 * Mounts the finance app: a numeric frame with one view for each tab, saved state for each, and
 * its own handling of the keys. The schema gives each view its part of the state, and all views
 * share one key handler that looks up the open tab at each press. Tab keys are rewritten before
 * the frame receives them, so that they reach this handler as up or down.
 */
import './style.css'
import { cycleFocus } from '../../kit/frames/focus.ts'
import { createNxApp } from '../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../kit/frames/schema.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { selectOldValue } from '../../shell/writing/field.ts'
import * as more from './more/tab.ts'
import type { FinanceView } from './parts/worksheet.ts'
import { TAB_NAMES } from './tab-names.ts'
import * as amort from './tabs/amortization.ts'
import * as bonds from './tabs/bonds.ts'
import * as deprec from './tabs/depreciation.ts'
import * as flows from './tabs/flows.ts'
import * as rates from './tabs/rates.ts'
import * as tvm from './tabs/tvm.ts'

/**
 * The order of the keys in TAB_NAMES is the order in which the arrows walk the tabs.
 */
const TAB_IDS = Object.keys(TAB_NAMES) as (keyof typeof TAB_NAMES)[]

/**
 * The names here are those under which the state is handed to the views, so a new tab needs an
 * entry in both places.
 */
export const schema = saved.record({
  tab: saved.place(saved.choice(TAB_IDS)),
  tvm: tvm.schema,
  rates: rates.schema,
  amort: amort.schema,
  flows: flows.schema,
  deprec: deprec.schema,
  bonds: bonds.schema,
  more: more.schema,
})

/** Fields, and a row of choices that the d-pad has walked to, need left and right for themselves. */
const TAKES_ARROWS = '[role=tabpanel] :is(input, select, textarea, .segmented > [data-walked])'

export default {
  mount(host, ctx) {
    // Filled when the frame asks for its views. The key handler and the menu read it only later,
    // when they are used.
    let views: Record<(typeof TAB_IDS)[number], FinanceView>
    const app = createNxApp(host, ctx, {
      id: 'finance',
      label: 'Finanzas',
      tabs: TAB_NAMES,
      schema,
      views(api) {
        const { state } = api
        function handleKey({ id, action }: KeyEvent) {
          if (id === 'tab' && action !== 'redo')
            return goToField(views[state.tab].el, action === 'up' ? -1 : 1)
          const isSideways = action === 'left' || action === 'right'
          if (!isSideways || document.activeElement?.matches(TAKES_ARROWS)) return false
          // The remainder and at() wrap both ends: with seven tabs, left from 0 gives −1, the
          // last, and right from 6 gives 7 % 7 = 0, the first.
          api.setTab(
            TAB_IDS.at((TAB_IDS.indexOf(state.tab) + (action === 'left' ? -1 : 1)) % TAB_IDS.length)!,
          )
          return true
        }
        views = {
          tvm: tvm.createView(api, state.tvm),
          rates: rates.createView(api, state.rates),
          amort: amort.createView(api, state.amort),
          flows: flows.createView(api, state.flows),
          deprec: deprec.createView(api, state.deprec),
          bonds: bonds.createView(api, state.bonds),
          more: more.createView(api, state.more),
        }
        for (const view of Object.values(views)) view.handleKey = handleKey
        return views
      },
      menu: ({ state }) => [
        {
          label: 'Restablecer esta pestaña',
          // The tab is looked up when the entry is chosen, so the one open at that moment is
          // reset, then drawn again.
          run() {
            views[state.tab].reset()
            views[state.tab].render()
            ctx.toast('Pestaña restablecida.', 'ok')
          },
        },
      ],
    })
    // Here tab goes from field to field. The frame would change tabs, and its titles say so: it gets up or down instead.
    for (const tab of host.querySelectorAll('[role=tab]')) tab.removeAttribute('title')
    return {
      ...app,
      // It must come after the spread to replace the frame's onKey. Shift is turned into 'up' and
      // cleared; other keys pass unchanged.
      onKey: (key) =>
        app.onKey(
          key.action === 'tab' ? { ...key, id: 'tab', action: key.shift ? 'up' : 'down', shift: false } : key,
        ),
    }
  },
} satisfies AppModule

/**
 * Fields are visited in document order. Only an input has its old value selected on arrival; the
 * result tells whether the focus moved.
 */
function goToField(view: HTMLElement, direction: 1 | -1): boolean {
  const moved = cycleFocus([...view.querySelectorAll<HTMLElement>('.nx-in')], direction)
  if (document.activeElement instanceof HTMLInputElement) selectOldValue(document.activeElement)
  return moved
}
