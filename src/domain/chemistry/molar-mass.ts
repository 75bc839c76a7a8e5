/*
 * Weighs a formula by parsing it into atom counts, multiplying each by the element's mass and
 * adding up, then expresses each subtotal as a share of the total.
 */
import { type ElementRecord, elementBySymbol } from './elements/elements.ts'
import { parseChemFormula } from './formula.ts'
import { formatSignificant } from './numbers.ts'

export interface CompositionRow {
  element: ElementRecord
  /** Its atoms in the formula. */
  n: number
  subtotal: number
  porcentaje: number
}

export interface MolarMassResult {
  /** In g/mol. An ion weighs what its atoms do. */
  masa: number
  filas: CompositionRow[]
  /** The sum written out: 2·1.008 + 15.999. */
  suma: string
}

export function molarMass(formula: string): MolarMassResult {
  const { cuenta } = parseChemFormula(formula)
  // The electron parses to no atoms at all, which would leave a total of 0.
  if (!cuenta.size) throw new Error('El electrón no tiene masa molar apreciable (5.486 × 10⁻⁴ g/mol).')
  const rows = [...cuenta].map(([symbol, n]) => {
    const element = elementBySymbol(symbol)!
    return { element, n, subtotal: n * element.masa }
  })
  const masa = rows.reduce((sum, { subtotal }) => sum + subtotal, 0)
  // Percentages need the finished total, hence the second pass: in H2O hydrogen gives 2.016 of
  // 18.015, about 11.19 %.
  return {
    masa,
    filas: rows.map((row) => ({ ...row, porcentaje: (100 * row.subtotal) / masa })),
    suma: rows
      .map(({ element, n }) => (n === 1 ? '' : `${n}·`) + formatSignificant(element.masa, 6))
      .join(' + '),
  }
}
