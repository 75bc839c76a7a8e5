/**
 * Each circuit twice: what ideal op-amps would put out, and what its nodes do for any outputs at all. The currents of
 * the ideal circuit are those of its nodes at the ideal outputs.
 */
import type { Choice, ConfigId, Values } from './configurations.ts'
import { createDiode, createNodeSolver } from './diode.ts'

/**
 * The array from `ideal`, the `y` given to `nodes` and the `vd` that it returns share one order,
 * an entry per op-amp. Where negative feedback closes the loop, the ideal outputs bring `vd` to
 * zero; a comparator's stays away from it.
 */
export interface Circuit {
  /**
   * The op-amps' outputs for the inputs u, their rates du and the capacitor's voltage z; NaN where there is no solution.
   * `before` are the outputs of a moment ago, which comparators remember.
   */
  ideal(u: number[], du: number[], z: number, before: number[]): number[]
  nodes(u: number[], y: number[], z: number): Nodes
  /** Where the nodes would add a diode's leak to the textbook output. */
  idealOutput?(u: number[]): number
  /** With ideal op-amps, dz/dt = gain·u − decay·z. An infinite decay means z = u. */
  capacitor?: { gain: number; decay: number }
  /** 1/β: the closed loop's bandwidth is GBW divided by it. */
  noiseGain?: number
}

export interface Nodes {
  /** v₊ − v₋ of each op-amp. */
  vd: number[]
  /**
   * Set just by the circuits that declare a `capacitor`: the rate of z for the outputs given,
   * which need not be the ideal ones.
   */
  dz?: number
  /** The output `vo`, and the extra channels. */
  out: Record<string, number>
  /** By part. */
  i: Record<string, number>
}

/**
 * `other` picks the variant: a third input for the adder, the trigger without its plain
 * comparator, a floating load for the Howland source, or the full-wave rectifier.
 */
export const createCircuit = ({ id, other }: Choice, values: Values, Vsat: number) =>
  CIRCUITS[id](values, other, Vsat)

/** The inverting trigger's thresholds, around their centre. */
export function schmittThresholds({ R1, R2, Vref }: Values, Vsat: number) {
  // With R1 = 1, R2 = 9, Vref = 1 and Vsat = 10, the centre is 0.9 and the half width 1, so the
  // thresholds are 1.9 and −0.1.
  const [centre, half] = [(Vref * R2) / (R1 + R2), (Vsat * R1) / (R1 + R2)]
  return { centre, VTH: centre + half, VTL: centre - half }
}

/** The voltage where two resistors meet, from the voltages at their other ends. */
const divider = (a: number, Ra: number, b: number, Rb: number) => (a / Ra + b / Rb) / (1 / Ra + 1 / Rb)

