/** What each circuit does, in one line and in steps from its node equations, with the user's numbers. */
import {
  formatDecimal,
  formatEngineering,
  formatTexQuantity,
  formatTexNumber as n,
} from '../../../../domain/physics/electricity/electric-values.ts'
import { schmittThresholds } from '../../../../domain/physics/op-amp/circuits.ts'
import type { ConfigId, Values } from '../../../../domain/physics/op-amp/configurations.ts'
import { thermalVoltage } from '../../../../domain/physics/op-amp/diode.ts'
import type { Experiment } from '../../../../domain/physics/op-amp/simulator.ts'
import type { StepRecord } from '../../../../engines/engine.ts'

/**
 * Builds the circuit's whole entry, steps included, and keeps only the one-line relation.
 */
export const idealRelationText = ({ id, values, other, opamp }: Experiment) =>
  FORMULAS[id](values, other, opamp.Vsat).relation

/** `noiseGain` is the circuit's, where it has one. */
export function opAmpFormulaSteps(
  { id, values, other, opamp, real }: Experiment,
  noiseGain?: number,
): StepRecord[] {
  const { steps } = FORMULAS[id](values, other, opamp.Vsat)
  // An ideal op-amp has no bandwidth step, and a missing or zero gain leaves it out too, as the
  // gain is a divisor below.
  if (!real || !noiseGain) return steps
  // With a GBW of 1 MHz and a noise gain of 11, f_c comes to about 90.9 kHz.
  const latex = `f_c \\approx \\frac{GBW}{1/\\beta} = \\frac{${formatTexQuantity(opamp.GBW, 'Hz')}}{${n(noiseGain)}} = ${formatTexQuantity(opamp.GBW / noiseGain, 'Hz')}`
  return [
    ...steps,
    step(
      'Ancho de banda del op-amp real',
      latex,
      'β es la parte de la salida que vuelve a la entrada inversora. Por encima de f_c la ganancia cae.',
    ),
  ]
}

/**
 * These helpers must stay above `VIRTUAL_GROUND`, which calls `step` while the module loads.
 */
const step = (title: string, latex: string, why?: string): StepRecord => ({ title, latex, why })
/**
 * `c`, `volts` and `ohms` write plain text for relations and explanations; `n`, `V`, `Ω` and
 * `ratio` write LaTeX for the steps.
 */
const c = (coefficient: number) => formatDecimal(coefficient)
const volts = (value: number) => formatEngineering(value, 'V')
const ohms = (value: number) => formatEngineering(value, 'Ω')
const V = (value: number) => formatTexQuantity(value, 'V')
const Ω = (value: number) => formatTexQuantity(value, 'Ω')
const ratio = (above: number, below: number) => `\\frac{${Ω(above)}}{${Ω(below)}}`

const FEEDBACK =
  'Con realimentación negativa, el op-amp mueve su salida hasta igualar sus dos entradas, y por ellas no entra corriente.'
/**
 * One object shared by many circuits' step lists, so it must not be changed in place.
 */
const VIRTUAL_GROUND = step('Tierra virtual', 'v_- = v_+ = 0', FEEDBACK)
const node = (latex: string) =>
  step(
    'Corrientes en el nudo inversor',
    latex,
    'Toda la corriente que llega al nudo sigue por la realimentación.',
  )
const result = (latex: string) => step('Con tus valores', latex)
/**
 * The exponential leaves out the −1 of the full diode law, which is why its note limits it to
 * currents far above Is. At 300 K, V_T is about 25.9 mV.
 */
const diode = (T: number) =>
  step(
    'Ley del diodo',
    `i_D \\approx I_s\\,e^{v_D/V_T},\\quad V_T = \\frac{k_B T}{e} = ${V(thermalVoltage(T))}`,
    'Vale cuando la corriente es mucho mayor que Is.',
  )

/**
 * The `Record` type demands an entry for each `ConfigId`. The second argument changes meaning with
 * the circuit: a third input for `sumador`, a floating load for `howland`, full wave for
 * `rectificador`. Entries that do not need it, or Vsat, ignore them.
 */
