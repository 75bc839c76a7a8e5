import { demand } from '../../../../domain/physics/checks.ts'
import { formatEngineering, formatLive } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  type RlcCircuit,
  rlcResonance,
  type solveRlcAc,
  solveRlcAcTransient,
  solveRlcDc,
  transientEnd,
  validateRlc,
} from '../../../../domain/physics/electricity/rlc.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import type { SwitchPosition } from '../../kit/schematic/symbols.ts'
import type { Settings } from './settings.ts'

/**
 * What is played: `at` gives the values at a time, `W` is the window of the graphs, `k` the simulated seconds in a real
 * one, `over` the end of the transient, and `imax`, `vmax` and `vCmax` are the scales.
 */
export type RlcScenario = DcRun | AcRun
export type DcRun = ReturnType<typeof buildDcRun>
export type AcRun = ReturnType<typeof buildAcRun>

/** Throws the sentence that says what is wrong with the data. */
export function buildRlcScenario(settings: Settings): RlcScenario {
  const { kind } = settings
  const read = (key: keyof typeof UNITS) => parseElectricValue(settings[key], UNITS[key])
  const readVolts = (key: 'V' | 'V0') => parseElectricValue(settings[key], 'V')
  const p = validateRlc({
    kind,
    R: read('R'),
    L: kind === 'rc' ? 0 : read('L'),
    C: kind === 'rl' ? 0 : read('C'),
  })
  if (settings.fuente === 'ac') return computable(buildAcRun(p, readVolts('V0'), read('f'), settings.trans))
  const V = readVolts('V')
  demand(V > 0, 'El voltaje de la fuente debe ser positivo.')
  const charged = kind === 'rl' ? { q: 0, i: V / p.R } : { q: p.C * V, i: 0 }
  return computable(
    settings.fase === 'carga' ? buildDcRun(p, V, 'A', { q: 0, i: 0 }) : buildDcRun(p, V, 'B', charged),
  )
}

const UNITS = { R: 'Ω', L: 'H', C: 'F', f: 'Hz' } as const

/** The parts that the circuit has, each with its colour in the schematic and in the graphs. */
export const partsOf = ({ p }: RlcScenario) => PARTS.filter(({ part }) => p.kind.includes(part.toLowerCase()))

const PARTS = [
  { part: 'R', tone: 'plot-2' },
  { part: 'L', tone: 'plot-3' },
  { part: 'C', tone: 'plot-4' },
] as const

/** The transient that begins with the switch in a position, a charge and a current. */
function buildDcRun(
  p: RlcCircuit,
  V: number,
  pos: SwitchPosition,
  from: { q: number; i: number },
  wasFlipped = false,
) {
  const E = pos === 'A' ? V : 0
  const { info, at } = solveRlcDc({ ...p, E, q0: from.q, i0: from.i })
  const W = info.settle
  const most = peaks(at, W)
  const imax = most.i || 1
  return {
    tipo: 'dc' as const,
    /** It began at a flip of the switch, from whatever the circuit was doing. */
    wasFlipped,
    p,
    V,
    E,
    pos,
    info,
    at,
    W,
    k: W / 6,
    over: transientEnd(info),
    imax,
    vmax: Math.max(V, most.v),
    vCmax: V,
    lectura: (i: number) => `i = ${formatLive(i, imax, 'A')}`,
  }
}

/** The new transient begins where the circuit is. */
export const flipSwitch = ({ p, V, pos, at }: DcRun, t: number): DcRun =>
  buildDcRun(p, V, pos === 'A' ? 'B' : 'A', at(t), true)

function buildAcRun(p: RlcCircuit, V0: number, f: number, hasTransient: boolean) {
  demand(p.R > 0, 'En alterna usa R > 0: con R = 0 la curva de resonancia no tiene techo.')
  const { st, info, at: fromRest } = solveRlcAcTransient({ ...p, V0, f })
  const at = hasTransient ? fromRest : st.at
  const W = hasTransient ? Math.min(30 / f, Math.max(transientEnd(info), 3 / f)) : 2 / f
  const most = peaks(at, 2 * W)
  const res = rlcResonance(p)
  return {
    tipo: 'ac' as const,
    p,
    V0,
    f,
    st,
    res,
    hasTransient,
    at,
    W,
    /** Where the current is greatest or, without a resonance, where the reactance equals R. */
    corner: res?.f0 ?? 1 / (2 * Math.PI * info.tau),
    k: hasTransient ? W / 8 : 1 / (2.5 * f),
    over: hasTransient ? transientEnd(info) : 0,
    // A slow build-up outlasts the samples: the steady amplitudes count too.
    imax: Math.max(st.I0, most.i),
    vmax: Math.max(V0, most.v, st.I0 * st.XL, st.I0 * st.XC),
    vCmax: Math.max(most.vC, st.I0 * st.XC) || 1,
    lectura: () => `Irms = ${formatEngineering(st.Irms, 'A')}`,
  }
}

function peaks(at: ReturnType<typeof solveRlcAc>['at'], span: number) {
  const samples = Array.from({ length: 601 }, (_, step) => at((span * step) / 600))
  const most = (key: 'i' | 'vR' | 'vL' | 'vC') => Math.max(...samples.map((values) => Math.abs(values[key])))
  return { i: most('i'), vC: most('vC'), v: Math.max(most('vR'), most('vL'), most('vC')) }
}

function computable(run: RlcScenario): RlcScenario {
  const isWithin = (value: number) => value > 1e-100 && value < 1e100
  demand([run.W, run.imax, run.vmax].every(isWithin), 'Revisa los valores: son demasiado grandes o pequeños.')
  return run
}
