/*
 * Puts the results of a scene into words and LaTeX for the readouts, the table, the regime note
 * and the worked steps. The values arrive already calculated, and the formulas only show them with
 * their numbers filled in, so the signs written here must agree with the analysis. Special values
 * carry meaning throughout: NaN is a sound that does not arrive, Infinity is the sound barrier,
 * and null is a spacing or a cone that does not exist.
 */
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex, formatFixed, formatMeasure, measureLatex } from '../../kit/format.ts'
import type { DopplerScene } from './pass.ts'

/**
 * Infinity has to be tested first: it is not finite either, and would otherwise read as a sound
 * that never arrives.
 */
export function formatFrequency(f: number): string {
  if (f === Infinity) return '∞ (barrera)'
  return Number.isFinite(f) ? formatMeasure(f, 'Hz', 5) : '— (no le llega)'
}

/**
 * An empty list gives an empty string, which the drawing replaces with a dash. Two sounds heard at
 * once are joined by «y».
 */
export const formatHeard = (heard: readonly number[]): string =>
  heard.map((f) => formatMeasure(f, 'Hz')).join(' y ')

export const formatSpacingAhead = (length: number | null): string =>
  length === null ? '— (ningún frente adelanta a la fuente)' : formatMeasure(length, 'm')

/**
 * The last two rows appear only when there is a cone and when the unshifted sound reaches the
 * lateral observer.
 */
export function analysisRows({ analysis, base: { us }, propia }: DopplerScene): [string, string][] {
  const direction = us === 0 ? 'quieta' : us > 0 ? 'hacia +x' : 'hacia −x'
  const rows: [string, string][] = [
    ['λ₀ = v/f (fuente quieta)', formatMeasure(analysis.lambda0, 'm')],
    [`f′ delante (fuente ${direction})`, formatFrequency(analysis.delante)],
    ['f′ detrás', formatFrequency(analysis.detras)],
    ['λ delante = (v − |vₛ|)/f', formatSpacingAhead(analysis.lambdaDelante)],
    ['λ detrás = (v + |vₛ|)/f', formatMeasure(analysis.lambdaDetras, 'm')],
  ]
  if (analysis.cono) rows.push(['Semiángulo del cono θ', `${formatFixed(degrees(analysis.cono), 2)}°`])
  if (propia) rows.push(['El lateral oye f exacta en', `t = ${formatMeasure(propia.t, 's')}`])
  return rows
}

/**
 * The barrier note needs M to be exactly 1; a value a hair to either side gets the note of its
 * neighbouring regime.
 */
export function regimeNote(M: number): string {
  if (M > 1)
    return 'La fuente va más rápido que su sonido: delante no se oye nada hasta que pasa el cono (estampido); dentro de él llegan DOS sonidos a la vez y el primero llega «al revés».'
  if (M === 1) return 'Barrera del sonido: todos los frentes se tocan en la fuente; delante, f′ → ∞.'
  return 'Delante los frentes se amontonan (λ menor, más agudo) y detrás se separan (más grave). La frecuencia que EMITE la fuente nunca cambia.'
}

/**
 * Uses speeds without sign for the source, because ahead and behind are defined by its own
 * direction `s`; the sign in each denominator then says which side is meant.
 */
