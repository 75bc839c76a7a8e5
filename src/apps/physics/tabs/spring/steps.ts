/*
 * Writes out the solution of the spring's motion as titled LaTeX steps with the numbers of the
 * current run. The physics arrives already computed in the model's data, and the functions here
 * mostly choose formulas and wording. The undamped quantities come first because the later steps
 * refer to ω₀; damping, the external force and the hanging equilibrium follow when they apply.
 * Whether the motion is damped or forced also changes symbols and explanations inside the shared
 * steps, so the same flags are consulted in several places.
 */
import { type SpringModel, slowRate } from '../../../../domain/physics/mechanics/oscillator.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex as lines, measureLatex as num, operandLatex } from '../../kit/format.ts'
import type { Run } from './run.ts'

type Data = SpringModel['datos']

/** How γ stands to ω₀. */
export const COMPARISON = { libre: '<', sub: '<', critico: '=', sobre: '>' }

export function springSteps({ model: { datos }, hanging, stretch }: Run): StepRecord[] {
  return [
    ...undampedSteps(datos),
    ...(datos.b > 0 ? dampedSteps(datos) : []),
    ...(datos.forzado ? drivenSteps(datos) : []),
    ...(hanging ? [hangingStep(stretch)] : []),
  ]
}

function undampedSteps({ m, k, b, w0, T0, f0, A0, fase, E0, forzado }: Data): StepRecord[] {
  // Without damper or force the ideal motion is the real one, so its symbols need no index and its
  // position can be given as the answer. Otherwise the same numbers describe a motion that does
  // not take place, and T, f, A and φ become T₀, f₀, A₀ and φ₀.
  const isHarmonic = b === 0 && !forzado
  const natural = isHarmonic ? '' : '_0'
  // The sign of the phase is written apart from its magnitude, so −0.5 gives "t-0.5" and not
  // "t+-0.5".
  const position = {
    title: 'Posición',
    latex: lines(
      'x(t) &= A\\cos(\\omega_0 t+\\varphi)',
      `&= ${num(A0)}\\cos(${num(w0)}\\,t${fase < 0 ? '-' : '+'}${num(Math.abs(fase))})`,
    ),
  }
  // For m = 1, k = 20, x₀ = 0.2 and v₀ = 0 these come to ω₀ = √20 ≈ 4.472 rad/s, T ≈ 1.405 s, A =
  // 0.2 m and E = ½·20·0.2² = 0.4 J. The note on the energy tests damping before force, so a
  // spring with both gets the text about dissipation.
  return [
    {
      title: 'Frecuencia natural',
      latex: lines(
        `\\omega_0 &= \\sqrt{\\frac{k}{m}} = \\sqrt{\\frac{${num(k)}}{${num(m)}}}`,
        `&= ${num(w0, 'rad/s', 5)}`,
      ),
    },
    {
      title: isHarmonic ? 'Periodo' : 'Periodo natural',
      latex: lines(
        `T${natural} &= 2\\pi\\sqrt{\\frac{m}{k}} = ${num(T0, 's', 5)}`,
        `f${natural} &= \\frac{1}{T${natural}} = ${num(f0, 'Hz')}`,
      ),
      why: isHarmonic
        ? 'No depende de la amplitud: es la marca del movimiento armónico simple.'
        : 'Es el que tendría sin amortiguador ni fuerza externa.',
    },
    {
      title: 'Amplitud y fase',
      latex: lines(
        `A${natural} &= \\sqrt{x_0^2+(v_0/\\omega_0)^2}`,
        `&= ${num(A0, 'm')}`,
        `\\varphi${natural} &= \\operatorname{atan2}(-v_0/\\omega_0,\\ x_0)`,
        `&= ${num(fase, 'rad')}`,
      ),
      why: isHarmonic ? undefined : 'También son las de ese movimiento ideal.',
    },
    ...(isHarmonic ? [position] : []),
    {
      title: 'Energía',
      latex: lines(
        `E &= \\tfrac12kA${natural}^2`,
        '&= \\tfrac12mv_0^2+\\tfrac12kx_0^2',
        `&= ${num(E0, 'J')}`,
      ),
      why: isHarmonic
        ? 'Sin amortiguamiento se conserva: va y viene entre cinética y elástica.'
        : b > 0
          ? 'Es la energía inicial; el amortiguador la convierte en calor (barra «disipada»).'
          : 'Es la energía inicial; cambia con el trabajo de la fuerza externa.',
    },
  ]
}

/**
 * Called for b > 0. With m = 1, k = 20 and b = 4, γ is 2 s⁻¹, below ω₀ ≈ 4.472, and b_c = 2√20 ≈
 * 8.944 kg/s.
 */
function dampedSteps(data: Data): StepRecord[] {
  const { gam, regime, bc, forzado } = data
  return [
    {
      title: 'Amortiguamiento',
      latex: lines(
        `\\gamma &= \\frac{b}{2m} = ${num(gam, 's⁻¹')} ${COMPARISON[regime]} \\omega_0`,
        `b_c &= 2\\sqrt{km} = ${num(bc, 'kg/s')}`,
      ),
      why: 'γ < ω₀: oscila apagándose; γ = ω₀ (b = b_c): vuelve lo más rápido posible sin pasarse; γ > ω₀: vuelve despacio, sin oscilar.',
    },
    { title: forzado ? 'Solución (parte libre, se apaga)' : 'Solución', latex: freeMotion(data) },
  ]
}

