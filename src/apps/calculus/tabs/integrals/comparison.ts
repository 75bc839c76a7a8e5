/*
 * Compares several quadrature rules on the same integral and lists the value and error of each. A
 * run settles the texts, reads the integrand and its ends, plots the shaded region and fills the
 * answer with a table. It all happens in the page, without a request to the engine, so the answer
 * is there as soon as run returns.
 */
import * as saved from '../../../../kit/frames/schema.ts'
import { formAndFigure, tgButton, tgError, tgFill, tgNote } from '../../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { CalcPlane } from '../../plane/plane.ts'
import { calcFields, calcTable, calcTextField, readTexts } from '../../tools/controls.ts'
import { formatCalcNumber } from '../../tools/numbers.ts'
import { readCount } from '../../tools/reading.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { integrandFields, NO_REFERENCE, readIntegrand } from './integrand.ts'
import { compareQuadrature } from './sums.ts'

const schema = saved.record({ expr: 'exp(-x^2)', a: '0', b: '2', n: '8' })

/** One integral by six numerical methods, with the error of each. */
export function createComparisonTool(context: CalcTabContext): CalcToolView {
  const state = schema.restoreIn(context.store, 'numint')
  const plane = CalcPlane({ label: 'Función a integrar numéricamente' })
  const answer = h('.calc-answer.calc-methods')
  const fields = integrandFields(context, state, run)

  function run() {
    // The typed n stands in for its own default here, because readCount below settles that field
    // and makes its own remark about it.
    const { settled, notes } = readTexts(state, { ...schema.defaults(), n: state.n })
    const { count, remark } = readCount('n', state.n, 8, 1, 2000)
    // Built before the attempt, so the remarks appear both beside the table and beside an error.
    const remarks = [...notes, ...remark].map(tgNote)
    try {
      // Throws the sentence to show when a field cannot be read or a is not below b. The plane
      // then keeps its previous plot, as setSpec is not reached.
      const { f, expr, a, b, plot } = readIntegrand(settled, fields, 'Se necesita a < b.')
      plane.setSpec({ ...plot, shade: { expr, a, b } })
      tgFill(answer, comparisonView([a, b], compareQuadrature(f, a, b, count)), remarks)
    } catch (error) {
      tgFill(answer, tgError((error as Error).message), remarks)
    }
  }

  const form = [
    tgNote(
      'Errores: rectángulos y trapecio ∝ h², Simpson ∝ h⁴, Gauss-Legendre exacta hasta grado 2n−1, Romberg extrapola (Richardson).',
    ),
    calcFields(
      Object.values(fields),
      calcTextField(context, state, 'n', 'n', 'xs', run),
      tgButton('Comparar', run, { primary: true }),
    ),
  ]
  run()
  return { el: formAndFigure({ form, answer, figure: plane.el, isResult: true }), run, planes: [plane] }
}

function comparisonView(ends: number[], { ref, rows }: ReturnType<typeof compareQuadrature>): HTMLElement[] {
  const [from, to] = ends.map((end) => formatCalcNumber(end))
  // Without a reference a warning takes its place, but the table of values is still shown. A
  // method that has no n gets a dash.
  return [
    ref === null
      ? h('p.warning', {}, NO_REFERENCE)
      : h(
          'p.result',
          {},
          `De ${from} a ${to}, referencia (cuadratura adaptativa, tol 10⁻¹²): ${formatCalcNumber(ref, 14)}`,
        ),
    calcTable(
      ['Método', 'n', 'Valor', 'Error'],
      rows.map(({ name, n, value, err }) => [
        name,
        String(n ?? '—'),
        formatCalcNumber(value, 14),
        formatCalcNumber(err, 3),
      ]),
      'Comparación de métodos de integración numérica',
    ),
  ]
}
