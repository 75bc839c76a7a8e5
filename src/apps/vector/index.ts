/*
 * Mounts the vector calculus app as a frame of six tabs that share one model and one saved state.
 * Each view gets the frame's api extended with the model and three actions that reach across tabs:
 * reshape, plot and load. Those actions speak to the field and plot tabs through variables that
 * the view factories fill in.
 */
import './style.css'
import { createTgApp, type TgApi } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { modelOfExample } from './fields/examples.ts'
import { OF_MODEL, schema, type VectorState, type VectorTabContext } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createCodeTab } from './tabs/code.ts'
import { createExamplesTab } from './tabs/examples.ts'
import { createFieldTab } from './tabs/field.ts'
import { createIntegralsTab } from './tabs/integrals.ts'
import { createPlotTab } from './tabs/plot.ts'
import { createTheoremsTab } from './tabs/theorems.ts'

export { initialModel } from './fields/model.ts'

export default {
  mount(host, ctx) {
    // Opening a tab builds it, so each is there when it is spoken to.
    let fieldTab: ReturnType<typeof createFieldTab>
    let plotTab: ReturnType<typeof createPlotTab>

    // The model is the object inside the saved state, not a copy, so tabs have to change it in
    // place; replacing it would leave the others with the old one.
    function context(api: TgApi<VectorState>): VectorTabContext {
      const { model } = api.state
      function reshape() {
        api.rebuildTab('integrals')
        api.rebuildTab('theorems')
        api.persist()
      }
      return {
        ...api,
        model,
        reshape,
        plot(request) {
          // The tab is opened first because that is what fills plotTab when the plot has not been
          // shown yet.
          api.setTab('plot')
          plotTab.plot(request)
        },
        load(example) {
          Object.assign(model, modelOfExample(example, model))
          const { texts } = api.state.forms
          // Texts written over a proposal of the previous model would hide the new field, so they
          // go; the other places stay.
          for (const place in texts) if (place.startsWith(OF_MODEL)) delete texts[place]
          Object.assign(api.state.plot, { plane: example.plane, c: 0 })
          api.rebuildTab('plot')
          api.rebuildTab('field')
          reshape()
          api.setTab('field')
          ctx.toast(`Ejemplo: ${example.name}`, 'info')
          api.expectAnswer()
          fieldTab.analyze()
        },
      }
    }

    return createTgApp(host, ctx, {
      id: 'vector',
      schema,
      characters: true,
      tabs: TAB_NAMES,
      views: {
        // Assigned on each build, so after a rebuild load speaks to the current tab.
        field: (api) => (fieldTab = createFieldTab(context(api))),
        integrals: (api) => createIntegralsTab(context(api)),
        theorems: (api) => createTheoremsTab(context(api)),
        plot: (api) => (plotTab = createPlotTab(context(api))),
        examples: (api) => createExamplesTab(context(api)),
        code: (api) => createCodeTab(context(api)),
      },
      menu: () => [
        {
          label: '¿Buscas operar vectores (u + v, u·v, u × v)? → Vectores',
          run: () => ctx.bus.emit('app:open', { id: 'vectors' }),
        },
      ],
    })
  },
} satisfies AppModule
