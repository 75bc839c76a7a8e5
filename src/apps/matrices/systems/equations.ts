import type { CasRequest } from '../../../engines/engine.ts'
import { fractionZero, type Scalar } from '../../../engines/exact/fraction.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import { builtinConstantNames, builtinFunctionNames, greekNames } from '../../../engines/tree/names.ts'
import { fromSubscript } from '../../../engines/tree/scripts.ts'
import type { Takes } from '../../../engines/tree/token.ts'
import { canonicalText } from '../../../engines/typed/canonical.ts'
import { parseCell } from '../algebra/cell.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { variableLatex } from '../algebra/latex.ts'
import { LARGEST_SIDE, refuseOversize } from '../algebra/size.ts'

const MOST_EQUATIONS = 30

/** Typed equations, one to a line or between semicolons or commas, as Ax = b, with the unknowns in LaTeX. */
export function parseLinearSystem(text: string): { A: FieldMatrix; b: FieldMatrix; vars: string[] } {
  const lines = typedEquations(text)
  if (!lines.length) throw new Error('Escribe al menos una ecuación (una por línea o separadas por «;»).')
  if (lines.length > MOST_EQUATIONS) throw new Error(`Máximo ${MOST_EQUATIONS} ecuaciones.`)
  const equations = lines.map((line, k) => {
    try {
      return parseEquation(line)
    } catch (error) {
      throw new Error(`Ecuación ${k + 1}: ${(error as Error).message}`)
    }
  })
  const names = [...new Set(equations.flatMap((terms) => [...terms.keys()]))]
    .filter(Boolean)
    .sort(standardOrder)
  if (!names.length) throw new Error('No hay incógnitas en el sistema.')
  if (names.length > LARGEST_SIDE) throw new Error(`Máximo ${LARGEST_SIDE} incógnitas.`)
  const A = new FieldMatrix(equations.map((terms) => names.map((name) => terms.get(name) ?? fractionZero)))
  const b = FieldMatrix.col(equations.map((terms) => (terms.get('') ?? fractionZero).neg()))
  refuseOversize(A.augment(b).a.flat())
  return { A, b, vars: names.map(variableLatex) }
}

/**
 * What to ask the algebra engine about equations whose coefficients have letters or roots, such as x + ky = 1; null for
 * those that have only numbers. Beside x, y or z, a letter before t stands for a number.
 */
export function requestWithLetters(text: string): CasRequest | null {
  const unknowns = new Set<string>()
  let hasOthers = false
  const equations = typedEquations(text).map((line) =>
    line.replace(/\p{L}+(?:_?\d+)?/gu, (word) => {
      const isWhole = builtinFunctionNames.has(word) || builtinConstantNames.has(word) || isGreek.has(word)
      const names = isWhole ? [word] : word.match(/\p{L}(?:_?\d+)?/gu)!.map(withSubscript)
      for (const name of names) {
        if (/^[t-z](_\d+)?$/.test(name)) unknowns.add(name)
        else hasOthers = true
      }
      return names.join('*')
    }),
  )
  if (!hasOthers || ![...unknowns].some((name) => /^[xyz]/.test(name))) return null
  const names = [...unknowns].sort(standardOrder)
  return { op: 'solve', expr: equations.map(toCasText).join(', '), var: names.join(', ') }
}

function typedEquations(text: string): string[] {
  const equationsOf = (line: string) =>
    canonicalText(fromSubscript(line), { names: () => true, line: areEquations }).split(',')
  const lines = text.split(/[\r\n]/).flatMap(equationsOf)
  return withPowersOfTen(lines.join('\n'))
    .split('\n')
    .filter((line) => line.trim())
}

/** x1 as the algebra engine writes it: x_1. */
const withSubscript = (name: string) => name.replace(/_?(?=\d+$)/, '_')

const isGreek = new Set(greekNames.values())

const areEquations: Takes = (items) => items.every((item) => item.some(({ text }) => text === '='))

/** The left side minus the right one: the coefficient of each unknown, and the constant under "". */
function parseEquation(line: string): Map<string, Scalar> {
  const sides = line.split('=')
  if (sides.length !== 2) throw new Error('debe tener exactamente un signo «=».')
  const terms = new Map<string, Scalar>()
  for (const [place, side] of sides.entries()) {
    if (!side.trim()) throw new Error('falta un lado de la igualdad.')
    for (const [name, value] of signedTerms(side).flatMap(parseTerm)) {
      terms.set(name, (terms.get(name) ?? fractionZero).add(place ? value.neg() : value))
    }
  }
  return terms
}

function signedTerms(side: string): string[] {
  const terms = ['']
  let depth = 0
  for (const character of side.trim()) {
    if (depth === 0 && '+-'.includes(character) && /[^-+*/^\s]\s*$/.test(terms.at(-1)!)) terms.push('')
    if (character === '(') depth++
    if (character === ')') depth--
    terms[terms.length - 1] += character
  }
  return terms.map((term) => term.trim())
}

/** A sign, a coefficient, an unknown or a sum in parentheses, and what multiplies or divides it. */
const TERM =
  /^([-+\s]*)([^A-Za-z]*?)\s*\*?\s*(?:([A-Za-z](?:_?\d+)?)|\(((?:[^()]|\([^()]*\))*)\))\s*([*/][^A-Za-z]+)?$/

/** The multiples of unknowns, and the constants, that a term such as −3x/2 or 2(x − 1) stands for. */
function parseTerm(term: string): [name: string, value: Scalar][] {
  const parts = /[A-Za-z]/.test(term) && TERM.exec(term)
  if (!parts) {
    const constant = parseCell(term)
    if (!constant) throw new Error(`no entiendo «${term}» (el sistema debe ser lineal).`)
    return [['', constant]]
  }
  const [, sign, before, name, sum = '', after = ''] = parts
  const coefficient = parseCell(sign + (before || '1'))
  if (!coefficient) throw new Error(`coeficiente no válido «${before}».`)
  const factor = parseCell(`1${after}`)
  if (!factor)
    throw new Error(`${after[0] === '/' ? 'divisor' : 'coeficiente'} no válido «${after.slice(1).trim()}».`)
  const scale = coefficient.mul(factor)
  if (name) return [[name.replace('_', ''), scale]]
  return signedTerms(sum)
    .flatMap(parseTerm)
    .map(([inner, value]) => [inner, value.mul(scale)])
}

/** 2e-3 is a number, unless the system has an unknown e: then it is 2e − 3. */
function withPowersOfTen(text: string): string {
  const written = text.replace(/(\d+(?:\.\d+)?)e([+-]?\d+)(?![\d.])/gi, '($1*10^$2)')
  return /e/i.test(written) ? text : written
}

/** x, y and z first, then the alphabet; x₂ before x₁₀. */
function standardOrder(a: string, b: string): number {
  return Number(/[xyz]/.test(b)) - Number(/[xyz]/.test(a)) || a.localeCompare(b, 'es', { numeric: true })
}