const CIRCUITS: Record<ConfigId, (values: Values, other: boolean, Vsat: number) => Circuit> = {
  inversor: ({ R1, R2 }) => ({
    noiseGain: 1 + R2 / R1,
    ideal: ([Vi = 0]) => [(-R2 / R1) * Vi],
    nodes([Vi = 0], [y = 0]) {
      // The op-amp's input takes no current, so one current crosses both resistors. With R1 = 1,
      // R2 = 10 and Vi = 1, an output of −10 puts the divider, and so vd, at 0.
      const i = (Vi - y) / (R1 + R2)
      return { vd: [-divider(Vi, R1, y, R2)], out: { vo: y }, i: { R1: i, R2: i } }
    },
  }),
  noinversor: ({ R1, R2 }) => ({
    noiseGain: 1 + R2 / R1,
    ideal: ([Vi = 0]) => [(1 + R2 / R1) * Vi],
    nodes([Vi = 0], [y = 0]) {
      const i = y / (R1 + R2)
      return { vd: [Vi - i * R1], out: { vo: y }, i: { R1: i, R2: i } }
    },
  }),
  seguidor: () => ({
    noiseGain: 1,
    ideal: (u) => u,
    nodes: ([Vi = 0], [y = 0]) => ({ vd: [Vi - y], out: { vo: y }, i: {} }),
  }),
  sumador({ R1, R2, R3, Rf }, three) {
    // A conductance of 0 takes the third input out of the sum, the noise gain and the currents at
    // once.
    const [g1, g2, g3] = [1 / R1, 1 / R2, three ? 1 / R3 : 0]
    const fed = ([V1 = 0, V2 = 0, V3 = 0]: number[]) => V1 * g1 + V2 * g2 + V3 * g3
    return {
      noiseGain: 1 + Rf * (g1 + g2 + g3),
      ideal: (u) => [-Rf * fed(u)],
      nodes(u, [y = 0]) {
        const v = (fed(u) + y / Rf) / (g1 + g2 + g3 + 1 / Rf)
        return {
          vd: [-v],
          out: { vo: y },
          i: { R1: (u[0]! - v) * g1, R2: (u[1]! - v) * g2, R3: ((u[2] ?? 0) - v) * g3, Rf: (v - y) / Rf },
        }
      },
    }
  },
  restador: ({ R1, R2, R3, R4 }) => ({
    noiseGain: 1 + R2 / R1,
    // With R2/R1 = R4/R3 this comes down to (V2 − V1)·R2/R1: for a ratio of 10, inputs of 1 and
    // 1.1 give 1.1·(10/11)·11 − 10 = 1.
    ideal: ([V1 = 0, V2 = 0]) => [divider(V2, R3, 0, R4) * (1 + R2 / R1) - (V1 * R2) / R1],
    nodes([V1 = 0, V2 = 0], [y = 0]) {
      const [upper, lower] = [(V1 - y) / (R1 + R2), V2 / (R3 + R4)]
      return {
        vd: [lower * R4 - divider(V1, R1, y, R2)],
        out: { vo: y },
        i: { R1: upper, R2: upper, R3: lower, R4: lower },
      }
    },
  }),
  instrumentacion: ({ R, RG, R2, R3 }) => ({
    noiseGain: 1 + (2 * R) / RG,
    ideal([V1 = 0, V2 = 0]) {
      // RG sees V1 − V2, and its current also crosses both R. With R = 10, RG = 1, V1 = 0 and V2 =
      // 0.1, drop is −1 and the first outputs are −1 and 1.1, a difference 21 times that of the
      // inputs.
      const drop = ((V1 - V2) * R) / RG
      return [V1 + drop, V2 - drop, (R3 / R2) * (V2 - V1 - 2 * drop)]
    },
    nodes([V1 = 0, V2 = 0], [y1 = 0, y2 = 0, y3 = 0]) {
      // g runs from y1 to y2 through RG, a from y1 to y3, and b from y2 to ground.
      const [g, a, b] = [(y1 - y2) / (2 * R + RG), (y1 - y3) / (R2 + R3), y2 / (R2 + R3)]
      return {
        vd: [V1 - y1 + g * R, V2 - y2 - g * R, b * R3 - y3 - a * R3],
        out: { vo: y3, y1, y2 },
        i: { Ra: g, RG: g, Rb: g, R2a: a, R3a: a, R2b: b, R3b: b },
      }
    },
  }),
  integrador: ({ R, C, Rf }) => ({
    capacitor: { gain: 1 / (R * C), decay: 1 / (Rf * C) },
    ideal: (_u, _du, z) => [-z],
    nodes([Vi = 0], [y = 0], z) {
      // The inverting node stands at y + z. What comes through R and does not leak through Rf
      // charges the capacitor; an infinite Rf leaves no leak.
      const i = (Vi - y - z) / R
      return { vd: [-y - z], dz: (i - z / Rf) / C, out: { vo: y }, i: { R: i, Rf: z / Rf, C: i - z / Rf } }
    },
  }),
  derivador: ({ C, R, Rs }) => ({
    capacitor: { gain: 1 / (Rs * C), decay: 1 / (Rs * C) },
    // Without Rs the capacitor follows the input and the output needs its rate; with Rs the
    // current comes from Vi − z, and the rate goes unused.
    ideal: ([Vi = 0], [rate = 0], z) => [Rs ? (-R * (Vi - z)) / Rs : -R * C * rate],
    nodes([Vi = 0], [y = 0], z) {
      const i = (Vi - z - y) / (R + Rs)
      return { vd: [Rs * i + z - Vi], dz: i / C, out: { vo: y }, i: { C: i, Rs: i, R: i } }
    },
  }),
  comparador: ({ Vref }, _, Vsat) => ({
    // At Vi = Vref the sign is 0, so `||` keeps the earlier output, or −Vsat if there was none.
    ideal: ([Vi = 0], _du, _z, [before = -Vsat]) => [Math.sign(Vi - Vref) * Vsat || before],
    nodes: ([Vi = 0], [y = 0]) => ({ vd: [Vi - Vref], out: { vo: y }, i: {} }),
  }),
  schmitt(values, alone, Vsat) {
    const { R1, R2, Vref } = values
    const { centre, VTH, VTL } = schmittThresholds(values, Vsat)
    const count = alone ? 1 : 2
    return {
      // Between the thresholds the trigger keeps its earlier output. Without one it starts on the
      // side that the centre decides, and the plain comparator borrows that start for an input
      // exactly at the centre.
      ideal([Vi = 0], _du, _z, [before = Vi < centre ? Vsat : -Vsat, plain = before]) {
        return [Vi > VTH ? -Vsat : Vi < VTL ? Vsat : before, Math.sign(centre - Vi) * Vsat || plain].slice(
          0,
          count,
        )
      },
      nodes([Vi = 0], [y = 0, comp = 0]) {
        // The feedback is positive: at y = Vsat the first vd is VTH − Vi, and at −Vsat it is VTL −
        // Vi.
        const i = (y - Vref) / (R1 + R2)
        return {
          vd: [Vref + i * R1 - Vi, centre - Vi].slice(0, count),
          out: { vo: y, comp },
          i: { R1: i, R2: i },
        }
      },
    }
  },
  transimpedancia: ({ Rf }) => ({
    noiseGain: 1,
    ideal: ([Ii = 0]) => [-Rf * Ii],
    nodes: ([Ii = 0], [y = 0]) => ({ vd: [-y - Ii * Rf], out: { vo: y }, i: { Rf: Ii } }),
  }),
  howland: (values, floating) => (floating ? floatingLoad(values) : groundedLoad(values)),
  log({ R, Is, T }) {
    const [{ VT, current }, solve] = [createDiode(Is, T), createNodeSolver()]
    return {
      // The diode passes no more than Is backwards, so an input that asks for Is or more has no
      // solution. The log1p keeps its digits for small inputs.
      ideal: ([Vi = 0]) => [Vi / R > -Is ? -VT * Math.log1p(Vi / (R * Is)) : Number.NaN],
      nodes([Vi = 0], [y = 0]) {
        // The inverting node settles where the resistor's current equals the diode's, so both are
        // reported from the resistor.
        const v = solve((v) => (Vi - v) / R - current(v - y), [Vi, y])
        return { vd: [-v], out: { vo: y }, i: { R: (Vi - v) / R, D: (Vi - v) / R } }
      },
    }
  },
  antilog({ R, Is, T }) {
    const [{ VT, current }, solve] = [createDiode(Is, T), createNodeSolver()]
    return {
      ideal: ([Vi = 0]) => [-R * Is * Math.expm1(Vi / VT)],
      nodes([Vi = 0], [y = 0]) {
        const v = solve((v) => current(Vi - v) - (v - y) / R, [Vi, y])
        return { vd: [-v], out: { vo: y }, i: { R: (v - y) / R, D: (v - y) / R } }
      },
    }
  },
  rectificador: (values, full) => (full ? fullWave(values) : halfWave(values)),
}

