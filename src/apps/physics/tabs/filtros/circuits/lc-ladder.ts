import { demand } from '../../../../../domain/physics/checks.ts'
import { complex } from '../../../../../engines/complex/number.ts'
import { chebyshevAxes, halfPowerBessel, rippleFactor } from '../designer/approximations.ts'
import { add, findPolynomialRoots, fromRoots, multiply } from '../designer/polynomials.ts'
import type { FilterSpec } from '../designer/requirements.ts'
import { type FilterZpk, TURN } from '../designer/transfer.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { type Branch, branchOf } from './branches.ts'
import { chooseCapacitor, type ResistorSeries, roundPart } from './stages.ts'

/** Between its source and its load, it gives `factor` times H(s). */
export interface LadderNetwork {
  elementos: Branch[]
  Rs: number
  RL: number
  factor: number
  /** The prototype's values; none for the RC network, which has neither source resistance nor load. */
  g: number[]
}

/** Throws for the designs that no ladder realises. It begins with a shunt branch. */
export function designLcLadder(spec: FilterSpec, zpk: FilterZpk, readR0: () => number): LadderNetwork {
  const { tipo, aprox } = spec
  demand(
    tipo !== 'allpass',
    'Un pasa todo pasivo necesita una red en celosía (puente), no una escalera: elige una realización activa.',
  )
  demand(
    aprox !== 'cheby2' && aprox !== 'ellip',
    'Chebyshev II y elíptico tienen ceros de transmisión: la escalera necesita resonadores LC en las ramas y su síntesis no está aquí. Elige una realización activa (biquad Tow-Thomas).',
  )
  if (zpk.p.length === 1) return rcNetwork(-zpk.p[0]!.re, tipo === 'hpf')
  const R0 = readR0()
  const { g, load } = LADDER_VALUES[aprox](spec)
  const elementos = g.map((value, at) => denormalize(spec, R0, value, at + 1))
  return { elementos, Rs: R0, RL: load * R0, factor: Math.sqrt(load) / 2, g }
}

/** The source and the load keep their values. */
export const roundLadder = (network: LadderNetwork, series: ResistorSeries): LadderNetwork => ({
  ...network,
  elementos: network.elementos.map((branch) => ({
    ...branch,
    parts: branch.parts.map((part) => ({ ...part, value: roundPart(part.kind, part.value, series) })),
  })),
})

function rcNetwork(w: number, isHighPass: boolean): LadderNetwork {
  const C = chooseCapacitor(w)
  const values = { C, R: 1 / (w * C) }
  const [along, across] = isHighPass ? (['C', 'R'] as const) : (['R', 'C'] as const)
  const elementos = [branchOf('serie', along, values[along]), branchOf('paralelo', across, values[across])]
  return { elementos, Rs: 0, RL: Infinity, factor: 1, g: [] }
}

/** For a source of 1 Ω and an edge at 1 rad/s. */
const LADDER_VALUES = {
  butter: ({ n }: FilterSpec) => ({ g: sines(n).map((a) => 2 * a), load: 1 }),
  cheby1: chebyshevLadderValues,
  bessel: besselLadderValues,
}

const sines = (n: number) =>
  Array.from({ length: n }, (_, at) => Math.sin(((2 * at + 1) * Math.PI) / (2 * n)))

function chebyshevLadderValues({ n, rp }: FilterSpec) {
  const epsilon = rippleFactor(rp)
  const [gamma] = chebyshevAxes(n, epsilon)
  const a = sines(n)
  const g = [(2 * a[0]!) / gamma]
  for (let k = 1; k < n; k++)
    g.push((4 * a[k - 1]! * a[k]!) / ((gamma ** 2 + Math.sin((k * Math.PI) / n) ** 2) * g[k - 1]!))
  // An even order ends in a series coil, and its load is tanh²(β/4).
  return { g, load: n % 2 ? 1 : Math.exp(-2 * Math.asinh(epsilon)) }
}

/** Darlington: P/D reflects what H does not pass, and the admittance (D + P)/(D − P) unrolls as a continued fraction. */
function besselLadderValues({ n }: FilterSpec) {
  const D = halfPowerBessel(n)
  const squared = multiply(
    D,
    D.map((coefficient, k) => (k % 2 ? -coefficient : coefficient)),
  )
  const roots = findPolynomialRoots(squared.filter((_, k) => k > 0 && k % 2 === 0)).map((x) => x.sqrt().neg())
  const P = fromRoots([complex(0), ...roots])
  let [top, bottom] = [add(D, P), add(D, P, -1).slice(0, n)]
  const g: number[] = []
  for (let degree = n; degree > 0; degree--) {
    g.push(top[degree]! / bottom[degree - 1]!)
    ;[top, bottom] = [bottom, add(top, [0, ...bottom], -g.at(-1)!).slice(0, degree - 1)]
  }
  return { g, load: 1 }
}

/** The k-th element as in a low- or high-pass with the band's width for its cut-off; a band then tunes it to its centre. */
function denormalize({ tipo, f, B }: FilterSpec, R0: number, g: number, k: number): Branch {
  const { banda } = FilterTypeTable[tipo]
  const isShunt = k % 2 === 1
  const lugar = isShunt ? 'paralelo' : 'serie'
  const isInverted = tipo !== 'lpf' && tipo !== 'bpf'
  const isCapacitor = isShunt !== isInverted
  const value = ((isInverted ? 1 / g : g) * (isCapacitor ? 1 / R0 : R0)) / (TURN * (banda ? B : f))
  if (!banda) return branchOf(lugar, `${isCapacitor ? 'C' : 'L'}${k}`, value)
  const tuning = 1 / ((TURN * f) ** 2 * value)
  const [L, C] = isCapacitor ? [tuning, value] : [value, tuning]
  return {
    lugar,
    isTank: isCapacitor,
    parts: [
      { name: `L${k}`, kind: 'L', value: L },
      { name: `C${k}`, kind: 'C', value: C },
    ],
  }
}
