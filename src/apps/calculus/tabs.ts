import { DERIVATIVE_TOOLS } from './tabs/derivatives/index.ts'
import { FUNCTION_TOOLS } from './tabs/functions.ts'
import { LIMIT_TOOLS } from './tabs/limits.ts'
import type { CalcToolEntry } from './tools/tool.ts'

/** The tabs, in the order of their row. */
export const TABS: readonly { id: string; label: string; tools: readonly CalcToolEntry[] }[] = [
  { id: 'fn', label: 'Funciones', tools: FUNCTION_TOOLS },
  { id: 'lm', label: 'Límites', tools: LIMIT_TOOLS },
  { id: 'dv', label: 'Derivadas', tools: DERIVATIVE_TOOLS },
]
