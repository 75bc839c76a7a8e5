/*
 * Builds the Laplace tab, whose two modes, an initial value problem and a transfer function, share
 * one output and a set of planes. A change of text, mode or example ends in compute, which empties
 * the planes and starts solve or study according to `state.mode`. Each of those asks the engine
 * under an abort signal, then fills its planes and returns the summary and the steps.
 */
import { withGreekSigns } from '../../../../engines/tree/names.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { nxBox } from '../../../../kit/frames/numeric/numeric-parts.ts'
import {
  formAndFigure,
  type TgTab,
  tgButton,
  tgLatex,
  tgNote,
  tgNumerals,
  tgRow,
  tgSegmented,
} from '../../../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { controlsFor, examplesSelect, focusMenu } from '../../parts/controls.ts'
import { captioned, createOutput, odeFormat, odeSteps, odeWarnings } from '../../parts/output.ts'
import { createOdePlane } from '../../parts/plane.ts'
import { askEngine, laplaceReply, transferReply } from '../../replies.ts'
import type { OdeApi, OdeState } from '../../state.ts'
import { IVP_EXAMPLES, TRANSFER_EXAMPLES } from './examples.ts'
import { bodeFigure, frequencyResponse, polesFigure, responseFigure } from './figures.ts'

/**
 * The mode names are also the keys of `fields`, `menus` and `lists`, which lets showMode and the
 * focus menu look things up by mode. A new mode needs an entry in each.
 */
const MODES = optionsOf({ ivp: 'PVI por Laplace', tf: 'Función de transferencia' })
const BUSY = 'Calculando con el CAS…'

