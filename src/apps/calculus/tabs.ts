import { FUNCTION_TOOLS } from './tabs/functions.ts'
import type { CalcToolEntry } from './tools/tool.ts'

/** The tabs, in the order of their row. */
export const TABS: readonly { id: string; label: string; tools: readonly CalcToolEntry[] }[] = [
  { id: 'fn', label: 'Funciones', tools: FUNCTION_TOOLS },
]
