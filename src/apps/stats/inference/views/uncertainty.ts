/*
 * Lays out an uncertainty result as one summary block: the rounded value ± uncertainty as a
 * formula, the warnings, the key figures, then the workings behind them. uncertaintyView draws
 * what the results share and hands the rest to workings, which picks a section by the fields the
 * result carries. The figures come ready in the result; the code here only formats them and keeps
 * no state.
 */
import type {
  UncertaintyPropagation,
  UncertaintySeries,
  UncertaintyTypeAB,
} from '../../../../domain/statistics/uncertainty/measurements.ts'
import type { UncertaintyRounding } from '../../../../domain/statistics/uncertainty/round-uncertainty.ts'
import { withGreekSigns } from '../../../../engines/tree/names.ts'
import { type Child, heading } from '../../../../kit/frames/controls.ts'
import { nxKpis } from '../../../../kit/frames/numeric/numeric-parts.ts'
import { formula, note, resultSummary, statsTable, type Typesetter, warningList } from '../../parts/report.ts'
import { num, percentText, tex, unitLatex } from '../../parts/texts.ts'
import type { UncertaintyResult } from '../procedures/procedure.ts'

export function uncertaintyView(result: UncertaintyResult, ctx: Typesetter): HTMLElement {
  const { name, round, warnings = [] } = result
  // Only the name goes into the first argument. resultSummary puts the warnings it finds there at
  // the very end, so passing them as well would show them a second time, below the workings.
  return resultSummary(
    { name },
    [],
    formula(ctx, roundedLatex(round) + unitLatex(result.unit)),
    warningList(warnings),
    nxKpis([
      ['Notación compacta', round.compact],
      ['Incertidumbre relativa', percentText(round.rel, 3)],
      ['Cifras de u', round.sig, 'Una cifra significativa; dos si la primera es 1 o 2 (GUM)'],
    ]),
    workings(result, ctx),
  )
}

/**
 * The fields present decide which section is drawn. They are tested in this order and the first
 * match wins, so a result that gains a field called rows, parts or level changes its section. With
 * none of the three, only the rounding step is explained.
 */
function workings(result: UncertaintyResult, ctx: Typesetter): Child[] {
  if ('rows' in result) return propagation(result, ctx)
  if ('parts' in result) return typeAB(result, ctx)
  if ('level' in result) return typeA(result)
  const { y, U, round } = result
  return [
    note(
      `Primero se redondea la incertidumbre (${num(U, 8)} → ${round.uTxt}) y después el valor a la MISMA posición decimal (${num(y, 10)} → ${round.vTxt}). Escribir más cifras en el valor que en la incertidumbre aparenta una precisión que no se tiene.`,
    ),
  ]
}

function propagation({ y, uc, k, U, rows, dominant }: UncertaintyPropagation, ctx: Typesetter): Child[] {
  // The dominant variable is named only when there are at least two, since a single one has the
  // whole share anyway, and only when uc is above 0, since otherwise there is nothing to share
  // out. Shares are fractions: 0.25 is written as 25 %.
  return [
    nxKpis([
      ['y = f(x)', num(y, 8)],
      ['u_c (combinada)', num(uc, 5)],
      ['k', k],
      ['U = k·u_c', num(U, 5)],
    ]),
    formula(ctx, 'u_c^2 = \\sum \\left(\\frac{\\partial f}{\\partial x_i}\\right)^2 u_i^2', true),
    rows.length > 1 &&
      uc > 0 &&
      note(
        `El ${percentText(dominant.share, 3)} de la incertidumbre viene de «${withGreekSigns(dominant.name)}»: es la medida que conviene mejorar.`,
      ),
    heading('Contribución de cada variable'),
    statsTable(['Variable', 'Valor', 'u', '∂f/∂x', '|∂f/∂x|·u', 'Aporte a u_c²'], rows, (row) => [
      withGreekSigns(row.name),
      num(row.v, 8),
      num(row.u, 4),
      num(row.c),
      num(row.cu, 4),
      percentText(row.share, 3),
    ]),
  ]
}

function typeAB(result: UncertaintyTypeAB, ctx: Typesetter): Child[] {
  return [
    nxKpis([
      ['x̄', num(result.mean, 8)],
      ['u_c', num(result.uc, 5)],
      ['ν efectivos', num(result.nuEff, 4), 'Welch–Satterthwaite'],
      ['k', num(result.k, 4)],
      ['U = k·u_c', num(result.U, 5)],
    ]),
    formula(ctx, 'u_c = \\sqrt{u_A^2 + u_{res}^2 + u_{exac}^2}', true),
    chauvenetWarning(result),
    heading('Fuentes de incertidumbre'),
    statsTable(['Fuente', 'u', 'Aporte a u_c²'], result.parts, ({ label, u, share }) => [
      label,
      num(u, 5),
      percentText(share, 3),
    ]),
  ]
}

function typeA(result: UncertaintySeries): Child[] {
  const { n, k } = result
  return [
    nxKpis([
      ['n', n],
      ['x̄', num(result.mean, 8)],
      ['s', num(result.s, 5)],
      ['u_A = s/√n', num(result.uA, 5)],
      ['k', num(k, 4)],
      ['U = k·u_A', num(result.U, 5)],
    ]),
    result.level === 't' &&
      note(
        `Con ${n} medidas hay ν = ${result.nu} grados de libertad y el factor no es 1,96 sino ${num(k, 4)}.`,
      ),
    chauvenetWarning(result),
  ]
}

function chauvenetWarning({
  n,
  chauvenet: { suspect, x, z, expected },
}: UncertaintySeries | UncertaintyTypeAB) {
  // Gives false when no value is suspect; callers place the outcome among their children without
  // testing it.
  return (
    suspect &&
    warningList([
      `Chauvenet: el dato ${num(x, 8)} está a ${num(z, 3)} desviaciones de la media; en ${n} medidas se esperarían ${num(expected, 3)} así (< 0,5): es sospechoso. Revísalo antes de descartarlo.`,
    ])
  )
}

/** A power of ten that value and uncertainty share stands after the parentheses. */
function roundedLatex({ v, dec, vTxt, uTxt }: UncertaintyRounding): string {
  // Without a decimal position there is no rounded pair to typeset, so the value stands alone with
  // 10 digits and no ±.
  if (dec === null) return tex(v, 10)
  // '1.23e5' splits into '1.23' and '5'. A text without an 'e' leaves its power undefined, for
  // which times adds nothing.
  const [[value, power], [spread, spreadPower]] = [vTxt.split('e'), uTxt.split('e')]
  const times = (exponent?: string) => (exponent ? `\\times10^{${Number(exponent)}}` : '')
  // Equal powers, or none on both sides, are written once: 1.23e5 and 0.04e5 become (1.23 ±
  // 0.04)·10^5. Different powers must each stay with their own number inside the parentheses.
  if (power === spreadPower) return `(${value} \\pm ${spread})${times(power)}`
  return `(${value}${times(power)} \\pm ${spread}${times(spreadPower)})`
}