export function dopplerSteps({ base: { f, v, us }, vo, s, M, d, far, analysis }: DopplerScene): StepRecord[] {
  const n = (value: number) => measureLatex(value, '', 5)
  const [speed, speedText] = [n(Math.abs(us)), formatMeasure(Math.abs(us), 'm/s', 5)]
  // `nearing` is the observer's speed towards the source, negative when moving away. With v = 343,
  // vs = 30 and vo = -20, the observer ahead has nearing = 20 and the fraction reads (343 +
  // 20)/(343 - 30); behind it is -20, giving (343 - 20)/(343 + 30).
  function heard(side: string, nearing: number, sign: string, result: number) {
    const quotient = `\\frac{${n(v)} ${nearing < 0 ? '-' : '+'} ${n(Math.abs(nearing))}}{${n(v)} ${sign} ${speed}}`
    const end = Number.isNaN(result)
      ? '&\\Rightarrow \\text{no le llega}'
      : `&= ${result === Infinity ? '\\infty' : measureLatex(result, 'Hz', 5)}`
    return alignedLatex(`f'_{\\text{${side}}} &= ${n(f)}\\cdot${quotient}`, end)
  }
  // An observer at rest can give -0 here, which fails both comparisons and so still reads as
  // still. Only the step for the front passes `signs`; the one for the rear leaves the remark out.
  const observer = (nearing: number, signs = ['', '']) =>
    `; el observador ${nearing > 0 ? `se acerca${signs[0]}` : nearing < 0 ? `se aleja${signs[1]}` : 'está quieto'}.`
  // Null means that no front gets ahead of the source, so there is no spacing to show.
  const ahead = analysis.lambdaDelante === null ? '\\text{—}' : measureLatex(analysis.lambdaDelante, 'm')

  // The cone step becomes `false` when there is no cone. The lateral step passes its far values
  // through formatFrequency, since the one before the pass is NaN from M = 1 upwards; at 500 Hz,
  // 343 m/s and 30 m/s they are about 547.9 and 459.8 Hz.
  const steps: (StepRecord | false)[] = [
    {
      title: 'Convención',
      latex: "f' = f\\,\\frac{v \\pm v_o}{v \\mp v_s} \\;\\to\\; f' = f\\,\\frac{v + v_o}{v - v_s}",
      why: 'Signo de arriba al acercarse. vₛ > 0 si la fuente va HACIA el observador; vₒ > 0 si el observador va HACIA la fuente. Al alejarse, cada una cambia de signo.',
    },
    {
      title: 'Delante de la fuente',
      latex: heard('delante', -vo * s, '-', analysis.delante),
      why:
        (us
          ? `La fuente se acerca (vₛ = +${speedText})`
          : 'La fuente está quieta («delante» es el lado +x)') +
        observer(-vo * s, [' (vₒ > 0)', ' (vₒ < 0)']),
    },
    {
      title: 'Detrás de la fuente',
      latex: heard('detrás', vo * s, '+', analysis.detras),
      why: (us ? `La fuente se aleja (vₛ = −${speedText})` : 'La fuente está quieta') + observer(vo * s),
    },
    {
      title: 'Longitud de onda',
      latex: alignedLatex(
        `\\lambda_0 &= \\frac{v}{f} = ${measureLatex(analysis.lambda0, 'm')}`,
        `\\lambda_{\\text{delante}} &= \\frac{v - |v_s|}{f} = ${ahead}`,
        `\\lambda_{\\text{detrás}} &= \\frac{v + |v_s|}{f} = ${measureLatex(analysis.lambdaDetras, 'm')}`,
      ),
      why: 'No depende del observador: es la separación de los frentes en el medio. Compárala con la medida sobre el dibujo.',
    },
    {
      title: 'Número de Mach',
      latex: `M = \\frac{|v_s|}{v} = \\frac{${speed}}{${n(v)}} = ${measureLatex(M)}`,
      why: `Régimen ${analysis.regimen}.`,
    },
    analysis.cono !== null && {
      title: 'Cono de Mach',
      latex: `\\operatorname{sen}\\theta = \\frac{v}{|v_s|} = \\frac{1}{M} \\Rightarrow \\theta = ${measureLatex(degrees(analysis.cono), '°')}`,
      why: 'El cono es tangente a todos los frentes: la fuente adelanta a su propio sonido y los frentes se apilan en él (el estampido).',
    },
    {
      title: 'Observador al lado del camino',
      latex: "f'(t) = f\\,\\frac{v}{v - v_s\\cos\\alpha}",
      why: `α: ángulo entre la velocidad de la fuente y la recta que va de donde ESTABA al emitir hasta el observador (solo cuenta la componente radial vₛ cos α). Lejos antes: ${formatFrequency(far[0])}; lejos después: ${formatFrequency(far[1])}; f′ = f con el sonido que salió del punto más cercano, que llega d/v = ${formatMeasure(d / v, 's', 3)} después de pasar.`,
    },
  ]
  // Drops the omitted cone step, leaving only real steps in the list.
  return steps.filter((step) => step !== false)
}

export const degrees = (radians: number): number => (radians * 180) / Math.PI
