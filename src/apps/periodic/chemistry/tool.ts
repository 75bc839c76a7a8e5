import type { Children } from '../../../kit/frames/controls.ts'
import type { MenuItem } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { insertIntoCalculator, settledForm, showResult } from '../results.ts'
import { type PeriodicState, periodicSchema } from '../state.ts'

/** A form that computes as it is filled in. */
export interface ChemTool {
  el: HTMLElement
  menu?: MenuItem[]
  /** Asks for the masses of a reaction. */
  weigh?(equation: string): void
}

export interface Answer {
  /** What the calculator can be given. */
  value: number | null
  shown: Children[]
}

/** The output of a tool, which remembers the main result for as long as it is shown. `solve` gets what is written in its fields. */
export function createAnswer<Tool extends 'molar' | 'disoluciones' | 'ph' | 'gas'>(
  { ctx, state }: PeriodicTabContext,
  tool: Tool,
  caption: string,
  solve: (fields: PeriodicState['quimica'][Tool]) => Answer,
) {
  const examples = periodicSchema.defaults().quimica[tool]
  let last: number | null = null
  const el = h('.tg-out')
  return {
    el,
    update() {
      last = null
      showResult(el, () => {
        const { fields, note } = settledForm(state.quimica[tool], examples)
        const { value, shown } = solve(fields)
        last = value
        const [tiles, ...more] = shown
        return [tiles, note, ...more]
      })
    },
    insert() {
      if (last !== null) insertIntoCalculator(ctx, last, caption)
    },
  }
}
