/*
 * Turns a finished sweep into sentences that explain why it departs from the ideal relation.
 * `opAmpWarnings` collects the general cases, then adds what `ofRealOpAmp` finds by comparing the
 * real run with the ideal one, except for comparators, where saturation is normal. `switching`
 * adds the count of output changes for the Schmitt trigger. Candidates that don't apply are
 * `false` until the final filter.
 */
import { formatDecimal, formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { schmittThresholds } from '../../../../domain/physics/op-amp/circuits.ts'
import { OpAmpConfigTable } from '../../../../domain/physics/op-amp/configurations.ts'
import { SATURATED, SLEWING } from '../../../../domain/physics/op-amp/runs.ts'
import {
  type Experiment,
  extremesOf,
  SAMPLES,
  type Sweep,
} from '../../../../domain/physics/op-amp/simulator.ts'
import type { Session } from './session.ts'

/**
 * `isGrave` is left out, not set to false, on plain remarks.
 */
export interface Warning {
  text: string
  isGrave?: boolean
}

/** Saturating is what these are for. */
export const isComparator = ({ id }: Pick<Experiment, 'id'>) => OpAmpConfigTable[id].group === 'comp'

/** Why a sweep is not what the ideal relation promises. */
export function opAmpWarnings({ experiment, sweep, simulator }: Session): Warning[] {
  const { id, opamp } = experiment
  const { ideal, real } = sweep
  const { value, lo, hi } = ideal.traces.vo!
  // NaN marks a sample where the ideal circuit has no answer. The slice stops at the last
  // simulated moment, so the rest of a sweep cut short isn't counted as missing.
  const missing = value.slice(0, ideal.moments.length).filter(Number.isNaN).length
  // The shorter of the two runs decides. In ideal mode there is no real one, and SAMPLES stands in
  // so that it sets no limit.
  const reached = Math.min(ideal.moments.length, real?.moments.length ?? SAMPLES)
  const warnings = [
    reached < SAMPLES &&
      grave(
        `La ventana es muy larga para tanto detalle: solo se simuló el ${Math.floor((100 * reached) / SAMPLES)} % del barrido. Acércala con «− t/div» o baja la frecuencia más alta.`,
      ),
    !simulator.isSettled() &&
      grave('El circuito real aún está arrancando: no dio tiempo a llegar al régimen permanente.'),
    missing > 0 &&
      grave(
        `${id === 'log' ? NO_LOGARITHM : id === 'howland' ? NO_CURRENT : NO_ANSWER} (${Math.round((100 * missing) / ideal.moments.length)} % del barrido)`,
      ),
    id === 'derivador' &&
      [...lo, ...hi].some((sample) => Math.abs(sample) === Number.POSITIVE_INFINITY) && { text: IMPULSES },
    simulator.drifts && grave(DRIFT),
    !real &&
      !isComparator(experiment) &&
      ideal.peak > opamp.Vsat && {
        text: `El ideal pide ${volts(ideal.peak)}, más que ±Vsat = ±${volts(opamp.Vsat)}. Un op-amp real no puede: activa «Op-amp real» para ver el recorte.`,
      },
    ...(isComparator(experiment)
      ? []
      : ofRealOpAmp(experiment, sweep, !missing && reached === SAMPLES, simulator.circuit.noiseGain)),
    id === 'schmitt' && { text: switching(experiment, (real ?? ideal).crossings) },
  ]
  // Only `false` itself is removed. Each condition must therefore yield a real boolean, which is
  // why it says `missing > 0 &&` and not `missing &&`: a 0 would stay in the list.
  return warnings.filter((warning) => warning !== false)
}

/**
 * Checks go from the most specific cause to the most general, and the first that explains the
 * difference returns. `isComparable` is false if the ideal has gaps or either run stopped early,
 * since the extremes would then cover different stretches.
 */
function ofRealOpAmp(
  { id, opamp }: Experiment,
  { ideal, real }: Sweep,
  isComparable: boolean,
  noiseGain?: number,
): (Warning | false)[] {
  if (!real) return []
  const [saturates, slews] = [real.lim.includes(SATURATED), real.lim.includes(SLEWING)]
  // A limit reached anywhere in the sweep already explains the deformed output, so sizes aren't
  // compared after it. Both limits can be reported together.
  if (saturates || slews) {
    // The ideal peak is quoted only when it is finite; a differentiator fed with steps has an
    // infinite one.
    const asked =
      ideal.peak > opamp.Vsat && Number.isFinite(ideal.peak) ? `: el ideal pediría ${volts(ideal.peak)}` : ''
    const saturation =
      id === 'howland'
        ? `El op-amp satura en ±${volts(opamp.Vsat)}: la carga pide más tensión de la que puede dar y la corriente deja de ser la prometida.`
        : `${id === 'instrumentacion' ? 'Un op-amp' : 'La salida'} se satura en ±${volts(opamp.Vsat)} (tramos rojos)${asked}. Baja la ganancia o la amplitud.`
    return [
      saturates && grave(saturation),
      slews &&
        grave(
          `El slew rate limita: la salida no puede cambiar más rápido que ${formatDecimal(opamp.SR / 1e6)} V/µs y se deforma (tramos ámbar).`,
        ),
    ]
  }
  const [wanted, got] = [ideal, real].map(({ traces }) => extremesOf(traces.vo!))
  // Either trace may have no extremes to compare.
  if (!wanted || !got || !isComparable) return []
  // A constant output has no swing: its level is compared.
  const isConstant = wanted.max - wanted.min <= 1e-9 * Math.abs(wanted.max)
  const sizeOf = ({ max, min }: typeof got) => (isConstant ? max : max - min)
  // Relative to the ideal: a real swing of 9.0 V against 9.4 V gives about −0.043, beyond the 3 %
  // tolerated, and is reported as smaller. An ideal size of 0 yields 0 here instead of a division
  // by zero, and so no warning.
  const excess = sizeOf(wanted) && sizeOf(got) / sizeOf(wanted) - 1
  if (Math.abs(excess) <= 0.03) return []
  const percent = `${formatDecimal(100 * Math.abs(excess), 3)} %`
  const compared = `${percent} ${excess < 0 ? 'menor' : 'mayor'} que la ideal`
  const differs = `La salida real difiere un ${percent} de la ideal`
  if (isConstant) return [{ text: `La salida real es un ${compared}${noiseGain ? FINITE_GAIN : ''}.` }]
  // Only an output that is too large is ringing. A smaller one goes on to the general explanation
  // below.
  if (id === 'derivador' && excess > 0) {
    return [
      grave(
        `El derivador real timbra: su salida llega a ser un ${compared}. El polo del op-amp y RC forman un sistema casi sin amortiguar; sube Rₛ para domarlo.`,
      ),
    ]
  }
  if (id === 'rectificador') {
    return [
      {
        text: `${differs}: en cada cruce por cero el op-amp tiene que saltar la caída de los diodos (unos 1,2 V) y, mientras salta, la salida se escapa (distorsión de cruce). Se nota más a frecuencias altas.`,
      },
    ]
  }
  if (id === 'log' || id === 'antilog') {
    return [
      {
        text: `${differs}: el diodo cambia la realimentación con su corriente y, donde la corriente es ${id === 'log' ? 'pequeña' : 'grande'}, el ancho de banda del lazo baja; el op-amp se queda atrás de la exponencial.`,
      },
    ]
  }
  // With A₀ = 200 000 the threshold is a noise gain of 6000. Above it the finite gain is blamed;
  // below it the closed-loop bandwidth, for instance 1 MHz / 10 = 100 kHz. Circuits that give no
  // noise gain get the percentage without a cause.
  const cause = !noiseGain
    ? ''
    : noiseGain > 0.03 * opamp.A0
      ? FINITE_GAIN
      : `: la señal se acerca al ancho de banda en lazo cerrado f_c ≈ ${formatEngineering(opamp.GBW / noiseGain, 'Hz')}`
  return [{ text: `La salida real es un ${compared}${cause}.` }]
}

/**
 * A count that is absent from `crossings` reads as 0. The simple comparator is left out of the
 * sentence when `other` is set.
 */
function switching(
  { values, other, signals, opamp }: Experiment,
  { vo = 0, comp = 0 }: Record<string, number>,
): string {
  const { VTH, VTL } = schmittThresholds(values, opamp.Vsat)
  // `ruido` is a standard deviation, and six of them are taken as the peak-to-peak noise. A value
  // of 0.1 V makes 0.6 V, which exceeds a hysteresis of 0.5 V but not one of 1 V. Without noise
  // only the counts are given.
  const [noise, width] = [6 * signals[0]!.ruido, VTH - VTL]
  const counts = `En este barrido el Schmitt conmutó ${vo} ${vo === 1 ? 'vez' : 'veces'}${other ? '' : `; el comparador simple, ${comp}`}.`
  if (!noise) return counts
  return noise > width
    ? `${counts} El ruido (≈ 6σ = ${volts(noise)} de pico a pico) supera la histéresis V_H = ${volts(width)}: también el Schmitt puede rebotar.`
    : `${counts} La histéresis V_H = ${volts(width)} es mayor que el ruido (≈ ${volts(noise)} p-p): no rebota.`
}

const grave = (text: string): Warning => ({ text, isGrave: true })
const volts = (value: number) => formatEngineering(value, 'V')

/**
 * Starts with a colon because it is appended to a sentence that is already complete up to its full
 * stop.
 */
const FINITE_GAIN = ': la ganancia pedida ya no es pequeña frente a A₀'
/**
 * This and the next two texts are followed by the percentage of the sweep without an answer.
 */
const NO_LOGARITHM =
  'El logaritmo solo existe con Vi > 0: donde Vi ≤ 0 el ideal no tiene respuesta («—», hueco en la traza). El op-amp real se va a +Vsat.'
const NO_CURRENT =
  'Con la carga abierta (o con la realimentación positiva más fuerte que la negativa) la fuente de Howland ideal no tiene solución («—»). El op-amp real satura.'
const NO_ANSWER = 'El modelo ideal no tiene respuesta en parte del barrido («—»).'
const IMPULSES =
  'La derivada de un salto es un impulso: el derivador ideal da picos infinitos (las rayas verticales). El real los recorta con el slew rate y la saturación.'
const DRIFT =
  'Integrador sin Rf con una entrada de media distinta de cero: la salida crece sin parar (deriva) hasta la saturación. Pon Rf o quita el offset.'
