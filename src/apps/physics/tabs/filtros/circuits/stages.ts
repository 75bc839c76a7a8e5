/** One op-amp stage for each section of a cascade. */
import { demand } from '../../../../../domain/physics/checks.ts'
import { ESeriesTable, nearestESeriesValue } from '../../../../../domain/physics/electricity/e-series.ts'
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import { type ComplexNumber, complex, ONE } from '../../../../../engines/complex/number.ts'
import { type FilterSection, SECTION_CLASS_NAMES, type SectionClass } from '../designer/cascade.ts'
import { evaluate, type Polynomial } from '../designer/polynomials.ts'
import { TURN } from '../designer/transfer.ts'
import type { PartKind } from '../numbers.ts'

/**
 * The keys are also the beginnings of stage names: realizeStage joins 'sk' and 'LP' to 'skLP'. The
 * count of op-amps is for one section of second order.
 */
export const TopologyTable = {
  sk: { nombre: 'Sallen-Key', opamps: 1 },
  mfb: { nombre: 'MFB', opamps: 1 },
  khn: { nombre: 'Variable de estado (KHN)', opamps: 3 },
  tt: { nombre: 'Biquad Tow-Thomas', opamps: 3 },
}
export type TopologyId = keyof typeof TopologyTable

/** Capacitors and coils are always of E12. */
export type ResistorSeries = 'E12' | 'E24'

/** In Ω and F, by the name of the part. */
export type PartValues = Record<string, number>

/**
 * Both sets of values have the same part names, so stageTransfer can take either with the same
 * tipo.
 */
export interface ActiveStage {
  tipo: StageType
  sec: FilterSection
  ideal: PartValues
  /** The same, of the values that are made. */
  real: PartValues
  nota?: string
}

export type StageType = keyof typeof STAGES

/** Throws when the topology cannot realise the section. One of first order is an RC network in any. */
export function realizeStage(sec: FilterSection, topology: TopologyId, series: ResistorSeries): ActiveStage {
  const { clase, w0, b } = sec
  // A first-order section has no Q, and the parts of its stage do not read it.
  const Q = sec.Q ?? Number.NaN
  // First order is settled before the topology is looked at, and Tow-Thomas takes any other class.
  // The rest depends on the joined name: 'mfbnotch' is no key of STAGES, so the demand below
  // refuses it.
  const tipo = FIRST_ORDER[clase] ?? (topology === 'tt' ? 'tt' : topology + clase)
  demand(
    isStageType(tipo),
    `${TopologyTable[topology].nombre} no realiza una sección ${REFUSED_AS[clase] ?? SECTION_CLASS_NAMES[clase]}`,
  )
  const C = chooseCapacitor(w0)
  // With ω₀ = 10⁴ rad/s the capacitor is 10 nF and R = 1/(10⁴ · 10⁻⁸) = 10 kΩ.
  const ideal: PartValues = STAGES[tipo].parts({ C, R: 1 / (w0 * C), Q, w0, b })
  // Each part is rounded by itself, so ω₀, Q and the gain of the real stage can drift from those
  // of the section.
  const real = Object.fromEntries(
    Object.entries(ideal).map(([name, value]) => [name, roundPart(kindOf(name), value, series)]),
  )
  const isWeak = tipo === 'mfbBP' && mfbGain(Q) !== 1
  const nota = `Q = ${formatDecimal(Q, 3)} es bajo: la sección MFB solo da ganancia ${formatDecimal(mfbGain(Q), 3)} en ω₀.`
  return { tipo, sec, ideal, real, nota: isWeak ? nota : undefined }
}

/**
 * The values must come from a stage of this same tipo: the cast promises all names of Parts, while
 * a stage makes only those it needs.
 */
export const stageTransfer = (tipo: StageType, values: PartValues): Transfer =>
  STAGES[tipo].transfer(values as Parts)

export function cascadeResponse(
  stages: readonly ActiveStage[],
  values: 'ideal' | 'real',
  f: number,
): ComplexNumber {
  // The responses are simply multiplied, as if no stage loaded the one before it. An empty chain
  // gives 1.
  const s = complex(0, TURN * f)
  return stages.reduce((product, stage) => {
    const { b, a } = stageTransfer(stage.tipo, stage[values])
    return product.mul(evaluate(b, s).div(evaluate(a, s)))
  }, ONE)
}

/**
 * A part's name must therefore begin with the letter of its kind, in either case: 'rf' is a
 * resistor and 'Cb' a capacitor.
 */
export const kindOf = (name: string) => name[0]!.toUpperCase() as PartKind

export const roundPart = (kind: PartKind, value: number, series: ResistorSeries) =>
  nearestESeriesValue(value, kind === 'R' ? series : 'E12')

/** One that makes the resistors about 10 kΩ, as far as capacitors are practical. */
export const chooseCapacitor = (w0: number) =>
  nearestESeriesValue(Math.min(1e-5, Math.max(1e-10, 1e-4 / w0)), 'E12')

