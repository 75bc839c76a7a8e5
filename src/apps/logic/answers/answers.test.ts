/*
 * Runs the answer builders without a form and compares their plain text with what is expected. The
 * helper answer fills missing fields from the schema's defaults, calls a builder and flattens its
 * blocks with textOf, so a case names just the fields it is about. The imported examples are
 * checked first, and the later tests take up comparison, row order, simplification, numbered
 * premises, taps on the map and first-order formulas.
 */
import { expect, test } from 'vitest'
import { parseFormula } from '../../../domain/logic/formula.ts'
import { textOf } from '../../../kit/frames/kit/blocks-text.ts'
import {
  ARGUMENT_EXAMPLES,
  DERIVATION_EXAMPLES,
  PREDICATE_EXAMPLES,
  SIMPLIFY_EXAMPLES,
  TABLE_EXAMPLES,
} from '../examples.ts'
import { type LogicState, logicSchema } from '../state.ts'
import { readingNotes } from '../tabs/parts.ts'
import { derivationAnswer, validityAnswer } from './arguments.ts'
import type { LogicAnswer } from './parts.ts'
import { predicatesAnswer } from './predicates.ts'
import { afterTap, minimalForms, solveMinimization } from './simplify.ts'
import { comparison, tableAnswer } from './table.ts'

/**
 * Joins the two steps of simplifying into one function with the shape of the other builders, so
 * that the same helper can run it.
 */
const simplify: LogicAnswer = (state, read) => minimalForms(solveMinimization(state, read))

/**
 * The read function given to the builder passes the raw field text straight to the reader, so an
 * error thrown while reading reaches the test unchanged and toThrow can look at its message.
 */
function answer(build: LogicAnswer, fields: Partial<LogicState>): string {
  const state = { ...logicSchema.restore({}), ...fields }
  return textOf(build(state, (key, reader) => reader(state[key] as string)))
}

// Expected texts belong to the examples by position, so adding or moving an example needs the same
// change here. Each is a fragment, and its capital matters: 'Equiv' does not match 'No
// equivalentes', nor 'Válido' 'No válido'.
test.each<[LogicAnswer, Record<string, Partial<LogicState>>, string[]]>([
  [
    tableAnswer,
    TABLE_EXAMPLES,
    [
      'Tautología 4 de 4 filas verdaderas · 2 variables · 3 subfórmulas',
      'Contingencia',
      'Contingencia',
      'Contingencia',
      'Contingencia',
      'Contingencia',
      'Contingencia',
      'Contradicción',
      'Contingencia',
      'Contingencia',
    ],
  ],
  [
    comparison(() => 'equivalence'),
    Object.fromEntries(Object.entries(TABLE_EXAMPLES).filter(([, { formula2 }]) => formula2)),
    ['Equiv', 'Equiv', 'No equiv', 'Equiv', 'Equiv', 'Equiv', 'Equiv'],
  ],
  [
    simplify,
    SIMPLIFY_EXAMPLES,
    [
      "SOP B'C' + CD' + A'BD",
      'SOP D',
      "SOP B'D'",
      "SOP A'B'E' + ACE + BD'E",
      "SOP B'D'F' + ABCDEF",
      'SOP AB + AC + BC',
    ],
  ],
  [validityAnswer, ARGUMENT_EXAMPLES, ['Válido', 'Válido', 'Válido', 'Válido', 'p = F, q = V', 'No válido']],
  [
    derivationAnswer,
    DERIVATION_EXAMPLES,
    ['¬r ⊢ ¬p', 'r ⊢ p → r', '¬q ⊢ ¬p', 'p ⊢ ¬q', 'Hay 1 línea(s) con error.'],
  ],
  [
    predicatesAnswer,
    PREDICATE_EXAMPLES,
    [
      'Contraejemplo: x = 10.\nNingún y',
      'Testigo: x = 1.',
      'los 20 valores',
      'los 6 valores',
      'Testigo: x = 6.',
      'Verdadera',
      'Solo x = 0',
    ],
  ],
])('every example gives its result: %#', (build, examples, texts) => {
  // The loop runs over the examples, so without this check a surplus expected text would go
  // unnoticed.
  expect(Object.keys(examples)).toHaveLength(texts.length)
  for (const [at, fields] of Object.values(examples).entries())
    expect(answer(build, fields)).toContain(texts[at])
})

