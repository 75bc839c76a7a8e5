/*
 * Turns the state of the tab into a finished design. The spec read from it gives the poles and
 * zeros, and from these come the step metrics, the chart range, the markers, the sections and at
 * last the circuit. When a comparison is asked for, a second approximation goes through the same
 * first steps. One list of warnings is shared along the way: the band's come first, then a failed
 * comparison, then what the circuit adds. `templateBands` stands apart and needs only the spec.
 */
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import { type Realisation, realizeFilter } from '../circuits/realisation.ts'
import { formatHertz } from '../numbers.ts'
import type { FiltersTabState } from '../settings.ts'
import type { Warning } from '../warning.ts'
import { ApproximationTable, ellipticStopEdge } from './approximations.ts'
import { buildSectionCascade, type SectionCascade } from './cascade.ts'
import { bandEdges, designFilterZpk, edgesAt, type FilterSpec, readFilterSpec } from './requirements.ts'
import { type StepMetrics, stepMetrics } from './time-response.ts'
import {
  cornersOf,
  decadesAround,
  type FilterZpk,
  type FrequencyRange,
  HALF_POWER_DB,
  levelCrossings,
  rangeAboutBand,
} from './transfer.ts'
import { type FilterTypeId, FilterTypeTable } from './transformations.ts'

export interface NamedFilter {
  nombre: string
  f: FilterZpk
  /** What is measured on its step response. */
  med: StepMetrics
}

/** What the views know of any filter, designed or built of given parts. */
export interface FilterAnalysis extends NamedFilter {
  tipo: FilterTypeId
  /** What the charts show at first. */
  R: FrequencyRange
  /** What they mark. */
  mk: FilterMarkers
  avisos: Warning[]
  /** What only a design has. */
  e?: FilterSpec
  real?: Realisation
  rival?: NamedFilter
}

export interface FilterMarkers {
  /** The cut-off or the centre. */
  main: { name: 'fc' | 'f₀'; f: number }
  /** The passband's level in dB, and where the response is 3 dB below it. */
  g0: number
  /**
   * Empty for an all-pass, one entry for a low- or high-pass, two (below and above the centre) for
   * a band; null where no such point was found.
   */
  f3: (number | null)[]
}

export interface FilterDesign extends FilterAnalysis {
  e: FilterSpec
  sec: SectionCascade
  real: Realisation
}

/** Throws a sentence for the user when the state holds no filter. */
export function designFilter(state: FiltersTabState): FilterDesign {
  const e = readFilterSpec(state)
  const designed = designNamed(e)
  const { f } = designed
  const R = frequencyRange(e, f)
  const sec = buildSectionCascade(f)
  const avisos = bandWarnings(e)
  let rival: NamedFilter | undefined
  // Only the rival is guarded: if it cannot be designed, the main filter is still returned, with a
  // warning. An error in the main design goes up to the caller.
  try {
    if (state.comparar && state.aproxB !== e.aprox) rival = designNamed(readFilterSpec(state, state.aproxB))
  } catch (error) {
    avisos.push({ texto: `No se puede comparar: ${(error as Error).message}` })
  }
  const main = { name: FilterTypeTable[e.tipo].banda ? 'f₀' : 'fc', f: e.f } as const
  // Needs R, since the crossings are sought only within it.
  const mk = { main, g0: 0, f3: halfPowerPoints(e, f, R) }
  return {
    ...designed,
    tipo: e.tipo,
    e,
    R,
    sec,
    mk,
    rival,
    avisos,
    real: realizeFilter(state, e, f, sec, avisos),
  }
}

