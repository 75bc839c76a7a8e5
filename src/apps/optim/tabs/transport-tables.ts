/** The worked solutions of a transport problem and of an assignment. */
import { type ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { heading } from '../../../kit/frames/controls.ts'
import { nxBox, nxSummary } from '../../../kit/frames/numeric/numeric-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { total } from '../fractions.ts'
import type { Sense } from '../linear/model.ts'
import { type HungarianStep, hungarianAssignment } from '../transport/hungarian.ts'
import type { InitialStep } from '../transport/initial.ts'
import type { ModiStep } from '../transport/modi.ts'
import { type Allocation, type Costs, formatAmount } from '../transport/table.ts'
import type { TransportResult } from '../transport/transport.ts'
import { cell, row, section, spaced, stepCards, table } from './parts.ts'

/**
 * Needs at least one step: the first holds the initial solution and the last the optimum. When
 * they are the same step, the summary counts 0 iterations.
 */
export function describeTransport(result: TransportResult, methodLabel: string, sense: Sense) {
  const { supply, demand, excess, initialSteps, steps, multiple } = result
  const [first, last] = [steps[0]!, steps.at(-1)!]
  // A positive excess means more supply than demand, so the dummy is a destination; a negative one
  // calls for a dummy origin. The lists already contain the dummy, and the summary takes it off
  // again: supply 80 against demand 100 gives an excess of −20 and a listed supply of 100, and 100
  // + (−20) shows the original 80.
  const [dummy, amount] = excess.sign() > 0 ? ['destino', 'demanda'] : ['origen', 'oferta']
  // The last step is recognised by identity and titled as the optimum, whatever its number; the
  // ones before it are counted from 1.
  const card = (step: ModiStep, at: number) =>
    h(
      'section.op-step',
      {},
      heading(`${step === last ? 'Óptimo' : `Iteración MODI ${at + 1}`} (${step.total})`),
      transportTable(result, step.alloc, step),
      h('p', {}, step.text),
    )
  // Parts that do not apply stay in the list as false. The table of the initial solution is drawn
  // without its step, so the potentials and Δ first appear in the cards below it.
  return [
    nxSummary(
      `${GOALS[sense]} (MODI)`,
      [formatAmount(last.cost, 15)],
      [
        ['Solución inicial', formatAmount(first.cost)],
        ['Iteraciones MODI', steps.length - 1],
        ['Oferta total', formatAmount(total(supply).add(excess.sign() < 0 ? excess : fractionZero))],
        ['Demanda total', formatAmount(total(demand).sub(excess.sign() > 0 ? excess : fractionZero))],
      ],
    ),
    excess.isZero()
      ? nxBox('ok', 'Problema balanceado (oferta total = demanda total).')
      : nxBox(
          'warn',
          `Problema no balanceado: se añade un ${dummy} ficticio con costo 0 y ${amount} ${formatAmount(excess.abs())}.`,
        ),
    sense === 'max' &&
      nxBox(
        'help',
        'Para maximizar se minimizan los costos cᵢⱼ = −ganancia: los pasos, u, v y Δ se calculan con ellos.',
      ),
    multiple && nxBox('help', 'Hay celdas no básicas con Δ = 0: existen soluciones óptimas alternativas.'),
    heading(`Solución inicial: ${methodLabel} (${first.total})`),
    section(`Pasos (${initialSteps.length})`, initialSteps.map(initialStepText)),
    transportTable(result, first.alloc),
    stepCards(steps, card),
  ]
}

/**
 * Hands on the pauses of the Hungarian method through `yield*`, so the caller can spread the work,
 * and builds the answer after the last one.
 */
export function* describeAssignment(matrix: Costs, sense: Sense) {
  const { assignment, cost, steps } = yield* hungarianAssignment(matrix, sense)
  // The amounts come from the matrix as it was given, not from the reduced one, so each pair shows
  // its real cost or gain.
  const pairs = assignment.map(([i, j]) => `A${i + 1} → T${j + 1} (${formatAmount(matrix[i]![j]!)})`)
  function card({ title, M, cover, match }: HungarianStep) {
    const entryCell = (entry: ExactFraction, i: number, j: number) => {
      // `match` is indexed by column and holds a row. A step without a match marks its zeros
      // instead, and the shading of a covered column can join either mark.
      const marks = [
        match?.[j] === i ? 'is-pivot' : entry.isZero() && 'is-chosen',
        cover?.cols[j] && 'is-column',
      ]
      // Marks that do not apply are false or undefined and must go before the join, or those words
      // would end up in the class name.
      return cell(formatAmount(entry, 8), marks.filter(Boolean).join(' '))
    }
    // Rows beyond the given matrix were added to make it square: a 2×3 matrix gets a third row,
    // labelled as fictitious. The columns follow the same rule.
    const rows = M.map((entries, i) =>
      row(
        i < matrix.length ? `A${i + 1}` : 'Fict.',
        entries.map((entry, j) => entryCell(entry, i, j)),
        cover?.rows[i] && 'is-leaving',
      ),
    )
    const tasks = M.map((_, j) => (j < matrix[0]!.length ? `T${j + 1}` : 'Fict.'))
    return h('section.op-step', {}, h('p.note', {}, title), table(['', ...tasks], rows))
  }
  return [
    nxSummary(GOALS[sense], [formatAmount(cost, 15), spaced(pairs)]),
    stepCards(steps, card),
    nxBox(
      'help',
      'Filas y columnas sombreadas = rectas que cubren todos los ceros; en naranja, la asignación final (un cero por fila y columna).',
    ),
  ]
}

const GOALS = { min: 'Costo mínimo', max: 'Ganancia máxima' }

function initialStepText({ text, penalties }: InitialStep) {
  // Penalties come as a pair, rows first and columns second, with null for a line already struck
  // out. Methods without penalties leave both names undefined, and the small print is then
  // skipped.
  const [rows, columns] =
    penalties?.map((line) => line.map((p) => (p ? formatAmount(p) : '—')).join(', ')) ?? []
  return h(
    'p',
    {},
    text,
    penalties && h('small.op-under', {}, ` Penalizaciones: filas [${rows}], columnas [${columns}]`),
  )
}

/**
 * Draws an allocation with supplies at the right and demands below. With a step it adds the
 * potentials, the Δ of the empty cells and the signs of the cycle; without one those places stay
 * blank.
 */
function transportTable(
  { costs, supply, demand, excess }: TransportResult,
  alloc: Allocation,
  step?: ModiStep,
) {
  // A potential of zero is an object, so it is written as u=0 or v=0; an absent one adds nothing.
  const lineName = (name: string, isDummy: boolean, letter: string, potential?: ExactFraction) => [
    isDummy ? 'Ficticio' : name,
    potential && h('small.op-under', {}, `${letter}=${formatAmount(potential)}`),
  ]
  function route(i: number, j: number) {
    const amount = alloc[i]![j]
    // The place in the cycle gives the sign: even places gain and odd ones lose, so four cells
    // read +, −, +, −. Place 0 gets the pivot mark, and −1 stands for a cell outside the cycle or
    // a table without a step.
    const place = step?.cycle.findIndex(([r, c]) => r === i && c === j) ?? -1
    const cost = h('small.op-cost', {}, formatAmount(costs[i]![j]!))
    const sign = place >= 0 && h('span.op-sign', {}, place % 2 ? '−' : '+')
    // Null means a non-basic cell. A basic cell with amount 0 is an object and so shows a bold 0
    // rather than a Δ, which keeps degenerate solutions readable.
    const content = amount
      ? h('b', {}, formatAmount(amount))
      : h('small', {}, step ? `Δ=${formatAmount(step.delta[i]![j]!)}` : '\u00a0')
    return cell([cost, content, sign], `op-route ${place === 0 ? 'is-pivot' : place > 0 ? 'is-column' : ''}`)
  }
  // The dummy is the last line on its side, and the sign of the excess tells which side has one.
  const destinations = demand.map((_, j) =>
    lineName(`D${j + 1}`, excess.sign() > 0 && j === demand.length - 1, 'v', step?.v[j]),
  )
  const origins = supply.map((offer, i) =>
    row(lineName(`O${i + 1}`, excess.sign() < 0 && i === supply.length - 1, 'u', step?.u[i]), [
      ...demand.map((_, j) => route(i, j)),
      cell(formatAmount(offer), 'is-aug'),
    ]),
  )
  // The corner below the supplies is left blank to complete the row.
  const demands = [...demand.map((need) => cell(formatAmount(need))), cell('', 'is-aug')]
  return table(['', ...destinations, 'Oferta'], [...origins, row('Demanda', demands, 'is-total')])
}