export function createLaplaceTab(api: OdeApi): TgTab {
  const { ctx } = api
  const state = api.state.lap
  const controls = controlsFor(state, api.persist)
  const time = createOdePlane('Respuesta en el tiempo', { letters: ['t', ''] })
  const poles = createOdePlane('Plano s: polos (×) y ceros (○)', { letters: ['Re', 'Im'] })
  const bode = createOdePlane('Diagrama de Bode (magnitud en dB)', { letters: ['log ω', 'dB'] })
  // This order is also the order in which the planes appear in the frame.
  const planes = [time, poles, bode]
  for (const { el } of planes) el.classList.add('ode-small')
  const output = createOutput(controls, planes)
  const fields = {
    ivp: controls.text('EDO en t con condiciones en t = 0 (u(t−a) escalón, delta(t−a) impulso)', 'expr', {
      onChange: compute,
    }),
    tf: controls.text('H(s) =', 'H', { onChange: compute }),
  }
  saidAs(fields.ivp, { name: 'EDO' })
  // An example sets the mode along with its text, because the tab's menu offers both lists
  // whichever mode is showing.
  const menus = {
    ivp: choicesMenu('Ejemplos (Laplace)', IVP_EXAMPLES, (expr) => change({ mode: 'ivp', expr })),
    tf: choicesMenu('Funciones de transferencia', TRANSFER_EXAMPLES, (H) => change({ mode: 'tf', H })),
  }
  const lists = { ivp: examplesSelect(menus.ivp), tf: examplesSelect(menus.tf) }
  const modes = unsaid(tgSegmented('Modo', MODES, state.mode, (mode) => change({ mode })))

  // The values are loaded first, since showMode and compute read the mode and the texts from
  // `state`.
  function change(values: Partial<OdeState['lap']>) {
    controls.load(values)
    showMode()
    compute()
  }

  function showMode() {
    // An example can change the mode without the switch being touched, so the switch is set from
    // `state`.
    modes.set(state.mode)
    for (const [mode] of MODES) fields[mode].hidden = lists[mode].hidden = mode !== state.mode
    // Only study draws a Bode diagram; in the other mode its plane would stay empty.
    bode.el.hidden = state.mode !== 'tf'
  }
  // Run once while building, so that a stored mode shows its own field before anything is
  // computed.
  showMode()

  function compute() {
    // All three planes are emptied before asking, including those the new mode does not fill.
    // Otherwise curves of the previous problem would stand beside a pending or refused one.
    for (const plane of planes) plane.update(null)
    if (state.mode === 'ivp') solve()
    else study()
  }

  function solve() {
    output.run(
      (signal) => askEngine(api, signal, { sub: 'laplace', expr: state.expr }, laplaceReply, state, 'last'),
      ({ data, steps, warnings }) => {
        const name = withGreekSigns(`${data.name}(${data.t})`)
        time.show(responseFigure(data.tmax, [[name, data.yJs]]), [data.t, ''])
        poles.show(polesFigure(data, data.polesOf))
        // Braces make LaTeX lower the whole subscript: x_12(t) becomes x_{12}(t), where without
        // them only the 1 would be lowered.
        const summary = [
          captioned(ctx, 'Solución', `${name.replace(/_(\w+)/, '_{$1}')}=${data.y}`),
          captioned(ctx, 'Transformada', `Y(s)=${data.Y}`),
          captioned(ctx, 'Función de transferencia (condiciones nulas)', `H(s)=\\frac{1}{P(s)}=${data.H}`),
          data.verify
            ? nxBox('ok', '✓ Verificada: cumple la EDO y las condiciones iniciales.')
            : nxBox('warn', 'No se pudo confirmar numéricamente.'),
        ]
        return [[...summary, ...odeWarnings(warnings), ...tgNumerals(state.expr)], odeSteps(ctx, steps)]
      },
      BUSY,
    )
  }

  function study() {
    output.run(
      (signal) => {
        // H(s) = 1/(s + 1) says what H is.
        const expr = state.H.replace(/^[^=]*=/, '')
        // Only what stood up to the first equals sign has been cut, and a text without one goes
        // whole. The key `lastH` differs from the `last` of solve, so each mode has its own.
        return askEngine(api, signal, { sub: 'transfer', expr }, transferReply, state, 'lastH')
      },
      ({ data, steps, warnings }) => {
        time.show(
          responseFigure(data.tmax, [
            ['impulso h(t)', data.impulseJs],
            ['escalón', data.stepJs],
          ]),
        )
        poles.show(polesFigure(data, 'H(s)'))
        bode.show(bodeFigure(data))
        // The phase is worked out here from the coefficients. For 1/(s^2 + 1) the denominator
        // vanishes at ω = 1, the phase is NaN, and the note says it is not defined.
        const { degrees } = frequencyResponse(data, 1)
        // A marginal system is neither a success nor a failure, so it gets a warning box. The
        // other verdicts carry `data-ok`, true for a stable system and false for the rest.
        const summary = [
          tgLatex(ctx, `H(s)=${data.H}`, true),
          data.stability === 'marginal'
            ? nxBox('warn', data.verdict)
            : h('p.verdict', { 'data-ok': String(data.stability === 'stable') }, data.verdict),
          captioned(ctx, 'Respuesta al impulso', `h(t)=${data.impulse}`),
          captioned(ctx, 'Respuesta al escalón', data.step),
        ]
        const phase = tgNote(
          `Fase en ω = 1: ${Number.isNaN(degrees) ? 'no está definida' : `${odeFormat(degrees, 4)}°`}`,
        )
        return [
          [...summary, ...odeWarnings(warnings), ...tgNumerals(state.H)],
          [phase, odeSteps(ctx, steps, false)],
        ]
      },
      BUSY,
    )
  }

  return {
    ...output.lifecycle(compute, fields.ivp),
    el: formAndFigure({
      form: [
        modes,
        fields.ivp,
        fields.tf,
        tgRow(tgButton('Resolver (enter)', compute, { primary: true }), lists.ivp, lists.tf),
      ],
      answer: output.answer,
      figure: planes.map(({ el }) => el),
      isResult: true,
      details: output.details,
    }),
    // The field to focus is looked up when asked for, as it depends on the mode at that moment.
    menu: () => [menus.ivp, menus.tf, ...focusMenu(() => fields[state.mode], time)],
  }
}
