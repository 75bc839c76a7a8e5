/*
 * Checks that a printed formula parses back into the same tree, that its negation has the opposite
 * value, and that the Spanish reading groups as the formula does.
 */
import { expect, test } from 'vitest'
import { CONNECTIVES } from '../../domain/logic/connectives.ts'
import { evalFol } from '../../domain/logic/first-order/evaluate.ts'
import { parseFolFormula } from '../../domain/logic/first-order/syntax.ts'
import { folFormulaToText, negateFol, readFolSpanish } from './first-order-text.ts'

test('the negation, as printed, has the opposite value', () => {
  for (const { symbol } of Object.values(CONNECTIVES)) {
    // Nested subtraction and the power of a negative number are here because they change meaning
    // if the printer drops their brackets.
    for (const text of [
      `∀x ∃y (x < y ${symbol} ¬par(y))`,
      `∃!x (x ∈ {1, 2} ${symbol} ∀y (y - (x - 1) ≥ (-1)^x))`,
      `∃x ¬(x = 1 ${symbol} x ∣ 3)`,
    ]) {
      // The empty domain counts too: there ∀ holds and ∃ fails whatever the body says, and the
      // negation must still swap them.
      for (const domain of [[], [1], [2], [1, 2, 3]]) {
        const { evaluate } = evalFol({ domain })
        const formula = parseFolFormula(text)
        expect(parseFolFormula(folFormulaToText(formula))).toEqual(formula)
        expect(evaluate(parseFolFormula(folFormulaToText(negateFol(formula)))), text).toBe(!evaluate(formula))
      }
    }
  }
})

test.each([
  ['(A ∨ B) ∧ C', '(A o B) y C'],
  ['A ∨ B ∧ C', 'A o (B y C)'],
  ['¬A ∧ B', '(no es cierto que A) y B'],
  ['∀x P(x) ∧ Q', '(para todo x, P(x)) y Q'],
  [
    '∀x (par(x) ∧ x ≠ 2 → ¬primo(x))',
    'para todo x, si x es par y x es distinto de 2, entonces x no es primo',
  ],
])('%s reads: %s', (text, reading) => {
  expect(readFolSpanish(parseFolFormula(text))).toBe(reading)
})
