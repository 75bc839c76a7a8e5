/*
 * Assembles the tab: controls, the animated bench, the screen, two plots and the written results,
 * all reading one settings object. A change of a setting reaches them through `redraw`, or through
 * `refit` when the plots must also take a new range. The intensity plot drives the screen, which
 * is painted during the plot's own drawing and reads its view. The clock matters to the two-slit
 * case alone and is held in the others.
 */
import './style.css'
import { lupaRange } from '../../../../domain/physics/diffraction/orders.ts'
import { diffractionHalfRange, hasSlits } from '../../../../domain/physics/diffraction/setup.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgButton, tgFill, tgNote, tgRow, tgTable } from '../../../../kit/frames/tool-parts.ts'
import type { ToolPlane } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab, type Lab, simulationView, type TabView, transportRow } from '../../kit/lab.ts'
import { createSetupView } from './bench/index.ts'
import { createControls } from './controls.ts'
import { drawIntensity, drawMagnifier } from './graph.ts'
import { reportOf } from './report.ts'
import { createScreenView } from './screen.ts'
import { FIELDS, withDiameter } from './settings.ts'

export default defineTab('difracción e interferencia', FIELDS, diffraction, withDiameter)

function diffraction(lab: Lab<typeof FIELDS>): TabView {
  const { settings: state } = lab
  // Slits that are wider than their spacing would overlap. Between two there is 1 µm, or a fifth of a fine grating's period.
  const widest = () => (hasSlits(state) ? Math.max(state.d - 1, 0.8 * state.d) : Infinity)
  // The two limits are inverses of each other. With d = 10, `a` may reach 9; with d = 2 it may
  // reach 1.6, and a = 1.6 in turn asks for d ≥ 2. Cases without several slits are unbounded.
  lab.limit({
    a: () => [0, widest()],
    d: () => [hasSlits(state) ? Math.min(state.a + 1, state.a / 0.8) : 0, Infinity],
  })
  const isYoung = () => state.mode === 'young'
  let time = 0

  const results = h('.df-results', { 'aria-live': 'polite' })
  // Filling the results is a side effect of working out the steps, so one refresh updates both
  // from the same report.
  const steps = lab.steps(() => {
    const { headline, headers, rows, notes, steps } = reportOf(state)
    tgFill(results, h('p.tg-big', {}, headline), tgTable(headers, rows), notes.map(tgNote))
    return steps
  })
  // The bench gets a function for the time, as the number itself changes with every tick.
  const bench = createSetupView(lab, () => time, steps.refresh)
  // `graph` is declared in the next statement and its drawing uses `screen` in turn. Passing a
  // function breaks the circle, provided nothing calls it before `graph` exists.
  const screen = createScreenView(lab, () => graph.vp)
  const graph: ToolPlane = lab.plane({
    label: 'Intensidad relativa en la pantalla',
    style: state.style,
    equal: false,
    fewTools: true,
    margin: 0.01,
    letters: ['', 'I/I₀'],
    bounds: () => [-diffractionHalfRange(state), diffractionHalfRange(state), -0.22, 1.16],
    draw: (ctx, vp, colors, { labels, width }) =>
      drawIntensity({ ctx, vp, colors, labels }, state, screen.paint().cols, width),
  })
  const magnifier = lab.plane({
    label: 'Lupa del espectrómetro: el par de líneas más juntas',
    style: state.lstyle,
    equal: false,
    fewTools: true,
    margin: 0.01,
    letters: ['', ''],
    // The fallback gives the plane a valid range when the chosen order does not exist.
    bounds: () => [...(lupaRange(state) ?? ([-1, 1] as const)), -0.22, 1.12],
    draw: (ctx, vp, colors, { labels, width }) => drawMagnifier({ ctx, vp, colors, labels }, state, width),
  })
  const clock = lab.clock({
    autoplay: true,
    scene: bench.el,
    step(dt) {
      time += dt
    },
    render: bench.redraw,
  })
  // Must run whenever the mode changes, and once now, because the tab may open in a case without
  // waves.
  const runWaves = () => clock.hold('mode', !isYoung())
  runWaves()

  // The screen is absent from this list because drawing `graph` already paints it.
  function redraw() {
    graph.redraw()
    magnifier.redraw()
    bench.redraw()
    steps.refresh()
  }
  // The ranges come first, so that `redraw` samples the curves over the new ones.
  function refit() {
    graph.fit()
    magnifier.fit()
    redraw()
  }
  function enterMode() {
    runWaves()
    refit()
  }
  steps.refresh()

  // A tenth of a fringe.
  const nudge = (label: string, title: string, side: number) =>
    tgButton(label, () => bench.placeP(state.yP + (side * state.nm * state.L) / (10 * state.d)), { title })
  const youngRow = transportRow(
    clock,
    nudge('P ↑', 'Subir P', 1),
    nudge('P ↓', 'Bajar P', -1),
    tgButton('P al centro', () => bench.placeP(0)),
  )
  const legend = h(
    '.legend.df-legend',
    {},
    LEGEND.map(([shape, name]) => h('span', {}, h('i', { dataset: { shape } }), name)),
  )

  return {
    ...simulationView({
      isCalculator: true,
      controls: [
        h('.df-modes', {}, tgRow(unsaid(lab.segmented('mode', 'Caso', enterMode)))),
        ...createControls(lab, refit, redraw),
      ],
      scene: h(
        '.df-view',
        {},
        bench.el,
        lab.showWhen(isYoung, youngRow),
        screen.el,
        graph.el,
        lab.showWhen(() => hasSlits(state), legend),
        lab.showWhen(() => state.mode === 'spectro', magnifier.el),
      ),
      output: [results, steps.el, tgNote(SHARED_AXIS)],
    }),
    // In the two-slit case this action starts or stops the waves; elsewhere there is nothing to
    // run and it just draws again.
    compute: () => (isYoung() ? clock.toggle() : redraw()),
    // Goes through `enterMode` like the buttons, so the clock and the ranges follow a change made
    // from the menu.
    menu: () => [lab.choices('mode', 'Caso', enterMode)],
  }
}

const LEGEND = [
  ['line', 'I(y) total'],
  ['dashes', 'envolvente de una rendija'],
  ['dot', 'máximo (m)'],
  ['ring', 'orden ausente'],
] as const
const SHARED_AXIS =
  'La pantalla, la curva y la regla comparten el eje: acerca o mueve la gráfica y la pantalla la sigue (en 2D, con la misma escala en vertical). El montaje es un esquema: la escala vertical está exagerada.'
