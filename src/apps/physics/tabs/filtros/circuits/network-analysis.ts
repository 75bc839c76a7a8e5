/*
 * Analyses a passive network from the component values that the user has set. The values give a
 * transfer function, its roots give the poles and zeros, and all levels, edges and step figures
 * are read from those. The reference level has to be known before the peak and the half-power
 * edges, as both are measured from it. The figures peculiar to these networks are gathered in one
 * object, which goes into the result and also decides which warnings are given.
 */
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import type { FilterAnalysis } from '../designer/design.ts'
import { findPolynomialRoots } from '../designer/polynomials.ts'
import { bandEdges } from '../designer/requirements.ts'
import { stepMetrics } from '../designer/time-response.ts'
import {
  cornersOf,
  decadesAround,
  decibels,
  demandComputable,
  type FilterZpk,
  type FrequencyRange,
  findSummit,
  frequencyGrid,
  HALF_POWER_DB,
  isLossless,
  levelAt,
  levelCrossings,
  poleQuality,
  rangeAboutBand,
  TURN,
} from '../designer/transfer.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { formatDecibels, formatHertz } from '../numbers.ts'
import type { BasicNetworkState } from '../settings.ts'
import type { Warning } from '../warning.ts'
import type { Rational } from './branches.ts'
import {
  formulaFrequency,
  type NetworkId,
  type NetworkValues,
  networkTransfer,
  PassiveNetworkTable,
  readNetworkValues,
} from './networks.ts'

export interface NetworkAnalysis extends FilterAnalysis {
  basico: NetworkFigures
}

export interface NetworkFigures {
  id: NetworkId
  v: NetworkValues
  transfer: Rational
  /** The frequency of the formula, and that of the poles with source and load. */
  formula: number
  /**
   * In Hz, and moved by the terminations, unlike the formula's.
   */
  fref: number
  /** Of the complex pair, or of two real poles; null for one pole, and for three real ones. */
  Q: number | null
  /** Its height above the passband. */
  pico: { f: number; dB: number } | null
  /** The level far above a notch, where it differs from the one below. */
  gHigh: number | null
  sinPerdidas: boolean
}

/** Throws a sentence for the user when a value will not do. */
export function analyzeBasicNetwork(state: BasicNetworkState): NetworkAnalysis {
  const id = state.red
  const { nombre, tipo } = PassiveNetworkTable[id]
  const v = readNetworkValues(state)
  const transfer = networkTransfer(id, v)
  const { num, den } = transfer
  // Coefficients run from the constant term upwards, so `k` is the ratio of the leading ones.
  // Where numerator and denominator have the same degree, it is also the gain at very high
  // frequencies.
  const f = { z: findPolynomialRoots(num), p: findPolynomialRoots(den), k: num.at(-1)! / den.at(-1)! }
  demandComputable(f)

  const order = f.p.length
  // Complex poles come in conjugate pairs, and the one in the upper half stands for both.
  const pair = f.p.find(({ im }) => im > 0)
  // Without a pair, the geometric mean of the poles. For poles at 100 and 10000 rad/s, `den` is in
  // proportion to [10⁶, 10100, 1], which gives 1000 rad/s, or 159.15 Hz; Q is then 1000/10100,
  // about 0.1.
  const fref = (pair?.abs() ?? (den[0]! / den[order]!) ** (1 / order)) / TURN
  const Q = pair ? poleQuality(pair) : order === 2 ? Math.sqrt(den[0]! * den[2]!) / den[1]! : null
  // A narrow band would be a mere spike among decades, so the range is laid around its edges,
  // `fref / Q` apart. For 15.9 kHz and a Q of 1000 that is about 16 Hz.
  const R =
    FilterTypeTable[tipo].banda && Q && Q > 2
      ? rangeAboutBand(fref, bandEdges(fref, fref / Q), cornersOf(f))
      : decadesAround(fref, cornersOf(f))
  const sinPerdidas = isLossless(f)
  // Without losses the peak has no finite height to search for.
  const top = sinPerdidas ? { f: fref, dB: Infinity } : findMaximum(f, R)
  // The passband's level: the summit for a band-pass, the far end for a high-pass, and zero
  // frequency for the rest.
  const g0 = tipo === 'bpf' ? top.dB : tipo === 'hpf' ? decibels(f.k) : levelAt(f, 0)
  const gHigh = tipo === 'brf' && Math.abs(decibels(f.k) - g0) > 1e-6 ? decibels(f.k) : null
  // Measured from the higher side of a notch. A loaded twin T with −9.54 dB below and 0 dB above
  // would otherwise seem to have a peak of 9.54 dB. A height of 0.05 dB or less counts as no peak.
  const height = top.dB - Math.max(g0, gHigh ?? g0)
  const formula = formulaFrequency(id, v)
  const basico = {
    id,
    v,
    transfer,
    formula,
    fref,
    Q,
    gHigh,
    sinPerdidas,
    pico: height > 0.05 ? { f: top.f, dB: height } : null,
  }

  const crossings = levelCrossings(f, g0 + HALF_POWER_DB, R)
  // Both are null if the level is not crossed within the range.
  const [first = null, last = null] = [crossings[0], crossings.at(-1)]
  // A low-pass with a bump may cross the level more than once, and its cut-off is the last
  // crossing; for a high-pass it is the first. A band with a single crossing leaves its second
  // edge null.
  const f3 = tipo === 'lpf' ? [last] : tipo === 'hpf' ? [first] : [first, last === first ? null : last]
  const main = { name: order === 1 ? 'fc' : 'f₀', f: tipo === 'brf' ? formula : fref } as const
  const med = stepMetrics(f, FilterTypeTable[tipo].passesDc)
  return { nombre, tipo, f, R, med, mk: { main, g0, f3 }, basico, avisos: networkWarnings(basico, g0) }
}

