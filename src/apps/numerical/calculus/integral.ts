/*
 * Approximates ∫ f from a to b by a chosen rule and judges the result against a reference integral
 * computed separately. The rule works on an f whose gaps are filled with limits, the reference on
 * the formula as it stands. Rules answer in one common form, at once or as a generator whose
 * pauses are passed on to the caller. Their `paint` closures keep the nodes and panels found, for
 * the chart to draw later.
 */
import { type Integral, integrateInTurns } from '../../../engines/numeric/analysis/integral.ts'
import type { Formula } from '../../../engines/numeric/formula.ts'
import {
  adaptiveSimpson,
  gaussLegendreRule,
  type QuadratureResult,
  rombergIntegrate,
  simpson13,
  simpson38,
  trapezoidRule,
} from '../../../engines/numeric/quadrature.ts'
import { type Children, heading } from '../../../kit/frames/controls.ts'
import {
  type NxCell,
  nxBox,
  nxFormatNumber,
  nxSummary,
  nxTable,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import { boxWithAxis, type Chart, type Pen } from '../chart.ts'
import { equispacedNodes, lagrangeInterpolation } from '../interpolation/interpolants.ts'
import type { Outcome } from '../method-view.ts'
import type { RealFunction } from '../real-function.ts'
import { errorText } from '../summary.ts'
import { extrapolationTable } from './derivative.ts'
import { continuedAtNodes } from './holes.ts'

/** What a rule makes of ∫ f from a to b with its one setting: a number of nodes, or a tolerance. */
export type Rule = (
  f: RealFunction,
  a: number,
  b: number,
  setting: number,
) => Approximation | Generator<void, Approximation>

interface Approximation {
  value: number
  /**
   * Null where the rule gives no estimate, as with Gauss-Legendre.
   */
  estimate: number | null
  figure: [label: string, value: NxCell]
  /** For the rules that stop by themselves: whether they believe to have met the tolerance. */
  ok?: boolean
  details: Children[]
  legend: Chart['legend']
  /** Draws what the rule added up. */
  paint(pen: Pen, f: RealFunction): void
}

/**
 * The fourth argument is a count of subintervals or nodes for some rules and a tolerance for
 * `romberg` and `adapt`; the caller must pass the right kind. `satisfies` keeps the exact keys, so
 * a rule can be looked up by its method's name.
 */
export const RULES = {
  trap: (...given) => closedRule(trapezoidRule(...given), 1, 'trapecios'),
  simp13: (...given) => closedRule(simpson13(...given), 2, 'parábolas/cúbicas de Simpson'),
  simp38: (...given) => closedRule(simpson38(...given), 3, 'parábolas/cúbicas de Simpson'),
  gauss(f, a, b, n) {
    const { value, columns, rows, xs, ys, note } = gaussLegendreRule(f, a, b, n)
    return {
      value,
      estimate: null,
      figure: ['Nodos', n],
      details: [nxBox('help', note), nxTable(columns, rows, { highlightLast: false })],
      legend: [
        [3, 'área'],
        ['equals', 'nodos de Gauss-Legendre'],
      ],
      paint(pen, f) {
        // Gauss nodes bound no panels, so the area is shaded under f itself.
        shade(pen, f, a, b, 201)
        pen.dots(xs, ys, 'equals')
      },
    }
  },
  romberg(f, a, b, tol) {
    const { value, table, error, converged } = rombergIntegrate(f, a, b, { tol, levels: 15 })
    // A table of five rows is headed 1, 2, 4, 8, 16.
    const counts = table.map((_, level) => 2 ** level)
    return {
      value,
      estimate: error,
      figure: ['Niveles', table.length],
      ok: converged,
      details: [heading('Tabla de Romberg'), extrapolationTable('n', counts, table)],
      legend: [[3, 'área']],
      paint: (pen, f) => shade(pen, f, a, b, 201),
    }
  },
  *adapt(f, a, b, tol) {
    const { value, intervals, ok } = yield* adaptiveSimpson(f, a, b, { tol })
    // Here a and b are the ends of one subinterval and hide those of the whole integral.
    const rows = intervals.map(({ a, b, S, err }, i) => [i + 1, a, b, S, err])
    return {
      value,
      estimate: intervals.reduce((sum, { err }) => sum + err, 0),
      figure: ['Subintervalos', intervals.length],
      ok,
      details: [nxTable(['i', 'a', 'b', 'Simpson', 'error'], rows, { highlightLast: false })],
      legend: [[3, 'subintervalos adaptativos']],
      paint(pen, f) {
        shade(pen, f, a, b, 401)
        if (intervals.length <= MOST_PANELS)
          for (const { a } of intervals) pen.path([a, a], [0, f(a)], 'muted', 1)
      },
    }
  },
} satisfies Record<string, Rule>

/**
 * A rule's result beside the integral itself, for every rule gives a number, also where there is no integral.
 * For `runInSlices`.
 */
export function* approximateIntegral(
  rule: Rule,
  formula: Formula,
  a: number,
  b: number,
  setting: number,
): Generator<void, Outcome> {
  const f = formula.fn
  const nodes = continuedAtNodes(formula, a, b)
  const work = rule(nodes.f, a, b, setting)
  // Only the generators have `next`. The work has to finish before `nodes.filled` is read below,
  // since limits are recorded as the rule asks for them.
  const { value, estimate, figure, ok, details, legend, paint } = 'next' in work ? yield* work : work
  // Gives the runner a chance to pause or cancel between the rule and the reference, also after a
  // rule that ran at once.
  yield
  const integral = yield* integrateInTurns(f, a, b)
  const reference = integral.kind === 'value' ? integral : undefined
  // With tolerance 1e-6, a miss of 4e-7 and a reference error of 1e-7 add up to 5e-7, which meets
  // it. With a reference error of 2e-6 the sum cannot, so the rule's own `ok` and estimate decide,
  // provided the miss is within 2e-6. Rules set by a count leave `ok` undefined and get no
  // verdict.
  const miss = reference && Math.abs(value - reference.value)
  // The rule's own estimate counts only where the reference is no better.
  const isMet =
    reference &&
    (miss! + reference.error <= setting || (ok && estimate! <= setting && miss! <= reference.error))
  // The limits may come reversed, but the box needs them in order. From 0 to 2 the margin is 0.24;
  // with equal limits it is 1, so the box keeps a width.
  const [lo, hi] = [Math.min(a, b), Math.max(a, b)]
  const margin = 0.12 * (hi - lo) || 1
  return {
    answer: [
      nxSummary(reference ? 'Integral aproximada' : 'Suma de la regla', nxFormatNumber(value, 12), [
        figure,
        ['Error estimado', nxFormatNumber(estimate, 3)],
        ['Valor de referencia', nxFormatNumber(reference?.value, 10)],
        ['Error real', errorText(miss, reference?.error)],
      ]),
      [...nodes.filled].map(([x, limit]) => nxBox('help', limitNote(x, limit))),
      integral.kind !== 'value' && nxBox('warn', doubt(integral)),
      reference &&
        ok !== undefined &&
        nxBox(isMet ? 'ok' : 'warn', `${isMet ? 'Se' : 'No se'} alcanzó la tolerancia.`),
    ],
    details,
    figure: {
      box: boxWithAxis(f, lo - margin, hi + margin, [a, b]),
      legend: [[1, 'f(x)'], ...legend],
      paint(pen) {
        pen.curve(f, 1)
        // The plain formula is passed, not `nodes.f`, which would throw at a sample without a
        // value.
        if (a !== b) paint(pen, f)
      },
    },
  }
}

const limitNote = (x: number, limit: number) =>
  `f no está definida en x = ${nxFormatNumber(x, 6)}: se toma su límite, ${nxFormatNumber(limit, 6)}.`

/** Narrower panels than these cannot be told apart. */
const MOST_PANELS = 300

function doubt(integral: Exclude<Integral, { kind: 'value' }>): string {
  // Answered first because the other kinds are the ones whose place, `at`, is read below.
  if (integral.kind === 'unreliable')
    return 'No se pudo comprobar que la integral exista: este número no es fiable.'
  const near = `cerca de x = ${nxFormatNumber(integral.at, 6)}`
  const cause = integral.kind === 'diverges' ? `La integral diverge ${near}` : `f no está definida ${near}`
  return `${cause}: este número no es su valor.`
}

/** A rule of Newton and Cotes: a polynomial of that degree through the nodes of each panel. */
function* closedRule(
  work: Generator<void, QuadratureResult>,
  degree: number,
  name: string,
): Generator<void, Approximation> {
  const { value, error, h, columns, rows, xs, ys } = yield* work
  return {
    value,
    estimate: error,
    figure: ['Paso h', h],
    details: [nxTable(columns, rows, { highlightLast: false })],
    legend: [[3, name]],
    paint(pen, f) {
      // Past the limit, one area under f replaces the separate panels.
      if (xs.length > MOST_PANELS) return shade(pen, f, xs[0]!, xs.at(-1)!, 201)
      // Neighbouring panels share a node. Seven nodes of degree 2 give panels starting at 0, 2 and
      // 4; at 6 the test 8 < 7 ends the loop.
      for (let i = 0; i + degree < xs.length; i += degree) {
        // `slice` leaves out its end, hence the + 1: a polynomial of degree 2 needs three nodes.
        const panel = (values: number[]) => values.slice(i, i + degree + 1)
        shade(pen, lagrangeInterpolation(panel(xs), panel(ys)), xs[i]!, xs[i + degree]!, 25)
        pen.path([xs[i]!, xs[i]!], [0, ys[i]!], 3, 1)
      }
      pen.dots(xs, ys, 1, 2.5)
    },
  }
}

/**
 * The samples follow the shape: 25 for one polynomial panel, 201 for a whole curve, 401 for the
 * adaptive rule.
 */
function shade(pen: Pen, f: RealFunction, a: number, b: number, samples: number) {
  const xs = equispacedNodes(samples, a, b)
  const ys = xs.map((x) => f(x))
  pen.area(xs, ys, 3)
}