/** The ranges in which the response must stay above −Ap, and below −As; null where that is not asked. */
export function templateBands(spec: FilterSpec): Record<'paso' | 'rechazo', FrequencyRange[] | null> {
  const { tipo, aprox } = spec
  const { rp, rs } = ApproximationTable[aprox]
  const { passesDc } = FilterTypeTable[tipo]
  // Cuts the axis at the edges and keeps every other piece. With edges 900 and 1100 the pieces are
  // 0–900, 900–1100 and 1100–∞: a band-pass, which does not pass direct current, gets the middle
  // one as `paso` and the outer two as `rechazo`.
  const alternate = (edges: number[], fromDc: boolean) =>
    [0, ...edges]
      .map((f, at) => [f, edges[at] ?? Infinity] as const)
      .filter((_, at) => at % 2 === Number(!fromDc))
  if (tipo === 'allpass') return { paso: null, rechazo: null }
  // Only the elliptic filter has a stopband edge apart from the passband's; the rest use the
  // factor 1, and so the design edges themselves.
  return {
    paso: rp ? alternate(edgesAt(spec), passesDc) : null,
    rechazo: rs ? alternate(edgesAt(spec, aprox === 'ellip' ? ellipticStopEdge(spec) : 1), !passesDc) : null,
  }
}

function designNamed(spec: FilterSpec): NamedFilter {
  const f = designFilterZpk(spec)
  return {
    nombre: ApproximationTable[spec.aprox].nombre,
    f,
    med: stepMetrics(f, FilterTypeTable[spec.tipo].passesDc),
  }
}

function frequencyRange(spec: FilterSpec, zpk: FilterZpk): FrequencyRange {
  const stopEdges =
    spec.aprox === 'ellip' && spec.tipo !== 'allpass' ? edgesAt(spec, ellipticStopEdge(spec)) : []
  const corners = [...cornersOf(zpk), ...edgesAt(spec), ...stopEdges]
  // With f₀ = 1000 Hz, every corner must lie below 1500 Hz for the close view about the band;
  // otherwise the charts go by decades.
  const isNarrow = FilterTypeTable[spec.tipo].banda && Math.max(...corners) < 1.5 * spec.f
  return isNarrow ? rangeAboutBand(spec.f, edgesAt(spec), corners) : decadesAround(spec.f, corners)
}

/** Where the passband ends. A ripple deeper than 3 dB leaves a low- or high-pass without such a point. */
function halfPowerPoints(
  { tipo, f, rp }: FilterSpec,
  zpk: FilterZpk,
  range: FrequencyRange,
): (number | null)[] {
  if (tipo === 'allpass') return []
  const crossings = levelCrossings(zpk, HALF_POWER_DB, range)
  // Ascending, so that in `below` the last is the nearest to f, and in `above` the first.
  const [below, above] = [crossings.filter((x) => x < f), crossings.filter((x) => x > f)]
  const isRippled = rp > -HALF_POWER_DB
  if (tipo === 'lpf' || tipo === 'hpf')
    return [isRippled ? null : (crossings.at(tipo === 'lpf' ? 0 : -1) ?? null)]
  // A band-pass with deep ripple crosses −3 dB inside its passband too, so only the outermost
  // crossings are its ends; without it, the nearest to the centre are. For a band-stop the
  // passband lies outside, and the choice is reversed.
  const isOutermost = (tipo === 'bpf') === isRippled
  return [below.at(isOutermost ? 0 : -1) ?? null, above.at(isOutermost ? -1 : 0) ?? null]
}

function bandWarnings({ tipo, f, B, n }: FilterSpec): Warning[] {
  const { banda, nombre } = FilterTypeTable[tipo]
  if (!banda) return []
  const Q = formatDecimal(f / B, 3)
  const [f1, f2] = bandEdges(f, B).map(formatHertz)
  const wide =
    tipo === 'notch'
      ? `Con Q = ${Q} < 1 ya no es una muesca estrecha: es un rechaza banda ancho.`
      : `Banda muy ancha: B = ${formatHertz(B)} es mayor que f₀ (Q = ${Q} < 1). Con el centro geométrico sigue siendo válido (f₁ = ${f1}, f₂ = ${f2}), pero ya se parece más a un pasa altos y un pasa bajos ${tipo === 'bpf' ? 'en cascada' : 'en paralelo'}.`
  const doubled = `Un ${nombre.toLowerCase()} hecho con un prototipo de orden ${n} tiene orden ${2 * n}: ${2 * n} polos (cada polo del pasa bajos se desdobla en dos).`
  // B > f is Q < 1: a centre of 1 kHz with B = 9 kHz has Q = 0.111 and gets both sentences, the
  // wide one first. At B = f only the doubling is told.
  return (B > f ? [wide, doubled] : [doubled]).map((texto) => ({ texto }))
}
