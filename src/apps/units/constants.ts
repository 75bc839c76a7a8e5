/** How the physical constants are found, written, and put into a line. */
import {
  PHYSICAL_CONSTANTS,
  type PhysicalConstant,
  searchConstants,
} from '../../domain/quantities/constants.ts'
import { superscriptNumber } from '../../domain/quantities/dimensions.ts'
import { findUnit } from '../../domain/quantities/units/unit.ts'

export const CATEGORIES = [...new Set(PHYSICAL_CONSTANTS.map(({ category }) => category))]

/** What a search finds, with the constant of that very identifier first, and then those that begin with it. */
export function findConstants(query: string): PhysicalConstant[] {
  const typed = query.trim()
  const rank = ({ id }: PhysicalConstant) =>
    id === typed ? 0 : id.toLowerCase() === typed.toLowerCase() ? 1 : id.startsWith(typed) ? 2 : 3
  return searchConstants(query).toSorted((one, other) => rank(one) - rank(other))
}

/** 6.67430(15)×10⁻¹¹: the digits in brackets are the uncertainty of the last two. */
export function formatWithUncertainty(value: number, uncertainty = 0, mostDigits = 12): string {
  if (!value) return '0'
  const magnitude = exponentOf(value)
  const exponent = magnitude >= 6 || magnitude <= -4 ? magnitude : 0
  const mantissa = Number(`${value.toExponential().split('e')[0]}e${magnitude - exponent}`)
  const decimals = Math.max(0, 1 - exponentOf(uncertainty) + exponent)
  const digits = uncertainty
    ? `${mantissa.toFixed(decimals)}(${Math.round(uncertainty * 10 ** (decimals - exponent))})`
    : String(Number(mantissa.toPrecision(mostDigits)))
  return digits.replace('-', '−') + (exponent ? `×10${superscriptNumber(exponent)}` : '')
}

/** What stands for a constant after `before`: its identifier, unless that might be read as a unit, as h for hours. */
export const constantText = ({ id, value, unit }: PhysicalConstant, before: string) =>
  before.trim() && findUnit(id) ? `(${`${value} ${unit}`.trim()})` : id

const exponentOf = (x: number) => Number(x.toExponential().split('e')[1])
