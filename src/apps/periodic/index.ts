import '../../styles/kit.css'
import './style.css'
import type { AppModule } from '../../shell/apps/contract.ts'
import { createChemistryTab } from './chemistry/tab.ts'
import { mountFrame } from './frame.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createTableTab } from './table/tab.ts'
import { createCompareTab } from './tabs/compare.ts'
import { createElementTab } from './tabs/element.ts'
import { createPropertyTab } from './tabs/property.ts'
import { createSearchTab } from './tabs/search.ts'

export default {
  mount: (host, ctx) =>
    mountFrame(host, ctx, [
      ['tabla', TAB_NAMES.tabla, createTableTab],
      ['elemento', TAB_NAMES.elemento, createElementTab],
      ['propiedades', TAB_NAMES.propiedades, createPropertyTab],
      ['comparar', TAB_NAMES.comparar, createCompareTab],
      ['buscar', TAB_NAMES.buscar, createSearchTab],
      ['quimica', TAB_NAMES.quimica, createChemistryTab],
    ]),
} satisfies AppModule