/**
 * Either one is enough; an ideal source has an `Rs` of 0 and an open output an `RL` of Infinity.
 */
export const isTerminated = ({ Rs, RL }: NetworkValues) => Rs > 0 || RL < Infinity

/**
 * The highest point of the grid is only near the summit, so the search goes on between its two
 * neighbours, or up to the end of the range where one is missing.
 */
function findMaximum(zpk: FilterZpk, range: FrequencyRange) {
  const grid = frequencyGrid([zpk], range)
  const levels = grid.map((f) => levelAt(zpk, f))
  const at = levels.indexOf(Math.max(...levels))
  const f = findSummit((x) => levelAt(zpk, x), grid[at - 1] ?? range[0], grid[at + 1] ?? range[1])
  return { f, dB: levelAt(zpk, f) }
}

function networkWarnings(
  { id, v, transfer, formula, fref, Q, pico, sinPerdidas }: NetworkFigures,
  g0: number,
): Warning[] {
  const warnings: Warning[] = []
  const warn = (texto: string, grave = false) => warnings.push({ texto, grave })
  // Comes before the test of the peak, whose height can be infinite here and would make no
  // sentence.
  if (sinPerdidas) {
    warn(
      `Sin ninguna resistencia la red no tiene pérdidas: Q = ∞, el pico de resonancia en f₀ = ${formatHertz(fref)} no tiene techo y el escalón oscila para siempre. Ningún circuito real es así: pon una RL (o una Rs) y mira cómo se amortigua.`,
      true,
    )
  } else if (pico && pico.dB > 6) {
    const gain = 10 ** ((g0 + pico.dB) / 20)
    // A peak well above the passband need not exceed the input: with 1 kΩ before and 10 Ω after, a
    // pi passes about 0.0099 at zero frequency, and a peak of 0.045 is over 13 dB higher but still
    // far below 1.
    const effect =
      gain > 1.005
        ? `las señales cercanas a esa frecuencia salen ${formatDecimal(gain, 3)} veces MÁS grandes de lo que entran. Baja RL para amortiguarlo.`
        : `destaca sobre la banda de paso, aunque ni siquiera ahí la salida supera a la entrada (|H| = ${formatDecimal(gain, 3)}).`
    warn(
      `Pico de resonancia de ${formatDecibels(pico.dB, 3)} en ${formatHertz(pico.f)} (Q = ${formatDecimal(Q!)}): ${effect}`,
      true,
    )
  }
  // From here on the conditions are independent, and several warnings may be added.
  if (id === 'piLP' && !v.Rs) {
    warn(
      'Con fuente ideal (Rs = 0) el primer condensador queda en paralelo con la fuente y no cambia nada: la Pi se comporta como la red LC, con f₀ = 1/(2π√(L·C₂)). Pon una Rs para que actúe (y la red pase a 3.er orden).',
    )
  }
  if (id === 'piHP' && !v.Rs) {
    warn(
      'Con fuente ideal (Rs = 0) la primera bobina queda en paralelo con la fuente y no cambia nada. Pon una Rs para que actúe.',
    )
  }
  if ((id === 'tLP' || id === 'tHP') && v.RL === Infinity) {
    warn(
      `Sin carga no pasa corriente por ${id === 'tLP' ? 'la segunda bobina' : 'el segundo condensador'}: la T se comporta como la red LC. Pon una RL para que actúe (y la red pase a 3.er orden).`,
    )
  }
  // Two coefficients mean a single pole. With R and `RL` of 1 kΩ and a C of 1 µF, a low-pass moves
  // from 159.15 to 318.31 Hz, and its passband drops to −6.02 dB.
  if (transfer.den.length === 2 && isTerminated(v)) {
    warn(
      `Con Rs y RL el corte ya no es el de la fórmula: pasa de ${formatHertz(formula)} a ${formatHertz(fref)}, y la banda de paso queda en ${formatDecibels(g0, 3)}.`,
    )
  }
  // Given whatever the values are, as the balance is a condition of the circuit itself.
  if (id === 'twinT') {
    warn(
      'Doble T equilibrada: las dos resistencias valen R y la del medio R/2; los dos condensadores valen C y el del medio 2C. Si no se cumple (tolerancias), la muesca deja de llegar a cero.',
    )
  }
  return warnings
}
