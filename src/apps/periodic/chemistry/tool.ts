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

/**
 * The output of a tool, which remembers the main result for as long as it is shown. `solve` gets what is written in its fields, of
 * which `counting` may leave some out.
 */
export function createAnswer<Tool extends 'molar' | 'disoluciones' | 'ph' | 'gas'>(
  { ctx, state }: PeriodicTabContext,
  tool: Tool,
  caption: string,
  solve: (fields: PeriodicState['quimica'][Tool]) => Answer,
  counting = (record: PeriodicState['quimica'][Tool]) => record,
) {
  const examples = periodicSchema.defaults().quimica[tool]
  let last: number | null = null
  const el = h('.tg-out')
  return {
    el,
    update() {
      last = null
      showResult(el, () => {
        const { fields, note } = settledForm(counting(state.quimica[tool]), examples)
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

/** Of the fields that belong to a choice, only those of the one that was made hold anything: the others aren't shown. */
export function onlyOf<Fields extends object>(
  choice: string,
  owned: Readonly<Record<string, readonly (keyof Fields)[]>>,
  record: Fields,
): Fields {
  const others = Object.entries(owned).flatMap(([owner, keys]) => (owner === choice ? [] : keys))
  return { ...record, ...Object.fromEntries(others.map((key) => [key, ''])) }
}
