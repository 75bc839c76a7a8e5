/*
 * Builds the tab and connects its controls with a study, a figure, a panel and a piece editor. A
 * change of signal goes through `study.change`, then `showSignal`, which brings the controls in
 * line and ends in `show`; a change of N goes straight to `show`, as the coefficients need no new
 * analysis. Drawing options are only saved and redrawn. `render` produces the first signal, and
 * until then the study has none.
 */
import { optionsOf } from '../../../kit/frames/controls.ts'
import { shortcuts } from '../../../kit/frames/d-pad.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  formAndFigure,
  type TgApi,
  tgCheckbox,
  tgError,
  tgFill,
  tgNote,
  tgPlayButton,
  tgRow,
  tgSegmented,
  tgSelect,
  tgSlider,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { MOST_HARMONICS } from '../harmonics/coefficients.ts'
import type { SeriesKind } from '../harmonics/pieces.ts'
import { PRESET_OPTIONS, type PresetId } from '../harmonics/presets.ts'
import type { FourierAppState, FourierSeriesState } from '../state.ts'
import { createFourierFigure } from './figure.ts'
import { createFourierPanel } from './panel.ts'
import { createPieceEditor } from './piece-editor.ts'
import { createStudy } from './study.ts'

/**
 * The short labels fill the select of this tab; the longer ones are exported for use elsewhere.
 */
export const KINDS = {
  onScreen: optionsOf({ full: 'Completa', cos: 'Solo cosenos (par)', sin: 'Solo senos (impar)' }),
  inMenu: optionsOf({
    full: 'Completa (periodo 2L)',
    cos: 'Solo cosenos (extensión par)',
    sin: 'Solo senos (extensión impar)',
  }),
}

export const LOWER_VIEWS = {
  onScreen: optionsOf({ amp: 'Amplitud', phase: 'Fase', energy: 'Energía', epi: 'Epiciclos' }),
  inMenu: optionsOf({
    amp: 'Espectro de amplitud',
    phase: 'Espectro de fase',
    energy: 'Energía por armónico',
    epi: 'Epiciclos',
  }),
}

