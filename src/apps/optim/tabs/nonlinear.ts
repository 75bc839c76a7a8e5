/*
 * Connects the form of the nonlinear tab with its searches and shows the verdict, the path on a
 * canvas and the table of iterations. Fields, menus and examples write into one settings object,
 * and `render` then syncs the form, hides the fields that the method doesn't use and runs it.
 * `run` picks the search by method, reads the visible fields together and hands the outcome to
 * `show`. The same `show`, called with nothing, clears what an earlier answer left when a run
 * fails.
 */
import { type Children, optionsOf, textButton } from '../../../kit/frames/controls.ts'
import {
  formAndFigure,
  type NxField,
  type NxView,
  nxCanvasPlot,
  nxForm,
  nxLegend,
  nxReadTogether,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { choicesMenu, optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type OptimApi, schema } from '../state.ts'
import { EMPTY, type Outcome, type Settings, searchInterval, walkFromStart } from './nonlinear-answers.ts'
import { answering, createAnswer, showOnly } from './parts.ts'

export function createNonlinearView({ state, persist, ctx, expectAnswer }: OptimApi): NxView {
  // Held by reference by the form and by the functions below, so changes must be made in this
  // object and not by replacing it.
  const settings = state.nonlinear
  const answer = createAnswer()
  const { el: canvas, plot } = nxCanvasPlot('Camino de las iteraciones')
  const [legend, iterations] = [h('div'), h('div')]
  // Renders and doesn't merely run, because another method or kind of step changes which fields
  // are visible.
  const form = nxForm(FIELDS, settings, () => {
    persist()
    render()
  })

  // Called without arguments on failure, just before the error is written. It has to empty the
  // answer, the table and the legend, since the error replaces the content of the answer region
  // alone.
  function show({ verdict, table, chart }: Partial<Outcome> = {}, remarks: Children = []) {
    tgFill(answer.el, remarks, verdict)
    tgFill(iterations, table)
    tgFill(
      legend,
      chart &&
        nxLegend([
          ['var(--plot-1)', chart.label],
          ['var(--plot-2)', 'iteraciones'],
          ['var(--ink)', 'último punto'],
        ]),
    )
    plot.resetUser()
    // Without a chart the axes go back to −5 to 5 and nothing is painted on them.
    plot.fit(...(chart?.box ?? [-5, 5, -5, 5]))
    plot.draw(chart?.paint ?? (() => {}), { letters: chart?.letters })
  }
  function run() {
    // Both searches are called alike. The interval search takes no signal and ignores the fourth
    // argument.
    const solve = settings.method === 'golden' ? searchInterval : walkFromStart
    const given = [schema.defaults().nonlinear, ...EXAMPLES.map(([, fields]) => fields)]
    // Hidden fields keep their values but take no part in the reading, so what was left there for
    // another method has no effect.
    const visible = FIELDS.filter(({ key }) => visibleFields().includes(key))
    // Where one number is expected, its comma is decimal.
    const lists = /[\s,;]/.test(settings.vars.trim()) || /[\s;]/.test(settings.start.trim()) ? ['start'] : []
    // The starting point is read as a list if several variables are named or if it holds a space
    // or a semicolon. With the variable x, "1,5" is therefore one number, but with "x, y" it is a
    // list.
    const { written, remarks } = nxReadTogether(visible, settings, given, lists)
    // The remarks are passed twice, so that they stand above the result and above an error alike.
    return answer.compute(
      (signal) => solve({ ...ctx, written }, form, settings, signal),
      (outcome) => show(outcome, remarks),
      show,
      remarks,
    )
  }
  // The fixed step shows only for the gradient with `search` at "fixed", which matches when
  // `walkFromStart` reads it. Newton, for instance, shows method, f, vars, start, tol and maxIter.
  function visibleFields(): string[] {
    const { method, search } = settings
    const step = method === 'gradient' && search === 'fixed' ? ['step'] : []
    return ['method', ...FIELDS_OF[method], ...step, 'tol', 'maxIter']
  }
  function render() {
    form.sync()
    showOnly(form, visibleFields())
    run()
  }
  // Overwrites just the fields it is given, and saves them itself because the form's own change
  // handler isn't involved.
  function load(fields: Partial<Settings>) {
    Object.assign(settings, fields)
    persist()
    expectAnswer()
    render()
  }

  const button = h('p.row', {}, textButton('Calcular (enter)', run, { primary: true }))
  const el = h(
    '.op-out',
    {},
    formAndFigure({ form: [form.el, button], answer: answer.el, figure: [canvas, legend], isResult: true }),
    iterations,
  )
  return {
    ...answering(el, answer, run, render),
    // Choosing a method keeps the other fields. An example is laid over the defaults, so that
    // nothing from a former example lingers in the fields it doesn't mention.
    menu: () => [
      optionsMenu('No lineal: método', METHODS, (method) => load({ method })),
      choicesMenu('No lineal: ejemplos', EXAMPLES, (fields) =>
        load({ ...schema.defaults().nonlinear, ...fields }),
      ),
    ],
  }
}

const METHODS = optionsOf({
  golden: 'Sección áurea (una variable)',
  gradient: 'Descenso de gradiente',
  newton: 'Newton',
})

/**
 * The values for empty fields come from the same `EMPTY` that the searches fall back on, so the
 * form and the computation can't disagree about them.
 */
const FIELDS: NxField<keyof Settings>[] = [
  { key: 'method', label: 'Método', type: 'select', options: METHODS, size: 'wide' },
  { key: 'curve', label: 'f(x) =', size: 'wide' },
  { key: 'f', label: 'f =', size: 'wide' },
  { key: 'vars', label: 'Variables', placeholder: 'las letras' },
  { key: 'start', label: 'Punto inicial', said: 'desde', empty: '1 1 …' },
  { key: 'a', label: 'a' },
  { key: 'b', label: 'b' },
  {
    key: 'sense',
    label: 'Objetivo',
    type: 'select',
    options: optionsOf({ min: 'Minimizar', max: 'Maximizar' }),
  },
  {
    key: 'search',
    label: 'Paso',
    // α tells of a fixed one.
    said: false,
    type: 'select',
    options: optionsOf({ armijo: 'Armijo', fixed: 'Fijo' }),
  },
  { key: 'step', label: 'Paso α', said: 'α', empty: EMPTY.step },
  { key: 'momentum', label: 'Momento β', said: 'β', placeholder: EMPTY.momentum },
  // The answer says by which criterion it ended, and after how many steps.
  { key: 'tol', label: 'Tolerancia', empty: EMPTY.tol, said: false },
  { key: 'maxIter', label: 'Máx. iter.', empty: EMPTY.maxIter, said: false, type: 'number' },
]

/**
 * Lists what depends on the method alone. The method itself, the step, the tolerance and the
 * iterations are added by `visibleFields`.
 */
const FIELDS_OF: Record<Settings['method'], (keyof Settings)[]> = {
  golden: ['curve', 'a', 'b', 'sense'],
  gradient: ['f', 'vars', 'start', 'sense', 'search', 'momentum'],
  newton: ['f', 'vars', 'start'],
}

/**
 * Each example states only how it differs from the defaults, so changing a default changes
 * examples too: the last two name no method and rely on Newton being the default one. The box's
 * volume peaks at x = 2 with 2 · 8² = 128. In the valley, a step of 0.1 without momentum
 * multiplies the distance to y = −2 by 1 − 0.1 · 18 = −0.8, so the path changes sides at each
 * iteration.
 */
const EXAMPLES: [label: string, fields: Partial<Settings>][] = [
  ['Mínimo de x² − ln x (sección áurea)', { method: 'golden' }],
  [
    'Caja de mayor volumen (sección áurea)',
    { method: 'golden', sense: 'max', curve: 'x(12 - 2x)^2', a: '0', b: '6' },
  ],
  [
    'Zigzag en un valle (gradiente)',
    { method: 'gradient', f: '(x - 1)^2 + 9(y + 2)^2', start: '-4 -1', search: 'fixed' },
  ],
  [
    'Tres variables (gradiente con Armijo)',
    { method: 'gradient', f: 'x^2 + 2y^2 + 3z^2 + x*y - 4x - 9y - 6z', start: '0 0 0' },
  ],
  ['Valle de Rosenbrock (Newton)', {}],
  ['Punto de silla de x² − y² (Newton)', { f: 'x^2 - y^2', start: '1 0.5' }],
]
