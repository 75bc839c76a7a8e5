/*
 * Turns a quantity or a plain number into text and LaTeX. Conversion and prefix come first, then
 * one number and one unit text serve both forms, while `value` and `unit` report what was shown,
 * the unit without its plural.
 */
import { type NumberStyle, writeNumber } from '../../engines/text/write-number.ts'
import { autoPrefix, convertTo } from './convert.ts'
import { replaceSuperscripts } from './dimensions.ts'
import { numberQuantity, type Quantity, unitText, withUnit } from './quantity.ts'
import { findUnit, type Unit } from './units/unit.ts'

export interface QuantityFormat extends NumberStyle {
  /** Convert to this unit first. */
  unit?: string | Unit
  /** Choose the prefix that reads best. */
  auto?: boolean
}

export interface QuantityText {
  text: string
  latex: string
  value: number
  unit: string
}

/** A quantity as text ("20 m/s") and as LaTeX. */
export function formatQuantity(quantity: Quantity | number, options: QuantityFormat = {}): QuantityText {
  let q = typeof quantity === 'number' ? numberQuantity(quantity) : quantity
  if (options.unit !== undefined) q = convertTo(q, options.unit)
  if (options.auto) q = autoPrefix(q)
  const { value } = q
  const unit = unitText(q)
  const shown = (value !== 1 && findUnit(unit)?.plural) || unit
  // `options` is spread last, so a caller's own `full` replaces this range.
  const number = writeNumber(value, { full: [-5, 12], ...options })
  return {
    value,
    unit,
    text: withUnit(number.text, shown),
    latex: unit ? `${number.latex}\\,${unitLatex(shown)}` : number.latex,
  }
}

/** A unit text typeset upright. */
export function unitLatex(unit: string): string {
  if (!unit) return ''
  // Exponents go first because the next step looks for their ^: °² becomes °^{2}, then
  // {^{\circ}}^{2}. Without the braces LaTeX would meet a double superscript.
  const raised = replaceSuperscripts(unit, (exponent) => `^{${exponent}}`)
  const latex = raised
    .replace(/°(?=\^)/g, '{^{\\circ}}')
    .replace(/[·Δ°µμΩÅ%‰′″]/g, (sign) => SIGN_LATEX[sign] ?? sign)
  return `\\mathrm{${latex}}`
}

const SIGN_LATEX: Record<string, string> = {
  '·': '\\cdot ',
  Δ: '\\Delta ',
  '°': '^{\\circ}',
  µ: '\\mu ',
  μ: '\\mu ',
  Ω: '\\Omega ',
  Å: '\\text{Å}',
  '%': '\\%',
  '‰': '\\text{‰}',
  '′': "'",
  '″': "''",
}