function floatingLoad({ R1, RL }: Values): Circuit {
  // An infinite load opens the feedback path, so there is neither an ideal output nor a noise
  // gain.
  const isOpen = !Number.isFinite(RL)
  return {
    noiseGain: isOpen ? undefined : 1 + RL / R1,
    ideal: ([Vi = 0]) => [isOpen ? Number.NaN : (-Vi * RL) / R1],
    nodes([Vi = 0], [y = 0]) {
      const i = (Vi - y) / (R1 + RL)
      // vL is taken as a difference of voltages because i·RL would be 0·∞ with an open load.
      return { vd: [i * R1 - Vi], out: { vo: i, y, vL: Vi - i * R1 - y }, i: { R1: i, RL: i } }
    },
  }
}

function groundedLoad({ R1, R2, R3, R4, RL }: Values): Circuit {
  // Where it is not positive, the positive feedback wins.
  const margin = 1 + R3 / RL - (R2 * R3) / (R1 * R4)
  return {
    // With R2/R1 = R4/R3 the margin is R3/RL and the load gets Vi/R3 whatever RL is. With all four
    // at 1 and RL = 0.5, the margin is 2, y = Vi, vL = Vi/2 and the load current is Vi.
    ideal: ([Vi = 0]) => [margin > 1e-12 ? (Vi * (1 + R2 / R1)) / margin : Number.NaN],
    nodes([Vi = 0], [y = 0]) {
      const [i, vL] = [y / (R1 + R2), (Vi / R3 + y / R4) / (1 / R3 + 1 / R4 + 1 / RL)]
      return {
        vd: [vL - i * R1],
        out: { vo: vL / RL, y, vL },
        i: { R1: i, R2: i, R3: (Vi - vL) / R3, R4: (y - vL) / R4, RL: vL / RL },
      }
    },
  }
}

