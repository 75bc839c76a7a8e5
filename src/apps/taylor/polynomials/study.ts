import { readNumber } from '../../../engines/typed/numbers.ts'
import {
  expandAt,
  hasPolynomial,
  readFunction,
  type TaylorFunction,
  type TaylorModel,
} from '../approximation/model.ts'
import { type Remainder, remainders } from '../approximation/remainder.ts'
import type { TaylorTabState } from '../state.ts'

export type Study = ReturnType<typeof createStudy>

/** The function of the Taylor tab and its series about the centre, which follow what is written and dragged. */
export function createStudy(t: TaylorTabState) {
  let fn: TaylorFunction | null = null
  let measured: { model: TaylorModel; interval: string; all: Remainder[] } | undefined

  const study = {
    /** None while the text has no series at all. */
    model: null as TaylorModel | null,
    /** Why there is no polynomial to show. */
    problem: '',
    centreText: () => t.typedCentre || String(rounded(t.a, 4)),

    expand() {
      Object.assign(study, { model: null, problem: '' })
      try {
        fn ??= readFunction(t.expr)
        study.model = expandAt(fn, t.a)
        if (!hasPolynomial(study.model, t.N))
          study.problem = `f no tiene polinomio de Taylor de grado ${t.N} en a = ${study.centreText()}: ahí no está definida o no es derivable tantas veces.`
      } catch (error) {
        study.problem = (error as Error).message || 'Expresión no válida.'
      }
    },
    write(expr: string) {
      t.expr = expr
      fn = null
      study.expand()
    },
    setDegree(N: number) {
      t.N = Math.max(1, Math.min(30, N))
      study.expand()
    },
    /** The interval of the error comes along when the centre leaves it, but for an end that was typed. */
    moveTo(a: number, typedCentre = '') {
      Object.assign(t, { a, typedCentre })
      if (a < Math.min(...t.interval) || a > Math.max(...t.interval))
        for (const side of [0, 1] as const) if (!t.typedEnds[side]) t.interval[side] = study.usualEnd(side)
      study.expand()
    },
    usualEnd: (side: 0 | 1) => rounded(t.a + 2 * side - 1, 6),
    /** What the polynomials of each degree leave of f on the interval. */
    remainders(): Remainder[] {
      const model = study.model!
      const interval = String(t.interval)
      if (measured?.model !== model || measured.interval !== interval)
        measured = { model, interval, all: remainders(model, ...t.interval) }
      return measured.all
    },
    /** False when the text is no number. It is kept, so that π/2 stays exact; a whole number is its own text. */
    typeCentre(text: string): boolean {
      const a = readNumber(text)
      if (a !== null && text !== study.centreText())
        study.moveTo(a, text === String(Math.round(a)) ? '' : text)
      return a !== null
    },
  }
  return study
}

export const rounded = (value: number, decimals: number) => Number(value.toFixed(decimals))
