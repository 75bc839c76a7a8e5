/*
 * Integrates an initial value problem, for one equation or a system, and reports the last state
 * with its table and chart. `compute` reads the unknowns first, since equations, initial values
 * and the exact solution are all read in their terms. It then checks a claimed solution, builds
 * the method's table, and integrates again more finely to estimate the error. The long
 * computations are generators driven by `runInSlices`, which takes the signal that cancels them.
 */
import { integrateAdaptive } from '../../../domain/ode/adaptive.ts'
import { doubtAboutSolution } from '../../../domain/ode/claimed-solution.ts'
import { maxAbs } from '../../../engines/numeric/numerical-tools.ts'
import { runInSlices } from '../../../engines/slices.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import {
  type NxCell,
  nxBox,
  nxFormatNumber,
  nxSummary,
  nxTable,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { finiteRange } from '../../../kit/plot/auto-fit-canvas.ts'
import type { Chart } from '../chart.ts'
import { idsOf, type MethodTab } from '../method-view.ts'
import { assignments, errorText } from '../summary.ts'
import { adaptiveOde, fixedStepOde, type OdeProblem, type OdeTable } from './tables.ts'

const METHODS = {
  euler: { label: 'Euler' },
  heun: { label: 'Heun (Euler mejorado)' },
  midpoint: { label: 'Punto medio' },
  rk4: { label: 'Runge-Kutta 4' },
  rk45: { label: 'RK45 adaptativo (Dormand-Prince)' },
}

/**
 * The defaults have to make a computable problem, because the view fills the form with them on a
 * reset.
 */
const schema = saved.record({
  method: saved.choice(idsOf(METHODS), 'rk4'),
  f: 'y - t^2 + 1',
  vars: '',
  y0: '0.5',
  t0: '0',
  tf: '2',
  h: '0.2',
  tol: '',
  exact: '',
})

