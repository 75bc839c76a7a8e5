/*
 * Builds three applied operations: unit conversion, compound interest and the loan payment. Each
 * one turns its fields into a single LaTeX line that is submitted for evaluation, with the two
 * financial ones asking for a decimal.
 */
import { namesIn } from '../../../../engines/text/hand-over.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import { given, math, money, parsePositiveNumber, parseSingleNumber, percentage, whole } from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import { factorLatex, lineSubmission } from '../submissions.ts'

export const sciences: OperationSpec[] = [
  form({
    id: 'convert',
    item: 'aplicadas/unidades/convertir unidades',
    fields: {
      x: { ...math('Cantidad con su unidad', '90\\,\\frac{km}{h}'), isAmount: true },
      // °F alone is no formula.
      unit: {
        ...math('Unidad de llegada', '\\frac{m}{s}'),
        isNumeral: true,
      },
    },
    build({ x, unit }, tex, own) {
      const names = namesIn(x)
      // Matches a defined name against the names used in the amount, so a variable can stand in
      // for a written number.
      const isOwn = ({ name }: { name: string }) => names.has(name)
      // As a line, x m → m would store a number in m.
      const hasNumber =
        /\d|\bans\b/.test(x) || (own.some(isOwn) && !own.some(({ name }) => name === unit.trim()))
      // Both parts are needed: "90" has no letter for a unit, and "km" has no number unless it is
      // a name of the user's own.
      if (!hasNumber || !/\p{L}/u.test(x))
        throw new FormulaError('Escribe un número con su unidad, como 90 km/h.')
      if (!unit.trim()) throw new FormulaError('Escribe la unidad de llegada, como m/s.')
      return lineSubmission(`${tex.x}\\to ${tex.unit}`)
    },
  }),
  form({
    id: 'compound',
    item: 'aplicadas/finanzas/interés compuesto',
    title: 'Interés compuesto: capital final',
    fields: {
      c: money(given('Capital inicial', '1000', parsePositiveNumber, 'el capital inicial')),
      r: percentage(given('Interés de cada periodo (%)', '5', parseSingleNumber, 'el interés')),
      n: given('Número de periodos', '10', parsePositiveNumber, 'el número de periodos'),
    },
    // The formula takes the fields as LaTeX; the parsed values go unused, since parsing them has
    // already done the validation. 1000 at 5 % over 10 periods gives about 1628.89.
    build: (_, { c, r, n }) =>
      lineSubmission(`${factorLatex(c)}\\left(1+\\frac{${r}}{100}\\right)^{${n}}`, 'decimal'),
  }),
  form({
    id: 'loan',
    item: 'aplicadas/finanzas/cuota de préstamo',
    title: 'Cuota de un préstamo',
    fields: {
      c: money(given('Importe del préstamo', '10000', parsePositiveNumber, 'el importe')),
      r: percentage(given('Interés anual (%)', '6', parsePositiveNumber, 'el interés anual')),
      n: whole(given('Número de cuotas mensuales', '24', parsePositiveNumber, 'el número de cuotas')),
    },
    // The standard payment formula for equal instalments. 10000 at 6 % a year over 24 months comes
    // to about 443.21 a month.
    build(_, { c, r, n }) {
      // Dividing by 1200 turns a yearly percentage into a monthly fraction: 6 becomes 0.005. A
      // rate of zero would make the denominator below zero, hence the positive parser on that
      // field.
      const monthly = `\\frac{${r}}{1200}`
      return lineSubmission(
        `\\frac{${factorLatex(c)}\\cdot ${monthly}}{1-\\left(1+${monthly}\\right)^{-${factorLatex(n)}}}`,
        'decimal',
      )
    },
  }),
]
