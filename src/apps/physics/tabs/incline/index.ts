/*
 * Joins the settings, the model, the scene, the charts, the panel and the clock into the tab of
 * the inclined plane. A change to the data goes through `restart`, which solves the whole motion
 * anew and rewinds it. The clock only moves `t` forward, and the scene, the charts and the panel
 * look up the state for that time in the solution. `solution` is null when the model refuses the
 * data, so code that needs it checks for that first.
 */
import './style.css'
import { type InclineSolution, solveIncline } from '../../../../domain/physics/mechanics/incline.ts'
import { tgError, tgFill, tgNote } from '../../../../kit/frames/tool-parts.ts'
import type { ToolPlane } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { snapTo } from '../../kit/fields.ts'
import { defineTab, type Lab, simulationView, transportRow } from '../../kit/lab.ts'
import { toScreen } from '../../kit/painters/lines.ts'
import { createControls } from './controls.ts'
import { type Handle, handleAt, inclineBounds, layoutIncline, placeAlong } from './layout.ts'
import { createPanel } from './panel.ts'
import { drawInclineScene } from './scene.ts'
import { DEGREE, EXAMPLES, FIELDS, modelInput } from './settings.ts'
import { explainIncline } from './steps.ts'

/**
 * The callback reads `CHARTS`, a constant declared further down, so it has to run after the module
 * has finished loading.
 */
export default defineTab('plano inclinado', FIELDS, (lab) => {
  const { settings } = lab
  // The bounds are functions because they depend on one another's current values: the start lies
  // between the foot and the length of the slope, and μₖ never exceeds μₛ.
  lab.limit({
    L: () => [settings.s0, Infinity],
    s0: () => [0, settings.L],
    mus: () => [settings.muk, Infinity],
    muk: () => [0, settings.mus],
  })
  let solution: InclineSolution | null = null
  let t = 0

  const scene: ToolPlane = lab.plane<Handle>({
    label: 'Plano inclinado con un bloque',
    style: settings.style,
    axes: false,
    margin: 0.03,
    bounds: () => inclineBounds(layoutIncline(settings)),
    // Until the first `restart` there is no solution, so an early painting returns before it
    // reaches `clock`, which is declared further down.
    draw(ctx, vp, colors, { labels }) {
      if (!solution) return
      const moment = { t, ghosts: clock.running() && !lab.reducedMotion, handle: !clock.running() }
      drawInclineScene({ ctx, vp, colors, labels }, settings, solution, moment)
    },
    // Nothing can be grabbed while the animation runs. The test of `solution` comes first here
    // too.
    hit: (px, py, vp) =>
      solution && !clock.running()
        ? handleAt(vp, layoutIncline(settings), solution.estado(t).s, [px, py])
        : null,
    // Ends in `restart` and not `reshape`, since fitting the view during a drag would shift the
    // scene under the pointer.
    onDrag(handle, x, y) {
      if (handle === 'cima') tilt(lab, scene, x, y)
      else lab.assign({ s0: snapTo(FIELDS.s0, placeAlong(layoutIncline(settings), [x, y])) })
      restart()
    },
    // The fitting waits for the release, and happens only if the top has left the view at the
    // left, the right or above.
    onDragEnd(handle) {
      const [x, y] = toScreen(scene.vp, layoutIncline(settings).C)
      if (handle === 'cima' && (x < 0 || y < 0 || x > scene.vp.width)) scene.fit()
    },
  })
  const charts = CHARTS.map(({ of, label, ...series }) => ({ of, ...lab.chart({ label, series: [series] }) }))
  const steps = lab.steps(() => (solution ? explainIncline(solution) : []))
  const panel = createPanel(
    charts.map(({ el }) => el),
    steps.el,
  )
  /** In place of the scene when the model refuses the data. */
  const failure = scene.el.appendChild(h('.pi-failure'))
  const clock = lab.clock({
    // Time stops exactly at the end of the motion, which lets `render` recognise it and pause.
    step(dt) {
      if (solution) t = Math.min(t + dt, solution.tFin)
    },
    render() {
      show()
      if (!solution || t >= solution.tFin) clock.pause()
    },
    readouts,
    // Starting again from the end plays the motion from the beginning.
    onToggle(running) {
      if (running && solution && t >= solution.tFin) rewind()
      scene.redraw()
    },
  })

  function readouts() {
    if (solution) panel.showMoment(solution, t, settings.fuerza)
  }

  function show() {
    scene.redraw()
    const state = solution?.estado(t)
    if (state) for (const chart of charts) chart.push(t, [state[chart.of]])
  }

  // The time and the charts are reset before `show`, which adds a point to each chart; otherwise
  // the old curve would run on into the new one.
  function rewind() {
    t = 0
    for (const chart of charts) chart.clear()
    show()
    readouts()
  }

  // Solves with the current settings. A refusal leaves no solution and puts the message of the
  // error in place of the scene. The clock is not touched, so a running animation goes on from
  // zero with the new data.
  function restart() {
    try {
      solution = solveIncline(modelInput(settings))
      tgFill(failure)
    } catch (error) {
      solution = null
      tgFill(failure, tgError((error as Error).message))
    }
    // The panel and the steps read the solution, so they are refreshed after it is set, whether or
    // not it is null.
    panel.showSolution(solution)
    steps.refresh()
    rewind()
  }

  function reshape() {
    restart()
    scene.fit()
  }
  const controls = createControls(lab, { restart, reshape, redraw: scene.redraw })
  restart()

  return {
    ...simulationView({
      isCalculator: true,
      controls: controls.rows,
      scene: scene.el,
      transport: transportRow(clock, () => {
        clock.pause()
        rewind()
      }),
      output: [panel.el, lab.reducedMotion && tgNote(REDUCED_MOTION)],
    }),
    menu: () => [
      {
        label: 'Ejemplos',
        children: EXAMPLES.map(([label], index) => ({ label, run: () => controls.loadExample(index) })),
      },
    ],
  }
})

/** Points the slope at a place of the world. Its foot moves in the world, and the view follows to keep it still. */
function tilt(lab: Lab<typeof FIELDS>, { vp }: ToolPlane, x: number, y: number) {
  const before = layoutIncline(lab.settings).A
  // The angle from the foot to the pointer, in degrees: a pointer as far above the foot as to its
  // right gives 45°.
  lab.assign({ th: snapTo(FIELDS.th, Math.atan2(y - before[1], x - before[0]) / DEGREE) })
  const after = layoutIncline(lab.settings).A
  // If the foot moves 0.2 to the left, the centre of the view does too, so the foot keeps its
  // place on the screen.
  vp.cx += after[0] - before[0]
  vp.cy += after[1] - before[1]
}

/**
 * `of` is the field of the state that the chart follows. The rest, apart from the label, describes
 * its series.
 */
const CHARTS = [
  {
    of: 's',
    label: 'Posición sobre el plano frente al tiempo',
    name: 'x(t) (m, desde el pie)',
    tone: 'plot-1',
  },
  { of: 'v', label: 'Velocidad frente al tiempo', name: 'v(t) (m/s, + sube)', tone: 'plot-3' },
] as const

const REDUCED_MOTION =
  'Tienes activada la reducción de movimiento: la animación solo corre cuando pulsas «Iniciar» y sin estela.'
