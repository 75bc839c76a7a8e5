/** The small passive networks that are studied part by part. */
import { demand } from '../../../../../domain/physics/checks.ts'
import { complex, ONE } from '../../../../../engines/complex/number.ts'
import { evaluate } from '../designer/polynomials.ts'
import { TURN } from '../designer/transfer.ts'
import { type PartKind, readFilterValue, UNITS } from '../numbers.ts'
import { type Branch, ladderTransfer, type Rational, terminated } from './branches.ts'

interface PassiveNetwork {
  nombre: string
  grupo: string
  tipo: 'lpf' | 'hpf' | 'bpf' | 'brf'
  usa: PartKind[]
  /** From input to output, by their parts' names; a shunt branch begins with a bar. The twin T is no ladder. */
  ramas: string[]
}

const network = (
  nombre: string,
  grupo: string,
  tipo: PassiveNetwork['tipo'],
  usa: string,
  ramas: string,
): PassiveNetwork => ({
  nombre,
  grupo,
  tipo,
  usa: [...usa] as PartKind[],
  ramas: ramas.split(' ').filter(Boolean),
})

export const PassiveNetworkTable = {
  rcLP: network('RC pasa bajos', 'Primer orden', 'lpf', 'RC', 'R |C'),
  rcHP: network('RC pasa altos', 'Primer orden', 'hpf', 'RC', 'C |R'),
  rlLP: network('RL pasa bajos', 'Primer orden', 'lpf', 'RL', 'L |R'),
  rlHP: network('RL pasa altos', 'Primer orden', 'hpf', 'RL', 'R |L'),
  lcLP: network('LC pasa bajos', 'LC, Pi y T', 'lpf', 'LC', 'L |C'),
  lcHP: network('LC pasa altos', 'LC, Pi y T', 'hpf', 'LC', 'C |L'),
  piLP: network('Pi pasa bajos', 'LC, Pi y T', 'lpf', 'LC', '|C1 L |C2'),
  tLP: network('T pasa bajos', 'LC, Pi y T', 'lpf', 'LC', 'L1 |C L2'),
  piHP: network('Pi pasa altos', 'LC, Pi y T', 'hpf', 'LC', '|L1 C |L2'),
  tHP: network('T pasa altos', 'LC, Pi y T', 'hpf', 'LC', 'C1 |L C2'),
  rlcBP: network('RLC pasa banda', 'De banda', 'bpf', 'RLC', 'L C |R'),
  rlcBR: network('RLC rechaza banda', 'De banda', 'brf', 'RLC', 'R |L+C'),
  twinT: network('Doble T', 'De banda', 'brf', 'RC', ''),
}
export type NetworkId = keyof typeof PassiveNetworkTable
export const NETWORK_IDS = Object.keys(PassiveNetworkTable) as NetworkId[]

/** Rs is 0 for an ideal source, RL infinite without a load, and a letter that the network lacks NaN. */
export type NetworkValues = Record<ValueKey, number>
export type ValueKey = PartKind | 'Rs' | 'RL'

export const VALUE_NOUNS: Record<ValueKey, string> = {
  R: 'resistencia R',
  L: 'inductancia L',
  C: 'capacidad C',
  Rs: 'resistencia de la fuente Rs',
  RL: 'resistencia de carga RL',
}

export function readNetworkValue(key: ValueKey, text: string): number {
  if (key === 'Rs' && !text.trim()) return 0
  if (key === 'RL' && /^(|∞|inf|infinito|sin carga)$/i.test(text.trim())) return Infinity
  const noun = VALUE_NOUNS[key]
  const value = readFilterValue(text, `la ${noun}`, UNITS[key[0] as PartKind])
  if (key === 'Rs') demand(value >= 0, `La ${noun} no puede ser negativa (0 = fuente ideal).`)
  else demand(value > 0, `La ${noun} debe ser positiva${key === 'RL' ? ' (o «sin carga»)' : ''}.`)
  demand(!value || (value >= 1e-18 && value <= 1e18), `La ${noun} está fuera de lo razonable.`)
  return value
}

/** A network and its values, as typed. */
export interface TypedNetwork extends Record<'R' | 'L' | 'C' | 'Rs' | 'RL', string> {
  red: NetworkId
}

export function readNetworkValues(state: TypedNetwork): NetworkValues {
  const values = { R: Number.NaN, L: Number.NaN, C: Number.NaN, Rs: 0, RL: Infinity }
  for (const key of [...PassiveNetworkTable[state.red].usa, 'Rs', 'RL'] as const)
    values[key] = readNetworkValue(key, state[key])
  return values
}

/** With its source and its load. */
export function networkBranches(id: NetworkId, values: NetworkValues): Branch[] {
  const branches = PassiveNetworkTable[id].ramas.map(
    (rama): Branch => ({
      lugar: rama.startsWith('|') ? 'paralelo' : 'serie',
      parts: rama
        .match(/[RLC]\d?/g)!
        .map((name) => ({ name, kind: name[0] as PartKind, value: values[name[0] as PartKind] })),
    }),
  )
  return terminated(branches, values.Rs, values.RL)
}

export function networkTransfer(id: NetworkId, values: NetworkValues): Rational {
  if (id !== 'twinT') return ladderTransfer(networkBranches(id, values))
  const { R, C, Rs, RL } = values
  const [tau, n, o] = [R * C, Rs / R, R / RL]
  return {
    num: [1, 0, tau * tau],
    den: [1 + n * o + 2 * o, (4 + 4 * n * o + 4 * n + 2 * o) * tau, (1 + n * o + 4 * n) * tau * tau],
  }
}

/** The textbook's cut-off or resonance, without source resistance or load. */
export function formulaFrequency(id: NetworkId, { R, L, C }: NetworkValues): number {
  const { usa } = PassiveNetworkTable[id]
  return (!usa.includes('L') ? 1 / (R * C) : !usa.includes('C') ? R / L : 1 / Math.sqrt(L * C)) / TURN
}

/** For 1 V at the source: what flows into and out of each T, and into the load. */
export function twinTCurrents(values: NetworkValues, f: number) {
  const { R, C, Rs, RL } = values
  const { num, den } = networkTransfer('twinT', values)
  const s = complex(0, TURN * f)
  const x = s.scale(R * C)
  const output = evaluate(num, s).div(evaluate(den, s))
  // With m = (input + output)/(2 + 2x), the upper T's middle is at m and the lower one's at x·m.
  const share = ONE.add(x).scale(2).inv()
  const backFlow = ONE.add(x.mul(x))
    .mul(share)
    .scale(Rs / R)
  const input = ONE.add(backFlow.mul(output)).div(ONE.add(ONE.add(x).scale(Rs / R)).sub(backFlow))
  const upper = input.add(output).mul(share)
  const lower = upper.mul(x)
  return {
    intoUpper: input.sub(upper).scale(1 / R),
    outOfUpper: upper.sub(output).scale(1 / R),
    intoLower: input.sub(lower).mul(s).scale(C),
    outOfLower: lower.sub(output).mul(s).scale(C),
    load: output.scale(1 / RL),
  }
}
