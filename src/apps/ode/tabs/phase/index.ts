import { runInSlices } from '../../../../engines/slices.ts'
import { readTogether } from '../../../../engines/tree/one-writer.ts'
import { heading } from '../../../../kit/frames/controls.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { nxBox } from '../../../../kit/frames/numeric/numeric-parts.ts'
import {
  formAndFigure,
  type TgTab,
  tgButton,
  tgLatex,
  tgNote,
  tgRow,
} from '../../../../kit/frames/tool-frame.ts'
import { writtenMath } from '../../../../kit/frames/written-math.ts'
import { choicesMenu } from '../../../../kit/menu.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { findBeyond, findEquilibria } from '../../analysis/equilibria.ts'
import { classifyEquilibrium, jacobian2d } from '../../analysis/linearization.ts'
import type { Point } from '../../analysis/tracers.ts'
import { controlsFor, examplesSelect, focusMenu, pointField } from '../../parts/controls.ts'
import { answerBelow, createOutput, numberLatex, odeFormat } from '../../parts/output.ts'
import { createOdePlane } from '../../parts/plane.ts'
import { readerOf } from '../../parts/reading.ts'
import { type OdeApi, odeSchema } from '../../state.ts'
import { PHASE_EXAMPLES } from './examples.ts'
import { type Equilibrium, phaseFigure, type System, timeFigure } from './figures.ts'

export function createPhaseTab(api: OdeApi): TgTab {
  const state = api.state.phase
  const controls = controlsFor(state, api.persist)
  const plane = createOdePlane('Plano de fase', {
    sketch: { section: state, persist: api.persist, onSeeds: redraw },
  })
  const times = createOdePlane('Series temporales x(t) e y(t)', { letters: ['t', ''] })
  times.el.classList.add('ode-small')
  const output = createOutput(controls, [plane, times])
  const f = controls.text('x′ = f(x, y) =', 'f', { size: 'half', onChange: analyse })
  const g = controls.text('y′ = g(x, y) =', 'g', { size: 'half', onChange: analyse })
  unsaid(f)
  unsaid(g)
  const examples = choicesMenu('Ejemplos (Fase)', PHASE_EXAMPLES, ({ f, g, box }) => {
    controls.load({ f, g, box: [...box], seeds: [], view: null })
    frame()
    analyse()
  })
  let system: System | null = null
  const frame = () => plane.show({ bounds: state.box, legend: [] })
  frame()
  times.el.hidden = !state.time

  function analyse() {
    system = null
    const given = [odeSchema.defaults().phase, ...PHASE_EXAMPLES.map(([, example]) => example)]
    const { written, notes } = readTogether({ f: state.f, g: state.g }, given)
    const read = readerOf(state, written)
    output.run(
      async (signal): Promise<System> => {
        const sides = [
          read.slope('f', ['t', 'x'], ['x', 'y']).fn,
          read.slope('g', ['t', 'y'], ['x', 'y']).fn,
        ] as const
        const window = plane.window()
        const { points, onCurves } = await runInSlices(findEquilibria(...sides, window), signal)
        const equilibria = points.map((point) => {
          const jacobian = jacobian2d(...sides, point, Math.min(window[1] - window[0], window[3] - window[2]))
          return { point, jacobian, ...classifyEquilibrium(jacobian) }
        })
        const beyond = await runInSlices(findBeyond(...sides, window), signal)
        return { f: sides[0], g: sides[1], equilibria, onCurves, beyond }
      },
      (found) => {
        system = found
        redraw()
        const note = PHASE_EXAMPLES.find(([, { f, g }]) => f === state.f && g === state.g)?.[1].note
        return [[note && tgNote(note), ...notes.map(tgNote)], describe(api.ctx, found)]
      },
    )
  }

  function redraw() {
    times.el.hidden = !state.time
    if (!system) return
    plane.update(phaseFigure(state, system))
    if (state.time) times.show(timeFigure(system, state.seeds.at(-1)))
  }

  return {
    ...output.lifecycle(analyse),
    answer: plane.drawing,
    el: formAndFigure({
      form: [
        tgRow(f, g),
        tgRow(examplesSelect(examples), tgButton('Analizar (enter)', analyse, { primary: true })),
      ],
      answer: output.answer,
      figure: plane.el,
      details: [
        tgRow(
          controls.check('Campo', 'showField', plane.redraw),
          controls.check('Nulclinas', 'showNull', redraw),
          controls.check('Direcciones propias', 'showEig', plane.redraw),
        ),
        tgRow(
          pointField((point) => plane.setSeeds([...state.seeds, point])),
          tgButton('Borrar trayectorias', () => plane.setSeeds([])),
        ),
        controls.check('x(t), y(t) de la última trayectoria', 'time', redraw),
        times.el,
        answerBelow(output.details, { 'x′': () => state.f, 'y′': () => state.g }),
      ],
    }),
    menu: () => [examples, ...focusMenu(() => f, plane)],
  }
}

