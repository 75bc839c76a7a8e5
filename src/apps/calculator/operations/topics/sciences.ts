import { FormulaError } from '../../../../engines/text/formula-error.ts'
import { math, parsePositiveNumber, parseSingleNumber } from '../fields.ts'
import type { OperationSpec } from '../operation.ts'
import { factorLatex, lineSubmission } from '../submissions.ts'

export const sciences: OperationSpec[] = [
  {
    id: 'convert',
    item: 'aplicadas/unidades/convertir unidades',
    title: 'Convertir unidades',
    fields: [
      math('x', 'Cantidad con su unidad', '90\\,\\frac{km}{h}'),
      math('unit', 'Unidad de llegada', '\\frac{m}{s}'),
    ],
    build({ x = '', unit = '' }, tex) {
      if (!/\d/.test(x) || !/\p{L}/u.test(x))
        throw new FormulaError('Escribe un número con su unidad, como 90 km/h.')
      if (!unit.trim()) throw new FormulaError('Escribe la unidad de llegada, como m/s.')
      return lineSubmission(`${tex.x}\\to ${tex.unit}`)
    },
  },
  {
    id: 'compound',
    item: 'aplicadas/finanzas/interés compuesto',
    title: 'Interés compuesto: capital final',
    fields: [
      math('c', 'Capital inicial', '1000'),
      math('r', 'Interés de cada periodo (%)', '5'),
      math('n', 'Número de periodos', '10'),
    ],
    build(values, { c, r, n }) {
      parsePositiveNumber(values.c ?? '', 'el capital inicial')
      parseSingleNumber(values.r ?? '', 'el interés')
      parsePositiveNumber(values.n ?? '', 'el número de periodos')
      return lineSubmission(`${factorLatex(c!)}\\left(1+\\frac{${r}}{100}\\right)^{${n}}`, 'decimal')
    },
  },
  {
    id: 'loan',
    item: 'aplicadas/finanzas/cuota de préstamo',
    title: 'Cuota de un préstamo',
    fields: [
      math('c', 'Importe del préstamo', '10000'),
      math('r', 'Interés anual (%)', '6'),
      math('n', 'Número de cuotas mensuales', '24'),
    ],
    build(values, { c, r, n }) {
      parsePositiveNumber(values.c ?? '', 'el importe')
      parsePositiveNumber(values.r ?? '', 'el interés anual')
      parsePositiveNumber(values.n ?? '', 'el número de cuotas')
      const monthly = `\\frac{${r}}{1200}`
      return lineSubmission(
        `\\frac{${factorLatex(c!)}\\cdot ${monthly}}{1-\\left(1+${monthly}\\right)^{-${factorLatex(n!)}}}`,
        'decimal',
      )
    },
  },
]
