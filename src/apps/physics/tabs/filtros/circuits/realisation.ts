/*
 * Turns a designed filter into a circuit and tells how that circuit responds. realizeFilter builds
 * either an LC ladder from the specification or a chain of op-amp stages from the cascade, and
 * turns a failure on the way into a returned value. Both kinds of circuit keep ideal and rounded
 * values side by side, with a factor that relates their level to H(s). realizedResponse divides by
 * that factor, and realizedLevels samples the rounded circuit over a grid to which the circuit's
 * own resonances are added.
 */
import { demand } from '../../../../../domain/physics/checks.ts'
import { formatEngineering } from '../../../../../domain/physics/electricity/electric-values.ts'
import type { ComplexNumber } from '../../../../../engines/complex/number.ts'
import type { SectionCascade } from '../designer/cascade.ts'
import type { Polynomial } from '../designer/polynomials.ts'
import type { FilterSpec } from '../designer/requirements.ts'
import { decibels, type FilterZpk, followBends, responseAt, TURN } from '../designer/transfer.ts'
import { readFilterValue } from '../numbers.ts'
import type { FiltersTabState } from '../settings.ts'
import type { Warning } from '../warning.ts'
import { ladderPhasors, terminated } from './branches.ts'
import { designLcLadder, type LadderNetwork, roundLadder } from './lc-ladder.ts'
import {
  type ActiveStage,
  cascadeResponse,
  realizeStage,
  stageTransfer,
  type TopologyId,
  TopologyTable,
} from './stages.ts'

/**
 * The tipo tells the three apart. A caller must rule out 'error' before it asks for a response.
 */
export type Realisation = PassiveRealisation | ActiveRealisation | { tipo: 'error'; error: string }

export interface PassiveRealisation {
  tipo: 'pasivo'
  red: LadderNetwork
  /** With the values that are made. */
  redN: LadderNetwork
}

export interface ActiveRealisation {
  tipo: 'activo'
  etapas: ActiveStage[]
  opamps: number
  /** The ideal stages give g times H(s). */
  g: number
  /**
   * The topology that was built, which is 'tt' instead of the chosen one after a fallback in
   * realizeStages.
   */
  top: TopologyId
}

/** Never throws. What the user should know of the circuit is added to the warnings. */
export function realizeFilter(
  state: FiltersTabState,
  spec: FilterSpec,
  zpk: FilterZpk,
  cascade: SectionCascade,
  warnings: Warning[],
): Realisation {
  try {
    if (state.tec === 'pasivo') return realizePassive(state, spec, zpk, warnings)
    const { top, etapas } = realizeStages(state, cascade, warnings)
    // Stages can share a note, so the Set lets each text through once.
    for (const texto of new Set(etapas.map(({ nota }) => nota))) if (texto) warnings.push({ texto })
    // A frequency where H(s) is far from zero, so that the quotient below is well defined. For f =
    // 1000 Hz it is 100 kHz for a high-pass, 1 kHz for a band-pass and 20 Hz for the other types.
    const inPassband = spec.f * (spec.tipo === 'hpf' ? 100 : spec.tipo === 'bpf' ? 1 : 1 / 50)
    // The real part keeps the sign, so an odd number of inverting stages gives a negative g.
    const g = cascadeResponse(etapas, 'ideal', inPassband).div(responseAt(zpk, inPassband)).re
    // A section without Q is of first order and takes one op-amp in any topology. Two KHN sections
    // and one of first order count 3 + 3 + 1 = 7.
    const opamps = etapas.reduce((count, { sec }) => count + (sec.Q ? TopologyTable[top].opamps : 1), 0)
    return { tipo: 'activo', etapas, opamps, g, top }
  } catch (error) {
    return { tipo: 'error', error: (error as Error).message }
  }
}

