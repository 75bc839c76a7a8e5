/** A comparison of methods in words, tables and a figure. */
import { OdeMethodTable } from '../../../../domain/ode/fixed-step.ts'
import { heading } from '../../../../kit/frames/controls.ts'
import { nxBox, nxKpis, nxTable } from '../../../../kit/frames/numeric/numeric-parts.ts'
import type { NxCell } from '../../../../kit/frames/table.ts'
import { tgNote } from '../../../../kit/frames/tool-parts.ts'
import { drawPoints, finiteRange } from '../../../../kit/plot/painters/data.ts'
import {
  type Comparison,
  estimateOrder,
  type MethodId,
  type OdeProblem,
  type Run,
  stiffness,
} from '../../analysis/comparison.ts'
import { widenBox } from '../../analysis/tracers.ts'
import { colorOf, type Figure } from '../../parts/figure.ts'
import { odeFormat } from '../../parts/output.ts'

/**
 * RK45 has no entry in the table of fixed-step methods, so lookups in this file treat it apart.
 */
export const methodName = (method: MethodId) => (method === 'rk45' ? 'RK45' : OdeMethodTable[method].name)

/** `h` is the step that was asked for. */
export function warningsOf(problem: OdeProblem, h: number, { runs, halving, doubt }: Comparison): string[] {
  const { t0, tf, y0, steps } = problem
  const used = (tf - t0) / steps
  const warnings = runs.flatMap(({ method, note }) => (note ? `${methodName(method)}: ${note}` : []))
  // The tolerance is relative to h, so rounding alone raises no warning. For an interval of 1 and
  // h = 0.3, three steps of 0.33333333 are used and reported.
  if (Math.abs(used - h) > 1e-9 * h) {
    warnings.unshift(`El intervalo no es múltiplo de h: se usa h = ${odeFormat(used, 8)} (${steps} pasos).`)
  }
  if (doubt) warnings.push(doubt)
  if (halving) {
    const [coarse, fine] = halving.map((value) => odeFormat(value, 6))
    warnings.push(
      `RK4 con h y con h/2 discrepan en t final (${coarse} frente a ${fine}): la solución podría tener un polo o variar muy rápido. Reduce h o usa RK45.`,
    )
  }
  // Stability is judged only for a single component with Euler as the first run; in other cases 0
  // skips the part below.
  const lambda = y0.length === 1 && runs[0]?.method === 'euler' ? stiffness(problem) : 0
  if (lambda < -1e-9) {
    // Euler multiplies a small error by 1 + hλ at each step. For -22y with h = 0.1 that is |1 −
    // 2.2| = 1.2, so the error grows; the limit is 2/22 ≈ 0.0909.
    const gain = Math.abs(1 + used * lambda)
    const verdict =
      gain <= 1 + 1e-9
        ? '≤ 1 (estable)'
        : `> 1: Euler amplifica el error (h < 2/|λ| = ${odeFormat(-2 / lambda, 4)})`
    warnings.push(
      `Estabilidad de Euler cerca de t₀: λ = ∂f/∂y ≈ ${odeFormat(lambda, 4)}; |1 + hλ| = ${odeFormat(gain, 4)} ${verdict}.`,
    )
  }
  return warnings
}

/** Of an error only its size is of interest. */
const errorText = (difference: number) => odeFormat(Math.abs(difference), 4)

