import { asSystem } from '../../../../domain/ode/runge-kutta.ts'
import { runInSlices } from '../../../../engines/slices.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { formAndFigure, type TgTab, tgButton, tgRow, tgSelect } from '../../../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { compareMethods, METHOD_IDS, type OdeProblem } from '../../analysis/comparison.ts'
import { controlsFor, examplesSelect, focusMenu } from '../../parts/controls.ts'
import { createOutput, odeWarnings } from '../../parts/output.ts'
import { createOdePlane } from '../../parts/plane.ts'
import type { OdeApi, OdeState } from '../../state.ts'
import { BLANK_PROBLEM, NUMERIC_EXAMPLES } from './examples.ts'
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

export function createNumericTab(api: OdeApi): TgTab {
  const state = api.state.num
  const controls = controlsFor(state, api.persist)
  const plane = createOdePlane('Comparación de métodos numéricos')
  const output = createOutput([plane])
  const narrow = { size: 'narrow' } as const
  const fields = {
    f: controls.text('y′ = f(t, y) =', 'f'),
    g: controls.text('y⁽ⁿ⁾ = g(t, y0, y1, …) (y0 = y, y1 = y′…)', 'g'),
    n: controls.text('Orden n', 'n', narrow),
    fs: controls.text('y1′; y2′; … (variables t, y1, y2…)', 'fs'),
    t0: controls.text('t₀', 't0', narrow),
    y0: controls.text('y(t₀)', 'y0', narrow),
    y0s: controls.text('Valores iniciales (comas)', 'y0s', { size: 'half' }),
    h: controls.text('Paso h', 'h', narrow),
    tf: controls.text('t final', 'tf', narrow),
    tol: controls.text('Tolerancia RK45', 'tol', { size: 'half' }),
    exact: controls.text('Solución exacta y(t) (opcional)', 'exact'),
  }
  const ownFields = {
    scalar: [fields.f, fields.y0],
    order: [fields.g, fields.n, fields.y0s],
    system: [fields.fs, fields.y0s],
  }
  const kind = tgSelect('Problema', KINDS, state.kind, (kind) => change({ kind }))
  const main = tgSelect(
    'Tabla de iteraciones de',
    METHOD_IDS.map((id) => [id, methodName(id)]),
    state.main,
    (main) => change({ main }),
  )
  for (const select of [kind, main]) select.classList.add('ode-half')
  const ticks = controlsFor(state.methods, api.persist)
  const examples = choicesMenu('Ejemplos (Numérico)', NUMERIC_EXAMPLES, (example) =>
    change({ ...BLANK_PROBLEM, ...example }),
  )

  function change(values: Partial<OdeState['num']>) {
    controls.load(values)
    showKind()
    compute()
  }

  function showKind() {
    kind.set(state.kind)
    for (const field of Object.values(ownFields).flat())
      field.el.hidden = !ownFields[state.kind].includes(field)
  }
  showKind()

  function readSystem(): Pick<OdeProblem, 'F' | 'y0' | 'names'> {
    if (state.kind === 'scalar') {
      const f = fields.f.formula(['t', 'y']).fn
      return { F: (t, y) => [f(t, y[0]!)], y0: [fields.y0.number('y(t₀)')], names: ['y'] }
    }
    const y0 = fields.y0s.numbers('valor inicial')
    if (state.kind === 'order') {
      const n = Math.round(fields.n.number('n'))
      if (n < 1 || n > 8) fields.n.refuse('El orden debe estar entre 1 y 8.')
      const names = Array.from({ length: n }, (_, k) => `y${'′'.repeat(k)}`)
      const g = fields.g.formula(['t', ...names.map((_, k) => `y${k}`)]).fn
      if (y0.length !== n) fields.y0s.refuse(`Hacen falta ${n} valores iniciales: y(t₀), y′(t₀), …`)
      return { F: asSystem(g), y0, names }
    }
    const texts = state.fs.split(';').filter((text) => text.trim())
    if (!texts.length || texts.length > MOST_EQUATIONS) {
      fields.fs.refuse(`Escribe de 1 a ${MOST_EQUATIONS} ecuaciones, separadas por «;».`)
    }
    const names = texts.map((_, k) => `y${k + 1}`)
    const sides = texts.map((text) => fields.fs.formula(['t', ...names], text).fn)
    if (y0.length !== texts.length)
      fields.y0s.refuse(`Hay ${texts.length} ecuaciones y ${y0.length} valores iniciales.`)
    return { F: (t, y) => sides.map((side) => side(t, ...y)), y0, names }
  }

  function* compare() {
    const [t0, tf] = [fields.t0.number('t₀'), fields.tf.number('t final')]
    if (tf <= t0) fields.tf.refuse('t final debe ser mayor que t₀.')
    const system = readSystem()
    const exact = state.exact ? fields.exact.formula(['t']).fn : undefined
    const step = fields.h.number('h')
    if (step <= 0) fields.h.refuse('h debe ser positivo.')
    const methods = METHOD_IDS.filter((id) => state.methods[id])
    if (!methods.length) throw new Error('Elige al menos un método.')
    const tol = state.methods.rk45 ? fields.tol.number('tolerancia') : 1
    const asked: OdeProblem = {
      ...system,
      t0,
      tf,
      exact,
      tol,
      steps: Math.max(1, Math.round((tf - t0) / step)),
    }
    const { main } = state
    const comparison = yield* compareMethods(
      asked,
      methods,
      main,
      state.kind !== 'system' || system.y0.length === 1,
    )
    const { problem, whole } = comparison
    const table = whole && (yield* iterationRows(problem, main, whole))
    return { problem, step, main, comparison, table }
  }

  function compute() {
    output.run(
      (signal) => runInSlices(compare(), signal),
      ({ problem, step, main, comparison, table }) => {
        plane.show(comparisonFigure(problem, comparison.runs), ['t', problem.names[0]!])
        return [
          [...odeWarnings(warningsOf(problem, step, comparison)), ...results(problem, comparison.runs)],
          [...iterations(main, table), ...convergence(comparison.studies)],
        ]
      },
      'Calculando…',
    )
  }

  const focusInput = () => ownFields[state.kind][0]!.focus()
  const { f, g, n, fs, ...common } = fields
  return {
    ...output.lifecycle(compute),
    el: formAndFigure({
      form: [
        tgRow(kind, examplesSelect(examples)),
        tgRow(f.el, g.el, n.el, fs.el),
        tgRow(Object.values(common).map(({ el }) => el)),
        h(
          '.row',
          { role: 'group', 'aria-label': 'Métodos' },
          METHOD_IDS.map((id) => ticks.check(methodName(id), id, compute)),
        ),
        tgRow(main, tgButton('Calcular (enter)', compute, { primary: true })),
      ],
      answer: output.answer,
      figure: plane.el,
      details: output.details,
    }),
    handleKey: plane.handleKey,
    menu: () => [examples, ...focusMenu(focusInput, plane)],
    destroy: plane.destroy,
  }
}

const MOST_EQUATIONS = 20
