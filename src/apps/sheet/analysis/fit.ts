import { superscriptNumber } from '../../../domain/quantities/dimensions.ts'
import {
  type GraphFitModel,
  type GraphFitResult,
  leastSquaresFit,
} from '../../../domain/statistics/regression/graph-fit.ts'
import type { DataPoint } from '../book/columns.ts'
import { formatCellValue, shortestText, withMinus } from '../values/format.ts'
import { type LineFit, linearFitWithUncertainty } from '../values/line-fit.ts'

export interface Fit extends GraphFitResult {
  /** Of a straight line only. */
  lin: LineFit | null
  /** Why it is that line, where another model was asked for. */
  instead?: string
}

/** Null without a model or without two points. A model chosen for the last readings that cannot take these gives way to a line. */
export function fitPoints(
  points: readonly DataPoint[],
  model: GraphFitModel | 'ninguno',
): Fit | { error: string } | null {
  if (model === 'ninguno' || points.length < 2) return null
  try {
    return {
      ...leastSquaresFit(points, model),
      lin: model === 'lineal' ? linearFitWithUncertainty(points) : null,
    }
  } catch (error) {
    const { message } = error as Error
    const line = model === 'lineal' ? null : fitPoints(points, 'lineal')
    return line && 'f' in line ? { ...line, instead: `${message} Se ajusta una recta.` } : { error: message }
  }
}

/** What stands after "y = ". */
export function fitEquationText({ lin, expr, shownDigits }: Fit): string {
  const digits = shownDigits(4)
  // A cell shows no more than six digits beside a power of ten.
  const written = (value: number) =>
    digits > 6 ? withMinus(shortestText(value, digits)) : formatCellValue(value, { sig: digits })
  if (lin) return `${written(lin.m)}·x ${lin.b < 0 ? '−' : '+'} ${written(Math.abs(lin.b))}`
  return expr
    .replace(/\((-?[\d.]+(?:e[-+]?\d+)?)\)/g, (_, number) => written(Number(number)))
    .replace(/\*x\^(\d)(?![\d.e])/g, (_, power) => `·x${power === '1' ? '' : superscriptNumber(power)}`)
    .replaceAll('*', '·')
    .replaceAll('+ −', '− ')
    .replace('ln(x)', 'ln x')
}

export const fourDigits = (x: number) => formatCellValue(x, { sig: 4 })

/** "R² = 0.999871 · 5 puntos". */
export const qualityText = ({ r2 }: Fit, count: number) => `R² = ${r2.toFixed(6)} · ${count} puntos`
