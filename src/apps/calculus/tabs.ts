import type { TAB_NAMES } from './tab-names.ts'
import { DERIVATIVE_TOOLS } from './tabs/derivatives/index.ts'
import { FUNCTION_TOOLS } from './tabs/functions.ts'
import { INTEGRAL_TOOLS } from './tabs/integrals/index.ts'
import { LIMIT_TOOLS } from './tabs/limits.ts'
import { SEQUENCE_TOOLS } from './tabs/sequences/index.ts'
import { SERIES_TOOLS } from './tabs/series/index.ts'
import { SOLID_TOOLS } from './tabs/solids/index.ts'
import { TRANSFORM_TOOLS } from './tabs/transforms/index.ts'
import type { CalcToolEntry } from './tools/tool.ts'

/** The tools of each tab. */
export const TOOLS: Record<keyof typeof TAB_NAMES, readonly CalcToolEntry[]> = {
  fn: FUNCTION_TOOLS,
  lm: LIMIT_TOOLS,
  dv: DERIVATIVE_TOOLS,
  in: INTEGRAL_TOOLS,
  av: SOLID_TOOLS,
  sr: SERIES_TOOLS,
  tr: TRANSFORM_TOOLS,
  sq: SEQUENCE_TOOLS,
}
