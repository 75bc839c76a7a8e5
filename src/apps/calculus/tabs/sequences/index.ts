import type { CalcToolEntry } from '../../tools/tool.ts'
import { createProgressionTool } from './progression-tool.ts'
import { createSequenceTool } from './sequence-tool.ts'

export const SEQUENCE_TOOLS: CalcToolEntry[] = [
  { id: 'prog', label: 'Progresiones aritméticas y geométricas', make: createProgressionTool },
  { id: 'seq', label: 'Sucesiones explícitas y recurrentes', make: createSequenceTool },
]
