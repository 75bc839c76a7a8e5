/*
 * Converts a temperature between four scales and shows it in fields, a slider, a written answer,
 * steps and drawn thermometers. The settings keep it in Celsius together with the scale it was
 * given in. Fields, slider, examples and reference points lead to `setTemperature`, which stores
 * the value and calls `show` to bring the display up to date. A refused entry leaves the stored
 * temperature alone but hides the results until the next `show`. The thermometers run on their own
 * clock and glide towards the stored value.
 */
import { typedNumber } from '../../kit/format.ts'
import './style.css'
import {
  ABSOLUTE_ZERO,
  convertToCelsius,
  HOTTEST,
  readTemperatureEntry,
  SCALE_IDS,
  type ScaleId,
  TemperatureScales,
} from '../../../../domain/physics/heat/temperature.ts'
import { clearFaults, markFault } from '../../../../kit/frames/answer.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import {
  tgExamples,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgSlider,
  tgTextField,
} from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab, type Lab, simulationView } from '../../kit/lab.ts'
import { wrappedTable } from '../../kit/readouts.ts'
import { createStage } from '../../kit/stage/stage.ts'
import { numberIn, REFERENCE_POINTS, readingIn, roundedIn } from './readings.ts'
import { conversionSteps } from './steps.ts'
import { drawThermometers, levelsFor } from './thermometers.ts'

const FIELDS = {
  c: saved.between(25, ABSOLUTE_ZERO, HOTTEST),
  /** The scale in which it was last given, and the text if it was typed. */
  src: saved.choice(SCALE_IDS),
  val: saved.nullable(''),
  rankine: false,
}

export default defineTab('temperatura y termómetros', FIELDS, (lab) => {
  const { settings } = lab
  const thermometers = createThermometers(lab)
  const [message, readings] = [h('div'), h('.ph-report', { 'aria-live': 'polite' })]
  const steps = lab.steps(() => conversionSteps(settings.c, settings.src))
  const working = tgSection('Pasos', steps.el)
  // Whole positions map to whole degrees except the first: 0 would be −274 and is held at −273.15,
  // 1 is −273 and 1000 is 726 °C.
  const slide = (position: number) => setTemperature(sliderToCelsius(position), 'C')
  const slider = unsaid(
    tgSlider(
      'Temperatura',
      0,
      0,
      1000,
      1,
      slide,
      (position) => readingIn('C', sliderToCelsius(position), 2),
      (celsius) => celsius + 274,
    ),
  )
  const fields = SCALE_IDS.map((scale) => {
    const { name, symbol } = TemperatureScales[scale]
    const el = tgTextField(`${name} (${symbol})`, '', (text) => enter(scale, text), {
      w: '96px',
      title: `Temperatura en ${name}`,
    })
    // The answer shows the temperature in each scale.
    return { scale, el: unsaid(el) }
  })
  const fieldRow = tgRow(
    fields.map(({ el }) => el),
    lab.checkbox('rankine', 'Termómetro Rankine', thermometers.glide),
  )

  /** False when it is refused: the temperature stays. */
  function enter(field: ScaleId, text: string) {
    // A rounded reading that was only confirmed is no new temperature.
    if (field !== settings.src && text === fieldText(field)) return show()
    try {
      const { c, scale } = readTemperatureEntry(text, field)
      // The typed text is kept only for the field of its own scale. "300K" in the Celsius field
      // stores 26.85 °C with Kelvin as the source and no text, so both fields then show computed
      // numbers.
      setTemperature(c, scale, scale === field ? text : null)
      if (scale === field) return undefined
      const note = `Escribiste «${text}» en la casilla de ${TemperatureScales[field].name}: manda la escala escrita, ${readingIn(scale, c)} = ${readingIn('C', c)}.`
      // This has to come after `setTemperature`, because `show` empties the message.
      tgFill(message, tgNote(note))
    } catch (error) {
      // The old mark and note go first, so that a single field is marked as wrong. The settings
      // have not been touched at this point.
      clearFaults(fieldRow)
      tgFill(message)
      markFault(fields[SCALE_IDS.indexOf(field)]!.el)
      // Under the fields there is no room for it on a phone.
      lab.ctx.toast((error as Error).message, 'error')
      // They are of the temperature before.
      tgFill(readings)
      // `show` makes the steps visible again once a temperature is accepted.
      working.hidden = true
      return false
    }
    return undefined
  }
  // Without a third argument the text is cleared, as a value from the slider, an example or a
  // reference point was not typed.
  function setTemperature(c: number, src: ScaleId, val: string | null = null) {
    lab.assign({ c, src, val })
    show()
  }
  // In the source scale the user's own text comes back as it was written, so it is not
  // reformatted. A null or empty text falls through `||` to the computed number.
  const fieldText = (scale: ScaleId) =>
    (scale === settings.src && settings.val) || typedNumber(roundedIn(scale, settings.c), 15)
  function show() {
    const { c } = settings
    tgFill(message)
    clearFaults(fieldRow)
    for (const { scale, el } of fields) el.set(fieldText(scale))
    // The inverse of `sliderToCelsius` above its first position: 25 °C stands at 299.
    slider.set(c + 274)
    // The margin takes in the rounding error of a value that was converted from another scale,
    // which an exact comparison with −40 or absolute zero could miss.
    const verdict = VERDICTS.find(({ at }) => Math.abs(c - at) < 5e-12)
    tgFill(
      readings,
      h('p.tg-big', {}, MAIN_SCALES.map((scale) => readingIn(scale, c)).join(' = ')),
      tgNote(`En Rankine: ${readingIn('R', c)}.`),
      verdict && h('p.verdict', { dataset: { ok: verdict.ok } }, verdict.text),
    )
    steps.refresh()
    working.hidden = false
    thermometers.glide()
  }
  // Fills the fields and results for the first time; `fieldText` and `fields` have to be
  // initialized by now.
  show()

  const entry = h('.ph-mode', {}, fieldRow, message)
  const examples = EXAMPLES.map(([value, scale]) => {
    // The example keeps its own scale as the source: 451 °F is stored as about 232.78 °C, but its
    // steps start from Fahrenheit.
    const c = convertToCelsius(value, scale)
    return { label: readingIn(scale, c), run: () => setTemperature(c, scale) }
  })
  const references = wrappedTable(
    ['Punto (toca para ponerlo)', '°C', '°F', 'K'],
    REFERENCE_POINTS.map(({ name, c }) => [
      h(
        'button.ph-th-point',
        { type: 'button', title: `Poner ${name.toLowerCase()}`, onclick: () => setTemperature(c, 'C') },
        name,
      ),
      ...MAIN_SCALES.map((scale) => numberIn(scale, c)),
    ]),
  )
  return {
    ...simulationView({
      controls: [h('.row.ph-th-slider', {}, slider), entry, tgExamples(examples)],
      scene: thermometers.el,
      output: [readings, working, tgSection('Puntos de referencia', references), ...NOTES.map(tgNote)],
    }),
    render: thermometers.glide,
    // Enter has already ended the edit of its field, and only brings its note or its error into view.
    compute() {},
    answer: entry,
  }
})