const FORMULAS: Record<
  ConfigId,
  (values: Values, other: boolean, Vsat: number) => { relation: string; steps: StepRecord[] }
> = {
  // R1 = 1 kΩ and R2 = 10 kΩ give a gain of −10.
  inversor: ({ R1, R2 }) => ({
    relation: `Vo = ${c(-R2 / R1)}·Vi`,
    steps: [
      VIRTUAL_GROUND,
      node('\\frac{V_i}{R_1} = \\frac{-V_o}{R_2}'),
      result(`V_o = -${ratio(R2, R1)}\\,V_i = ${n(-R2 / R1)}\\,V_i`),
    ],
  }),
  // The divider returns R1 / (R1 + R2) of the output, and the gain is its inverse: 1 kΩ and 10 kΩ
  // give 11.
  noinversor: ({ R1, R2 }) => ({
    relation: `Vo = ${c(1 + R2 / R1)}·Vi`,
    steps: [
      step('Entradas iguales', 'v_- = v_+ = V_i', FEEDBACK),
      step('Divisor de la realimentación', 'v_- = \\frac{R_1}{R_1 + R_2}\\,V_o'),
      result(`V_o = \\left(1 + ${ratio(R2, R1)}\\right)V_i = ${n(1 + R2 / R1)}\\,V_i`),
    ],
  }),
  seguidor: () => ({
    relation: 'Vo = Vi (ganancia 1, sin carga para la fuente)',
    steps: [
      step('Entradas iguales', 'v_- = v_+ = V_i', FEEDBACK),
      step('La salida es la entrada inversora', 'V_o = v_- = V_i'),
    ],
  }),
  sumador({ R1, R2, R3, Rf }, three) {
    // Joins one term per active input, numbered from 1, so the relation and the steps agree on how
    // many inputs there are. The minus sign stays outside the sum. With Rf = 10 kΩ, R1 = 10 kΩ and
    // R2 = 5 kΩ the coefficients are 1 and 2.
    const sum = (term: (R: number, k: number) => string) =>
      [R1, R2, R3]
        .slice(0, three ? 3 : 2)
        .map((R, at) => term(R, at + 1))
        .join(' + ')
    return {
      relation: `Vo = −(${sum((R, k) => `${c(Rf / R)}·V${k}`)})`,
      steps: [
        VIRTUAL_GROUND,
        node(`${sum((_, k) => `\\frac{V_${k}}{R_${k}}`)} = \\frac{-V_o}{R_f}`),
        step('Despejar', `V_o = -\\left(${sum((_, k) => `\\frac{R_f}{R_${k}}V_${k}`)}\\right)`),
        result(`V_o = -(${sum((R, k) => `${n(Rf / R)}\\,V_${k}`)})`),
      ],
    }
  },
  restador({ R1, R2, R3, R4 }) {
    // The weight of V2 is its divider times the non-inverting gain. With R1 = R3 = 1 kΩ and R2 =
    // R4 = 10 kΩ it is 10/11 · 11 = 10, the same as R2/R1, so the circuit takes a pure difference.
    // With R4 = 5 kΩ it drops to about 9.17 and the two weights part.
    const plus = (R4 / (R3 + R4)) * (1 + R2 / R1)
    return {
      relation: `Vo = ${c(plus)}·V2 − ${c(R2 / R1)}·V1`,
      steps: [
        step(
          'Divisor de la entrada no inversora',
          `v_- = v_+ = \\frac{R_4}{R_3 + R_4}\\,V_2 = ${n(R4 / (R3 + R4))}\\,V_2`,
          FEEDBACK,
        ),
        node('\\frac{V_1 - v_-}{R_1} = \\frac{v_- - V_o}{R_2}'),
        step(
          'Despejar',
          'V_o = \\left(1 + \\frac{R_2}{R_1}\\right)v_+ - \\frac{R_2}{R_1}V_1',
          'Solo con R₄/R₃ = R₂/R₁ pesan igual las dos entradas, y queda su diferencia.',
        ),
        result(`V_o = ${n(plus)}\\,V_2 - ${n(R2 / R1)}\\,V_1`),
      ],
    }
  },
  instrumentacion({ R, RG, R2, R3 }) {
    // Gain of the first stage, with R counted twice because the current through RG crosses both. R
    // = 10 kΩ and RG = 1 kΩ give 21, which R3/R2 then multiplies.
    const first = 1 + (2 * R) / RG
    return {
      relation: `Vo = ${c((first * R3) / R2)}·(V2 − V1)`,
      steps: [
        step('La diferencia cae en R_G', 'I_G = \\frac{V_2 - V_1}{R_G}', FEEDBACK),
        step(
          'Primera etapa',
          `v_{A2} - v_{A1} = I_G\\,(2R + R_G) = ${n(first)}\\,(V_2 - V_1)`,
          'La misma corriente atraviesa las tres resistencias.',
        ),
        step('Restador', `V_o = \\frac{R_3}{R_2}\\,(v_{A2} - v_{A1}) = ${n(R3 / R2)}\\,(v_{A2} - v_{A1})`),
        result(`V_o = ${n((first * R3) / R2)}\\,(V_2 - V_1)`),
      ],
    }
  },
  integrador({ R, C, Rf }) {
    // An infinite Rf stands for no resistor across the capacitor. The relation is then exact, and
    // the leak term and the corner step are left out.
    const leaks = Number.isFinite(Rf)
    // Shown only when `leaks` holds; for an infinite Rf it would be 0 Hz. With Rf = 1 MΩ and C =
    // 10 nF the corner is about 15.9 Hz.
    const corner = formatTexQuantity(1 / (2 * Math.PI * Rf * C), 'Hz')
    return {
      relation: `Vo ${leaks ? '≈' : '='} −(1/RC)·∫Vi dt, con 1/RC = ${c(1 / (R * C))} s⁻¹`,
      steps: [
        VIRTUAL_GROUND,
        node(`\\frac{V_i}{R} = -C\\,\\frac{dV_o}{dt}${leaks ? ' - \\frac{V_o}{R_f}' : ''}`),
        ...(leaks
          ? [
              step(
                'Cuándo integra',
                `f \\gg \\frac{1}{2\\pi R_f C} = ${corner}`,
                `Por encima de esa frecuencia la corriente de R_f es despreciable. En continua es un inversor de ganancia ${c(-Rf / R)}.`,
              ),
            ]
          : []),
        result(
          `V_o ${leaks ? '\\approx' : '='} V_o(0) - ${n(1 / (R * C))}\\,\\mathrm{s^{-1}}\\int_0^t V_i\\,dt`,
        ),
      ],
    }
  },
  // An Rs of 0 means no series resistor: the relation is written as exact, and the corner step,
  // which would divide by zero, is skipped. With Rs = 100 Ω and C = 100 nF the corner is about
  // 15.9 kHz.
  derivador: ({ C, R, Rs }) => ({
    relation: `Vo ${Rs ? '≈' : '='} −RC·dVi/dt, con RC = ${formatEngineering(R * C, 's')}`,
    steps: [
      VIRTUAL_GROUND,
      node(`C\\,\\frac{d}{dt}${Rs ? '(V_i - R_s\\,i)' : 'V_i'} = i = \\frac{-V_o}{R}`),
      ...(Rs
        ? [
            step(
              'Cuándo deriva',
              `f \\ll \\frac{1}{2\\pi R_s C} = ${formatTexQuantity(1 / (2 * Math.PI * Rs * C), 'Hz')}`,
              `Muy por encima es un inversor de ganancia ${c(-R / Rs)}.`,
            ),
          ]
        : []),
      result(`V_o ${Rs ? '\\approx' : '='} -${formatTexQuantity(R * C, 's')}\\cdot\\frac{dV_i}{dt}`),
    ],
  }),
  // With Vsat = 15 V and Vref = 2 V, an input of 2.1 V gives +15 V and one of 1.9 V gives −15 V.
  comparador: ({ Vref }, _, Vsat) => ({
    relation: `Vo = ±${volts(Vsat)} según Vi ≷ ${volts(Vref)}`,
    steps: [
      step(
        'Sin realimentación',
        'V_o = A_0\\,(V_i - V_{ref})',
        'A₀ es enorme: la menor diferencia lleva la salida a la saturación.',
      ),
      result(
        `V_o = \\begin{cases} ${V(Vsat)} & V_i > ${V(Vref)} \\\\ ${V(-Vsat)} & V_i < ${V(Vref)} \\end{cases}`,
      ),
    ],
  }),
  schmitt(values, _, Vsat) {
    // By the formulas in the steps, R1 = 1 kΩ, R2 = 9 kΩ, Vref = 0 and Vsat = 10 V give thresholds
    // of +1 V and −1 V, a hysteresis of 2 V.
    const { VTH, VTL } = schmittThresholds(values, Vsat)
    return {
      relation: `V_TH = ${volts(VTH)} · V_TL = ${volts(VTL)} · histéresis ${volts(VTH - VTL)}`,
      steps: [
        step(
          'Realimentación positiva',
          'v_+ = \\frac{R_1 V_o + R_2 V_{ref}}{R_1 + R_2}',
          'La salida está siempre saturada, y el umbral depende de en qué lado.',
        ),
        step(
          'Con la salida alta',
          `V_{TH} = \\frac{R_2 V_{ref} + R_1 V_{sat}}{R_1 + R_2} = ${V(VTH)}`,
          'La salida baja cuando Vi supera este valor.',
        ),
        step(
          'Con la salida baja',
          `V_{TL} = \\frac{R_2 V_{ref} - R_1 V_{sat}}{R_1 + R_2} = ${V(VTL)}`,
          'No vuelve a subir hasta que Vi cae por debajo de este otro.',
        ),
        step('Histéresis', `V_H = V_{TH} - V_{TL} = ${V(VTH - VTL)}`),
      ],
    }
  },
  // With Rf = 100 kΩ, an input current of 10 µA gives −1 V.
  transimpedancia: ({ Rf }) => ({
    relation: `Vo = −${ohms(Rf)}·Ii`,
    steps: [VIRTUAL_GROUND, node('I_i = \\frac{-V_o}{R_f}'), result(`V_o = -${Ω(Rf)}\\cdot I_i`)],
  }),
  howland({ R1, R2, R3, R4, RL }, floating) {
    // The load carries the feedback current here, so only R1 sets it: 1 V over 1 kΩ drives 1 mA.
    // The other resistors play no part.
    if (floating)
      return {
        relation: `I_L = Vi / ${ohms(R1)}`,
        steps: [VIRTUAL_GROUND, node('I_L = \\frac{V_i}{R_1}'), result(`I_L = \\frac{V_i}{${Ω(R1)}}`)],
      }
    // Compares the ratios within one part in 10⁹, since rounding can keep two equal ratios from
    // matching exactly.
    const isBalanced = Math.abs(R4 / R3 - R2 / R1) <= (1e-9 * R2) / R1
    // The balanced case is set apart because an infinite RL times a zero bracket would be NaN.
    // With R1 = R2 = R3 = RL = 1 kΩ and R4 = 2 kΩ the bracket is 0.5 and the divisor 1.5 kΩ. The
    // numeric result below is shown only for a positive divisor and a finite load.
    const divisor = isBalanced ? R3 : R3 + RL * (1 - (R2 * R3) / (R1 * R4))
    return {
      relation: isBalanced
        ? `I_L = Vi / ${ohms(R3)} (no depende de RL)`
        : 'I_L depende de RL: el puente no está equilibrado',
      steps: [
        step(
          'Amplificador no inversor de la tensión de la carga',
          'v_A = \\left(1 + \\frac{R_2}{R_1}\\right)v_L',
          FEEDBACK,
        ),
        step('Corrientes en el nudo de la carga', 'I_L = \\frac{V_i - v_L}{R_3} + \\frac{v_A - v_L}{R_4}'),
        step(
          'Despejar, con v_L = I_L·R_L',
          'I_L = \\frac{V_i}{R_3 + R_L\\left(1 - \\frac{R_2 R_3}{R_1 R_4}\\right)}',
          'Con R₄/R₃ = R₂/R₁ el paréntesis se anula y la carga no influye.',
        ),
        ...(divisor > 0 && Number.isFinite(RL) ? [result(`I_L = \\frac{V_i}{${Ω(divisor)}}`)] : []),
      ],
    }
  },
  // Is · R is the input voltage at which the logarithm, and so the output, is zero. With Is =
  // 10⁻¹⁴ A, R = 10 kΩ and 300 K, an input of 1 V gives 25.9 mV · ln(10¹⁰), about −0.60 V at the
  // output.
  log: ({ R, Is, T }) => ({
    relation: `Vo = −${volts(thermalVoltage(T))}·ln(Vi / ${volts(Is * R)})`,
    steps: [
      VIRTUAL_GROUND,
      diode(T),
      node('\\frac{V_i}{R} = I_s\\,e^{-V_o/V_T}'),
      result(`V_o = -${V(thermalVoltage(T))}\\cdot\\ln\\frac{V_i}{${V(Is * R)}}`),
    ],
  }),
  // The output grows by a factor of ten for each V_T · ln 10 of input, about 59.5 mV at 300 K.
  antilog: ({ R, Is, T }) => ({
    relation: `Vo = −${volts(R * Is)}·e^(Vi / ${volts(thermalVoltage(T))})`,
    steps: [
      VIRTUAL_GROUND,
      diode(T),
      node('I_s\\,e^{V_i/V_T} = \\frac{-V_o}{R}'),
      result(`V_o = -${V(R * Is)}\\cdot e^{V_i/(${V(thermalVoltage(T))})}`),
    ],
  }),
  // Full wave reads R1 and Rf; half wave reads R1 and R2.
  rectificador: ({ R1, R2, Rf }, full) => (full ? fullWave(R1, Rf) : halfWave(R1, R2)),
}

