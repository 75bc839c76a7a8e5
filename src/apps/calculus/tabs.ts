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
  { id: 'fn', label: 'Funciones', tools: FUNCTION_TOOLS },
  { id: 'lm', label: 'Límites', tools: LIMIT_TOOLS },
  { id: 'dv', label: 'Derivadas', tools: DERIVATIVE_TOOLS },
  { id: 'in', label: 'Integrales', tools: INTEGRAL_TOOLS },
  { id: 'av', label: 'Áreas y volúmenes', tools: SOLID_TOOLS },
  { id: 'sr', label: 'Series', tools: SERIES_TOOLS },
  { id: 'tr', label: 'Transformadas', tools: TRANSFORM_TOOLS },
  { id: 'sq', label: 'Sucesiones', tools: SEQUENCE_TOOLS },
]
