/*
 * Tells how a finished design got its component values, as steps of TeX formulas with the numbers
 * filled in. The kind of realisation picks the path: a passive ladder, a lone RC section, or a
 * cascade of active stages followed by its overall gain. For a cascade, stageStep looks up the
 * teller for the stage type and hands it the stage's figures and ideal values. Parts are not
 * designed here; the values arrive computed, so each printed formula has to agree with the code
 * that produced them.
 */
import {
  formatDecimal,
  formatEngineering,
  formatTexOperand,
  formatTexQuantity,
} from '../../../../../domain/physics/electricity/electric-values.ts'
import type { StepRecord } from '../../../../../engines/engine.ts'
import type { LadderNetwork } from '../circuits/lc-ladder.ts'
import type { ActiveRealisation } from '../circuits/realisation.ts'
import { type ActiveStage, mfbGain, type StageType } from '../circuits/stages.ts'
import { ApproximationTable } from '../designer/approximations.ts'
import type { FilterDesign } from '../designer/design.ts'
import type { FilterSpec } from '../designer/requirements.ts'
import { decibels, TURN } from '../designer/transfer.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { withIndex } from '../numbers.ts'
import { farads, hertz, level, lines, num, ohms, radians, tex } from './latex.ts'

/** How the parts get their values. Each kind of stage is told once, with the numbers of the first that uses it. */
export function synthesisSteps({ e, f, real }: FilterDesign): StepRecord[] {
  if (real.tipo === 'error') return []
  // A passive network without a source resistance is the single RC section. Its corner comes from
  // the first pole, which is real and negative: −6283 rad/s gives about 1000 Hz.
  if (real.tipo === 'pasivo')
    return real.red.Rs ? ladderSteps(e, real.red) : [rcStep(-f.p[0]!.re / TURN, real.red)]
  // Keeps a stage when it is the very object that find returns first for its type, so order is
  // preserved: skLP, skLP, rcLP leaves the first skLP and the rcLP. Later stages of a type have
  // other values, which are not told here.
  const firsts = real.etapas.filter((stage) => stage === real.etapas.find(({ tipo }) => tipo === stage.tipo))
  return [...firsts.map(stageStep), gainStep(e, real)]
}

/**
 * Flattens the parts of all elements into a name-to-value map, so the network must contain parts
 * named exactly R and C. If a name occurred twice, the last value would win.
 */
function rcStep(fc: number, { elementos }: LadderNetwork): StepRecord {
  const { R, C } = Object.fromEntries(
    elementos.flatMap(({ parts }) => parts).map(({ name, value }) => [name, value]),
  )
  return {
    title: 'Red RC de 1.er orden',
    latex: lines(
      tex`f_c &= \frac{1}{2\pi RC} = ${hertz(fc)}`,
      `C &= ${farads(C!)}`,
      tex`R &= \frac{1}{2\pi f_cC} = ${ohms(R!)}`,
    ),
    why: 'Se elige C de la serie E12 y se calcula R. Lo que se conecte a la salida mueve fc; un seguidor lo evita.',
  }
}

const BAND_STOP = [
  tex`&\text{Rama en paralelo (LC serie):}`,
  tex`&L = \frac{R_0}{gB_\omega},\quad C = \frac{gB_\omega}{R_0\omega_0^2}`,
  tex`&\text{Rama en serie (LC paralelo):}`,
  tex`&L = \frac{gR_0B_\omega}{\omega_0^2},\quad C = \frac{1}{gR_0B_\omega}`,
]
/**
 * Keyed by filter type. A type that reaches ladderSteps needs an entry, because its rows are
 * spread there without a check. Both band-stop kinds share one list, as the element transformation
 * is the same.
 */
