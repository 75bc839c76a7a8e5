import { engineText, writeFormula } from '../../../engines/text/latex-to-text.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { builtinConstantNames, builtinFunctionNames } from '../../../engines/tree/names.ts'
import { findConstant } from '../constants.ts'
import { replaceSuperscripts } from '../dimensions.ts'
import { findUnit } from '../units/unit.ts'
import { factorsOf, isPureUnit } from './names.ts'

/** A formula field's LaTeX as text for the units engine. */
export function latexToUnitsText(latex: string, { vars = [] }: { vars?: readonly string[] } = {}): string {
  const own = new Set(vars)
  // P_1 is a pressure here, and no permutation.
  return writeFormula(latex.replace(/P(?=\s*_)/g, '{P}'), {
    ...engineText,
    fraction(above, below) {
      const [, number, unit = ''] = /^([\d.]*) *(.*)$/.exec(above) ?? []
      if (!isPureUnit(unit, own) || !isPureUnit(below, own)) return `(${above})/(${below})`
      return `${number} ${unit}/${/[\s*/]/.test(below) ? `(${below})` : below} `
    },
    // kΩ, µF, °C and cmH2O come in pieces. In 2·10³ m, a product of three, the unit belongs to the number.
    join(text, next) {
      const name = /(?<=^ ?)[\p{L}°][\p{L}\d°]*/u.exec(next)?.[0] ?? ''
      const before = /(?:(?<![\p{L}_])Delta)?° ?$|(?<![\p{L}_])[A-Za-z]+\d? $/u.exec(text)?.[0] ?? ''
      for (const start of name ? [before, ''] : []) {
        const unit = (start + name).replace(/Delta|mu |Omega| /g, (letter) => UNIT_LETTERS[letter]!)
        if (own.has(start.trim() || name) || !findUnit(unit) || (start && /^[A-Za-z]+$/.test(unit))) continue
        const number = text.slice(0, text.length - start.length)
        return number.replace(/(10\^\(?-?\d+\)?)\*(1\/)?$/, '$1 $2') + next.replace(name, unit)
      }
      return text + next.replace(/^\((10\^\(?-?\d+\)?)\)°/, '$1 °')
    },
  })
    .replaceAll('^°', '°')
    .replaceAll('ℏ', ' ħ ')
    .replace(/[\p{L}_][\p{L}\p{N}_]*/gu, (name) => {
      if (own.has(name) || isKnownName(name)) return name
      return factorsOf(name, own)?.join(' ') ?? (name === 'hc' ? 'h c' : name)
    })
}

/** How the name of a variable or constant is typeset; null for what is no name. */
export function unitNameLatex(name: string): string | null {
  const typed = name.trim()
  if (typed === 'ħ' || typed === 'hbar') return '\\hbar'
  if (!/^[A-Za-z]\w*$/.test(typed)) return null
  const [, letter, index] = /^([A-Za-z])_([A-Za-z\d]+)$/.exec(typed) ?? []
  if (letter) return `${letter}_{${index}}`
  return typed.length === 1 ? typed : `\\mathrm{${typed.replaceAll('_', '\\_')}}`
}

/** LaTeX that puts a result back into a formula field; `latexToUnitsText` reads the same quantity from it. */
export function unitsReuseLatex(value: number, unit: string, digits: number): string {
  const number = writeNumber(value, { digits: Math.min(15, digits) }).latex
  if (!unit) return number
  const typeset = replaceSuperscripts(unit, (exponent) => `^{${exponent}}`)
    .replace(/°(?=\^)/g, '\\mathrm{deg}')
    .replace(/(?<![\p{L}°\\])\p{L}(?!\p{L})/gu, (letter) =>
      UNMISTAKABLE[letter] ? `\\mathrm{${UNMISTAKABLE[letter]}}` : letter,
    )
    .replace(/[·Δ°µμΩ%′″]/g, (sign) => REUSE_LATEX[sign] ?? sign)
  return `${number}\\,${typeset}`
}

const UNIT_LETTERS: Record<string, string> = { Delta: 'Δ', 'mu ': 'µ', Omega: 'Ω', ' ': '' }

const isKnownName = (name: string) =>
  builtinFunctionNames.has(name) ||
  builtinConstantNames.has(name) ||
  findConstant(name) !== null ||
  findUnit(name) !== null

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
  '·': '\\cdot ',
  Δ: '\\Delta ',
  '°': '{}^{\\circ}',
  µ: '\\mu ',
  μ: '\\mu ',
  Ω: '\\Omega ',
  '%': '\\%',
  '′': '\\mathrm{arcmin}',
  '″': '\\mathrm{arcsec}',
}
