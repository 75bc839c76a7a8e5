import { runInSlices } from '../../../engines/slices.ts'
import type { OptimState } from '../state.ts'
import { type DualSimplexResult, solveDualSimplex } from './dual-simplex.ts'
import { parseLpModel } from './model.ts'
import { type SimplexResult, solveSimplex } from './simplex.ts'
import type { TableauStep } from './tableau.ts'

export interface Solved {
  model: ReturnType<typeof parseLpModel>
  result: SimplexResult | DualSimplexResult
  /** Why the dual simplex, perhaps chosen for another model, gave way to the two phases. */
  obstacle?: string
}

/** The tables on show, all of them or one. */
export interface Page {
  tables: TableauStep[]
  /** Of one table, its place and that of the last. */
  at?: number
  last?: number
}

/** The saved model solved by the chosen method, and the table that is looked at. Both records are live. */
export function createSimplexSession({ model, simplex }: Pick<OptimState, 'model' | 'simplex'>) {
  /** The model whose tables are walked through: another one starts at its first. */
  let { text } = model
  let solved: Solved | undefined
  return {
    solved: () => solved,
    async solve(signal: AbortSignal) {
      solved = undefined
      if (text !== model.text) simplex.step = 0
      text = model.text
      const parsed = parseLpModel(text)
      const { method, rule } = simplex
      const dual = method === 'dual' ? await runInSlices(solveDualSimplex(parsed), signal) : undefined
      if (dual && dual.status !== 'not-applicable') return { model: parsed, result: dual }
      const work = solveSimplex(parsed, { method: method === 'dual' ? 'twoPhase' : method, rule })
      return { model: parsed, result: await runInSlices(work, signal), obstacle: dual?.message }
    },
    show(found: Solved) {
      solved = found
    },
    page(): Page {
      const tables = solved?.result.steps ?? []
      if (simplex.view === 'all' || !tables.length) return { tables }
      const last = tables.length - 1
      simplex.step = Math.min(simplex.step, last)
      return { tables: [tables[simplex.step]!], at: simplex.step, last }
    },
    move(by: number) {
      simplex.step = Math.max(0, simplex.step + by)
    },
  }
}