export function results({ t0, tf, y0, names, exact }: OdeProblem, runs: Run[]) {
  const rows = runs.map(({ method, t, values }) => {
    // The last point of the run itself, not `tf`, as the two may differ. The error below uses the
    // same time, so it compares values at one instant.
    const [time, value] = [t.at(-1)!, values.at(-1)!]
    const order = method === 'rk45' ? '5(4)' : OdeMethodTable[method].order
    // Empty without an exact solution, which keeps the row in line with the headers, where that
    // column is left out too.
    const error = exact ? [errorText(value - exact(time))] : []
    return [methodName(method), value, ...error, time, t.length - 1, order]
  })
  // Start and end are both points, so a run has one step fewer than points; the rows above
  // therefore use t.length − 1.
  const headers = ['Método', `${names[0]}(t)`, ...(exact ? ['|error|'] : []), 't final', 'Pasos', 'Orden']
  const start = names.map((name, k) => `${name}(${odeFormat(t0, 6)}) = ${odeFormat(y0[k]!, 6)}`)
  return [
    heading(`Resultado en t = ${odeFormat(tf, 6)}, con ${start.join(', ')}`),
    exact && nxKpis([['Exacta', exact(tf)]]),
    nxTable(headers, rows, TABLE),
  ]
}

/** The headers and rows of the main method's table. It pauses, for there may be 200 001 of them. */
export function* iterationRows(
  { names, exact }: OdeProblem,
  main: MethodId,
  whole: NonNullable<Comparison['whole']>,
) {
  // Stage columns appear only for a fixed-step method with a single component, where each stage is
  // one number.
  const stages = main !== 'rk45' && names.length === 1 ? OdeMethodTable[main].stages : []
  const headers = ['n', 'tₙ', ...('h' in whole ? ['h'] : []), ...names.map((name) => `${name}ₙ`), ...stages]
  if (exact) headers.push('exacta', '|error|')
  const rows: NxCell[][] = []
  for (const [n, t] of whole.t.entries()) {
    const y = whole.y[n]!
    // A run that carries its own `h` lists the step at each point; the others list their stages. A
    // step of zero and a missing stage are shown as blank cells.
    const row: NxCell[] =
      'h' in whole
        ? [n, t, whole.h[n] || '', ...y]
        : [n, t, ...y, ...stages.map((_, j) => whole.k[n]?.[j]?.[0] ?? '')]
    // The exact solution is compared with the first component only.
    if (exact) row.push(exact(t), errorText(exact(t) - y[0]!))
    rows.push(row)
    // Pauses at rows 0, 1024, 2048 and so on: about 196 times for 200 001 rows, often enough to
    // stay responsive without a pause at each row.
    if (n % 1024 === 0) yield
  }
  return { headers, rows }
}

export const iterations = (main: MethodId, table?: { headers: string[]; rows: NxCell[][] }) =>
  table
    ? [
        heading(`Iteraciones: ${methodName(main)}`),
        tgNote(FORMULAS[main]),
        nxTable(table.headers, table.rows, { ...TABLE, maxRows: 26 }),
      ]
    : [tgNote('Marca el método de la tabla de iteraciones para verla.')]

export function convergence(studies: Comparison['studies']) {
  if (!studies.length) return []
  const headers = ['h', ...studies.flatMap(({ method }) => [`error ${methodName(method)}`, 'p'])]
  // The first study supplies the steps and the others are read at the same index, so all studies
  // need the same levels in the same order. A level without an order gets a blank.
  const rows = studies[0]!.levels.map(({ h }, at) => [
    h,
    ...studies.flatMap(({ levels }) => [levels[at]!.error, odeFormat(levels[at]!.order ?? '', 3)]),
  ])
  const verdicts = studies.map(({ method, levels }) => {
    const order = estimateOrder(levels)
    // Without an estimated order, several levels whose errors are all finite point to rounding. A
    // single level or a non-finite error only says that there is no order.
    const isRounding = levels.length > 1 && levels.every(({ error }) => Number.isFinite(error))
    const seen =
      order !== undefined
        ? `p ≈ ${odeFormat(order, 3)}`
        : isRounding
          ? 'sin orden, el error es de redondeo'
          : 'sin orden'
    return `${methodName(method)}: ${seen} (teórico ${OdeMethodTable[method].order})`
  })
  return [
    heading('Convergencia (h, h/2, h/4…)'),
    tgNote(
      'Al dividir h entre 2 el error global de un método de orden p se divide entre 2ᵖ: p ≈ log₂(e(h)/e(h/2)).',
    ),
    nxTable(headers, rows, { ...TABLE, digits: 5 }),
    rows.length < 5 && tgNote('Los niveles más finos pasarían de 200 000 pasos.'),
    nxBox('ok', verdicts.join(' · ')),
  ]
}

