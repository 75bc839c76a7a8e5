/*
 * Joins the six views of the periodic table to the frame that shows them.
 */
import '../../styles/kit.css'
import './style.css'
import type { AppModule } from '../../shell/apps/contract.ts'
import { createChemistryTab } from './chemistry/tab.ts'
import { mountFrame } from './frame.ts'
import { createTableTab } from './table/tab.ts'
import { createCompareTab } from './tabs/compare.ts'
import { createElementTab } from './tabs/element.ts'
import { createPropertyTab } from './tabs/property.ts'
import { createSearchTab } from './tabs/search.ts'

export default {
  // `mountFrame` looks each view up by its tab's id, so the keys here have to be those of
  // `TAB_NAMES`; the compiler rejects a missing one.
  mount: (host, ctx) =>
    mountFrame(host, ctx, {
      tabla: createTableTab,
      elemento: createElementTab,
      propiedades: createPropertyTab,
      comparar: createCompareTab,
      buscar: createSearchTab,
      quimica: createChemistryTab,
    }),
} satisfies AppModule