test.each([
  [TABLE_EXAMPLES['De Morgan'], 'Equivalentes ¬(p ∧ q) ≡ ¬p ∨ ¬q', 'Sí implica'],
  [
    TABLE_EXAMPLES['Recíproco (no equivale)'],
    'No equivalentes p → q ≢ q → p. Contraejemplo: p = V, q = F → la primera vale F y la segunda V.',
    'No implica p → q ⊭ q → p. Contraejemplo: p = F, q = V hace verdadera la primera y falsa la segunda.',
  ],
])('two formulas are compared: %o', (fields, equivalence, implication) => {
  expect(
    answer(
      comparison(() => 'equivalence'),
      fields,
    ),
  ).toContain(equivalence)
  // The same pair needs another row here. Any row where the formulas differ refutes equivalence,
  // but implication fails just where the first is true and the second false, which for p → q and q
  // → p is p = F, q = V.
  expect(
    answer(
      comparison(() => 'implication'),
      fields,
    ),
  ).toContain(implication)
})

test('a table begins with all variables true or all false, and cuts what is long', () => {
  // Index 1 of the lines is the first row of the table. For p → q that is row 3, all true, in the
  // order VF, and row 0 in the order 01, where 0 → 0 gives 1.
  const firstRow = (order: 'VF' | '01') => answer(tableAnswer, { formula: 'p → q', order }).split('\n')[1]
  expect([firstRow('VF'), firstRow('01')]).toEqual(['V | V | V', '0 | 0 | 1'])
  // Eleven letters give 2 ** 11 = 2048 rows, twice as many as the table shows.
  const long = answer(tableAnswer, { formula: [...'abcdefghijk'].join(' ∧ ') })
  expect(long).toContain('Se muestran 1024 de 2048 filas.')
})

test('a function is read without its name, and letters together are as many variables', () => {
  // Free rows are cleared first so that the form's default cannot change a result; a case that
  // needs some sets simpDcs itself.
  const answerTo = (fields: object) => answer(simplify, { simpDcs: '', ...fields })
  for (const simpFormula of ["F = A'B + AB'", "f(A,B) = A'B + AB'", "S=A'·B+A·B'", 'S = A ⊕ B'])
    expect(answerTo({ simpMode: 'formula', simpFormula })).toContain("SOP A'B + AB'")
  // Each sum is matched together with the line break after it, so AB cannot pass for a longer sum
  // that begins with AB.
  for (const [simpFormula, sum] of [
    ['¬(AB)', "A' + B'"],
    ['AB → C', "A' + B' + C"],
    ['S = AB', 'AB'],
    ['ĀB + AB̄', "A'B + AB'"],
    ['A\u0305B + AB\u0305', "A'B + AB'"],
    ['x̄₁x₂ + C̄in', "Cin' + x₁'·x₂"],
    ['C=AB', 'AB'],
    ['AB ⊕ C', "A'C + B'C + ABC'"],
    ['¬(AB) ∧ C', "A'C + B'C"],
    ['¬Ab ∧ C', "Ab'·C"],
    ['VIP → A', "A + (VIP)'"],
    ['¬DNI ∧ p1', "(DNI)'·p1"],
    ['lluvia → luz', "lluvia' + luz"],
  ])
    expect(answerTo({ simpMode: 'formula', simpFormula })).toContain(`SOP ${sum}\n`)
  expect(answerTo({ simpMode: 'minterms', simpVars: 'xyz', simpOnes: '1, 3, 5, 7' })).toContain('SOP z')
  // The digits stay with their letters, so x1x2 is two variables. Rows 2 and 3 are 10 and 11,
  // which share x1 = 1.
  expect(answerTo({ simpMode: 'minterms', simpVars: 'x1x2', simpOnes: '2-3' })).toContain('SOP x1')
  // Row 7 is free here and completes 001, 011, 101 and 111, which share z = 1. If it were not
  // used, the result would need two terms, x'z + y'z.
  expect(answerTo({ simpMode: 'minterms', simpVars: 'xyz', simpOnes: 'Σm(1, 3, 5) + d(7)' })).toContain(
    'SOP z',
  )
  expect(() => answerTo({ simpMode: 'minterms', simpVars: "F = A'B", simpOnes: '1' })).toThrow('«=»')
  expect(() => parseFormula('A\u0305B\u0305')).toThrow("A'B' o (AB)'")
  expect(answerTo({ simpMode: 'minterms', simpVars: '3', simpOnes: '1, 2, 4, 7', simpDcs: '1' })).toContain(
    'también en «Indiferencias X»: 1.',
  )
  // Row 7 is free, but AB + C keeps other rows with value 1, so no warning is due. In the next
  // case row 3 is the only one of AB, and freeing it leaves nothing, so the warning has to appear.
  expect(answerTo({ simpMode: 'formula', simpFormula: 'AB + C', simpDcs: '7' })).not.toContain('manda la X')
  expect(answerTo({ simpMode: 'formula', simpFormula: 'AB', simpDcs: '3' })).toContain('manda la X')
  // These may be claims.
  for (const formula of ['p = q', 'A = A + B']) expect(() => parseFormula(formula)).toThrow('«=»')
})

