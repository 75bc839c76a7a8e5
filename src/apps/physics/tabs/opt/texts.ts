/*
 * Puts a traced bench into Spanish words and formulas: a one-line verdict, a table of readouts,
 * notes on rays that are missing or stray, and the worked solution. The functions just read the
 * bench and keep no state. They share one convention: a null image means that it lies at infinity,
 * and this is tested before any figure derived from it is printed.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex, formatMeasure, measureLatex, operandLatex } from '../../kit/format.ts'
import type { Bench } from './settings.ts'

/**
 * For f = 10 and p = 6, q is −15 and the magnification 2.5, which reads as virtual, upright and
 * larger. The tolerance of 1e-9 lets a magnification that rounding has moved off ±1 still count as
 * equal size.
 */
export function describeImage({ image, gauss, magnification }: Bench): string {
  if (!image) return 'El objeto está en el foco: rayos paralelos, imagen en el infinito'
  const growth = Math.abs(magnification) - 1
  const size = Math.abs(growth) < 1e-9 ? 'de igual tamaño' : growth > 0 ? 'mayor' : 'menor'
  return `Imagen ${gauss.q > 0 ? 'real' : 'virtual'}, ${magnification > 0 ? 'derecha' : 'invertida'} y ${size}`
}

/**
 * Rows that do not apply come out as false and have to be skipped by the caller. The factor 100
 * turns centimetres into dioptres, so f = −25 gives −4. The spread needs more than two rays that
 * hit, since two lines meet in a single point.
 */
export function readoutRows({ isLens, f, p, image, gauss, magnification, rays, spread }: Bench) {
  const isCurved = !isLens && Number.isFinite(f)
  return [
    ['Objeto', `d₀ = ${formatMeasure(p, 'cm')}`],
    ['Imagen', `dᵢ = ${image ? formatMeasure(gauss.q, 'cm') : '∞'}`],
    ['Altura de la imagen', image ? `hᵢ = ${formatMeasure(gauss.hi, 'cm')}` : '—'],
    ['Aumento', image ? `m = ${formatDecimal(magnification, 4)}` : '—'],
    isLens && (['Potencia 1/f', formatMeasure(100 / f, 'dioptrías')] as const),
    isCurved && (['Radio R = 2f', formatMeasure(2 * f, 'cm')] as const),
    isCurved &&
      image !== null &&
      rays.filter(({ hit }) => hit).length > 2 &&
      (['Dispersión de los cruces', formatMeasure(spread, 'cm', 3)] as const),
  ] as const
}

/** Why a chosen ray is not there, or does not go through the image. */
export function rayNotes({ isLens, f, p, h, aperture, rays, absent, standIns }: Bench): string[] {
  // The sphere passes through x = 0 with its centre at 2f, so at distance p its surface has h² =
  // p·(4f − p), and a tip at or above that height is behind the mirror. Beyond half the aperture
  // there is no glass to poke through, and past the centre the test does not apply.
  const isBehind = !isLens && f > 0 && p < 2 * f && h <= aperture / 2 && h * h >= p * (4 * f - p)
  // This note stands alone: the remarks on single rays would mean little for an object that
  // crosses the mirror.
  if (isBehind)
    return [
      'La punta del objeto atraviesa el espejo: bájalo o aléjalo. La ecuación de Gauss solo vale cerca del eje.',
    ]
  const notes = [
    ...absent.map((n) => `El rayo ${n} no existe con el objeto justo sobre ${n === 3 ? 'F' : 'C'}.`),
    ...standIns.map((n) => `En su lugar se traza el rayo ${n}.`),
    ...rays
      .filter(({ hit }) => !hit)
      .map(({ n }) => `El rayo ${n} cae fuera de la abertura: agrándala para verlo.`),
  ]
  // One remark covers however many inexact rays there are, and a ray that missed the element does
  // not trigger it.
  if (rays.some(({ hit, exact }) => hit && !exact))
    notes.push(
      'Los rayos se reflejan en la esfera de verdad: el 1 y el 3 solo pasan por la imagen de Gauss si van cerca del eje (aberración esférica). Baja el objeto y se juntan.',
    )
  return notes
}

export function opticsSteps(bench: Bench): StepRecord[] {
  const { isLens, f, p, h, image, gauss, magnification } = bench
  const isPlane = !Number.isFinite(f)
  const convention = {
    title: 'Convenio de signos',
    latex: alignedLatex(
      `d_0 &= ${measureLatex(p, 'cm')},\\quad h_0 = ${measureLatex(h, 'cm')}`,
      `f &= ${isPlane ? '\\infty' : measureLatex(f, 'cm')}`,
    ),
    why: isLens
      ? 'd₀ > 0 para un objeto real; f > 0 si la lente es convergente y f < 0 si es divergente; dᵢ > 0 si la imagen es real (al otro lado de la lente) y dᵢ < 0 si es virtual (del lado del objeto).'
      : 'd₀ > 0 para un objeto real; f = R/2 > 0 si el espejo es cóncavo, f < 0 si es convexo y f = ∞ si es plano; dᵢ > 0 si la imagen es real (delante del espejo) y dᵢ < 0 si es virtual (detrás).',
  }
  const law = '&\\frac{1}{d_0} + \\frac{1}{d_i} = \\frac{1}{f}'
  const title = 'Ecuación de Gauss'
  // Has to come before the magnification step, which would otherwise print a number that is not
  // finite.
  if (!image)
    return [
      convention,
      {
        title,
        latex: alignedLatex(
          law,
          `&\\frac{1}{d_i} = \\frac{1}{${measureLatex(f)}} - \\frac{1}{${measureLatex(p)}} = 0`,
        ),
        why: 'Con el objeto en el foco los rayos salen paralelos y no se cortan: imagen en el infinito.',
      },
    ]
  // For a plane mirror the general formula would read ∞/∞, so its limit −d₀ is shown instead. With
  // f = 10 and p = 25 the fraction is 250/15, or about 16.67 cm.
  const solved = isPlane
    ? '-d_0'
    : `\\frac{d_0 f}{d_0 - f} = \\frac{${measureLatex(p)}\\cdot ${operandLatex(f)}}{${measureLatex(p)} - ${operandLatex(f)}}`
  return [
    convention,
    {
      title,
      latex: alignedLatex(law, `&d_i = ${solved}`, `&\\phantom{d_i} = ${measureLatex(gauss.q, 'cm')}`),
      why:
        gauss.q > 0
          ? 'dᵢ > 0: los rayos se cortan de verdad; la imagen es real y se puede recoger en una pantalla.'
          : 'dᵢ < 0: solo se cortan las prolongaciones de los rayos; la imagen es virtual.',
    },
    {
      title: 'Aumento lateral',
      latex: alignedLatex(
        `m &= -\\frac{d_i}{d_0} = -\\frac{${measureLatex(gauss.q)}}{${measureLatex(p)}} = ${measureLatex(magnification)}`,
        `h_i &= m\\,h_0 = ${measureLatex(gauss.hi, 'cm')}`,
      ),
      why: `El signo de m dice si está derecha (+) o invertida (−), y |m| cuántas veces mide lo que el objeto. ${describeImage(bench)}.`,
    },
  ]
}
