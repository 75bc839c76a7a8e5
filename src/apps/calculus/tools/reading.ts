/** Typed texts become functions, numbers and texts for the algebra engine. What is none throws the sentence to show. */

import { clamp } from '../../../engines/numeric/clamp.ts'
import { type Formula, readAnswer, readFormula } from '../../../engines/numeric/formula.ts'
import { splitTopLevel } from '../../../engines/text/brackets.ts'
import { functionGiven } from '../../../engines/text/defined-names.ts'
import { askDegrees, lostDegreesIn } from '../../../engines/tree/lost-degrees.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { readBound, readNumber, readWhole } from '../../../engines/typed/numbers.ts'

/** A typed function: `fn` computes it, `casText` goes to the engine and to the plane. That of C(q) = 5q + 100 is one of x, too. */
export function compileCalcFunction(text: string, variables = ['x']): Formula {
  if (!text.trim()) throw new Error('Escribe una función.')
  const lost = lostDegreesIn(text)
  if (lost) throw new Error(askDegrees(lost))
  const letter = variables[0] === 'x' && ownLetter(text)
  return letter
    ? read(read(text, [letter]).graphTextWith({ [letter]: 'x' }), variables)
    : read(text, variables)
}

function read(text: string, variables: string[]): Formula {
  const formula = readFormula(text, variables)
  if (!formula.ok) throw new Error(formula.error)
  return formula
}

/** The q of C(q) = 5q + 100, where it is not x or y. */
function ownLetter(text: string): string | undefined {
  const { params = [] } = functionGiven(text) ?? {}
  return params.length === 1 && !/^[xy]$/.test(params[0]!) ? params[0] : undefined
}

/** What to say of a typed function of q that was read as one of x. */
export function letterNotes(text: string, read = 'x'): string[] {
  const letter = ownLetter(withoutDifferential(text.split(';')[0]!))
  const isKept = !letter || new RegExp(`(?<![A-Za-z])${letter}(?![A-Za-z])`).test(read)
  return isKept ? [] : [`En la respuesta, x es ${withGreekSigns(letter)}.`]
}

/** A typed number: `1,5`, `π/2`. */
export function readCalcNumber(text: string, caption: string): number {
  const value = readNumber(text)
  if (value === null) throw new Error(`«${caption.replace(/\s*[=→]$/, '')}» debe ser un número.`)
  return value
}

/**
 * The count in the field `name`, rounded and kept within its bounds; `otherwise` when it is no number, or 0. The remark says what a
 * text that holds another one counts as.
 */
export function readCount(name: string, text: string, otherwise: number, least: number, most: number) {
  const typed = readWhole(text)
  const count = clamp(Math.round(typed ?? 0) || otherwise, least, most)
  return { count, remark: text.trim() && typed !== count ? [`«${name}» cuenta como ${count}.`] : [] }
}

/** A text of the engine with another name for its variable. */
export const renamed = (text: string, from: string, to: string): string =>
  text.replace(new RegExp(`\\b${from}\\b`, 'g'), to)

/** The function that a text of the engine stands for; undefined when it has other letters, or cannot be computed. */
export function engineFunction(text = '', variables = ['x']): Formula['fn'] | undefined {
  const formula = readAnswer(text, variables)
  return formula.ok ? formula.fn : undefined
}

/** The number that a text of the engine stands for; NaN when it is none, or no finite one. */
export function engineNumber(text: string | undefined): number {
  const value = engineFunction(text, [])?.() ?? Number.NaN
  return Number.isFinite(value) ? value : Number.NaN
}

/** Makes of what was typed in a field the text for the engine. */
export type FieldReader = (text: string, caption: string) => string

export const asFormula =
  (...variables: string[]): FieldReader =>
  (text) =>
    compileCalcFunction(text, variables).casText

/** The same, also with the sign and the differential of an integral: `∫ x·eˣ dx`, `dx/(x² + 4)`, `∫ sen²θ dθ`. */
export const asIntegrand: FieldReader = (text) =>
  compileCalcFunction(withoutDifferential(text), ['x']).casText

export function withoutDifferential(text: string): string {
  const [, factor = '', letter, below] = /^\s*∫?(.*?)\s*[·*]?\s*d(\p{L})\s*(\/.*)?$/su.exec(text) ?? []
  if (!letter) return text.replace(/^\s*∫/, '')
  const integrand = below ? `(${factor.trim() || 1})${below}` : factor.trim() || '1'
  return letter === 'x' || integrand.includes('=') ? integrand : `F(${letter}) = ${integrand}`
}

/** Stays exact: π/2, not 1.5708. */
export const asNumber: FieldReader = (text, caption) => {
  readCalcNumber(text, caption)
  return compileCalcFunction(text, []).casText
}

/** A number, `oo` or `-oo`. */
export const asBound: FieldReader = (text, caption) => {
  const value = readBound(text) ?? 0
  return Number.isFinite(value) ? asNumber(text, caption) : value > 0 ? 'oo' : '-oo'
}

/** The field may be left empty, and is then not sent. */
export const optional =
  (read: FieldReader): FieldReader =>
  (text, caption) =>
    text && read(text, caption)

/** An empty field holds that text. */
export const orElse =
  (empty: string, read: FieldReader): FieldReader =>
  (text, caption) =>
    read(text || empty, caption)

/** Several entries, parted by semicolons; `splitSemicolonList` takes them apart again. */
export const asList =
  (read: FieldReader): FieldReader =>
  (text, caption) =>
    splitSemicolonList(text)
      .map((entry) => read(entry, caption))
      .join('; ')

export const splitSemicolonList = (text: string): string[] => splitTopLevel(text, ';')

/** The formulas of a function in pieces. Where each one holds is said in another field. */
export const asPieces: FieldReader = (text, caption) => {
  if (/[{<>≤≥]|\bsi\b/.test(text))
    throw new Error('Escribe solo las fórmulas, como x^2; 2x-1. Dónde cambia una por otra va en «empalmes».')
  return asList(asFormula('x'))(text, caption)
}

/** Which of the two pieces a joint belongs to: L or R. */
export const asSide: FieldReader = (text) => {
  if (/^(?:≤|<=|i|izq(?:uierd[ao])?)$/i.test(text)) return 'L'
  if (/^(?:≥|>=|d|der(?:ech[ao])?)$/i.test(text)) return 'R'
  throw new Error(`«${text}» no es un lado: escribe izq (≤) o der (≥).`)
}
