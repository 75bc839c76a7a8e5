/*
 * Compares the analog design with a digital version of it, sampled at the fs that the user writes.
 * Each change runs pon, which reads fs, has sampleIir or sampleFir build a SampledFilter, and
 * hands that to comparisonChart and to the text beside the chart. SampledFilter is what lets the
 * rest ignore the kind of filter: it carries a response, warnings and a ready listing. Errors
 * thrown along the way, from a bad fs to a failed design, end as a message in the output.
 */
import { demand } from '../../../../../domain/physics/checks.ts'
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import type { ComplexNumber } from '../../../../../engines/complex/number.ts'
import { unsaid } from '../../../../../kit/frames/given.ts'
import { tgError, tgFill, tgNote, tgRow, tgTable } from '../../../../../kit/frames/tool-parts.ts'
import { writtenMath } from '../../../../../kit/frames/written-math.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { bindControls } from '../../../kit/controls.ts'
import type { Point } from '../../../kit/painters/lines.ts'
import { createFilterChart } from '../chart/chart.ts'
import { drawnRange, extentOf, frequencyAxis, mainMarker } from '../chart/layers.ts'
import type { ChartLayer, ChartSpec } from '../chart/spec.ts'
import type { FilterAnalysis } from '../designer/design.ts'
import {
  aliasFrequency,
  designFir,
  designIirBilinear,
  FIR_WINDOWS,
  firResponse,
  iirCoefficients,
  iirResponse,
  isStableDenominator,
  type WindowId,
} from '../designer/digital.ts'
import type { Roots } from '../designer/polynomials.ts'
import { edgesAt, type FilterSpec } from '../designer/requirements.ts'
import { readSignalSpec } from '../designer/test-signal.ts'
import { decibels, type FrequencyRange, frequencyGrid, levelAt } from '../designer/transfer.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { formatDecibels, formatHertz, formatSeconds, readFilterValue } from '../numbers.ts'
import { DIGITAL_FIELDS, type SignalSettings } from '../settings.ts'
import { type FilterLab, type FilterView, stack, warningNote } from './view.ts'

export function createDigitalFilterView(lab: FilterLab, again: () => void): FilterView {
  // The test signal's settings are only read here, to warn of components that fs is too low for;
  // this view's controls are bound to dig alone.
  const { dig, senal } = lab.settings
  const { textField, segmented, select, showWhen } = bindControls(DIGITAL_FIELDS, dig, lab.persist)
  const chart = createFilterChart(
    'Módulo del filtro digital frente al analógico, hasta fs/2',
    'tall',
    lab.onDestroy,
  )
  const output = h('.fl-pila.fl-coeficientes', { 'aria-live': 'polite' })
  // The answer begins with all of them.
  const controls = tgRow(
    unsaid(textField('fs', 'fs (Hz)', again, { title: 'Frecuencia de muestreo' })),
    unsaid(segmented('clase', 'Tipo de filtro digital', again)),
    showWhen(
      () => dig.clase === 'fir',
      tgRow(
        unsaid(
          textField('taps', 'Coeficientes', again, {
            title: 'Número de coeficientes (orden + 1); impar para pasa altos y rechaza banda',
          }),
        ),
        unsaid(select('ventana', 'Ventana', again)),
      ),
    ),
  )
  return {
    el: stack(controls, h('.fl-par', {}, chart.el, output)),
    pon(filter) {
      // Called with nothing first, so that a missing design or an error further down does not
      // leave the chart of an earlier filter on view.
      chart.pon()
      if (!filter?.e) return tgFill(output)
      try {
        const fs = readFilterValue(dig.fs, 'la frecuencia de muestreo fs', 'Hz')
        // Has to come before the design: fs is a divisor in both branches and in the chart's
        // limits.
        demand(fs > 0, 'La frecuencia de muestreo fs debe ser positiva.')
        const digital =
          dig.clase === 'iir'
            ? sampleIir(filter.e, fs)
            : sampleFir(filter.e, Number(dig.taps), dig.ventana, fs)
        chart.pon(comparisonChart(filter, digital, fs))
        // A check that did not fire leaves false in the list; only the texts go on to become
        // notes.
        const warnings = [...digital.warnings, ...aliasWarnings(senal, fs)].filter((text) => text !== false)
        tgFill(
          output,
          h('p', {}, `${digital.nombre} con fs = ${formatHertz(fs)}`),
          warnings.map((texto) => warningNote({ texto, grave: true })),
          digital.listing,
        )
      } catch (error) {
        tgFill(output, tgError((error as Error).message))
      }
    },
  }
}

