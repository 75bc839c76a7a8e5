import { runInSlices } from '../../../engines/slices.ts'
import { optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { goTo } from '../../../kit/frames/focus.ts'
import {
  type NxView,
  nxBox,
  nxForm,
  nxSegmented,
  nxSummary,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type DualSimplexResult, solveDualSimplex } from '../linear/dual-simplex.ts'
import { parseLpModel } from '../linear/model.ts'
import { type SimplexResult, solveSimplex } from '../linear/simplex.ts'
import type { TableauStep } from '../linear/tableau.ts'
import type { Display } from '../linear/values.ts'
import type { OptimApi, OptimState } from '../state.ts'
import {
  assignments,
  caveats,
  createAnswer,
  optimumLines,
  STATUS_LABELS,
  scrollSideways,
  stepCards,
} from './parts.ts'
import { tableauCard } from './tableau-card.ts'

interface Solved {
  model: ReturnType<typeof parseLpModel>
  result: SimplexResult | DualSimplexResult
}

export function createSimplexView({ state, persist, expectAnswer }: OptimApi): NxView {
  const settings = state.simplex
  const answer = createAnswer()
  let solved: Solved | undefined
  /** The model whose tables are shown: another one starts at its first. */
  let { text } = state.model
  const form = nxForm(FIELDS, settings, (key) => (key === 'display' ? change({}) : restart({})))
  const views = nxSegmented(VIEWS, settings.view, (view) => change({ view }), 'Modo de visualización')
  const stepButton = (text: string, label: string, by: number) =>
    textButton(text, () => move(by), { 'aria-label': label })
  const previous = stepButton('◀ Anterior', 'Tabla anterior', -1)
  const next = stepButton('Siguiente ▶ (enter)', 'Tabla siguiente', 1)
  const [help, caption] = [h('.op-out'), h('span.note')]
  const stepper = h('.row', {}, previous, next, caption)

  function draw() {
    form.sync()
    views.set(settings.view)
    views.hidden = help.hidden = !solved
    stepper.hidden = !solved?.result.steps.length || settings.view !== 'step'
    if (!solved) return
    const { model, result } = solved
    const z = model.objName
    const minimising = `Se minimiza ${z}: el simplex maximiza −${z} y la última fila da −${z}. `
    tgFill(help, caveats(model), nxBox('help', model.sense === 'min' && minimising, HOW_TO_READ))
    const card = (step: TableauStep, at: number) => tableauCard(step, at, settings.display)
    if (stepper.hidden)
      return tgFill(answer.el, conclusion(solved, settings.display), stepCards(result.steps, card))

    const last = result.steps.length - 1
    const at = Math.min(settings.step, last)
    settings.step = at
    caption.textContent = `Tabla ${at + 1} de ${last + 1}`
    previous.disabled = at === 0
    next.disabled = at === last
    tgFill(answer.el, card(result.steps[at]!, at), at === last && conclusion(solved, settings.display))
  }
  function change(fields: Partial<OptimState['simplex']>) {
    Object.assign(settings, fields)
    persist()
    draw()
  }
  function move(by: number) {
    const walked = stepper.querySelector<HTMLButtonElement>('[data-walked]')
    change({ step: Math.max(0, settings.step + by) })
    if (walked?.disabled) goTo(walked === next ? previous : next)
  }
  function compute() {
    const { method, rule } = settings
    solved = undefined
    if (text !== state.model.text) settings.step = 0
    text = state.model.text
    form.sync()
    return answer.compute(
      async (signal) => {
        const model = parseLpModel(state.model.text)
        const work = method === 'dual' ? solveDualSimplex(model) : solveSimplex(model, { method, rule })
        return { model, result: await runInSlices<Solved['result']>(work, signal) }
      },
      (found) => {
        solved = found
        draw()
      },
      draw,
    )
  }
  function restart(fields: Partial<OptimState['simplex']>) {
    Object.assign(settings, fields, { step: 0 })
    persist()
    compute()
  }

  views.hidden = stepper.hidden = true
  const el = h('.op-out', {}, form.el, h('.row', {}, views), help, stepper, answer.el)
  const run = () => (solved && !stepper.hidden ? move(1) : compute())
  const scroll = scrollSideways(el)
  return {
    el,
    render: compute,
    run,
    handleKey(key) {
      // Who has just chosen "Paso a paso" with the d-pad means the next table, not that button again.
      if (key.action !== 'enter' || !views.contains(document.activeElement)) return scroll(key)
      expectAnswer()
      run()
      return true
    },
    onHide: answer.cancel,
    menu: () => [
      optionsMenu('Simplex: método', METHODS, (method) => restart({ method })),
      {
        label: 'Fracciones ⇄ decimales',
        run: () => change({ display: settings.display === 'frac' ? 'dec' : 'frac' }),
      },
    ],
  }
}

function conclusion({ model, result }: Solved, display: Display) {
  const { status, message } = result
  const primal = 'pivots' in result ? result : undefined
  const yesOrNo = (flag: boolean) => (flag ? 'sí' : 'no')
  const { multiple, alternative } = primal?.optimum ?? {}
  const isPlain = status === 'optimal' && !multiple && !primal?.degenerate
  return [
    nxSummary(
      `Resultado: ${STATUS_LABELS[status]}`,
      optimumLines(model, result.optimum, display),
      primal && [
        ['Pivoteos', primal.pivots],
        ['Degenerado', yesOrNo(primal.degenerate)],
        ['Regla de Bland', yesOrNo(primal.blandUsed)],
        ['Óptimo', primal.optimum && (multiple ? 'múltiple' : 'único')],
      ],
    ),
    nxBox(isPlain ? 'ok' : status === 'optimal' || status === 'not-applicable' ? 'warn' : 'error', message),
    alternative &&
      nxBox(
        'help',
        `Otra solución óptima (entra ${alternative.entering}): ${assignments(model.vars, alternative.x, display).join(', ')}. Cualquier combinación convexa de ambas también es óptima.`,
      ),
  ]
}

const METHODS = optionsOf({ bigM: 'Gran M', twoPhase: 'Dos fases', dual: 'Simplex dual' })

const VIEWS = optionsOf({ all: 'Todas las tablas', step: 'Paso a paso' })

const FIELDS = [
  { key: 'method', label: 'Método', type: 'select', options: METHODS },
  {
    key: 'rule',
    label: 'Regla de entrada',
    type: 'select',
    size: 'mid',
    options: optionsOf({
      auto: 'Dantzig (Bland si hay degeneración)',
      dantzig: 'Dantzig (más negativo)',
      bland: 'Bland (menor índice)',
    }),
  },
  {
    key: 'display',
    label: 'Números',
    type: 'select',
    size: 'mid',
    options: optionsOf({ frac: 'Fracciones exactas', dec: 'Decimales' }),
  },
] as const

const HOW_TO_READ =
  'Fila «zⱼ − cⱼ»: la tabla es óptima cuando todos son ≥ 0. Columna pivote en azul, fila pivote resaltada y pivote en naranja.'