export function comparisonFigure({ t0, tf, y0, exact }: OdeProblem, runs: Run[]): Figure {
  // A run that has exploded would flatten the others.
  const far = 100 * (1 + Math.abs(y0[0]!))
  // Only runs with a note are cut, so large values of an ordinary run stay in view. Starting at y
  // = 1, `far` is 200, and a noted run adds nothing beyond ±200 to the bounds.
  const ends = runs.flatMap(({ values, note }) =>
    finiteRange(note ? values.filter((y) => Math.abs(y) < far) : values),
  )
  // The exact solution has no part in the bounds, so a pole in it cannot stretch the figure.
  return {
    bounds: widenBox([t0, tf, ...finiteRange(ends)], 0.06),
    legend: [
      ...(exact ? [['ink', 'exacta'] as const] : []),
      ...runs.map(({ method }, ink) => [ink, methodName(method)] as const),
    ],
    // The index of a run is its ink here, in the legend and in the points, which ties the three
    // together.
    *curves() {
      if (exact) yield { graph: exact, ink: 'ink', width: 1.6, dash: [6, 4] }
      for (const [ink, run] of runs.entries()) yield { lines: [pointsOf(run)], ink }
    },
    over(ctx, vp, colors) {
      for (const [ink, { t, values }] of runs.entries()) {
        // Runs of more than 80 points are left as a line, as their dots would run together.
        if (t.length <= 80) drawPoints(ctx, vp, t, values, colorOf(colors, ink), 2.6)
      }
    },
  }
}

/**
 * A generator can be walked only once, so `curves` makes a new one at each drawing.
 */
function* pointsOf({ t, values }: Run) {
  for (let n = 0; n < t.length; n++) yield [t[n]!, values[n]!]
}

/**
 * Options shared by the tables; a table that needs another value spreads these and overrides it.
 */
const TABLE = { digits: 8, highlightLast: false, tall: false }

/**
 * Typed by MethodId, so a method added there does not compile until it has its formula here.
 */
const FORMULAS: Record<MethodId, string> = {
  euler: 'yₙ₊₁ = yₙ + h·f(tₙ, yₙ)',
  heun: 'k₁ = f(tₙ, yₙ), k₂ = f(tₙ + h, yₙ + hk₁), yₙ₊₁ = yₙ + h(k₁ + k₂)/2',
  midpoint: 'k₂ = f(tₙ + h/2, yₙ + hk₁/2), yₙ₊₁ = yₙ + hk₂',
  rk4: 'k₁ = f(tₙ, yₙ), k₂ = f(tₙ + h/2, yₙ + hk₁/2), k₃ = f(tₙ + h/2, yₙ + hk₂/2), k₄ = f(tₙ + h, yₙ + hk₃), yₙ₊₁ = yₙ + h(k₁ + 2k₂ + 2k₃ + k₄)/6',
  ab2: 'yₙ₊₁ = yₙ + h(3fₙ − fₙ₋₁)/2 (arranque con RK4)',
  ab4: 'yₙ₊₁ = yₙ + h(55fₙ − 59fₙ₋₁ + 37fₙ₋₂ − 9fₙ₋₃)/24 (arranque con RK4)',
  abm4: 'Predictor AB4 y corrector yₙ₊₁ = yₙ + h(9f*ₙ₊₁ + 19fₙ − 5fₙ₋₁ + fₙ₋₂)/24',
  rk45: 'Dormand-Prince: dos fórmulas (orden 5 y 4) con las mismas 7 etapas; su diferencia estima el error y ajusta h.',
}
