import { enterField } from '../shell/writing/field.ts'
import { mainField } from '../shell/writing/writing.ts'
import type { Children } from './frames/controls.ts'
import { tgExamples } from './frames/tool-parts.ts'

type Tools = Readonly<Record<string, HTMLDetailsElement>>

/**
 * For a tab of several tools, one under the other: a phone shows but the beginning of the first, so a row above them
 * leads to each by a short name. What is typed next goes into its first field.
 */
export const toolList = (tools: Tools): Children => [toolIndex(tools), ...Object.values(tools)]

/** The row alone, for tools that stand among other things. */
export function toolIndex(tools: Tools): HTMLElement {
  const entries = Object.entries(tools).map(([label, tool]) => ({
    label,
    run() {
      tool.open = true
      const field = mainField(tool)
      if (field) enterField(field)
      // Its title has just been read.
      tool.children[1]!.scrollIntoView({ block: 'start' })
    },
  }))
  return tgExamples(entries, 'Ir a')
}
