/*
 * Mounts the statistics app: it restores the saved state, builds the six tabs over that one state
 * object and hands them to a tabbed screen. A key from the page is first checked for copy and
 * paste, then offered to the open tab, and at last applied to the form. The physical Tab key has a
 * route of its own, because it moves between cells in the data sheet and between fields elsewhere.
 */
import './style.css'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import { createTabbedScreen, type TabbedScreen } from '../../kit/frames/tabbed-screen.ts'
import { focusedField } from '../../kit/keys.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { ChartsTab } from './charts/tab.ts'
import { StatsSheet } from './data/sheet.ts'
import { pasteFromClipboard } from './data/transfer.ts'
import { DescriptiveTab } from './descriptive/tab.ts'
import { DistributionTab } from './distributions/tab.ts'
import { InferenceTab } from './inference/tab.ts'
import { statsMenuItems } from './menu.ts'
import { applyKeyToForm } from './parts/form-keys.ts'
import { RegressionTab } from './regression/tab.ts'
import { statsSchema } from './state.ts'
import type { StatsApi, StatsTab } from './tab.ts'
import { TAB_NAMES } from './tab-names.ts'

export default {
  mount(host, ctx) {
    const saved = createSavedState(ctx.store, 'stats', statsSchema, 300)
    const { state, persist } = saved
    const api: StatsApi = { state, persist, ctx }
    // The keys must match the tab ids in TAB_NAMES: build looks tabs up by id through a cast, so
    // the compiler would not notice a mismatch.
    const tabs = {
      data: StatsSheet(api),
      desc: DescriptiveTab(api),
      charts: ChartsTab(api),
      reg: RegressionTab(api),
      dist: DistributionTab(api),
      inf: InferenceTab(api),
    }
    const screen: TabbedScreen<StatsTab> = createTabbedScreen<StatsTab>(host, {
      prefix: 'nx',
      className: 'sta',
      label: 'Estadística',
      tabs: TAB_NAMES,
      ...saved,
      bus: ctx.bus,
      eager: true,
      tabKey: true,
      build: (id) => tabs[id as keyof typeof tabs],
      show: (tab) => tab.render(),
      pageKey,
      realKey,
      characters: true,
      // Built on demand, since screen.select can be read only after createTabbedScreen has
      // returned.
      menu: () =>
        statsMenuItems(api, { select: screen.select, showSheet, sheet: tabs.data, regression: tabs.reg }),
    })

    function showSheet() {
      screen.select('data')
      return tabs.data
    }

    function pageKey(tab: StatsTab, key: KeyEvent): boolean {
      const field = focusedField(screen.root)
      // Without a focused field, paste goes to the sheet from whichever tab is open; with one, the
      // key falls through to the handlers below.
      if (key.action === 'paste' && !field) {
        void pasteFromClipboard(ctx, showSheet)
        return true
      }
      if (key.action === 'copy' && tab === tabs.data) {
        void tabs.data.copy()
        return true
      }
      // Only null or undefined passes the key on to the form. A tab that returns false has given
      // the final result.
      return tab.handleKey?.(key) ?? applyKeyToForm(screen.pane(), field, key)
    }

    // On a real keyboard, Tab goes on from a field, a button or a cell to the next one, as everywhere.
    function realKey(key: KeyEvent) {
      const isTab = key.action === 'tab'
      if (!isTab) return screen.onKey(key)
      const isElsewhere = focusedField(screen.root) || document.activeElement?.matches('button')
      // In a field, on a button or outside the data tab, false is returned and no cell moves.
      if (isElsewhere || screen.page() !== tabs.data) return false
      tabs.data.nextCell(key.shift)
      return true
    }
    screen.select(state.tab)
    // The data tab says so in a banner of its own, and the notice would hide the tabs.
    if (state.example && state.tab !== 'data') {
      ctx.toast('Estadística: hay datos de ejemplo cargados (puedes borrarlos desde el menú).', 'info')
    }

    // The comparison is with null, so an entry that has been started but is still an empty string
    // counts as writing.
    return { ...screen.handle, isWriting: () => tabs.data.cursor.entry !== null }
  },
} satisfies AppModule
