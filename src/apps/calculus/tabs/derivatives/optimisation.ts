/*
 * Solves maximum and minimum problems, either from a template or typed freely. Both kinds of form
 * offer the same three things, fields, notes and a `read` that yields a Problem, so `run` need not
 * know which one is shown. `run` reads the problem, writes its set-up, searches numerically, gives
 * the verdict and plot at once, and last asks for the exact solution. Changing the template saves
 * the choice, rebuilds the form and runs again.
 */
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { formAndFigure, tgButton, tgFill, tgRow, tgSelect } from '../../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { CalcPlane } from '../../plane/plane.ts'
import { calcFields, calcTextField, readTexts } from '../../tools/controls.ts'
import { createLiveLine, readField } from '../../tools/live-line.ts'
import { formatCalcNumber } from '../../tools/numbers.ts'
import { createCalcOutput } from '../../tools/output.ts'
import { asNumber, compileCalcFunction, readCalcNumber } from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { findOptimum, type Optimum } from './methods.ts'
import { freeProblem, GOALS, type Problem, type ProblemTemplate, TEMPLATES } from './problems.ts'

/**
 * The templates come first; «libre» matches no template id, and that is how buildForm recognises
 * the free problem.
 */
const CHOICES = [
  ...TEMPLATES.map(({ id, label }) => [id, label] as const),
  ['libre', 'Problema libre'] as const,
]

/**
 * Each template has its own record of parameter texts, filled from its initial values, so values
 * typed in one problem do not overwrite those of another with the same letters.
 */
const schema = saved.record({
  tpl: saved.choice(CHOICES.map(([id]) => id)),
  params: Object.fromEntries(
    TEMPLATES.map(({ id, params }) => [
      id,
      Object.fromEntries(Object.entries(params).map(([key, [, initial]]) => [key, initial])),
    ]),
  ),
  free: { expr: 'x*(10-x)', a: '0', b: '10', goal: saved.choice(['max', 'min']) },
})

/** The fields of one problem; `read` throws the sentence to show, and the notes say how numbers were read. */
interface ProblemForm {
  fields: HTMLElement[]
  notes(): string[]
  read(): Problem
}

/** Word problems of maxima and minima: set up, solved with numbers at once, and then exactly. */
export function createOptimisationView(context: CalcTabContext): CalcToolView {
  const state = schema.restoreIn(context.store, 'optim')
  const plane = CalcPlane({ label: 'Función objetivo y óptimo' })
  const output = createCalcOutput(context.ctx, { title: 'Exacto' })
  const live = createLiveLine(context.ctx)
  const [fields, setup] = [calcFields(), h('.calc-setup')]
  // Assigned by buildForm, which must therefore come before any `run`.
  let form: ProblemForm

  const chooser = unsaid(
    tgSelect('Problema', CHOICES, state.tpl, (id) => {
      state.tpl = id
      context.persist()
      buildForm()
    }),
  )
  chooser.control!.ariaLabel = 'Plantilla de optimización'

  // Replaces the fields and then runs, so the answer on show belongs to the newly chosen problem.
  function buildForm() {
    const template = TEMPLATES.find(({ id }) => id === state.tpl)
    form = template
      ? templateForm(context, template, state.params[template.id]!, run)
      : freeForm(context, state.free, run)
    tgFill(fields, form.fields)
    run()
  }

  function run() {
    output.clear()
    setup.replaceChildren()
    // Hidden until there is an optimum to plot; an error on the way leaves it hidden.
    plane.el.hidden = true
    live.attempt(form.notes(), () => {
      const problem = form.read()
      const { goal, ends } = problem
      const { fn, casText: expr } = compileCalcFunction(problem.expr)
      const [a, b] = [readCalcNumber(ends[0], 'a'), readCalcNumber(ends[1], 'b')]
      // The negated form also refuses NaN.
      if (!(a < b)) throw new Error('Se necesita a < b.')
      const lines = problem.setup.map((line) => h('p', {}, line))
      tgFill(setup, h('h3', {}, 'Planteamiento'), lines)
      const best = findOptimum(fn, a, b, goal)
      // This comes before the plane is shown, since there would be no real values to draw.
      if (best.kind === 'undefined') throw new Error('La función no toma valores reales en ese intervalo.')
      live.show([], h('b', {}, 'Respuesta: '), verdict(problem, best, a, b))
      plane.el.hidden = false
      plane.setSpec({
        curves: [{ expr, label: 'objetivo' }],
        points:
          best.kind === 'reached'
            ? [{ ...best, kind: goal, label: goal === 'max' ? 'máx' : 'mín' }]
            : best.kind === 'approached'
              ? [{ ...best, kind: 'open' }]
              : [],
        xrange: [a, b],
      })
      // The exact solver gets the true interval where a template has one: the can is searched by
      // numbers between finite ends, but solved from 0 to oo.
      const [low, high] = problem.exactEnds ?? ends.map((end) => asNumber(end, 'a'))
      output.run(context.getCas, (cas) => runCalcLab(cas, { sub: 'optimize', expr, a: low, b: high, goal }))
    })
  }

  // Runs the problem for the first time too, so the view is returned with its form already filled.
  buildForm()
  return {
    el: formAndFigure({
      form: [
        chooser,
        fields,
        tgRow(tgButton('Resolver', run, { primary: true, title: 'Resolver (Enter)' })),
        setup,
      ],
      answer: live.el,
      figure: plane.el,
      details: [output.answer, output.details],
    }),
    run,
    planes: [plane],
  }
}