const DENORMALISED: Record<string, string[]> = {
  lpf: [tex`&C_k = \frac{g_k}{R_0\omega_c},\quad L_k = \frac{g_kR_0}{\omega_c}`],
  hpf: [tex`&L_k = \frac{R_0}{g_k\omega_c},\quad C_k = \frac{1}{g_kR_0\omega_c}`],
  bpf: [
    tex`&\text{Rama en paralelo:}`,
    tex`&C = \frac{g}{R_0B_\omega},\quad L = \frac{R_0B_\omega}{g\omega_0^2}`,
    tex`&\text{Rama en serie:}`,
    tex`&L = \frac{gR_0}{B_\omega},\quad C = \frac{B_\omega}{g\omega_0^2R_0}`,
  ],
  brf: BAND_STOP,
  notch: BAND_STOP,
}

/**
 * Keyed by approximation. For Butterworth with n = 3 the formula gives g = 1, 2, 1, which is a
 * quick check on the values listed in the step.
 */
const LADDER_ORIGINS: Record<string, string> = {
  butter: 'Para Butterworth, gₖ = 2·sen((2k − 1)π/2n).',
  cheby1:
    'Salen de fórmulas cerradas. En orden par la carga no es igual a la fuente, porque la continua cae en el fondo del rizado.',
  bessel: 'Salen de una síntesis de Darlington (|ρ|² = 1 − |H|²) y de una fracción continua de Cauer.',
}

/**
 * Goes from normalised values to real ones and then to the gain. The gain row separates the
 * ladder's constant factor from H(s): equal resistances give ½, or −6.02 dB, while RL/Rs = 0.5
 * gives about 0.354, or −9.03 dB. The closing text compares RL and Rs exactly, and its second
 * wording assumes RL is the smaller.
 */
function ladderSteps({ tipo, aprox, f }: FilterSpec, { g, Rs, RL, factor }: LadderNetwork): StepRecord[] {
  // Five digits here, against the usual four, and subscripts start at 1 while the array starts at
  // 0.
  const values = g.map((value, at) => `g_${at + 1} = ${num(value, 5)}`)
  return [
    {
      title: 'Escalera LC normalizada (gₖ)',
      latex: lines(...[...values, `R_L/R_s = ${num(RL / Rs)}`].map((line) => `&${line}`)),
      why: LADDER_ORIGINS[aprox],
    },
    {
      title: 'Desnormalizar',
      latex: lines(
        ...DENORMALISED[tipo]!,
        tex`&R_0 = ${ohms(Rs)}`,
        tex`&\omega_${FilterTypeTable[tipo].banda ? '0' : 'c'} = ${radians(TURN * f)}`,
      ),
      why: 'La transformación de frecuencia se hace pieza a pieza: cada condensador y cada bobina del prototipo da un elemento o un resonador LC.',
    },
    {
      title: 'Ganancia del circuito pasivo',
      latex: lines(
        tex`\frac{V_o}{V_s} &= \frac12\sqrt{\frac{R_L}{R_s}}\,H(s)`,
        tex`&= ${num(factor)}\,H(s)`,
        tex`&\quad(${level(decibels(factor))})`,
      ),
      why:
        RL === Rs
          ? 'Con fuente y carga iguales, media tensión se queda en Rs: −6,02 dB en la banda de paso. Es la máxima transferencia de potencia.'
          : 'En las crestas del rizado llega a la carga toda la potencia que la fuente puede dar. Como RL es menor que Rs, eso es menos de media tensión.',
    },
  ]
}

/** A stage's figures and ideal values; `part` writes one of them with its unit. */
interface Told {
  w0: number
  Q: number
  /**
   * Keyed by part name. A name can be absent when the stage lacks that part, which the tt teller
   * checks before writing it.
   */
  v: ActiveStage['ideal']
  part(name: string): string
}

