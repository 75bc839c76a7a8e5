import type { AngleUnit } from '../../engines/engine.ts'
import type { Notation } from '../../engines/text/write-number.ts'

export interface CalcModes {
  angle: AngleUnit
  mode: ResultMode
  notation: Notation
  /** Decimals in `fix`, significant digits otherwise. */
  digits: number
  /** Those that the other notations were left with. */
  otherDigits?: Partial<Record<Notation, number>>
}

export type ResultMode = 'exact' | 'decimal'

/** The angle units in the order in which a press changes them. */
export const ANGLE_UNITS: Record<AngleUnit, { short: string; name: string }> = {
  rad: { short: 'RAD', name: 'Radianes' },
  deg: { short: 'DEG', name: 'Grados sexagesimales' },
  grad: { short: 'GRA', name: 'Gradianes' },
}

export const NOTATIONS: Record<Notation, { short: string; name: string }> = {
  auto: { short: 'NORM', name: 'Normal' },
  fix: { short: 'FIX', name: 'FIX (decimales fijos)' },
  sci: { short: 'SCI', name: 'SCI (científica)' },
  eng: { short: 'ENG', name: 'ENG (ingeniería)' },
}

/** Each notation keeps its own digits. More than ten decimals say nothing. */
export function inNotation({ otherDigits, ...modes }: CalcModes, notation: Notation): Partial<CalcModes> {
  const known = { ...otherDigits, [modes.notation]: modes.digits }
  return { notation, digits: known[notation] ?? (notation === 'fix' ? 10 : 12), otherDigits: known }
}

export const formatSummary = ({ notation, digits }: CalcModes): string =>
  `${NOTATIONS[notation].short} ${digits}`

/** The unit after this one. */
export function nextAngle(unit: AngleUnit): AngleUnit {
  const units = Object.keys(ANGLE_UNITS) as AngleUnit[]
  return units[(units.indexOf(unit) + 1) % units.length]!
}
