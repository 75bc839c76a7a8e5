/*
 * Mounts the app as a tool frame with three tabs and a menu. The Taylor and series views are kept
 * in two variables as they are built, so that the menu and the catalogue can switch to a tab and
 * then call a method of its view.
 */
import './style.css'
import { createTgApp, type TgApi } from '../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../kit/menu.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { MACLAURIN_CATALOG } from './approximation/maclaurin.ts'
import { createMaclaurinView } from './maclaurin-view.ts'
import { createTaylorView } from './polynomials/view.ts'
import { SERIES_EXAMPLES } from './series/examples.ts'
import { createSeriesView } from './series/view.ts'
import { type TaylorAppState, taylorSchema, taylorTabSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'

export default {
  mount(host, ctx) {
    let taylor: ReturnType<typeof createTaylorView>
    let series: ReturnType<typeof createSeriesView>

    /** Opening a tab builds its view. */
    function openTaylor({ setTab }: TgApi<TaylorAppState>) {
      // The switch comes before the variable is read: until the tab has been built there is no
      // view to return, and after a rebuild the old one would be stale.
      setTab('taylor')
      return taylor
    }
    function openSeries({ setTab }: TgApi<TaylorAppState>) {
      setTab('series')
      return series
    }

    return createTgApp(host, ctx, {
      id: 'taylor',
      schema: taylorSchema,
      tabs: TAB_NAMES,
      views: {
        // The assignment is also the returned value, so the frame and the variable hold the same
        // view after each build.
        taylor: (api) => (taylor = createTaylorView(api)),
        series: (api) => (series = createSeriesView(api)),
        cat: (api) => createMaclaurinView({ ctx, onPick: (expr) => openTaylor(api).loadExpr(expr) }),
      },
      menu: (api) => [
        choicesMenu(
          'Catálogo de Maclaurin',
          MACLAURIN_CATALOG.map(({ label, expr }) => [label, expr]),
          (expr) => openTaylor(api).loadExpr(expr),
        ),
        choicesMenu('Ejemplos de series', SERIES_EXAMPLES, (series) => openSeries(api).load(series)),
        { label: 'Animar o pausar N', run: () => openTaylor(api).togglePlay() },
        { label: 'Escribir f(x)', run: () => openTaylor(api).focusInput() },
        { label: 'Escribir aₙ', run: () => openSeries(api).focusInput() },
        {
          label: 'Restablecer la pestaña Taylor',
          run() {
            api.setTab('taylor')
            // Only the state of this tab is replaced. The rebuild must follow, because the panel
            // takes `t` out of the state when it is created and would go on writing to the old
            // object.
            api.state.t = taylorTabSchema.defaults()
            api.rebuildTab()
          },
        },
      ],
    })
  },
} satisfies AppModule
