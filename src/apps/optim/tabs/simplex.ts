/*
 * Lets the user solve a linear program by the simplex method and read its tables, all together or
 * one by one. The session keeps the solved problem and the current page, while the settings are
 * one object that the form, the menu and the buttons share and alter in place. A setting that
 * affects the calculation goes through restart, which solves again; one that affects just the
 * display goes through change, which redraws from the session. Both save the state before anything
 * is shown, and draw rebuilds the answer from whatever the session holds.
 */
import { optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { goTo } from '../../../kit/frames/focus.ts'
import { unsaid } from '../../../kit/frames/given.ts'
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
import { createSimplexSession, type Solved } from '../linear/simplex-session.ts'
import type { TableauStep } from '../linear/tableau.ts'
import type { Display } from '../linear/values.ts'
import type { OptimApi, OptimState } from '../state.ts'
import {
  assignments,
  caveats,
  createAnswer,
  givenModel,
  optimumLines,
  STATUS_LABELS,
  scrollSideways,
  stepCards,
} from './parts.ts'
import { tableauCard } from './tableau-card.ts'

export function createSimplexView({ state, persist, expectAnswer }: OptimApi): NxView {
  const settings = state.simplex
  const session = createSimplexSession(state)
  const answer = createAnswer()
  // The way numbers are written leaves the solution as it is, so that field needs a redraw alone;
  // the other fields ask for a new calculation.
  const form = nxForm(FIELDS, settings, (key) => (key === 'display' ? change({}) : restart({})))
  const views = unsaid(nxSegmented(VIEWS, settings.view, (view) => change({ view }), 'Modo de visualización'))
  const stepButton = (text: string, label: string, by: number) =>
    textButton(text, () => move(by), { 'aria-label': label })
  const previous = stepButton('◀ Anterior', 'Tabla anterior', -1)
  const next = stepButton('Siguiente ▶ (enter)', 'Tabla siguiente', 1)
  const [help, caption] = [h('.op-out'), h('span.note')]
  const stepper = h('.row', {}, previous, next, caption)

  // Without a solved problem the controls are hidden and the function stops early, leaving the
  // content of the answer untouched. An undefined `at` means that the tables are shown together,
  // so the stepper has no use.
  function draw() {
    const { tables, at, last } = session.page()
    const solved = session.solved()
    form.sync()
    views.set(settings.view)
    views.hidden = help.hidden = !solved
    stepper.hidden = at === undefined
    if (!solved) return
    const { model } = solved
    const z = model.objName
    // The minimum of z is the maximum of −z with its sign turned: a final row that ends in −12
    // means z = 12.
    const minimising = `Se minimiza ${z}: el simplex maximiza −${z} y la última fila da −${z}. `
    tgFill(help, caveats(model), nxBox('help', model.sense === 'min' && minimising, HOW_TO_READ))
    const card = (step: TableauStep, at: number) => tableauCard(step, at, settings.display)
    if (at === undefined)
      return tgFill(answer.el, conclusion(solved, settings.display), stepCards(tables, card))

    // Positions count from 0 and the caption from 1: `at` 2 with `last` 4 reads "Tabla 3 de 5". In
    // this view the first table of the page is the current one.
    caption.textContent = `Tabla ${at + 1} de ${last! + 1}`
    previous.disabled = at === 0
    next.disabled = at === last
    // The conclusion waits for the last table, so that walking through the steps does not give the
    // result away.
    tgFill(answer.el, card(tables[0]!, at), at === last && conclusion(solved, settings.display))
  }
  // Saves and redraws without solving. Fields that alter the calculation belong in restart, or the
  // tables shown would no longer match the settings.
  function change(fields: Partial<OptimState['simplex']>) {
    Object.assign(settings, fields)
    persist()
    draw()
  }
  // Moves the session first, then saves and redraws. If the button that was marked as walked is
  // disabled by the redraw, at either end of the tables, the focus goes to the opposite one,
  // because a disabled button cannot hold it.
  function move(by: number) {
    const walked = stepper.querySelector<HTMLButtonElement>('[data-walked]')
    session.move(by)
    change({})
    if (walked?.disabled) goTo(walked === next ? previous : next)
  }
  function compute() {
    form.sync()
    return answer.compute(
      session.solve,
      (found) => {
        // The session must take the result before the drawing, since draw reads its tables and
        // status from there.
        session.show(found)
        draw()
      },
      draw,
    )
  }
  // The step returns to 0 because another method or rule may give fewer tables, and an old
  // position could lie beyond the last.
  function restart(fields: Partial<OptimState['simplex']>) {
    Object.assign(settings, fields, { step: 0 })
    persist()
    compute()
  }

  // Nothing has been solved at this point; draw reveals these rows once there is a result to go
  // with them.
  views.hidden = stepper.hidden = true
  const el = h('.op-out', {}, givenModel(state), form.el, h('.row', {}, views), help, stepper, answer.el)
  // One action serves two ends: with a solution and the stepper in sight it goes to the next
  // table, otherwise it calculates.
  const run = () => (session.solved() && !stepper.hidden ? move(1) : compute())
  const scroll = scrollSideways(el)
  return {
    el,
    render: compute,
    run,
    // Takes over Enter while the focus lies within the choice of view; any other case is left to
    // the sideways scroll, whose answer is passed on.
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

/**
 * Gathers the closing boxes for a result. The pivot count, degeneracy and Bland rows appear just
 * for results that carry `pivots`; for the others `primal` is undefined and that part falls away.
 */
function conclusion({ model, result, obstacle }: Solved, display: Display) {
  const { status, message } = result
  const primal = 'pivots' in result ? result : undefined
  const yesOrNo = (flag: boolean) => (flag ? 'sí' : 'no')
  const { multiple, alternative } = primal?.optimum ?? {}
  // A unique, non-degenerate optimum gets the "ok" box. An optimum that is multiple or degenerate
  // gets "warn", as does a method that does not apply, and the remaining statuses get "error".
  const isPlain = status === 'optimal' && !multiple && !primal?.degenerate
  return [
    obstacle && nxBox('warn', `${obstacle} Se resuelve con dos fases.`),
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

/**
 * Must stand before FIELDS, which reads it while the module loads. The view function may stand
 * above both because it reads them when called.
 */
const METHODS = optionsOf({ bigM: 'Gran M', twoPhase: 'Dos fases', dual: 'Simplex dual' })

const VIEWS = optionsOf({ all: 'Todas las tablas', step: 'Paso a paso' })

/**
 * Each key names a property of the simplex settings, and the form's callback singles out `display`
 * by that name.
 */
const FIELDS = [
  { key: 'method', label: 'Método', type: 'select', options: METHODS },
  {
    key: 'rule',
    label: 'Regla de entrada',
    // The answer says whether it was that of Bland.
    said: false,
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
    said: false,
    type: 'select',
    size: 'mid',
    options: optionsOf({ frac: 'Fracciones exactas', dec: 'Decimales' }),
  },
] as const

/**
 * The sign rule fits a maximised objective, which is why a minimised one is worked as the maximum
 * of its negative.
 */
const HOW_TO_READ =
  'Fila «zⱼ − cⱼ»: la tabla es óptima cuando todos son ≥ 0. Columna pivote en azul, fila pivote resaltada y pivote en naranja.'