/** To E12. What only rounding has put above a value of the series stays there. */
export function roundUpToSeries(value: number): number {
  // The value must be positive. For 9e-9 the decade is −9 and nothing up to 8.2 suffices, so the
  // added 10 gives 1e-8.
  const decade = Math.floor(Math.log10(value))
  return [...ESeriesTable.E12, 10]
    .map((digits) => Number(`${digits}e${decade}`))
    .find((made) => made >= value * (1 - 1e-9))!
}

/** The gain K of an MFB band-pass at ω₀, which must stay below 2Q². */
export const mfbGain = (Q: number) => (2 * Q * Q > 1.1 ? 1 : Q * Q)

/**
 * Numerator and denominator, as coefficients of rising powers of s. In each stage the last
 * coefficient of a is 1.
 */
type Transfer = Record<'b' | 'a', Polynomial>
type Parts = Record<
  | 'R'
  | 'R1'
  | 'R2'
  | 'R3'
  | 'R5'
  | 'Rb'
  | 'Rc'
  | 'Rd'
  | 'Rf'
  | 'Ri1'
  | 'Ri2'
  | 'r1'
  | 'r2'
  | 'rf'
  | 'rg'
  | 'C'
  | 'C1'
  | 'C2'
  | 'C3'
  | 'Ca'
  | 'Cb',
  number
>

interface Stage {
  /** From the section and the chosen capacitor C, with R = 1/(ω₀C). */
  parts(section: Record<'C' | 'R' | 'Q' | 'w0', number> & { b: Polynomial }): PartValues
  /**
   * Must work from the parts alone, not from the section, because it is also given the rounded
   * values.
   */
  transfer(parts: Parts): Transfer
}

/** The resistors that only set a ratio. */
const FIXED = 10e3

const FIRST_ORDER: Partial<Record<SectionClass, string>> = { LP1: 'rcLP', HP1: 'rcHP', AP1: 'ap1' }
/**
 * Changes only the wording of the refusal; what is refused depends on the keys of STAGES.
 */
const REFUSED_AS: Partial<Record<SectionClass, string>> = {
  notch: 'muesca (ceros en jω₀)',
  LPN: 'elíptica con ceros en jω',
  HPN: 'elíptica con ceros en jω',
}

/** Its three outputs differ only in the numerator, which is K times the given one. */
const stateVariable = (numerator: (tau1: number, tau2: number) => Polynomial): Stage => ({
  parts({ C, R, Q }) {
    demand(
      Q > 0.5 + 1e-9,
      `La variable de estado KHN necesita Q > 0,5 (esta sección tiene Q = ${formatDecimal(Q, 3)})`,
    )
    // R3 sets Q and would be zero at Q = 0.5. For Q = 2 it is 30 kΩ, the damping R2 · summed is
    // 0.5 = 1/Q, and the numerator's factor K is 1.5, which realizeFilter takes into g.
    return { C1: C, C2: C, Ri1: R, Ri2: R, R1: FIXED, Rf: FIXED, R2: FIXED, R3: (2 * Q - 1) * FIXED }
  },
  transfer({ C1, C2, Ri1, Ri2, R1, Rf, R2, R3 }) {
    const [tau1, tau2, summed] = [Ri1 * C1, Ri2 * C2, (1 + Rf / R1) / (R2 + R3)]
    return {
      b: numerator(tau1, tau2).map((coefficient) => R3 * summed * coefficient),
      a: [Rf / R1 / (tau1 * tau2), (R2 * summed) / tau1, 1],
    }
  },
})

