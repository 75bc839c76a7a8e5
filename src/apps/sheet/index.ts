/*
 * Mounts the sheet app in the tool frame, with a grid, a chart and a statistics view that work on
 * the same `BookEditor`.
 */
import './style.css'
import { createTgApp, type TgApi } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { createSheetChartTab } from './analysis/chart-tab.ts'
import { createSheetStatsTab } from './analysis/statistics-tab.ts'
import { BookEditor } from './book/editor.ts'
import { SheetGrid } from './grid/grid-tab.ts'
import { type SheetAppState, schema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'

export default {
  mount(host, ctx) {
    // One for all tabs: they show the same evaluation, random numbers included.
    let editor: BookEditor | undefined
    // State and `persist` arrive only with a view's `api`, so the first view built creates the
    // editor and later ones receive that same object. The variable lives inside `mount`, which
    // gives each mount its own.
    const editorOf = ({ state, persist }: TgApi<SheetAppState>) => (editor ??= new BookEditor(state, persist))
    const app = createTgApp(host, ctx, {
      id: 'sheet',
      schema,
      characters: true,
      tabs: TAB_NAMES,
      views: {
        hoja: (api) => SheetGrid(api, editorOf(api)),
        graf: (api) => createSheetChartTab(api, editorOf(api)),
        est: (api) => createSheetStatsTab(editorOf(api)),
      },
    })
    return { ...app, hasOwnSteps: true }
  },
} satisfies AppModule