/** In both rectifiers the inverting node's own equation gives the next node from it, which leaves one unknown. */
function halfWave({ R1, R2, Is }: Values): Circuit {
  const [{ current, drop }, solve] = [createDiode(Is, 27), createNodeSolver()]
  return {
    // For negative inputs D2 conducts and the op-amp sits one drop above the output; otherwise D1
    // takes Vi/R1 and holds the op-amp one drop below zero.
    ideal: ([Vi = 0]) => [Vi < 0 ? (-R2 / R1) * Vi + drop(-Vi / R1) : -drop(Vi / R1)],
    idealOutput: ([Vi = 0]) => Math.max(0, (-R2 / R1) * Vi),
    nodes([Vi = 0], [y = 0]) {
      // The current that R2 must bring to the inverting node to balance R1 and D1. D2 has to
      // supply the same, and that is the equation solved for v.
      const back = (v: number) => current(v - y) - (Vi - v) / R1
      const v = solve((v) => current(y - v - R2 * back(v)) - back(v), [Vi, y])
      const i = back(v)
      return {
        vd: [-v],
        out: { vo: v + R2 * i, y },
        i: { R1: (Vi - v) / R1, R2: i, D1: current(v - y), D2: i },
      }
    },
  }
}

function fullWave({ R1: R, Rf, Is }: Values): Circuit {
  const [{ current, drop }, solve] = [createDiode(Is, 27), createNodeSolver()]
  return {
    // For Vi > 0 the half-wave node is at −Vi, and D2 carries Vi/R from R2 plus 2·Vi/R from R4,
    // which is R/2. The second op-amp then sums Vi − 2·Vi. For Vi < 0 that node is at 0 and Vi
    // alone is summed, so both signs come out positive.
    ideal: ([Vi = 0]) => [Vi > 0 ? -Vi - drop((3 * Vi) / R) : drop(-Vi / R), (Rf / R) * Math.abs(Vi)],
    nodes([Vi = 0], [y1 = 0, y2 = 0]) {
      // From a trial v at the first inverting node, `half` gives the half-wave node, `summing` the
      // second inverting node, and `intoHalf` the current reaching the half-wave node through R2
      // and R4. The right v makes that current equal to D2's.
      const half = (v: number) => 2 * v - Vi - R * current(y1 - v)
      const summing = (h: number) => (Vi + 2 * h + (y2 * R) / Rf) / (3 + R / Rf)
      const intoHalf = (v: number, h: number) => (v - 3 * h + 2 * summing(h)) / R
      const v = solve((v) => intoHalf(v, half(v)) - current(half(v) - y1), [Vi, y1, y2])
      const [h, s] = [half(v), summing(half(v))]
      return {
        vd: [-v, -s],
        out: { vo: y2, y: y1 },
        i: {
          R1: (Vi - v) / R,
          R2: (h - v) / R,
          D1: current(y1 - v),
          D2: intoHalf(v, h),
          R4: (2 * (h - s)) / R,
          R5: (Vi - s) / R,
          Rf: (s - y2) / Rf,
        },
      }
    },
  }
}