/**
 * What the chart and the text need from a digital filter, whichever way it was designed. The
 * response takes a frequency in hertz, with fs already bound in.
 */
interface SampledFilter {
  nombre: string
  response(f: number): ComplexNumber
  /** In the s plane, for the chart to look closely there. */
  roots: Roots
  /**
   * Each entry is the outcome of one check: its text, or false when there is nothing to say.
   */
  warnings: (string | false)[]
  listing: HTMLElement[]
}

function sampleIir(spec: FilterSpec, fs: number): SampledFilter {
  const iir = designIirBilinear(spec, fs)
  // The table pairs both lists by index, so b has to be as long as a.
  const { b, a } = iirCoefficients(iir)
  // The test is made on the multiplied-out coefficients, the ones the table lists. They can fail
  // it although the design is sound, since rounding in a high-order polynomial moves its roots.
  const isStable = isStableDenominator(a)
  // The last edge is the one held against fs/4 below. With an edge at 3 kHz and fs = 10 kHz, 3000
  // > 2500, so the warning appears and tells of 30 % of fs.
  const edge = edgesAt(spec).at(-1)!
  // All the digits: with fewer, the listed filter is another one, and often unstable.
  const whole = (coefficient: number) => String(coefficient).replace('.', ',').replace(/^-/, '−')
  const verdict = isStable
    ? 'Estable: todos los polos dentro de la circunferencia unidad.'
    : 'INESTABLE: hay polos fuera de la circunferencia unidad.'
  // The roots go back to the s plane through s = fs·ln z, the inverse of z = e^(s/fs). A root at z
  // = −1 gives s = jπ·fs, which is the frequency fs/2.
  return {
    nombre: 'IIR bilineal',
    // Computed from iir itself and not from b and a, so the curve stays that of the design even
    // when the listed coefficients turn out unstable.
    response: (f) => iirResponse(iir, f, fs),
    roots: [...iir.p, ...iir.z].map((root) => root.log().scale(fs)),
    warnings: [
      edge > fs / 4 &&
        `El corte está a ${formatDecimal((100 * edge) / fs, 3)} % de fs: la bilineal comprime todo el eje de frecuencias en [0, fs/2] y, aunque el corte se predeforma para caer en su sitio, la forma lejos del corte cambia (el analógico nunca llega a −∞ en fs/2; el digital sí).`,
      !isStable &&
        'El diseño (la curva) es estable, pero los coeficientes de la tabla no: ni con todas sus cifras mantienen los polos dentro de la circunferencia unidad. Baja el orden o fs, o prográmalo por secciones.',
    ],
    listing: [
      tgTable(
        ['k', 'b_k', 'a_k'],
        a.map((coefficient, k) => [k, whole(b[k]!), whole(coefficient)]),
      ),
      h(
        'p.note',
        {},
        writtenMath(
          `y[n] = Σ b_k·x[n − k] − Σ a_k·y[n − k] (a₀ = 1). ${verdict} Para órdenes altos se programa en secciones de 2.º orden (las mismas de la cascada analógica): con un solo polinomio los coeficientes pierden cifras.`,
        ),
      ),
    ],
  }
}

