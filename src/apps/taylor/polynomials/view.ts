/*
 * Builds the Taylor tab and joins its controls, figure and panel to one study. Input changes the
 * study, which writes to the shared state `t`, and `show` then brings alert, sliders, figure and
 * panel into line with it. Numbers in the formula and the centre are settled together before
 * either is used. Dragging and the animation take the same path, with flags that hold back saving,
 * slider limits and panel updates while they run.
 */
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { shortcuts } from '../../../kit/frames/d-pad.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  formAndFigure,
  type TgApi,
  tgCheckbox,
  tgError,
  tgFill,
  tgPlayButton,
  tgRow,
  tgSlider,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconFit } from '../../../shell/ui/icons.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { type TaylorAppState, taylorTabSchema } from '../state.ts'
import { createTaylorFigure } from './figure.ts'
import { createTaylorPanel } from './panel.ts'
import { createStudy, rounded } from './study.ts'

/**
 * Below the slider's limit of 30: degrees beyond this can be chosen but are not played.
 */
const LAST_ANIMATED_DEGREE = 20

/** The Taylor tab: a function, its polynomials about a centre that can be dragged, and their error. */
export function createTaylorView(api: TgApi<TaylorAppState>) {
  const { ctx, persist } = api
  // The live state, which the study and the figure hold as well. It is changed in place and must
  // not be replaced.
  const { t } = api.state
  const study = createStudy(t)
  let isDragging = false
  let animation = 0
  let panelTimer = 0
  /** Saved when it stops: each frame would be news for the other windows. */
  let isFrame = false

  const figure = createTaylorFigure(study, t, {
    onView: () => isFrame || persist(),
    onDrag: dragCentre,
    onDrop: dropCentre,
  })
  const alert = h('div')
  const formula = tgTextField('f(x) =', t.expr, typeFormula, {
    wide: true,
    title: 'Función f(x)',
  })
  const panel = createTaylorPanel(api, study, show)
  const centre = tgTextField('a =', '', typeCentre, { title: 'Centro a', w: '5.5em' })
  const play = tgPlayButton(
    { play: 'Animar: aumentar N (Enter)', pause: 'Pausar la animación (Enter)' },
    togglePlay,
  )
  const degreeSlider = tgSlider('N', t.N, 1, 30, 1, setDegree)
  const centreSlider = tgSlider('a', t.a, -5, 5, 0.05, dragCentre, (a) => String(rounded(a, 3)))
  const centreRange = unsaid(centreSlider.control as HTMLInputElement)
  degreeSlider.dataset.played = ''
  degreeSlider.control!.ariaLabel = 'Grado N (▲▼)'
  centreRange.ariaLabel = 'Centro a (◀▶)'
  // The browser sends `change` when the thumb is let go, which ends the drag that `dragCentre`
  // began.
  centreRange.addEventListener('change', dropCentre)
  const fitButton = iconButton(iconFit, 'Encuadrar la vista')
  fitButton.addEventListener('click', () => show({ fit: true }))
  // These switches affect only the drawing, so the series is not expanded again.
  const option = (label: string, field: 'showAll' | 'log') =>
    tgCheckbox(label, t[field], (isOn) => {
      t[field] = isOn
      figure.redraw()
    })

  function show({ fit = false } = {}) {
    const { model, problem } = study
    // The formula field is passed along only when there is no model, that is, when the text itself
    // is at fault and not the centre or degree.
    tgFill(alert, problem && tgError(problem, model ? undefined : formula))
    if (fit) figure.fit()
    degreeSlider.set(t.N)
    // At least 5, and otherwise beyond the centre: a = 7.3 gives ceil(8.3) = 9, so the slider runs
    // from −9 to 9.
    const reach = Math.max(5, Math.ceil(Math.abs(t.a) + 1))
    // A range that grew under the finger would run away with it.
    if (!isDragging) Object.assign(centreRange, { min: -reach, max: reach })
    // Follows the new limits, because a range input clamps its value to those it has at the
    // moment.
    centreSlider.set(t.a)
    // A field in use is left alone, or the text would change under the typing.
    if (document.activeElement !== centre.control) centre.set(study.centreText())
    panel.showNumbers()
    figure.redraw()
    panel.forget({ isBusy: true })
    // Each call restarts the wait, so a burst of changes leads to one panel update, later during a
    // drag than otherwise.
    clearTimeout(panelTimer)
    panelTimer = window.setTimeout(panel.update, isDragging ? 160 : 30)
  }

  function write(text: string) {
    study.write(text)
    show({ fit: true })
  }

  /** What was said of the numbers as they stand. */
  let told: string[] = []

  /** Function and centre, with numbers such as 1.500 read by one another. What that has settled is kept in plain digits. */
  function settle(typed: { expr?: string; centre?: string }) {
    const texts = { expr: t.expr, centre: t.typedCentre, ...typed }
    const { settled, notes } = readTogether(texts, [taylorTabSchema.defaults()])
    // Only notes that were not in the last reading are shown. As `told` is then replaced, a note
    // that went away can appear again.
    for (const note of notes) if (!told.includes(note)) ctx.toast(note)
    told = notes
    return settled
  }

  function typeFormula(text: string) {
    if (text && text !== t.expr) {
      const { expr, centre } = settle({ expr: text })
      // Settling the new formula can also change how the centre is read, so the centre moves
      // before the formula is written and the view fitted.
      if (centre !== t.typedCentre) study.typeCentre(centre)
      formula.set(expr)
      write(expr)
    }
    return text !== ''
  }

  function setDegree(degree: number) {
    study.setDegree(degree)
    show()
  }

  const showCentre = () => show({ fit: !figure.showsCentre() })

  function typeCentre(text: string) {
    // An emptied field counts as 0.
    const settled = settle({ centre: text || '0' })
    centre.set(settled.centre)
    if (settled.expr !== t.expr) {
      formula.set(settled.expr)
      study.write(settled.expr)
    }
    if (study.typeCentre(settled.centre)) return show({ fit: true })
    ctx.toast('a debe ser un número.', 'error')
    return false
  }

  // Rounding keeps repeated steps of 0.1 clean: 0.2 + 0.1 would otherwise be 0.30000000000000004.
  function stepCentre(step: number) {
    study.moveTo(rounded(t.a + step, 2))
    showCentre()
  }

  function dragCentre(a: number) {
    isDragging = true
    // The flag is set even when the centre has not moved; only the work is skipped.
    if (a === t.a) return
    study.moveTo(a)
    show()
  }

  function dropCentre() {
    // Cleared first, so that `show` may widen the slider again and use the short wait for the
    // panel.
    isDragging = false
    showCentre()
  }

  function playTo(degree: number) {
    // Redrawing can report a change of view, which must not be saved for each frame; `stop` saves
    // once at the end.
    isFrame = true
    setDegree(degree)
    isFrame = false
    api.played((copy) => Object.assign(copy.t, { N: degree }))
  }
  function togglePlay() {
    // If an animation was running, stopping it is the whole toggle. Otherwise it starts, from
    // degree 1 if N is already 20 or more: 19 steps of 650 ms, about 12 seconds.
    if (stop()) return
    if (t.N >= LAST_ANIMATED_DEGREE) playTo(1)
    play.set(true)
    animation = window.setInterval(() => {
      playTo(t.N + 1)
      if (t.N >= LAST_ANIMATED_DEGREE) stop()
    }, 650)
  }

  /** False when nothing was running. */
  function stop(): boolean {
    if (!animation) return false
    clearInterval(animation)
    animation = 0
    play.set(false)
    persist()
    return true
  }

  return {
    el: formAndFigure({
      form: [
        h('.tay-inputs', {}, formula, centre),
        alert,
        h(
          'div',
          {},
          h('.tg-player', {}, play, degreeSlider),
          h('.tg-player', {}, fitButton, centreSlider),
          tgRow(option('T₁…Tɴ', 'showAll'), option('Error log', 'log')),
        ),
      ],
      figure: figure.el,
      details: panel.el,
    }),
    /** What is typed in a section of the panel is answered there. */
    get answer() {
      return panel.el.contains(document.activeElement) ? undefined : panel.el
    },
    render() {
      study.expand()
      // A saved view is kept; without one the plot is fitted about the centre.
      show({ fit: !t.view })
    },
    handleKey: shortcuts(figure.el, {
      // No check of the limits here, since `setDegree` of the study keeps N between 1 and 30.
      up: () => setDegree(t.N + 1),
      down: () => setDegree(t.N - 1),
      right: () => stepCentre(0.1),
      left: () => stepCentre(-0.1),
      enter: togglePlay,
      esc: stop,
    }),
    togglePlay,
    computesApart: true,
    loadExpr(text: string) {
      // Centre and interval go back to their starting values before the text is written, so that
      // the new function is expanded about 0 and not about the last centre.
      Object.assign(t, { a: 0, typedCentre: '' })
      Object.assign(t.interval, [-1, 1])
      Object.assign(t.typedEnds, [false, false])
      formula.set(text)
      write(text)
      formula.scrollIntoView({ block: 'nearest' })
    },
    focusInput: () => enterField(formula.control as HTMLInputElement),
    onHide() {
      stop()
      // A panel update may still be waiting, and it must not run once the tab is hidden.
      clearTimeout(panelTimer)
      panel.forget()
    },
    destroy: figure.destroy,
  }
}
