/*
 * Runs the tab: one scene, one clock and one current law, which is replaced whenever a setting it
 * has captured changes. The clock moves the time forward at the law's own pace, then the scene and
 * the results are brought up to it; dragging P sets the time directly. The callbacks look up the
 * law when they run, so they follow each replacement. None of them may run before the first
 * changeLaw has set it.
 */
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { formatFixed } from '../../kit/format.ts'
import './style.css'
import { orbitPeriod, orbitStateAt, phaseTowards } from '../../../../domain/physics/mechanics/orbit.ts'
import { tgExamples, tgFill, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { nearestNamedPoint } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { enterField } from '../../../../shell/writing/field.ts'
import { defineTab, type Lab, simulationView, transportRow } from '../../kit/lab.ts'
import { firstLaw } from './first-law.ts'
import type { Law } from './law.ts'
import { createPeriodsPanel } from './periods.ts'
import { secondLaw } from './second-law.ts'
import { chosenBody, FIELDS, formatOrbitNumber } from './settings.ts'
import { drawSky, nightColors } from './sky.ts'
import { thirdLaw } from './third-law.ts'

const LAWS = { l1: firstLaw, l2: secondLaw, l3: thirdLaw }

export default defineTab('leyes de Kepler', FIELDS, (lab) => {
  const { settings } = lab
  let law: Law
  /** Orbits since the perihelion; in the third law, years since 2000. */
  let time = 0
  // Seconds of running clock, kept apart from `time` so that the stars ignore the law's pace and
  // the dragging of P.
  let twinkle = 0

  const scene = lab.plane<'P'>({
    label: 'Leyes de Kepler: órbitas alrededor del Sol',
    style: settings.style,
    axes: false,
    margin: 0.04,
    // A function, because the bounds belong to whichever law is current.
    bounds: () => law.bounds,
    draw(ctx, vp, colors, { labels, grid, width }) {
      const sheet = { ctx, vp, colors: nightColors(colors), labels }
      // The clock is created further down, so the plane must not draw before this setup has got
      // that far.
      const isMoving = clock.running()
      const sky = {
        rings: grid,
        sunRadius: settings.law === 'l3' ? 7 : 10,
        twinkle: isMoving && !lab.reducedMotion ? twinkle : null,
      }
      drawSky(sheet, sky, () => law.draw(sheet, time, width, isMoving))
    },
    hit(px, py, vp) {
      const { a, e } = settings
      // Here `time` counts orbits, while orbitStateAt wants years, hence the factor. In the third
      // law `time` means something else, but the point is then discarded.
      const P = orbitStateAt(a, e, time * orbitPeriod(a)).pos
      return settings.law === 'l1' ? nearestNamedPoint(vp, { P }, px, py, 22) : null
    },
    onDrag(_, x, y) {
      // The pointer need not be on the orbit: its position is turned into a phase, and whole
      // orbits already counted are dropped.
      time = phaseTowards(settings.a, settings.e, [x, y])
      readouts()
    },
  })
  const [results, extra] = [h('.tg-out'), h('.kp-extra')]
  const readouts = () => law.read(time)
  const clock = lab.clock({
    step(dt) {
      twinkle += dt
      // At a pace of 1/8, a frame of 0.016 s adds 0.002 orbits.
      time += dt * law.pace
    },
    render: scene.redraw,
    readouts,
    onToggle: scene.redraw,
  })

  // Keeps the time, so the body stays at the same phase while its orbit changes.
  function rebuild() {
    law = LAWS[settings.law](settings, lab.ctx)
    tgFill(results, law.results)
    readouts()
    scene.redraw()
  }

  // The new law must come first, since the fit depends on its bounds.
  function reshape() {
    rebuild()
    scene.fit()
  }

  function restart() {
    // At zero the body would lie on the long axis and both threads flat along it. Starting at 0.12
    // of an orbit opens the triangle.
    time = settings.law === 'l1' ? 0.12 : 0
    rebuild()
  }

  function changeLaw() {
    // The periods panel is built on the first visit to the third law and then kept, with its plot
    // and its calculator.
    if (settings.law === 'l3' && !extra.hasChildNodes()) extra.append(createPeriodsPanel(lab))
    // The time has to start again, because its unit differs between the laws.
    restart()
    scene.fit()
  }
  changeLaw()

  const openCalculator = () => enterField(extra.querySelector<HTMLInputElement>('input[type=text]')!)

  return {
    ...simulationView({
      isCalculator: true,
      controls: [
        tgRow(unsaid(lab.segmented('law', 'Ley de Kepler', changeLaw))),
        ...createControls(lab, { rebuild, reshape, redraw: scene.redraw, openCalculator }),
      ],
      scene: scene.el,
      transport: transportRow(clock, restart),
      output: [results, lab.showWhen(() => settings.law === 'l3', extra)],
    }),
    menu: () => [lab.choices('law', 'Ley de Kepler', changeLaw)],
  }
})

/**
 * The callback depends on where a setting is used. Those looked up while drawing need a redraw,
 * the number of sectors is captured by the law and needs a rebuild, and whatever may alter the
 * bounds needs a reshape.
 */
function createControls(
  lab: Lab<typeof FIELDS>,
  {
    rebuild,
    reshape,
    redraw,
    openCalculator,
  }: Record<'rebuild' | 'reshape' | 'redraw' | 'openCalculator', () => void>,
) {
  const { settings } = lab
  function chooseBody() {
    // With no known body chosen, a and e keep their present values.
    const { a, e } = chosenBody(settings) ?? settings
    lab.assign({ a, e })
    reshape()
  }
  function customise() {
    // Once a slider moves, the orbit is no longer that of the named body, so the choice changes
    // too.
    lab.assign({ body: 'otro' })
    reshape()
  }
  return [
    lab.showWhen(
      () => settings.law !== 'l3',
      tgRow(
        unsaid(lab.select('body', 'Cuerpo', chooseBody)),
        lab.slider('a', 'a (UA)', customise, formatOrbitNumber),
        lab.slider('e', 'e', customise, (e) => formatFixed(e, 3)),
      ),
    ),
    lab.showWhen(
      () => settings.law === 'l1',
      tgRow(lab.checkbox('build', 'Construcción del jardinero: r₁ + r₂ = 2a', redraw)),
    ),
    lab.showWhen(
      () => settings.law === 'l2',
      tgRow(
        saidAs(lab.slider('sectors', 'sectores N', rebuild), { name: 'N' }),
        lab.checkbox('vecs', 'Radio vector y velocidad', redraw),
      ),
    ),
    lab.showWhen(
      () => settings.law === 'l3',
      tgRow(
        unsaid(lab.segmented('group', 'Planetas', reshape)),
        tgExamples([{ label: 'Calculadora de periodos', run: openCalculator }], 'Ir a'),
      ),
    ),
    lab.reducedMotion &&
      tgNote('Movimiento reducido: la animación solo corre cuando pulsas ▶ y las estrellas no titilan.'),
  ]
}
