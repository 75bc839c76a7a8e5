import { runInSlices } from '../../../engines/slices.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { readNumber, readWhole } from '../../../engines/typed/numbers.ts'
import { shortcuts } from '../../../kit/frames/d-pad.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { nxFormatNumber } from '../../../kit/frames/table.ts'
import {
  formAndFigure,
  type TgApi,
  tgCheckbox,
  tgError,
  tgExampleList,
  tgFill,
  tgNote,
  tgNumerals,
  tgSection,
  tgSelect,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import { choicesMenu } from '../../../kit/menu.ts'
import { createPlotBox } from '../../../kit/plot/plot-box.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { nextPowerOfTwo } from '../spectrum/fft.ts'
import { analyseSamples, MOST_SAMPLES, type SampledSignal } from '../spectrum/spectrum.ts'
import { WINDOW_IDS, WINDOWS } from '../spectrum/windows.ts'
import { type FourierAppState, ZERO_FILLS } from '../state.ts'
import { DFT_EXAMPLES } from './examples.ts'
import { drawAmplitudes, drawSamples } from './plots.ts'

const EXAMPLE_FORMULAS = DFT_EXAMPLES.map(([, { expr }]) => ({ expr }))

/** The DFT tab: a signal is sampled, windowed and taken apart into frequencies. */
export function createDftView({ ctx, state: { d }, persist }: TgApi<FourierAppState>) {
  const latest = createLatest()
  /** Of the current input; null while it is computed, and after an error. */
  let result: SampledSignal | null = null

  const time = createPlotBox('Señal muestreada')
  const frequency = createPlotBox('Espectro de amplitud')
  const figure = h('.plot-pair.fou-even', {}, time.el, frequency.el)
  const status = h('div')
  const analysis = h('.tg-out')
  function numberField(label: string, title: string, key: 'fs' | 'N') {
    function take(text: string) {
      const { settled, notes } = readTogether({ expr: d.expr, text }, EXAMPLE_FORMULAS)
      const value = key === 'N' ? Math.round(readWhole(text) ?? 0) : (readNumber(settled.text) ?? 0)
      if (value <= 0) {
        ctx.toast('Escribe un número positivo.', 'error')
        return false
      }
      field.set(String(value))
      if (key === 'fs') for (const note of notes) ctx.toast(note)
      change({ [key]: value })
    }
    const field = tgTextField(label, d[key], take, { title })
    return field
  }
  const formula = tgTextField('x(t) =', d.expr, (expr) => expr !== '' && change({ expr }), {
    wide: true,
    title: 'Señal x(t)',
  })
  const rate = numberField('fs (Hz) =', 'Frecuencia de muestreo fs (Hz)', 'fs')
  const count = numberField('N =', 'Número de muestras N', 'N')
  const examples = tgExampleList(choicesMenu('Ejemplos', DFT_EXAMPLES, load))
  const windowNames = WINDOW_IDS.map(
    (id) => [id, id === 'rect' ? WINDOWS[id].name : `de ${WINDOWS[id].name}`] as const,
  )
  const windows = tgSelect('Ventana', windowNames, d.window, (window) => change({ window }))
  const factors = ZERO_FILLS.map((pad) => [String(pad), pad === 1 ? 'Sin relleno' : `×${pad}`] as const)
  // The answer says what it is good for.
  const fills = unsaid(
    tgSelect('Relleno de ceros', factors, String(d.pad), (pad) =>
      change({ pad: Number(pad) as typeof d.pad }),
    ),
  )
  const decibels = tgCheckbox('dB', d.db, (db) => {
    d.db = db
    persist()
    if (result) drawAmplitudes(frequency.plot, result, db)
  })

  function change(fields: Partial<typeof d>) {
    Object.assign(d, fields)
    persist()
    transform()
  }

  function transform() {
    result = null
    tgFill(status)
    tgFill(analysis, h('p.note.busy', {}, 'Calculando la transformada…'))
    figure.classList.add('fou-stale')
    latest.run(
      (signal) => runInSlices(analyseAndDraw(), signal),
      (sampled) => {
        result = sampled
        figure.classList.remove('fou-stale')
        tgFill(analysis, tgNumerals(d.expr), analysisText(sampled))
      },
      ({ message }) => {
        for (const { plot } of [time, frequency]) plot.draw(() => {})
        tgFill(status, tgError(message))
        tgFill(analysis)
      },
    )
  }

  function* analyseAndDraw() {
    const sampled = yield* analyseSamples({ ...d })
    yield
    drawSamples(time.plot, sampled)
    yield
    drawAmplitudes(frequency.plot, sampled, d.db)
    return sampled
  }

  /** A window that was chosen for another signal would hide what an example shows, as its leakage. */
  function load({ expr, fs, N }: { expr: string; fs: number; N: number }) {
    formula.set(expr)
    rate.set(String(fs))
    count.set(String(N))
    windows.set('rect')
    fills.set('1')
    change({ expr, fs, N, window: 'rect', pad: 1 })
  }

  function stepCount(step: 1 | -1) {
    change({ N: Math.max(2, Math.min(MOST_SAMPLES, d.N + step * (d.N >= 100 ? 10 : 1))) })
    count.set(String(d.N))
  }

  function cycleWindow(step: 1 | -1) {
    change({ window: WINDOW_IDS.at((WINDOW_IDS.indexOf(d.window) + step) % WINDOW_IDS.length)! })
    windows.set(d.window)
  }

  return {
    el: formAndFigure({
      form: [formula, h('.fou-sampling', {}, rate, count, examples), status],
      figure,
      details: [h('.fou-options', {}, windows, fills, decibels), tgSection('Análisis', analysis)],
    }),
    answer: figure,
    render() {
      if (!result) transform()
    },
    // The fields compute when they change; with this, Enter brings the plots into view.
    compute() {},
    handleKey: shortcuts(figure, {
      up: () => stepCount(1),
      down: () => stepCount(-1),
      right: () => cycleWindow(1),
      left: () => cycleWindow(-1),
      enter: () => enterField(formula.control as HTMLInputElement),
    }),
    onHide: latest.cancel,
    load,
  }
}

function analysisText({ spectrum: { algo, df }, peaks, energy, fs, N, pad, window }: SampledSignal) {
  const number = (value: number) => nxFormatNumber(value, 6)
  const M = N * pad
  const chirp =
    algo === 'Bluestein'
      ? ` (N = ${M} no es potencia de 2: chirp-z con FFT de ${nextPowerOfTwo(2 * M - 1)})`
      : ''
  const fill =
    pad > 1 ? `; con relleno ×${pad} la rejilla es ${number(df)} Hz (interpola, no mejora la resolución)` : ''
  const listed = peaks
    .slice(0, 5)
    .map(({ frequency, amplitude }) => `${number(frequency)} Hz (${nxFormatNumber(amplitude, 4)})`)
  return [
    h('p', {}, h('b', {}, `Picos: ${listed.join(', ') || '—'}.`)),
    h('p', {}, `Algoritmo: FFT ${algo}${chirp}.`),
    h('p', {}, `Resolución Δf = fs/N = ${number(fs / N)} Hz${fill}.`),
    tgNote(
      `Nyquist: fs/2 = ${number(fs / 2)} Hz. Lo que hay a la derecha (sombreado) es el espejo de las frecuencias negativas; una componente por encima de fs/2 aparece «plegada» (aliasing).`,
    ),
    tgNote(
      `Fuga espectral: si una frecuencia no cae en un múltiplo de Δf, su energía se reparte en bins vecinos. ${WINDOWS[window].name}: ${WINDOWS[window].lobes}.`,
    ),
    h(
      'p',
      {},
      `Parseval discreto: Σ|x[n]|² = ${number(energy.inTime)} y (1/N)Σ|X[k]|² = ${number(energy.inFrequency)}.`,
    ),
  ]
}
