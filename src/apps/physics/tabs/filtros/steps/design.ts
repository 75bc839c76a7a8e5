/*
 * Writes out the derivation of a filter as steps with a title, LaTeX and a reason. The order is
 * that of the design: approximation, prototype poles, frequency transformation, second-order
 * sections, circuit synthesis and final slope. The figures come from the finished design or from
 * the designer's own functions, so the text shows the same numbers as the filter. Some steps drop
 * out when they have nothing to say, so the length of the list varies.
 */
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import type { StepRecord } from '../../../../../engines/engine.ts'
import {
  type ApproximationId,
  ApproximationTable,
  besselPolynomial,
  ellipticStopEdge,
  rippleFactor,
} from '../designer/approximations.ts'
import type { SectionCascade } from '../designer/cascade.ts'
import type { FilterDesign } from '../designer/design.ts'
import { splitConjugatePairs } from '../designer/polynomials.ts'
import { approximationPrototype, type FilterSpec } from '../designer/requirements.ts'
import { TURN } from '../designer/transfer.ts'
import { tidy } from '../numbers.ts'
import { hertz, inRows, lines, num, radians, tex, texFraction, texTerms } from './latex.ts'
import { synthesisSteps } from './synthesis.ts'

/** From the approximation to the circuit. */
export const designSteps = (design: FilterDesign): StepRecord[] => [
  APPROXIMATION_STEPS[design.e.aprox](design.e),
  prototypeStep(design.e),
  transformationStep(design.e),
  ...sectionSteps(design.sec),
  ...synthesisSteps(design),
  ...slopeSteps(design),
]

const SQUARED = tex`|H(j\Omega)|^2`
/**
 * Formula, inserted figure and result, for the two approximations with passband ripple. For 1 dB:
 * ε = √(10^0.1 − 1) ≈ 0.509.
 */
const rippleLines = (rp: number) => [
  tex`\varepsilon &= \sqrt{10^{A_p/10}-1}`,
  tex`&= \sqrt{10^{${num(rp / 10)}}-1}`,
  `&= ${num(rippleFactor(rp))}`,
]

/**
 * The Record type requires an entry for each approximation, so a new id does not compile until it
 * has its step.
 */
const APPROXIMATION_STEPS: Record<ApproximationId, (spec: FilterSpec) => StepRecord> = {
  butter: ({ n }) => ({
    title: 'Butterworth: lo más plano posible',
    latex: lines(tex`${SQUARED} &= \frac{1}{1+\Omega^{2n}}`, tex`&= \frac{1}{1+\Omega^{${2 * n}}}`),
    why: 'Las primeras 2n − 1 derivadas de |H|² se anulan en Ω = 0: no hay rizado. En Ω = 1 vale ½, así que el corte está a −3,01 dB.',
  }),
  cheby1: ({ n, rp }) => ({
    title: 'Chebyshev I: rizado en la banda de paso',
    latex: lines(tex`${SQUARED} &= \frac{1}{1+\varepsilon^2T_{${n}}^2(\Omega)}`, ...rippleLines(rp)),
    why: 'Tₙ oscila entre −1 y 1 hasta Ω = 1 y luego crece como 2ⁿ⁻¹Ωⁿ: a cambio del rizado, cae mucho antes que Butterworth.',
  }),
  // Here ε is the reciprocal of the ripple factor, taken from the stopband attenuation: 40 dB
  // gives 1/√9999 ≈ 0.01.
  cheby2: ({ n, rs }) => ({
    title: 'Chebyshev II (inverso): rizado en la banda de rechazo',
    latex: lines(
      tex`${SQUARED} &= \frac{\varepsilon^2T_{${n}}^2(1/\Omega)}{1+\varepsilon^2T_{${n}}^2(1/\Omega)}`,
      tex`\varepsilon &= \frac{1}{\sqrt{10^{A_s/10}-1}}`,
      `&= ${num(1 / rippleFactor(rs))}`,
    ),
    why: 'La banda de paso es plana. La de rechazo empieza en Ω = 1, tiene ceros de transmisión y nunca sube de −As.',
  }),
  // Both k and its reciprocal come from the same stop edge. They are given to 5 digits, as the
  // edge can lie close to 1.
  ellip: (spec) => ({
    title: 'Elíptico (Cauer): rizado en las dos bandas',
    latex: lines(
      tex`${SQUARED} &= \frac{1}{1+\varepsilon^2R_{${spec.n}}^2(\Omega)}`,
      ...rippleLines(spec.rp),
      tex`k &= \Omega_p/\Omega_s = ${num(1 / ellipticStopEdge(spec), 5)}`,
      tex`\Omega_s &= 1/k = ${num(ellipticStopEdge(spec), 5)}`,
    ),
    why: 'Rₙ es la función racional elíptica. Da la transición más estrecha para n, Ap y As, a costa de rizar las dos bandas y curvar mucho la fase.',
  }),
  bessel: ({ n }) => ({
    title: 'Bessel: retardo lo más plano posible',
    latex: lines(
      tex`&H(s) = \frac{\theta_{${n}}(0)}{\theta_{${n}}(s)}`,
      tex`&\theta_{${n}}(s) =`,
      ...inRows(texTerms(besselPolynomial(n), 7), n > 2 ? 2 : 3).map((terms) => `&${terms.join('')}`),
    ),
    why: 'Toda la banda de paso tarda lo mismo (fase casi lineal) y el escalón apenas sobrepasa. Luego se escala para caer 3 dB en Ω = 1.',
  }),
}