function sampleFir(spec: FilterSpec, N: number, window: WindowId, fs: number): SampledFilter {
  const taps = designFir(spec, N, window, fs)
  // The finest detail the filter must resolve: the width of the band for band types, the cutoff
  // for the others. The words travel with the number because the warning names it.
  const [detail, named] = FilterTypeTable[spec.tipo].banda
    ? [spec.B, 'la banda mide']
    : [spec.f, 'el corte está en']
  // A short filter blurs anything finer than about fs/N. With fs = 48 kHz, N = 101 and a detail of
  // 500 Hz, fs/N is about 475 Hz, more than 250, so the warning appears and suggests 4·48000/500 =
  // 384 coefficients. The delay in the note is (101 − 1)/2 = 50 samples.
  return {
    nombre: `FIR de ${N} coeficientes (${FIR_WINDOWS[window].nombre})`,
    // No roots are given for a FIR, so the chart's grid is refined by the analog filter alone.
    response: (f) => firResponse(taps, f, fs),
    roots: [],
    warnings: [
      fs / N > detail / 2 &&
        `FIR demasiado corto: con ${N} coeficientes su resolución es de unos fs/N = ${formatHertz(fs / N)}, y ${named} ${formatHertz(detail)}. Sube el número de coeficientes (hacen falta unos ${Math.ceil((4 * fs) / detail)}) o baja fs.`,
    ],
    listing: [
      tgTable(
        ['n', 'h[n]'],
        taps.slice(0, 11).map((tap, n) => [`h[${n}]`, formatDecimal(tap, 6)]),
      ),
      tgNote(
        `${N} coeficientes simétricos (fase lineal: retardo constante de ${formatDecimal((N - 1) / 2)} muestras = ${formatSeconds((N - 1) / (2 * fs))}).${N > 11 ? ' Se muestran los primeros 11.' : ''} y[n] = Σ h[k]·x[n − k].`,
      ),
    ],
  }
}

function aliasWarnings(settings: SignalSettings, fs: number): string[] {
  try {
    // A component exactly at fs/2 is let through; only those above it are warned about. One of 7
    // kHz sampled at 10 kHz would show up at 3 kHz.
    return readSignalSpec(settings)
      .comps.filter(({ f }) => f > fs / 2)
      .map(
        ({ f }) =>
          `La componente de ${formatHertz(f)} pasa de fs/2: al muestrear se vería como ${formatHertz(aliasFrequency(f, fs))} (aliasing). Hay que quitarla ANTES de muestrear, con un filtro analógico.`,
      )
  } catch {
    return [] // The signal's own view says what is wrong with it.
  }
}

function comparisonChart(filter: FilterAnalysis, digital: SampledFilter, fs: number): ChartSpec {
  // Stops just short of fs/2, where the bilinear filter can have a zero and its level would be −∞
  // dB. For fs = 10 kHz the curves end at 4999.5 Hz.
  const upToHalf = ([fa, fb]: FrequencyRange) => [fa, Math.min(fb, (0.9999 * fs) / 2)] as const
  const range = upToHalf(filter.R)
  const roots = { z: [], p: digital.roots, k: 1 }
  // Both curves share this grid, packed around the roots of the two filters. It spans the whole
  // drawn range, while the vertical limits below are taken only from what falls inside the visible
  // one.
  const grid = frequencyGrid([filter.f, roots], upToHalf(drawnRange(filter)))
  const digitalLevel = (f: number) => decibels(digital.response(f).abs())
  const analog = grid.map((f): Point => [f, levelAt(filter.f, f)])
  const sampled = grid.map((f): Point => [f, digitalLevel(f)])
  const [lowest, highest] = extentOf([analog, sampled], range)
  const capas: ChartLayer[] = [
    { tipo: 'linea', pts: analog, nombre: 'analógico', tone: 'plot-1', ancho: 2.2 },
    { tipo: 'linea', pts: sampled, nombre: digital.nombre, tone: 'plot-4', ancho: 2.2, trazos: [6, 3] },
    mainMarker(filter, filter.mk.main.name),
  ]
  // The mark is added only when fs/2 cuts the usual range short, to show why the axis ends there.
  if (filter.R[1] > fs / 2)
    capas.push({
      tipo: 'punto',
      at: [range[1], -6],
      offset: [-4, 4],
      tone: 'bad',
      rotulo: `fs/2 = ${formatHertz(fs / 2)} →`,
    })
  // The lower limit goes down to a multiple of ten with some room: a lowest level of −43 dB gives
  // −50. It stops at −140, so that a deep notch does not flatten the rest, and the top is at least
  // 5 dB.
  return {
    titulo: `Muestreando a fs = ${formatHertz(fs)} (Nyquist: ${formatHertz(fs / 2)})`,
    x: frequencyAxis(range),
    y: {
      min: Math.max(-140, 10 * Math.floor((lowest - 5) / 10)),
      max: Math.max(5, Math.ceil(highest + 3)),
      titulo: '|H| (dB)',
    },
    capas,
    lectura: (f) => [
      `analógico: ${formatDecibels(levelAt(filter.f, f))}`,
      `digital: ${formatDecibels(digitalLevel(f))}`,
    ],
  }
}