function stageStep({ tipo, sec: { w0, Q }, ideal }: ActiveStage): StepRecord {
  // The first letter of the name decides the unit: C means farads and anything else ohms, so part
  // names must keep to that convention.
  const part = (name: string) => (name[0] === 'C' ? farads : ohms)(ideal[name]!)
  // A first-order stage has no Q. NaN satisfies the number type, and a teller that used it by
  // mistake would not show a believable figure.
  const { title, formulas, why } = STAGE_STEPS[tipo]({ w0, Q: Q ?? Number.NaN, v: ideal, part })
  // The same test decides the symbol: ω₀ with Q for a second-order stage, ω_c alone for a
  // first-order one. These rows precede the teller's formulas, which may therefore refer to them.
  const given = Q ? [tex`\omega_0 = ${radians(w0)}`, `Q = ${num(Q)}`] : [tex`\omega_c = ${radians(w0)}`]
  return { title, latex: lines(...[...given, ...formulas].map((formula) => `&${formula}`)), why }
}

type Telling = (stage: Told) => { title: string; formulas: string[]; why: string }

const firstOrder: Telling = ({ part }) => ({
  title: 'Etapa de 1.er orden (RC + seguidor)',
  formulas: [`C = ${part('C')}`, tex`R = \frac{1}{\omega_cC} = ${part('R')}`],
  why: 'El polo real suelto es una red RC. El seguidor evita que la etapa siguiente la cargue.',
})

/**
 * One teller serves all three outputs, since they share the network and differ in gain. With Q = 2
 * the ratio R₃/R₂ is 3, K is 1.5 and the band-pass gain at ω₀ is −3, which is −K·Q. The ratio is
 * positive only for Q above 0.5.
 */
const stateVariable =
  (isBandPass: boolean): Telling =>
  ({ Q, part }) => ({
    title: 'Variable de estado (KHN)',
    formulas: [
      `C_1 = C_2 = C = ${part('C1')}`,
      tex`\omega_0 = \frac{1}{RC} \Rightarrow R = ${part('Ri1')}`,
      `R_3/R_2 = 2Q-1 = ${num(2 * Q - 1)}`,
      isBandPass ? tex`H(j\omega_0) = -(2Q-1) = ${num(1 - 2 * Q)}` : `K = 2-1/Q = ${num(2 - 1 / Q)}`,
    ],
    why: `Un sumador y dos integradores dan salidas pasa altos, pasa banda y pasa bajos con los mismos ω₀ y Q. ${isBandPass ? 'La de pasa banda invierte.' : 'K es su ganancia.'}`,
  })

/**
 * The Record type forces each StageType to have a teller, so adding a stage kind fails to compile
 * until its explanation is written.
 */