const STAGES = {
  rcLP: {
    parts: ({ R, C }) => ({ R, C }),
    transfer: ({ R, C }) => ({ b: [1 / (R * C)], a: [1 / (R * C), 1] }),
  },
  rcHP: {
    parts: ({ R, C }) => ({ R, C }),
    transfer: ({ R, C }) => ({ b: [0, 1], a: [1 / (R * C), 1] }),
  },
  ap1: {
    parts: ({ R, C }) => ({ R, C, rf: FIXED, rg: FIXED }),
    // The gain is 1 at all frequencies only while rf = rg. Both are FIXED, so rounding keeps them
    // equal.
    transfer: ({ R, C, rf, rg }) => ({ b: [1 / (R * C), -rf / rg], a: [1 / (R * C), 1] }),
  },
  skLP: {
    parts({ C, R, Q }) {
      // Real resistors need C1 ≥ 4Q²C, or the root below is of a negative number. The 1.1 adds a
      // margin: Q = 1 and C = 10 nF ask for 44 nF and get 47 nF.
      const C1 = roundUpToSeries(1.1 * 4 * Q * Q * C)
      // The sum and the product of R1 and R2, which fix Q and ω₀; the two resistors are the roots
      // of a quadratic.
      const [sum, product] = [R / Q, (R * R * C) / C1]
      const R2 = (sum + Math.sqrt(sum * sum - 4 * product)) / 2
      // Dividing the product avoids subtracting two nearly equal numbers for the smaller root.
      return { R1: product / R2, R2, C1, C2: C }
    },
    transfer({ R1, R2, C1, C2 }) {
      const square = 1 / (R1 * R2 * C1 * C2)
      return { b: [square], a: [square, (R1 + R2) / (R1 * R2 * C1), 1] }
    },
  },
  skHP: {
    // The product R1 · R2 stays R², which keeps ω₀, while their ratio sets Q. With Q = 1 and R =
    // 10 kΩ they are 5 kΩ and 20 kΩ.
    parts: ({ C, R, Q }) => ({ C1: C, C2: C, R1: R / (2 * Q), R2: 2 * Q * R }),
    transfer: ({ C1, C2, R1, R2 }) => ({
      b: [0, 0, 1],
      a: [1 / (C1 * C2 * R1 * R2), (C1 + C2) / (C1 * C2 * R2), 1],
    }),
  },
  mfbLP: {
    parts({ C, Q, w0 }) {
      // Here the root needs C1 ≥ 8Q²C. Q = 1 and C = 10 nF ask for 88 nF and get 100 nF.
      const C1 = roundUpToSeries(1.1 * 8 * Q * Q * C)
      // The sum of the three conductances, which sets the damping. With R1 = R3 = 1/G the rest,
      // total − 2G, belongs to R2, and ω₀ requires G · (total − 2G) = ω₀²C1·C.
      const total = (w0 * C1) / Q
      const root = Math.sqrt(total * total - 8 * w0 * w0 * C1 * C)
      // Of the two conductances that do, the one that makes the resistors more alike.
      const spread = (G: number) => Math.abs(Math.log((total - 2 * G) / G))
      const G = [(total + root) / 4, (total - root) / 4].sort((one, other) => spread(one) - spread(other))[0]!
      // Equal R1 and R3 make the gain at rest −1.
      return { R1: 1 / G, R3: 1 / G, R2: 1 / (total - 2 * G), C1, C2: C }
    },
    transfer: ({ R1, R2, R3, C1, C2 }) => ({
      b: [-1 / (R1 * R2 * C1 * C2)],
      a: [1 / (R2 * R3 * C1 * C2), (1 / R1 + 1 / R2 + 1 / R3) / C1, 1],
    }),
  },
  mfbHP: {
    // The 3 comes from the three equal capacitors that add up in the damping term.
    parts: ({ C, R, Q }) => ({ C1: C, C2: C, C3: C, R1: R / (3 * Q), R2: 3 * Q * R }),
    transfer: ({ C1, C2, C3, R1, R2 }) => ({
      b: [0, 0, -C1 / C3],
      a: [1 / (R1 * R2 * C2 * C3), (C1 + C2 + C3) / (C2 * C3 * R2), 1],
    }),
  },
  mfbBP: {
    // For Q = 0.5 the gain is 0.25, and R1 and R2 are both 2R. A gain of 1 would make R2 negative,
    // since 2Q² is only 0.5.
    parts: ({ C, R, Q }) => ({
      C1: C,
      C2: C,
      R3: 2 * Q * R,
      R1: (Q * R) / mfbGain(Q),
      R2: (Q * R) / (2 * Q * Q - mfbGain(Q)),
    }),
    transfer: ({ C1, C2, R1, R2, R3 }) => ({
      b: [0, -1 / (R1 * C2)],
      a: [(1 / R1 + 1 / R2) / (C1 * C2 * R3), (C1 + C2) / (C1 * C2 * R3), 1],
    }),
  },
  khnLP: stateVariable((tau1, tau2) => [1 / (tau1 * tau2)]),
  khnHP: stateVariable(() => [0, 0, 1]),
  khnBP: stateVariable((tau1) => [0, -1 / tau1]),
  tt: {
    // Each term of the numerator is a path from the input.
    parts: ({ C, R, Q, b: [b0 = 0, b1 = 0, b2 = 0] }) => ({
      ...{ Ca: C, Cb: C, Rb: R, Rc: R, Rd: Q * R, r1: FIXED, r2: FIXED },
      ...(b2 > 0 && { C1: b2 * C }),
      ...(b1 > 0 && { R1: 1 / (b1 * C) }),
      ...(b1 < 0 && { R3: -FIXED / (R * C * b1) }),
      ...(b0 > 0 && { R5: 1 / (C * C * R * b0) }),
    }),
    // Parts that the section did not need are absent, and their defaults, no capacitance or
    // infinite resistance, remove their path. With ideal values the numerator is that of the
    // section with its sign reversed.
    transfer: ({ Ca, Cb, Rb, Rc, Rd, r1, r2, C1 = 0, R1 = Infinity, R3 = Infinity, R5 = Infinity }) => ({
      b: [-r2 / (r1 * Ca * Cb * R5 * Rb), -(1 / R1 - r2 / (R3 * Rb)) / Ca, -C1 / Ca],
      a: [r2 / (r1 * Ca * Cb * Rc * Rb), 1 / (Ca * Rd), 1],
    }),
  },
} satisfies Record<string, Stage>

const isStageType = (id: string): id is StageType => Object.hasOwn(STAGES, id)
