/** The loop of the primal simplex: pivots under one objective until it is optimal or unbounded. */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { dot, indexOfLeast } from '../fractions.ts'
import {
  columnValues,
  pivotTableau,
  ratioTest,
  reducedCosts,
  type Tableau,
  type TableauStep,
} from './tableau.ts'
import { BigMValue, formatLpValue } from './values.ts'

export type Rule = 'auto' | 'dantzig' | 'bland'

/** What the phases of one solution hand on to each other. */
export interface SimplexRun {
  tableau: Tableau
  rule: Rule
  /** Whether Bland's rule is in force. Once it is, it stays. */
  bland: boolean
  /** Whether there has been a degenerate pivot or a tie. */
  degenerate: boolean
  pivots: number
  /** Where the tables are recorded, if anywhere. */
  steps?: TableauStep[]
}

export interface Phase {
  phase: TableauStep['phase']
  /** The names of the columns that may enter: the first ones. */
  cols: string[]
  costs: ExactFraction[]
  /** The part of the costs that multiplies M. */
  penalties?: ExactFraction[]
  intro: string
}

export type PhaseEnd = 'optimal' | 'unbounded' | 'maxiter'

export function* runSimplexPhase(
  run: SimplexRun,
  { phase, cols, costs, penalties, intro }: Phase,
): Generator<void, PhaseEnd> {
  for (let iteration = 0; iteration < MOST_ITERATIONS; iteration++) {
    yield
    const { tableau, bland } = run
    const values = columnValues(tableau)
    const zval = new BigMValue(dot(costs, values), penalties && dot(penalties, values))
    const [plain, timesM] = [reducedCosts(tableau, costs), penalties && reducedCosts(tableau, penalties)]
    const zrow = cols.map((_, j) => new BigMValue(plain[j]!, timesM?.[j]))
    const record = (note: string, marks?: Partial<TableauStep>) =>
      run.steps?.push({
        ...tableau,
        phase,
        cols,
        zrow,
        zval,
        ...marks,
        note: iteration ? note : `${intro} ${note}`,
      })

    // While an artificial is positive the point is not feasible, and a ray from it proves nothing: M goes first.
    const isFeasible = zval.b.isZero()
    const penaltyFirst = !isFeasible && zrow.some(({ b }) => b.sign() < 0)
    const candidates = zrow.map((value) => ((penaltyFirst ? value.b : value).sign() < 0 ? value : null))
    const entering = bland ? candidates.findIndex(Boolean) : indexOfLeast(candidates)
    if (entering < 0) {
      record(`Todos los zⱼ − cⱼ ≥ 0: tabla óptima${phase === 1 ? ' de la fase 1' : ''}.`)
      return 'optimal'
    }

    const { ratios, rows } = ratioTest(tableau, entering, bland)
    const leaving = rows[0]
    if (leaving === undefined) {
      const verdict = isFeasible
        ? ': no acotado.'
        : ', y queda una artificial positiva que ya no puede bajar: infactible.'
      record(`Entra ${cols[entering]}, pero ningún coeficiente de su columna es positivo${verdict}`, {
        entering,
        ratios,
      })
      return 'unbounded'
    }

    const why = bland ? `regla de Bland: menor índice${penaltyFirst ? ' con −M' : ''}` : 'el más negativo'
    let note =
      `Entra ${cols[entering]} (zⱼ − cⱼ = ${formatLpValue(zrow[entering]!)}, ${why}); ` +
      `sale ${cols[tableau.basis[leaving]!]} (cociente mínimo ${formatLpValue(ratios[leaving]!)}).`
    if (rows.length > 1 || ratios[leaving]!.isZero()) {
      run.degenerate = true
      run.bland ||= run.rule === 'auto'
      note +=
        run.bland === bland
          ? ' Pivote degenerado o empate en el cociente.'
          : ' Pivote degenerado o empate: desde aquí se usa la regla de Bland para evitar ciclos.'
    }
    record(note, { entering, leaving, ratios })
    run.tableau = pivotTableau(tableau, leaving, entering)
    run.pivots++
  }
  return 'maxiter'
}

const MOST_ITERATIONS = 1000