const STAGE_STEPS: Record<StageType, Telling> = {
  rcLP: firstOrder,
  rcHP: firstOrder,
  // Only the product RC is fixed by the corner, so it is printed as a time and not as separate
  // parts.
  ap1: ({ w0 }) => ({
    title: 'Pasa todo de 1.er orden',
    formulas: [
      tex`H = \frac{1-sRC}{1+sRC}`,
      tex`RC = \frac{1}{\omega_c} = ${formatTexQuantity(1 / w0, 's')}`,
    ],
    why: 'Con rf = rg la salida es 2v₊ − vᵢ: el módulo es 1 y la fase va de 0° a −180°.',
  }),
  // With ω₀, Q and both capacitors known, R₁ + R₂ = 1/(Qω₀C₂) and R₁R₂ = 1/(ω₀²C₁C₂). The
  // quadratic has real roots when the squared sum is at least four times the product, which
  // reduces to the printed bound: Q = 1 and C₂ = 10 nF require C₁ ≥ 40 nF.
  skLP: ({ Q, v, part }) => ({
    title: 'Sallen-Key pasa bajos (ganancia 1)',
    formulas: [
      tex`\omega_0 = \frac{1}{\sqrt{R_1R_2C_1C_2}}`,
      tex`Q = \frac{\sqrt{R_1R_2C_1C_2}}{C_2(R_1+R_2)}`,
      tex`C_1 \ge 4Q^2C_2 = ${farads(4 * Q * Q * v.C2!)}`,
      tex`C_1 = ${part('C1')},\quad C_2 = ${part('C2')}`,
      `R_1 = ${part('R1')}`,
      `R_2 = ${part('R2')}`,
    ],
    why: `Se fija C₂ = ${formatEngineering(v.C2!, 'F')} (E12). Conocidos R₁ + R₂ y R₁R₂, las dos son raíces de una ecuación de 2.º grado, reales si C₁ ≥ 4Q²C₂.`,
  }),
  // The two resistances multiply to 1/(ω₀C)², which sets the frequency, while their ratio R₂/R₁ =
  // 4Q² sets Q.
  skHP: ({ part }) => ({
    title: 'Sallen-Key pasa altos (ganancia 1)',
    formulas: [
      `C_1 = C_2 = C = ${part('C1')}`,
      tex`R_1 = \frac{1}{2Q\omega_0C} = ${part('R1')}`,
      tex`R_2 = \frac{2Q}{\omega_0C} = ${part('R2')}`,
    ],
    why: 'R₁ va del punto entre los dos condensadores a la salida; R₂, de la entrada + a masa.',
  }),
  // Equal R₁ and R₃ make the gain at DC −1. They also count twice in a₁, which is why the bound on
  // C₁ has 8Q² where the Sallen-Key has 4Q²: for Q = 1, C₁ must be at least eight times C₂.
  mfbLP: ({ Q, v, part }) => ({
    title: 'MFB pasa bajos (ganancia −1)',
    formulas: [
      tex`H = \frac{-1/(R_1R_2C_1C_2)}{s^2+a_1s+a_0}`,
      tex`a_0 = \frac{1}{R_2R_3C_1C_2}`,
      tex`a_1 = \frac{1}{C_1}\left(\frac{1}{R_1}+\frac{1}{R_2}+\frac{1}{R_3}\right)`,
      tex`C_1 \ge 8Q^2C_2 = ${farads(8 * Q * Q * v.C2!)}`,
      tex`C_1 = ${part('C1')},\quad C_2 = ${part('C2')}`,
      `R_1 = R_3 = ${part('R1')}`,
      `R_2 = ${part('R2')}`,
    ],
    why: 'Usa un solo op-amp, invierte y es poco sensible a las tolerancias: es la elección habitual para un Q moderado.',
  }),
  // Here R₂/R₁ = 9Q², so the spread of resistances grows with the square of Q.
  mfbHP: ({ part }) => ({
    title: 'MFB pasa altos (ganancia −1)',
    formulas: [
      `C_1 = C_2 = C_3 = C = ${part('C1')}`,
      tex`R_1 = \frac{1}{3Q\omega_0C} = ${part('R1')}`,
      tex`R_2 = \frac{3Q}{\omega_0C} = ${part('R2')}`,
    ],
    why: 'Con los tres condensadores iguales, ω₀/Q = 3/(R₂C) y ω₀² = 1/(R₁R₂C²).',
  }),
  // K moves conductance between R₁ and R₂ without touching ω₀ or Q, because R₁ in parallel with R₂
  // stays 1/(2Qω₀C). The phantom in the last row reserves the width of R₂, which puts the value's
  // equals sign under the one above.
  mfbBP: ({ Q, part }) => ({
    title: 'MFB pasa banda',
    formulas: [
      tex`C = ${part('C1')},\quad K = ${num(mfbGain(Q))}`,
      tex`R_3 = \frac{2Q}{\omega_0C} = ${part('R3')}`,
      tex`R_1 = \frac{R_3}{2K} = ${part('R1')}`,
      tex`R_2 = \frac{Q}{\omega_0C(2Q^2-K)}`,
      tex`\phantom{R_2} = ${part('R2')}`,
    ],
    why: 'La ganancia en ω₀ es −K, y hace falta K < 2Q² para que R₂ sea positiva.',
  }),
  khnLP: stateVariable(false),
  khnHP: stateVariable(false),
  khnBP: stateVariable(true),
  // The transfer function is the general one, but the direct paths depend on the zeros wanted. A
  // part whose value is missing or zero gets no row.
  tt: ({ v, part }) => ({
    title: 'Biquad Tow-Thomas con alimentación directa',
    formulas: [
      tex`\frac{V_1}{V_i} = -\frac{\frac{C_1}{C}s^2+b_1s+\frac{1}{C^2RR_5}}{s^2+\frac{s}{CR_d}+\frac{1}{C^2R^2}}`,
      tex`b_1 = \frac{1}{C}\left(\frac{1}{R_1}-\frac{r}{RR_3}\right)`,
      `C = ${part('Ca')}`,
      tex`R = \frac{1}{\omega_0C} = ${part('Rb')}`,
      `R_d = QR = ${part('Rd')}`,
      ...['C1', 'R1', 'R3', 'R5']
        .filter((name) => v[name])
        .map((name) => `${withIndex(name)} = ${part(name)}`),
    ],
    why: 'Un integrador con pérdidas (Rd fija Q), otro integrador y un inversor: ω₀ y Q se ajustan por separado, y los caminos directos colocan los ceros.',
  }),
}

