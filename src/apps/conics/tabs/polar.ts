/*
 * Builds the tab in which text and controls edit one polar equation and a point P runs along its
 * curve. The model writes every change of the equation into the shared state section; the text box
 * or the controls are then shown again from there, and the sheet works out the result. The angle θ
 * takes a shorter path, because the equation does not depend on it: it goes to the section, the
 * readout and the drawing, and leaves the sheet alone.
 */
import { normalizeDegrees } from '../../../domain/geometry/angles.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { failure } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgCheckbox,
  tgExamples,
  tgNote,
  tgRow,
  tgSelect,
  tgSlider,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { drawPolarGrid } from '../../../kit/plot/painters/grid.ts'
import { nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { POLAR_EXAMPLES } from '../examples.ts'
import { plainNumber } from '../models/focal-conic.ts'
import { createPolarConic } from '../models/polar.ts'
import { FOCAL_REACH } from '../state.ts'
import { type ConicsApi, createAnimation, createConicPlane, crumb } from './parts.ts'
import { drawPolarConic, polarBounds } from './polar-figure.ts'
import { degreesText, polarReadout, polarResult } from './polar-result.ts'

/** A conic with a focus at the pole, typed or set with sliders. */
export function createPolarTab(api: ConicsApi): TgTab {
  // The model, the sheet, the plane and the toggles share this one object and change it in place,
  // so it must not be swapped for another.
  const section = api.state.polar
  const conic = createPolarConic(section)
  // The callback reaches `readout` and `plane`, declared further down, so it may run only once
  // both exist.
  const sheet = createSheet(api, section, () => {
    const current = conic.current()
    showPoint()
    return current ? polarResult(current, conic.notes()) : failure(conic.refusal())
  })
  const readout = h('p.con-readout')
  const plane = createConicPlane(api, section.style, {
    label: 'Cónica en forma polar con el foco en el polo',
    bounds() {
      const current = conic.current()
      return current && polarBounds(current)
    },
    grid(ctx, vp, ticks, colors) {
      if (section.polarGrid) drawPolarGrid(ctx, vp, ticks, colors, { degrees: true })
      return section.polarGrid
    },
    draw: (ctx, vp, colors) => drawPolarConic(ctx, vp, colors, conic.current(), section),
    hit(px, py, vp) {
      // With the definition hidden, or no point at this angle, there is nothing to grab.
      const P = section.show.def && conic.pointAt(section.th)
      return P ? nearestNamedPoint(vp, { P }, px, py, 16) : null
    },
    onDrag(_, x, y) {
      // The animation stops first, or its next step would turn P away from the pointer.
      animation.stop()
      // Just the direction of the pointer counts, so P slides along the curve however far away the
      // pointer is.
      turnTo(conic.angleTowards([x, y]))
    },
    onDragEnd: api.persist,
  })
  const animation = createAnimation(9000, play, {
    title: 'Animar el punto P (enter)',
    onStop: api.persist,
  })

  const field = tgTextField('Ecuación polar', section.text, commit, {
    wide: true,
    placeholder: 'r = 6/(1 + 0.5 cos θ)',
    title: 'Ecuación polar r = ep/(1 ± e·cos θ) o con sen θ',
  })
  const examples = POLAR_EXAMPLES.map((equation) => ({
    label: equation,
    title: `Ejemplo: ${equation}`,
    run() {
      field.set(equation)
      commit(equation)
    },
  }))
  const eText = (e: number) => (e === 1 ? '1 · parábola' : plainNumber(e))
  // The 0 here and the 1 of the next slider are placeholders until `showControls` puts in the
  // values of the section.
  const eSlider = tgSlider('e', 0, 0, 2.5, 0.01, setEccentricity, eText, undefined, FOCAL_REACH.e)
  const changeDistance = (p: number) => change({ p }, true)
  const pSlider = tgSlider('p', 1, 0.1, 20, 0.1, changeDistance, plainNumber, undefined, FOCAL_REACH.p)
  // While a thumb moves, changes are sent as moving ones; the browser's `change` event, on
  // release, asks for the full computation.
  for (const slider of [eSlider, pSlider]) slider.addEventListener('change', () => sheet.compute())
  const trig = tgSelect('Orientación', optionsOf({ cos: 'cos θ', sin: 'sen θ' }), section.trig, (trig) =>
    change({ trig }),
  )
  const sign = tgSelect('Signo', optionsOf({ 1: '1 + e·…', '-1': '1 − e·…' }), '1', (sign) =>
    change({ sign: sign === '1' ? 1 : -1 }),
  )
  const angle = tgSlider('θ (°)', section.th, 0, 360, 1, setAngle, degreesText)
  angle.dataset.played = ''
  // `NoInfer` makes the key alone decide the type, so 'def' demands an object with a boolean
  // `def`. The flag affects the drawing and the readout, not the result, hence no call to the
  // sheet.
  const toggle = <Key extends string>(label: string, flags: Record<NoInfer<Key>, boolean>, key: Key) =>
    tgCheckbox(label, flags[key], (isOn) => {
      flags[key] = isOn
      api.persist()
      showPoint()
    })
  // The equation says all of it, and θ only moves the point of the drawing.
  for (const part of [eSlider, pSlider, trig, sign, angle]) unsaid(part)
  showControls()

  function commit(text: string) {
    // The text is read before the controls are shown, since they take their values from what the
    // model leaves in the section. The box keeps the text as typed.
    conic.type(text)
    showControls()
    sheet.change()
  }
  function setEccentricity(value: number) {
    const slider = eSlider.control as HTMLInputElement
    // It has no steps while it takes what is written beside it.
    conic.setEccentricity(value, slider.step === 'any')
    changed(true)
    // The model may store another value than the one asked for: if 1.01 becomes 1, the text says 1
    // while the thumb stays at 1.01.
    if (section.e !== value) {
      // Only its text sticks: a thumb that did could not be moved past 1 with the keys.
      eSlider.set(section.e)
      slider.valueAsNumber = value
    }
    // Shown again in case the model changed p along with e.
    pSlider.set(section.p)
  }
  function change(changes: Partial<typeof section>, isMoving = false) {
    conic.set(changes)
    changed(isMoving)
  }
  function changed(isMoving: boolean) {
    field.set(section.text)
    // The patch is empty because the model has already written the change into the section.
    sheet.change({}, !isMoving, isMoving)
  }
  function setAngle(degrees: number) {
    // The end of the slider, 360, is stored as 0, while the thumb stays where it was put.
    section.th = degrees % 360
    api.persist()
    showPoint()
  }
  function play(laps: number) {
    // `laps` is a share of a full turn: from 350°, 0.05 laps give 368, which `turnTo` normalizes.
    turnTo(section.th + 360 * laps)
    api.played(({ polar }) => Object.assign(polar, { th: section.th }))
  }
  // Does not persist, as it runs at each step of a drag or of the animation; their end handlers do
  // that.
  function turnTo(degrees: number) {
    section.th = normalizeDegrees(degrees)
    angle.set(section.th)
    showPoint()
  }

  function showControls() {
    eSlider.set(section.e)
    trig.set(section.trig)
    sign.set(section.sign > 0 ? '1' : '-1')
    pSlider.set(section.p)
  }
  function showPoint() {
    const current = conic.current()
    readout.textContent = current && section.show.def ? polarReadout(current, section.th) : ''
    plane.redraw()
  }
  return {
    ...sheet.tab({
      form: [
        crumb('forma polar con el foco en el polo'),
        tgRow(field),
        tgExamples(examples),
        tgRow(trig, sign, animation.button),
        h('div', {}, eSlider, pSlider, angle),
      ],
      views: [plane],
      figure: [plane.el, readout],
      more: [
        tgRow(
          toggle('Cuadrícula polar', section, 'polarGrid'),
          toggle('Asíntotas', section.show, 'asym'),
          toggle('Definición (P, PF, PD)', section.show, 'def'),
        ),
        tgNote(
          'e < 1 elipse · e = 1 parábola (el deslizador se pega en 1) · e > 1 hipérbola. r = |PF| y p es la distancia del foco a la directriz.',
        ),
      ],
      menu: () => [{ label: 'Ejemplos', children: examples }],
    }),
    answer: plane.el,
    compute: animation.toggle,
    computesApart: true,
    onHide: animation.stop,
  }
}
