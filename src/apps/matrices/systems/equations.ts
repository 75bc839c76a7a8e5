import { namesShownIn } from '../../../domain/cas-commands/names-shown.ts'
import { equationsApart } from '../../../domain/cas-commands/request-of.ts'
import { variableNameLatex } from '../../../domain/quantities/analysis/variable-names.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import { fractionZero } from '../../../engines/exact/fraction.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import { type Dialect, readTokens } from '../../../engines/tree/grammar.ts'
import { askDegrees, lostDegreesIn } from '../../../engines/tree/lost-degrees.ts'
import { builtinFunctionNames, nameWritten, quantityNamed } from '../../../engines/tree/names.ts'
import { guessesIn, guessTexts, numbersIn, settleNumbers } from '../../../engines/tree/number-marks.ts'
import type { Takes } from '../../../engines/tree/token.ts'
import { tokensOf } from '../../../engines/tree/tokens.ts'
import { partsOf, type Tree } from '../../../engines/tree/tree.ts'
import { nameIn, Words } from '../../../engines/tree/words.ts'
import { type Spelling, writeText } from '../../../engines/tree/write-text.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import {
  difference,
  isNumbered,
  type Polynomial,
  polynomialOf,
  withSubscript,
} from '../algebra/polynomial.ts'
import { LARGEST_SIDE, refuseOversize } from '../algebra/size.ts'

const MOST_EQUATIONS = 30

/** Typed equations, one to a line or between semicolons or commas, as Ax = b, with the unknowns in LaTeX. */
export function parseLinearSystem(text: string): { A: FieldMatrix; b: FieldMatrix; vars: string[] } {
  const typed = typedEquations(text)
  if (!typed.length) throw new Error('Escribe al menos una ecuación (una por línea o separadas por «;»).')
  if (typed.length > MOST_EQUATIONS) throw new Error(`Máximo ${MOST_EQUATIONS} ecuaciones.`)
  const equations = typed.map((tree, k) => inEquation(k, () => linearTerms(tree)))
  const names = [...new Set(equations.flatMap((terms) => [...terms.keys()]))]
    .filter(Boolean)
    .sort(standardOrder)
  if (!names.length) throw new Error('No hay incógnitas en el sistema.')
  if (names.length > LARGEST_SIDE) throw new Error(`Máximo ${LARGEST_SIDE} incógnitas.`)
  const A = new FieldMatrix(equations.map((terms) => names.map((name) => terms.get(name) ?? fractionZero)))
  const b = FieldMatrix.col(equations.map((terms) => (terms.get('') ?? fractionZero).neg()))
  refuseOversize(A.augment(b).a.flat())
  return { A, b, vars: names.map(variableNameLatex) }
}

/**
 * What to ask the algebra engine about equations whose coefficients have letters, roots or functions, such as x + ky = 1; null for
 * those that have only numbers. Each letter is an unknown where there is an equation for each. Else a letter before t stands for a
 * number beside x, y or z.
 */
export function requestWithLetters(text: string): CasRequest | null {
  const equations = typedEquations(text)
  const parts = [...equations]
  for (const part of parts) parts.push(...partsOf(part))
  const names = new Set(parts.flatMap((part) => (part.kind === 'name' ? casName(part.name) : [])))
  const hasFunctions = parts.some(
    (part) => part.kind === 'call' || (part.kind === 'operation' && part.sign === '√'),
  )
  const hasEnough = names.size <= equations.length
  if (hasEnough && areLinear(equations)) return null
  const isEachUnknown = hasEnough && hasFunctions
  const unknowns = [...names]
    .filter((name) => isEachUnknown || /^[t-z](_\d+)?$/.test(name))
    .sort(standardOrder)
  if (!hasFunctions && names.size === unknowns.length) return null
  if (!isEachUnknown && !unknowns.some((name) => /^[xyz]/.test(name))) return null
  const written = equations.map((tree, place) => {
    const equation = writeText(tree, spelling)
    const lost = lostDegreesIn(equation)
    return inEquation(place, () => {
      if (lost) throw new Error(askDegrees(lost))
      return toCasText(equation)
    })
  })
  return { op: 'solve', expr: written.join(', '), var: unknowns.join(', ') }
}