/** Of the circuit with its ideal or its rounded values, brought to the level of H(s): only rounding parts the two. */
export function realizedResponse(
  real: PassiveRealisation | ActiveRealisation,
  values: 'ideal' | 'real',
  f: number,
): ComplexNumber {
  // g comes from the ideal stages for both sets of values, so a change of level caused by rounding
  // stays visible.
  if (real.tipo === 'activo') return cascadeResponse(real.etapas, values, f).scale(1 / real.g)
  const { elementos, Rs, RL, factor } = values === 'ideal' ? real.red : real.redN
  return ladderPhasors(terminated(elementos, Rs, RL), f).output.scale(1 / factor)
}

/** In dB, of the circuit with its rounded values. Its notches and peaks are not where the grid of H(s) is dense. */
export function realizedLevels(real: PassiveRealisation | ActiveRealisation, grid: readonly number[]) {
  // The grid must ascend and not be empty. The strict comparisons also drop the NaN and Infinity
  // that resonance gives for polynomials without a corner.
  const corners = realizedCorners(real).filter((f) => f > grid[0]! && f < grid.at(-1)!)
  return followBends(
    (f) => decibels(realizedResponse(real, 'real', f).abs()),
    [...grid, ...corners].sort((a, b) => a - b),
  )
}

function realizedCorners(real: PassiveRealisation | ActiveRealisation): number[] {
  // For c0 + c1·s + c2·s² this is √(c0/c2)/2π. A missing c2 counts as 0, so a first-order
  // polynomial gives no finite frequency.
  const resonance = ([c0 = 0, , c2 = 0]: Polynomial) => Math.sqrt(c0 / c2) / TURN
  if (real.tipo === 'activo')
    return real.etapas.flatMap(({ tipo, real: values }) =>
      Object.values(stageTransfer(tipo, values)).map(resonance),
    )
  // A branch of two parts is taken as a coil and a capacitor, whose product is LC: 10 mH with 1 µF
  // resonate at about 1592 Hz.
  return real.redN.elementos.flatMap(({ parts: [one, other] }) =>
    other ? resonance([1, 0, one!.value * other.value]) : [],
  )
}

/**
 * The topologies are not mixed: one refused section makes the whole cascade Tow-Thomas.
 */
function realizeStages({ top, serie }: FiltersTabState, { secciones }: SectionCascade, warnings: Warning[]) {
  const build = (top: TopologyId) => ({
    top,
    etapas: secciones.map((section) => realizeStage(section, top, serie)),
  })
  try {
    return build(top)
  } catch (error) {
    // Built before the warning is added, so that if this fails too, the error goes up to
    // realizeFilter and no warning speaks of a drawing that does not exist.
    const fallback = build('tt')
    warnings.push({
      texto: `${(error as Error).message}: se dibuja con el biquad Tow-Thomas, que las realiza todas.`,
    })
    return fallback
  }
}

function realizePassive(
  state: FiltersTabState,
  spec: FilterSpec,
  zpk: FilterZpk,
  warnings: Warning[],
): PassiveRealisation {
  const red = designLcLadder(spec, zpk, () => {
    const R0 = readFilterValue(state.R0, 'la resistencia Rs = RL', 'Ω')
    demand(R0 > 0, 'La resistencia de la fuente y de la carga debe ser positiva.')
    demand(R0 >= 1e-9 && R0 <= 1e15, 'La resistencia de la fuente y de la carga está fuera de lo razonable.')
    return R0
  })
  const coils = red.elementos.flatMap(({ parts }) => parts).filter(({ kind }) => kind === 'L')
  const largest = Math.max(0, ...coils.map(({ value }) => value))
  // Judged on the exact values, before rounding. It only warns; the ladder is returned all the
  // same.
  if (largest > 0.1) {
    warnings.push({
      texto: `Bobinas de ${formatEngineering(largest, 'H')}: a estas frecuencias un filtro LC pide inductancias enormes (pesadas, caras y con pérdidas). Por eso en audio se usan filtros activos.`,
    })
  }
  return { tipo: 'pasivo', red, redN: roundLadder(red, state.serie) }
}
