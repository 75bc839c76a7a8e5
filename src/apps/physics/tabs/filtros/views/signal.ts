/*
 * Passes a test signal through the filter and shows it on an oscilloscope, as a spectrum and in
 * words. The controls write to the signal settings and call again; pon then reads them into a
 * spec, simulates a window of time in slices, and fills the scope, the spectrum and the notes from
 * the result. The scope shows the simulated signal, whereas the spectrum and the sentence on each
 * component come from H(f), and notesOn explains where the two may differ. A spec that cannot be
 * read clears all three and leaves its message.
 */
import {
  formatDecimal,
  formatEngineering,
} from '../../../../../domain/physics/electricity/electric-values.ts'
import { clamp } from '../../../../../engines/numeric/clamp.ts'
import { runInSlices } from '../../../../../engines/slices.ts'
import { counted } from '../../../../../engines/text/wording.ts'
import { saidAs, unsaid } from '../../../../../kit/frames/given.ts'
import { tgButton, tgError, tgFill, tgNote, tgRow } from '../../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { bindControls } from '../../../kit/controls.ts'
import {
  computeScopeScale,
  createOscilloscope,
  type ScopeChannel,
  type ScopeTrace,
  scopeTimeDivision,
} from '../../../kit/oscilloscope.ts'
import type { Point } from '../../../kit/painters/lines.ts'
import { createLegend } from '../../../kit/readouts.ts'
import { createFilterChart } from '../chart/chart.ts'
import { drawnRange, extentOf, frequencyAxis } from '../chart/layers.ts'
import type { ChartSpec } from '../chart/spec.ts'
import type { FilterAnalysis } from '../designer/design.ts'
import {
  readSignalSpec,
  type SignalComponent,
  type SignalSpec,
  type SignalWindow,
  signalPeriod,
  simulateSignalWindow,
  spectrumLines,
} from '../designer/test-signal.ts'
import { decibels, frequencyGrid, isLossless, responseAt, unwrappedPhase } from '../designer/transfer.ts'
import { formatDecibels, formatDegrees, formatHertz } from '../numbers.ts'
import { COMPONENT_FIELDS, SIGNAL_FIELDS } from '../settings.ts'
import { type FilterLab, type FilterView, stack } from './view.ts'

/** Steps of the time base to each side: a thousand times more or less. */
const MOST_ZOOM = 9

export function createSignalView(lab: FilterLab, again: () => void): FilterView {
  const { senal } = lab.settings
  const scope = createOscilloscope('Osciloscopio: señal que entra (CH1) y señal que sale (CH2)')
  const spectrum = createFilterChart(
    'Espectro: amplitud de cada frecuencia antes y después del filtro',
    'low',
    lab.onDestroy,
  )
  const info = h('.fl-pila', { 'aria-live': 'polite' })
  lab.onDestroy(scope.destroy)
  // Lives only as long as this view and is not among the saved settings.
  let zoom = 0
  // Returns a handler for a button. The clamp keeps further clicks at the limit from piling up and
  // having to be undone one by one.
  const stepBy = (steps: number) => () => {
    zoom = clamp(zoom + steps, -MOST_ZOOM, MOST_ZOOM)
    again()
  }
  const bound = bindControls(SIGNAL_FIELDS, senal, lab.persist)
  const controls = stack(
    senal.comps.map((_, at) => componentControls(lab, at, again)),
    tgRow(
      // A note under the answer tells of it.
      unsaid(
        bound.textField('ruido', 'Ruido σ (V)', again, {
          title: 'Ruido gaussiano añadido (desviación estándar)',
        }),
      ),
      tgButton('− t/div', stepBy(-1), { title: 'Menos tiempo por división' }),
      tgButton('+ t/div', stepBy(1), { title: 'Más tiempo por división' }),
    ),
    tgRow(
      bound.checkbox('arranque', 'Ver desde t = 0 (con el transitorio)', again),
      bound.checkbox('misma', 'Misma escala en los dos canales', again),
    ),
  )

  // The scope, the spectrum and the text are emptied together, so that no part shows a signal that
  // the others no longer do.
  function clear(message?: string) {
    scope.show(undefined, 1)
    spectrum.pon()
    tgFill(info, message && tgError(message))
  }
  return {
    el: h(
      '.fl-par',
      {},
      controls,
      stack(
        scope.el,
        createLegend([
          { name: 'CH1 entrada', tone: 'plot-1' },
          { name: 'CH2 salida', tone: 'plot-2' },
        ]),
        info,
        spectrum.el,
      ),
    ),
    async pon(filter, signal) {
      if (!filter) return clear()
      let spec: SignalSpec
      try {
        // Read before anything is simulated or drawn, since the settings hold what the user typed
        // and may not make a valid signal.
        spec = readSignalSpec(senal)
      } catch (error) {
        return clear((error as Error).message)
      }
      // A fifth of the signal's period per division over ten divisions shows about two periods
      // when the zoom is 0.
      const tdiv = scopeTimeDivision(signalPeriod(filter.f, spec) / 5, zoom)
      // The views are updated only after the whole sweep is in, so scope, spectrum and notes
      // change together.
      const sweep = await runInSlices(simulateSignalWindow(filter.f, spec, 10 * tdiv, senal.arranque), signal)
      // The steady state is claimed only if the simulation was not cut short and the filter has
      // losses; a lossless one goes on ringing for good. Starting from t = 0 takes precedence in
      // the header.
      const isSteady = !sweep.recorte && !isLossless(filter.f)
      const header = senal.arranque ? 'desde t = 0' : isSteady ? 'régimen permanente' : 'con transitorio'
      scope.show({ tdiv, header, channels: channelsOf(sweep, senal.misma) }, 1)
      spectrum.pon(spectrumChart(filter, spec))
      tgFill(
        info,
        spec.comps.map((component) => describe(filter, component)),
        notesOn(filter, spec, sweep).map(tgNote),
      )
    },
  }
}