/**
 * Each regime has its own closed form, but they share the constants cA and cB of the model. Under
 * a force this is just the homogeneous part, hence the name x_h.
 */
function freeMotion({ regime, gam, w0, wd, kappa, cA, cB, forzado }: Data): string {
  const x = forzado ? 'x_h(t)' : 'x(t)'
  const constants = (C1: number, C2: number, unit = 'm') => [
    `C_1 &= ${num(C1, 'm')}`,
    `C_2 &= ${num(C2, unit)}`,
  ]
  // Here cB is C₂ itself and multiplies t, so it is a speed. κ and ω_d both vanish when γ = ω₀,
  // which rules out the quotients of the other two regimes.
  if (regime === 'critico') return lines(`${x} &= (C_1+C_2t)\\,e^{-\\gamma t}`, ...constants(cA, cB, 'm/s'))
  // The two exponentials split cA and cB between them: cA = 0.2, cB = 1.2 and κ = 4 give C₁ = 0.1
  // + 0.15 = 0.25 and C₂ = 0.1 − 0.15 = −0.05, whose sum is cA again. The slow rate comes from
  // `slowRate`, since a plain γ − κ loses digits when the two are nearly equal.
  if (regime === 'sobre') {
    return lines(
      `${x} &= C_1e^{-(\\gamma-\\kappa)t}+C_2e^{-(\\gamma+\\kappa)t}`,
      `\\kappa &= \\sqrt{\\gamma^2-\\omega_0^2} = ${num(kappa, 's⁻¹')}`,
      `\\gamma-\\kappa &= ${num(slowRate(gam, w0, kappa), 's⁻¹')}`,
      ...constants(cA / 2 + cB / (2 * kappa), cA / 2 - cB / (2 * kappa)),
    )
  }
  // With γ = 2 and ω₀² = 20, ω_d is √(20 − 4) = 4 rad/s and T = 2π/4 ≈ 1.571 s. Under a force the
  // entry for T is false instead of a row, as this period is not that of the whole motion.
  return lines(
    `${x} &= e^{-\\gamma t}(C_1\\cos\\omega_d t`,
    '&\\qquad+C_2\\operatorname{sen}\\omega_d t)',
    '\\omega_d &= \\sqrt{\\omega_0^2-\\gamma^2}',
    `&= ${num(wd, 'rad/s')}`,
    !forzado && `T &= \\frac{2\\pi}{\\omega_d} = ${num((2 * Math.PI) / wd, 's', 5)}`,
    ...constants(cA, cB / wd),
  )
}

function drivenSteps({ m, b, F0, w0, X, delta, resonancia, wRes, XRes }: Data): StepRecord[] {
  // At exact resonance without damping k − mω² and bω are both zero, so the steady formula would
  // divide by zero; the growing solution replaces it. F₀ = 2, m = 1 and ω₀ = √20 give a factor of
  // 2/(2·4.472) ≈ 0.2236 m/s.
  const particular = resonancia
    ? {
        title: 'Resonancia sin amortiguamiento',
        latex: lines(
          'x_p(t) &= \\frac{F_0}{2m\\omega_0}\\,t\\operatorname{sen}\\omega_0t',
          `&= ${operandLatex(F0 / (2 * m * w0))}\\,t\\operatorname{sen}(${num(w0)}\\,t)`,
        ),
        why: 'La fuerza empuja justo al ritmo propio del resorte: la amplitud CRECE sin límite (en la realidad, hasta que algo se rompe o el rozamiento lo frena).',
      }
    : {
        title: 'Fuerza externa (estacionaria)',
        latex: lines(
          'x_p(t) &= X\\cos(\\omega t-\\delta)',
          '\\tan\\delta &= \\frac{b\\omega}{k-m\\omega^2}',
          `\\delta &= ${num(delta, 'rad')}`,
          'X &= \\frac{F_0}{\\sqrt{(k-m\\omega^2)^2+(b\\omega)^2}}',
          `&= ${num(X, 'm')}`,
        ),
        why:
          b > 0
            ? 'Pasado el transitorio queda solo esta oscilación, al ritmo de la FUERZA y no al del resorte.'
            : 'Va al ritmo de la FUERZA. Sin amortiguador, la oscilación propia del resorte no se apaga y se le suma.',
      }
  // The peak needs 2γ² below ω₀². For m = 1, k = 20 and b = 1, γ is 0.5 and ω_r = √(20 − 0.5) ≈
  // 4.416 rad/s; a null here leaves the step out.
  if (wRes === null) return [particular]
  const peak = lines(
    '\\omega_r &= \\sqrt{\\omega_0^2-2\\gamma^2}',
    `&= ${num(wRes, 'rad/s')}`,
    XRes !== null && `X_{\\max} &= ${num(XRes, 'm')}`,
  )
  return [particular, { title: 'Pico de resonancia', latex: peak }]
}

/**
 * One kilogram on k = 20 N/m with g = 9.81 sinks 9.81/20 ≈ 0.49 m.
 */
const hangingStep = (stretch: number): StepRecord => ({
  title: 'Equilibrio colgado',
  latex: lines('k\\Delta &= mg', `\\Delta &= \\frac{mg}{k} = ${num(stretch, 'm')}`),
  why: 'Medida desde ese punto, la ecuación es la misma que en horizontal: mismo periodo; la gravedad solo baja el centro de la oscilación.',
})
