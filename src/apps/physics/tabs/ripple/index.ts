/*
 * Connects the two-source ripple tank to its controls, its clock and its explanations. Sliders,
 * presets, dragging and arrow keys lead to `apply`, which stores the change, clears the screen and
 * rewrites the texts that depend on it. The separation is not a setting of its own: it is measured
 * from the positions of the sources, and its slider is made to follow them. The run and the tank
 * share the same settings object, so it is sanitized before either is created.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import './style.css'
import {
  tgButton,
  tgExamples,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgSlider,
  tgTable,
} from '../../../../kit/frames/tool-parts.ts'
import { ARROWS } from '../../../../kit/keys.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab, simulationView, transportRow } from '../../kit/lab.ts'
import { setText } from '../../kit/readouts.ts'
import { startRun } from './run.ts'
import {
  FIELDS,
  moveSource,
  phaseDegrees,
  placeUpright,
  RipplePresets,
  type RippleTankState,
  SOURCES,
  type SourceKey,
  sanitizeRippleState,
  separation,
  setSeparation,
} from './settings.ts'
import { createRippleTankView } from './tank.ts'
import { cardsOf, cm, describeProbe, fringeTable, rippleSteps, viewNote } from './texts.ts'

export default defineTab('ondas › cubeta de ondas', FIELDS, (lab) => {
  const { settings } = lab
  sanitizeRippleState(settings)
  const run = startRun(settings)
  // Dragging and the arrow keys share this path, so `moveSource` decides in both cases where the
  // source ends up.
  const move = (key: SourceKey, x: number, y: number) => apply(moveSource(settings, key, [x, y]))
  const tank = createRippleTankView(lab, run, { onMueve: move, onLectura: writeReading })
  const [reading, cards, note, fringes] = [h('p.rp-reading'), h('.rp-cards'), tgNote(''), h('div')]
  const fringeSection = tgSection('Máximos en la pantalla (x = 32 cm)', fringes)
  // The fringe table is rewritten along with the worked steps, so one `steps.refresh()` brings
  // both up to date.
  const steps = lab.steps(() => {
    writeFringes()
    return rippleSteps(settings)
  })
  const clock = lab.clock({
    step: run.step,
    render: tank.pinta,
    playLabel: 'Seguir',
    autoplay: true,
    scene: tank.canvas,
  })

  // Runs both when the tank reports a reading and after each change of settings, because a probe
  // that stays in place gets a new path difference once the wavelength or a source changes.
  function writeReading() {
    const probe = tank.probe()
    if (!probe)
      return tgFill(
        reading,
        h('b', {}, 'Pasa el dedo o el ratón '),
        'por la cubeta para leer la diferencia de camino.',
      )
    const { paths, kind, verdict } = describeProbe(settings, probe)
    tgFill(reading, paths, h('b', { dataset: { kind } }, verdict))
  }
  function writeFringes() {
    const { headers, rows, note } = fringeTable(settings)
    // With no rows to list, the section is hidden as a whole instead of showing an empty table.
    fringeSection.hidden = !rows.length
    // They stay where somebody has dragged them.
    const places = SOURCES.map(
      (key, at) => `F${'₁₂'[at]} en (${settings[key].map((value) => cm(value)).join('; ')}) cm`,
    )
    tgFill(fringes, tgNote(`Con ${places.join(' y ')}.`), tgTable(headers, rows), tgNote(note))
  }
  // Clears the run's screen before asking the tank to repaint, so that the new frame starts from
  // the cleared one.
  function wipe() {
    run.borraPantalla()
    tank.pide()
  }

  // Storing comes first, as everything after it reads the settings. Called without changes it
  // still refreshes the view, which is how the first drawing is made.
  function apply(changes: Partial<RippleTankState> = {}) {
    lab.assign(changes)
    // The `int` view has nothing to play, so the button is disabled and the clock is held under
    // the name `view`; choosing another view releases that hold.
    clock.playBtn.disabled = settings.vista === 'int'
    clock.hold('view', clock.playBtn.disabled)
    wipe()
    tank.canvas.ariaLabel = `Cubeta de ondas con dos fuentes: λ ${cm(settings.lam)} cm, separación ${cm(separation(settings))} cm, desfase ${phaseDegrees(settings)}°, ${settings.coh ? 'coherentes' : 'incoherentes'}. Arrastra F₁ o F₂; con el teclado, flechas mueven la fuente activa.`
    tgFill(
      cards,
      cardsOf(settings).map(([label, value, detail, tone]) =>
        h(
          'div',
          { style: `border-top-color: var(--${tone})` },
          h('small', {}, label),
          h('b', {}, value),
          h('small', {}, detail),
        ),
      ),
    )
    setText(note, viewNote(settings))
    writeReading()
    steps.refresh()
  }

  const length = (value: number) => `${cm(value)} cm`
  // The remainder makes a full turn count as none: 90° gives π/2, while 360° gives 0, the same
  // phase.
  const radians = (degrees: number) => ((degrees % 360) * Math.PI) / 180
  /** The walls may be nearer than that. */
  function separate(a: number) {
    // The request may fall short, so the distance really reached is measured afterwards. If 22 is
    // asked for and the sources end 18 apart, the slider is set back to 18; the margin of 1e-9
    // ignores rounding.
    apply(setSeparation(settings, a))
    const reached = separation(settings)
    if (a - reached > 1e-9) gap.set(reached, a)
  }
  const gap = tgSlider('Separación a', 1, 0.5, 22, 0.1, separate, length)
  const lead = tgSlider(
    'Fase Δφ (F₂ adelantada)',
    phaseDegrees(settings),
    0,
    360,
    5,
    (degrees) => apply({ fase: radians(degrees) }),
    (degrees) => `${formatDecimal(degrees)}°`,
  )
  // Dragging a source or pressing an arrow changes the distance without touching this slider, so
  // it has to be updated from the positions.
  lab.watch(() => gap.set(separation(settings)))
  const presets = RipplePresets.map(([label, { lam, grados, a }]) => ({
    label,
    // Sets coherence and turns the amplitude decay off as well as the three listed values, so that
    // a preset looks the same whatever was chosen before. The phase slider is moved by hand, since
    // the setting behind it is in radians.
    run() {
      lead.set(grados)
      apply({ lam, fase: radians(grados), coh: true, atenua: false, ...placeUpright(a) })
    },
  }))
  // Fills the cards, the note and the reading for the first time. It has to come after the clock,
  // the steps and the sliders, which are constants that cannot be read before their lines have
  // run.
  apply()

  // Controls that affect the waves go through `apply` and so clear the screen; the nodal lines are
  // just an overlay and ask for a repaint.
  return {
    ...simulationView({
      controls: [
        h(
          '.row.rp-sliders',
          {},
          saidAs(lab.slider('lam', 'Longitud de onda λ', apply, length), { name: 'λ' }),
          saidAs(gap, { name: 'a' }),
          saidAs(lead, { name: 'Δφ' }),
        ),
        tgRow(
          lab.checkbox('coh', 'Coherentes', apply),
          lab.checkbox('lineas', 'Nodales y ventrales', tank.pide),
          lab.checkbox('atenua', 'Amplitud con caída 1/√r', apply),
          unsaid(lab.segmented('vista', 'Vista', apply)),
        ),
        tgExamples(presets, 'Montajes de partida'),
        tgRow(tgButton('Fuentes en vertical', () => apply(placeUpright(separation(settings))))),
      ],
      scene: h('.rp-view.drawing', {}, tank.canvas),
      transport: transportRow(clock, tgButton('Borrar pantalla', wipe)),
      output: [reading, cards, note, tgNote(HOW_TO), steps.el, fringeSection],
    }),
    menu: () => [{ label: 'Montajes', children: presets }],
    handleKey({ action = '' }) {
      const way = ARROWS[action]
      // Arrows count only while the canvas has the focus, so that they keep their usual work in
      // sliders and text fields.
      if (!way || document.activeElement !== tank.canvas) return false
      const [x, y] = settings[settings.activa]
      // One press moves the active source by 0.2 cm. The y axis points up while `down` is positive
      // downwards, hence the minus: pressing down at y = 3 gives 2.8.
      move(settings.activa, x + 0.2 * way.right, y - 0.2 * way.down)
      return true
    },
  }
})

const HOW_TO =
  'Arrastra F₁ o F₂ para moverlas o separarlas (con el teclado: enfoca la cubeta y usa las flechas; tab cambia de pestaña). El número de cada línea es su orden: Δr/λ + Δφ/2π.'