/**
 * Turns the result of the search into a sentence. A value that is reached goes to the problem's
 * own answer; otherwise the text says where f runs away or what it nears. For the maximum of x on
 * (0, 1) it says that there is none inside and that f nears 1 towards x = 1.
 */
function verdict(
  { goal, answer }: Problem,
  best: Exclude<Optimum, { kind: 'undefined' }>,
  a: number,
  b: number,
): string {
  if (best.kind === 'reached') return answer(best.x, best.y)
  const [from, to, x] = [a, b, best.x].map((value) => formatCalcNumber(value))
  const lack = `no hay ${GOALS[goal]} dentro de (${from}, ${to}): hacia x = ${x}, f`
  return best.kind === 'unbounded'
    ? `${lack} ${goal === 'max' ? 'crece' : 'decrece'} sin límite (no está acotada).`
    : `${lack} se acerca a ${formatCalcNumber(best.y)}, pero ese valor no se alcanza.`
}

/**
 * Builds the form of a word problem from its parameter list. `read` collects every parameter
 * twice, as a number for checks and sentences and as text for the formula, and only then calls
 * `build`.
 */
function templateForm(
  context: CalcTabContext,
  { params, build }: ProblemTemplate,
  typed: Record<string, string>,
  run: () => void,
): ProblemForm {
  const entries = Object.entries(params)
  const fields = entries.map(([key, [caption]]) => calcTextField(context, typed, key, caption, 's', run))
  // Settled afresh at each call, because the typed texts change while the form lives.
  const settle = () => readTexts(typed, {})
  function read() {
    const { settled } = settle()
    const values: Record<string, number> = {}
    const texts: Record<string, string> = {}
    for (const [at, [key, [caption, , signed]]] of entries.entries()) {
      // The fields were made from the same entries in the same order, so `at` ties an error to the
      // field that caused it.
      readField(fields[at]!, () => {
        values[key] = readCalcNumber(settled[key]!, caption)
        // A length of 0 or less is refused here, before `build` can use it in a root or as a
        // divisor; a `signed` parameter passes.
        if (!signed && values[key] <= 0) throw new Error(`«${caption}» debe ser un número positivo.`)
        // The text is pasted into products and differences, so it needs its brackets: 10+2 in
        // 2*V/x must become 2*(10+2)/x.
        texts[key] = `(${compileCalcFunction(settled[key]!, []).graphText})`
      })
    }
    return build(values, texts)
  }
  return { fields, notes: () => settle().notes, read }
}

function freeForm(
  context: CalcTabContext,
  free: saved.StateOf<typeof schema>['free'],
  run: () => void,
): ProblemForm {
  // An unsettled field falls back on the defaults of the free problem alone.
  const settle = () => readTexts(free, schema.defaults().free)
  return {
    fields: [
      calcTextField(context, free, 'expr', 'f(x) =', 'f', run),
      calcTextField(context, free, 'a', 'a', 'xs', run),
      calcTextField(context, free, 'b', 'b', 'xs', run),
      tgSelect('buscar', optionsOf(GOALS), free.goal, (goal) => {
        // Saved before running, so the search already uses the new goal.
        free.goal = goal
        context.persist()
        run()
      }),
    ],
    notes: () => settle().notes,
    read: () => freeProblem(settle().settled),
  }
}