const colored = (number: number) => ({ style: `--fl-c: var(--plot-${number})` })
const volts = (value: number) => formatEngineering(value, 'V')

function componentControls({ settings, persist }: FilterLab, at: number, onChange: () => void) {
  // The component and its field definitions are found by the same index, so both lists must be in
  // the same order.
  const component = settings.senal.comps[at]!
  const { segmented, textField, showWhen } = bindControls(COMPONENT_FIELDS[at]!, component, persist)
  return h(
    '.row.fl-comp',
    colored(at + 1),
    h('b', {}, at + 1),
    saidAs(segmented('forma', `Forma de la componente ${at + 1}`, onChange), {
      name: String(at + 1),
      value: () => (component.forma === 'nada' ? '' : undefined),
    }),
    showWhen(
      () => component.forma !== 'nada',
      tgRow(
        textField('A', 'A (V)', onChange, { title: `Amplitud de la componente ${at + 1} (V)` }),
        textField('f', 'f (Hz)', onChange, { title: `Frecuencia de la componente ${at + 1} (Hz)` }),
      ),
    ),
  )
}

function channelsOf({ u, y }: SignalWindow, shareScale: boolean): ScopeChannel[] {
  // The scale spans from the lowest low to the highest high of the traces it is given. With a
  // shared scale both channels pass the same two traces and can be compared by eye; apart, a weak
  // output fills its own channel.
  const scaleOf = (traces: ScopeTrace[]) =>
    computeScopeScale(
      Math.min(...traces.flatMap(({ lo }) => [...lo])),
      Math.max(...traces.flatMap(({ hi }) => [...hi])),
    )
  // The output first: it is drawn on top.
  return [
    { n: 2, name: 'salida', unit: 'V', tone: 1, trace: y, scale: scaleOf(shareScale ? [u, y] : [y]) },
    { n: 1, name: 'entrada', unit: 'V', tone: 0, trace: u, scale: scaleOf(shareScale ? [u, y] : [u]) },
  ]
}

function describe({ f: zpk }: FilterAnalysis, { number, forma, A: height, f }: SignalComponent) {
  // The height is the one the user set; A becomes the amplitude of the first spectral line, the
  // fundamental for a square wave. The gain applies to that line, so the sentence tells of it and
  // not of the wave's height.
  const { A } = spectrumLines({ number, forma, A: height, f })[0]!
  const gain = responseAt(zpk, f).abs()
  // The limits are about −20 dB and −0.9 dB; between them the sentence gives the figures with no
  // verdict.
  const verdict = gain < 0.1 ? ' · el filtro se la come' : gain > 0.9 ? ' · pasa' : ''
  return h(
    'p.fl-comp',
    colored(number),
    `${number} · ${forma === 'seno' ? 'seno' : 'cuadrada (fundamental)'} de ${formatHertz(f)}: entra ${volts(A)}, sale ${volts(A * gain)} — ${formatDecibels(decibels(gain))}, φ = ${formatDegrees(unwrappedPhase(zpk, f))}${verdict}`,
  )
}

