/*
 * Builds an app of three tabs: an integral, a sample of controls and a clock. In the integral tab,
 * an edit goes through `store` into the saved state and on to `compute`, which shows the numeric
 * area first and then asks the algebra engine for the exact one. The controls tab reports what
 * each control says in one output. The frame receives the tabs as functions that build them from
 * its `api`.
 */
import { integrate } from '../../src/engines/numeric/analysis/integral.ts'
import { readFormula } from '../../src/engines/numeric/formula.ts'
import { compileInVariable } from '../../src/kit/frames/math-text.ts'
import * as saved from '../../src/kit/frames/schema.ts'
import {
  createCasPanel,
  createTgApp,
  runCas,
  type TgApi,
  type TgTab,
  tg3dButton,
  tgButton,
  tgCheckbox,
  tgError,
  tgFill,
  tgLatex,
  tgLatexTable,
  tgNote,
  tgRow,
  tgSection,
  tgSegmented,
  tgSelect,
  tgSlider,
  tgSteps,
  tgTable,
  tgTextField,
} from '../../src/kit/frames/tool-frame.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/**
 * The clock's part is left unchecked here because the clock tab checks it with its own schema.
 */
const schema = saved.record({
  tab: 'integral',
  integral: { f: 'x·sen(x)', from: '0', to: 'pi' },
  controls: { a: 1.2, mode: 'grados', grid: true, unit: 'rad' },
  clock: saved.unchecked(),
})
type State = saved.StateOf<typeof schema>

/** A number at once, and its exact form when the algebra engine has it. */
function integralTab({ ctx, state: { integral }, persist, cas }: TgApi<State>): TgTab {
  const out = h('.tg-out', { 'aria-live': 'polite' })
  const panel = createCasPanel()
  // Returns a setter for one key, so the three fields and the example share the same order: store,
  // save, compute. `compute` reads the state and not the fields, so the text must be stored first.
  const store = (key: keyof State['integral']) => (text: string) => {
    integral[key] = text
    persist()
    compute()
  }
  const main = tgTextField('f(x)', integral.f, store('f'), { wide: true })

  function compute() {
    // The function is compiled in one variable, while the bounds are read with an empty list of
    // variables. So a bound may be an expression such as 'pi', and its `fn` is called below
    // without arguments.
    const f = compileInVariable(integral.f)
    const [a, b] = [readFormula(integral.from, []), readFormula(integral.to, [])]
    // One unreadable text stops both computations. An error in the function takes precedence and
    // is tied to its field; the bounds share a general message.
    if (!f.ok || !a.ok || !b.ok) {
      panel.show()
      return tgFill(out, f.ok ? tgError('Los extremos deben ser números.') : tgError(f.error, main))
    }
    // This runs before the engine is asked, so there is a number without waiting. The defaults
    // integrate x·sin(x) from 0 to pi, whose value is pi, and show 'Área ≈ 3.1416'.
    const area = integrate(f.fn, a.fn(), b.fn())
    tgFill(
      out,
      h('p.tg-big', {}, area.kind === 'value' ? `Área ≈ ${area.value.toFixed(4)}` : 'Sin valor numérico'),
    )
    // The request carries `casText` and not what the user typed, so the engine gets the formula as
    // it was read here.
    panel.run(cas, async (cas) => {
      const request = {
        op: 'integrate',
        expr: f.casText,
        var: 'x',
        lower: a.casText,
        upper: b.casText,
      }
      const answer = await runCas(cas, request)
      // A failed answer goes back as it is, for the panel to deal with; only a good one has the
      // `latex` and `steps` used below.
      if (!answer.ok) return answer
      return [
        h('p.verdict', { dataset: { ok: 'true' } }, 'Área exacta (SymPy)'),
        tgLatex(ctx, answer.latex, true),
        tgSection('Pasos', tgSteps(ctx, answer.steps)),
      ]
    })
  }

  return {
    el: h(
      '.tg-view',
      {},
      h('p.tg-crumb', {}, 'Laboratorio › integral'),
      tgRow(
        main,
        tgTextField('Desde', integral.from, store('from'), { w: '90px' }),
        tgTextField('Hasta', integral.to, store('to'), { w: '90px' }),
        tgButton('Calcular', compute, { primary: true }),
      ),
      out,
      panel.el,
    ),
    // Nothing is drawn here: results come from `compute`, which the frame is given separately.
    render() {},
    compute,
    mainField: () => main.control as HTMLInputElement,
    menu: () => [{ label: 'Ejemplos', children: [{ label: 'x²', run: () => store('f')('x^2') }] }],
  }
}

/** Every control and builder. */
function controlsTab({ ctx, state: { controls }, persist }: TgApi<State>): TgTab {
  const said = h('output', { 'aria-label': 'Dicho' })
  // All the controls report here, whatever the type of their value, so it is turned into text: the
  // checkbox shows 'true' or 'false'.
  const say = (what: unknown) => {
    said.replaceChildren(String(what))
    persist()
  }
  const text = [
    tgSlider('a', controls.a, 0, 5, 0.1, say, (a) => a.toFixed(1)),
    tgSegmented(
      'Modo',
      [
        ['grados', 'Grados'],
        ['rad', 'Radianes'],
        ['gra', 'Gradianes'],
      ],
      'grados',
      say,
    ),
    tgRow(
      tgSelect(
        'Ángulos en',
        [
          ['deg', 'grados (o DMS)'],
          ['rad', 'radianes'],
        ],
        'rad',
        say,
      ),
      tgTextField('En vivo', '', say, { live: true, placeholder: 'escribe', w: '110px' }),
      tgCheckbox('Cuadrícula', controls.grid, say),
    ),
    tgRow(
      tgButton('Botón', () => say('botón')),
      tg3dButton(() => say('3D')),
    ),
    said,
    h('p.verdict', { dataset: { ok: 'false' } }, 'No es una identidad.'),
    h('p.verdict', {}, 'Sin decidir.'),
    tgNote('Una nota que explica de dónde sale lo que se ve.'),
    tgError('Falta una expresión.'),
  ]
  // The second step has no `why`, which tries `tgSteps` with and without a reason.
  const steps = [
    { title: 'Se aplica la regla', latex: '\\int x\\,dx=\\frac{x^2}{2}', why: 'La potencia sube en uno.' },
    { title: 'Se sustituye', latex: '\\frac{9}{2}' },
  ]
  const figures = [
    tgSection(
      'Medidas',
      tgLatexTable(ctx, [
        ['Excentricidad', '\\frac{\\sqrt3}{2}'],
        ['Foco', '(1,0)'],
      ]),
    ),
    tgSection('Pasos', tgSteps(ctx, steps)),
    tgTable(
      ['x', 'y'],
      [
        [1, 2],
        [3, 4],
      ],
    ),
  ]
  return {
    el: h('.tg-view', {}, h('.tg-split', {}, h('.tg-out', {}, ...text), h('.tg-out', {}, ...figures))),
    // The content is built whole when the tab is made, and the controls update `said` themselves,
    // so there is nothing to redraw.
    render() {},
  }
}

export default {
  mount: (host, ctx) =>
    createTgApp(host, ctx, {
      id: 'tool-frame',
      schema,
      tabs: { integral: 'Integral', controls: 'Controles', clock: 'Reloj' },
      views: {
        integral: integralTab,
        controls: controlsTab,
        // The import happens inside the function, so the clock's module is not loaded until this
        // view is asked for. This view therefore gives a promise of a tab, unlike the other two.
        clock: async (api) => (await import('./tabs/clock.ts')).clockTab(api),
      },
    }),
} satisfies AppModule