/** How the numbers of such equations were read. */
export const numeralsIn = (text: string): string[] => guessTexts(typedEquations(text).flatMap(guessesIn))

function typedEquations(text: string): Tree[] {
  const shown = shownIn(text)
  const dialect: Dialect = { names: isNumbered, shown, line: areEquations }
  const words = new Words(dialect)
  const equations: Tree[] = []
  const lines = withPowersOfTen(text)
    .replace(/^\s*\{|\}\s*$/g, '')
    .split(/[\r\n;]/)
  for (const line of lines) {
    if (!line.trim()) continue
    const tree = inEquation(equations.length, () =>
      readTokens(equationsApart(tokensOf(line.replace(/,\s*$/, ''), words)), dialect),
    )
    equations.push(...(tree.kind === 'bracket' && !tree.open ? tree.rows.flat() : [tree]))
  }
  const written = equations.flatMap(numbersIn).map((number) => number.written)
  return equations.map((tree) => settleNumbers(tree, written))
}

/** Where there is an equation for each word, words are unknowns: RAy, and no R·A·y. But ax is a product. */
function shownIn(text: string) {
  const shown = new Map(namesShownIn(text))
  const words = [...new Set(text.match(/\p{L}[\p{L}\d]*/gu))].filter(
    (word) => !builtinFunctionNames.has(word),
  )
  if (words.length > text.split('=').length - 1) return shown
  for (const word of words) {
    const name = nameIn(shown.get(word))
    if (/^\p{L}{2}/u.test(word) && !/^\p{Ll}[xyz]$/u.test(word) && (!name || name.refused))
      shown.set(word, { text: quantityNamed(word) ?? nameWritten(`${word[0]}_${word.slice(1)}`) })
  }
  return shown
}

function inEquation<Read>(place: number, read: () => Read): Read {
  try {
    return read()
  } catch (error) {
    throw new Error(`Ecuación ${place + 1}: ${(error as Error).message}`)
  }
}

const areEquations: Takes = (items) => items.every((item) => item.some(({ text }) => text === '='))

const spelling: Spelling = (tree) => (tree.kind === 'name' ? casName(tree.name) : undefined)

/** The engine takes FA for F·A. */
const casName = (name: string) =>
  withSubscript(/^[A-Z]{2,}$/.test(name) && !quantityNamed(name) ? `${name[0]}_${name.slice(1)}` : name)

/** The left side minus the right one: the coefficient of each unknown, and the constant under "". */
function linearTerms(tree: Tree): Polynomial {
  const isEquation = (part: Tree) => part.kind === 'operation' && part.sign === '='
  const sides = isEquation(tree) ? partsOf(tree) : []
  if (sides.length !== 2 || sides.some(isEquation)) throw new Error('debe tener exactamente un signo «=».')
  const terms = difference(polynomialOf(sides[0]!), polynomialOf(sides[1]!))
  const product = [...terms.keys()].find((letters) => letters.includes('*'))
  if (product)
    throw new Error(
      `tiene ${product.replace(/^(.+)\*\1$/, '$1²').replace('*', '·')}, y el sistema debe ser lineal.`,
    )
  return terms
}

function areLinear(equations: readonly Tree[]): boolean {
  try {
    return equations.map(linearTerms).length > 0
  } catch {
    return false
  }
}

/** 2e-3 is a number, unless the system has an unknown e: then it is 2e − 3. */
function withPowersOfTen(text: string): string {
  const hasUnknown = /e/i.test(text.replace(/\de[-+]?\d+(?![\d.])/gi, ''))
  return hasUnknown ? text.replace(/(\de)(?=[-+]?\d)/gi, '$1 ') : text
}

/** x, y and z first, then the alphabet; x₂ before x₁₀. */
function standardOrder(a: string, b: string): number {
  return Number(/^[xyz]/.test(b)) - Number(/^[xyz]/.test(a)) || a.localeCompare(b, 'es', { numeric: true })
}