test('numbered premises are read without their numbers', () => {
  const text = answer(validityAnswer, { premises: '1. p → q\n2. ¬q', conclusion: '¬p' })
  expect(text).toContain('p → q, ¬q ⊢ ¬p\nVálido')
})

test('a tap on a cell goes from 0 to 1 to X and back, also where a formula was given', () => {
  // The example holds in rows 3, 5, 6 and 7, and each tap is on row 2. The first tap also turns
  // the formula into a list of rows, and the state it returns is the start of the next tap.
  let state = { ...logicSchema.restore({}), ...SIMPLIFY_EXAMPLES['Mayoría de 3'] } as LogicState
  const tap = () => {
    const solution = solveMinimization(state, (key, reader) => reader(state[key] as string))
    state = { ...state, ...afterTap(solution, 2) }
    return [state.simpOnes, state.simpDcs]
  }
  expect([tap(), tap(), tap()]).toEqual([
    ['2, 3, 5, 6, 7', ''],
    ['3, 5, 6, 7', '2'],
    ['3, 5, 6, 7', ''],
  ])
})

test('an undefined term is said, and leaves the negation without a value', () => {
  // The domain contains -3, -2 and -1, for which sqrt has no value.
  const text = answer(predicatesAnswer, { folDefs: 'D = {-3..3}', folFormula: '∀x (sqrt(x) ≥ 0)' })
  expect(text).toContain('El término sqrt(x) no está definido')
  expect(text).not.toContain('Su valor')
})

test('a free variable is refused, also where the rest decides', () => {
  const judge = (folFormula: string) =>
    answer(predicatesAnswer, { folDefs: 'D = {1, 2}\nA = {a}\nP(x) := x > 1', folFormula })
  // P(1) is false, so the premise is false and the implication would hold whatever its last x is.
  // The error shows that free names are looked up even when the evaluation would not reach them.
  expect(() => judge('∀x P(x) → P(x)')).toThrow('«x» es una variable libre')
  expect(judge('∀x P(x) → a ∈ A ∧ ∃x ∈ {1, 2} (x < π)')).toContain('Verdadera')
})

test('an F among the variables is pointed out as the constant that it is', () => {
  const notes = (simpFormula: string) => {
    const state = { ...logicSchema.restore({}), simpFormula }
    return textOf(readingNotes({ state, persist() {} }, ['simpFormula'], () => {}))
  }
  expect(notes('D ∨ E ∧ F')).toContain('«F» es la constante falso')
  expect(notes('d ∨ e')).toBe('')
  expect(notes("AB + F'")).toContain('producto. Si no lo son, escribe Ab ∨ ¬f.')
})
