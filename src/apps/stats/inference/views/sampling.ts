/*
 * Shows the power of a test and the sampling distribution of the mean. Each view derives a few
 * texts from the result, then sets key figures, formula and explanation above its drawings.
 * Nothing is computed anew except whether the real mean agrees with the alternative.
 */
import type { SamplingResult } from '../../../../domain/statistics/sampling/sampling-of-mean.ts'
import { heading } from '../../../../kit/frames/controls.ts'
import { nxKpis } from '../../../../kit/frames/numeric/numeric-parts.ts'
import { formula, note, resultSummary, type Typesetter } from '../../parts/report.ts'
import { num, tex, texFactor } from '../../parts/texts.ts'
import { drawPowerBells, drawPowerCurve, drawSamplingDistribution } from '../../plot/inference.ts'
import type { PowerResult } from '../procedures/procedure.ts'
import { chart } from './chart.ts'

/** The two results that show how a sample's mean varies: the power of a test, and the central limit theorem. */

export function powerView(result: PowerResult, ctx: Typesetter) {
  const { test, tail, mu0, mu1, sigma, n, delta } = result
  // The no-break spaces keep the hypothesis on one line.
  const alternative = `H₁:\u00a0μ\u00a0${{ two: '≠', less: '<', greater: '>' }[tail]}\u00a0${num(mu0, 10)}`
  // Tells whether μ₁ lies where H₁ says. With μ₀ = 100 and μ₁ = 105, 'less' is not met and a
  // warning is given; 'two' fails only if both means are equal.
  const isMet = { two: mu1 !== mu0, less: mu1 < mu0, greater: mu1 > mu0 }[tail]
  const warnings = isMet ? [] : [`μ₁ = ${num(mu1, 10)} no cumple ${alternative}.`]
  // The formula with its numbers put in: for 105, 100, σ = 10 and n = 25 it stands for 5 / (10 /
  // 5) = 2.5, which δ then repeats.
  const numbers = `\\frac{${tex(mu1, 10)} - ${texFactor(mu0, 10)}}{${texFactor(sigma)}/\\sqrt{${tex(n, 10)}}}`
  // The warnings made here are put over the result in a copy, so the result itself stays as it
  // was.
  return [
    resultSummary(
      { ...result, warnings },
      [`prueba ${test}`, alternative],
      nxKpis([
        ['α = P(error tipo I)', num(result.alpha, 4), 'Rechazar H₀ siendo cierta'],
        ['β = P(error tipo II)', num(result.beta, 5), 'No rechazar H₀ siendo falsa'],
        ['Potencia 1 − β', num(result.power, 5), 'Probabilidad de detectar que μ = μ₁'],
        ['δ (no centralidad)', num(delta, 5)],
      ]),
      formula(
        ctx,
        `\\delta = \\frac{\\mu_1 - \\mu_0}{\\sigma/\\sqrt n} = ${numbers} = ${tex(delta, 5)}`,
        true,
      ),
      note(
        'Rojo: α (región crítica bajo H₀). Ámbar: β (aceptación bajo H₁). Al subir n las dos campanas se separan y β baja.',
      ),
    ),
    chart('Distribuciones bajo H₀ y H₁ con α y β sombreados', drawPowerBells(result)),
    heading('Curva de potencia'),
    chart('Curva de potencia en función de la media real', drawPowerCurve(result), true),
  ]
}

/**
 * prob is there only if a probability was asked for, and m is 0 when nothing was simulated; those
 * figures are then left out. The test is m > 0 and not m alone, because a bare 0 is not the same
 * as false in a list of parts.
 */
export function cltView(result: SamplingResult, ctx: Typesetter) {
  const { n, m, mu, sigma, se, prob } = result
  // The standard error as symbols, numbers and value: σ = 10 and n = 25 give 2, and n = 100 gives
  // 1, which is the halving that the note speaks of.
  const spread = `\\frac{\\sigma}{\\sqrt n} = \\frac{${tex(sigma)}}{\\sqrt{${n}}} = ${tex(se)}`
  return [
    resultSummary(
      result,
      [`población ${result.dist.name}`, `n = ${n}`],
      formula(
        ctx,
        `\\bar X \\approx N\\Big(\\mu_{\\bar X} = ${tex(mu)},\\ \\allowbreak \\sigma_{\\bar X} = ${spread}\\Big)`,
      ),
      nxKpis([
        ['μ', num(mu)],
        ['σ', num(sigma)],
        ['σ/√n', num(se)],
        prob && [
          `P(${num(prob.a, 10)} ≤ X̄ ≤ ${num(prob.b, 10)})`,
          num(prob.p),
          'Con la normal aproximada de X̄',
        ],
        m > 0 && [`Media de ${m} medias`, num(result.simMean, 5)],
        m > 0 && ['Su desviación', num(result.simSd, 5), 'Debe parecerse a σ/√n'],
      ]),
      note(
        'Para partir el error estándar por la mitad hay que cuadruplicar n. Barras: medias de las muestras simuladas; curva roja: normal de X̄; curva tenue: población.',
      ),
    ),
    chart('Distribución muestral de la media con la simulación', drawSamplingDistribution(result)),
  ]
}