/**
 * For approximations without an entry, prototypeStep falls back on the remark about stability.
 */
const POLE_PATTERNS: Partial<Record<ApproximationId, string>> = {
  butter: 'Están sobre la circunferencia unidad, uno cada 180°/n.',
  cheby1: 'Están sobre una elipse: son los de Butterworth, aplastados hacia el eje jω.',
}

/**
 * A conjugate pair takes one line with ±, so the index counts lines and not poles: order 5 with
 * two pairs and a real pole ends at p₃. Pairs come in reverse order, real poles last.
 */
function prototypeStep(spec: FilterSpec): StepRecord {
  const { pares, reales } = splitConjugatePairs(approximationPrototype(spec).p)
  return {
    title: `Polos del prototipo (Ω = 1, orden ${spec.n})`,
    latex: lines(
      ...[...pares.reverse(), ...reales].map(
        ({ re, im }, at) => `p_{${at + 1}} &= ${num(re)}${im ? tex` \pm j\,${num(im)}` : ''}`,
      ),
    ),
    why: POLE_PATTERNS[spec.aprox] ?? 'Todos están en el semiplano izquierdo, así que el filtro es estable.',
  }
}

/**
 * `f` is the cutoff for low-pass, high-pass and all-pass, but the centre for the two band types.
 * That is why `cutoff` is not used in the default case.
 */
function transformationStep({ tipo, aprox, n, f, B }: FilterSpec): StepRecord {
  const cutoff = tex`\omega_c &= 2\pi f_c = ${radians(TURN * f)}`
  switch (tipo) {
    case 'lpf':
      return {
        title: 'Pasa bajos: escalar la frecuencia',
        latex: lines(tex`s &\to \frac{s}{\omega_c}`, cutoff),
        why: `fc es ${ApproximationTable[aprox].corte}.`,
      }
    case 'hpf':
      return {
        title: 'Pasa altos: invertir la frecuencia',
        latex: lines(tex`s &\to \frac{\omega_c}{s}`, cutoff),
        why: 'Lo que el pasa bajos hacía en Ω ocurre ahora en 1/Ω, y los ceros del infinito bajan a s = 0.',
      }
    // At s = 0 the quotient is 1, so the sign (−1)ⁿ alone sets the starting phase. For n = 3 it
    // starts at 180° and falls by 540°, which is 180° for each pole.
    case 'allpass':
      return {
        title: 'Pasa todo con los polos del pasa bajos',
        latex: lines(tex`H_{AP} &= (-1)^{${n}}\,\frac{D(-s)}{D(s)}`, tex`|H_{AP}| &= 1`, cutoff),
        why: `Cada cero es el reflejo de un polo en el eje jω: el módulo es 1 y ${n % 2 ? 'la fase, como H(0) = −1, empieza en 180°' : 'la fase empieza en 0°'} y baja ${180 * n}°. Sirve para igualar retardos.`,
      }
    // Covers band-pass and band-stop, whose substitutions are reciprocal. With f = 1000, B = 500
    // and n = 4, Q is 2 and the order shown is 8.
    default:
      return {
        title: `${tipo === 'bpf' ? 'Pasa' : 'Rechaza'} banda: cada polo se desdobla`,
        latex: lines(
          tipo === 'bpf'
            ? tex`s &\to \frac{s^2+\omega_0^2}{B_\omega s}`
            : tex`s &\to \frac{B_\omega s}{s^2+\omega_0^2}`,
          tex`\omega_0 &= 2\pi f_0 = ${radians(TURN * f)}`,
          tex`B_\omega &= 2\pi B = ${radians(TURN * B)}`,
        ),
        why: `Con f₀² = f₁·f₂ y B = f₂ − f₁ la respuesta es simétrica en escala logarítmica. Q = f₀/B = ${formatDecimal(f / B)}. El orden se duplica: ${2 * n}.`,
      }
  }
}