const MOST_CARDS = 24

function describe(ctx: AppContext, { equilibria, onCurves: [onCurve], beyond }: System) {
  const curve =
    onCurve &&
    nxBox(
      'warn',
      `Hay equilibrios no aislados: forman una curva (o una región) que pasa por ${pointText(onCurve)}. En ellos Δ = 0, y la linealización no decide.`,
    )
  const outside =
    beyond &&
    tgNote(`Fuera de la ventana hay equilibrios, como ${pointText(beyond)}: aleja la vista y pulsa Analizar.`)
  if (!equilibria.length) {
    const none = tgNote('No hay equilibrios en la ventana visible (muévela o haz zoom y pulsa Analizar).')
    return [curve ?? none, outside]
  }
  return [
    heading(`Equilibrios (${equilibria.length}) y linealización`),
    curve,
    outside,
    ...equilibria.slice(0, MOST_CARDS).map((equilibrium) => card(ctx, equilibrium)),
    equilibria.length > MOST_CARDS &&
      tgNote(`Se detallan los ${MOST_CARDS} primeros, y puede haber más: acerca la vista y pulsa Analizar.`),
    tgNote(
      'Linealización: cerca de un equilibrio hiperbólico (sin autovalores de parte real nula) el sistema se comporta como X′ = J·X (Hartman-Grobman).',
    ),
  ]
}

function card(ctx: AppContext, { point, jacobian, name, detail, stability, eig }: Equilibrium) {
  const matrix = jacobian.map((row) => row.map((entry) => numberLatex(entry)).join(' & ')).join(' \\\\ ')
  const [tr, det, disc] = [eig.tr, eig.det, eig.disc].map((value) => numberLatex(value))
  const values = eig.values.map(complexText)
  return h(
    stability === 'indeterminada' ? '.verdict.nx-warn.ode-stack' : '.verdict.ode-stack',
    { 'data-ok': stability !== 'indeterminada' && String(stability !== 'inestable') },
    h('b', {}, writtenMath(`${pointText(point)}: ${name}`)),
    h(
      'p',
      {},
      tgLatex(
        ctx,
        String.raw`J=\begin{pmatrix}${matrix}\end{pmatrix},\ \tau=${tr},\ \Delta=${det},\ \tau^2-4\Delta=${disc}`,
      ),
    ),
    h('p', {}, writtenMath(`λ = ${values.join(',  ')}. ${detail}`)),
  )
}

/** 2, −3i or 1 + i. */
function complexText({ re, im }: { re: number; im: number }): string {
  if (!im) return odeFormat(re, 5)
  const [sign, size] = [im < 0 ? '−' : '+', odeFormat(Math.abs(im), 5)]
  const turn = `${size === '1' ? '' : size}i`
  return re ? `${odeFormat(re, 5)} ${sign} ${turn}` : sign.replace('+', '') + turn
}

const pointText = ([x, y]: Point) => `(${odeFormat(x, 5)}, ${odeFormat(y, 5)})`
