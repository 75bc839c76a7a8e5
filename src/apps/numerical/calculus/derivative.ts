/*
 * Estimates f′ or f″ at a point by extrapolating central differences, and sets the result against
 * the derivative worked out from the formula's own tree. That reference decides how the answer is
 * titled and which warnings go with it; where there is none, a test for a corner in f takes its
 * place. The numbers, tables and drawing go back together as one Outcome, and the table builder
 * also serves the Romberg rule.
 */
import type { Formula } from '../../../engines/numeric/formula.ts'
import { compileJet, derivativeOf } from '../../../engines/numeric/jets.ts'
import { richardsonDerivative } from '../../../engines/numeric/quadrature.ts'
import { toSuperscript } from '../../../engines/tree/scripts.ts'
import { heading } from '../../../kit/frames/controls.ts'
import {
  type NxCell,
  nxBox,
  nxFormatNumber,
  nxSummary,
  nxTable,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import { boxWithAxis } from '../chart.ts'
import type { Outcome } from '../method-view.ts'
import { definedAtNodes, type RealFunction } from '../real-function.ts'

/** A derivative by central differences and Richardson's table, beside the one that the rules of calculus give. */
export function differentiate(
  formula: Formula,
  x: number,
  options: { order: number; h: number; levels: number },
): Outcome {
  const { order, h } = options
  const f = definedAtNodes(formula.fn)
  // Throws if f has no value at x, so no differences are taken around a hole.
  const y = f(x)
  const { value, table, hs, error } = richardsonDerivative(f, x, options)
  const reference = byRules(formula, x, order)
  // With no reference the miss is NaN, every comparison in `isOff` is false, and the warning about
  // h stays away.
  const miss = Math.abs(value - (reference ?? Number.NaN))
  // The miss must exceed ten times the estimate, one percent of the value, and what rounding can
  // cause. With y = 1000, h = 0.1 and order 2, that last bound is 1e-6/0.01 = 1e-4.
  const isOff =
    miss > 10 * (error || 0) && miss > 0.01 * Math.abs(value) && miss > (1e-9 * Math.abs(y)) / h ** order
  const isDoubtful = Number.isNaN(reference) || (reference === undefined && hasCorner(f, x))
  const name = `f${order === 2 ? '″' : '′'}(${nxFormatNumber(x)})`
  const quotients: [string, NxCell][] = [
    ['Progresiva', (f(x + h) - y) / h],
    ['Regresiva', (y - f(x - h)) / h],
    ['Centrada', table[0]![0]],
  ]
  const reach = Math.max(2, Math.abs(x) / 2)
  return {
    answer: [
      nxSummary(
        isDoubtful || isOff ? 'Resultado de las diferencias' : `${name} aproximada`,
        nxFormatNumber(value, 12),
        [
          ['Error estimado', nxFormatNumber(error, 3)],
          ['Valor de referencia', nxFormatNumber(reference, 12)],
          ['Error real', nxFormatNumber(miss, 3)],
        ],
      ),
      isDoubtful &&
        nxBox(
          'warn',
          `Puede que ${name} no exista: las diferencias centradas dan un número también en un pico o un salto.`,
        ),
      isOff && nxBox('warn', 'El resultado queda lejos de la derivada: prueba con otro paso h.'),
    ],
    details: [
      order === 1 && nxSummary(`Diferencias con h = ${nxFormatNumber(h)}`, '', quotients),
      heading('Tabla de Richardson'),
      extrapolationTable('h', hs, table),
    ],
    figure: {
      box: boxWithAxis(formula.fn, x - reach, x + reach, [x]),
      legend: [
        [1, 'f(x)'],
        ...(order === 1 ? [[2, 'tangente con la pendiente calculada'] as [number, string]] : []),
      ],
      paint(pen) {
        pen.curve(formula.fn, 1)
        // Uses the computed slope, not the reference, so a poor result shows as a line that fails
        // to touch the curve. For order 2 the value is no slope, and nothing is drawn.
        if (order === 1) pen.curve((t) => y + value * (t - x), 2, 1.8, [5, 4])
        pen.dots([x], [y], 'equals')
      },
    },
  }
}

/** Each column takes two orders off the error of the one before. */
export function extrapolationTable(head: string, firsts: number[], table: number[][]): HTMLElement {
  // Rows are stretched to as many cells as the table has rows, so the missing corner of a
  // triangular table is undefined cells under heads O(h²), O(h⁴), O(h⁶).
  return nxTable(
    [head, ...table.map((_, j) => `O(h${toSuperscript(2 * j + 2)})`)],
    table.map((row, i) => [firsts[i], ...table.map((_, j) => row[j])]),
    { digits: 12 },
  )
}

/** NaN where the rules give none; undefined for a function that they do not cover. */
function byRules({ tree }: Formula, x: number, order: number): number | undefined {
  try {
    const value = derivativeOf(compileJet(tree, 'x')(x, order), order)
    return Number.isFinite(value) ? value : Number.NaN
  } catch {
    // Must stay distinct from NaN: undefined sends `differentiate` to `hasCorner`, while NaN
    // raises the doubt at once.
    return undefined
  }
}

/** Where f is smooth, the slopes to both sides come closer as the step shrinks. */
function hasCorner(f: RealFunction, x: number): boolean {
  // The slope to the right less the slope to the left. For |x| at 0 it is 2 at any step, so 2 > 1
  // reports a corner; for x² it is twice the step, and 2e-5 > 1e-4 fails.
  const gap = (step: number) => Math.abs(f(x + step) - 2 * f(x) + f(x - step)) / step
  return gap(1e-5) > gap(1e-4) / 2 && gap(1e-5) > 1e-8 * Math.abs(f(x))
}