function sectionSteps({ secciones, sobrante }: SectionCascade): StepRecord[] {
  // A leftover gain that differs from 1 by less than 1e-9 counts as rounding and is not shown.
  const isLeft = tidy(sobrante - 1) !== 0
  // Four factors at most are written out; dots stand for the rest.
  const factors = secciones.slice(0, 4).map(({ b, a }) => texFraction(b, a))
  if (secciones.length > 4) factors.push(tex`\cdots`)
  // First-order sections have no Q and are skipped, but `at` still counts them, so the indices
  // agree with the place in the cascade. The double brackets keep the three lines of a section
  // together through flatMap, so the limit of 5 applies to sections and not to lines.
  const figures = secciones
    .flatMap(({ w0, Q }, at) =>
      Q
        ? [
            [
              tex`\omega_{0,${at + 1}} &= ${radians(w0)}`,
              `f_{0,${at + 1}} &= ${hertz(w0 / TURN)}`,
              tex`Q_{${at + 1}} &= \omega_0/a_1 = ${num(Q)}`,
            ],
          ]
        : [],
    )
    .slice(0, 5)
  // The first factor has a multiplication dot only when the leftover gain stands before it.
  const product = {
    title: 'H(s) en secciones de 2.º orden',
    latex: lines(
      `&H(s) = ${isLeft ? num(sobrante) : ''}`,
      ...factors.map((factor, at) => (at || isLeft ? tex`&\cdot ${factor}` : `&${factor}`)),
    ),
    why: `Cada par de polos conjugados es una sección, y el polo real suelto, una de 1.er orden. La de mayor Q va al final, para que su pico no sature a las demás.${isLeft ? ` El factor ${formatDecimal(sobrante)} es la ganancia que sobra al dejar cada sección con ganancia 1.` : ''}`,
  }
  // The dots appear once more than five sections have a Q; otherwise `false` is passed in their
  // place.
  const qualities = {
    title: 'ω₀ y Q de cada sección',
    latex: lines(...figures.flat(), secciones.filter(({ Q }) => Q).length > 5 && tex`&\ \ \vdots`),
    why: 'Para un par σ ± jω, ω₀ = |p| y Q = |p|/(2|σ|). Con Q > 0,707 la sección tiene pico, y el escalón oscila más cuanto mayor es Q.',
  }
  // A filter made up of first-order sections alone has no ω₀ and Q to list.
  return figures.length ? [product, qualities] : [product]
}

/**
 * Only low-pass and high-pass have a single far slope to state; the other types add no step.
 */
function slopeSteps({ tipo, f: { z, p } }: FilterDesign): StepRecord[] {
  if (tipo !== 'lpf' && tipo !== 'hpf') return []
  // Counts zeros off the real axis, both of a conjugate pair. The zeros that a high-pass has at s
  // = 0 are left out, as they make the slope rather than flatten it.
  const notches = z.filter(({ im }) => im).length
  // Each pole not offset by a notch gives 20 dB per decade. A low-pass with 5 poles and 4 such
  // zeros has m = 1 and falls by 20; with 4 poles and 4 zeros m is 0 and the curve levels off. A
  // high-pass is read towards low frequencies, hence the plus sign.
  const [m, sign] = [p.length - notches, tipo === 'lpf' ? '-' : '+']
  const why = !notches
    ? 'Cada polo quita 20 dB por década (6 dB por octava).'
    : m
      ? `Los ${notches} ceros de transmisión compensan a otros tantos polos; el que queda sigue quitando 20 dB por década.`
      : `Los ${notches} ceros de transmisión aplanan el final: la caída se queda en −As (con rizado) en vez de seguir bajando.`
  // The sign is dropped from the result when m is 0, so it never reads −0.
  const latex = lines(
    tex`\Delta|H| &= ${sign}20\cdot ${m}`,
    tex`&= ${m ? sign : ''}${20 * m}\ \text{dB/década}`,
  )
  return [{ title: 'Pendiente lejos del corte', latex, why }]
}