function gainStep(spec: FilterSpec, { etapas, g }: ActiveRealisation): StepRecord {
  // Of the state-variable stages just the band-pass output inverts, so the pattern names khnBP and
  // leaves khnLP and khnHP out.
  const inverting = etapas.filter(({ tipo }) => /^(mfb|tt|khnBP)/.test(tipo)).length
  // An odd count should make g negative. When the sign of g and the parity disagree, H(s) itself
  // carries a minus, and the sentence explains that case: two inverting stages with g < 0 leave
  // the output inverted with respect to H(s).
  const isOdd = inverting % 2 === 1
  // Only an all-pass of odd order has a sign of its own.
  const sign =
    g < 0 === isOdd
      ? `${isOdd ? 'la salida queda invertida (180°).' : 'como son un número par, se compensan.'} `
      : `como H(0) = −1, ${g < 0 ? 'la salida queda invertida (180°) respecto a H(s)' : 'dan justo su signo'}. `
  const size = Math.abs(g)
  // An even-order design with passband ripple starts at −rp at DC. If the stages give 0 dB there,
  // the cascade exceeds H(s) by exactly rp, so 1 dB of ripple shows as a size of about 1.122.
  const isRipple =
    ApproximationTable[spec.aprox].rp && spec.n % 2 === 0 && Math.abs(decibels(size) - spec.rp) < 1e-6
  const remark = isRipple
    ? ' (el Chebyshev o el elíptico de orden par empiezan en el fondo del rizado, −Ap, y las etapas dan 0 dB en continua)'
    : ''
  // Within one part in a million of 1 nothing needs mending. A size of 0.5 calls for a ×2 stage
  // with R_f/R_g = 1; a size of 2 calls for a divider of 0.5.
  const remedy =
    Math.abs(1 / size - 1) <= 1e-6
      ? 'La ganancia ya es la de H(s).'
      : size < 1
        ? `Para que la ganancia sea la de H(s) falta una etapa de ×${formatDecimal(1 / size)}: un no inversor con R_f/R_g = ${formatDecimal(1 / size - 1)}.`
        : `La cascada da ${formatDecimal(size)} veces más que H(s)${remark}: un divisor con R_b/(R_a + R_b) = ${formatDecimal(1 / size)} lo iguala.`
  return {
    title: 'Ganancia de la cascada',
    latex: lines(
      tex`H_{\text{circuito}}(s) &= ${formatTexOperand(g)}\cdot H(s)`,
      tex`20\log|g| &= ${level(decibels(g))}`,
    ),
    why: (inverting || g < 0 ? `${inverting} etapa(s) invierten: ${sign}` : '') + remedy,
  }
}
