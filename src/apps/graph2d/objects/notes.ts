/*
 * Works out the remark shown under a compiled figure: the integral and area of a region, the span
 * of a polar curve, or a warning about the jumps of a function with branches. A region goes
 * through `analyzeRegion`, and its error becomes a note with `warn`, which `PlotRuntime.isDrawn`
 * takes as the reason not to shade it. Nothing is kept here: the runtime holds the answer until a
 * slider value of its own changes.
 */
import { recognizeClosedForm } from '../../../engines/numeric/closed-form.ts'
import { branchIntervals, piecewiseEndpoints } from '../geometry/branches.ts'
import { withinTime } from '../geometry/time-limit.ts'
import { readable } from '../language/equations.ts'
import { formatNumber, formatRangeValue, integralText } from '../numbers.ts'
import type { Figure } from './figure.ts'
import { analyzeRegion, type RegionFigure } from './region.ts'

/** What the list says under a line. */
export interface ObjectNote {
  text: string
  warn?: boolean
}

/** May take as long as an integral: not for every frame. */
export function figureNote(figure: Figure | RegionFigure, hasOwnRange: boolean): ObjectNote | null {
  if (figure.kind === 'region') return regionNote(figure)
  if (figure.kind === 'polar' && !hasOwnRange) {
    const remark = Math.abs(figure.tmax - 2 * Math.PI) > 1e-9 ? ' (periodo detectado)' : ''
    return { text: `θ ∈ [0, ${formatRangeValue(figure.tmax)}]${remark}` }
  }
  const branches = figure.kind === 'function' && figure.branches
  // The search covers x from -100 to 100 whatever the view. If the time runs out there are no
  // intervals, and so no warning.
  const intervals = branches && withinTime((timed) => branchIntervals(branches, -100, 100, timed, 2000), 60)
  const jumps = intervals ? piecewiseEndpoints(intervals, -100, 100, 1e-9).jumps : []
  return jumps.length ? { text: `⚠ Discontinuidad de salto en x = ${listed(jumps, 4)}`, warn: true } : null
}

/** The area that a polar curve sweeps, with its exact form when that holds π. */
export function polarAreaText(area: number, a: number, b: number): string {
  const exact = recognizeClosedForm(area)?.text
  const form = exact?.includes('pi') ? ` = ${readable(exact).replace('*', '')}` : ''
  // The area comes without a sign, so the limits are put in order: from 2 to 0 is written as from
  // 0 to 2.
  return `A = ½${integralText('r²', Math.min(a, b), Math.max(a, b), 'θ')} = ${formatNumber(area)}${form}`
}

function regionNote(region: RegionFigure): ObjectNote {
  const analysis = analyzeRegion(region)
  if ('error' in analysis) return { text: analysis.error, warn: true }
  const { signed, abs, cuts } = analysis
  const [a, b] = region.limits as [number, number]
  if (region.polar) return { text: polarAreaText(abs, a, b) }
  const grouped = (text: string) => (/[-+]/.test(text) ? `(${text})` : text)
  const [f = '', g] = region.texts.map((text) => text.replace(/^y=/, ''))
  // With the texts `x+1` and `x-2` this gives `(x+1 − (x-2))`; without the inner parentheses the
  // sign of the 2 would be misread.
  const integrand = g === undefined ? grouped(f) : `(${f} − ${grouped(g)})`
  const crossings = cuts.length ? `  (cortes en x = ${listed(cuts, 12, b - a)})` : ''
  return {
    text: `${integralText(integrand, a, b)} = ${formatNumber(signed)} · |A| = ${formatNumber(abs)}${crossings}`,
  }
}

/**
 * With `most` at 4, five places show as four and an ellipsis.
 */
const listed = (places: number[], most: number, wide?: number) =>
  places
    .slice(0, most)
    .map((place) => formatRangeValue(place, wide))
    .join(', ') + (places.length > most ? '…' : '')