/** The stage, whose columns `glide` to the temperature of the settings and then stand still. */
function createThermometers(lab: Lab<typeof FIELDS>) {
  const { settings } = lab
  // One object that the drawing reads and the clock changes in place. Replacing it would leave the
  // drawing with the old levels.
  const shown = levelsFor(settings.c)
  const scales = () => (settings.rankine ? SCALE_IDS : MAIN_SCALES)
  const stage = createStage(
    'Termómetros',
    () => 0,
    (pen) => drawThermometers(pen, scales(), shown, settings.c),
  )
  lab.onDestroy(stage.dispose)
  const clock = lab.clock({
    render: stage.paint,
    step(dt) {
      // Read afresh at each step, so a temperature changed during the glide is followed from
      // wherever the columns are.
      const target = levelsFor(settings.c)
      const ends = ['c', 'lo', 'hi'] as const
      // Covers a share dt/0.11 of the remaining way, so the movement slows down as it nears the
      // end. A step of 0.011 s covers a tenth: from 20 towards 30 it reaches 21, then 21.9. Steps
      // longer than 0.11 s would overshoot.
      for (const end of ends) shown[end] += ((target[end] - shown[end]) * dt) / 0.11
      // Approaching by shares never quite arrives, so the glide counts as finished when the three
      // values are within a thousandth of the target's span; for a span of 100 that is 0.1.
      if (ends.some((end) => Math.abs(target[end] - shown[end]) > 0.001 * (target.hi - target.lo))) return
      // Closes the last gap exactly before the clock stops.
      Object.assign(shown, target)
      clock.pause()
    },
  })
  function glide() {
    // The label announces the final temperature at once, not the levels passed on the way.
    const all = scales().map((scale) => readingIn(scale, settings.c))
    stage.canvas.ariaLabel = `${settings.rankine ? 'Cuatro' : 'Tres'} termómetros marcan ${all.slice(0, -1).join(', ')} y ${all.at(-1)}`
    // With reduced motion the levels jump to their target and the clock is not started.
    if (lab.reducedMotion) Object.assign(shown, levelsFor(settings.c))
    else clock.play()
    // Needed in both cases: after a jump no clock step will paint, and the checkbox may have
    // changed how many thermometers there are.
    stage.redraw()
  }
  return { el: stage.el, glide }
}

/** Whole degrees from absolute zero, which is the first position, to 726 °C. */
const sliderToCelsius = (position: number) => Math.max(ABSOLUTE_ZERO, position - 274)

/**
 * The scales in the headline and the reference table; Rankine has its own note and is drawn on
 * request.
 */
const MAIN_SCALES = ['C', 'F', 'K'] as const
const EXAMPLES = [
  [36.6, 'C'],
  [-40, 'C'],
  [100, 'F'],
  [451, 'F'],
  [0, 'K'],
  [300, 'K'],
] as const

const VERDICTS = [
  {
    at: ABSOLUTE_ZERO,
    ok: '',
    text: 'Cero absoluto: la temperatura más baja posible. Uno se puede acercar, pero nunca llegar (tercera ley de la termodinámica).',
  },
  {
    at: -40,
    ok: 'true',
    text: '−40 es la única temperatura que se lee igual en Celsius y en Fahrenheit: es la solución de C = (9/5)·C + 32.',
  },
]

const NOTES = [
  'Una diferencia de 1 °C es igual a 1 K y a 1,8 °F: Celsius y Kelvin tienen grados del mismo tamaño.',
  'El líquido es alcohol teñido de rojo: moja el vidrio, así que su superficie (el menisco) se curva hacia abajo en el centro. El mercurio, que no moja, la curva hacia arriba.',
]
