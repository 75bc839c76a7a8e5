import './style.css'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { type InsertInCalc, unitsSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createUnitsCalcTab } from './tabs/calculate.ts'
import { createConstantsTab } from './tabs/constants.ts'
import { createConvertTab } from './tabs/convert.ts'
import { createDimensionalTab } from './tabs/dimensional.ts'

export default {
  mount(host, ctx) {
    let calc: ReturnType<typeof createUnitsCalcTab>
    const insertInCalc: InsertInCalc = (text) => {
      app.api.setTab('calc')
      calc.insert(text)
    }
    const app = createTgApp(host, ctx, {
      id: 'units',
      schema: unitsSchema,
      characters: true,
      menu: () => [],
      tabs: TAB_NAMES,
      views: {
        convert: (api) => createConvertTab(api, insertInCalc),
        calc: (api) => (calc = createUnitsCalcTab(api)),
        const: (api) => createConstantsTab(api, insertInCalc),
        dim: createDimensionalTab,
      },
    })
    return app
  },
} satisfies AppModule
