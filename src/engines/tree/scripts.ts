/** Digits and signs in raised characters, as in 10⁻³; anything else stays as it is. */
export const toSuperscript = (text: number | string): string =>
  String(text).replace(/[-+\d]/g, (sign) => RAISED[PLAIN.indexOf(sign)]!)

/** Digits and signs in lowered characters, as in T₁₂; anything else stays as it is. */
export const subscriptDigits = (text: number | string): string =>
  String(text).replace(/[-+\d]/g, (sign) => LOWERED[PLAIN.indexOf(sign)]!)

/** Raised digits and signs back on the line: "⁻¹²" is "-12". */
export const fromSuperscript = (text: string): string =>
  text.replace(/[⁰¹²³⁴-⁹⁺⁻]/g, (sign) => PLAIN[RAISED.indexOf(sign)]!)

/** Lowered digits back on the line: "x₁₂" is "x12". */
export const fromSubscript = (text: string): string =>
  text.replace(/[₀-₉]/g, (digit) => PLAIN[LOWERED.indexOf(digit)]!)

const PLAIN = '0123456789+-'
const RAISED = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻'
const LOWERED = '₀₁₂₃₄₅₆₇₈₉₊₋'
