/*
 * Builds the tab that runs several numerical methods on one problem and compares them. compute
 * drives the generator compare in slices: it reads the fields, runs the methods and makes the
 * iteration table, and the result then goes to the plane and into the report. Choices of kind,
 * method or example pass through change, which loads them into `state`, shows the fields that
 * apply and computes again.
 */
import { runInSlices } from '../../../../engines/slices.ts'
import { markFault } from '../../../../kit/frames/answer.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import {
  formAndFigure,
  type TgTab,
  tgButton,
  tgNote,
  tgRow,
  tgSelect,
} from '../../../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { compareMethods, METHOD_IDS } from '../../analysis/comparison.ts'
import { controlsFor, examplesSelect, focusMenu } from '../../parts/controls.ts'
import { createOutput, odeWarnings } from '../../parts/output.ts'
import { createOdePlane } from '../../parts/plane.ts'
import type { OdeApi, OdeState } from '../../state.ts'
import { BLANK_PROBLEM, NUMERIC_EXAMPLES } from './examples.ts'
import { ORDER, RK45_TOLERANCE, readProblem } from './problem.ts'
import {
  comparisonFigure,
  convergence,
  iterationRows,
  iterations,
  methodName,
  results,
  warningsOf,
} from './report.ts'

const KINDS = optionsOf({
  scalar: 'y′ = f(t, y)',
  order: 'Orden n: y⁽ⁿ⁾ = g(t, y0, y1, …)',
  system: 'Sistema y1′; y2′; …',
})

const METHODS = METHOD_IDS.map((id) => [id, methodName(id)] as const)

export function createNumericTab(api: OdeApi): TgTab {
  const state = api.state.num
  const controls = controlsFor(state, api.persist)
  const plane = createOdePlane('Comparación de métodos numéricos')
  const output = createOutput(controls, [plane])
  const narrow = { size: 'narrow' } as const
  // The order of the keys matters: the fields outside the equation row are laid out in this order.
  // None has an onChange of its own, so typing does not by itself start a long calculation from
  // here.
  const fields = {
    f: controls.text('y′ = f(t, y) =', 'f'),
    g: controls.text('y⁽ⁿ⁾ = g(t, y0, y1, …) (y0 = y, y1 = y′…)', 'g'),
    n: controls.text('Orden n', 'n', { ...narrow, empty: ORDER }),
    fs: controls.text('y1′; y2′; … (variables t, y1, y2…)', 'fs'),
    t0: controls.text('t₀', 't0', { ...narrow, empty: '0' }),
    y0: controls.text('y(t₀)', 'y0', narrow),
    y0s: controls.text('Valores iniciales (comas)', 'y0s', { size: 'half' }),
    h: controls.text('Paso h', 'h', narrow),
    tf: controls.text('t final', 'tf', narrow),
    tol: controls.text('Tolerancia RK45', 'tol', { size: 'half', empty: RK45_TOLERANCE }),
    exact: controls.text('Solución exacta y(t) =', 'exact', { placeholder: 'sin comparar' }),
  }
  // The fields that belong to each kind. The first of each list is the one the focus menu leads
  // to, and `y0s` serves two kinds.
  const ownFields = {
    scalar: [fields.f, fields.y0],
    order: [fields.g, fields.n, fields.y0s],
    system: [fields.fs, fields.y0s],
  }
  const kind = unsaid(tgSelect('Problema', KINDS, state.kind, (kind) => change({ kind })))
  saidAs(fields.f, { name: 'y′' })
  saidAs(fields.g, { name: 'y⁽ⁿ⁾' })
  saidAs(fields.fs, { name: 'Sistema' })
  saidAs(fields.y0s, { name: 'y(t₀)', unit: () => '' })
  saidAs(fields.exact, { name: 'exacta' })
  saidAs(fields.h, { name: 'h' })
  const main = unsaid(tgSelect('Tabla de iteraciones de', METHODS, state.main, (main) => change({ main })))
  for (const select of [kind, main]) select.classList.add('ode-half')
  // A second set of controls, over the ticks alone, with method ids as keys. The ticks live in
  // `state.methods`, so change gets nothing to load and only refreshes the fields and the result.
  const ticks = controlsFor(state.methods, api.persist)
  const boxes = METHODS.map(([id, name]) => ticks.check(name, id, () => change({})))
  // The blank problem goes first so that the example overrides it. Without it, an exact solution
  // left from another problem would be compared with this one.
  const examples = choicesMenu('Ejemplos (Numérico)', NUMERIC_EXAMPLES, (example) =>
    change({ ...BLANK_PROBLEM, ...example }),
  )

  // Loading must come first, since both calls after it read `state`.
  function change(values: Partial<OdeState['num']>) {
    controls.load(values)
    showKind()
    compute()
  }

  function showKind() {
    // An example may change the kind without using the select, so the select is set from `state`.
    kind.set(state.kind)
    // Each field is tested against the current kind's list, not hidden list by list, because `y0s`
    // occurs twice: hiding the system's fields would also hide it for an equation of order n.
    for (const field of Object.values(ownFields).flat()) field.hidden = !ownFields[state.kind].includes(field)
    fields.tol.hidden = !state.methods.rk45
  }
  showKind()

  // A generator, so that a long comparison can pause between slices and be dropped through the
  // signal. The fields are read inside it, which lets a refusal reach output.run like any other
  // failure.
  function* compare() {
    const { problem: asked, methods, step, notes } = readProblem(state)
    // Copied before the first pause, because `state` can change while the work is suspended and
    // the table must match the method that was run.
    const { main, kind } = state
    // The last argument is false only for systems of two or more equations.
    const comparison = yield* compareMethods(asked, methods, main, kind !== 'system' || asked.y0.length === 1)
    // The table and the figure use the problem that comes back with the runs, not the one asked
    // for, so that they agree with the runs.
    const { problem, whole } = comparison
    // `whole` is missing when there is no run of the main method to list; the report then shows a
    // hint in place of the table.
    const table = whole && (yield* iterationRows(problem, main, whole))
    return { problem, step, main, comparison, table, notes }
  }

  function compute() {
    output.run(
      (signal) => runInSlices(compare(), signal),
      ({ problem, step, main, comparison, table, notes }) => {
        // The doubt also appears among the warnings; here it marks the field it is about.
        if (comparison.doubt) markFault(fields.exact)
        // Only the first component is plotted, so its name labels the vertical axis.
        plane.show(comparisonFigure(problem, comparison.runs), ['t', problem.names[0]!])
        return [
          [
            ...odeWarnings(warningsOf(problem, step, comparison)),
            ...results(problem, comparison.runs),
            ...notes.map(tgNote),
          ],
          [...iterations(main, table), ...convergence(comparison.studies)],
        ]
      },
      'Calculando…',
    )
  }

  // The equation fields share one row; whatever remains fills the next, so a field added to
  // `fields` appears there without further changes.
  const { f, g, n, fs, ...common } = fields
  return {
    ...output.lifecycle(compute),
    el: formAndFigure({
      form: [
        tgRow(kind, examplesSelect(examples)),
        tgRow(f, g, n, fs),
        tgRow(Object.values(common)),
        h('.row', { role: 'group', 'aria-label': 'Métodos' }, boxes),
        tgRow(main, tgButton('Calcular (enter)', compute, { primary: true })),
      ],
      answer: output.answer,
      figure: plane.el,
      isResult: true,
      details: output.details,
    }),
    menu: () => [examples, ...focusMenu(() => ownFields[state.kind][0], plane)],
  }
}
