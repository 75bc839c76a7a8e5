import { builtinConstantNames, builtinFunctionNames } from '../../../engines/numeric/names.ts'
import { latexToEngineText } from '../../../engines/text/latex-to-text.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { findConstant } from '../constants.ts'
import { replaceSuperscripts } from '../dimensions.ts'
import { findUnit } from '../units/unit.ts'
import { factorsOf, isPureUnit } from './names.ts'

/** A formula field's LaTeX as text for the units engine. */
export function latexToUnitsText(latex: string, { vars = [] }: { vars?: readonly string[] } = {}): string {
  const names: string[] = []
  const guarded = latex.replace(SUBSCRIPTED, (_, greek, latin, group, single) => {
    const base = greek ? greek.replace(/^var(?=epsilon|phi)/, '') : latin
    return `\\text{TVSUB${names.push(`${base}_${group ?? single}`) - 1}}`
  })
  const own = new Set(vars)
  const joined = (...parts: string[]) => (findUnit(parts.join('')) ? parts.join('') : null)
  const text = latexToEngineText(guarded)
    .replace(/TVSUB(\d+)/g, (_, k) => ` ${names[k]} `)
    .replaceAll('ℏ', 'ħ')
    .replace(/\^\s*\(?\s*°\s*\)?/g, '°')
    .replace(/(?<![\p{L}_])Delta\s*°\s*([A-Za-z]+)/gu, (all, scale) => joined('Δ°', scale) ?? all)
    .replace(/°\s*([A-Za-z]+)/g, (all, scale) => joined('°', scale) ?? all)
    .replace(/([A-Za-z]+\d)\s+([A-Za-z]+)/g, (all, start, end) => joined(start, end) ?? all)
    .replace(/(?<![\p{L}_])(?:([A-Za-z]{1,2})\s+)?Omega(?![A-Za-z])/gu, (_, prefix) =>
      prefix ? (!own.has(prefix) && joined(prefix, 'Ω')) || `${prefix} Ω` : 'Ω',
    )
    .replace(/(?<![\p{L}_])mu\s+([A-Za-zΩ]+)/gu, (all, unit) => (!own.has('mu') && joined('µ', unit)) || all)
    .replace(/\(([^()]*)\)\/\(([^()]*)\)/g, (all, above, below) => {
      const [, number, unit] = /^(\s*\d*\.?\d*\s*)(.*)$/.exec(above) ?? []
      if (!isPureUnit(unit ?? '', own) || !isPureUnit(below, own)) return all
      return ` ${number}${unit}/${/[\s*/]/.test(below.trim()) ? `(${below})` : below} `
    })
    // In a formula field, 2·10³ m is a product of three: the unit belongs to the number.
    .replace(/\((10\^\(-?\d+\))\)(?=°)/g, '$1')
    .replace(/(10\^\(?-?\d+\)?)\*(?=(?:1\/)?([\p{L}°][\p{L}\d°]*))/gu, (all, power, unit) =>
      !own.has(unit) && findUnit(unit) ? `${power} ` : all,
    )
    .replace(/[\p{L}_][\p{L}\p{N}_]*/gu, (name) =>
      own.has(name) || isKnownName(name)
        ? name
        : (factorsOf(name, own)?.join(' ') ?? (name === 'hc' ? 'h c' : name)),
    )
  return text.replace(/\s+/g, ' ').trim()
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

const GREEK =
  'alpha beta gamma delta epsilon varepsilon zeta eta theta kappa lambda mu nu xi rho sigma tau phi varphi chi psi ' +
  'omega Gamma Delta Theta Lambda Phi Psi Omega'

/** k_B, m_{e}, \lambda_0: names that the conversion of formulas would take apart. */
const SUBSCRIPTED = new RegExp(
  `(?:\\\\(${GREEK.replaceAll(' ', '|')})|(?<![\\\\A-Za-z])([A-Za-z]+))\\s*_\\s*(?:\\{([A-Za-z\\d]+)\\}|([A-Za-z\\d]))`,
  'g',
)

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
