/*
 * Turns the texts of the equation form into a plot to draw and an answer to write. Blanks are
 * filled and the number marks settled first, because the fields must agree on what a dot or comma
 * means before any number is read. Then the interval is checked, and the work goes either to the
 * families of a·f(Bx + C) + D = k or to the numeric search for a free relation. Failures are
 * returned as an error beside a plot, not thrown.
 */
import type { Point } from '../../../domain/geometry/points.ts'
import type { StepRecord } from '../../../engines/engine.ts'
import { askDegrees, looksLikeDegrees } from '../../../engines/tree/lost-degrees.ts'
import { settleText } from '../../../engines/tree/number-marks.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { EQUATION_DEFAULTS, type TrigAppState } from '../state.ts'
import {
  type BasicEquation,
  type Family,
  MOST_SOLUTIONS,
  solutionsBetween,
  solveBasicTrigEquation,
} from './basic.ts'
import { type Piece, readRelation, type SolutionSet, solveRelation } from './free.ts'

export type Interval = [lo: number, hi: number]

/** Both sides as curves, the points where they meet, and the stretches where an inequation holds. */
export interface Plot {
  interval: Interval
  sides: ((x: number) => number)[]
  dots: Point[]
  /**
   * Filled for an equation too when it holds on a whole stretch; pieces of a single point are left
   * out.
   */
  shaded: Piece[]
}

export interface Solution {
  /** Without curves when there is nothing to draw. */
  plot: Plot
  /**
   * The variants are told apart by the presence of `error` or `set`, so no other variant may use
   * those keys.
   */
  answer:
    | { error: string }
    | { families: Family[]; smallest: number[]; count: number }
    | { set: SolutionSet; isEquation: boolean; variable: string }
  steps?: StepRecord[]
  /** The equation whose general solution the algebra engine can add. */
  general?: { expr: string; var: string }
  /** How numbers such as 1.500 were read. */
  notes?: string[]
}

/** Farther out, neighbouring doubles are too far apart for an angle to have its digits. */
const FARTHEST = 1e9

/** What the form of the equations holds, solved as far as numbers go. */
export function solveForm(typed: TrigAppState['eq']): Solution {
  // A field holding only spaces counts as blank and takes its default.
  const blanks = Object.entries(EQUATION_DEFAULTS).filter(([key]) => !typed[key as 'a'].trim())
  const form = { ...typed, ...Object.fromEntries(blanks) }
  const { mode, lo, hi, eq, a, B, C, D, k } = form
  // Only the fields of the current mode have a say in how marks are read, so text left over in the
  // other mode cannot change the numbers.
  const { written, notes } = readTogether(mode === 'free' ? { lo, hi, eq } : { lo, hi, a, B, C, D, k }, [])
  // `eq` is missing here because readRelation receives its raw text together with `written`.
  const settled = Object.entries({ lo, hi, a, B, C, D, k }).map(([key, text]) => [
    key,
    settleText(text, written).text,
  ])
  return { ...solveSettled({ ...form, ...Object.fromEntries(settled) }, written), notes }
}

function solveSettled(form: TrigAppState['eq'], written: readonly string[]): Solution {
  // The typed interval may be unusable at this point, so the empty picture spans one turn.
  const refuse = (error: string) => ({ plot: plotOf([0, 2 * Math.PI]), answer: { error } })
  // Asked before the numbers are read, since a 30 meant as degrees would otherwise pass as 30
  // radians. C is an angle of the basic form only.
  const doubtful = [form.lo, form.hi, ...(form.mode === 'basic' ? [form.C] : [])].find(looksLikeDegrees)
  if (doubtful) return refuse(askDegrees(doubtful.trim()))
  const [lo, hi] = [readAngle(form.lo), readAngle(form.hi)]
  if (lo === null || hi === null || hi <= lo) return refuse('El intervalo no es válido.')
  if (Math.max(-lo, hi) > FARTHEST) return refuse('El intervalo debe quedar entre −10⁹ y 10⁹.')
  if (form.mode === 'free') return solveFree(form.eq, [lo, hi], written)
  // Who writes `2 sen x = 1` into one of the fields means the whole equation.
  const whole = [form.a, form.B, form.C, form.D, form.k].find((text) => /[=<>≤≥]/.test(text))
  // The field's text has been settled already, so `written` is not passed on.
  return whole ? solveFree(whole, [lo, hi]) : solveBasic(form, [lo, hi])
}

const readAngle = (text: string) => readNumber(text.replace(/\s*rad\s*$/i, ''))

const plotOf = (interval: Interval, parts: Partial<Plot> = {}): Plot => ({
  interval,
  sides: [],
  dots: [],
  shaded: [],
  ...parts,
})

function solveBasic(form: TrigAppState['eq'], interval: Interval): Solution {
  const numbers = (['a', 'B', 'C', 'D', 'k'] as const).map((key) => [
    key,
    key === 'C' ? readAngle(form.C) : readNumber(form[key]),
  ])
  // Compares with null because 0 is a proper entry, as for C and D.
  if (numbers.some(([, value]) => value === null))
    return { plot: plotOf(interval), answer: { error: 'Completa a, B, C, D y k con números.' } }
  const equation: BasicEquation = { f: form.f, ...Object.fromEntries(numbers) }
  const { f, a, B, C, D, k } = equation
  const sides = [(x: number) => a * Math[f](B * x + C) + D, () => k]
  const { steps, ...result } = solveBasicTrigEquation(equation)
  // The curves stay when there is no solution: for sin x = 2 the picture shows the line at 2 above
  // the wave.
  if (!result.ok) return { plot: plotOf(interval, { sides }), answer: result, steps }
  const found = solutionsBetween(result.families, ...interval)
  // The left side equals k at a solution, so k serves as the height without the rounding of
  // another evaluation.
  const dots = found.smallest.map((x): Point => [x, k])
  return { plot: plotOf(interval, { sides, dots }), answer: { families: result.families, ...found }, steps }
}

function solveFree(text: string, interval: Interval, written?: readonly string[]): Solution {
  const relation = readRelation(text, written)
  if (!relation.ok) return { plot: plotOf(interval), answer: { error: relation.error } }
  const { variable, left, right, sign } = relation
  const set = solveRelation(relation, ...interval)
  const isEquation = sign === '='
  // Dots come from the roots, not the pieces: 2cos(x) > 1 has dots at π/3 and 5π/3, although
  // neither belongs to the solution. Cutting the lists to MOST_SOLUTIONS limits the drawing only;
  // the answer keeps the whole set.
  return {
    plot: plotOf(interval, {
      sides: [left.fn, right.fn],
      dots: set.roots.slice(0, MOST_SOLUTIONS).map((x) => [x, left.fn(x)]),
      shaded: set.pieces.slice(0, MOST_SOLUTIONS).filter(({ from, to }) => from < to),
    }),
    answer: { set, isEquation, variable },
    general: isEquation ? { expr: `${left.casText} = ${right.casText}`, var: variable } : undefined,
  }
}