export const odeTab: MethodTab<saved.StateOf<typeof schema>> = {
  schema,
  name: 'EDO',
  button: 'Integrar (enter)',
  chartLabel: 'Solución numérica de la ecuación diferencial',
  fields: [
    { key: 'method', label: 'Método', type: 'select', options: optionsOf(METHODS), size: 'wide' },
    { key: 'f', label: 'y′ = f(t, y) (en un sistema, separadas por «;»)', said: 'y′', size: 'wide' },
    { key: 'vars', label: 'Incógnitas', empty: 'y', said: false },
    { key: 'y0', label: 'Valores iniciales', said: 'y₀' },
    { key: 't0', label: 't₀', empty: '0' },
    { key: 'tf', label: 'tf' },
    { key: 'h', label: 'Paso h', said: 'h' },
    { key: 'tol', label: 'Tolerancia', empty: '1e-6' },
    {
      key: 'exact',
      label: 'Solución exacta de la primera incógnita',
      said: 'exacta',
      placeholder: 'sin comparar',
      size: 'wide',
    },
  ],
  // Where one number is expected, its comma is decimal.
  lists: ({ vars }) => (/[\s,;]/.test(vars.trim()) ? ['y0'] : []),
  // The adaptive method is steered by a tolerance and the others by a step, so just one of the two
  // is shown.
  visible: ({ method }) => [
    'method',
    'f',
    'vars',
    'y0',
    't0',
    'tf',
    'exact',
    method === 'rk45' ? 'tol' : 'h',
  ],
  examples: [
    ['y′ = y (Euler frente a eᵗ)', { method: 'euler', f: 'y', y0: '1', tf: '1', h: '0.1', exact: 'e^t' }],
    ['y′ = y − t² + 1 (RK4)', { method: 'rk4', exact: '(t + 1)^2 - e^t/2' }],
    [
      'Oscilador y″ = −y (Heun)',
      { method: 'heun', f: 'v; -y', vars: 'y, v', y0: '1 0', tf: '10', exact: 'cos(t)' },
    ],
    [
      'Presa y depredador (adaptativo)',
      { method: 'rk45', f: 'x*(1.5 - y); y*(x - 3)', vars: 'x, y', y0: '1 1', tf: '10' },
    ],
  ],
  async compute({ method, exact }, read, signal) {
    const names = await read.names('vars', 6)
    // Books call the independent variable t or x.
    const clocks = ['t', 'x'].filter((letter) => !names.includes(letter))
    // The order of the arguments is fixed here: unknowns first, then the clocks. With the unknowns
    // x and y, only t is left as a clock.
    const slopes = await read.slopes('f', names, clocks)
    const y0 = await read.vector('y0', 'el valor inicial', names.length)
    if (slopes.length !== names.length || y0.length !== names.length) {
      throw new Error(`Hace falta una ecuación y un valor inicial para cada incógnita (${names.join(', ')}).`)
    }
    const claimed = exact.trim() ? (await read.formula('exact', clocks)).fn : undefined
    // Both clock letters mean the same variable, so t is passed for each; if just one is free, the
    // second argument is surplus. `field` does the same after the unknowns.
    const solution = claimed && ((t: number) => claimed(t, t))
    const problem: OdeProblem = {
      field: (t, y) => slopes.map((slope) => slope(...y, t, t)),
      t0: await read.number('t0', 't₀'),
      tf: await read.number('tf', 'tf'),
      y0,
      names,
    }
    const { field, t0, tf } = problem
    // A formula that fails this check is marked as refused and kept out of `problem.exact`, so
    // neither table nor chart compares with it. The integration still goes on. This has to come
    // before the table is built.
    const doubt = solution && (await runInSlices(doubtAboutSolution(solution, field, t0, y0, tf), signal))
    if (doubt) read.refuse('exact')
    else problem.exact = solution
    // 0 stands for "no fixed step"; the figures and the notice about the step below test for it.
    const h = method === 'rk45' ? 0 : await read.positive('h', 'h', 'El paso h debe ser positivo.')
    const table = await runInSlices(
      method === 'rk45'
        ? adaptiveOde(problem, await read.positive('tol', 'la tolerancia'))
        : fixedStepOde(problem, h, method),
      signal,
    )
    // The table may end before tf, so the last row, not tf, says where the value holds. The first
    // row is the start, hence one step fewer than rows.
    const [t, y, steps] = [table.t.at(-1)!, table.y.at(-1)!, table.t.length - 1]
    // A fixed step jumps over a pole, or goes unstable, without a sign of it in its table.
    const fine = await runInSlices(
      integrateAdaptive(problem.field, problem.t0, y0, t, { tol: 1e-12 }),
      signal,
    )
    // NaN when the finer run stops early: the comparison with the size below is then false, and
    // its note gives the warning instead.
    const miss = fine.note ? Number.NaN : maxAbs(y.map((value, i) => value - fine.y.at(-1)![i]!))
    // The interval is cut into a whole number of steps, at least one. From 0 to 2 with h = 0.3,
    // 6.67 rounds to 7 and the step is about 0.2857, which brings up the notice. With h = 0 the
    // result is not used.
    const step = (problem.tf - problem.t0) / Math.max(1, Math.round((problem.tf - problem.t0) / h))
    const figures: [string, NxCell][] = [
      ['Pasos', steps],
      h ? ['Paso h', step] : ['Rechazados', table.rejected],
      ['Error estimado al final', errorText(miss, 1e-10 * maxAbs([...y]))],
    ]
    // The table's own note goes before that of the finer run, so one early stop is not reported
    // twice. The error is weighed against the largest value along the whole path, since the final
    // one may be near 0.
    const warnings = [
      table.note ?? (fine.note && `Un cálculo más fino no llega hasta el final. ${fine.note}`),
      miss > 0.5 * maxAbs(fine.y.map((state) => maxAbs([...state]))) &&
        'El error es tan grande como la solución: hacen falta pasos más cortos.',
      doubt,
    ]
    return {
      answer: [
        nxSummary(
          table.note ? 'Último punto alcanzado' : 'Valor aproximado',
          assignments(
            names.map((name) => `${name}(${nxFormatNumber(t, 8)})`),
            y,
            { near: true },
          ),
          figures,
        ),
        warnings.map((warning) => warning && nxBox('warn', warning)),
        h > 0 &&
          Math.abs(step - h) > 1e-9 * h &&
          nxBox('help', 'El paso se ajustó para terminar justo en tf.'),
      ],
      details: [nxTable(table.columns, table.rows)],
      figure: await runInSlices(chartOf(table, problem), signal),
    }
  },
}

/**
 * Yields between the passes over each unknown, so that a long table can be drawn up in slices.
 */
function* chartOf({ t, y }: OdeTable, { t0, tf, names, exact }: OdeProblem): Generator<void, Chart> {
  const series: number[][] = []
  const ends: number[] = []
  for (const i of names.keys()) {
    series.push(y.map((state) => state[i]!))
    yield
    ends.push(...finiteRange(series[i]!))
    yield
  }
  const legend: Chart['legend'] = names.map((name, i) => [i + 1, name])
  return {
    box: [t0, tf, ...finiteRange(ends)],
    legend: exact ? [...legend, ['muted', 'exacta']] : legend,
    // `series` holds one list of values per unknown, parallel to `t`; the table holds one state
    // per time.
    paint(pen) {
      if (exact) pen.curve(exact, 'muted', 1.6, [6, 4], [t0, tf])
      for (const [i, values] of series.entries()) {
        pen.path(t, values, i + 1)
        pen.dots(t, values, i + 1, 2.5)
      }
    },
  }
}
