import { writeNumber } from '../../../engines/text/write-number.ts'
import { replaceSuperscripts } from '../dimensions.ts'
import { findUnit } from '../units/unit.ts'

/** LaTeX that puts a result back into a formula field; `latexToUnitsText` reads the same quantity from it. */
export function unitsReuseLatex(value: number, unit: string): string {
  const number = writeNumber(value, { digits: 15 }).latex
  if (!unit) return number
  const typeset = replaceSuperscripts(
    unit.replace(/^1\/(\p{L}+)$/u, '\\frac{1}{$1}'),
    (exponent) => `^{${exponent}}`,
  )
    .replace(/°(?=\^)/g, '\\mathrm{deg}')
    .replace(/(?<![\p{L}°\\])\p{L}(?!\p{L})/gu, (letter) =>
      UNMISTAKABLE[letter] ? `\\mathrm{${UNMISTAKABLE[letter]}}` : letter,
    )
    .replace(/[·Δ°µμΩ%′″]/g, (sign) => REUSE_LATEX[sign] ?? sign)
  return `${number}\\,${typeset}`
}

/**
 * Such LaTeX for a line where these variables have values: with m = 5, 5.2 m alone would be 26. Their units go by a name that no
 * variable has.
 */
export const unitsBesideVariables = (latex: string, vars: readonly string[]): string =>
  latex.replace(/(?<![\p{L}\\])\p{L}(?!\p{L})/gu, (letter) => {
    const unit = vars.includes(letter) && findUnit(letter)
    return unit ? `\\mathrm{${unit.name}}` : letter
  })

/** Units that `SINGLE_LETTER_UNITS` leaves to the variables, under a name that no variable has. */
const UNMISTAKABLE: Record<string, string> = {
  t: 'ton',
  u: 'uma',
  d: 'dia',
  a: 'yr',
  S: 'siemens',
  G: 'gauss',
  P: 'poise',
  B: 'byte',
  Å: 'angstrom',
}

/** Written so that `latexToUnitsText` reads the same unit again. */
const REUSE_LATEX: Record<string, string> = {
  // Behind a × stands a variable before it is a unit: 5 kg m² stays one where m has a value.
  '·': '\\,',
  Δ: '\\Delta ',
  '°': '{}^{\\circ}',
  µ: '\\mu ',
  μ: '\\mu ',
  Ω: '\\Omega ',
  '%': '\\%',
  '′': '\\mathrm{arcmin}',
  '″': '\\mathrm{arcsec}',
}
