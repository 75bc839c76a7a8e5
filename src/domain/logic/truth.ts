/**
 * What propositional formulas are worth. An assignment is a number whose most significant bit is the first variable:
 * row k of a table and minterm k are the same thing.
 */
import { CONNECTIVES } from './connectives.ts'
import {
  connect,
  connectAll,
  type Formula,
  formulaToText,
  formulaVariables,
  negation,
  subformulas,
} from './formula.ts'

/** The value, 0 or 1, of a formula under each assignment. */
export type TruthValues = Uint8Array

/** Gives the values of formulas over these variables, computing each node once. Throws beyond 16 variables. */
export function createValuation(vars: readonly string[]): (formula: Formula) => TruthValues {
  if (vars.length > MOST_VARIABLES)
    throw new Error(`Máximo ${MOST_VARIABLES} variables: aquí hay ${vars.length}.`)
  const known = new Map<Formula | string, TruthValues>()
  return function valuesOf(node): TruthValues {
    const key = node.type === 'var' ? node.name : node
    if (known.has(key)) return known.get(key)!
    const values = new Uint8Array(2 ** vars.length)
    if (node.type === 'const') values.fill(Number(node.value))
    else if (node.type === 'var') {
      const k = vars.indexOf(node.name)
      if (k < 0) throw new Error(`La variable «${node.name}» no tiene valor.`)
      for (let m = 0; m < values.length; m++) values[m] = bitOf(m, k, vars.length)
    } else {
      const a = valuesOf(node.a)
      const [b, { truth }] =
        node.type === 'not' ? [a, CONNECTIVES.nand] : [valuesOf(node.b), CONNECTIVES[node.op]]
      for (let m = 0; m < values.length; m++) values[m] = truth[2 * a[m]! + b[m]!]!
    }
    known.set(key, values)
    return values
  }
}

/** The value that an assignment gives to the k-th of n variables. */
export const bitOf = (assignment: number, k: number, n: number) => (assignment >> (n - 1 - k)) & 1

/** The assignments under which the value is the given one, in ascending order. */
export const rowsWhere = (values: TruthValues, value: 0 | 1) =>
  [...values.keys()].filter((m) => values[m] === value)

export const formulaMinterms = (formula: Formula, vars: readonly string[]) =>
  rowsWhere(createValuation(vars)(formula), 1)

/** A column for each variable and each distinct compound part; the whole formula is the last. */
export function truthTable(formula: Formula) {
  const vars = formulaVariables(formula)
  const valuesOf = createValuation(vars)
  const parts = [
    ...vars.map((name): Formula => ({ type: 'var', name })),
    ...subformulas(formula).filter((node) => 'a' in node || node === formula),
  ]
  const columns = [...new Map(parts.map((node) => [formulaToText(node), node]))].map(([text, node]) => ({
    text,
    values: valuesOf(node),
  }))
  const result = valuesOf(formula)
  const trueCount = result.reduce((count, value) => count + value, 0)
  const kind = trueCount === result.length ? 'tautología' : trueCount ? 'contingencia' : 'contradicción'
  return { vars, columns, result, trueCount, kind } as const
}

/** `counterexample` is an assignment on which they differ, and `first` the first formula's value there. */
export function checkEquivalence(one: Formula, other: Formula) {
  const vars = formulaVariables(one, other)
  const valuesOf = createValuation(vars)
  const counterexample = valuesOf(connect('xor', one, other)).lastIndexOf(1)
  return { vars, equivalent: counterexample < 0, counterexample, first: valuesOf(one)[counterexample] }
}

/** The counterexamples stand in the order of a table that begins with all variables true. */
export function checkArgument(premises: Formula[], conclusion: Formula) {
  const vars = formulaVariables(...premises, conclusion)
  const valuesOf = createValuation(vars)
  const all = connectAll('and', premises)
  const counterexamples = rowsWhere(valuesOf(connect('imp', all, conclusion)), 0).reverse()
  const assumed = valuesOf(all)
  return {
    vars,
    valuesOf,
    assumed,
    counterexamples,
    valid: !counterexamples.length,
    consistent: assumed.includes(1),
  }
}

/** Of a conditional; undefined for any other formula. */
export function conditionalVariants(formula: Formula) {
  if (formula.type !== 'bin' || formula.op !== 'imp') return undefined
  const { a, b } = formula
  return {
    converse: connect('imp', b, a),
    inverse: connect('imp', negation(a), negation(b)),
    contrapositive: connect('imp', negation(b), negation(a)),
  }
}

const MOST_VARIABLES = 16