/** The series tab: a periodic signal, its partial sum, and its harmonics as bars or as epicycles. */
export function createFourierSeriesView(api: TgApi<FourierAppState>) {
  const { ctx, persist } = api
  // The study and the figure hold this same object and it is changed in place. Putting another
  // object into `api.state.f` would leave them with the old one.
  const { f: state } = api.state
  const study = createStudy(state)
  const figure = createFourierFigure(study, state)
  const panel = createFourierPanel(api)
  // Applied pieces also switch the preset to one's own, otherwise the study would go on using the
  // ready signal.
  const editor = createPieceEditor({
    apply(custom) {
      api.expectAnswer()
      reshape({ custom, preset: 'custom' })
    },
  })
  /** The error, and how numbers were read. */
  const alert = h('.fou-alert')
  const presets = tgSelect('Señal', PRESET_OPTIONS, state.preset, loadPreset)
  const halfPeriod = tgTextField('L =', state.L, typeHalfPeriod, {
    title: 'Semiperiodo L (periodo 2L)',
    placeholder: 'pi',
  })
  halfPeriod.title = 'Semiperiodo L: el periodo es 2L'
  const kinds = tgSelect('Tipo de serie', KINDS.onScreen, state.kind, setKind)
  const views = unsaid(tgSegmented('Vista inferior', LOWER_VIEWS.onScreen, state.view2, setView2))
  const play = tgPlayButton({ play: 'Animar epiciclos (Enter)', pause: 'Pausar (Enter)' }, togglePlay)
  const harmonics = tgSlider('N', state.N, 1, MOST_HARMONICS, 1, setHarmonics)
  harmonics.control!.ariaLabel = 'Número de armónicos N (▲▼)'
  const signal = h('.fou-signal', {}, presets, halfPeriod, kinds, h('.tg-player', {}, play, harmonics))
  const option = (label: string, field: 'showOrig' | 'showHarm') =>
    tgCheckbox(label, state[field], (isOn) => {
      state[field] = isOn
      persist()
      figure.redraw()
    })

  function reshape(fields: Partial<FourierSeriesState>) {
    // Taken before the change, because the study writes into the same state.
    const { L } = state
    study.change(fields)
    // What is being written there stays.
    if (state.L !== L) halfPeriod.set(state.L)
    showSignal()
  }

  // Reads the outcome of the study, so it has to follow a change. The controls are set from the
  // state because keys and the returned methods can change it too.
  function showSignal() {
    const { problem, notes, gap } = study
    presets.set(state.preset)
    kinds.set(state.kind)
    editor.render(study.pieces())
    // A problem hides the gap note, which after a refusal is still that of the older signal.
    // Remarks on how numbers were read appear in both cases.
    tgFill(alert, problem ? tgError(problem) : gap && tgNote(gap), notes.map(tgNote))
    // At the fields that it is about: on a phone only those are in sight beside the drawing.
    if (editor.el.contains(document.activeElement)) editor.rows.after(alert)
    else signal.append(alert)
    // After a refusal the old signal is still drawn, so its view is left alone.
    if (!problem) figure.fit()
    // The last drawing stays, faint; its numbers would be taken for those of what was refused.
    for (const { classList } of [figure.el, panel.el]) classList.toggle('fou-stale', problem !== '')
    show()
  }

  // Saves even a refused input. The panel is skipped only while no input has ever had a series.
  function show() {
    persist()
    figure.redraw()
    if (study.signal) panel.update(study.signal, state.N)
  }

  // A ready signal replaces unapplied text in the editor, since `reshape` ends by rendering the
  // pieces. Choosing one's own opens the editor so that they can be written.
  function loadPreset(preset: PresetId) {
    reshape({ preset })
    if (preset === 'custom') editor.el.open = true
  }

  function setKind(kind: SeriesKind) {
    // Brings unapplied pieces along; otherwise rendering the editor again would overwrite them.
    // With nothing edited, `written` is empty and the preset stays.
    reshape({ ...editor.written(), kind })
  }

  function typeHalfPeriod(L: string) {
    // The study refuses a text that is no positive number before touching the state, so the
    // drawing and the unapplied pieces stay as they are.
    if (study.typeHalfPeriod(L, editor.written())) return showSignal()
    ctx.toast('L debe ser un número positivo (p. ej. pi, 1, 2).', 'error')
    return false
  }

  function setHarmonics(N: number) {
    study.setHarmonics(N)
    // Uses the value from the state, which the study has limited to the allowed range, and not the
    // one that was asked for.
    harmonics.set(state.N)
    show()
  }
  // Steps of 5 from 30 on: 29, 30, 35 going up, and 35, 30, 25, 24 going down.
  const stepHarmonics = (step: 1 | -1) => setHarmonics(state.N + step * (state.N >= 30 ? 5 : 1))

  function setView2(view: FourierSeriesState['view2']) {
    state.view2 = view
    views.set(view)
    persist()
    // The animation belongs to the epicycles, so leaving them ends it.
    if (view !== 'epi') stop()
    figure.redraw()
  }

  function togglePlay() {
    // Stopping doubles as the test: if something was running, this press was a pause.
    if (stop()) return
    // The view changes before the figure starts, so that the epicycles are the ones in sight.
    setView2('epi')
    play.set(true)
    figure.el.scrollIntoView({ block: 'nearest' })
    figure.play()
  }

  /** False when nothing was running. */
  function stop(): boolean {
    const hasRun = figure.stop()
    // The button changes back only if an animation really ended.
    if (hasRun) play.set(false)
    return hasRun
  }

  // Arrows up and down change N, left and right go through the ready signals.
  const applyShortcut = shortcuts(figure.el, {
    up: () => stepHarmonics(1),
    down: () => stepHarmonics(-1),
    right: () => loadPreset(study.neighbour(1)),
    left: () => loadPreset(study.neighbour(-1)),
    enter: togglePlay,
    esc: stop,
  })

  return {
    el: formAndFigure({
      form: [
        signal,
        tgRow(option('Original', 'showOrig'), option('Armónicos', 'showHarm')),
        editor.el,
        views,
      ],
      figure: figure.el,
      details: panel.el,
    }),
    answer: figure.el,
    // A study that has a signal is only shown again. Otherwise the stored state is analysed, and
    // if it is refused without an older signal, the next call tries again.
    render() {
      if (study.signal) return show()
      study.change({})
      showSignal()
    },
    handleKey(key: KeyEvent) {
      // Enter applies the pieces while one of their fields has the focus. Elsewhere it reaches the
      // shortcuts, where it starts or stops the epicycles.
      if (key.action !== 'enter' || !editor.isInUse()) return applyShortcut(key)
      editor.submit()
      return true
    },
    loadPreset,
    setKind,
    setView2,
    togglePlay,
    editPieces: editor.open,
    // Ends the animation and pauses the closed form, so neither goes on for a hidden tab.
    onHide() {
      stop()
      panel.pause()
    },
    destroy: figure.destroy,
  }
}
