/*
 * Builds the dual of the model that was typed, solves both problems and sets out how they confirm
 * each other, followed by the sensitivity tables. The view parses the text and runs describe in
 * slices; describe returns early with a verdict when the primal has no optimum, and otherwise
 * hands the optimum to tables. Values stay exact fractions up to the moment they are written, so
 * the comparisons need no tolerance.
 */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { runInSlices } from '../../../engines/slices.ts'
import { type Children, heading } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { buildDualProblem, complementarySlackness } from '../linear/duality.ts'
import { lpModelToLatex } from '../linear/latex.ts'
import { type LpModel, parseLpModel } from '../linear/model.ts'
import { type Range, sensitivityAnalysis } from '../linear/sensitivity.ts'
import { quickSolveLp, type SimplexOptimum, type SimplexResult } from '../linear/simplex.ts'
import { formatLpValue } from '../linear/values.ts'
import type { OptimApi } from '../state.ts'
import {
  answering,
  bullets,
  caveats,
  cell,
  createAnswer,
  formula,
  givenModel,
  row,
  STATUS_LABELS,
  section,
  table,
} from './parts.ts'

export function createDualView({ state }: OptimApi): NxView {
  const answer = createAnswer()
  // Reads the display setting at each call, so the choice between fractions and decimals, which is
  // stored with the Simplex settings, also applies here.
  const write: Write = (value) => formatLpValue(value, state.simplex.display)
  return answering(h('div', {}, givenModel(state), answer.el), answer, () =>
    answer.compute(
      (signal) => runInSlices(describe(parseLpModel(state.model.text), write), signal),
      (parts) => tgFill(answer.el, ...parts),
    ),
  )
}

type Write = (value: ExactFraction) => string

/**
 * A generator because both solvers are: yield* passes their pauses on to runInSlices, so long work
 * can be interrupted between them. What is returned, not what is yielded, is the content of the
 * tab.
 */
function* describe(model: ReturnType<typeof parseLpModel>, write: Write): Generator<void, Children[]> {
  const { dual, rules } = buildDualProblem(model)
  const [ofPrimal, ofDual] = [yield* quickSolveLp(model), yield* quickSolveLp(dual)]
  const outcome = (name: string, { status, optimum }: SimplexResult) =>
    STATUS_LABELS[status] + (optimum ? ` (${name}* = ${write(optimum.z)})` : '')
  // Common to all outcomes: the dual and its rules can be built even when neither problem has an
  // optimum.
  const head = [
    caveats(model),
    heading('Problema dual'),
    formula(lpModelToLatex(dual)),
    section('Reglas de construcción aplicadas', bullets(rules)),
    nxBox('help', `Primal: ${outcome(model.objName, ofPrimal)} · Dual: ${outcome(dual.objName, ofDual)}.`),
  ]
  // An error has to be caught before the test for a missing optimum, which would otherwise present
  // it as an infeasible primal.
  const { status, message, optimum } = ofPrimal
  if (status === 'error') return [...head, nxBox('error', message)]
  if (!optimum) {
    const verdict =
      status === 'unbounded'
        ? 'Primal no acotado ⇒ el dual es infactible (dualidad débil).'
        : 'Primal infactible ⇒ el dual es no acotado o infactible.'
    return [...head, nxBox('warn', verdict)]
  }
  // The equality is exact: 7/2 matches only 7/2. When the dual solver gives no optimum, no claim
  // about strong duality is added, but the tables still follow from the primal.
  return [
    ...head,
    ofDual.optimum &&
      (ofDual.optimum.z.eq(optimum.z)
        ? nxBox('ok', `Dualidad fuerte: ${model.objName}* = ${dual.objName}* = ${write(optimum.z)}.`)
        : nxBox('error', 'Los óptimos no coinciden (revisa el modelo).')),
    tables(model, optimum, ofDual.optimum?.multiple, write),
  ]
}

/**
 * hasOtherPrices says whether the dual has several optimal solutions. It only alters the warning
 * on a degenerate optimum, where shadow prices are then not unique either.
 */
function tables(model: LpModel, optimum: SimplexOptimum, hasOtherPrices: boolean | undefined, write: Write) {
  const { vars, cons, degenerate } = sensitivityAnalysis(model, optimum)
  // The shadow prices serve as the dual solution y, one for each constraint and in the order of
  // cons, so that order must be kept.
  const { primal, dual } = complementarySlackness(
    model,
    optimum.x,
    cons.map(({ shadow }) => shadow),
  )
  const cells = (...values: ExactFraction[]) => values.map((value) => cell(write(value)))
  // A missing end means that the range is open on that side: lo = 3/2 without hi is written [3/2,
  // +∞). A bound of 0 is still an object and therefore truthy, so it is not taken for a missing
  // one.
  const range = ({ lo, hi }: Range) =>
    cell(`${lo ? `[${write(lo)}` : '(−∞'}, ${hi ? `${write(hi)}]` : '+∞)'}`)
  // One row of complementary slackness, where at least one factor has to be 0. A slack of 3 with a
  // price of 0 gives 0 ✓, while 3 with 2 would show 6 marked as bad.
  function pair(name: string, first: ExactFraction, second: ExactFraction) {
    const product = first.mul(second)
    return row(name, [
      ...cells(first, second),
      product.isZero() ? cell('0 ✓', 'is-good') : cell(write(product), 'is-bad'),
    ])
  }
  return [
    degenerate &&
      nxBox(
        'warn',
        `Óptimo degenerado: ${hasOtherPrices ? 'el dual tiene otras soluciones óptimas; los precios sombra y ' : ''}los rangos que siguen son los de una sola base, y con otra pueden ser distintos.`,
      ),
    heading('Holgura complementaria'),
    nxBox(
      'help',
      'En el óptimo: (holgura de la restricción i)·yᵢ = 0 y xⱼ·(exceso de la restricción dual j) = 0.',
    ),
    table(
      ['Restricción', 'Holgura bᵢ − aᵢx', 'yᵢ', 'Producto'],
      primal.map(({ label, slack, y }) => pair(label, slack, y)),
    ),
    table(
      ['Variable', 'xⱼ', 'Exceso dual (aⱼᵀy − cⱼ)', 'Producto'],
      dual.map(({ name, x, surplus }) => pair(name, x, surplus)),
    ),
    heading('Sensibilidad: celdas variables'),
    table(
      ['Variable', 'Valor', 'Costo reducido', 'Coef. objetivo', 'Rango de optimalidad'],
      vars.map((entry) => row(entry.name, [...cells(entry.value, entry.reduced, entry.c), range(entry)])),
    ),
    nxBox(
      'help',
      'Rango de optimalidad: el coeficiente puede moverse en ese intervalo (uno a la vez) sin cambiar la solución óptima. Costo reducido (cⱼ − zⱼ): cuánto empeora Z por unidad si una variable no básica entra.',
    ),
    heading('Sensibilidad: restricciones'),
    table(
      ['Restricción', 'Valor LI', 'Holgura', 'Precio sombra', 'LD', 'Rango de factibilidad'],
      cons.map((entry) =>
        row(entry.slack.isZero() ? `${entry.label} (activa)` : entry.label, [
          ...cells(entry.lhs, entry.slack, entry.shadow, entry.b),
          range(entry),
        ]),
      ),
    ),
    nxBox(
      'help',
      `Precio sombra: cambio de ${model.objName} por cada unidad adicional del lado derecho, válido mientras bᵢ esté en su rango de factibilidad (la base óptima no cambia). Las restricciones con holgura tienen precio sombra 0.`,
    ),
  ]
}
