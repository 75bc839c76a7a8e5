import { readNumber } from '../../../engines/typed/numbers.ts'
import { shortcuts } from '../../../kit/frames/d-pad.ts'
import {
  formAndFigure,
  type TgApi,
  tgCheckbox,
  tgError,
  tgFill,
  tgPlayButton,
  tgRow,
  tgSegmented,
  tgSelect,
  tgSlider,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { createPlotBox } from '../../../kit/plot/plot-box.ts'
import { attachPanZoom } from '../../../kit/plot/plot-canvas.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { MOST_HARMONICS } from '../harmonics/coefficients.ts'
import type { SeriesKind } from '../harmonics/pieces.ts'
import { PRESET_IDS, type PresetId, presetName, presetPieces } from '../harmonics/presets.ts'
import { analyseSignal, type Signal } from '../harmonics/signal.ts'
import type { FourierAppState, FourierSeriesState } from '../state.ts'
import { drawEpicycles } from './epicycles.ts'
import { createFourierPanel } from './panel.ts'
import { createPieceEditor } from './piece-editor.ts'
import { drawSignal, drawSpectrum, fitSignal } from './plots.ts'

/** Each with its name on the screen and in the menu. */
export const KINDS = [
  ['full', 'Completa', 'Completa (periodo 2L)'],
  ['cos', 'Solo cosenos (par)', 'Solo cosenos (extensión par)'],
  ['sin', 'Solo senos (impar)', 'Solo senos (extensión impar)'],
] as const

export const LOWER_VIEWS = [
  ['amp', 'Amplitud', 'Espectro de amplitud'],
  ['phase', 'Fase', 'Espectro de fase'],
  ['energy', 'Energía', 'Energía por armónico'],
  ['epi', 'Epiciclos', 'Epiciclos'],
] as const

const TURN_MS = 6000

/** The series tab: a periodic signal, its partial sum, and its harmonics as bars or as epicycles. */
export function createFourierSeriesView(api: TgApi<FourierAppState>) {
  const { ctx, persist } = api
  const { f: state } = api.state
  let signal: Signal | null = null
  let theta = 0
  let frame = 0

  const main = createPlotBox('Señal, suma parcial y armónicos')
  const lower = createPlotBox('Espectro o epiciclos')
  const figure = h('.plot-pair', {}, main.el, lower.el)
  const detach = attachPanZoom(main.canvas, main.plot.vp, { redraw })
  const panel = createFourierPanel(api)
  const editor = createPieceEditor({
    apply(custom) {
      api.expectAnswer()
      change({ custom, preset: 'custom' })
    },
  })
  const alert = h('div')
  const presets = tgSelect(
    'Señal',
    PRESET_IDS.map((id) => [id, presetName(id)] as const),
    state.preset,
    loadPreset,
  )
  const halfPeriod = tgTextField('L =', state.L, typeHalfPeriod, { title: 'Semiperiodo L (periodo 2L)' })
  halfPeriod.title = 'Semiperiodo L: el periodo es 2L'
  const kinds = tgSelect(
    'Tipo de serie',
    KINDS.map(([kind, name]) => [kind, name] as const),
    state.kind,
    setKind,
  )
  const views = tgSegmented(
    'Vista inferior',
    LOWER_VIEWS.map(([view, name]) => [view, name] as const),
    state.view2,
    setView2,
  )
  const play = tgPlayButton({ play: 'Animar epiciclos (Enter)', pause: 'Pausar (Enter)' }, togglePlay)
  const harmonics = tgSlider('N', state.N, 1, MOST_HARMONICS, 1, setHarmonics)
  harmonics.control!.ariaLabel = 'Número de armónicos N (▲▼)'
  const option = (label: string, field: 'showOrig' | 'showHarm') =>
    tgCheckbox(label, state[field], (isOn) => {
      state[field] = isOn
      persist()
      redraw()
    })

  function change(fields: Partial<FourierSeriesState>) {
    Object.assign(state, fields)
    persist()
    presets.set(state.preset)
    kinds.set(state.kind)
    const { preset, custom, L, kind } = state
    const pieces = preset === 'custom' && custom.length ? custom : presetPieces(preset, L)
    editor.render(pieces)
    try {
      signal = analyseSignal({ pieces, L, kind })
      fitSignal(main.plot, signal)
      tgFill(alert)
    } catch (error) {
      tgFill(alert, tgError((error as Error).message))
    }
    // The last drawing stays, faint; its numbers would be taken for those of what was refused.
    figure.classList.toggle('fou-stale', alert.hasChildNodes())
    panel.el.classList.toggle('fou-stale', alert.hasChildNodes())
    show()
  }

  function show() {
    redraw()
    if (signal) panel.update(signal, state.N)
  }

  function redraw() {
    if (!signal) return main.plot.draw(() => {})
    const { c } = signal
    const cursor = (theta / Math.PI - (theta > Math.PI ? 2 : 0)) * c.L
    drawSignal(main.plot, signal, state, frame ? cursor : null)
    if (state.view2 === 'epi') drawEpicycles(lower.plot, c, state.N, theta)
    else drawSpectrum(lower.plot, signal, state.N, state.view2)
  }

  function loadPreset(preset: PresetId) {
    change({ preset })
    if (preset === 'custom') editor.el.open = true
  }

  function cyclePreset(step: 1 | -1) {
    const ready = PRESET_IDS.filter((id) => id !== 'custom')
    loadPreset(
      state.preset === 'custom' ? ready[0]! : ready.at((ready.indexOf(state.preset) + step) % ready.length)!,
    )
  }

  function setKind(kind: SeriesKind) {
    change({ kind })
  }

  function typeHalfPeriod(L: string) {
    if ((readNumber(L) ?? 0) > 0) change({ L })
    else ctx.toast('L debe ser un número positivo (p. ej. pi, 1, 2).', 'error')
  }

  function setHarmonics(N: number) {
    state.N = Math.max(1, Math.min(MOST_HARMONICS, N))
    harmonics.set(state.N)
    persist()
    show()
  }
  const stepHarmonics = (step: 1 | -1) => setHarmonics(state.N + step * (state.N >= 30 ? 5 : 1))

  function setView2(view: FourierSeriesState['view2']) {
    state.view2 = view
    views.set(view)
    persist()
    if (view !== 'epi') stop()
    redraw()
  }

  function togglePlay() {
    if (stop()) return
    setView2('epi')
    play.set(true)
    figure.scrollIntoView({ block: 'nearest' })
    let before: number | undefined
    frame = requestAnimationFrame(function turn(now) {
      theta = (theta + (2 * Math.PI * (now - (before ?? now))) / TURN_MS) % (2 * Math.PI)
      before = now
      frame = requestAnimationFrame(turn)
      redraw()
    })
  }

  /** False when nothing was running. */
  function stop(): boolean {
    if (!frame) return false
    cancelAnimationFrame(frame)
    frame = 0
    play.set(false)
    redraw()
    return true
  }

  const applyShortcut = shortcuts(figure, {
    up: () => stepHarmonics(1),
    down: () => stepHarmonics(-1),
    right: () => cyclePreset(1),
    left: () => cyclePreset(-1),
    enter: togglePlay,
    esc: stop,
  })

  return {
    el: formAndFigure({
      form: [
        h('.fou-signal', {}, presets, halfPeriod, kinds, h('.tg-player', {}, play, harmonics)),
        alert,
        tgRow(option('Original', 'showOrig'), option('Armónicos', 'showHarm')),
        editor.el,
        views,
      ],
      figure,
      details: panel.el,
    }),
    answer: figure,
    render: () => (signal ? show() : change({})),
    handleKey(key: KeyEvent) {
      if (key.action !== 'enter' || !editor.isInUse()) return applyShortcut(key)
      editor.submit()
      return true
    },
    loadPreset,
    setKind,
    setView2,
    togglePlay,
    editPieces: editor.open,
    onHide() {
      stop()
      panel.pause()
    },
    destroy: detach,
  }
}
