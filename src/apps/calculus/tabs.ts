import { TAB_NAMES } from './tab-names.ts'
import { DERIVATIVE_TOOLS } from './tabs/derivatives/index.ts'
import { FUNCTION_TOOLS } from './tabs/functions.ts'
import { INTEGRAL_TOOLS } from './tabs/integrals/index.ts'
import { LIMIT_TOOLS } from './tabs/limits.ts'
import { SEQUENCE_TOOLS } from './tabs/sequences/index.ts'
import { SERIES_TOOLS } from './tabs/series/index.ts'
import { SOLID_TOOLS } from './tabs/solids/index.ts'
import { TRANSFORM_TOOLS } from './tabs/transforms/index.ts'
import type { CalcToolEntry } from './tools/tool.ts'

/** The tabs, in the order of their row. */
export const TABS: readonly { id: string; label: string; tools: readonly CalcToolEntry[] }[] = [
  { id: 'fn', label: TAB_NAMES.fn, tools: FUNCTION_TOOLS },
  { id: 'lm', label: TAB_NAMES.lm, tools: LIMIT_TOOLS },
  { id: 'dv', label: TAB_NAMES.dv, tools: DERIVATIVE_TOOLS },
  { id: 'in', label: TAB_NAMES.in, tools: INTEGRAL_TOOLS },
  { id: 'av', label: TAB_NAMES.av, tools: SOLID_TOOLS },
  { id: 'sr', label: TAB_NAMES.sr, tools: SERIES_TOOLS },
  { id: 'tr', label: TAB_NAMES.tr, tools: TRANSFORM_TOOLS },
  { id: 'sq', label: TAB_NAMES.sq, tools: SEQUENCE_TOOLS },
]