const INSIDE_LOOP = 'El diodo queda dentro del lazo: el op-amp añade su caída, que no aparece en la salida.'

/**
 * With R1 = R2, an input of −2 V comes out as +2 V and one of +2 V as 0.
 */
const halfWave = (R1: number, R2: number) => ({
  relation: `Vo = ${c(-R2 / R1)}·Vi si Vi < 0; 0 si Vi > 0`,
  steps: [
    VIRTUAL_GROUND,
    step('Con Vi > 0 conduce D₁', 'V_o = v_- = 0', 'D₂ está cortado, y por R₂ no pasa corriente.'),
    step('Con Vi < 0 conduce D₂', `V_o = -${ratio(R2, R1)}\\,V_i = ${n(-R2 / R1)}\\,V_i`, INSIDE_LOOP),
  ],
})

/**
 * At Vi = 2 V, h is −2 V and Vi + 2h = −2 V; at Vi = −2 V, h is 0 and the sum is again −2 V. The
 * inverting sum then gives +2 · Rf/R both times.
 */
const fullWave = (R: number, Rf: number) => ({
  relation: `Vo = ${c(Rf / R)}·|Vi|`,
  steps: [
    step(
      'A₁ rectifica media onda',
      'h = \\begin{cases} -V_i & V_i > 0 \\\\ 0 & V_i < 0 \\end{cases}',
      INSIDE_LOOP,
    ),
    step('A₂ suma la entrada y el doble de h', 'V_o = -\\frac{R_f}{R}\\,(V_i + 2h) = \\frac{R_f}{R}\\,|V_i|'),
    result(`V_o = ${ratio(Rf, R)}\\,|V_i| = ${n(Rf / R)}\\,|V_i|`),
  ],
})