function spectrumChart(filter: FilterAnalysis, { comps }: SignalSpec): ChartSpec {
  const gainAt = (f: number) => responseAt(filter.f, f).abs()
  const range = drawnRange(filter)
  // Lines outside the drawn range get no bar; notesOn tells of the ones that matter.
  const entering = comps
    .flatMap(spectrumLines)
    .filter(({ f }) => f >= range[0] && f <= range[1])
    .map(({ f, A }): Point => [f, A])
  const leaving = entering.map(([f, A]): Point => [f, A * gainAt(f)])
  const curve = frequencyGrid([filter.f], range).map((f): Point => [f, gainAt(f)])
  // If no bar rises above 0 the top becomes 1, because an axis from 0 to 0 could not be drawn.
  const highest = Math.max(0, extentOf([entering, leaving])[1]) || 1
  // Bars and |H| have an axis each, both with 18 % of headroom. The gain axis reaches at least 1,
  // and for a lossless filter its top is held at 10 before the headroom, since the resonance there
  // has no ceiling. A highest gain of 3 gives 3.54. The bars are shifted by −3 and 3 to stand side
  // by side.
  return {
    x: frequencyAxis(range),
    y: { min: 0, max: 1.18 * highest, titulo: 'amplitud (V)' },
    y2: {
      min: 0,
      max: 1.18 * Math.max(1, Math.min(isLossless(filter.f) ? 10 : Infinity, extentOf([curve])[1])),
      titulo: '|H|',
    },
    capas: [
      { tipo: 'barras', pts: entering, dx: -3, nombre: 'entra', tone: 'plot-1', alpha: 0.55 },
      { tipo: 'barras', pts: leaving, dx: 3, nombre: 'sale = A·|H|', tone: 'plot-2' },
      {
        tipo: 'linea',
        pts: curve,
        eje2: true,
        nombre: '|H(f)|',
        tone: 'accent',
        alpha: 0.7,
        ancho: 1.6,
        trazos: [6, 4],
      },
    ],
    lectura: (f) => [`|H| = ${formatDecimal(gainAt(f))} (${formatDecibels(decibels(gainAt(f)))})`],
  }
}

function notesOn(
  filter: FilterAnalysis,
  { comps, sigma }: SignalSpec,
  { recorte, unresolved }: SignalWindow,
): string[] {
  // The harmonics of a square wave have no end: those above the range are not counted.
  const [fa, fb] = drawnRange(filter)
  // Below the range every line counts, above it only a component's first. With a range up to 10
  // kHz, a 1 kHz square wave adds nothing for its harmonic at 11 kHz, but a 20 kHz sine counts as
  // one.
  const unseen = comps.flatMap((component) =>
    spectrumLines(component).filter(({ f }, at) => f < fa || (f > fb && !at)),
  ).length
  // Each condition gives its text or false, and the filter at the end keeps the texts in this
  // order. Several can hold at once, such as noise on a lossless network.
  return [
    sigma > 0 &&
      `Ruido blanco de σ = ${volts(sigma)}: su espectro es plano y el filtro se queda con la parte de su banda de paso.`,
    isLossless(filter.f) &&
      'Red sin pérdidas: no llega nunca al régimen permanente. A la salida de la tabla (A·|H|) se le suma para siempre la oscilación propia en f₀ que arrancó al conectar la señal; es lo que se ve en el osciloscopio.',
    recorte &&
      'El transitorio de este filtro dura mucho más que la ventana: se simuló hasta el tope de muestras y puede no haber terminado.',
    ...unresolved.map(
      ({ f }) =>
        `La pantalla no puede resolver la componente de ${formatHertz(f)} con esta base de tiempos: se dibuja como una franja, con la amplitud que le da H(f).`,
    ),
    unseen > 0 &&
      `${counted(unseen, 'línea del espectro cae', 'líneas del espectro caen')} fuera del rango del Bode y no ${unseen === 1 ? 'se dibuja' : 'se dibujan'}.`,
  ].filter((note) => note !== false)
}
