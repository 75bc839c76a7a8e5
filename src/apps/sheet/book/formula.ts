import { DIMENSIONLESS_CONSTANTS, findConstant } from '../../../domain/quantities/constants.ts'
import { calculusElsewhere } from '../../../engines/text/wording.ts'
import { FormulaError } from '../../../engines/tree/formula-error.ts'
import { lookupSheetFunction, SIGNATURES } from '../functions/library.ts'
import {
  type FormulaNode,
  type RangeNode,
  type ReadFormula,
  type RefNode,
  readFormulaText,
  referencesOf,
} from '../language/parser.ts'
import { LOST_REFERENCE } from '../language/references.ts'
import { isMeasure } from '../values/measure.ts'
import { addUncertainty, applyOperator, NOT_FINITE, negate } from '../values/operators.ts'
import { type CellValue, collapse, type SheetError, type SheetValue, sheetError } from '../values/value.ts'

/** A formula that has been read. It knows nothing of its cell, so cells with the same text can share it. */
export interface Formula extends ReadFormula {
  references: readonly (RefNode | RangeNode)[]
}

/** What a formula asks of the book that it stands in. */
export interface FormulaScope {
  read(node: RefNode | RangeNode): SheetValue
  /** An id for one more uncertainty that this formula makes. */
  newSource(): string
  /** The same function of the same ranges is computed once, however many formulas ask for it. */
  once(name: string, ranges: readonly RangeNode[], compute: () => SheetValue): SheetValue
}

/** From a cell's text, "=" included. */
export function readFormula(raw: string): Formula | SheetError {
  if (raw.includes(LOST_REFERENCE)) {
    return sheetError(
      '#REF!',
      'La fórmula apunta a una celda que ya no existe (fila, columna u hoja borrada).',
    )
  }
  try {
    const read = readFormulaText(raw.slice(1), SIGNATURES)
    return { ...read, references: referencesOf(read.tree) }
  } catch (error) {
    if (error instanceof FormulaError) return sheetError('#ERROR!', error.message)
    throw error
  }
}

export function evaluateFormula({ tree }: Formula, scope: FormulaScope): CellValue {
  const value = collapse(evaluate(tree, scope), 'Un rango no cabe en una celda: usa SUMA, PROMEDIO…')
  const number = isMeasure(value) ? value.x : value
  return typeof number === 'number' && !Number.isFinite(number) ? NOT_FINITE : value
}

function evaluate(node: FormulaNode, scope: FormulaScope): SheetValue {
  switch (node.k) {
    case 'num':
      return Number.isFinite(node.v) ? node.v : NOT_FINITE
    case 'str':
    case 'bool':
      return node.v
    case 'empty':
      return null
    case 'ref':
    case 'range':
      return scope.read(node)
    case 'name':
      return namedValue(node.v)
    case 'un':
      return negate(operand(node.a, scope))
    case 'pct':
      return applyOperator('/', operand(node.a, scope), 100)
    case 'pm':
      return addUncertainty(operand(node.a, scope), operand(node.b, scope), scope.newSource)
    case 'bin':
      return evaluateChain(node, scope)
    case 'call':
      return evaluateCall(node.name, node.args, scope)
  }
}

const operand = (node: FormulaNode, scope: FormulaScope) => collapse(evaluate(node, scope))

/** In a loop: the tree of a sum is as deep as the sum is long. */
function evaluateChain(last: FormulaNode, scope: FormulaScope): CellValue {
  const links: { op: string; b: FormulaNode }[] = []
  let first = last
  for (; first.k === 'bin'; first = first.a) links.push(first)
  return links.reduceRight((a, { op, b }) => applyOperator(op, a, operand(b, scope)), operand(first, scope))
}

function evaluateCall(name: string, args: FormulaNode[], scope: FormulaScope): SheetValue {
  const sheetFunction = lookupSheetFunction(name)
  if (!sheetFunction) {
    return sheetError('#NOMBRE?', calculusElsewhere(name) ?? `No conozco la función «${name}».`)
  }
  const values = () => args.map((arg) => evaluate(arg, scope))
  const call = () => sheetFunction(values(), scope.newSource)
  // A range of one cell can stand for a number, in a function that draws lots or makes an uncertainty.
  const isBlock = (arg: FormulaNode): arg is RangeNode => arg.k === 'range' && arg.r2 - arg.r1 > 1
  return args.length && args.every(isBlock) ? scope.once(name, args, call) : call()
}

const NAME_ALIASES = new Map(Object.entries({ g: 'g_n', PI: 'pi' }))
const PLAIN_CONSTANTS = new Map(Object.entries(DIMENSIONLESS_CONSTANTS))

/** The physical constant that a formula means by a name: no cell has one. */
export const constantNamed = (name: string) => findConstant(NAME_ALIASES.get(name) ?? name)

/** A physical constant is a plain number, in SI units. */
function namedValue(name: string): number | SheetError {
  return (
    PLAIN_CONSTANTS.get(NAME_ALIASES.get(name) ?? name) ??
    constantNamed(name)?.value ??
    sheetError(
      '#NOMBRE?',
      `No conozco «${name}». ¿Es una función sin paréntesis o una constante mal escrita?`,
    )
  )
}
