import { readAnswer } from '../../../../engines/numeric/formula.ts'
import { heading } from '../../../../kit/frames/controls.ts'
import { saidAs } from '../../../../kit/frames/given.ts'
import { nxBox } from '../../../../kit/frames/numeric/numeric-parts.ts'
import {
  formAndFigure,
  type TgTab,
  tgButton,
  tgLatex,
  tgNote,
  tgNumerals,
  tgRow,
  tgSection,
} from '../../../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { controlsFor, examplesSelect, focusMenu } from '../../parts/controls.ts'
import { captioned, createOutput, odeSteps, odeWarnings } from '../../parts/output.ts'
import { createOdePlane } from '../../parts/plane.ts'
import { askEngine, type SolveData, solveReply } from '../../replies.ts'
import { firstSeeds, type OdeApi } from '../../state.ts'
import { SOLVE_EXAMPLES } from './examples.ts'
import { solutionFigure } from './figure.ts'

export function createSolveTab(api: OdeApi): TgTab {
  const { ctx } = api
  const state = api.state.solve
  const controls = controlsFor(state, api.persist)
  const plane = createOdePlane('Familia de soluciones de la EDO')
  const output = createOutput(controls, [plane])
  const equation = controls.text(
    'EDO y condiciones (y′, y″, dy/dx o M dx + N dy = 0; y(0)=1, y′(0)=0)',
    'expr',
    {
      placeholder: "y'' + 4y = sin(2x), y(0)=1, y'(0)=0",
      onChange: () => solveAs(''),
    },
  )
  saidAs(equation, { name: 'EDO' })
  const examples = choicesMenu('Ejemplos (Resolver)', SOLVE_EXAMPLES, (expr) => {
    controls.load({ expr })
    solveAs('')
  })
  /** The right side in x and y, as a user would type it, and the points that solutions were asked through. */
  let slope = ''
  let places: [number, number][] = []
  const fieldRow = tgRow(
    controls.check('Campo de pendientes', 'field', plane.redraw),
    tgButton('Abrir en Pendientes', openField, { title: 'Estudiar el campo de pendientes de esta EDO' }),
  )
  // The chips stay while another method is on its way, and the focus on them.
  const chips = h('.ode-chips', { role: 'toolbar', 'aria-label': 'Tipos de ecuación' })
  const classification = h('.ode-stack', { hidden: true }, heading('Clasificación'), chips)

  function solveAs(method: string) {
    controls.load({ method })
    solve()
  }

  function solve() {
    const { expr, method } = state
    fieldRow.hidden = true
    if (!method) classification.hidden = true
    output.run(
      (signal) => askEngine(api, signal, { sub: 'solve', expr, method }, solveReply, state, 'last'),
      ({ data, steps, warnings }) => {
        const { figure, notes } = solutionFigure(data, () => state.field)
        plane.show(figure, [data.x, data.y])
        const right = readAnswer(data.rhsJs ?? '', ['x', 'y'])
        slope = data.order === 1 && right.ok ? right.graphText : ''
        places = data.ics.flatMap(([, x, y]) =>
          x === null || y === null ? [] : [[x, y] as [number, number]],
        )
        fieldRow.hidden = !slope
        showChips(data)
        return [
          [...summary(data), ...odeWarnings([...warnings, ...notes]), ...tgNumerals(expr)],
          [reasons(data), odeSteps(ctx, steps)],
        ]
      },
      'Resolviendo con el CAS… (la primera vez se descarga SymPy)',
    )
  }

  function showChips({ checks, method }: SolveData) {
    if (chips.children.length !== checks.length) {
      chips.replaceChildren(...checks.map(() => h('button.chip', { type: 'button' })))
    }
    for (const [at, { id, name, ok }] of checks.entries()) {
      Object.assign(chips.children[at]!, {
        textContent: `${ok ? '✓' : '✗'} ${name}`,
        title: ok ? `Resolver como ${name}` : 'No aplica',
        disabled: !ok,
        ariaPressed: String(id === method),
        onclick: () => solveAs(id),
      })
    }
    classification.hidden = false
  }

  const summary = (data: SolveData) => [
    h('p', {}, `Orden ${data.order} · ${data.linear ? 'lineal' : 'no lineal'} · Método: ${data.methodName}`),
    captioned(ctx, 'Solución general', data.general),
    captioned(ctx, 'Solución particular', data.particular),
    captioned(ctx, 'Soluciones singulares', data.singular.join(',\\quad ')),
    data.verify && nxBox(...VERIFICATIONS[data.verify]),
  ]

  function reasons({ checks }: SolveData) {
    const items = checks.map(({ name, ok, why }) =>
      h('li', { 'data-ok': String(ok) }, h('b', {}, `${name}: `), tgLatex(ctx, why)),
    )
    return Object.assign(tgSection('¿Por qué? (pruebas de cada tipo)', h('ul.ode-reasons', {}, items)), {
      open: false,
    })
  }

  function openField() {
    const seeds = places.length ? places : firstSeeds()
    Object.assign(api.state.field, { f: slope, iso: '', seeds, view: plane.view() })
    api.rebuildTab('field')
    api.setTab('field')
  }

  return {
    ...output.lifecycle(solve, equation),
    compute: () => solveAs(''),
    el: formAndFigure({
      form: [
        equation,
        tgRow(
          tgButton('Resolver (enter)', () => solveAs(''), { primary: true }),
          examplesSelect(examples),
        ),
        tgNote('La tecla d/dx escribe la prima (′).'),
      ],
      answer: [classification, output.answer],
      figure: [plane.el, fieldRow],
      isResult: true,
      details: output.details,
    }),
    answer: output.answer,
    menu: () => [examples, ...focusMenu(() => equation, plane)],
  }
}

const VERIFICATIONS: Record<NonNullable<SolveData['verify']>, ['ok' | 'warn' | 'help', string]> = {
  ok: ['ok', '✓ Verificada: al sustituir en la EDO el residuo es 0.'],
  unknown: ['warn', 'No se pudo confirmar simbólicamente (no implica error).'],
  implicit: ['help', 'Solución implícita F(x, y) = C: cada valor de C da una curva de nivel.'],
  parametric: ['help', 'Solución paramétrica en p = y′.'],
}
