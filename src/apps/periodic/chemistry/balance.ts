/*
 * Makes the section that balances a chemical equation and shows the working behind the answer.
 * Each edit of the field runs the whole calculation again from the stored equation and refills one
 * output element. A button hands the same equation over to the mass calculation through a
 * callback.
 */
import { prettyFormula } from '../../../domain/chemistry/formula.ts'
import { balanceEquation } from '../../../domain/chemistry/reactions/balance.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { tgButton, tgRow, tgTable } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { bindControls, periodicField, plainOptions, suggestionChips } from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, heading, resultTiles, showResult } from '../results.ts'
import type { ChemTool } from './tool.ts'

/**
 * The first one also goes to the input as its example; the last shows how charges are written.
 */
const EXAMPLES = [
  'C3H8 + O2 -> CO2 + H2O',
  'Fe2O3 + CO -> Fe + CO2',
  'KMnO4 + HCl -> KCl + MnCl2 + Cl2 + H2O',
  'Cu + HNO3 -> Cu(NO3)2 + NO + H2O',
  'MnO4^- + Fe^2+ + H^+ -> Mn^2+ + Fe^3+ + H2O',
]

export function createBalanceTool(
  { state }: PeriodicTabContext,
  weigh: (equation: string) => void,
): ChemTool {
  const record = state.quimica.balanceo
  const output = h('.tg-out')
  // Built once and placed again in every new result. It reads the equation when clicked, so it
  // passes on the latest text.
  const masses = tgButton('Calcular masas', () => weigh(record.eq), { title: 'Masas de esta reacción' })
  const update = () => showResult(output, () => workedBalance(record.eq, masses))
  const input = unsaid(bindControls(record, update).text('eq', 'Ecuación química', EXAMPLES[0]))
  // Fills the output for the equation already in the state, before any edit.
  update()
  return {
    el: h(
      'section',
      {},
      periodicField('ecuación (flecha: ->, → o =; cargas con ^: Fe^3+)', input),
      suggestionChips(input, plainOptions(EXAMPLES)),
      output,
    ),
  }
}

/**
 * Lays out the answer first, then the steps, the matrix, its reduced form and the atom count on
 * each side.
 */
function workedBalance(equation: string, masses: HTMLElement): HTMLElement[] {
  const { texto, reactivos, productos, coeficientes, pasos, elementos, matriz, rref, comprobacion } =
    balanceEquation(equation)
  // Reactants come before products, the order that the coefficients and matrix columns must share.
  // In C3H8 + O2 -> CO2 + H2O, places 0 and 1 stay unmarked and 2 and 3 are marked `ok`.
  const species = [...reactivos, ...productos].map(prettyFormula)
  return [
    // Beside the answer, so that a phone shows both.
    tgRow(h('p.pt-big', {}, h('b', {}, texto)), masses),
    resultTiles(species.map((name, k) => [name, coeficientes[k]!, k < reactivos.length ? undefined : 'ok'])),
    heading('Pasos'),
    explainedSteps(pasos),
    heading('Matriz de átomos (reactivos +, productos −)'),
    tgTable(
      ['', ...species],
      matriz.map((row, at) => [elementos[at], ...row.map(String)]),
    ),
    heading('Forma escalonada reducida'),
    tgTable(species, rref),
    heading('Comprobación'),
    tgTable(
      ['', 'reactivos', 'productos', ''],
      comprobacion.map(({ el, izq, der }) => [el, String(izq), String(der), izq === der ? '✓' : '✗']),
    ),
  ]
}
