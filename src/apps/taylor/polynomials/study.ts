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
  /** The interval was written for another function or another centre. */
  let isInherited = false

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
      isInherited = true
      study.expand()
    },
    setDegree(N: number) {
      t.N = Math.max(1, Math.min(30, N))
      study.expand()
    },
    /** The interval of the error comes along when the centre leaves it. */
    moveTo(a: number, typedCentre = '') {
      Object.assign(t, { a, typedCentre })
      if (a < Math.min(...t.interval) || a > Math.max(...t.interval)) spanInterval(1)
      isInherited = true
      study.expand()
    },
    /** What the polynomials of each degree leave of f on the interval. */
    remainders(): Remainder[] {
      const model = study.model!
      const interval = String(t.interval)
      if (measured?.model !== model || measured.interval !== interval)
        measured = { model, interval, all: remainders(model, ...t.interval) }
      return measured.all
    },
    /** Where Lagrange's theorem does not apply, as for ln x on [−1, 1], an inherited interval closes in on the centre. True when it has. */
    adaptInterval(): boolean {
      if (!isInherited || !study.model || study.problem) return false
      isInherited = false
      const applies = () => study.remainders()[t.N]!.lagrange !== null
      if (applies()) return false
      const before = [...t.interval]
      const isFound = REACHES.some((reach) => {
        spanInterval(reach)
        return applies()
      })
      if (!isFound) Object.assign(t.interval, before)
      return isFound
    },
    /**
     * False when the text is no number. It is kept, so that π/2 stays exact; a whole number is its own text. What is 1 to each side of
     * one centre is so of the next.
     */
    typeCentre(text: string): boolean {
      const a = readNumber(text)
      if (a !== null && text !== study.centreText()) {
        const isAround = String(t.interval) === String(spanned(1))
        study.moveTo(a, text === String(Math.round(a)) ? '' : text)
        if (isAround) spanInterval(1)
      }
      return a !== null
    },
  }
  const spanned = (reach: number) => [rounded(t.a - reach, 6), rounded(t.a + reach, 6)]
  const spanInterval = (reach: number) => Object.assign(t.interval, spanned(reach))
  return study
}

const REACHES = [1, 0.5, 0.2, 0.1, 0.05, 0.02, 0.01]

export const rounded = (value: number, decimals: number) => Number(value.toFixed(decimals))
