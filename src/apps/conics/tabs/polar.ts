import { normalizeDegrees } from '../../../domain/geometry/angles.ts'
import { DEG_TO_RAD, RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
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
import { type FocalConic, focalConicPoint, formatPolarConic, plainNumber } from '../models/focal-conic.ts'
import { parsePolarConic } from '../models/polar-equation.ts'
import type { ConicsState } from '../state.ts'
import { createOutput, failure } from './output.ts'
import { type ConicsApi, createAnimation, createConicPlane, tabScreen } from './parts.ts'
import { drawPolarConic, polarBounds } from './polar-figure.ts'
import { polarReadout, polarResult } from './polar-result.ts'

type Section = ConicsState['polar']

/** A conic with a focus at the pole, typed or set with sliders. */
export function createPolarTab(api: ConicsApi): TgTab {
  const section = api.state.polar
  const kept = parsePolarConic(section.text)
  let error = !kept.ok && conicIn(section) ? kept.error : ''
  let notes = kept.ok ? kept.notes : []
  let editedAt = -Infinity
  const current = () => (error ? null : conicIn(section))

  const output = createOutput(api.ctx)
  const readout = h('p.con-readout')
  const plane = createConicPlane(api, section.style, {
    label: 'Cónica en forma polar con el foco en el polo',
    bounds() {
      const conic = current()
      return conic && polarBounds(conic)
    },
    grid(ctx, vp, ticks, colors) {
      if (section.polarGrid) drawPolarGrid(ctx, vp, ticks, colors, { degrees: true })
      return section.polarGrid
    },
    draw: (ctx, vp, colors) => drawPolarConic(ctx, vp, colors, current(), section),
    hit(px, py, vp) {
      const P = section.show.def && pointAt(section.th)
      return P ? nearestNamedPoint(vp, { P }, px, py, 16) : null
    },
    onDrag(_, x, y) {
      animation.stop()
      const towards = Math.atan2(y, x) * RAD_TO_DEG
      const miss = (degrees: number) => {
        const P = pointAt(degrees)
        return P ? Math.hypot(P[0] - x, P[1] - y) : Infinity
      }
      turnTo(miss(towards) <= miss(towards + 180) ? towards : towards + 180)
    },
    onDragEnd: api.persist,
  })
  const animation = createAnimation(9000, (laps) => turnTo(section.th + 360 * laps), {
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
  const eSlider = tgSlider('e', 0, 0, 2.5, 0.01, setEccentricity, (e) =>
    e === 1 ? '1 · parábola' : e.toFixed(2),
  )
  const pSlider = tgSlider('p', 1, 0.1, 20, 0.1, (p) => change({ p }, true), plainNumber)
  for (const slider of [eSlider, pSlider]) slider.addEventListener('change', render)
  const trig = tgSelect('Orientación', optionsOf({ cos: 'cos θ', sin: 'sen θ' }), section.trig, (trig) =>
    change({ trig }),
  )
  const sign = tgSelect('Signo', optionsOf({ 1: '1 + e·…', '-1': '1 − e·…' }), '1', (sign) =>
    change({ sign: sign === '1' ? 1 : -1 }),
  )
  const angle = tgSlider('θ (°)', section.th, 0, 360, 1, setAngle, (degrees) => String(Math.round(degrees)))
  const toggle = <Key extends string>(label: string, flags: Record<NoInfer<Key>, boolean>, key: Key) =>
    tgCheckbox(label, flags[key], (isOn) => {
      flags[key] = isOn
      api.persist()
      showPoint()
    })
  const el = tabScreen('forma polar con el foco en el polo', {
    form: [
      tgRow(field),
      tgExamples(examples),
      tgRow(trig, sign, animation.button),
      h('div', {}, eSlider, pSlider, angle),
    ],
    answer: output.answer,
    figure: [plane.el, readout],
    details: [
      output.details,
      tgRow(
        toggle('Cuadrícula polar', section, 'polarGrid'),
        toggle('Asíntotas', section.show, 'asym'),
        toggle('Definición (P, PF, PD)', section.show, 'def'),
      ),
      tgNote(
        'e < 1 elipse · e = 1 parábola (el deslizador se pega en 1) · e > 1 hipérbola. r = |PF| y p es la distancia del foco a la directriz.',
      ),
    ],
  })
  showControls()

  function pointAt(degrees: number) {
    const conic = current()
    return conic && focalConicPoint(conic, degrees * DEG_TO_RAD)?.point
  }

  function commit(text: string) {
    section.text = text
    const read = parsePolarConic(text)
    error = read.ok ? '' : read.error
    notes = read.ok ? read.notes : []
    if (read.ok) {
      const { trig, sign, e, p, ep } = read
      Object.assign(section, { trig, sign, e }, read.circle ? { circle: ep } : { circle: 0, p })
    }
    api.persist()
    showControls()
    render()
    editedAt = performance.now()
  }
  function setEccentricity(value: number) {
    const e = Math.abs(value - 1) < 0.025 ? 1 : value
    change(section.circle && e ? { e, p: section.circle / e, circle: 0 } : { e }, true)
    // Only its text sticks: a thumb that did could not be moved past 1 with the keys.
    eSlider.set(e)
    ;(eSlider.control as HTMLInputElement).valueAsNumber = value
    showDistance()
  }
  function change(changes: Partial<Section>, isMoving = false) {
    Object.assign(section, changes)
    error = ''
    notes = []
    const conic = current()
    if (conic) section.text = formatPolarConic(conic)
    field.set(section.text)
    api.persist()
    if (isMoving) showResult(true)
    else render()
  }
  function setAngle(degrees: number) {
    section.th = degrees % 360
    api.persist()
    showPoint()
  }
  function turnTo(degrees: number) {
    section.th = normalizeDegrees(degrees)
    angle.set(section.th)
    showPoint()
  }

  function showControls() {
    eSlider.set(section.e)
    trig.set(section.trig)
    sign.set(section.sign > 0 ? '1' : '-1')
    showDistance()
  }
  function showDistance() {
    pSlider.control!.setAttribute('max', String(Math.max(20, Math.ceil(section.p))))
    pSlider.set(section.p)
  }
  function showPoint() {
    const conic = current()
    readout.textContent = conic && section.show.def ? polarReadout(conic, section.th) : ''
    plane.redraw()
  }
  function showResult(isMoving = false) {
    const conic = current()
    output.show(conic ? polarResult(conic, notes) : failure(error || NO_CURVE), isMoving)
    showPoint()
  }
  function render() {
    showResult()
    plane.fit()
  }

  return {
    el,
    answer: plane.el,
    render,
    // Enter in the field has done its work when it has committed the equation.
    compute: () => performance.now() - editedAt > 250 && animation.toggle(),
    onHide: animation.stop,
    handleKey: plane.handleKey,
    destroy: plane.destroy,
    menu: () => [{ label: 'Ejemplos', children: examples }],
  }
}

const NO_CURVE =
  'Con e = 0 y p fijo, r = ep/(1 ± 0) = 0: la curva se reduce al foco (un punto). La circunferencia es el límite e → 0 con ep = R fijo (p → ∞): escribe «r = 3» en la ecuación.'

function conicIn({ circle, e, p, trig, sign }: Section): FocalConic | null {
  if (circle) return { circle: true, e: 0, p: 0, ep: circle, trig, sign }
  return e ? { circle: false, e, p, ep: e * p, trig, sign } : null
}
