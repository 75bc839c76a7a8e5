/*
 * Turns a classified line into functions and numbers that can be drawn, in two stages. The first
 * compiles the formulas once and is where a bad formula throws; it returns a closure. The second
 * calls that closure with the slider values and yields a fresh figure, so moving a slider needs no
 * new compilation. The `kind` of the figure tells the geometry code which fields to read.
 */
import { operation } from '../../../engines/tree/tree.ts'
import { type Branch, branchAt } from '../geometry/branches.ts'
import { detectPolarPeriod } from '../geometry/sampler.ts'
import type { Inequality } from '../geometry/shading.ts'
import type { GraphLineClass, PartsByKind } from '../language/classify.ts'
import { compileFormula, compileNumbers, type RealFunction, type Values } from '../language/formula.ts'
import { formula } from '../language/line.ts'
import type { MacroExpansion } from '../language/macros.ts'

/** A line as functions and numbers, for one setting of the sliders. All in real coordinates. */
export type Figure =
  | FunctionFigure
  | CurveFigure
  | { kind: 'implicit'; F: RealFunction }
  | { kind: 'inequality'; system: Inequality[]; explicit: Inequality | null }
  | { kind: 'slopefield' | 'vectorfield'; P: RealFunction; Q: RealFunction }
  | { kind: 'point'; x: number; y: number }
  | { kind: 'vector'; ends: number[] }
  | { kind: 'scatter'; pts: number[][] }

/**
 * `f` is present in every case, but geometry ignores it while `upright` is set and draws a
 * vertical line there. `branches` is set only when the first piece has a condition.
 */
export interface FunctionFigure {
  kind: 'function'
  f: (x: number) => number
  /** What its formula divides by. */
  divisors?: ((x: number) => number)[]
  /** Of a function with pieces or a domain. */
  branches?: Branch[]
  /** Where a normal stands while it is upright, and so no function. */
  upright?: number
}

/**
 * Polar curves are reduced to x(t) and y(t) as well, so both kinds are sampled by the same code
 * between `tmin` and `tmax`.
 */
export interface CurveFigure {
  kind: 'parametric' | 'polar'
  x(t: number): number
  y(t: number): number
  /** Of a polar curve. */
  r?: (angle: number) => number
  tmin: number
  tmax: number
}

/** Compiles a line once, throwing for the user; the result makes its figure whenever a slider has moved. */
export function compileFigure(
  { kind, parts }: Exclude<GraphLineClass, { kind: 'region' }>,
  upright?: MacroExpansion['upright'],
): (values: Values) => Figure {
  switch (kind) {
    case 'function': {
      const figure = compileFunction(parts)
      if (!upright) return figure
      // Slope and place may depend on sliders, so they are worked out again for each setting. Only
      // a slope of exactly 0 makes the normal upright; `at` may itself be 0, hence undefined and
      // not a falsy value for "not upright".
      const normal = compileNumbers([upright.slope, upright.at])
      return (values) => {
        const [slope, at] = normal(values)
        return { ...figure(values), upright: slope === 0 ? at : undefined }
      }
    }
    case 'parametric': {
      const [x, y] = [compileFormula(parts.x, ['t']), compileFormula(parts.y, ['t'])]
      const range = compileNumbers([parts.tmin, parts.tmax])
      return (values) => {
        const [tmin = 0, tmax = 0] = range(values)
        return { kind, x: x(values), y: y(values), tmin, tmax }
      }
    }
    case 'polar': {
      const radius = compileFormula(parts.r, [parts.v])
      const range = compileNumbers([parts.tmin, parts.tmax])
      return (values) => {
        const r = radius(values)
        const [tmin = 0, given = 0] = range(values)
        // The period is sought again for each setting, since a slider inside r can change it. If
        // none is found, or the range is not automatic, the given bound holds.
        const tmax = (parts.auto && detectPolarPeriod(r)) || given
        // A negative radius needs no special case: r = −1 at t = 0 gives (−1, 0), the point on the
        // opposite side.
        return { kind, r, x: (t) => r(t) * Math.cos(t), y: (t) => r(t) * Math.sin(t), tmin, tmax }
      }
    }
    case 'implicit': {
      const F = compileFormula(parts.expr, PLANE)
      return (values) => ({ kind, F: F(values) })
    }
    case 'inequality': {
      const system = parts.system.map(({ expr, op }) => ({ g: compileFormula(expr, PLANE), op }))
      // This form is in x alone, for y against a function. When it is null, `&&` passes the null
      // on, and geometry shades by `system` instead.
      const explicit = parts.explicit && {
        g: compileFormula(parts.explicit.expr, ['x']),
        op: parts.explicit.op,
      }
      return (values) => ({
        kind,
        system: system.map(({ g, op }) => ({ g: g(values), op })),
        explicit: explicit && { g: explicit.g(values), op: explicit.op },
      })
    }
    case 'slopefield':
    case 'vectorfield': {
      // A slope field is treated as a vector field with P = 1, so that Q/P is the slope and
      // solution curves are traced alike for both.
      const [P, Q] = (kind === 'slopefield' ? [formula('1'), parts.expr] : [parts.P, parts.Q]).map((tree) =>
        compileFormula(tree, PLANE),
      )
      return (values) => ({ kind, P: P!(values), Q: Q!(values) })
    }
    case 'point': {
      const place = compileNumbers([parts.x, parts.y])
      return (values) => {
        const [x = 0, y = 0] = place(values)
        return { kind, x, y }
      }
    }
    case 'vector': {
      // The order is tail x, tail y, head x, head y; geometry maps even places to the x axis and
      // odd ones to the y axis.
      const ends = compileNumbers([parts.x0, parts.y0, parts.x1, parts.y1])
      return (values) => ({ kind, ends: ends(values) })
    }
    case 'scatter':
      return () => ({ kind, pts: parts.pts })
  }
}

/**
 * The order matters: compiled functions of the plane take x first, then y.
 */
const PLANE = ['x', 'y']

/**
 * A condition is a list of alternatives, each a list of tests that must hold together. Every test
 * becomes lhs − rhs against 0: x < 2 is g = x − 2 with `<`, and x = 1 gives −1, which passes. A
 * piece without a condition gets null.
 */
function compileFunction({ v, branches }: PartsByKind['function']): (values: Values) => FunctionFigure {
  const compiled = branches.map(({ cond, expr }) => ({
    f: compileFormula(expr, [v]),
    when: cond?.or.map(({ and }) =>
      and.map(({ lhs, op, rhs }) => ({ g: compileFormula(operation('-', lhs, rhs), [v]), op })),
    ),
  }))
  return (values) => {
    const bound = compiled.map(({ f, when }) => ({
      f: f(values),
      when: when?.map((tests) => tests.map(({ g, op }) => ({ g: g(values), op }))) ?? null,
    }))
    const divisors = compiled.flatMap(({ f }) => f.divisors(values))
    // A first piece without a condition holds everywhere, so later pieces could not be reached and
    // the function is sampled whole.
    if (!bound[0]!.when) return { kind: 'function', f: bound[0]!.f, divisors }
    // Where no piece applies the value is NaN, which leaves a gap: a function given only for x > 0
    // has no value at −1.
    return { kind: 'function', divisors, f: (x) => branchAt(bound, x)?.f(x) ?? Number.NaN, branches: bound }
  }
}
